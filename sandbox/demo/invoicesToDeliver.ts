/**
 * Invoices that the office has made out, and that somebody else brings: two for each customer, the second with goods in batches. No device
 * has them until it asks.
 */
import type { CatalogueItem } from './catalogue.ts';
import { items } from './catalogue.ts';
import { everyCustomer } from './customers.ts';
import type { Days } from './days.ts';

const CREDIT = 5;
const TAX = 0.15;
const FIRST_ID = 80_001;

const goods = items.filter(
  ({ free, grams, serials, coupons, service }) => !(free || grams || serials || coupons || service),
);
const plain = goods.filter(({ batches }) => !batches);
const inBatches = goods.filter(({ batches }) => batches);

export interface OfficeLine {
  ItemID: number;
  OriginalQty: number;
  /** In how many days it expires, where it is of a batch. */
  expires?: number;
}

/** Whole packs, and of the first item some pieces more. */
const lineOf = ({ ItemID, packs: [pack = 1] }: CatalogueItem, index: number): OfficeLine => ({
  ItemID,
  OriginalQty: pack * (2 + (index % 4)) + (index === 0 ? 3 : 0),
});

/** A part of it comes of an older batch. */
const batchesOf = ({ ItemID, packs: [pack = 1] }: CatalogueItem): OfficeLine[] => [
  { ItemID, OriginalQty: pack, expires: 6 },
  { ItemID, OriginalQty: 2 * pack, expires: 20 },
];

export const officeInvoices = (days: Days) =>
  everyCustomer.flatMap((CustomerID, customer) =>
    [2, 1].map((age, second) => {
      const chosen = Array.from(
        { length: second ? 3 : 6 },
        (_, line) => plain[(customer * 13 + second * 5 + line * 17) % plain.length]!,
      );
      const lines = [
        ...chosen.map(lineOf),
        ...(second ? batchesOf(inBatches[customer % inBatches.length]!) : []),
      ];
      const value = lines.reduce(
        (sum, { ItemID, OriginalQty }) =>
          sum + OriginalQty * items.find((item) => item.ItemID === ItemID)!.price,
        0,
      );
      const number = 2 * customer + second;
      return {
        header: {
          InvoiceID: FIRST_ID + number,
          InvoiceType: CREDIT,
          InvoiceNumber: `OFF0${7_100 + number}`,
          InvoiceDate: days.at(-age, 15),
          InvoiceTotalVal: Math.round(value * (1 + TAX) * 100) / 100,
          CustomerID,
        },
        lines,
      };
    }),
  );
