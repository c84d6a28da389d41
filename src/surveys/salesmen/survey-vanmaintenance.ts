/*
 * Offers the salesmen check for vans, using the shared controller as it is, without fixing a
 * record here.
 */
import { screen } from '../../core/screens/screen.ts';
import { SalesmenCheckController } from './SalesmenCheckController.ts';
import { salesmenCheckView } from './salesmenCheckView.ts';

declare global {
  interface Screens {
    'survey-vanmaintenance': SalesmenCheckController;
  }
}

export default screen({
  type: 'vanmaintenance',
  controller: SalesmenCheckController,
  view: salesmenCheckView,
  enableRuntime: true,
});
