/** The list that came with a request, as the supervisor looks through it: ordered and searched. */
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { compareValues } from '../../data/RecordStore.ts';
import { searchBy } from '../../kit/search.ts';
import { type RequestDetails as Details, detailsOf } from './details.ts';
import { caption, type FieldName, isName } from './fields.ts';
import type { AccessCardRequest, Values } from './requests.ts';
import texts from './texts.ts';

export class RequestDetails {
  readonly store;
  /** Even ids order the fields upwards, odd ones downwards. */
  OrderID = 0;
  #details: Details | undefined;
  #screen: ScreenController;

  constructor(screen: ScreenController) {
    this.#screen = screen;
    this.store = screen.data.createStore<Values>();
  }

  show(request: AccessCardRequest): void {
    this.#details = detailsOf(request);
    this.store.clearFilter();
    this.store.load(this.#details.lines);
    this.reorder(this.#details.first ?? this.OrderID);
  }

  get columns(): readonly FieldName[] {
    return this.#details?.columns ?? [];
  }
  get totals(): readonly FieldName[] {
    return this.#details?.totals ?? [];
  }

  /** An order that these lines do not have is that of their first field. */
  reorder(OrderID: number): void {
    const { orders = [] } = this.#details ?? {};
    this.OrderID = OrderID < 2 * orders.length ? OrderID : 0;
    const field = orders[this.OrderID >> 1];
    if (!field) return;
    const valueIn = (line: Values) => (isName(field) ? this.#screen.lan(line, field) : line[field]);
    this.store.sort((a, b) => compareValues(valueIn(a), valueIn(b)), this.OrderID % 2 ? 'DESC' : 'ASC');
  }

  get orderOptions(): { OrderID: number; OrderDesc: string }[] {
    const { orders = [] } = this.#details ?? {};
    return orders.flatMap((field, index) =>
      [texts.upwards, texts.downwards].map((direction, down) => ({
        OrderID: 2 * index + down,
        OrderDesc: this.#screen.text(direction, caption(this.#screen, field)),
      })),
    );
  }

  async chooseOrder(anchor: Element | undefined): Promise<void> {
    const chosen = await this.#screen.core.showMenuList({
      anchor,
      rows: this.orderOptions,
      value: this.OrderID,
      valueField: 'OrderID',
      displayField: 'OrderDesc',
      title: this.#screen.text(texts.sortBy),
    });
    if (chosen) this.reorder(chosen.OrderID);
  }

  search(text: string): void {
    this.store.clearFilter(text !== '');
    if (text) this.store.search(lineSearch(text));
  }
}

const inAllLanguages = (line: Values, field: string): (string | null)[] =>
  [1, 2, 3, 4].map((column) => (line[`${field}Lan${column}`] as string | undefined) ?? null);

const lineSearch = searchBy<Values>((line) => [
  ...inAllLanguages(line, 'ItemName'),
  ...inAllLanguages(line, 'Status'),
  ...inAllLanguages(line, 'CustomerDesc'),
  line.CustomerNumber as string | null,
  line.InvoiceNumber as string | null,
]);
