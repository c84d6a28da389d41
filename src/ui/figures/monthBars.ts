/** What was sold in each month as a bar, in thousands; the last one is the month that goes on. */
import { html, type TemplateResult } from 'lit';
import type { ScreenController } from '../../core/screens/ScreenController.ts';

export interface MonthSales {
  /** From 1 to 12. */
  month: number;
  value: number;
}

export function monthBars(
  { core, utils }: ScreenController,
  name: string,
  months: readonly MonthSales[],
): TemplateResult {
  const most = Math.max(...months.map(({ value }) => value), 1);
  const letters = new Intl.DateTimeFormat(core.LangCode, { month: 'narrow' });
  return html`<ol class="chart year" aria-label=${name}>${months.map(
    ({ month, value }, index) => html`<li class=${index === months.length - 1 ? 'on' : ''}>
      <span style=${`--at: ${Math.max(0, (100 * value) / most)}%`}><b>${utils.numberText(value / 1_000, 0)}</b></span>${letters.format(new Date(2026, month - 1, 1))}
    </li>`,
  )}</ol>`;
}
