/*
 * Makes the viewer of one saved adjustment by giving the shared savedViewer a title, a kind of
 * document and a way to name the document.
 */
import type { SavedViewerController } from '../../documents/saved/SavedViewerController.ts';
import { savedViewer } from '../../documents/saved/savedViewer.ts';
import adjustments from '../saved/kinds/adjustments.ts';
import texts from './texts.ts';

interface ViewStockAdjustmentConfig {
  StockAdjustmentType: number;
  StockAdjustmentNumber: string;
  StockAdjustmentSerial?: string | number | null;
}

declare global {
  interface Screens {
    'store-viewstockadjustment': SavedViewerController<ViewStockAdjustmentConfig>;
  }
}

export default savedViewer<ViewStockAdjustmentConfig>({
  type: 'viewstockadjustment',
  title: texts.one,
  kind: adjustments,
  // Translates the names this screen is opened with into those of a voucher: type 3 with number
  // 'A7' becomes VouTypeID 3 and VouNumber 'A7'.
  named: ({ StockAdjustmentNumber, StockAdjustmentType }) => ({
    VouTypeID: StockAdjustmentType,
    VouNumber: StockAdjustmentNumber,
  }),
});
