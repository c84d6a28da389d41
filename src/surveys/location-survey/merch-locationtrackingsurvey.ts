/*
 * Joins the controller and the view of a place's questionnaires into one screen, and declares its
 * controller's type under the panel's name.
 */
import { screen } from '../../core/screens/screen.ts';
import { LocationSurveyController } from './LocationSurveyController.ts';
import { locationSurveyView } from './locationSurveyView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'merch-locationtrackingsurvey': LocationSurveyController;
  }
}

export default screen({
  type: 'locationtrackingsurvey',
  controller: LocationSurveyController,
  view: locationSurveyView,
  titlebar: { title: texts.title },
  enableRuntime: true,
});
