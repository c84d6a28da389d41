/** The key that starts a visit: for whom, or why not now. */
import { html, type TemplateResult } from 'lit';
import { JourneyLevel } from '../../core/menu/menuEntries.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { actTexts } from './texts.ts';

export function visitKey(screen: ScreenController, name?: string): TemplateResult {
  const { menuLevel } = screen.menu;
  const isPossible = menuLevel === JourneyLevel.Travelling;
  const obstacle =
    menuLevel === JourneyLevel.Company ? actTexts.afterStartOfJourney : actTexts.afterOpenVisit;
  const about = isPossible ? name : screen.text(obstacle);
  return mainKey('VisitCustomer', screen.text(actTexts.startVisit), about, isPossible);
}

/** The next step, with what it is about. */
export const mainKey = (key: string, text: string, about?: string, isPossible = true): TemplateResult =>
  html`<button class="btn main" key=${key} ?disabled=${!isPossible}>
    <span>${text}${about ? html`<small>${about}</small>` : ''}</span>
  </button>`;
