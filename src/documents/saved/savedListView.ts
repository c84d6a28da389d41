/** Draws saved documents, and below them what can be done with the marked one. */
import { html, nothing, type TemplateResult } from 'lit';
import { diffDays, toDMYString, toTolkaDate } from '../../base/dates.ts';
import { texts } from '../../base/translations.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { code, num } from '../../kit/number.ts';
import { blank } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import type { DocumentKey, SavedListController as Screen } from './SavedListController.ts';
import { CANCELLED, kindOf, nameOfSaved, type SavedDocument, titleOfSaved, UPLOADED } from './savedKind.ts';

const names = texts({
  kinds: ['Kinds of documents', 'أنواع المستندات', 'Types de documents'],
  to: ['to {0}', 'إلى {0}', 'au {0}'],
  items: ['{0|item|items}', '{0|صنف|صنفان|أصناف|صنفًا|صنف}', '{0|article|articles}'],
  cancelled: ['cancelled', 'ملغى', 'annulé'],
  /** The company was asked, and has not answered. */
  cancelling: ['being cancelled', 'قيد الإلغاء', "en cours d'annulation"],
  notSent: ['not sent yet', 'لم يُرسل بعد', 'pas encore envoyé'],
  rejected: ['e-invoice rejected', 'مرفوضة ضريبيًا', 'facture refusée'],
  noneInDays: ['Nothing in these days', 'لا شيء في هذه الأيام', 'Rien à ces dates'],
  noneSuch: ['Nothing like that here', 'لا شيء من هذا هنا', 'Rien de tel ici'],
  View: ['Open', 'فتح', 'Ouvrir'],
  Edit: ['Edit', 'تعديل', 'Modifier'],
  Print: ['Print', 'طباعة', 'Imprimer'],
  Delete: ['Cancel {0}', 'إلغاء {0}', 'Annuler {0}'],
});

/**
 * `narrow` are further filters, on a line of their own. Where the marked document is read beside the list, `beside` takes the place of the foot.
 */
export function savedListView(screen: Screen, narrow: unknown = nothing, beside?: unknown): TemplateResult {
  const { create, voucherStore } = screen;
  const isNew = create && voucherStore.totalCount === 0;
  return html`${isNew ? nothing : savedFilters(screen, narrow)}
    <div class="body" style=${screen.utils.amountsStyle(voucherStore.rows, ({ VoucherValue }) => Math.abs(VoucherValue ?? 0))}>
      ${savedRows(screen, (document) => row(screen, document), isNew ? blank('list', screen.text(create.none), screen.text(create.hint)) : undefined)}
    </div>
    ${beside ?? (screen.voucher || create ? foot(screen, screen.voucher) : nothing)}`;
}

/** The kinds; then the days and whatever else a list is narrowed by, with its order. */
export function savedFilters(screen: Screen, narrow: unknown = nothing): TemplateResult {
  const { choices, chosen, fromDate, hasDays, order, toDate } = screen;
  const day = (key: string, sign: unknown, text: string) =>
    html`<button class="chip" key=${key} aria-haspopup="dialog">${sign}${text}</button>`;
  const kinds = choices.map(
    ({ key, text }) => html`<button class="chip" key=${key} aria-pressed=${key === chosen}>${text}</button>`,
  );
  const isLong = hasDays || narrow !== nothing;
  // One document has no order.
  if (!isLong && screen.voucherStore.totalCount < 2) return html``;
  return html`<div ${label({ tap: screen.onVoucherLabelHeaderTap, input: screen.onVoucherLabelHeaderChange })}>
    ${
      isLong && kinds.length === 0
        ? nothing
        : html`<div class="chips" role="group" aria-label=${screen.text(names.kinds)}>${isLong ? nothing : order.chip()}${kinds}</div>`
    }
    ${
      isLong
        ? html`<div class="chips ${kinds.length > 0 ? 'under' : ''}">
            ${
              hasDays
                ? [
                    day('fromDate', icon('calendar'), toDMYString(fromDate)),
                    day('toDate', nothing, screen.text(names.to, toDMYString(toDate))),
                  ]
                : nothing
            }
            ${narrow}${order.chip()}
          </div>`
        : nothing
    }
  </div>`;
}

/** Each day has a head, as long as they are listed by days. */
export function savedRows(
  screen: Screen,
  drawRow: (document: SavedDocument) => TemplateResult,
  none?: TemplateResult,
): unknown {
  const nothingHere = screen.typed
    ? blank('search', screen.text('nothingFound'))
    : blank('list', screen.text(screen.hasDays ? names.noneInDays : names.noneSuch));
  return list({
    store: screen.voucherStore,
    row: (document: SavedDocument, index) => {
      const day = screen.newDayOf(document, index);
      const drawn = drawRow(document);
      return day === undefined ? drawn : html`<h2 class="head">${day}</h2>${drawn}`;
    },
    key: ({ VoucherCode, VoucherNumber }) => `${VoucherCode} ${VoucherNumber}`,
    tap: screen.onVoucherListItemTap,
    lead: screen.onVoucherListItemTap,
    seek: screen.seek,
    blank: none ?? nothingHere,
  });
}

function row(screen: Screen, document: SavedDocument): TemplateResult {
  const { typed, voucher } = screen;
  const { end, name, party, type } = remembered(screen, document);
  const number = numberOf(screen, document);
  return html`<button class="row ${document === voucher ? 'on' : ''} ${document.StatusID === CANCELLED ? 'past' : ''}" key="voucher"
    aria-current=${document === voucher || nothing}>
    <span class="name">${marked(name, typed)}</span>
    <span class="end">${end}</span>
    <span class="meta">
      <span>${type ? `${type} ` : nothing}${number} · ${savedAt(screen, document)}${party ? html` · ${party}` : nothing}</span>
      ${stateOf(screen, document)}
    </span>
  </button>`;
}

/** Its time, under the head of its day and where it is of today; else its date. */
export function savedAt(screen: Screen, { VoucherDate }: SavedDocument): string {
  const at = toTolkaDate(VoucherDate);
  const isKnownDay = at && (screen.isByDay || diffDays(screen.now(), at) === 0);
  return isKnownDay ? screen.utils.toLocalizationString(at, true) : toDMYString(VoucherDate);
}

/** What people know it by comes first: what it was, and how many goods; where money counts, who got it, and how much. Only trouble has a colour. */
function remembered(screen: Screen, document: SavedDocument) {
  const { VoucherValue } = document;
  const type = titleOfSaved(screen, document);
  const party = screen.lan(document, 'PartyDesc');
  const end = VoucherValue === null ? countOf(screen, document) : screen.utils.money(Math.abs(VoucherValue));
  const { knownBy = VoucherValue === null ? undefined : 'party' } = screen;
  if (!party || knownBy === 'kind') return { name: type, end };
  if (!knownBy) return { name: type, end, party };
  const partyText = kindOf(screen.kinds, document)?.partyText?.(document);
  const name = partyText ? screen.text(partyText, party) : party;
  return { name, end, type: screen.kinds.length > 1 ? type : '' };
}

/** "3 items", of what is worth nothing. */
export function countOf(screen: Screen, document: SavedDocument): TemplateResult {
  const count = document.ItemCount ?? 0;
  return num(count, screen.text(kindOf(screen.kinds, document)?.counted ?? names.items, count));
}

/** Nothing where nobody reads it. */
export const numberOf = (screen: Screen, document: SavedDocument): TemplateResult | typeof nothing =>
  kindOf(screen.kinds, document)?.hasNoNumber ? nothing : code(document.VoucherNumber);

/** What the tax authority has said to its e-invoice. */
const REJECTED = 3;

export function stateOf(screen: Screen, document: SavedDocument): TemplateResult | typeof nothing {
  const own = kindOf(screen.kinds, document)?.state?.(document);
  const said = own ? html`<span class="state">${screen.text(own)}</span>` : nothing;
  if (document.StatusID === CANCELLED)
    return html`<span class="state">${icon('ban')}${screen.text(names.cancelled)}</span>`;
  if (screen.app.sales.isBeingCancelled(screen.core, nameOfSaved(document)))
    return html`<span class="state warn">${icon('clock')}${screen.text(names.cancelling)}</span>`;
  if (document.ZatcaStatusID === REJECTED)
    return html`${said} <span class="state bad">${icon('stop')}${screen.text(names.rejected)}</span>`;
  if (document._IsUploaded === UPLOADED) return said;
  return html`${said} <span class="state">${icon('clock')}${screen.text(names.notSent)}</span>`;
}

/** A name in the midst of a sentence. Abbreviations stay as they are. */
const inSentence = (name: string): string =>
  /^\p{Lu}\p{Ll}/u.test(name) ? name.charAt(0).toLocaleLowerCase() + name.slice(1) : name;

/** What can be done with the marked one, what a slip must not reach first. */
export function documentKeys(screen: Screen, keys: readonly DocumentKey[]): TemplateResult | typeof nothing {
  const { voucher } = screen;
  const offered = voucher ? keys.filter((key) => screen.hasKey(key)) : [];
  if (offered.length === 0) return nothing;
  const type = inSentence(screen.lan(voucher!, 'VouTypeName'));
  return html`<div class="acts">${offered.map(
    (key) => html`<button class="btn" key=${key}>${screen.text(names[key], type)}</button>`,
  )}</div>`;
}

/** The next step is to open the marked one; or to make a new one, where the list is there for that. */
function foot(screen: Screen, voucher: SavedDocument | undefined): TemplateResult {
  const { create } = screen;
  return html`<footer class="foot" ${label({ tap: screen.onVoucherLabelBottomTap })}>
    ${documentKeys(screen, ['Delete', 'Edit', 'Print', ...(create ? (['View'] as const) : [])])}
    ${create ? html`<button class="btn main" key="New">${screen.text(create.text)}</button>` : nothing}
    ${
      voucher && !create && screen.hasKey('View')
        ? html`<button class="btn main" key="View">
            <span>${screen.text(names.View)}<small>${titleOfSaved(screen, voucher)} ${numberOf(screen, voucher)}</small></span>
          </button>`
        : nothing
    }
  </footer>`;
}
