/** How lines and quantities look, wherever the voucher shows them. */
import { html, nothing, type TemplateResult } from 'lit';
import type { App } from '../../app.ts';
import type { UnitItem } from '../../core/utils/units.ts';
import { num } from '../../kit/number.ts';

/** Unit by unit, the largest first: 2 ct 4 pc. Units without a count are left out. */
export function unitCounts(
  { utils }: App,
  item: UnitItem,
  quantity: number,
): TemplateResult | typeof nothing {
  const units = utils.splitUnits(item, quantity).filter(({ count }) => count !== 0);
  if (units.length === 0) return nothing;
  return html`${units.reverse().map(({ count, short }, index) => html`${index > 0 ? ' ' : nothing}${num(count, short)}`)}`;
}
