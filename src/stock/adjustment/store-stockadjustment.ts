/*
 * Shows the stock adjustments through the shared list view for saved documents, with
 * StockAdjustmentController behind it and a search option in the title bar.
 */
import { screen } from '../../core/screens/screen.ts';
import { savedListView } from '../../documents/saved/savedListView.ts';
import { StockAdjustmentController } from './StockAdjustmentController.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'store-stockadjustment': StockAdjustmentController;
  }
}

export default screen({
  type: 'stockadjustment',
  controller: StockAdjustmentController,
  view: savedListView,
  titlebar: { title: texts.title, option2: 'titlebarSearch' },
});
