/*
 * Joins controller, view and title into the break time screen and adds the code 'tolka-breaktime'
 * to the global Screens type.
 */
import { screen } from '../../core/screens/screen.ts';
import { BreakTimeController } from './BreakTimeController.ts';
import { breakTimeView } from './BreakTimeView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'tolka-breaktime': BreakTimeController;
  }
}

export default screen({
  type: 'breaktime',
  controller: BreakTimeController,
  view: breakTimeView,
  titlebar: { title: texts.title },
});
