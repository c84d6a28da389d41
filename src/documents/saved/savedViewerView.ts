/** Draws a saved document: when and with whom, the lines of its paper, and what they come to. */
import { html, nothing, type TemplateResult } from 'lit';
import { AGE, ageOf, toDMYString, toTolkaDate } from '../../base/dates.ts';
import { texts } from '../../base/translations.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { type IconName, icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { blank, cells, tabs } from '../../kit/parts.ts';
import { picture } from '../../kit/picture.ts';
import { marked } from '../../kit/search.ts';
import type { PrintRow } from '../../printing/printData.ts';
import type { VoucherPicture } from '../pictures.ts';
import { ALL, type OpenedDocument } from './OpenedDocument.ts';
import type { Fact, PaperPart } from './paperLook.ts';
import type { SavedViewerController } from './SavedViewerController.ts';
import type { SavedDocument, SavedKind } from './savedKind.ts';
import { sentState } from './sentState.ts';

/**
 * Each entry gives its words in English, Arabic and French, in that order. Where something is
 * counted the plural forms stand between bars: two for English and French, five for Arabic.
 */
const names = texts({
  all: ['All', 'الكل', 'Tout'],
  narrow: ['Show only', 'عرض فقط', 'Afficher seulement'],
  parts: ['Parts of the document', 'أجزاء المستند', 'Parties du document'],
  today: ['Today {0}', 'اليوم {0}', "Aujourd'hui {0}"],
  edit: ['Edit', 'تعديل', 'Modifier'],
  send: ['Send', 'إرسال', 'Envoyer'],
  pictures: ['{0|1 picture|# pictures}', '{0|صورة واحدة|صورتان|# صور|# صورة|# صورة}', '{0|1 photo|# photos}'],
  picture: ['Picture {0}', 'صورة {0}', 'Photo {0}'],
  files: ['{0|1 file|# files}', '{0|ملف واحد|ملفان|# ملفات|# ملفًا|# ملف}', '{0|1 fichier|# fichiers}'],
  cleared: ['Reported to the tax authority', 'أُبلغت هيئة الضرائب', "Transmise à l'administration fiscale"],
  waits: ['Waits for the tax authority', 'بانتظار هيئة الضرائب', "En attente de l'administration fiscale"],
  rejected: ['Rejected by the tax authority', 'رفضتها هيئة الضرائب', "Refusée par l'administration fiscale"],
});

/** What only some viewers have: something between the head and the lines, lines that lead on, and keys of their own. */
interface More {
  /**
   * Drawn inside the body, after the head and before the lines.
   */
  above?: unknown;
  /**
   * Takes the place of the paper's own lines unless it is null or undefined. Lit's `nothing` is
   * neither, so passing it leaves the lines out altogether.
   */
  lines?: unknown;
  /**
   * They stand after the pictures and before Send and Edit.
   */
  acts?: readonly Act[];
}
/**
 * The key is what the button carries as its `key` attribute, so it must differ from AttachImage,
 * Send, Edit and Print.
 */
type Act = readonly [key: string, sign: IconName, text: string];

/**
 * The keys are gathered before anything is drawn, because their number decides whether they have
 * signs, how the foot is laid out and whether there is a foot at all.
 */
export function savedViewerView<Config extends object>(
  viewer: SavedViewerController<Config>,
  { above, acts = [], lines }: More = {},
): TemplateResult {
  const { canEdit, canSend, isTold, opened, pictures } = viewer;
  // The order here is the order on the screen. A key that is not allowed is left out, not
  // disabled.
  const all: readonly Act[] = [
    ...(pictures.length > 0 ? [['AttachImage', 'attach', picturesText(viewer, pictures)] as const] : []),
    ...acts,
    ...(canSend ? [['Send', 'up', viewer.text(names.send)] as const] : []),
    ...(canEdit ? [['Edit', 'edit', viewer.text(names.edit)] as const] : []),
  ];
  // Print is not counted here: Send and Edit keep their signs, but with pictures beside them that
  // makes three, and all three lose them.
  const keys = all.map(
    // Side by side, more than two have no room for a sign.
    ([key, sign, text]) =>
      html`<button class="btn" key=${key}>${all.length > 2 ? nothing : icon(sign)}${text}</button>`,
  );
  const print = html`<button class="btn main" key="Print">${icon('print')}${viewer.text('print')}</button>`;
  // An array of one or none, so that it can be counted and spread like the other keys.
  const last = isTold || opened.kind.hasNoPaper ? [] : [print];
  // Without buttons there is no empty box.
  const row = (buttons: readonly TemplateResult[]) =>
    buttons.length > 0 ? html`<div class="acts">${buttons}</div>` : nothing;
  const sums = paperSums(viewer, opened);
  // The sums are compared with the very value `nothing`, so `paperSums` has to return that, not an
  // empty template, for the foot to disappear.
  const hasFoot = sums !== nothing || keys.length + last.length > 0;
  // Two or more keys get a row of their own with Print below it; a single key shares its row with
  // Print. So Send and Edit stand above Print, while Edit alone stands beside it.
  return html`${paperFilters(viewer, opened)}
    <div class="body">${paperHead(viewer, opened)}${above}${lines ?? paperLines(viewer, opened)}</div>
    ${
      hasFoot
        ? html`<footer class="foot" ${label({ tap: viewer.onViewerLabelTap })}>
            ${sums} ${keys.length > 1 ? [row(keys), last] : row([...keys, ...last])}
          </footer>`
        : nothing
    }`;
}

/** "2 pictures" */
export const picturesText = (screen: ScreenController, pictures: readonly VoucherPicture[]): string =>
  screen.text(pictures.some(({ fileName }) => fileName) ? names.files : names.pictures, pictures.length);

/** Nobody puts so few lines into another order. */
const SEEN_AT_ONCE = 5;

/** Its parts as tabs, those that there are; then the order of its lines, and by what they can be narrowed. */
export function paperFilters(
  screen: ScreenController,
  opened: OpenedDocument,
): TemplateResult | typeof nothing {
  const { choice, choices, look, paper, part, store } = opened;
  // The part that is open stays even when its list is empty or missing; otherwise the selected tab
  // would not be among the tabs.
  const parts = look.parts.filter((one) => one === part || paper[one.list]?.length);
  // Counted among all parts of the look, not among those shown: if the second of three is empty
  // the keys are part_0 and part_2, and they do not shift when it fills.
  const keyOf = (one: PaperPart) => `part_${look.parts.indexOf(one)}`;
  const told = parts.map((one) => ({ key: keyOf(one), text: one.name ? screen.text(one.name) : '' }));
  // Compared strictly, so a choice that is the number 1 is not pressed by the text "1".
  const chip = (key: string | number, text: string) =>
    html`<button class="chip" key=${`choice_${key}`} aria-pressed=${choice === key}>${text}</button>`;
  // The order is offered from the sixth line on. A single choice would narrow nothing, so chips
  // need at least two, with the one for all of them in front.
  const chips = [
    ...(opened.order && store.totalCount > SEEN_AT_ONCE ? [opened.order.chip()] : []),
    ...(choices.length > 1
      ? [chip(ALL, screen.text(names.all)), ...choices.map(({ key, text }) => chip(key, text))]
      : []),
  ];
  // A look with several parts of which one is left needs no tabs, but its name is still told, as a
  // heading. A look that has a single part gets neither.
  const alone = look.parts.length > 1 && parts.length === 1;
  if (parts.length === 1 && !alone && chips.length === 0) return nothing;
  return html`<div ${label({ tap: opened.onLabelTap })}>
    ${parts.length > 1 ? tabs(screen.text(names.parts), keyOf(part), told) : nothing}
    ${alone ? html`<h2 class="head">${told[0]!.text}</h2>` : nothing}
    ${chips.length > 0 ? html`<div class="chips" role="group" aria-label=${screen.text(names.narrow)}>${chips}</div>` : nothing}
  </div>`;
}

/** With whom and when, what has become of it, and what its paper says about the whole. */
function paperHead(screen: ScreenController, opened: OpenedDocument): TemplateResult {
  const facts = paperFacts(screen, opened);
  return html`<div class="pack">${documentHead(screen, opened.kind, opened.document)}</div>
    ${facts === nothing ? nothing : html`<div class="pack">${facts}</div>`}`;
}

/**
 * The look may have no facts, or only empty ones. Both give `nothing`, so that `paperHead` draws
 * no empty box.
 */
export function paperFacts(
  screen: ScreenController,
  { header, look, paper }: OpenedDocument,
): TemplateResult | typeof nothing {
  const facts = factsOf(look.facts?.(screen, header, paper) ?? []);
  return facts.length > 0 ? html`<dl class="facts fields">${facts}</dl>` : nothing;
}

/** This much is known before its paper is read. Beside others it has its name, too. */
export function documentHead(
  screen: ScreenController,
  kind: SavedKind,
  document: SavedDocument,
  name?: unknown,
): TemplateResult {
  // The name is put into the words of the kind where it has some, and stands alone otherwise.
  // Without a name the line is left out.
  const party = screen.lan(document, 'PartyDesc');
  // A state that only some kinds have, shown beside those of the tax authority and of the upload.
  const own = kind.state?.(document);
  return html`<div class="asks">
    ${party ? html`<b>${kind.partyText ? screen.text(kind.partyText(document), party) : party}</b>` : nothing}
    <span class="state">${icon('clock')}${momentOf(screen, document.VoucherDate)}</span>
    ${taxState(screen, document.ZatcaStatusID)}
    ${own ? html`<span class="state">${icon('info')}${screen.text(own)}</span>` : nothing}
    ${sentState(screen, document)}
    ${name ? html`<h2>${name}</h2>` : nothing}
  </div>`;
}

/**
 * A moment that cannot be read gives an empty text, so the clock then stands alone. Today's is
 * told by "Today" and its time, an older one by date and time.
 */
function momentOf(screen: ScreenController, moment: string): string {
  const date = toTolkaDate(moment);
  if (!date) return '';
  const time = screen.utils.toLocalizationString(date, true);
  const age = ageOf(date, screen.now());
  return age === AGE.today || age === AGE.now
    ? screen.text(names.today, time)
    : `${toDMYString(date)} ${time}`;
}

/**
 * By `ZatcaStatusID`. Only a rejection has a look that stands out.
 */
const TAX_STATES = {
  1: { name: names.waits, sign: 'clock', look: '' },
  2: { name: names.cleared, sign: 'lock', look: '' },
  3: { name: names.rejected, sign: 'stop', look: 'bad' },
} as const;

function taxState(
  screen: ScreenController,
  state: number | null | undefined,
): TemplateResult | typeof nothing {
  // The cast only satisfies the compiler: null, undefined or a number without an entry finds
  // nothing, and then no state is drawn.
  const told = TAX_STATES[state as keyof typeof TAX_STATES];
  return told
    ? html`<span class="state ${told.look}">${icon(told.sign)}${screen.text(told.name)}</span>`
    : nothing;
}

/** A longer text has lines of its own below its name. */
const LONG = 25;

/**
 * Only null, undefined and empty texts are dropped. A 0 is a value and is shown, which a plain
 * test for truth would lose.
 */
const factsOf = (facts: readonly Fact[]): TemplateResult[] =>
  facts
    .filter(([, value]) => value !== null && value !== undefined && value !== '')
    .map(([name, value]) => {
      // Notes and numbers may be in any language.
      const told = typeof value === 'string' ? html`<bdi>${value}</bdi>` : value;
      // A text of 25 characters still fits beside its name, one of 26 goes below. Values that are
      // not texts are never long.
      const isLong = typeof value === 'string' && value.length > LONG;
      return html`<div class=${isLong ? 'long' : ''}><dt>${name}</dt><dd>${told}</dd></div>`;
    });

export function paperLines(screen: ScreenController, opened: OpenedDocument): unknown {
  const { store } = opened;
  return list({
    store,
    row: (row: PrintRow) => lineRow(screen, opened, row),
    // The position in `allRows`, found by identity: a copy of a row would give -1, and several
    // copies the same key.
    key: (row: PrintRow) => store.allRows.indexOf(row),
    tap: opened.onLineTap,
    taphold: opened.onLineHold,
    seek: opened.seek,
    blank: blank('search', screen.text('nothingFound')),
  });
}

/** A tap shows and hides its figures, where it has some. What was scanned is marked. */
function lineRow(screen: ScreenController, opened: OpenedDocument, row: PrintRow): TemplateResult {
  const { seek, typed } = opened;
  // The open part decides what a line tells. Whatever it leaves out becomes an empty list, so the
  // lengths below can be read without a check.
  const { cells: figures = [], end, meta = [], name, pictures = [] } = opened.part.line(screen, row);
  const isOpen = opened.isOpen(row);
  // The row that the search has arrived at is highlighted.
  const look = seek.record === row ? 'row on' : 'row';
  // The same for lines with and without figures. Texts are marked with what was typed, ready
  // templates are put in as they are, and pictures are counted from 1.
  const rest = html`<span class="end">${end}</span>
    ${meta.length > 0 ? html`<span class="meta">${meta.map((part) => html`<span>${typeof part === 'string' ? marked(part, typed) : part}</span>`)}</span>` : nothing}
    ${pictures.length > 0 ? html`<span class="thumbs">${pictures.map((id, at) => pictureKey(id, screen.text(names.picture, at + 1)))}</span>` : nothing}`;
  // Only a line with figures has a button and the `key` for it; its figures are drawn while it is
  // open, not merely hidden. A line without them is plain text.
  return figures.length > 0
    ? html`<div class=${look} key="line">
        <button class="name" key="line" aria-expanded=${isOpen}>${marked(name, typed)}</button>${rest}${isOpen ? cells(figures) : nothing}
      </div>`
    : html`<div class=${look}><span class="name">${marked(name, typed)}</span>${rest}</div>`;
}

/**
 * The button carries the name for screen readers, so the image has an empty `alt` and is not read
 * out twice.
 */
const pictureKey = (id: string, name: string): TemplateResult =>
  html`<button key=${`picture_${id}`} aria-label=${name}><img class="photo" alt="" ${picture(`images/${id}`)} /></button>`;

/** How the total comes about, and the total. */
export function paperSums(
  screen: ScreenController,
  { header, look, paper }: OpenedDocument,
): TemplateResult | typeof nothing {
  const sums = factsOf(look.sums?.(screen, header, paper) ?? []);
  // A pair of name and amount, or nothing. As the pair is tested and not the amount, a total of 0
  // is shown too.
  const total = look.total?.(screen, header, paper);
  // `savedViewerView` relies on this very value to leave out the foot.
  if (sums.length === 0 && !total) return nothing;
  return html`${sums.length > 0 ? html`<dl class="facts">${sums}</dl>` : nothing}
    ${total ? html`<div class="figure hero"><span>${screen.text(total[0])}</span>${screen.utils.money(total[1])}</div>` : nothing}`;
}
