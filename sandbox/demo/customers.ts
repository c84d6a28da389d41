/** Sixty customers in the districts of one city, the plan of who is visited when, and what waits at each. */
import type { customerStamps } from '../../src/data/tables/customerStamps.ts';
import { bfrdCustomer, bfrdGeo, bfrdInvoiceAging, type Customer } from '../../src/data/tables/customers.ts';
import { bfrdRoute } from '../../src/data/tables/route.ts';
import { newcomer as unknownCustomer } from '../../src/visits/customer/newCustomers.ts';
import { type Filled, inLan, rows } from '../data.ts';
import type { Days } from './days.ts';
import { demo } from './demo.ts';
import { COUNTER_ACCOUNT, owners, SALESMAN_ACCOUNT } from './owners.ts';
import { areas, kinds, ownShops, type Shop } from './shops.ts';

const FIRST_ID = 101;
export const CUSTOMERS_A_DAY = 14;
const ROUTES = 4;

export const everyCustomer: readonly number[] = ownShops.map((_, index) => FIRST_ID + index);

export const buysOnCredit = (CustomerID: number): boolean => CustomerID % 3 === 2;

/** The routes take turns, a day each. */
const routeOf = (days: Days, day: number): number => days.count(day) % ROUTES;

/** The customer at a place of the day's route, counted from 1. */
export const customerOnRoute = (days: Days, place: number, day = 0): number =>
  FIRST_ID + routeOf(days, day) * CUSTOMERS_A_DAY + place - 1;

/** What waits today at some customers of the route, by their place in it. */
export const onTheRoute: Record<number, Partial<Customer>> = {
  2: { IsOrderDelivery: 1 },
  5: { PendingReturnRequestCount: 1 },
  7: { IsGiftOrderDelivery: 1 },
  // Nobody has noted yet where he is.
  10: { Latitude: null, Longitude: null },
  11: { IsOrderDelivery: 1, PendingReturnRequestCount: 2 },
};

/** Tasks at customers whom the route leaves out: one made today, one planned for today, one for tomorrow. */
const besideTheRoute = (days: Days): Partial<Customer>[] => [
  { TaskCreationDate: days.at(0, 7) },
  { TaskCreationDate: days.at(-3, 9), TaskScheduleDate: days.at(0, 11) },
  { TaskCreationDate: days.at(-1, 9), TaskScheduleDate: days.at(1, 10) },
];

/** The company sends no dates of work that was never done. */
type SentCustomer = Filled<Omit<Customer, keyof typeof customerStamps>> & Partial<Customer>;

/** As the device takes up somebody new, but the company knows him. */
export const newcomer = { ...unknownCustomer, IsConfirmed: 1 } as const;

/** A shop as a customer whom nobody has visited. */
export function customerOf({ area, kind, name, arabic, place }: Shop, CustomerID: number): SentCustomer {
  const number = 1_293 + 7 * CustomerID;
  const angle = (place / 10) * 2 * Math.PI;
  const onCredit = buysOnCredit(CustomerID);
  const street = ['King Fahd Rd', 'Tahlia St', 'Siteen St'][place % 3]!;
  const building = String(10 + place * 4);
  return {
    ...newcomer,
    CustomerID,
    CustomerNumber: String(number),
    CustomerNumberInt: number,
    CustomerRefNo: `R${area.id}-${place + 1}`,
    ...inLan('CustomerDesc', [
      `${name} ${kinds[kind][0]}`,
      `${kinds[kind][1]} ${arabic}`,
      `${kinds[kind][2]} ${name}`,
    ]),
    CustomerDescLan4: null,
    CustomerBarcode: String(880_000 + CustomerID),
    ClassID: kind === 'market' ? 2 : 1,
    GeoID: area.id,
    HCategoryID: kind === 'market' ? 1 : 2,
    Category1ID: 10 + Object.keys(kinds).indexOf(kind),

    CustomerContactPerson1: ['Khalid', 'Fahad', 'Nasser', 'Yousef'][CustomerID % 4]!,
    CustomerMobile1: `+966 50 000 ${String(899 + CustomerID)}`,
    CustomerTel1: kind === 'market' ? `+966 11 400 ${String(1_000 + CustomerID)}` : null,
    CustomerAddress: `${area.name[0]}, ${building} ${street}`,
    CountryID: 1,
    City: 'Riyadh',
    District: area.name[0],
    Street: street,
    BuildingNumber: building,
    PostalCode: String(12_000 + area.id),
    Latitude: round(area.centre[0] + 0.006 * Math.sin(angle)),
    Longitude: round(area.centre[1] + 0.006 * Math.cos(angle)),

    CustomerVatNumber: kind === 'market' ? `3000000${CustomerID}00003` : null,
    Tax1Applicable: 1,
    Tax2Applicable: 0,
    Tax3Applicable: 0,

    CurrencyID: 1,
    PaymentMethodID: onCredit ? 3 : 1,
    PaymentTermID: onCredit ? 2 : 1,
    CustomerCreditLimit: onCredit ? 5_000 : 0,
    /** What the company's books say that he has paid too much. */
    CustomerPLBalance: CustomerID % 10 === 4 ? 150 : 0,
    CustomerCheckLimit: onCredit ? 3_000 : 1_000,
    CustomerMinCheck: 20,
    CustomerMaxCheck: 10_000,
    CustomerCheckPeriod: 60,
    ConsiderInSalesmanCreditLimit: onCredit ? 1 : 0,
    AccompanyingOwnerID: owners.salesman.OwnerID,
    OcrTemplateCode: `GV-${CustomerID}`,
  };
}

const hisAccount = inLan('CustomerDesc', [
  'Account of Sami Haddad',
  'حساب سامي حداد',
  'Compte de Sami Haddad',
]);

function customers(days: Days): SentCustomer[] {
  const today = routeOf(days, 0);
  return ownShops.map((shop, index) => {
    const customer = customerOf(shop, FIRST_ID + index);
    const daysToVisit = (Math.floor(index / CUSTOMERS_A_DAY) - today + ROUTES) % ROUTES;
    const inRoute = daysToVisit === 0 && index < ROUTES * CUSTOMERS_A_DAY;
    const place = inRoute ? (index % CUSTOMERS_A_DAY) + 1 : 0;
    const afterTheRoute =
      (index - (today + 1) * CUSTOMERS_A_DAY + everyCustomer.length) % everyCustomer.length;
    const owed = customer.PaymentMethodID === 3 ? openInvoices(index, days) : [];
    return {
      ...customer,
      CustomerBalance: owed.reduce((sum, { rest }) => sum + rest, 0),
      InTodayRoute: inRoute ? 1 : 0,
      CustomerSequence: place,
      _LastVisitDate: days.at(daysToVisit - ROUTES, 10),
      ...(inRoute ? onTheRoute[place] : besideTheRoute(days)[afterTheRoute]),
      ...(customer.CustomerID === SALESMAN_ACCOUNT && hisAccount),
      ...(customer.CustomerID === COUNTER_ACCOUNT && { CustomerVatNumber: null }),
    };
  });
}

/** A credit customer owes an invoice that is overdue, one that soon will be and one with time left; some owe fewer. */
export const openInvoices = (index: number, days: Days) =>
  [
    { age: 41, total: 1_240.5, paid: 400 },
    { age: 27, total: 865, paid: 0 },
    { age: 6, total: 2_310.75, paid: 0 },
  ]
    .slice(index % 4 === 0 ? 0 : 1)
    .map(({ age, total, paid }, i) => ({
      InvoiceNumber: `CRD0${index}${i + 1}`,
      InvoiceDate: days.at(-age, 11),
      InvoiceDueDate: days.at(30 - age),
      InvoiceNearDueDate: days.at(25 - age),
      InvoiceTotalVal: total,
      InvoicePaidVal: paid,
      rest: total - paid,
    }));

const round = (degrees: number) => Math.round(degrees * 1e6) / 1e6;

export default demo(({ days }) => {
  const list = customers(days);
  return [
    rows(bfrdCustomer, list),
    rows(
      bfrdGeo,
      areas.map(({ id, parent, level, name }) => ({
        GeoID: id,
        GeoParentID: parent,
        GeoLevelNo: level,
        ...inLan('GeoDesc', name),
      })),
    ),
    rows(
      bfrdInvoiceAging,
      list.flatMap(({ CustomerID, PaymentMethodID }, index) =>
        PaymentMethodID === 3
          ? openInvoices(index, days).map(({ rest: _, ...invoice }) => ({
              CustomerID,
              InvoiceType: 5,
              ...invoice,
              NewPaymentVal: 0,
              PaymentStatusID: 'N',
            }))
          : [],
      ),
    ),
    rows(
      bfrdRoute,
      range(-7, 21).flatMap((day) =>
        range(1, CUSTOMERS_A_DAY).map((place) => ({
          RouteID: routeOf(days, day) + 1,
          RouteDate: days.number(day),
          CustomerID: customerOnRoute(days, place, day),
          CustomerSequence: place,
          ...routeName(routeOf(days, day) + 1),
        })),
      ),
    ),
  ];
});

export const routeName = (RouteID: number) =>
  inLan('RouteDesc', [`Route ${RouteID}`, `خط السير ${RouteID}`, `Tournée ${RouteID}`]);

const range = (from: number, count: number) => Array.from({ length: count }, (_, i) => from + i);
