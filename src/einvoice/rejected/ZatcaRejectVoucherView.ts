/** Draws the rejected e-invoices with the reasons of the tax authority, and what has become of earlier ones. */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import type { Text } from '../../base/translations.ts';
import { type IconName, icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { code } from '../../kit/number.ts';
import { blank, tabs, tick } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import type { RejectedInvoice, Standing } from './rejectedInvoices.ts';
import texts from './texts.ts';
import { Filter, type ZatcaRejectVoucherController as Screen } from './ZatcaRejectVoucherController.ts';

/**
 * Taps reach the controller by the key attribute of the button. The foot goes by countNew, which
 * ignores the search, so it stays when a search finds nothing. The row key is built as in the
 * controller's keyOf, with the type, because the number alone is not relied on to be unique.
 */
export function zatcaRejectVoucherView(screen: Screen): TemplateResult {
  const { countNew, FilterID, searchText, zatcaVoucherStore: store } = screen;
  const isNew = FilterID === Filter.New;
  // With two rejected the tab reads "Rejected (2)", whatever is searched; with none the brackets
  // are left out.
  const choices = [
    { key: 'New', text: `${screen.text(texts.new)}${countNew > 0 ? ` (${countNew})` : ''}` },
    { key: 'Processed', text: screen.text(texts.processed) },
  ];
  // For an empty list without a search. An empty search result has its own text.
  const [title, more] = isNew
    ? [texts.noneNew, texts.noneNewMore]
    : [texts.noneProcessed, texts.noneProcessedMore];
  return html`
    <div ${label({ tap: screen.onZatcaRejectVoucherLabelTap })}>
      ${tabs(screen.text(texts.title), isNew ? 'New' : 'Processed', choices)}
    </div>
    <div class="body">
      ${list({
        store,
        row: (voucher) => voucherRow(screen, voucher),
        key: ({ VoucherNumber, VoucherType }) => `${VoucherType} ${VoucherNumber}`,
        tap: screen.onZatcaRejectVoucherTap,
        blank: searchText
          ? blank('search', screen.text(texts.noneFound))
          : blank(isNew ? 'check' : 'invoice', screen.text(title), screen.text(more)),
      })}
    </div>
    ${isNew && countNew > 0 ? foot(screen) : nothing}`;
}

/**
 * The count covers ticked rows in sight: with three ticked and a search that leaves one of them,
 * the button offers one. At zero it can still be tapped, and the controller then asks for a
 * choice.
 */
function foot(screen: Screen): TemplateResult {
  const { areAllTicked, selectedVouchers } = screen;
  const count = selectedVouchers.length;
  return html`<footer class="foot" ${label({ tap: screen.onZatcaRejectVoucherBottomLabelTap })}>
    <p class="quiet">${screen.text(texts.whatNow)}</p>
    <div class="acts">
      <button class="btn" key="SelectAll">${screen.text(areAllTicked ? texts.selectNone : texts.selectAll)}</button>
      <button class="btn main" key="Reissue">${count > 0 ? screen.text(texts.reissue, count) : screen.text(texts.choose)}</button>
    </div>
  </footer>`;
}

function voucherRow(screen: Screen, voucher: RejectedInvoice): TemplateResult {
  const { reasons, standing, VoucherDate, VoucherNumber, VoucherValue } = voucher;
  const isRejected = standing === 'rejected';
  const isOn = screen.isTicked(voucher);
  // The key picks the branch in onZatcaRejectVoucherTap. The label adds the voucher number, since
  // a screen reader would otherwise read the same words for each row.
  const chip = (key: string, text: Text) =>
    html`<button class="chip" key=${key} aria-label=${`${screen.text(text)}: ${VoucherNumber}`}>${screen.text(text)}</button>`;
  // During a visit the list holds one customer, so the name would tell nothing; the voucher type
  // takes its place, as it does when there is no name.
  const customer = screen.menu.VisitedCustomer ? '' : screen.lan(voucher, 'CustomerDesc');
  const row = html`
    <span class="name">${code(VoucherNumber)}</span>
    <span class="end">${screen.utils.money(VoucherValue)}</span>
    <span class="meta">
      <span>${customer ? marked(customer, screen.searchText) : screen.lan(voucher, 'VouTypeName')}</span>
      ${VoucherDate ? html`<span>${toDMYString(VoucherDate)}</span>` : nothing}
    </span>
    <span class="meta">${isRejected ? why(screen, reasons) : state(screen, standing)}</span>`;
  // A rejected row is a button that works as a checkbox; others cannot be ticked. The chips stand
  // beside it, as HTML allows no button inside a button.
  return html`<div>
    ${
      isRejected
        ? html`<button class="row" role="checkbox" aria-checked=${isOn} key="Select">${tick(isOn)}${row}</button>`
        : html`<div class="row">${row}</div>`
    }
    <div class="chips">
      ${isRejected && screen.menu.offers('tolka-customeredit') ? chip('Customer', texts.customer) : nothing}
      ${chip('Response', texts.answer)}${chip('Print', texts.print)}
    </div>
  </div>`;
}

/**
 * Without reasons the joined text is empty and the fallback shows. The direction is found from the
 * text itself, as a reason need not be in the language of the app.
 */
const why = (screen: Screen, reasons: readonly string[]): TemplateResult =>
  html`<span class="state bad">${icon('stop')}<span dir="auto">${reasons.join(' · ') || screen.text(texts.noReason)}</span></span>`;

/**
 * The type check demands an entry for each standing, so a new one cannot be forgotten here.
 */
const standings = {
  rejected: ['bad', 'stop', texts.rejected],
  waiting: ['warn', 'clock', texts.waiting],
  cleared: ['', 'check', texts.cleared],
  cancelled: ['', 'ban', texts.cancelled],
} as const satisfies Record<Standing, [look: string, sign: IconName, text: Text]>;

function state(screen: Screen, standing: Standing): TemplateResult {
  const [look, sign, text] = standings[standing];
  return html`<span class="state ${look}">${icon(sign)}${screen.text(text)}</span>`;
}
