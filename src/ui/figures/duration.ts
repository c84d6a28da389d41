/** Hours and minutes: "3 h 15 min". */
import { html, type TemplateResult } from 'lit';
import { texts } from '../../base/translations.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';

const units = texts({ hours: ['h', 'س', 'h'], minutes: ['min', 'د', 'min'] });

/** Each number with its unit. The first hour has minutes alone. */
function partsOf(screen: ScreenController, minutes: number): [number, string][] {
  const hours = Math.trunc(minutes / 60);
  const rest: [number, string] = [minutes % 60, screen.text(units.minutes)];
  return hours > 0 ? [[hours, screen.text(units.hours)], rest] : [rest];
}

export const duration = (screen: ScreenController, minutes: number): TemplateResult =>
  html`<span class="num">${partsOf(screen, minutes).map(([value, unit]) => html`<b>${value}</b> <small>${unit}</small> `)}</span>`;

/** Where only a text can stand. */
export const durationText = (screen: ScreenController, minutes: number): string =>
  partsOf(screen, minutes).flat().join(' ');
