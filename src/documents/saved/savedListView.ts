/** Draws saved documents, and below them what can be done with the marked one. */
import { html, nothing, type TemplateResult } from 'lit';
import { diffDays, toDMYString, toTolkaDate } from '../../base/dates.ts';
import { type Text, texts } from '../../base/translations.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { code, num } from '../../kit/number.ts';
import { blank } from '../../kit/parts.ts';
import { marked } from '../../kit/search.ts';
import type { SavedListController as Screen } from './SavedListController.ts';
import { CANCELLED, kindOf, type SavedDocument, UPLOADED } from './savedKind.ts';

const names = texts({
  kinds: ['Kinds of documents', 'أنواع المستندات', 'Types de documents'],
  from: ['From {0}', 'من {0}', 'Du {0}'],
  to: ['to {0}', 'إلى {0}', 'au {0}'],
  items: ['{0|item|items}', '{0|صنف|صنفان|أصناف|صنفًا|صنف}', '{0|article|articles}'],
  cancelled: ['cancelled', 'ملغى', 'annulé'],
  notSent: ['not sent yet', 'لم يُرسل بعد', 'pas encore envoyé'],
  rejected: ['e-invoice rejected', 'الفاتورة الإلكترونية مرفوضة', 'facture refusée'],
  noneHere: ['Nothing in these days', 'لا شيء في هذه الأيام', 'Rien à ces dates'],
  View: ['Open', 'فتح', 'Ouvrir'],
  Edit: ['Change', 'تعديل', 'Modifier'],
  Print: ['Print', 'طباعة', 'Imprimer'],
  Delete: ['Cancel', 'إلغاء', 'Annuler'],
});

/** `under` narrows the list further, below the kinds. */
export function savedListView(screen: Screen, under: unknown = nothing): TemplateResult {
  const { create, voucherStore } = screen;
  const isNew = create && voucherStore.totalCount === 0;
  return html`${isNew ? nothing : [filters(screen), under]}
    <div class="body">
      ${list({
        store: voucherStore,
        row: (document: SavedDocument) => row(screen, document),
        key: ({ VoucherCode, VoucherNumber }) => `${VoucherCode} ${VoucherNumber}`,
        tap: screen.onVoucherListItemTap,
        seek: screen.seek,
        blank: isNew
          ? blank('list', screen.text(create.none), screen.text(create.hint))
          : screen.typed
            ? blank('search', screen.text('nothingFound'))
            : blank('list', screen.text(names.noneHere)),
      })}
    </div>
    ${screen.voucher || create ? foot(screen, screen.voucher) : nothing}`;
}

function filters(screen: Screen): TemplateResult {
  const { choices, FilterValue, fromDate, isAtDesk, toDate } = screen;
  const day = (key: string, text: Text, date: Date) =>
    html`<button class="chip" key=${key} aria-haspopup="dialog">${screen.text(text, toDMYString(date))}</button>`;
  return html`<div class="chips" role="group" aria-label=${screen.text(names.kinds)} ${label({ tap: screen.onVoucherLabelHeaderTap })}>
    ${screen.order.chip()}
    ${isAtDesk ? [day('fromDate', names.from, fromDate), day('toDate', names.to, toDate)] : nothing}
    ${
      choices.length > 2
        ? choices.map(
            ({ key, text }) =>
              html`<button class="chip" key=${key} aria-pressed=${key === FilterValue}>${text}</button>`,
          )
        : nothing
    }
  </div>`;
}

function row(screen: Screen, document: SavedDocument): TemplateResult {
  const { typed, utils, voucher } = screen;
  const { StatusID, VoucherDate, VoucherNumber } = document;
  const { end, name, party, type } = remembered(screen, document);
  const at = toTolkaDate(VoucherDate);
  const isToday = at && diffDays(screen.now(), at) === 0;
  const number = kindOf(screen.kinds, document)?.hasNoNumber ? nothing : code(VoucherNumber);
  return html`<button class="row ${document === voucher ? 'on' : ''} ${StatusID === CANCELLED ? 'past' : ''}" key="voucher">
    <span class="name">${marked(name, typed)}</span>
    <span class="end">${end}</span>
    <span class="meta">
      <span>${type ? `${type} ` : nothing}${number} · ${at && isToday ? utils.toLocalizationString(at, true) : toDMYString(VoucherDate)}${party ? html` · ${party}` : nothing}</span>
      ${state(screen, document)}
    </span>
  </button>`;
}

/** What people know it by comes first: what it was, and how many goods; where money counts, who got it, and how much. Only trouble has a colour. */
function remembered(screen: Screen, document: SavedDocument) {
  const { ItemCount, VoucherValue } = document;
  const type = screen.lan(document, 'VouTypeName');
  const party = screen.lan(document, 'PartyDesc');
  if (VoucherValue === null) {
    const count = ItemCount ?? 0;
    return { name: type, end: num(count, screen.text(names.items, count)), party };
  }
  const end = screen.utils.money(Math.abs(VoucherValue));
  if (!party) return { name: type, end };
  const partyText = kindOf(screen.kinds, document)?.partyText?.(document);
  const name = partyText ? screen.text(partyText, party) : party;
  return { name, end, type: screen.choices.length > 2 ? type : '' };
}

/** What the tax authority has said to its e-invoice. */
const REJECTED = 3;

function state(screen: Screen, document: SavedDocument): TemplateResult | typeof nothing {
  const own = kindOf(screen.kinds, document)?.state?.(document);
  const said = own ? html`<span class="state">${screen.text(own)}</span>` : nothing;
  if (document.StatusID === CANCELLED)
    return html`<span class="state">${icon('ban')}${screen.text(names.cancelled)}</span>`;
  if (document.ZatcaStatusID === REJECTED)
    return html`${said}<span class="state bad">${icon('stop')}${screen.text(names.rejected)}</span>`;
  if (document._IsUploaded === UPLOADED) return said;
  return html`${said}<span class="state">${icon('clock')}${screen.text(names.notSent)}</span>`;
}

/** The next step is to open the marked one; or to make a new one, where the list is there for that. */
function foot(screen: Screen, voucher: SavedDocument | undefined): TemplateResult {
  const { create } = screen;
  const more = (['Delete', 'Edit', 'Print', ...(create ? (['View'] as const) : [])] as const).filter((key) =>
    screen.hasKey(key),
  );
  return html`<footer class="foot" ${label({ tap: screen.onVoucherLabelBottomTap })}>
    ${
      more.length > 0
        ? html`<div class="acts">${more.map(
            (key) => html`<button class="btn" key=${key}>${screen.text(names[key])}</button>`,
          )}</div>`
        : nothing
    }
    ${create ? html`<button class="btn main" key="New">${screen.text(create.text)}</button>` : nothing}
    ${
      voucher && !create && screen.hasKey('View')
        ? html`<button class="btn main" key="View">${screen.text(names.View)}
            <small>${code(voucher.VoucherNumber)}</small></button>`
        : nothing
    }
  </footer>`;
}
