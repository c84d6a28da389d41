import { screen } from '../../core/screens/screen.ts';
import type { SavedKind } from '../../documents/saved/savedKind.ts';
import preparedLoads from './kinds/preparedLoads.ts';
import { SavedGoodsController } from './SavedGoodsController.ts';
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

declare global {
  interface Screens {
    'store-viewstockautoloadunload': ViewStockAutoLoadUnloadController;
  }
}

export default screen({
  type: 'viewstockautoloadunload',
  controller: ViewStockAutoLoadUnloadController,
  view: savedGoodsView,
  titlebar: { title: texts.preparedLoad, option2: 'titlebarSearch' },
});
