/** Draws the invoices that a customer still has to get. */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { blank, ghosts } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import type { InvoiceDeliveryController as Screen } from './InvoiceDeliveryController.ts';
import type { InvoiceToDeliver } from './invoicesToDeliver.ts';
import texts from './texts.ts';

/**
 * Placeholders stand in for the list only during a load with no earlier answer. Once askedAt is
 * set, a refresh leaves the listed invoices in view, and the button is disabled until loading
 * ends.
 */
export function invoiceDeliveryView(screen: Screen): TemplateResult {
  const { askedAt, invoicesStore, isLoading, typed, utils } = screen;
  // The sort chip and the refresh button share this handler, which is why each needs a key of its
  // own.
  const on = label({ tap: screen.onInvoicesLabelLabelTap });
  return html`${invoicesStore.totalCount > 0 ? html`<div class="chips" ${on}>${screen.order.chip()}</div>` : nothing}
    <div class="body">${
      isLoading && !askedAt
        ? ghosts(screen.text('Loading'), 4)
        : list({
            store: invoicesStore,
            key: ({ InvoiceID }: InvoiceToDeliver) => InvoiceID,
            row: ({ InvoiceDate, InvoiceNumber, InvoiceTotalVal }: InvoiceToDeliver) =>
              html`<button class="row" key="invoice">
              ${icon('invoice', 'lead')}
              <span class="name">${marked(InvoiceNumber, typed)}</span>
              <span class="end">${utils.money(InvoiceTotalVal)}</span>
              <span class="meta">${toDMYString(InvoiceDate)}</span>
            </button>`,
            tap: screen.onInvoicesListItemTap,
            blank: nothingListed(screen),
          })
    }</div>
  <footer class="foot" ${on}>
    <div class="acts">
      ${askedAt ? html`<div class="figure" role="status"><span>${screen.text(texts.asked)}</span>${utils.getTimeStamp(askedAt)}</div>` : nothing}
      <button class="btn" key="Refresh" ?disabled=${isLoading}>${icon('sync')}${screen.text(texts.refresh)}</button>
    </div>
  </footer>`;
}

/**
 * The order of the checks decides what an empty list means, from the narrowest cause to the
 * widest.
 */
function nothingListed(screen: Screen): TemplateResult {
  // A search comes first: when nothing matches the typed text, that tells nothing about what is
  // left to deliver.
  if (screen.typed) return blank('search', screen.text('nothingFound'));
  // A failure has to be ruled out before the last answer, or a request that did not get through
  // would read as everything delivered.
  if (screen.failure) return blank('offline', screen.text(texts.notRead), screen.text(texts.notReadHint));
  return blank('check', screen.text(texts.allDelivered), screen.text(texts.allDeliveredHint));
}
