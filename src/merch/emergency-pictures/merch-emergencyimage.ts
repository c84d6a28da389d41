/*
 * Registers the screen of urgent pictures from its controller, its view and a titlebar marked for
 * a visit, and ties its name to the controller's type in `Screens`.
 */
import { screen } from '../../core/screens/screen.ts';
import { EmergencyPicturesController } from './EmergencyPicturesController.ts';
import { emergencyPicturesView } from './emergencyPicturesView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'merch-emergencyimage': EmergencyPicturesController;
  }
}

export default screen({
  type: 'emergencyimage',
  controller: EmergencyPicturesController,
  view: emergencyPicturesView,
  titlebar: { title: texts.title, isForVisit: true },
});
