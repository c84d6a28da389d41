/*
 * Offers the salesmen check as a screen that asks about leaving for the route. The subclass only
 * fixes the record; taps, notes and saving come from the shared controller and view.
 */
import { screen } from '../../core/screens/screen.ts';
import { SalesmenCheckController } from './SalesmenCheckController.ts';
import { salesmenCheckView } from './salesmenCheckView.ts';

declare global {
  interface Screens {
    'survey-qusselectsalesman': SelectSalesmanController;
  }
}

/** Who of them has left for his route. */
class SelectSalesmanController extends SalesmenCheckController {
  readonly record = 'PreFieldSalesmanLeft';
}

export default screen({
  type: 'qusselectsalesman',
  controller: SelectSalesmanController,
  view: salesmenCheckView,
  enableRuntime: true,
});
