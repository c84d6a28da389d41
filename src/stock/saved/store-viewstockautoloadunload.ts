/*
 * Shows one prepared load or unload with the common saved viewer. The controller names the
 * document by its type and number, then rewrites what the base class has read, so that the view
 * and whatever follows see a single voucher code.
 */
import { screen } from '../../core/screens/screen.ts';
import { type Read, SavedViewerController } from '../../documents/saved/SavedViewerController.ts';
import { savedViewerView } from '../../documents/saved/savedViewerView.ts';
import preparedLoads from './kinds/preparedLoads.ts';
import texts from './texts.ts';

interface ViewStockAutoLoadUnloadConfig {
  StockIOType: number;
  StockIONumber: string;
  StockIOSerial?: string | number | null;
}

class ViewStockAutoLoadUnloadController extends SavedViewerController<ViewStockAutoLoadUnloadConfig> {
  readonly kinds = [preparedLoads];

  named({ StockIONumber, StockIOType }: ViewStockAutoLoadUnloadConfig) {
    return { VouTypeID: StockIOType, VouNumber: StockIONumber };
  }

  /** Whoever may print the loads may print the unloads. */
  protected override async read(): Promise<Read | undefined> {
    const read = await super.read();
    // The code is replaced in a copy, leaving the object that was read as it is. If nothing was
    // read, undefined passes through unchanged.
    return read && { document: { ...read.document, VoucherCode: 'STOCKIOLOAD' } };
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
  view: savedViewerView,
  titlebar: { title: texts.preparedLoad, option2: 'titlebarSearch' },
});
