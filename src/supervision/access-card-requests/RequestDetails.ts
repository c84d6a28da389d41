/**
 * The list that comes with a request, such as the lines of an invoice, as the supervisor looks through it before she decides:
 * ordered and searched. A table says for each operation which list that is, what a line shows, and how lines are ordered.
 */
import { namesOf } from '../../base/names.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { compareValues } from '../../data/RecordStore.ts';
import { searchBy } from '../../kit/search.ts';
import type { AccessCardRequest, Values } from './readRequests.ts';
import { caption, type FieldName, isName } from './requestFields.ts';
import texts from './texts.ts';

export class RequestDetails {
  readonly store;
  /** Even ids order the fields upwards, odd ones downwards. */
  OrderID = 0;
  #lines: RequestLines | undefined;
  #screen: ScreenController;

  constructor(screen: ScreenController) {
    this.#screen = screen;
    this.store = screen.data.createStore<Values>();
  }

  show(request: AccessCardRequest): void {
    this.#lines = linesOf(request);
    this.store.clearFilter();
    this.store.load(this.#lines.lines);
    this.reorder(this.#lines.first ?? this.OrderID);
  }

  get columns(): readonly FieldName[] {
    return this.#lines?.columns ?? [];
  }
  get totals(): readonly FieldName[] {
    return this.#lines?.totals ?? [];
  }

  /** An order that these lines do not have is that of their first field. */
  reorder(OrderID: number): void {
    const { orders = [] } = this.#lines ?? {};
    this.OrderID = OrderID < 2 * orders.length ? OrderID : 0;
    const field = orders[this.OrderID >> 1];
    if (!field) return;
    const valueIn = (line: Values) => (isName(field) ? this.#screen.lan(line, field) : line[field]);
    this.store.sort((a, b) => compareValues(valueIn(a), valueIn(b)), this.OrderID % 2 ? 'DESC' : 'ASC');
  }

  get orderOptions(): { OrderID: number; OrderDesc: string }[] {
    const { orders = [] } = this.#lines ?? {};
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

const lineSearch = searchBy<Values>((line) => [
  ...namesOf(line, 'ItemName'),
  ...namesOf(line, 'Status'),
  ...namesOf(line, 'CustomerDesc'),
  line.CustomerNumber as string | null,
  line.InvoiceNumber as string | null,
]);

// What each operation shows -------------------------------------------------------------------------------------------

/** The fields that a line shows below the name of its item. */
const columnsOfLists = {
  accessCardDetailsList: ['Status', 'ItemStatusDesc', 'Qty', 'ItemQty', 'Value', 'ItemVal'],
  SalsRestrictionAccessCardList: ['Qty', 'Bonus', 'NetValue'],
  ChangeConfirmDiscountList: ['ItemQty', 'Bonus', 'OriginalDiscount', 'RequestedDiscount'],
  acEditItemStatusDetailsList: ['Status', 'Qty', 'BonusQty', 'Value'],
  acUnloadWithMinLoadQtyItemDetailsList: ['Status', 'Qty', 'VanQty', 'MinLoadQty'],
  acAllowExceedCustomerCreditlimitList: ['ItemQty', 'Value'],
  acAllowGiftIssueDetailsList: ['ItemQty', 'Value'],
  acVoidItemsTemplateList: ['ItemQty', 'ItemVal'],
  itemExchangeDetailsList: ['ItemStatusDesc', 'ItemQty'],
  customerLimitationACDetailsList: ['ItemQty', 'MaxQty', 'Value'],
  orderDeliveryACDetailsList: ['OrderItemQty', 'InvoiceItemQty'],
  acInvoiceOverDueDetailsList: ['InvoiceDueDate', 'InvoiceTotalVal', 'InvoicePaidVal'],
  acExceedMinQtyOrMinOrderQtyDetailsList: ['ItemQty', 'VanQty', 'MinQty', 'MinOrderQty'],
} as const satisfies Record<string, readonly FieldName[]>;

/** Fields that lines are ordered by, each upwards and downwards: the first by the ids 0 and 1, the second by 2 and 3. */
const byName = ['ItemName', 'ItemNumber'] as const;
const byKind = ['ItemName', 'adjustmentType', 'ItemStatusDesc'] as const;

interface OperationDetails {
  operations: readonly number[];
  /** Only for requests that say this of themselves. */
  when?: 'isConfirmInvoiceAC' | 'isConfirmInvoiceClassDisc';
  /** What the list is called; else it is the first that came. */
  rows?: string;
  template: keyof typeof columnsOfLists;
  /** What the lines come to. */
  totals?: readonly FieldName[];
  orders: readonly FieldName[];
  /** The id of the order at first; that of the request shown before, unless it is said. */
  first?: number;
}

const totals = ['TotalQty', 'TotalValue'] as const;

// biome-ignore format: a line for each operation
const detailsOfOperations: readonly OperationDetails[] = [
  { operations: [2], when: 'isConfirmInvoiceAC', rows: 'ItemInfo', template: 'SalsRestrictionAccessCardList', totals: ['HeaderTotalQty', 'HeaderNetValue'], orders: byName, first: 0 },
  { operations: [2], template: 'accessCardDetailsList', orders: byKind },
  { operations: [11], template: 'acAllowExceedCustomerCreditlimitList', orders: byName, first: 2 },
  { operations: [26, 170], rows: 'items', template: 'acEditItemStatusDetailsList', totals, orders: ['ItemName', 'Value', 'Qty', 'Status'], first: 2 },
  { operations: [49, 273], rows: 'items', template: 'acUnloadWithMinLoadQtyItemDetailsList', totals, orders: ['ItemName', 'Qty', 'Status'], first: 2 },
  { operations: [70], when: 'isConfirmInvoiceClassDisc', rows: 'ItemInfo', template: 'ChangeConfirmDiscountList', totals: ['HeaderOriginalDiscountValue', 'HeaderRequestedDiscountValue', 'HeaderTotalNewVal'], orders: ['ItemName', 'ItemNumber', 'RequestedDiscount'], first: 0 },
  { operations: [70], template: 'acEditItemStatusDetailsList', orders: byKind },
  { operations: [124], template: 'acAllowGiftIssueDetailsList', orders: byName, first: 2 },
  { operations: [233], template: 'accessCardDetailsList', orders: byName, first: 2 },
  { operations: [237, 238], rows: 'Items', template: 'acVoidItemsTemplateList', totals: ['NoOfItem', 'TotalValue'], orders: byName, first: 2 },
  { operations: [243], rows: 'items', template: 'itemExchangeDetailsList', orders: byName, first: 0 },
  { operations: [265], template: 'customerLimitationACDetailsList', totals, orders: byName, first: 2 },
  { operations: [266], template: 'orderDeliveryACDetailsList', orders: ['ItemName', 'ItemNumber', 'OrderItemQty', 'InvoiceItemQty'], first: 2 },
  { operations: [276], rows: 'OverDueInvoicesRecords', template: 'acInvoiceOverDueDetailsList', totals: ['totalOverDueRecord'], orders: ['InvoiceDueDate', 'CustomerNumber', 'CustomerDesc'], first: 0 },
  { operations: [283], rows: 'itemNotMetValidationData', template: 'acExceedMinQtyOrMinOrderQtyDetailsList', orders: byName, first: 0 },
];
/** For operations without a row above. */
const usual: OperationDetails = {
  operations: [],
  template: 'accessCardDetailsList',
  orders: byKind,
  first: 2,
};

/** The list of one request, and how it is shown. */
interface RequestLines extends Pick<OperationDetails, 'orders' | 'first'> {
  lines: readonly Values[];
  columns: readonly FieldName[];
  totals: readonly FieldName[];
}

export function linesOf({ ACTransID, facts, lists }: AccessCardRequest): RequestLines {
  const found = detailsOfOperations.find(
    ({ operations, when }) => operations.includes(ACTransID) && (!when || facts[when]),
  );
  const { rows, template, totals = [], orders, first } = found ?? usual;
  const lines = (rows && lists[rows]) || Object.values(lists)[0] || [];
  return { lines, columns: columnsOfLists[template], totals, orders, ...(first !== undefined && { first }) };
}
