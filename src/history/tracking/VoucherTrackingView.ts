/** Draws the vouchers with what the company says about each of them, and the lines of one. */
import { html, nothing, type TemplateResult } from 'lit';
import { diffDays, toDMYString, toTolkaDate } from '../../base/dates.ts';
import type { Text } from '../../base/translations.ts';
import type { NewMessageBoxController } from '../../core/messages/core-newmessagebox.ts';
import { question, templates } from '../../core/messages/question.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Failure } from '../../data/outcomes.ts';
import { CANCELLED } from '../../documents/saved/savedKind.ts';
import { sentState } from '../../documents/saved/sentState.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { code, num } from '../../kit/number.ts';
import { blank, ghosts, offlineStrip } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import { age } from '../../ui/figures/age.ts';
import texts from './texts.ts';
import { hasLines, kindOf, type TrackedLine, type TrackedVoucher } from './trackedVouchers.ts';
import type { VoucherTrackingController as Screen } from './VoucherTrackingController.ts';
import { isRefused, type ListedVoucher, type WaitingVoucher } from './waitingVouchers.ts';

/**
 * The controller sets selectedRecord before it opens the page named details, which is why it is
 * taken as present here.
 */
export const voucherTrackingView = (screen: Screen): TemplateResult =>
  screen.page!.name === 'details' ? details(screen, screen.selectedRecord!) : vouchers(screen);

/**
 * Makes one style for the whole body out of the totals of the rows it gets. It needs nothing but
 * VouTotalVal, so the lines of a voucher fit as well as the vouchers.
 */
const amountsIn = ({ utils }: Screen, rows: readonly Pick<TrackedVoucher, 'VouTotalVal'>[]): string =>
  utils.amountsStyle(rows, ({ VouTotalVal }) => VouTotalVal);

/** In the currency of the voucher, which may be another than the company's. */
const amount = ({ utils }: Screen, voucher: ListedVoucher, value = voucher.VouTotalVal): TemplateResult =>
  'saved' in voucher || !voucher.CurrencySymbol
    ? utils.money(value)
    : num(utils.moneyText(value), voucher.CurrencySymbol);

function vouchers(screen: Screen): TemplateResult {
  // A failure is told in a strip above the rows while there are some, and in their place when
  // there are none. Ghosts appear only while asking with an empty store, so a refresh leaves the
  // rows standing. The row key joins type, number and whether it is waiting: order 17 is "1 17
  // false" when told and "1 17 true" when waiting, so both can be listed together.
  const { failure, isAsking, toldAt, typed, voucherTrackingStore: store } = screen;
  return html`<div class="chips" ${label({ tap: screen.onVoucherTrackingLabelTap })}>
      ${filterChips(screen)}${age(screen, 'Refresh', toldAt, isAsking)}
    </div>
    <div class="body" style=${amountsIn(screen, store.rows)}>
      ${failure && store.totalCount > 0 ? offlineStrip(...whyOf(screen, failure)) : nothing}
      ${
        isAsking && store.totalCount === 0
          ? ghosts(screen.text(texts.asking))
          : list({
              store,
              row: (voucher: ListedVoucher) => row(screen, voucher),
              key: (voucher) => `${voucher.VouType} ${voucher.VouNumber} ${'saved' in voucher}`,
              tap: screen.onVoucherTrackingListItemTap,
              blank: typed ? blank('search', screen.text('nothingFound')) : empty(screen),
            })
      }
    </div>`;
}

/** The days say what is listed; whatever else narrows it is told by the pressed chip, and by the way back to all of it. */
function filterChips(screen: Screen): TemplateResult {
  // Chosen days win over the period. Without them the chip counts back: a period of 7 reads "Last
  // 7 days".
  const { days, isNarrowed, period } = screen.filter;
  const shown = days
    ? screen.text(texts.fromTo, ...days.map(toDMYString))
    : screen.text(texts.lastDays, period);
  return html`<button class="chip" key="Filter" aria-pressed=${isNarrowed} aria-haspopup="dialog"
      aria-label=${screen.text(texts.filter, shown)}>${icon('filter')}${shown}</button>
    ${isNarrowed ? html`<button class="chip" key="ShowAll">${icon('close')}${screen.text(texts.showAll)}</button>` : nothing}`;
}

/**
 * Only notAssigned brings its own message, without a second line. Any other reason reads as a
 * company that does not answer, with the hint to try again. The pair is spread into the strip or
 * the blank as title and text.
 */
const whyOf = (screen: Screen, { message, params = [], reason }: Failure): [title: string, text?: string] =>
  reason === 'notAssigned'
    ? [screen.text(message, ...params)]
    : [screen.text(texts.unreached), screen.text(texts.unreachedHint)];

function empty(screen: Screen): TemplateResult {
  // The failure comes first, because without an answer nobody can say that nothing was sent. A
  // search without a hit does not get here, as the list then shows its own blank.
  const { failure, filter } = screen;
  if (failure) return blank('offline', ...whyOf(screen, failure));
  return filter.isNarrowed
    ? blank('filter', screen.text(texts.noneFound))
    : blank('list', screen.text(texts.none), screen.text(texts.noneHint));
}

function row(screen: Screen, voucher: ListedVoucher): TemplateResult {
  const { typed, utils } = screen;
  const { VouDate, VouNumber, VouTotalVal } = voucher;
  // Both sources use the same code for cancelled but keep it in different places. Either way the
  // row is drawn as past.
  const status = 'saved' in voucher ? voucher.saved.StatusID : voucher.VouStatusID;
  const at = toTolkaDate(VouDate);
  // A day difference of 0 means today, and then toLocalizationString takes the place of the date.
  // If no date could be made of VouDate, the row falls back to toDMYString.
  const isToday = at && diffDays(screen.now(), at) === 0;
  const kind = kindOf(voucher);
  const name = kind ? screen.text(kind.name) : '';
  // With a customer, his name leads and the kind moves to the line below. Without one the kind
  // leads and is not repeated. A type that is not in trackedKinds has an empty name.
  const party = screen.lan(voucher, 'CustomerDesc');
  return html`<button class="row ${status === CANCELLED ? 'past' : ''}" key="voucher">
    <span class="name">${marked(party || name, typed)}</span>
    ${VouTotalVal ? html`<span class="end">${amount(screen, voucher)}</span>` : nothing}
    <span class="meta"><span>
      ${party ? `${name} ` : nothing}${code(VouNumber)} · ${isToday ? utils.toLocalizationString(at, true) : toDMYString(VouDate)}
    </span></span>
    <span class="meta"><span>${'saved' in voucher ? waitingState(screen, voucher) : stateAndNote(screen, voucher)}</span></span>
  </button>`;
}

/**
 * Being refused is looked at first, since it outweighs whatever sentState would say about the
 * saved voucher.
 */
const waitingState = (screen: Screen, voucher: WaitingVoucher): TemplateResult =>
  isRefused(voucher)
    ? html`<span class="state bad">${icon('stop')}${screen.text(texts.refused)}</span>`
    : sentState(screen, voucher.saved);

/**
 * The note is free text and may run in the other direction than the screen, so bdi keeps it from
 * disturbing the order of what surrounds it.
 */
const stateAndNote = (screen: Screen, voucher: TrackedVoucher) =>
  html`${stateOf(screen, voucher)}${voucher.ProgressNote ? html` · <bdi>${voucher.ProgressNote}</bdi>` : nothing}`;

/**
 * The three rejected codes share one sign and one colour, and their words tell them apart.
 */
const [APPROVED, REJECTED] = ['A', ['R', 'U', 'D']];

/** Only what has gone wrong has a colour. */
function stateOf(screen: ScreenController, voucher: TrackedVoucher): TemplateResult {
  const { VouStatusID } = voucher;
  const isRejected = REJECTED.includes(VouStatusID);
  // A code that is not approved, rejected or cancelled gets the sign "more". Its words come from
  // the voucher itself, so a new code still has a text.
  const sign =
    VouStatusID === APPROVED ? 'check' : isRejected ? 'stop' : VouStatusID === CANCELLED ? 'ban' : 'more';
  return html`<span class="state ${isRejected ? 'bad' : ''}">${icon(sign)}${screen.lan(voucher, 'VouStatus')}</span>`;
}

// One of them -------------------------------------------------------------------------------------------------------------

function details(screen: Screen, voucher: TrackedVoucher): TemplateResult {
  const { order, utils, vouDetailsStore: store } = screen;
  const { ProgressNote, VouDate } = voucher;
  const sort = html`<div class="chips" ${label({ tap: screen.onVoucherTrackingLabelTap })}>${order.chip()}</div>`;
  // Sorting is offered from two lines on; with one or none there is nothing to order.
  return html`${store.totalCount > 1 ? sort : nothing}
    <div class="body" style=${amountsIn(screen, store.rows)}>
      <div class="pack"><div class="asks">
        <b>${screen.lan(voucher, 'CustomerDesc')}</b>
        <span class="state">${icon('clock')}${toDMYString(VouDate)} ${utils.toLocalizationString(VouDate, true)}</span>
        ${stateOf(screen, voucher)}
        ${ProgressNote ? html`<p><bdi>${ProgressNote}</bdi></p>` : nothing}
      </div></div>
      ${credit(screen, voucher)}${hasLines(voucher) ? lines(screen) : nothing}
    </div>
    ${foot(screen, voucher)}`;
}

/**
 * An empty value draws neither name nor value, so callers pass what they have without checking it
 * first.
 */
const fact = (screen: ScreenController, name: Text, value: string | null | undefined) =>
  value ? html`<div><dt>${screen.text(name)}</dt><dd class="lines"><bdi>${value}</bdi></dd></div>` : nothing;

/** What money is asked back for. */
function credit(screen: Screen, { CustomReason, InvoiceNumber, VouCNRDate }: TrackedVoucher) {
  // The date of request alone does not open this block; it needs a reason or an invoice.
  if (!CustomReason && !InvoiceNumber) return nothing;
  return html`<div class="pack"><dl class="facts fields">
    ${fact(screen, texts.invoice, InvoiceNumber)}
    ${fact(screen, texts.requestedOn, toDMYString(VouCNRDate))}
    ${fact(screen, texts.reason, CustomReason)}
  </dl></div>`;
}

function lines(screen: Screen): unknown {
  const { isReading, linesFailure, vouDetailsStore: store } = screen;
  // Reading comes before failure and failure before the list, so an empty store is not drawn as a
  // voucher without lines while its answer is still out.
  if (isReading) return ghosts(screen.text(texts.asking), 3);
  if (linesFailure) return blank('offline', ...whyOf(screen, linesFailure));
  return list({
    store,
    row: (line: TrackedLine) => lineRow(screen, line),
    // ItemNumber may be null, and nothing here keeps it from occurring twice, so the place among
    // all rows serves as key.
    key: (line) => store.allRows.indexOf(line),
    ...(screen.typed && { blank: blank('search', screen.text('nothingFound')) }),
  });
}

/** Payments have no quantity, and what goes from van to van has no value. */
function lineRow(screen: Screen, line: TrackedLine): TemplateResult {
  const { typed, utils } = screen;
  const { ItemNumber, ItemTotalValue, item, TotalItemQty, VouTotalVal } = line;
  // With a known item the quantity is put in its units. Otherwise the bare number in the smallest
  // unit is shown, and 0 shows nothing.
  const quantity = item ? utils.unitCounts(item, TotalItemQty) : TotalItemQty ? num(TotalItemQty) : nothing;
  // The end of the row holds the value if there is one, else the quantity. With a value of 40 and
  // a quantity of 12, 40 stands at the end and 12 beside the item number; with a value of 0, 12
  // moves to the end and is left out below.
  return html`<div class="row">
    <span class="name">${marked(screen.lan(line, 'ItemName'), typed)}</span>
    <span class="end">${VouTotalVal ? amount(screen, screen.selectedRecord!, VouTotalVal) : quantity}</span>
    <span class="meta">
      <span>${marked(ItemNumber ?? '', typed)}${VouTotalVal && TotalItemQty ? html` · ${quantity}` : nothing}</span>
      ${ItemTotalValue ? html`<span>${screen.text(texts.invoiced, utils.moneyText(ItemTotalValue))}</span>` : nothing}
    </span>
  </div>`;
}

function foot(screen: Screen, voucher: TrackedVoucher): TemplateResult | typeof nothing {
  const { linesFailure } = screen;
  const print = kindOf(voucher)?.print;
  // After a failure, the key to try again takes the place of the print key. The delivery key does
  // not depend on the lines and stays. What does not apply is false or undefined and is filtered
  // out, so the length tells whether there are keys.
  const acts = [
    isDelivered(voucher) &&
      html`<button class="btn" key="MoreDetails">${icon('truck')}${screen.text(texts.delivery)}</button>`,
    linesFailure &&
      html`<button class="btn main" key="Again">${icon('sync')}${screen.text(texts.again)}</button>`,
    print &&
      !linesFailure &&
      html`<button class="btn main" key=${print}>${icon('print')}${screen.text('print')}</button>`,
  ].filter(Boolean);
  // A voucher without a total and without keys has no foot. With only one of the two, only that
  // part is drawn.
  if (!voucher.VouTotalVal && acts.length === 0) return nothing;
  return html`<footer class="foot" ${label({ tap: screen.onVoucherTrackingLabelTap })}>
    ${
      voucher.VouTotalVal
        ? html`<div class="figure hero"><span>${screen.text(texts.total)}</span>${amount(screen, voucher)}</div>`
        : nothing
    }
    ${acts.length > 0 ? html`<div class="acts">${acts}</div>` : nothing}
  </footer>`;
}

// Where its goods go ------------------------------------------------------------------------------------------------------

const isDelivered = ({ ShippingAddressDescLan1, VouDeliveryDate, VouNote, VouPickupDate }: TrackedVoucher) =>
  Boolean(ShippingAddressDescLan1 || VouDeliveryDate || VouPickupDate || VouNote);

// Runs when the module is loaded, so the box is known before the controller asks for it. The name
// has to be spelled the same here, in showNewMessageBox and in the messages of texts.ts.
templates({
  vocherTrackingDetailsMessage: (box: NewMessageBoxController<TrackedVoucher>) => {
    // LabelData is the voucher that the controller passed along. Its number goes to the question
    // as the value for {0} in the title.
    const { LabelData: voucher } = box;
    return question(
      box,
      ['button1'],
      [voucher.VouNumber],
      html`<dl class="facts fields">
        ${fact(box, texts.deliveredOn, toDMYString(voucher.VouDeliveryDate))}
        ${fact(box, texts.pickedUpOn, toDMYString(voucher.VouPickupDate))}
        ${fact(box, texts.place, box.lan(voucher, 'ShippingLocationName'))}
        ${fact(box, texts.address, box.lan(voucher, 'ShippingAddressDesc'))}
        ${fact(box, texts.note, voucher.VouNote)}
      </dl>`,
    );
  },
});
