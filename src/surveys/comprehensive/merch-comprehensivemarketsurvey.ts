/*
 * Registers the survey screen and picks its view from the state of the controller. An open page
 * wins: the locations or the pairs fill the screen without tabs. Otherwise the side decides
 * between the list of items and that of competitors, and the same tabs are put above either one. A
 * tap on the tabs goes to the controller, whose side is read again at the next drawing.
 */
import { html, type TemplateResult } from 'lit';
import { screen } from '../../core/screens/screen.ts';
import { label } from '../../kit/label.ts';
import { tabs } from '../../kit/parts.ts';
import { ComprehensiveMarketSurveyController } from './ComprehensiveMarketSurveyController.ts';
import texts from './texts.ts';

declare global {
  interface Screens {
    'merch-comprehensivemarketsurvey': ComprehensiveMarketSurveyController;
  }
}

function comprehensiveSurveyView(survey: ComprehensiveMarketSurveyController): TemplateResult {
  const { competitors, items, locations, pairs, side } = survey;
  if (survey.page?.name === 'locations') return locations.view();
  if (survey.page?.name === 'pairs') return pairs.view();
  const sides = html`<div ${label({ tap: survey.onSideTap })}>${tabs(survey.text(texts.shownBy), side, [
    { key: 'items', text: survey.text(texts.items) },
    { key: 'competitors', text: survey.text(texts.competitors) },
  ])}</div>`;
  return side === 'items' ? items.view({ above: sides }) : competitors.view(sides);
}

export default screen({
  type: 'comprehensivemarketsurvey',
  controller: ComprehensiveMarketSurveyController,
  view: comprehensiveSurveyView,
  titlebar: { title: texts.title, isForVisit: true },
  enableRuntime: true,
});
