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
  all: ['All', 'الكل', 'Tous'],
  from: ['From {0}', 'من {0}', 'Du {0}'],
  to: ['to {0}', 'إلى {0}', 'au {0}'],
  items: ['{0|item|items}', '{0|صنف|صنفان|أصناف|صنفًا|صنف}', '{0|article|articles}'],
  cancelled: ['cancelled', 'ملغى', 'annulé'],
  notSent: ['not sent yet', 'لم يُرسل بعد', 'pas encore envoyé'],
  noneHere: ['Nothing in these days', 'لا شيء في هذه الأيام', 'Rien à ces dates'],
  View: ['Open', 'فتح', 'Ouvrir'],
  Edit: ['Change', 'تعديل', 'Modifier'],
  Print: ['Print', 'طباعة', 'Imprimer'],
  Delete: ['Cancel', 'إلغاء', 'Annuler'],
});

export function savedListView(screen: Screen): TemplateResult {
  const { create, voucherStore } = screen;
  const isNew = create && voucherStore.totalCount === 0;
  return html`${isNew ? nothing : filters(screen)}
    <div class="body">
      ${list({
        store: voucherStore,
        row: (document: SavedDocument) => row(screen, document),
        key: ({ VoucherNumber, VoucherType }) => `${VoucherType} ${VoucherNumber}`,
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
  const { codes, FilterValue, fromDate, isAtDesk, toDate } = screen;
  const day = (key: string, text: Text, date: Date) =>
    html`<button class="chip" key=${key} aria-haspopup="dialog">${screen.text(text, toDMYString(date))}</button>`;
  return html`<div class="chips" role="group" aria-label=${screen.text(names.kinds)} ${label({ tap: screen.onVoucherLabelHeaderTap })}>
    ${screen.order.chip()}
    ${isAtDesk ? [day('fromDate', names.from, fromDate), day('toDate', names.to, toDate)] : nothing}
    ${
      codes.length > 2
        ? codes.map(
            ({ code: value, document }) =>
              html`<button class="chip" key=${value} aria-pressed=${value === FilterValue}>
                ${document ? screen.lan(document, 'VouTypeName') : screen.text(names.all)}
              </button>`,
          )
        : nothing
    }
  </div>`;
}

/** What people remember it by: what it was, when, and with which warehouse. Only trouble has a colour. */
function row(screen: Screen, document: SavedDocument): TemplateResult {
  const { typed, utils, voucher } = screen;
  const { ItemCount, StatusID, VoucherDate, VoucherNumber } = document;
  const isCancelled = StatusID === CANCELLED;
  const party = screen.lan(document, 'PartyDesc');
  const at = toTolkaDate(VoucherDate);
  const isToday = at && diffDays(screen.now(), at) === 0;
  return html`<button class="row ${document === voucher ? 'on' : ''} ${isCancelled ? 'past' : ''}" key="voucher">
    <span class="name">${marked(screen.lan(document, 'VouTypeName'), typed)}</span>
    <span class="end">${num(ItemCount, screen.text(names.items, ItemCount))}</span>
    <span class="meta">
      <span>${code(VoucherNumber)} · ${at && isToday ? utils.toLocalizationString(at, true) : toDMYString(VoucherDate)}${party ? html` · ${party}` : nothing}</span>
      ${state(screen, document)}
    </span>
  </button>`;
}

function state(screen: Screen, document: SavedDocument): TemplateResult | typeof nothing {
  const own = kindOf(screen.kinds, document)?.state?.(document);
  const said = own ? html`<span class="state">${screen.text(own)}</span>` : nothing;
  if (document.StatusID === CANCELLED)
    return html`<span class="state">${icon('ban')}${screen.text(names.cancelled)}</span>`;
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
