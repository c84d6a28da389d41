/** Draws the invoices, the items of one of them with what is asked back, and the sum that is asked for without an invoice. */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { num } from '../../kit/number.ts';
import { blank, choiceChips, tabs, tick } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import { formFields } from '../../ui/form/formFields.ts';
import type { InvoicedItem } from './CreditNote.ts';
import type { Period, CreditNoteRequestController as Screen } from './CreditNoteRequestController.ts';
import type { ListedInvoice } from './readInvoice.ts';
import texts from './texts.ts';

/**
 * Each key is the name of a page as the controller gives it, so a new page needs an entry here as
 * well. The functions are declared further down, which works because function declarations are
 * hoisted.
 */
const pages: Record<string, (screen: Screen) => TemplateResult> = { invoices, search, items, summary };

/**
 * The page has to be set before the screen is drawn, and its name has to be one of the four keys.
 * With no page, or with another name, this line throws; no page is drawn in its place.
 */
export const creditNoteRequestView = (screen: Screen): TemplateResult => pages[screen.page!.name]!(screen);

// The invoices ------------------------------------------------------------------------------------------------------------

function invoices(screen: Screen): TemplateResult {
  // FilterID decides two things: which tab is marked and what stands below. Whatever is not
  // DirectRequest shows the list of invoices. The two keys are also property names in the texts,
  // so they have to be spelled alike in both places.
  const { FilterID, onInvoicesLabelTap: tap } = screen;
  return html`<div ${label({ tap })}>
      ${tabs(
        screen.text(texts.kind),
        FilterID,
        (['ReferenceInvoice', 'DirectRequest'] as const).map((key) => ({
          key,
          text: screen.text(texts[key]),
        })),
      )}
    </div>
    ${FilterID === 'DirectRequest' ? direct(screen) : invoiceList(screen)}`;
}

function invoiceList(screen: Screen): TemplateResult {
  const { invoiceOrder, invoicesStore, onInvoicesLabelTap: tap, onlineSearchActive, typed, utils } = screen;
  // The chip that leads back to the known invoices is there only while onlineSearchActive holds.
  // An empty list speaks in two ways: after typing it says that nothing was found, otherwise that
  // there are no invoices here, with a hint that the company may know more. With a count of 0 the
  // key that asks the company becomes the main one.
  return html`<div class="chips" ${label({ tap })}>
      ${invoiceOrder.chip()}
      ${onlineSearchActive ? html`<button class="chip" key="KnownInvoices">${screen.text(texts.known)}</button>` : nothing}
    </div>
    <div class="body" style=${utils.amountsStyle(invoicesStore.rows, ({ InvoiceTotalVal }) => InvoiceTotalVal)}>
      ${list({
        store: invoicesStore,
        key: ({ InvoiceID }) => InvoiceID,
        row: (invoice) => invoiceRow(screen, invoice),
        tap: screen.onInvoicesListItemTap,
        blank: typed
          ? blank('search', screen.text('nothingFound'))
          : blank('invoice', screen.text(texts.noInvoices), screen.text(texts.noInvoicesHint)),
      })}
    </div>
    <footer class="foot" ${label({ tap })}>
      <button class="btn ${invoicesStore.count === 0 ? 'main' : ''}" key="OnlineSearch">${screen.text(texts.askCompany)}</button>
    </footer>`;
}

function invoiceRow(screen: Screen, invoice: ListedInvoice): TemplateResult {
  const { typed, utils } = screen;
  // RequestedVal is 0 for an invoice on the device of which nothing was asked back, as TOTAL gives
  // 0 where no row matches, and it may be missing altogether. Either way the second part of the
  // line is left out.
  const { InvoiceDate, InvoiceNumber, InvoiceTotalVal, RequestedVal } = invoice;
  // The number is kept left to right in an isolated bdi, so that Arabic text around it does not
  // reorder its digits and signs.
  return html`<button class="row" key="invoice">
    <span class="name"><bdi dir="ltr">${marked(InvoiceNumber, typed)}</bdi></span>
    <span class="end">${utils.money(InvoiceTotalVal)}</span>
    <span class="meta"><span>${toDMYString(InvoiceDate)}</span>${
      RequestedVal
        ? html`<span>${screen.text(texts.requestedBefore, utils.moneyText(RequestedVal))}</span>`
        : nothing
    }</span>
  </button>`;
}

function direct(screen: Screen): TemplateResult {
  // Within this function the name direct means the data of the screen, no longer the function
  // itself.
  const { direct, onInvoicesLabelTap: tap, utils } = screen;
  return html`<div class="body"><div class="pack" ${label({ tap })}>
        <div class="field"><span id="directTotal">${screen.text(texts.amount)}</span>
          <div class="entry"><button key="TotalCreditNoteRequestVal" aria-labelledby="directTotal">${utils.money(
            direct.TotalCreditNoteRequestVal,
          )}</button></div>
          <span class="quiet">${screen.text(texts.directHint)}</span>
        </div>
      </div></div>
    <footer class="foot" ${label({ tap })}>
      <button class="btn main" key="ConfirmDirect">${screen.text(texts.confirm)}</button>
    </footer>`;
}

function search(screen: Screen): TemplateResult {
  const { onOnlineSearchLabelChange: input, onOnlineSearchLabelTap: tap, period } = screen;
  // These keys name the texts of the chips too. Without a period the chips get an empty string,
  // which equals none of the three, so that none is chosen.
  const periods: readonly Period[] = ['GetYesterdayDate', 'GetTodayDate', 'GetMTDDate'];
  return html`<div class="body"><div class="pack" ${label({ tap, input })}>
      ${formFields(screen.search)}
      <div class="chips" role="group" aria-label=${screen.text(texts.period)}>
        ${choiceChips(
          period ?? '',
          periods.map((key) => ({ key, text: screen.text(texts[key]) })),
        )}
      </div>
    </div></div>
    <footer class="foot" ${label({ tap })}><button class="btn main" key="Search">${screen.text(texts.search)}</button></footer>`;
}

// The items of an invoice -------------------------------------------------------------------------------------------------

function items(screen: Screen): TemplateResult {
  const { itemOrder, itemStore, onItemListLabelTap: tap, utils } = screen;
  // This page needs an opened invoice: without a credit the next line throws.
  const credit = screen.credit!;
  const { applied, chosen, isAllChosen, share } = credit;
  // Apply stands out only when pressing it would change something: a share has been set, it
  // differs from the applied one, and items are chosen. With a share of 0.5 and 0.25 applied to
  // two items it does; once 0.5 is applied it is plain again.
  const isWaiting = share > 0 && share !== applied && chosen.length > 0;
  // Shares are fractions, where 1 is the whole. While the share is 0 the chip shows just the word,
  // but its spoken label gives the percentage for 1.
  return html`<div class="chips" role="group" ${label({ tap })}>
      ${itemOrder.chip()}
      <button class="chip" key="SelectAll" aria-pressed=${isAllChosen}>${screen.text(texts.selectAll)}</button>
      <button class="chip" key="CNPer" aria-label=${`${screen.text(texts.percent)}: ${utils.percentText(share || 1)}`}>${
        share > 0 ? num(utils.percentText(share)) : screen.text(texts.percent)
      }</button>
      <button class="chip ${isWaiting ? 'main' : ''}" key="Apply">${screen.text(texts.apply)}</button>
      <button class="chip" key="Reset">${screen.text(texts.reset)}</button>
    </div>
    <div class="body" style=${utils.amountsStyle(credit.items, ({ remaining }) => remaining)}>
      ${list({
        store: itemStore,
        key: ({ ItemID }) => ItemID,
        row: (item) => {
          const isTicked = credit.isTicked(item);
          return html`<button class="row" key="Checked" role="checkbox" aria-checked=${isTicked}>
            ${tick(isTicked)}${itemCells(screen, item)}
          </button>`;
        },
        tap: screen.onItemListItemTap,
        blank: blank('search', screen.text('nothingFound')),
      })}
    </div>
    ${foot(screen, tap, 'Next')}`;
}

/** What it is, how much was paid and is left, and what is asked back of it. */
function itemCells(screen: Screen, item: InvoicedItem): TemplateResult {
  const { credit, typed, utils } = screen;
  const { InvoiceItemQty, InvoiceItemTotalVal, ItemNumber, remaining } = item;
  // An item that the device does not know has no record to take a name from, so its number stands
  // in. The counts of units are left out then too.
  const name = (item.item && screen.lan(item.item, 'ItemName')) || ItemNumber;
  // What is left is told only when it is less than what was paid. Of 100 paid with 40 remaining it
  // says that 40 is left, with 0 or less that nothing is left, and with all 100 remaining it says
  // neither.
  return html`<span class="name">${marked(name, typed)}</span>
    <span class="end entered">${credit!.isTicked(item) ? utils.money(credit!.valueOf(item)) : nothing}</span>
    <span class="meta">
      ${item.item ? html`<span>${utils.unitCounts(item.item, InvoiceItemQty)}</span>` : nothing}
      <span>${screen.text(texts.paid, utils.moneyText(InvoiceItemTotalVal))}</span>
      ${
        remaining < InvoiceItemTotalVal
          ? html`<span>${remaining > 0 ? screen.text(texts.left, utils.moneyText(remaining)) : screen.text(texts.nothingLeft)}</span>`
          : nothing
      }
    </span>`;
}

function summary(screen: Screen): TemplateResult {
  const { itemOrder, itemSummaryStore, onItemSummaryLabelTap: tap, utils } = screen;
  const credit = screen.credit!;
  // The rows are plain blocks without a key or a tap, so nothing can be ticked or unticked here.
  // They share their cells with the items page, which keeps both pages telling the same amounts.
  return html`<div class="chips" ${label({ tap })}>${itemOrder.chip()}</div>
    <div class="body" style=${utils.amountsStyle(credit.items, ({ remaining }) => remaining)}>
      ${list({
        store: itemSummaryStore,
        key: ({ ItemID }) => ItemID,
        row: (item) => html`<div class="row">${itemCells(screen, item)}</div>`,
        blank: blank('search', screen.text('nothingFound')),
      })}
    </div>
    ${foot(screen, tap, 'Confirm')}`;
}

function foot(screen: Screen, tap: (tap: KeyTap) => unknown, key: 'Next' | 'Confirm'): TemplateResult {
  // Count and sum come from the credit and not from the listed rows. As the block is a status,
  // screen readers announce it when ticking changes it.
  const { chosen, total } = screen.credit!;
  return html`<footer class="foot" ${label({ tap })}><div class="acts">
    <div class="figure" role="status"><span>${screen.text(texts.items, chosen.length)}</span>${screen.utils.money(total)}</div>
    <button class="btn main" key=${key}>${screen.text(key === 'Next' ? texts.next : texts.confirm)}</button>
  </div></footer>`;
}
