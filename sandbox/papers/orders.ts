/** What customers get before goods come: orders, quotations, and what was found on their shelves. */
import { day, field, type Part, type Row, row } from './design.ts';
import {
  BETWEEN_US,
  company,
  compared,
  customer,
  fact,
  goods,
  signatures,
  small,
  title,
  totals,
} from './parts.ts';
import { order } from './sale.ts';

/**
 * Composes the papers for orders, quotations and shelf counts, and hands them out by number.
 * Orders and quotations take the same path through `paperOf` and read the same header table, so
 * they differ only in the facts put below the customer. Those facts are exported because the A4
 * pages show them too.
 */
const { header: HEADER, word } = order;

/**
 * Uses `note` before its declaration, which works only because the first call comes further down,
 * in `orders`.
 */
const paperOf = (...facts: Row[]): Part[] => [
  company,
  title(HEADER, word),
  customer(HEADER),
  { rows: facts },
  goods(order),
  totals(HEADER, word),
  note(`${HEADER}.OrderNote`),
  signatures(`${HEADER}.DigitalSignature`, BETWEEN_US),
];

/**
 * Takes the name of a field, not the text itself.
 */
const note = (text: string): Part => ({ rows: [row(field(text, { ...small, lines: 2 }))] });

/**
 * Each column pairs its caption with its cell. The total has a field of its own and is not added
 * up here.
 */
const found: Part[] = [
  company,
  title('DistributionHeader', 'Distribution'),
  customer('DistributionHeader'),
  compared(
    'DistributionDetail',
    [['On the shelf', 'على الرف', 'En rayon'], field('DistributionDetail.ItemDistributionShelfQtyDesc')],
    [['In the store', 'في المخزن', 'En réserve'], field('DistributionDetail.ItemDistributionStoreQtyDesc')],
    [['Total', 'المجموع', 'Total'], field('DistributionDetail.ItemDistributionTotalQtyDesc', { bold: true })],
  ),
  signatures(undefined, BETWEEN_US),
];

/** Not every order has a day. */
const deliveryName = (name: string): string => `Iif(IsNullOrEmpty([OrderDeliveryDate]), '', '${name}')`;

/** What an order and a quotation say besides, by the numbers of their papers. */
export const orderFacts = {
  10: [
    fact(
      ['Paid on delivery', 'الدفع عند التسليم', 'Payé à la livraison'],
      field(`${HEADER}.CashOnDelieveryDescLan`, small),
    ),
    row(
      {
        ...field(`${HEADER}.DeliveryName`, small),
        expression: [deliveryName('Delivery'), deliveryName('التسليم'), deliveryName('Livraison')],
      },
      day(`${HEADER}.OrderDeliveryDate`, { ...small, align: 'end', width: 0.62 }),
    ),
  ],
  54: [
    fact(['Valid from', 'صالح من', 'Valable du'], day(`${HEADER}.QuotationFromDate`, small)),
    fact(['Valid until', 'صالح حتى', "Valable jusqu'au"], day(`${HEADER}.QuotationToDate`, small)),
  ],
};

/**
 * The facts are shared with the A4 pages, so a change to them alters both sizes.
 */
export const orders: Record<number, readonly Part[]> = {
  10: paperOf(...orderFacts[10]),
  23: found,
  54: paperOf(...orderFacts[54]),
};
