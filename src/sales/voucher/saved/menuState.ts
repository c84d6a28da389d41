import type { Follow } from '../save.ts';

/** It was stored with the voucher. */
const showDone: Follow = ({ menu }) => menu.reloadMenuStatus();
export default showDone;
