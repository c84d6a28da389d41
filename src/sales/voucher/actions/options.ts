/*
 * Offers the voucher's further details through `askOptions`, except for distributions and sales
 * out.
 */
import type { VoucherAction } from '../actions.ts';
import { askOptions, names } from '../options.ts';

const options: VoucherAction = {
  key: 'MoreInfo',
  icon: 'edit',
  text: names.details,
  isOffered: ({ voucher: { kind } }) => !kind.isDistribution && !kind.isSalesOut,
  tap: askOptions,
};
export default options;
