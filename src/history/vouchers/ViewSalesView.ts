/** Draws the documents of the salesman, with what narrows them to a customer or a number. */
import { html, nothing, type TemplateResult } from 'lit';
import { texts } from '../../base/translations.ts';
import { savedListView } from '../../documents/saved/savedListView.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { searchEntry } from '../../kit/parts.ts';
import type { ViewSalesController } from './ViewSalesController.ts';

/**
 * The forms between the bars are chosen by the count, and # is replaced by it. Arabic needs more
 * of them than English or French: one, two, few, many and the rest. A count of 0 has no form here
 * and needs none, because the view then shows the plain word.
 */
const names = texts({
  number: ['Number', 'الرقم', 'Numéro'],
  customers: ['Customers', 'العملاء', 'Clients'],
  chosen: [
    '{0|1 customer|# customers}',
    '{0|عميل واحد|عميلان|# عملاء|# عميلًا|# عميل}',
    '{0|1 client|# clients}',
  ],
});

/**
 * The customer chip is left out in a visit, which has its customer already, and where fewer than
 * two customers leave nothing to choose.
 */
export function viewSalesView(screen: ViewSalesController): TemplateResult {
  const { customers, filterText, isInVisit, SelectedCustomerID: chosen } = screen;
  const who = chosen.length > 0 ? screen.text(names.chosen, chosen.length) : screen.text(names.customers);
  const under = html`<div class="chips under" ${label({ tap: screen.onVoucherListFilterTap, input: screen.onVoucherListFilterChange })}>
    ${searchEntry('filterText', screen.text(names.number), filterText)}
    ${
      isInVisit || customers.length < 2
        ? nothing
        : html`<button class="chip" key="Customer" aria-haspopup="dialog" aria-pressed=${chosen.length > 0}>${who} ${icon('unfold')}</button>`
    }
  </div>`;
  return savedListView(screen, under);
}
