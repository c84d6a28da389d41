/** Draws the three pages on which a day is closed. */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import type { HeldInvoice } from '../../core/product/heldInvoices.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { num } from '../../kit/number.ts';
import { blank, fact, tickKey } from '../../kit/parts.ts';
import { countedMoney, countTotals } from '../money/countView.ts';
import type { CloseWorkingDayController as Screen } from './CloseWorkingDayController.ts';
import { afterClosing, figuresOfDay, sales } from './dayFigures.ts';
import texts from './texts.ts';

/**
 * Needs an open page, since the name of the page picks the function that draws it. A name that is
 * missing from the table would end in a call of undefined.
 */
export function closeWorkingDayView(screen: Screen): TemplateResult {
  const pages = { held: heldPage, money: moneyPage, summary: summaryPage };
  return pages[screen.page!.name as keyof typeof pages](screen);
}

// What waits at the counter ---------------------------------------------------------------------------------------------

function heldPage(screen: Screen): TemplateResult {
  // The chips for the kinds appear only when there are at least two, because a single one would
  // narrow nothing. The empty list has two texts: one when nothing is held at all, the other when
  // the filter or the search leaves no row.
  const { held } = screen;
  // The key is what comes back in the tap and is compared with `FilterValue`. It is the
  // description in the first language, while the name on the chip is in the language of the user.
  const chip = (key: string, name: string) =>
    html`<button class="chip" key=${key} aria-pressed=${held.FilterValue === key}>${name}</button>`;
  // The buttons carry only a `key`; the `label` around them has the one handler, which tells them
  // apart by it. A new button therefore needs a key that the controller knows. On the chips an
  // unknown key is taken for a kind to filter by.
  return html`<div class="chips" ${label({ tap: screen.onInProcessInvoicesLabelTap })}>
      ${held.order.chip()}
      <button class="chip" key="SelectAll" aria-pressed=${held.isFull}>${screen.text(texts.selectAll)}</button>
      ${
        held.kinds.length > 1
          ? html`${chip('All', screen.text(texts.all))}
            ${held.kinds.map((one) => chip(one.InvoiceDescLan1 ?? '', screen.lan(one, 'InvoiceDesc')))}`
          : nothing
      }
    </div>
    <div class="body">${list({
      store: held.store,
      key: ({ InvoiceID }) => InvoiceID,
      row: (invoice: HeldInvoice) => heldRow(screen, invoice),
      tap: screen.onInProcessInvoicesListItemTap,
      blank: blank('check', screen.text(held.store.totalCount === 0 ? texts.noneHeld : 'NoResult')),
    })}</div>
    <footer class="foot" ${label({ tap: screen.onInProcessInvoicesLabelBottomTap })}>
      <div class="acts">
        ${held.mayGiveUp ? html`<button class="btn" key="Delete">${icon('delete')}${screen.text(texts.giveUp)}</button>` : nothing}
        ${held.mayWait ? html`<button class="btn" key="Keep">${icon('clock')}${screen.text(texts.keep)}</button>` : nothing}
      </div>
      <div class="acts">
        <button class="btn" key="Exit">${screen.text(texts.exit)}</button>
        <button class="btn main" key="Next">${screen.text(texts.next)}</button>
      </div>
    </footer>`;
}

/**
 * Tick and row are separate keys, `selectItem` and `View`, so marking an invoice does not open it.
 * The clock shows `keepVoucher`, which is independent of the tick: a kept invoice can be marked
 * again, and then given up.
 */
function heldRow(screen: Screen, invoice: HeldInvoice): TemplateResult {
  const { InvoiceDate, InvoiceTotalVal, keepVoucher, selectedVoucher } = invoice;
  // An empty customer name falls back to the kind as well, not only a missing one, so the row and
  // the label of its tick have something to show.
  const name = screen.lan(invoice, 'CustomerDesc') || screen.lan(invoice, 'InvoiceDesc');
  return html`<div class="branch" style="--depth: 0">
    ${tickKey('selectItem', selectedVoucher === 1, screen.text(texts.mark, name))}
    <button class="row" key="View">
      <span class="name">${name}</span>
      <span class="end">${screen.utils.money(InvoiceTotalVal)}</span>
      <span class="meta">
        <span>${screen.lan(invoice, 'InvoiceDesc')} · ${screen.utils.toLocalizationString(InvoiceDate, true)} · ${screen.lan(invoice, 'HHUserDesc')}</span>
        ${keepVoucher ? html`<span class="state">${icon('clock')}${screen.text(texts.kept)}</span>` : nothing}
      </span>
    </button>
  </div>`;
}

// The money -------------------------------------------------------------------------------------------------------------

function moneyPage(screen: Screen): TemplateResult {
  // `aside` is only a hint above the count and is not subtracted here; he is asked to leave that
  // money out himself. At zero the strip is absent.
  const { aside, count, more, Note, utils } = screen;
  const hint = screen.text(texts.aside, utils.moneyText(aside));
  // Exit and Next are handled by the controller itself. The tiles and the key from `more` share
  // this footer, and their taps reach `more.tap` through the same handler.
  return html`${aside > 0 ? html`<div class="strip"><span>${hint}</span></div>` : nothing}
    <div class="body">
      ${countedMoney(count)}
      ${Note ? html`<div class="pack"><p dir="auto">${Note}</p></div>` : nothing}
    </div>
    <footer class="foot" ${label({ tap: screen.onPaymentListLabelTap })}>
      ${more.tiles()}${countTotals(count)}
      <div class="acts">
        <button class="btn" key="Exit">${screen.text(texts.exit)}</button>
        ${more.moreKey()}
        <button class="btn main" key="Next">${screen.text(texts.next)}</button>
      </div>
    </footer>`;
}

// What it came to -------------------------------------------------------------------------------------------------------

type Figure = (typeof figuresOfDay | typeof afterClosing)[number];

/**
 * The figures were read when the page was opened and are only laid out here. A note taken on this
 * page shows up above them, beside the totals of the count.
 */
function summaryPage(screen: Screen): TemplateResult {
  const { count, dashboardData, Note } = screen;
  // Compares keys, so the four entries in `sales` stay visible even at zero. With no sales and no
  // transfers the day still shows sold, returned, net and the number of sales.
  const isSale = ([key]: Figure) => sales.some(([one]) => one === key);
  // A counter that was not delivered is treated as zero. The test is for unequal, so a negative
  // figure is shown too.
  const has = ([key]: Figure) => (dashboardData[key] ?? 0) !== 0;
  // The first block is headed "Today" or, for an earlier day, with its date. The second is left
  // out completely when each counter after the closing is zero; otherwise it holds just those that
  // are not. With 3 sales and no transfers after the closing, no transfer line appears.
  return html`<div class="body blocks">
      <section class="pack">
        ${countTotals(count)}
        ${Note ? html`<p dir="auto">${Note}</p>` : nothing}
      </section>
      ${figures(
        screen,
        screen.isOfToday ? screen.text(texts.today) : toDMYString(screen.workingDayData.WorkingDayDate),
        figuresOfDay.filter((one) => isSale(one) || has(one)),
      )}
      ${afterClosing.some(has) ? figures(screen, screen.text(texts.afterClosing), afterClosing.filter(has)) : nothing}
    </div>
    <footer class="foot" ${label({ tap: screen.onSummaryConfirmLabelTap })}>
      <div class="acts">
        <button class="btn" key="Back">${screen.text('back')}</button>
        <button class="btn" key="Note" aria-label=${screen.text(texts.note)}>${icon('edit')}</button>
        <button class="btn main" key="Finish">${screen.text(texts.finish)}</button>
      </div>
    </footer>`;
}

/**
 * The third element of an entry decides how its value is written: `NumberOfSalesTrans` has `true`,
 * so 12 appears as a plain number, while `TodaySales` has none and is written as money. A missing
 * value is drawn as zero.
 */
function figures(screen: Screen, title: string, shown: readonly Figure[]): TemplateResult {
  return html`<section class="pack">
    <h2 class="head">${title}</h2>
    <dl class="facts">${shown.map(([key, name, isCount]) => {
      const value = screen.dashboardData[key] ?? 0;
      return fact(screen.text(name), isCount ? num(value) : screen.utils.money(value));
    })}</dl>
  </section>`;
}
