/** What was last done at each customer, by whom and for how much; and who is no customer any more. */
import { sumOf } from '../../src/base/arrays.ts';
import { round } from '../../src/core/utils/numbers.ts';
import { bfrdCustomerInactive } from '../../src/data/tables/customers.ts';
import { bfrdDashboard, type Dashboard } from '../../src/data/tables/dashboard.ts';
import { bfrdCustomerLastVoucher } from '../../src/data/tables/visits.ts';
import { type Filled, inLan, rows } from '../data.ts';
import { customerOf, everyCustomer } from './customers.ts';
import type { Days } from './days.ts';
import { demo } from './demo.ts';
import { earlierInvoices } from './earlierInvoices.ts';
import { owners, type Person } from './owners.ts';
import { shopsOfOthers } from './shops.ts';

export type DocumentKind = 'Invoice' | 'Order' | 'Collection' | 'Distribution' | 'Return';

const figures = (CustomerID: number, values: [key: string, value: string | number, type: string][]) =>
  values.map(
    ([DashboardKey, value, DashboardValueType]): Filled<Dashboard> => ({
      CustomerID,
      DashboardKey,
      DashboardValue: String(value),
      DashboardValueType,
    }),
  );

const nameOf = (start: string, { OwnerDescLan1, OwnerDescLan2, OwnerDescLan3 }: Person) =>
  [OwnerDescLan1, OwnerDescLan2, OwnerDescLan3, OwnerDescLan1].map(
    (name, index): [string, string, string] => [`${start}UserNameLan${index + 1}`, name, 'string'],
  );

/** The last visit as the figures of a customer's card. */
export const lastVisit = (CustomerID: number, date: string, by: Person) =>
  figures(CustomerID, [
    ['LastVisitDateTime', date, 'date'],
    ['LastVisitOwner', by.OwnerID, 'int'],
    ...nameOf('LastVisit', by),
  ]);

/** A document as the company knows it. Of some it sends no more than this. */
export interface LastDocument {
  id?: number | undefined;
  number: string;
  date: string;
  value: number;
}

/** The same for a document. */
export function lastDocument(
  CustomerID: number,
  kind: DocumentKind,
  { date, id, number, value }: LastDocument,
  by: Person,
) {
  const start = `Last${kind}`;
  return figures(CustomerID, [
    ...(id === undefined ? [] : [[`${start}ID`, id, 'int'] as [string, number, string]]),
    [`${start}Number`, number, 'string'],
    [`${start}Date`, date, 'date'],
    [`${start}Value`, value, 'float'],
    [`${start}Owner`, by.OwnerID, 'int'],
    ...nameOf(start, by),
  ]);
}

/** Each kind of document at every so many customers, a visit or more ago. */
const usual: [kind: DocumentKind, prefix: string, everyNth: number, visitsAgo: number][] = [
  ['Invoice', 'INV', 1, 1],
  ['Order', 'ORD', 2, 2],
  ['Collection', 'REC', 3, 1],
  ['Distribution', 'DST', 4, 3],
  ['Return', 'RET', 5, 4],
];
const DAYS_BETWEEN_VISITS = 4;

type Invoice = ReturnType<typeof earlierInvoices>[number];

interface RememberedDocument extends LastDocument {
  kind: DocumentKind;
  CustomerID: number;
  /** The invoice that it belongs to, and whose goods are in it. */
  invoice: Invoice['header'];
  lines: Invoice['lines'];
}

/** The last documents of each customer before this day, all about what he had bought. */
export function rememberedDocuments(days: Days): RememberedDocument[] {
  const invoices = earlierInvoices(days);
  return everyCustomer.flatMap((CustomerID, index) =>
    usual
      .filter(([, , everyNth]) => index % everyNth === 0)
      .map(([kind, prefix, , visitsAgo]) => {
        // Something of the invoice before has come back.
        const { header, lines: sold } = invoices[2 * index + (kind === 'Return' ? 1 : 0)]!;
        const lines = kind === 'Return' ? sold.slice(0, 1) : sold;
        const isInvoice = kind === 'Invoice';
        return {
          kind,
          id: header.InvoiceID,
          CustomerID,
          invoice: header,
          lines,
          number: isInvoice ? header.InvoiceNumber : `${prefix}${4_000 + index}`,
          date: isInvoice ? header.InvoiceDate : days.at(-DAYS_BETWEEN_VISITS * visitsAgo, 10),
          value: round(
            sumOf(lines, (line) => line.InvoiceItemTotalVal),
            2,
          ),
        };
      }),
  );
}

/** Two shops of another part of the town have closed. */
const closedShops = shopsOfOthers.slice(3, 5).map((shop, index) => customerOf(shop, 190 + index));
const everyone = [...everyCustomer, ...closedShops.map(({ CustomerID }) => CustomerID)];

const ORDER = 1;
const DISTRIBUTION = 16;
const PRICES = 18;

export default demo(({ days }) => [
  rows(bfrdDashboard, [
    ...everyone.flatMap((CustomerID) =>
      lastVisit(CustomerID, days.at(-DAYS_BETWEEN_VISITS, 10), owners.salesman),
    ),
    ...rememberedDocuments(days).flatMap(({ CustomerID, kind, ...document }) =>
      lastDocument(CustomerID, kind, document, owners.salesman),
    ),
  ]),
  rows(
    bfrdCustomerLastVoucher,
    everyCustomer.flatMap((CustomerID, index) =>
      [ORDER, DISTRIBUTION, PRICES].map((VouType) => ({
        CustomerID,
        VouType,
        VouNumber: `M${VouType}-${3_000 + index}`,
        VouDate: days.at(-DAYS_BETWEEN_VISITS, 11),
        VouTotalVal: VouType === ORDER ? 150 + index * 3 : null,
      })),
    ),
  ),
  rows(
    bfrdCustomerInactive,
    closedShops.map(({ CustomerID, CustomerNumber, Latitude, Longitude, ...names }) => ({
      CustomerID,
      CustomerNumber,
      ...inLan('CustomerDesc', [names.CustomerDescLan1!, names.CustomerDescLan2!, names.CustomerDescLan3!]),
      Latitude: Latitude ?? null,
      Longitude: Longitude ?? null,
    })),
  ),
]);
