import type { TemplateResult } from 'lit';
import { sumOf } from '../../base/arrays.ts';
import { screen } from '../../core/screens/screen.ts';
import type { SavedKind } from '../../documents/saved/savedKind.ts';
import prepared from '../prepared/texts.ts';
import preparedLoads from './kinds/preparedLoads.ts';
import { SavedGoodsController, type SavedLine } from './SavedGoodsController.ts';
import { savedGoodsView } from './savedGoodsView.ts';
import texts from './texts.ts';

interface ViewStockAutoLoadUnloadConfig {
  StockIOType: number;
  StockIONumber: string;
  StockIOSerial?: string | number | null;
}

class ViewStockAutoLoadUnloadController extends SavedGoodsController<ViewStockAutoLoadUnloadConfig> {
  readonly kind: SavedKind = preparedLoads;

  named({ StockIONumber, StockIOType }: ViewStockAutoLoadUnloadConfig) {
    // Whoever may print the loads may print the unloads.
    return { VoucherCode: 'STOCKIOLOAD', VoucherNumber: StockIONumber, VoucherType: StockIOType };
  }
}

/** Of what he has not taken, or not all, it says how much was prepared. */
function viewStockAutoLoadUnloadView(viewer: ViewStockAutoLoadUnloadController): TemplateResult {
  const about = (line: SavedLine) => {
    const quantity = sumOf(line.places, ({ PASItemQty = 0 }) => PASItemQty);
    const isAll = quantity === line.ItemQty;
    return isAll ? '' : viewer.text(prepared.prepared, viewer.utils.unitText(line, quantity));
  };
  return savedGoodsView(viewer, { about });
}

declare global {
  interface Screens {
    'store-viewstockautoloadunload': ViewStockAutoLoadUnloadController;
  }
}

export default screen({
  type: 'viewstockautoloadunload',
  controller: ViewStockAutoLoadUnloadController,
  view: viewStockAutoLoadUnloadView,
  titlebar: { title: texts.preparedLoad, option2: 'titlebarSearch' },
});
