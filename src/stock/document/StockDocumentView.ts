/** Draws the items that are loaded or unloaded, and all of them once more before the document counts. */
import { html, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import { label } from '../../kit/label.ts';
import { formFields } from '../../ui/form/formFields.ts';
import type { StockDocumentController as Screen } from './StockDocumentController.ts';
import { stateChips } from './stateChips.ts';

/**
 * `page` must be set before this draws. Any page name but 'summary' gets the item list, with the
 * form and the state chips above it.
 */
export const stockDocumentView = (screen: Screen): TemplateResult =>
  screen.page!.name === 'summary'
    ? summaryPage(screen)
    : screen.items.view({
        above: html`<div class="pack" ${label({ tap: screen.onHeaderTap })}>${formFields(screen.form)}</div>
          ${stateChips(screen)}`,
      });

function summaryPage(screen: Screen): TemplateResult {
  const { form, kind, OrderStockValue, RemainingStockValue } = screen;
  // The order of the form's fields matters: the first one heads the summary, and its label is read
  // unconditionally, so the form needs at least one field.
  const [warehouse] = form.fields;
  const store = warehouse?.type === 'list' ? form.chosen(warehouse) : undefined;
  const { RequestDate } = form.values;
  // Unless the kind's way is 'in', what is left is reckoned here: a van worth 500 and a document
  // worth 120 leave 380.
  return screen.summary.view({
    name: html`${screen.text(warehouse!.label)} ${store ? screen.lan(store, 'StoreDesc') : ''}${
      kind.date && RequestDate ? ` · ${toDMYString(RequestDate)}` : ''
    }`,
    value: OrderStockValue,
    quantity: screen.quantityText,
    left: kind.way === 'in' ? RemainingStockValue : screen.van.CurrentVanValue - OrderStockValue,
    act: kind.entered,
  });
}
