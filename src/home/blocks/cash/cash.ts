/** The money that the salesman carries. */
import { SALES } from '../HomeBlock.ts';
import { cashBlock } from './cashBlock.ts';

export default cashBlock({ name: 'cash', apps: SALES });
