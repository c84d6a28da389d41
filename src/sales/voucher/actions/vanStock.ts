/** Who takes goods back and gives others for them may want to see only what he has with him. */
import type { VoucherAction } from '../actions.ts';
import { isInVan } from '../list/filters.ts';
import texts from '../texts.ts';

const vanStock: VoucherAction = {
  key: 'VanStock',
  icon: 'truck',
  text: texts.onlyOnVan,
  isOn: ({ itemList }) => itemList.showsOnly(isInVan),
  isOffered: ({ voucher: { kind } }) => kind.filtersVanStock,
  tap: ({ itemList }) => itemList.showOnly(isInVan),
};
export default vanStock;
