/*
 * Sets up the screen for clocking in, with the view that clocking out shares and the controller
 * that refuses a repeated arrival.
 */
import { screen } from '../../core/screens/screen.ts';
import { ClockInController } from './ClockingController.ts';
import { clockingView } from './ClockingView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'survey-clockin': ClockInController;
  }
}

export default screen({
  type: 'clockin',
  controller: ClockInController,
  view: clockingView,
  titlebar: { title: texts.clockIn },
});
