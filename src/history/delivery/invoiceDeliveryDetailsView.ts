/** Draws an invoice that is handed over: its lines with what the customer has got of them, and all of it once more before it counts. */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { num } from '../../kit/number.ts';
import { blank, tickKey } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import type { InvoiceDeliveryDetailsController as Screen } from './InvoiceDeliveryDetailsController.ts';
import { type DeliveredLine, missingOf, totalsOf } from './invoicesToDeliver.ts';
import texts from './texts.ts';

/**
 * The page has to be set before the first draw, since a null page throws here. Only the name
 * 'summary' leads to the totals; any other page name draws the list where quantities are entered.
 */
export const invoiceDeliveryDetailsView = (screen: Screen): TemplateResult =>
  screen.page!.name === 'summary' ? summaryPage(screen) : itemsPage(screen);

/** Mostly all of it was delivered: that takes one tap. */
function itemsPage(screen: Screen): TemplateResult {
  const { items, lines } = screen;
  // A line counts as open while nothing was entered for it, and 0 is an entry. With quantities
  // null, 0 and 5 the button for all lines is drawn; with 0, 0 and 5 it is gone.
  const isOpen = lines.some(({ DeliveredQty }) => DeliveredQty === null);
  return items.view({
    above: !isOpen
      ? nothing
      : html`<div class="pack" ${label({ tap: screen.deliverAllQty })}>
          <button class="btn" key="AllDelivered">${icon('check')}${screen.text(texts.allDeliveredKey)}</button>
        </div>`,
    rows: list({
      store: items.store,
      // The line number keeps rows apart where the same item is invoiced twice or in several
      // batches; the item's ID would give such rows the same key.
      key: ({ LineNo }: DeliveredLine) => LineNo,
      row: (line: DeliveredLine) => row(screen, line),
      seek: items.keypad.seek,
      tap: screen.onItemListItemTap,
      blank: items.nothingFound,
    }),
  });
}

/**
 * The row, the name and the entered quantity share the key DeliveredQty, while the tick, minus,
 * plus and reason buttons carry keys of their own. Renaming one means changing what handles the
 * taps too.
 */
function row(screen: Screen, line: DeliveredLine): TemplateResult {
  const { items } = screen;
  const { DeliveredQty, OriginalQty } = line;
  const name = screen.lan(line, 'ItemName');
  // An open line has null here, so it is never whole, not even when the invoiced quantity is 0.
  const isWhole = DeliveredQty === OriginalQty;
  const isEntered = DeliveredQty !== null;
  // Of 10 invoiced, null gives 0 missing, 4 gives 6 and 12 gives -2. So neither an open line nor
  // one above the invoice is marked as short.
  const isShort = missingOf(line) > 0;
  // This picks how a shortage is shown: as a button that asks for the reason where there are
  // reasons to choose from, otherwise as a plain warning inside the row.
  const hasReasons = screen.reasonsFor(line).length > 0;
  // The row that the keypad is working on is found by identity, so a copy of the line with equal
  // values would not be highlighted.
  return html`<div class="row ${line === items.keypad.itemRecord ? 'on' : ''}" key="DeliveredQty">
      ${tickKey('CopyOriginalQty', isWhole, screen.text(texts.deliverAllOf, name))}
      <button class="name" key="DeliveredQty">${marked(name, items.searchtext)}</button>
      <span class="end stepper" role="group" aria-label=${name}>
        <button class="tool" key="DeliveredQtyMinus" aria-label=${screen.text(isEntered ? texts.less : texts.none)}>${icon('minus')}</button>
        ${isEntered ? html`<button class="entered" key="DeliveredQty">${screen.quantityOf(line)}</button>` : nothing}
        <button class="tool" key="DeliveredQtyAdd" aria-label=${screen.text(texts.more)}>${icon('plus')}</button>
      </span>
      <span class="meta">${screen.text(texts.invoicedQty, screen.invoiced(line))}</span>
      ${batchOf(line) ? html`<span class="meta">${batchOf(line)}</span>` : nothing}
      ${isShort && !hasReasons ? html`<span class="meta">${missing(screen, line)}</span>` : nothing}
    </div>
    ${
      isShort && hasReasons
        ? html`<div class="chips">
            <button class="chip ${screen.needsReason(line) ? 'main' : ''}" key="AddReason">${icon('warn')}${missingText(screen, line)} ·
              ${screen.reasonOf(line) ?? screen.text(texts.why)}</button>
          </div>`
        : nothing
    }`;
}

/**
 * Only null means that there is no batch; 0 still shows whatever number or date is known. Empty
 * parts are dropped, so a batch 'B7' without a date text reads 'B7' with no dot after it, and
 * callers leave out an empty result.
 */
const batchOf = ({ BatchID, ExpiryDate, ItemBatch }: DeliveredLine): string =>
  BatchID === null ? '' : [ItemBatch, toDMYString(ExpiryDate)].filter(Boolean).join(' · ');

/**
 * Gives the shortage in the units of the line. Callers ask for it only where missingOf is above 0.
 */
const missingText = (screen: Screen, line: DeliveredLine): string =>
  screen.text(texts.missingQty, screen.utils.unitText(line, missingOf(line)));
const missing = (screen: Screen, line: DeliveredLine): TemplateResult =>
  html`<span class="state warn">${icon('warn')}${missingText(screen, line)}</span>`;

// All of it -----------------------------------------------------------------------------------------------------------

function summaryPage(screen: Screen): TemplateResult {
  const { app, itemSummaryStore, lines } = screen;
  // The totals are taken over the lines of the screen and not over itemSummaryStore, so what the
  // list shows or how it is sorted has no part in them.
  const { delivered, difference, original } = totalsOf(app, lines);
  // One handler serves both the chips above the list and the buttons in the footer, and has to
  // tell them apart by key.
  const on = label({ tap: screen.onItemSummaryLabelTap });
  return html`<div class="chips" ${on}>${screen.orderOfSummary.chip()}${details(screen)}</div>
    <div class="body">
      ${list({
        store: itemSummaryStore,
        key: ({ LineNo }: DeliveredLine) => LineNo,
        row: (line: DeliveredLine) => summaryRow(screen, line),
        blank: blank('search', screen.text('nothingFound')),
      })}
    </div>
    <footer class="foot" ${on}>
      <dl class="facts">
        ${fact(screen.text(texts.invoiced), original)}
        ${fact(screen.text(texts.delivered), delivered)}
        ${fact(screen.text(texts.missing), difference)}
      </dl>
      <div class="acts">
        <button class="btn" key="Confirm">${screen.text(texts.save)}</button>
        <button class="btn main" key="ConfirmAndSend">${screen.text(texts.saveAndSend)}</button>
      </div>
    </footer>`;
}

/**
 * The bdi element isolates the value, so that digits and units keep their order within Arabic
 * text.
 */
const fact = (name: string, value: string): TemplateResult =>
  html`<div><dt>${name}</dt><dd><bdi>${value}</bdi></dd></div>`;

function summaryRow(screen: Screen, line: DeliveredLine): TemplateResult {
  const isShort = missingOf(line) > 0;
  // A reason is shown only while something is missing, even if the line still holds one from
  // before. A short line with the reason 'Damaged' and batch 'B7' reads 'Damaged · B7'; with
  // neither, the item number takes the place.
  const about = [isShort && screen.reasonOf(line), batchOf(line)].filter(Boolean).join(' · ');
  return html`<div class="row">
    <span class="name">${marked(screen.lan(line, 'ItemName'), screen.typed)}</span>
    <span class="end entered">${screen.quantityOf(line)}</span>
    <span class="meta"><span>${about || line.ItemNumber}</span>${isShort ? missing(screen, line) : nothing}</span>
  </div>`;
}

/** Who has brought it, and what else was noted. */
function details(screen: Screen): TemplateResult {
  const { noted, person } = screen.details;
  // Pictures and files are counted together: 2 pictures and 1 file show 3, and a sum of 0 draws no
  // second chip.
  const pictures = noted.pictures.length + noted.files.length;
  return html`<button class="chip" key="Option">${icon('user')}${person || screen.text(texts.whoDelivered)}
    ${noted.reference ? html` · <bdi>${noted.reference}</bdi>` : nothing}</button>
    ${pictures > 0 ? html`<button class="chip" key="Option">${icon('camera')}${num(pictures)}</button>` : nothing}`;
}
