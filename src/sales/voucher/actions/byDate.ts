/** Goods in a shop are told by their dates, or only counted. */
import type { VoucherAction } from '../actions.ts';
import { countedPlaces } from '../distribution/distribution.ts';
import texts from '../texts.ts';

const byDate: VoucherAction = {
  key: 'DistItemIsBatch',
  icon: 'calendar',
  text: texts.byDate,
  isOffered: ({ app, voucher }) => voucher.kind.isInShop && countedPlaces(app).length > 0,
  isOn: ({ voucher }) => voucher.header.DistItemIsBatch === 1,
  tap: ({ voucher }) => voucher.change({ DistItemIsBatch: voucher.header.DistItemIsBatch ? 0 : 1 }),
};
export default byDate;
