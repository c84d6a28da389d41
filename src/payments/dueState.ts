/** How an open invoice stands, alike in all lists: how late it is, or when it falls due. */
import { html, type TemplateResult } from 'lit';
import { diffDays, toDMYString, toTolkaDate } from '../base/dates.ts';
import { texts } from '../base/translations.ts';
import type { ScreenController } from '../core/screens/ScreenController.ts';

const { due, dueToday, late } = texts({
  late: [
    '{0|# day|# days} late',
    'متأخرة {0|يومًا واحدًا|يومين|# أيام|# يومًا|# يوم}',
    'En retard de {0|# jour|# jours}',
  ],
  dueToday: ['Due today', 'تستحق اليوم', "Échéance aujourd'hui"],
  due: ['Due {0}', 'تستحق {0}', 'Échéance {0}'],
});

/** `isSoon`: it is time to speak of it. */
export function dueState(screen: ScreenController, InvoiceDueDate: string, isSoon = false): TemplateResult {
  const date = toTolkaDate(InvoiceDueDate);
  const days = date ? diffDays(screen.now(), date) : -1;
  if (days > 0) return html`<span class="state bad">${screen.text(late, days)}</span>`;
  if (days === 0) return html`<span class="state warn">${screen.text(dueToday)}</span>`;
  return html`<span class=${isSoon ? 'state warn' : ''}>${screen.text(due, toDMYString(InvoiceDueDate))}</span>`;
}
