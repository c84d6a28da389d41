/*
 * Joins the controller and the view of the market survey into one screen, and ties the name
 * 'merch-marketsurvey' to the controller's type.
 */
import { screen } from '../../core/screens/screen.ts';
import { MarketSurveyController } from './MarketSurveyController.ts';
import { marketSurveyView } from './MarketSurveyView.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'merch-marketsurvey': MarketSurveyController;
  }
}

export default screen({
  type: 'marketsurvey',
  controller: MarketSurveyController,
  view: marketSurveyView,
  titlebar: { title: texts.title, isForVisit: true },
  enableRuntime: true,
});
