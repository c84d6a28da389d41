/** Draws the delivery notes with their ticks, and the invoices that were made of some with what the tax authority says. */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import type { Text } from '../../base/translations.ts';
import { type IconName, icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { code } from '../../kit/number.ts';
import { blank, offlineStrip, tabs, tick } from '../../kit/parts.ts';
import { ClearanceStatus } from '../taxGateways.ts';
import { type ConvertedNote, type DeliveryNote, idOf } from './companyNotes.ts';
import { missingOf } from './convertNotes.ts';
import type { DeliveryNoteConversionController as Screen } from './DeliveryNoteConversionController.ts';
import texts from './texts.ts';

/**
 * Builds the whole screen anew from the controller's present state and keeps none of its own. One
 * flag, isDeliveryNote, picks the active tab, the body and the footer together, so these cannot
 * disagree. Rows come out of the two stores, while amounts are asked of the controller row by row.
 * The buttons carry no handlers, only a key: taps go to the controller through the handlers given
 * to the containers around them or to the lists.
 */
export function deliveryNoteConversionView(screen: Screen): TemplateResult {
  const { deliveryNotesStore, failure, isDeliveryNote } = screen;
  const on = label({ tap: screen.onHeaderContainerTap });
  const count = deliveryNotesStore.totalCount;
  // The count stands in the tab whichever list is open. With 12 notes the text ends in "(12)",
  // with none the brackets are left out.
  const choices = [
    { key: 'new', text: `${screen.text(texts.notes)}${count > 0 ? ` (${count})` : ''}` },
    { key: 'converted', text: screen.text(texts.invoices) },
  ];
  return html`<div ${on}>
      ${tabs(screen.text(texts.lists), isDeliveryNote ? 'new' : 'converted', choices)}
      ${failure ? offline(screen) : nothing}
      ${isDeliveryNote ? nothing : days(screen)}
    </div>
    <div class="body">${isDeliveryNote ? notes(screen) : invoices(screen)}</div>
    <footer class="foot" ${on}>${isDeliveryNote ? noteKeys(screen) : invoiceKeys(screen)}</footer>`;
}

/**
 * Reads failure without a check, so call it only while one is set.
 */
const offline = (screen: Screen): TemplateResult =>
  offlineStrip(
    screen.text(screen.failure!.message, ...(screen.failure!.params ?? [])),
    undefined,
    html`<button class="btn" key="refreshAndShow">${screen.text(texts.again)}</button>`,
  );

/** Stands where a list is empty: it may be so, or nobody can know. */
function empty(screen: Screen, title: Text, more: Text): TemplateResult {
  // The search goes first: a search without a hit says so even while a failure is set.
  if (screen.core.searchIsActive) return blank('search', screen.text(texts.noneFound));
  // After a failure an empty list proves nothing, as only the company knows these documents. So
  // the text must not claim that there are none.
  return screen.failure
    ? blank('offline', screen.text(texts.needsCompany), screen.text(texts.needsCompanyMore))
    : blank('invoice', screen.text(title), screen.text(more));
}

// To invoice ----------------------------------------------------------------------------------------------------------

const notes = (screen: Screen): TemplateResult =>
  html`${screen.deliveryNotesStore.totalCount > 1 && !screen.core.searchIsActive ? allRow(screen) : nothing}
    ${list({
      store: screen.deliveryNotesStore,
      key: idOf,
      row: (note) => noteRow(screen, note),
      tap: screen.onDeliveryNotesListItemTap,
      blank: empty(screen, texts.noNotes, texts.noNotesMore),
    })}`;

/**
 * Stands above the list and outside of its tap handler, so it needs one of its own.
 */
const allRow = (screen: Screen): TemplateResult =>
  html`<div ${label({ tap: screen.onHeaderContainerTap })}>
    <button class="row" key="selectAll" role="checkbox" aria-checked=${screen.allSelected}>
      ${tick(screen.allSelected)}<b class="name">${screen.text(texts.all)}</b>
    </button>
  </div>`;

function noteRow(screen: Screen, note: DeliveryNote): TemplateResult {
  // Ticks are looked up by type and number, such as "3 A7", not by object. What fills
  // selectedVouchers has to use idOf too, or no row shows as ticked.
  const isOn = screen.selectedVouchers.has(idOf(note));
  // The company's list of notes has neither amount nor date. Where knownOf finds nothing, both
  // places stay empty.
  const known = screen.knownOf(note);
  // Only warns: the row can still be ticked. convertNotes checks the same fields again before it
  // converts anything.
  const missing = missingOf(screen.app, note);
  return html`<button class="row" role="checkbox" aria-checked=${isOn} key="note">
    ${tick(isOn)}
    <span class="name">${nameOf(screen, note)}</span>
    <span class="end">${known ? screen.utils.money(known.value) : nothing}</span>
    <span class="meta">
      ${about(screen, note, known?.date ?? null)}
      ${missing ? html`<span class="state warn">${icon('warn')}${screen.text(missing.message, missing.name)}</span>` : nothing}
    </span>
  </button>`;
}

/** Outside of a visit one looks for the customer first. */
const nameOf = (screen: Screen, note: DeliveryNote | ConvertedNote): TemplateResult | string =>
  screen.CustomerID ? code(note.VoucherNumber) : screen.lan(note, 'CustomerDesc');

/**
 * Counterpart of nameOf: with a customer set, the number is the row's name and the type stands
 * here; without one, the customer is the name and the number moves here. Change both together, or
 * the number shows twice or not at all.
 */
function about(screen: Screen, note: DeliveryNote | ConvertedNote, date: string | null): TemplateResult {
  const day = date ? toDMYString(date) : '';
  // Dropping empty parts keeps a type without a day from ending in a lone dot.
  return screen.CustomerID
    ? html`<span>${[screen.lan(note, 'VouTypeName'), day].filter(Boolean).join(' · ')}</span>`
    : html`<span>${code(note.VoucherNumber)} ${day}</span>`;
}

function noteKeys(screen: Screen): TemplateResult {
  const { deliveryNotesStore, selectedVouchers } = screen;
  if (deliveryNotesStore.totalCount === 0) return refreshKey(screen);
  const { size } = selectedVouchers;
  // Confirm is drawn with nothing ticked too and then asks to choose, so its handler must expect
  // an empty selection.
  return html`<div class="acts">
    <button class="btn" key="refreshAndShow" aria-label=${screen.text(texts.refresh)}>${icon('sync')}</button>
    <button class="btn main" key="Confirm">${size > 0 ? screen.text(texts.convert, size) : screen.text(texts.choose)}</button>
  </div>`;
}

const refreshKey = (screen: Screen): TemplateResult =>
  html`<div class="acts"><button class="btn" key="refreshAndShow">${icon('sync')}${screen.text(texts.refresh)}</button></div>`;

// Invoiced ------------------------------------------------------------------------------------------------------------

function days(screen: Screen): TemplateResult {
  // An open end is null: it shows "…" and has no button to clear it. With only the first day set,
  // the two calls give three chips.
  const chip = (key: string, name: Text, day: string | null, clear: string, none: Text) =>
    html`<button class="chip" key=${key} aria-pressed=${day !== null}>${screen.text(name)} ${day ? toDMYString(day) : '…'}</button>
      ${day ? html`<button class="chip" key=${clear} aria-label=${screen.text(none)}>${icon('close')}</button>` : nothing}`;
  return html`<div class="chips">
    ${chip('fromDate', texts.from, screen.fromDateFilter, 'clearFrom', texts.anyFrom)}
    ${chip('toDate', texts.to, screen.toDateFilter, 'clearTo', texts.anyTo)}
  </div>`;
}

const invoices = (screen: Screen): TemplateResult =>
  html`${list({
    store: screen.convertedDNStore,
    key: idOf,
    row: (note) => invoiceRow(screen, note),
    tap: screen.onConvertedDNsListItemTap,
    blank: empty(screen, texts.noInvoices, texts.noInvoicesMore),
  })}`;

function invoiceRow(screen: Screen, note: ConvertedNote): TemplateResult {
  // Needed for the amount alone, as the invoice brings its own date.
  const known = screen.knownOf(note);
  // The label for screen readers adds the number, since each row repeats the same words.
  const chip = (key: string, text: Text) =>
    html`<button class="chip" key=${key} aria-label=${`${screen.text(text)}: ${note.VoucherNumber}`}>${screen.text(text)}</button>`;
  // A div here, where a note's row is itself a button: this one holds several buttons, and buttons
  // cannot be nested.
  return html`<div>
    <button class="row" key="Open">
      <span class="name">${nameOf(screen, note)}</span>
      <span class="end">${known ? screen.utils.money(known.value) : nothing}</span>
      <span class="meta">${about(screen, note, note.VoucherDate)}${decision(screen, note)}</span>
    </button>
    <div class="chips">
      ${note.ZatcaErrorMessage ? chip('Response', texts.answer) : nothing}
      ${note.ZatcaStatusID === ClearanceStatus.rejected ? nothing : chip('Print', texts.print)}
    </div>
  </div>`;
}

/** How the tax authority has decided. */
function decision(screen: Screen, { ZatcaErrorMessage, ZatcaStatusID }: ConvertedNote): TemplateResult {
  const state = (look: string, sign: IconName, text: Text) =>
    html`<span class="state ${look}">${icon(sign)}${screen.text(text)}</span>`;
  if (ZatcaStatusID === ClearanceStatus.rejected) return state('bad', 'stop', texts.rejected);
  // Catches whatever is neither rejected nor cleared, a null status included.
  if (ZatcaStatusID !== ClearanceStatus.cleared) return state('warn', 'clock', texts.waiting);
  // Only cleared invoices get this far, so a message here is a remark and no rejection.
  return ZatcaErrorMessage ? state('warn', 'warn', texts.remarked) : state('', 'check', texts.cleared);
}

/**
 * Takes the value of refreshKey while the module loads, so it has to stay below it.
 */
const invoiceKeys = refreshKey;
