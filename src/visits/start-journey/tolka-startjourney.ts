/*
 * Registers the screen that starts a journey by joining its controller, its view and its title
 * under one definition.
 */
import { screen } from '../../core/screens/screen.ts';
import { StartJourneyController } from './StartJourneyController.ts';
import { startJourneyView } from './StartJourneyView.ts';
import texts from './texts.ts';

/**
 * Merges into the global Screens interface, so that the type checker knows which controller
 * belongs to this screen name.
 */
declare global {
  interface Screens {
    'tolka-startjourney': StartJourneyController;
  }
}

export default screen({
  type: 'startjourney',
  controller: StartJourneyController,
  view: startJourneyView,
  titlebar: { title: texts.title },
});
