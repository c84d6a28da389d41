/** What the company computes of the work of its salesmen: visit by visit, and item by item. */
import { grouped, sumOf } from '../src/base/arrays.ts';
import { round } from '../src/core/utils/numbers.ts';
import { bfrdCustomer, type Customer } from '../src/data/tables/customers.ts';
import { bfrdDashboard, type Dashboard } from '../src/data/tables/dashboard.ts';
import { type CompanyData, inLan, tableOf } from './data.ts';
import { categories, categoryOf, items } from './demo/catalogue.ts';
import { lastDocument, lastVisit } from './demo/customerHistory.ts';
import { everyCustomer } from './demo/customers.ts';
import type { Person } from './demo/owners.ts';
import { type SalesDay, type Visit, VOUCHER, type Voucher } from './demo/salesDays.ts';
import { countOf } from './salesBook.ts';

/**
 * Only tells the reader of the figures how to show them. `worthOf` and `percent` round to two
 * digits by themselves and do not follow a change made here.
 */
export const MONEY = { NumberOfFractionDigits: 2, CurrencySymbol: 'SAR' };

/**
 * One day of one salesman; `categoryDetails` makes one seller of each, so two entries of the same
 * person would give two rows.
 */
export interface Work extends SalesDay {
  salesman: Person;
}

/**
 * Asks only for an object with `vouchers`, so it takes a whole day as well as a selection wrapped
 * for it, as `visitsIn` does.
 */
export const ofType = ({ vouchers }: { vouchers: readonly Voucher[] }, type: Voucher['type']): Voucher[] =>
  vouchers.filter((one) => one.type === type);
/**
 * Serves vouchers and their lines alike, as both have a `value`. It rounds once, after adding.
 */
export const worthOf = (all: readonly { value: number }[]): number =>
  round(
    sumOf(all, ({ value }) => value),
    2,
  );
export const customersOf = (vouchers: readonly { CustomerID: number }[]): number =>
  countOf(vouchers.map(({ CustomerID }) => CustomerID));
/**
 * A whole of 0 gives 0 instead of a division by zero, so goods that only came back show a rate of
 * 0.
 */
export const percent = (part: number, whole: number): number =>
  whole === 0 ? 0 : round((100 * part) / whole, 2);
export const linesOf = (work: readonly Work[], type: Voucher['type']) =>
  work.flatMap((one) => ofType(one, type).flatMap(({ lines }) => lines));

/**
 * The limits themselves belong to the lower step: exactly 10 is still `#b7791f`, and exactly 5 is
 * `#3c3e49`.
 */
export const returnColour = (rate: number): string =>
  rate > 10 ? '#d9480f' : rate > 5 ? '#b7791f' : '#3c3e49';

// The visits of a day -------------------------------------------------------------------------------------------------

/** Each with what it has brought, and with what the company knows of the customer. */
export function visitsIn(work: readonly Work[], data: CompanyData) {
  const customers = tableOf<Customer>(data, bfrdCustomer.name);
  // Grouped once before the loop, so that the figures are not searched again for each visit.
  const figures = grouped(tableOf<Dashboard>(data, bfrdDashboard.name), ({ CustomerID }) => CustomerID);
  return work.flatMap((one) =>
    one.visits.map((visit) => {
      // From here on there are two numbers: this one finds the customer and the figures, while the
      // visit keeps its own, by which its vouchers are found.
      const CustomerID = knownAs(visit.CustomerID);
      const customer = customers.find((other) => other.CustomerID === CustomerID);
      const made = one.vouchers.filter((voucher) => isMadeIn(visit, voucher));
      // The order of the types must match that of the names on the left.
      const [sold, back] = [VOUCHER.invoice, VOUCHER.return].map((type) =>
        worthOf(ofType({ vouchers: made }, type)),
      ) as [number, number];
      // With 300 sold and 20 returned this is 6.67, which gets the middle colour.
      const ReturnPercent = percent(back, sold);
      // In `customerDashboardData` later spreads win: the customer's columns, then the stored
      // figures, then the work of this visit. The last is added only when `knownAs` has exchanged
      // the number; otherwise `false` is spread, which adds nothing.
      return {
        ownerID: one.salesman.OwnerID,
        customerID: CustomerID,
        customerDescLan1: customer?.CustomerDescLan1,
        customerDescLan2: customer?.CustomerDescLan2,
        customerDescLan3: customer?.CustomerDescLan3,
        customerVisitDate: visit.date,
        customerExitDate: visit.left ?? '',
        InvoiceTotalVal: sold,
        BadReturnTotalVal: back,
        ReturnPercent,
        ReturnColore: returnColour(ReturnPercent),
        NumberOfFractionDigits: MONEY.NumberOfFractionDigits,
        customerDashboardData: {
          ...customer,
          ...valuesOf(figures.get(CustomerID) ?? []),
          ...(CustomerID !== visit.CustomerID &&
            valuesOf(lastWork(one.salesman, { ...visit, CustomerID }, made))),
        },
      };
    }),
  );
}

/**
 * Turns rows of key and value into one object. Where a key comes twice the last one stands, so the
 * order of the list matters.
 */
const valuesOf = (figures: readonly Partial<Dashboard>[]) =>
  Object.fromEntries(figures.map(({ DashboardKey, DashboardValue }) => [DashboardKey, DashboardValue]));

/** What a colleague has done in this visit. Sami's own work is known with his uploads. */
const lastWork = (by: Person, { CustomerID, date }: Visit, made: readonly Voucher[]) => [
  ...lastVisit(CustomerID, date, by),
  ...ofType({ vouchers: made }, VOUCHER.invoice).flatMap(({ total }) =>
    lastDocument(
      CustomerID,
      'Invoice',
      { number: `INV${by.OwnerID}${date.slice(4, 12)}`, date, value: total },
      by,
    ),
  ),
];

/**
 * Both ends belong to the visit. One that has no end yet takes all later vouchers of its customer
 * in that day's work.
 */
const isMadeIn = ({ CustomerID, date, left }: Visit, voucher: Voucher): boolean =>
  voucher.CustomerID === CustomerID && voucher.date >= date && (!left || voucher.date <= left);

/** The colleagues have some of Sami's customers as well. */
const knownAs = (CustomerID: number): number =>
  everyCustomer.includes(CustomerID) ? CustomerID : everyCustomer[CustomerID % everyCustomer.length]!;

// What was sold -------------------------------------------------------------------------------------------------------

type Line = ReturnType<typeof linesOf>[number];

/** What it came to less what has come back, in money and in percent, and how much that is of the whole. */
function netOf(sold: readonly Line[], back: readonly Line[], whole: number) {
  // Can be below zero, when more came back than was sold.
  const net = round(worthOf(sold) - worthOf(back), 2);
  // For 300 sold, 20 returned and a whole of 1000: net 280, rate 6.67, share 28.
  return { net, rate: percent(worthOf(back), worthOf(sold)), share: percent(net, whole) };
}

/** Her salesmen and the categories, each with its items. */
export function categoryDetails(work: readonly Work[]) {
  // Gives the pair of sold and returned lines, in the order in which `netOf` takes them.
  const of = (some: readonly Work[], isMeant: (ItemID: number) => boolean = () => true) =>
    [VOUCHER.invoice, VOUCHER.return].map((type) =>
      linesOf(some, type).filter(({ ItemID }) => isMeant(ItemID)),
    ) as [Line[], Line[]];
  // Has to come first, as all shares below are measured by its net. Its own share has no whole
  // yet, hence the 0, and is not used.
  const total = netOf(...of(work), 0);
  const itemsIn = ([sold, back]: [Line[], Line[]]) =>
    [...new Set([...sold, ...back].map(({ ItemID }) => ItemID))].map((ItemID) => {
      // Each item sold or returned must be in the catalogue; one that is not would throw here.
      const { names } = items.find((item) => item.ItemID === ItemID)!;
      const isIt = (line: Line): boolean => line.ItemID === ItemID;
      // The share is of the net of all salesmen, even in the list of a single salesman or
      // category.
      return {
        item: { ItemID, ItemNumber: String(ItemID), ...inLan('ItemName', names) },
        ...netOf(sold.filter(isIt), back.filter(isIt), total.net),
      };
    });
  const sellers = work.map((one) => ({ ...one.salesman, lines: of([one]) }));
  // Categories keep the order of the catalogue, and those without any line are dropped. One with
  // returns alone stays.
  const goods = categories
    .map(({ id, name }) => ({ id, name, lines: of(work, (ItemID) => categoryOf(ItemID) === id) }))
    .filter(({ lines: [sold, back] }) => sold.length + back.length > 0);
  // The total's contribution is 100, or 0 when the net is 0.
  return {
    data: [
      {
        TotalNetSales: total.net,
        ReturnPercent: total.rate,
        ContributionPercentage: percent(total.net, total.net),
        GraphFlip: 0,
        ...MONEY,
      },
    ],
    data1: sellers.map(({ lines, ...salesman }) => {
      // `lines` is split off above so that the remaining fields of the salesman can be spread into
      // the row without it.
      const { net, rate, share } = netOf(...lines, total.net);
      return {
        ...salesman,
        OwnerTotalNetSales: net,
        OwnerReturnPercent: rate,
        ContributionPercentage: share,
      };
    }),
    data2: sellers.flatMap(({ lines, OwnerID }) =>
      itemsIn(lines).map(({ item, net, rate, share }) => ({
        OwnerID,
        ...item,
        OwnerItemTotalNetSales: net,
        OwnerItemReturnPercent: rate,
        ContributionPercentage: share,
      })),
    ),
    data3: goods.map(({ id, lines, name }) => {
      const { net, rate } = netOf(...lines, total.net);
      return {
        ItemCategoryID: id,
        ...inLan('ItemCategoryDesc', name),
        CategoryTotalNetSales: net,
        CategoryReturnPercent: rate,
        CategorySetting: 0,
      };
    }),
    data4: goods.flatMap(({ id, lines }) =>
      itemsIn(lines).map(({ item, net, rate, share }) => ({
        ItemCategoryID: id,
        ...item,
        CategoryItemTotalNetSales: net,
        CategoryItemReturnPercent: rate,
        ContributionPercentage: share,
      })),
    ),
  };
}
