/**
 * Draws the documents of the salesman: on a phone with what can be done with the marked one. On wider screens that is read beside them; its
 * total and the key to print it stand at the same place for each. At a desk they have columns.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { texts } from '../base/translations.ts';
import { CANCELLED, kindOf, type SavedDocument, titleOfSaved } from '../documents/saved/savedKind.ts';
import {
  countOf,
  documentKeys,
  numberOf,
  savedAt,
  savedFilters,
  savedListView,
  savedRows,
  stateOf,
} from '../documents/saved/savedListView.ts';
import {
  documentHead,
  paperFacts,
  paperFilters,
  paperLines,
  paperSums,
  picturesText,
} from '../documents/saved/savedViewerView.ts';
import { icon } from '../kit/icon.ts';
import { label } from '../kit/label.ts';
import { searchEntry } from '../kit/parts.ts';
import { marked } from '../kit/search.ts';
import type { CustomerDocumentsController } from './CustomerDocumentsController.ts';

/**
 * Words that only this view uses. The forms of the count follow the plural rules of each language,
 * five of them in Arabic.
 */
const names = texts({
  number: ['Number', 'الرقم', 'Numéro'],
  customers: ['Customers', 'العملاء', 'Clients'],
  chosen: [
    '{0|1 customer|# customers}',
    '{0|عميل واحد|عميلان|# عملاء|# عميلًا|# عميل}',
    '{0|1 client|# clients}',
  ],
  time: ['Time', 'الوقت', 'Heure'],
  date: ['Date', 'التاريخ', 'Date'],
  customer: ['Customer', 'العميل', 'Client'],
  document: ['Document', 'المستند', 'Document'],
  total: ['Total', 'الإجمالي', 'Total'],
});

export function customerDocumentsView(screen: CustomerDocumentsController): TemplateResult {
  const { isAtDesk, isReadBeside, voucher } = screen;
  // Three cases are told apart. Undefined means that documents are not read beside the list at
  // all, nothing means that they are but none is marked yet, and otherwise the marked one is
  // drawn.
  const beside = isReadBeside ? (voucher ? besides(screen, voucher) : nothing) : undefined;
  return isAtDesk ? deskView(screen, beside) : savedListView(screen, narrow(screen), beside);
}

/** So many of a visit are seen at a glance: there is no number to look for. */
const FEW = 8;

function narrow(screen: CustomerDocumentsController): TemplateResult | typeof nothing {
  const { filterText, hasCustomers, isAtDesk, isInVisit, SelectedCustomerID: chosen, voucherStore } = screen;
  // In a visit, away from the desk, the entry for a number appears only beyond FEW documents: with
  // 8 there is none, with 9 there is. Outside a visit, or at a desk, it is there whatever the
  // count.
  const hasNumber = !isInVisit || isAtDesk || voucherStore.totalCount > FEW;
  // With neither an entry nor a choice of customers there is nothing to narrow by, and the caller
  // gets no empty markup.
  if (!hasNumber && !hasCustomers) return nothing;
  const who = chosen.length > 0 ? screen.text(names.chosen, chosen.length) : screen.text(names.customers);
  return html`${hasNumber ? searchEntry('filterText', screen.text(names.number), filterText) : nothing}
    ${
      hasCustomers
        ? html`<button class="chip" key="Customer" aria-haspopup="dialog" aria-pressed=${chosen.length > 0}>${who}${icon('unfold')}</button>`
        : nothing
    }`;
}

function deskView(screen: CustomerDocumentsController, beside: unknown): TemplateResult {
  const when = screen.text(screen.isByDay ? names.time : names.date);
  // A document without a value has null here, while 0 still counts as money. The currency symbol
  // heads the last column only if at least one row has an amount.
  const hasMoney = screen.voucherStore.rows.some(({ VoucherValue }) => VoucherValue !== null);
  // The six headings have to keep the order of the six cells in deskRow. The empty one stands
  // above the state.
  return html`${savedFilters(screen, narrow(screen))}
    <div class="body">
      <div class="columns heads">
        <span>${when}</span><span>${screen.text(names.customer)}</span><span>${screen.text(names.document)}</span>
        <span>${screen.text(names.number)}</span><span></span><span>${hasMoney ? screen.core.getSetting('CurrencySymbol') : nothing}</span>
      </div>
      ${savedRows(screen, (document) => deskRow(screen, document))}
    </div>
    ${beside}`;
}

function deskRow(screen: CustomerDocumentsController, document: SavedDocument): TemplateResult {
  const { StatusID, VoucherValue } = document;
  // The marked row is found by identity, so the voucher has to be the very object that is in the
  // list; an equal copy would not be marked.
  const look = `${document === screen.voucher ? 'on' : ''} ${StatusID === CANCELLED ? 'past' : ''}`;
  // Using nothing drops the aria-current attribute from the other rows instead of writing false.
  // Amounts lose their sign, so -25 reads as 25, and a document without a value shows its count in
  // that cell.
  return html`<button class="columns ${look}" key="voucher" aria-current=${document === screen.voucher || nothing}>
    <span>${savedAt(screen, document)}</span>
    <span>${marked(screen.lan(document, 'PartyDesc'), screen.typed)}</span>
    <span>${titleOfSaved(screen, document)}</span>
    <span>${numberOf(screen, document)}</span>
    <span>${stateOf(screen, document)}</span>
    <span>${VoucherValue === null ? countOf(screen, document) : screen.utils.moneyText(Math.abs(VoucherValue))}</span>
  </button>`;
}

/** What is known of it stands there at once; its lines come when it has been marked for a moment. */
function besides(screen: CustomerDocumentsController, voucher: SavedDocument): TemplateResult {
  const { opened, pictures, utils } = screen;
  const name = html`${titleOfSaved(screen, voucher)} ${numberOf(screen, voucher)}`;
  // This total comes from the list's own record, so it can be shown before the document has been
  // opened. From then on paperSums takes its place, and the two never stand together.
  const total =
    voucher.VoucherValue === null
      ? nothing
      : html`<div class="figure hero"><span>${screen.text(names.total)}</span>${utils.money(Math.abs(voucher.VoucherValue))}</div>`;
  // The keys are gathered first so that their frame can be left out when there are neither
  // pictures nor a key to print.
  const last = [
    ...(pictures.length > 0
      ? [
          html`<button class="btn" key="AttachImage">${icon('attach')}${picturesText(screen, pictures)}</button>`,
        ]
      : []),
    ...(screen.hasKey('Print')
      ? [html`<button class="btn main" key="Print">${icon('print')}${screen.text('print')}</button>`]
      : []),
  ];
  // One handler on the footer takes the taps of the keys inside it, which it can tell apart by
  // their key attribute. The kind of the document has to be among the kinds of the screen, as the
  // head is drawn without a check for a missing one.
  return html`<footer class="foot" ${label({ tap: screen.onVoucherLabelBottomTap })}>
    <div class="pack if-wide">
      ${documentHead(screen, kindOf(screen.kinds, voucher)!, voucher, name)}
      ${opened ? [paperFacts(screen, opened), paperFilters(screen, opened), html`<div>${paperLines(screen, opened)}</div>`] : nothing}
    </div>
    ${opened ? paperSums(screen, opened) : total}
    ${documentKeys(screen, ['Delete', 'Edit', 'View'])}
    ${last.length > 0 ? html`<div class="acts">${last}</div>` : nothing}
  </footer>`;
}
