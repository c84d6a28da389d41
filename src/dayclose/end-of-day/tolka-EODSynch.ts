/** The menu closes the day by this code. There is nothing to look at but the progress, so no dialog stays open. */
import { html } from 'lit';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { endDay } from './endDay.ts';

export class EndOfDayController extends ScreenController {
  async initPanel() {
    await endDay(this.app);
    return this.refuse();
  }
}

declare global {
  interface Screens {
    'tolka-EODSynch': EndOfDayController;
  }
}

export default screen({ type: 'EODSynch', controller: EndOfDayController, view: () => html`` });
