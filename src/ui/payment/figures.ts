/** Amounts with their names, as the feet of payment pages show them. */
import { html, nothing, type TemplateResult } from 'lit';
import type { Text } from '../../base/translations.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';

export type Figure = readonly [name: Text | string, value: number, isShown: boolean];

export function figures(screen: ScreenController, all: readonly Figure[]): TemplateResult | typeof nothing {
  const shown = all.filter(([, , isShown]) => isShown);
  if (shown.length === 0) return nothing;
  return html`<dl class="facts">${shown.map(
    ([name, value]) => html`<div><dt>${screen.text(name)}</dt><dd>${screen.utils.money(value)}</dd></div>`,
  )}</dl>`;
}
