/** A saved document that somebody looks at: its paper, and what of it is shown just now. The viewer has one, and so has the list at a desk. */
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { RecordStore } from '../../data/RecordStore.ts';
import type { ListSeek } from '../../kit/list.ts';
import { searchBy } from '../../kit/search.ts';
import type { PrintData, PrintRow } from '../../printing/printData.ts';
import { ListOrder } from '../../ui/pick-list/ListOrder.ts';
import type { PaperLook, PaperPart } from './paperLook.ts';
import type { SavedDocument } from './savedKind.ts';

export const ALL = 'All';

const textsOfItem = (row: PrintRow): unknown[] => [
  ...[row.ItemNameLan1, row.ItemNameLan2, row.ItemNameLan3, row.ItemNameLan4, row.ItemNumber],
];

export class OpenedDocument {
  readonly document: SavedDocument;
  readonly look: PaperLook;
  readonly paper: PrintData;
  readonly store = new RecordStore<PrintRow>();
  part: PaperPart;
  order: ListOrder | undefined;
  choice: string | number = ALL;
  typed = '';
  seek: ListSeek<PrintRow> = {};
  readonly #screen: ScreenController;
  readonly #open = new Set<PrintRow>();

  constructor(screen: ScreenController, document: SavedDocument, look: PaperLook, paper: PrintData) {
    this.#screen = screen;
    this.document = document;
    this.look = look;
    this.paper = paper;
    this.part = look.parts[0];
    this.turnTo(look.parts[0]);
  }

  /** What the paper says of the whole. */
  get header(): PrintRow {
    return this.paper[this.look.header]?.[0] ?? {};
  }

  turnTo(part: PaperPart): void {
    const rows = this.paper[part.list] ?? [];
    this.part = part;
    this.choice = ALL;
    this.order =
      part.orders &&
      new ListOrder(
        this.#screen,
        part.orders.map(({ name }) => name),
      );
    this.store.load(part.lines?.(this.#screen, rows) ?? rows);
    this.show();
  }

  /** By what its lines can be narrowed, in the order in which they first appear. */
  get choices(): readonly { key: string | number; text: string }[] {
    const { choice } = this.part;
    if (!choice) return [];
    const all = this.store.allRows.map((row) => choice(this.#screen, row));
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

  show(): void {
    const { choice, order, part, store, typed } = this;
    store.clearFilter(true);
    if (part.orders && order) store.sort(part.orders[order.OrderID]!.compare(this.#screen));
    if (choice !== ALL) store.filter((row) => part.choice!(this.#screen, row).key === choice);
    if (typed)
      store.search(
        searchBy<PrintRow>((row) => (part.search ?? textsOfItem)(row).map((text) => String(text ?? '')))(
          typed,
        ),
      );
    else store.refresh();
  }

  isOpen(row: PrintRow): boolean {
    return this.#open.has(row);
  }

  /** Shows the figures of a line, or hides them. */
  toggle(row: PrintRow): void {
    if (!this.#open.delete(row)) this.#open.add(row);
    this.store.refresh();
  }
}
