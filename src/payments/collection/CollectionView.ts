/** Draws the invoices that a customer owes, and how he pays them. */
import { html, nothing, type TemplateResult } from 'lit';
import { sumOf } from '../../base/arrays.ts';
import { toDMYString } from '../../base/dates.ts';
import type { Text } from '../../base/translations.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { code } from '../../kit/number.ts';
import { blank, fact, tick } from '../../kit/parts.ts';
import { figures, paymentFigures } from '../../ui/payment/figures.ts';
import { paymentLinesView } from '../../ui/payment/PaymentLinesView.ts';
import paymentTexts from '../../ui/payment/texts.ts';
import { dueState } from '../dueState.ts';
import { nameOf, type OpenInvoice } from './Collection.ts';
import type { CollectionController as Screen } from './CollectionController.ts';
import { bonusPage, earnedByPage, promotionsPage } from './promotions/promotionViews.ts';
import promotionTexts from './promotions/texts.ts';
import type { InProcessInvoice } from './queries.ts';
import texts from './texts.ts';

/**
 * Turns the state of the collection screen into lit templates, with one function for each page
 * name. collectionView looks up the current page in this table and calls its function with the
 * screen, from which the pages read the collection, the ways to pay and the shares. The functions
 * here keep no state and work out sums afresh at each drawing. Taps go the other way: a button
 * carries a key, and a handler of the screen or of the shares is passed to the list or footer
 * around it. The names in this table are therefore the ones by which the screen opens its pages,
 * such as 'shares'.
 */
const pages: Readonly<Record<string, (screen: Screen) => TemplateResult>> = {
  invoices: invoicesPage,
  invoice: invoicePage,
  inProcess: inProcessPage,
  promotions: promotionsPage,
  bonus: bonusPage,
  earnedBy: earnedByPage,
  payment: paymentPage,
  paymentLines: ({ ways }) => paymentLinesView(ways.lines),
  shares: sharesPage,
};

/**
 * Needs an open page whose name is in the table. The table is typed by plain strings, so the
 * compiler does not notice a name that is missing; the call would then throw while drawing.
 */
export const collectionView = (screen: Screen): TemplateResult => pages[screen.page!.name]!(screen);

// The open invoices ---------------------------------------------------------------------------------------------------

function invoicesPage(screen: Screen): TemplateResult {
  const { collection, core, invoiceStore, isAllSelected, moreOfInvoices, utils } = screen;
  const { invoices, ticked, toMoney } = collection;
  // Sums what remains on all open invoices, ticked or not. With 10, 20 and 5 remaining and one of
  // them ticked, the text says 1 of 3 and 35, while the figure beside it is the selected total.
  const owed = toMoney(sumOf(invoices, ({ RemainingVal }) => RemainingVal));
  // An empty list has two causes, and the customer owes nothing in only one of them. During a
  // search the text speaks of finding nothing, not of nothing being open.
  const empty = core.searchIsActive
    ? blank('search', screen.text(texts.noneFound))
    : blank('cash', screen.text(texts.nothingOpen), screen.text(texts.nothingOpenMore));
  return html`<div class="body" style=${utils.amountsStyle(invoices, ({ RemainingVal }) => RemainingVal)}>
      ${list({
        store: invoiceStore,
        key: nameOf,
        row: (invoice) => invoiceRow(screen, invoice),
        tap: screen.onInvoiceListTap,
        blank: empty,
      })}
    </div>
    <footer class="foot" ${label({ tap: screen.onCollectionDetailsLabelTap })}>
      ${moreOfInvoices.tiles()}
      ${
        invoices.length === 0
          ? nothing
          : html`<div class="figure" role="status"><span>${screen.text(texts.ofOpen, ticked.length, invoices.length, utils.moneyText(owed))}</span>${utils.money(collection.TotalSelectedInvoice)}</div>
              <div class="acts">
                ${moreOfInvoices.moreKey()}
                <button class="btn" key="SelectAll">${screen.text(isAllSelected ? texts.selectNone : texts.selectAll)}</button>
                <button class="btn main" key="Next">${screen.text(texts.next)}</button>
              </div>`
      }
    </footer>`;
}

/**
 * The row and its info key are siblings because HTML does not allow a button inside a button.
 * Their keys, SelectInvoice and InvoiceInfo, tell the two taps apart.
 */
function invoiceRow(screen: Screen, invoice: OpenInvoice): TemplateResult {
  const { collection, utils } = screen;
  const { InvoiceDueDate, InvoiceNumber, RemainingVal } = invoice;
  const isOn = collection.isTicked(invoice);
  // Here disc is a fraction of what remains, not a percentage or an amount: 200 remaining at 0.05
  // gives 10 off. When the result is 0 the row leaves this note out.
  const off = collection.toMoney(RemainingVal * invoice.disc);
  return html`<div class="branch" style="--depth: 0">
    <button class="row" role="checkbox" aria-checked=${isOn} key="SelectInvoice">
      ${tick(isOn)}
      <span class="name">${code(InvoiceNumber)}</span>
      <span class="end">${utils.money(RemainingVal)}</span>
      <span class="meta">${dueState(screen, InvoiceDueDate)}${off > 0 ? html`<span class="state">${screen.text(texts.early, utils.moneyText(off))}</span>` : nothing}</span>
    </button>
    <button class="tool" key="InvoiceInfo" aria-label=${screen.text(texts.about, InvoiceNumber)}>${icon('info')}</button>
  </div>`;
}

/**
 * Needs screen.shown to be set before the page is drawn, as the invoice is taken from it without a
 * check.
 */
function invoicePage(screen: Screen): TemplateResult {
  const invoice = screen.shown!;
  const { collection, utils } = screen;
  // What was paid before is not stored but derived: a total of 100 with 60 remaining gives 40. The
  // last entry of that figure is true only if the total exceeds the remainder, just as the one for
  // the allowance needs a disc above 0.
  const { disc, InvoiceDate, InvoiceDueDate, InvoiceNumber, InvoiceTotalVal, RemainingVal } = invoice;
  const day = (name: Text, date: string) => fact(screen.text(name), code(toDMYString(date)));
  return html`<div class="body"><div class="pack">
    <h2>${code(InvoiceNumber)}</h2>
    <dl class="facts">${day(texts.date, InvoiceDate)}${day(texts.dueDate, InvoiceDueDate)}</dl>
    ${figures(screen, [
      [texts.total, InvoiceTotalVal, true],
      [texts.paidBefore, collection.toMoney(InvoiceTotalVal - RemainingVal), InvoiceTotalVal > RemainingVal],
      [texts.allowance, collection.toMoney(RemainingVal * disc), disc > 0],
    ])}
    <div class="figure hero"><span>${screen.text(texts.remaining)}</span>${utils.money(RemainingVal)}</div>
  </div></div>`;
}

/**
 * A list to read only: its rows have no keys, and the tap handler it must hand over does nothing.
 */
function inProcessPage(screen: Screen): TemplateResult {
  const row = ({ InvoiceNumber, PaymentVal, ReceiptDate, ReceiptNumber }: InProcessInvoice) =>
    html`<div class="row">
      <span class="name">${code(InvoiceNumber)}</span><span class="end">${screen.utils.money(PaymentVal)}</span>
      <span class="meta"><span>${code(ReceiptNumber)} · ${toDMYString(ReceiptDate)}</span></span>
    </div>`;
  return html`<div class="body">
    <p class="pack quiet">${screen.text(texts.inProcessMore)}</p>
    ${list({ rows: screen.inProcess, row, tap: () => {}, blank: blank('search', screen.text(texts.noneFound)) })}
  </div>`;
}

// The payment ---------------------------------------------------------------------------------------------------------

function paymentPage(screen: Screen): TemplateResult {
  const { collection, moreOfPayment, ways } = screen;
  // The receipt's total can differ from the money handed over. The figure after the payment has
  // its condition true only when the two are unequal, so the same amount is not given twice.
  const { entered, payment, receipt, terms, ticked, TotalSelectedInvoice, toMoney } = collection;
  // Typed by the user, unlike the two deductions below. All three are passed on negated, as they
  // come off the invoices, and the line with the invoices' total has its condition true only if
  // they add up to more than 0.
  const { InvoiceCustomAllowance: letOff } = entered;
  const promoted = toMoney(sumOf(ticked, ({ promotionDiscount }) => promotionDiscount));
  // Got as the rest, so that the lines add up: 100 selected, 10 for promotions and 85 in the terms
  // leave 5 for paying early. A new kind of deduction within the terms would land in this figure
  // unless it were subtracted here too.
  const early = toMoney(TotalSelectedInvoice - promoted - terms.InvoiceTotalVal);
  const noWay = blank('cash', screen.text(paymentTexts.none), screen.text(paymentTexts.noneHint));
  return html`<div class="body">${ways.view(screen.onPaymentTypeListTap, noWay)}</div>
    <footer class="foot" ${label({ tap: screen.onPaymentDataLabelTap })}>
      ${paymentFigures(screen, collection, {
        before: [
          [screen.text(texts.invoices, ticked.length), TotalSelectedInvoice, promoted + early + letOff > 0],
          [promotionTexts.title, -promoted, promoted > 0],
          [texts.forEarly, -early, early > 0],
          [texts.letOff, -letOff, letOff > 0],
        ],
        words: { excess: texts.inAdvance },
        after: [
          [
            texts.receiptTotal,
            receipt.ReceiptTotalVal,
            receipt.ReceiptTotalVal !== payment.InvoicePaymentVal,
          ],
        ],
      })}
      ${moreOfPayment.tiles()}
      <div class="acts">
        ${moreOfPayment.moreKey()}
        <button class="btn main" key="Confirm">${screen.text(texts.collect)}</button>
      </div>
    </footer>`;
}

function sharesPage(screen: Screen): TemplateResult {
  // A search narrows the rows but not the figures in the footer, which count the shares of all
  // ticked invoices. The row being typed is marked by comparing objects, which works because
  // shares.found returns the very objects that the keypad was given.
  const { collection, shares, utils } = screen;
  return html`<div class="body">
      ${list({
        rows: shares.found,
        row: (
          share,
        ) => html`<button class="row ${share === shares.keypad.itemRecord ? 'on' : ''}" key="invoice">
          <span class="name">${code(share.invoice.InvoiceNumber)}</span>
          <span class="end ${share.SelectedNewPaymentVal > 0 ? 'entered' : ''}">${utils.money(share.SelectedNewPaymentVal)}</span>
          <span class="meta"><span>${screen.text(texts.remaining)} ${utils.moneyText(share.invoice.RemainingVal)}</span></span>
        </button>`,
        seek: shares.keypad.seek,
        tap: shares.onInvoiceSelectionListTap,
      })}
    </div>
    <footer class="foot" ${label({ tap: shares.onTap })}>
      ${figures(screen, [
        [texts.receiptTotal, collection.receipt.ReceiptTotalVal, true],
        [texts.shared, shares.TotalCollectedInvoice, true],
      ])}
      <div class="figure hero" role="status"><span>${screen.text(texts.toShare)}</span>${utils.money(shares.left)}</div>
      <div class="acts">
        <button class="btn" key="AutoAllocate">${screen.text(texts.automatic)}</button>
        <button class="btn main" key="ConfirmInvoiceSelected">${screen.text(texts.collect)}</button>
      </div>
    </footer>`;
}
