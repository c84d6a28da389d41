/*
 * Sets up the screen for clocking out, with the shared view and the controller that first asks
 * whether she has clocked in.
 */
import { screen } from '../../core/screens/screen.ts';
import { ClockOutController } from './ClockingController.ts';
import { clockingView } from './ClockingView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'survey-clockout': ClockOutController;
  }
}

export default screen({
  type: 'clockout',
  controller: ClockOutController,
  view: clockingView,
  titlebar: { title: texts.clockOut },
});
