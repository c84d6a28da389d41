/*
 * Ties the adjustment's controller to the view that draws its items and summary, and enters the
 * controller's type in the global Screens under the screen's name.
 */
import { screen } from '../../core/screens/screen.ts';
import { NewStockAdjustmentController } from './NewStockAdjustmentController.ts';
import { newStockAdjustmentView } from './newStockAdjustmentView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'store-newstockadjustment': NewStockAdjustmentController;
  }
}

export default screen({
  type: 'newstockadjustment',
  controller: NewStockAdjustmentController,
  view: newStockAdjustmentView,
  titlebar: { title: texts.adjustment },
  enableRuntime: true,
});
