/*
 * Defines the screen 'store-stocktaking' by joining the controller of the count with its view, and
 * adds its id to the global Screens type.
 */
import { screen } from '../../core/screens/screen.ts';
import { StocktakingController } from './StocktakingController.ts';
import { stocktakingView } from './stocktakingView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'store-stocktaking': StocktakingController;
  }
}

export default screen({
  type: 'stocktaking',
  controller: StocktakingController,
  view: stocktakingView,
  titlebar: { title: texts.stocktaking },
  enableRuntime: true,
});
