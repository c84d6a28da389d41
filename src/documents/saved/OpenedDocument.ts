/** A saved document that somebody looks at: its paper, and what of it is shown just now. The viewer has one, and so has the list at a desk. */
import { namesOf } from '../../base/names.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { type Compare, RecordStore } from '../../data/RecordStore.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { ListSeek, RecordTap } from '../../kit/list.ts';
import { searchBy } from '../../kit/search.ts';
import type { PrintData, PrintRow } from '../../printing/printData.ts';
import { ListOrder } from '../../ui/pick-list/ListOrder.ts';
import { showItemPicture } from '../itemPicture.ts';
import { FURTHER_CODES } from '../queries.ts';
import type { PaperLook, PaperPart } from './paperLook.ts';
import { paperOf } from './printGate.ts';
import type { SavedDocument, SavedKind } from './savedKind.ts';

export const ALL = 'All';

const barcodesOf = (row: PrintRow): unknown[] => [
  row.ItemUnitBarcode1,
  row.ItemUnitBarcode2,
  row.ItemUnitBarcode3,
  row.ItemUnitBarcode4,
];
const textsOfItem = (row: PrintRow): unknown[] => [
  ...namesOf(row, 'ItemName'),
  row.ItemNumber,
  ...barcodesOf(row),
];

/**
 * Opens a document as its paper says it, which is read here if the company has not told it. Nothing where there is no paper, or where
 * documents of this kind are not shown.
 */
export async function openDocument(
  screen: ScreenController,
  kind: SavedKind,
  document: SavedDocument,
  told?: PrintData,
): Promise<OpenedDocument | undefined> {
  const { app } = screen;
  const look = typeof kind.look === 'function' ? kind.look(document) : kind.look;
  if (!look) return undefined;
  const paper = told ?? (kind.hasNoPaper ? {} : await app.printing.read(paperOf(document)));
  if (!paper || !(kind.hasNoPaper || paper[look.header]?.length)) return undefined;
  const whole = look.complete ? await app.data.transaction((tx) => look.complete!(app, tx, paper)) : paper;
  return new OpenedDocument(screen, { document, kind, look, paper: whole });
}

interface Opened {
  document: SavedDocument;
  kind: SavedKind;
  look: PaperLook;
  paper: PrintData;
}

export class OpenedDocument {
  readonly document: SavedDocument;
  readonly kind: SavedKind;
  readonly look: PaperLook;
  readonly paper: PrintData;
  /** The lines that are shown. */
  readonly store = new RecordStore<PrintRow>();
  part: PaperPart;
  order: ListOrder | undefined;
  choice: string | number = ALL;
  typed = '';
  seek: ListSeek<PrintRow> = {};
  readonly #screen: ScreenController;
  readonly #open = new Set<PrintRow>();

  constructor(screen: ScreenController, { document, kind, look, paper }: Opened) {
    this.#screen = screen;
    this.document = document;
    this.kind = kind;
    this.look = look;
    this.paper = paper;
    this.part = look.parts[0];
    this.turnTo(look.parts[0]);
  }

  /** What the paper says of the whole. */
  get header(): PrintRow {
    return this.paper[this.look.header]?.[0] ?? {};
  }

  get #rows(): readonly PrintRow[] {
    return this.paper[this.part.list] ?? [];
  }

  turnTo(part: PaperPart): void {
    const { orders } = part;
    this.part = part;
    this.choice = ALL;
    this.order =
      orders &&
      new ListOrder(
        this.#screen,
        orders.map(({ name }) => name),
      );
    this.show();
  }

  /** By what its lines can be narrowed, in the order in which they first appear. */
  get choices(): readonly { key: string | number; text: string }[] {
    const { part } = this;
    if (!part.choice) return [];
    const all = this.#rows.map((row) => part.choice!(this.#screen, row));
    return [...new Map(all.map((one) => [one.key, one])).values()];
  }

  /** A search looks through all lines, whatever they were narrowed by. */
  search(text: string): void {
    this.typed = text;
    this.choice = ALL;
    this.show();
  }

  choose(key: string): void {
    this.choice = this.choices.find((one) => String(one.key) === key)?.key ?? ALL;
    this.show();
  }

  /** Also after a change of the language, which orders names anew. */
  show(): void {
    const { choice, order, part, store, typed } = this;
    const screen = this.#screen;
    const rows = this.#rows.filter((row) => choice === ALL || part.choice!(screen, row).key === choice);
    store.clearFilter(true);
    store.load(part.lines?.(screen, rows) ?? rows);
    if (part.orders && order)
      store.sort(part.orders[order.OrderID]!.compare(screen.core.LangTag) as Compare<PrintRow>);
    if (typed) store.search(part.find ? (lines) => part.find!(lines, typed) : this.#search(typed));
  }

  readonly #search = searchBy<PrintRow>((line) =>
    (this.part.search?.(line) ?? textsOfItem(line)).map((text) => String(text ?? '')),
  );

  /** Brings the line of a scanned item into view. */
  async scan(code: string): Promise<void> {
    const screen = this.#screen;
    const further = await screen.data.transaction((tx) => tx.getData(FURTHER_CODES, code));
    const record = this.store.rows.find(
      (line) => barcodesOf(line).includes(code) || further.some(({ ItemID }) => ItemID === line.ItemID),
    );
    if (record) this.seek = { record };
    else await screen.core.showMessage('InvalidBarcode', [code]);
  }

  /** What stands above its lines: its parts, their order, and by what they can be narrowed. */
  readonly onLabelTap = async ({ key, element }: KeyTap): Promise<void> => {
    const [name, value = ''] = key.split('_');
    if (key === 'OrderBy') {
      await this.order?.ask(element);
      this.show();
    } else if (name === 'part') this.turnTo(this.look.parts[Number(value)]!);
    else if (name === 'choice') this.choose(value);
  };

  readonly onLineTap = async ({ key, record }: RecordTap<PrintRow>): Promise<void> => {
    const [name, pictureId] = key.split('_');
    if (name === 'picture' && pictureId) await this.#showPicture(pictureId);
    else this.toggle(record);
  };

  /** From there the fingers go on to those of the other lines. */
  async #showPicture(PictureID: string): Promise<void> {
    const screen = this.#screen;
    const ids = this.store.rows.flatMap((row) => this.part.line(screen, row).pictures ?? []);
    await screen.core.addPanelModal('core-fullimage', {
      PictureList: ids.map((id) => ({ PictureID: id })),
      LocationRecord: ids.indexOf(PictureID),
      fieldName: 'PictureID',
      mediaType: -1,
    });
  }

  /** What it is that stands there. */
  readonly onLineHold = async ({ record }: RecordTap<PrintRow>): Promise<void> => {
    const { ItemID } = record;
    if (typeof ItemID === 'number') await showItemPicture(this.#screen.app, { ...record, ItemID });
  };

  isOpen(line: PrintRow): boolean {
    return this.#open.has(line);
  }

  /** Shows the figures of a line, or hides them. */
  toggle(line: PrintRow): void {
    if (!this.#open.delete(line)) this.#open.add(line);
    this.store.refresh();
  }
}
