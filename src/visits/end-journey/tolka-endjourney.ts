/*
 * Joins the controller, the view and the title into one screen, and declares its controller type
 * under `tolka-endjourney`, the name used to open it.
 */
import { screen } from '../../core/screens/screen.ts';
import { EndJourneyController } from './EndJourneyController.ts';
import { endJourneyView } from './EndJourneyView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'tolka-endjourney': EndJourneyController;
  }
}

export default screen({
  type: 'endjourney',
  controller: EndJourneyController,
  view: endJourneyView,
  titlebar: { title: texts.title },
});
