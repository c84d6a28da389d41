/** Who takes goods back and gives others for them may want to see only what he has with him. */
import type { VoucherAction } from '../actions.ts';
import texts from '../texts.ts';

const vanStock: VoucherAction = {
  key: 'VanStock',
  icon: 'truck',
  text: texts.onlyOnVan,
  isOn: ({ pages }) => pages.items.VanStockFilter === 1,
  isOffered: ({ voucher: { kind } }) => kind.filtersVanStock,
  tap: ({ pages }) => pages.items.ApplyVanStockFilter(),
};
export default vanStock;
