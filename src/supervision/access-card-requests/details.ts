/**
 * What a supervisor can look at before she decides: for each operation the list that comes with its requests, what a line of
 * it shows, and how it is ordered. An operation without a row here shows whatever list it has sent.
 */
import type { FieldName } from './fields.ts';
import type { AccessCardRequest, Values } from './requests.ts';

/** What a line shows below the name of its item. */
const templates = {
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

/** Each of these orders up and down: the first by the ids 0 and 1, the second by 2 and 3. */
const byName = ['ItemName', 'ItemNumber'] as const;
const byKind = ['ItemName', 'adjustmentType', 'ItemStatusDesc'] as const;

interface Details {
  operations: readonly number[];
  /** Only for requests that say this of themselves. */
  when?: 'isConfirmInvoiceAC' | 'isConfirmInvoiceClassDisc';
  /** What the list is called; else it is the first that came. */
  rows?: string;
  template: keyof typeof templates;
  /** What the lines come to. */
  totals?: readonly FieldName[];
  orders: readonly FieldName[];
  /** The id of the order at first; that of the request shown before, unless it is said. */
  first?: number;
}

const totals = ['TotalQty', 'TotalValue'] as const;

// biome-ignore format: a line for each operation
const details: readonly Details[] = [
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
const usual: Details = { operations: [], template: 'accessCardDetailsList', orders: byKind, first: 2 };

export interface RequestDetails extends Pick<Details, 'orders' | 'first'> {
  lines: readonly Values[];
  columns: readonly FieldName[];
  totals: readonly FieldName[];
}

export function detailsOf({ ACTransID, facts, lists }: AccessCardRequest): RequestDetails {
  const found = details.find(
    ({ operations, when }) => operations.includes(ACTransID) && (!when || facts[when]),
  );
  const { rows, template, totals = [], orders, first } = found ?? usual;
  const lines = (rows && lists[rows]) || Object.values(lists)[0] || [];
  return { lines, columns: templates[template], totals, orders, ...(first !== undefined && { first }) };
}
