/** Other vouchers that are open have read what this one has changed: the goods in the van, what may still come back, what is owed. */
import type { Follow } from '../save.ts';

const tell: Follow = ({ core }) => core.onPanelChange('voucherSaved', {});
export default tell;
