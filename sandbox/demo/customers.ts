/** Sixty customers in the districts of one city, the plan of who is visited when, and what waits at each. */
import type { customerStamps } from '../../src/data/tables/customerStamps.ts';
import {
  bfrdCustomer,
  bfrdGeo,
  bfrdGeoLevel,
  bfrdInvoiceAging,
  bfrdPaymentMethod,
  bfrdPaymentTerm,
  type Customer,
} from '../../src/data/tables/customers.ts';
import { bfrdRoute } from '../../src/data/tables/route.ts';
import { inLan, rows } from '../data.ts';
import type { Days } from './days.ts';
import { demo } from './demo.ts';

const areas = [
  { id: 1, parent: 0, level: 1, name: ['Saudi Arabia', 'السعودية', 'Arabie saoudite'] },
  { id: 2, parent: 1, level: 2, name: ['Riyadh', 'الرياض', 'Riyad'] },
  { id: 3, parent: 2, level: 3, name: ['Central Riyadh', 'وسط الرياض', 'Riyad centre'] },
  { id: 4, parent: 2, level: 3, name: ['North Riyadh', 'شمال الرياض', 'Riyad nord'] },
  { id: 10, parent: 3, level: 4, name: ['Al Olaya', 'العليا', 'Al Olaya'], centre: [24.6948, 46.6853] },
  {
    id: 11,
    parent: 3,
    level: 4,
    name: ['As Sulimaniyah', 'السليمانية', 'As Soulaymania'],
    centre: [24.7061, 46.7038],
  },
  { id: 12, parent: 3, level: 4, name: ['Al Malaz', 'الملز', 'Al Malaz'], centre: [24.6662, 46.7331] },
  { id: 13, parent: 3, level: 4, name: ['Al Murabba', 'المربع', 'Al Mourabba'], centre: [24.6563, 46.7095] },
  { id: 14, parent: 4, level: 4, name: ['An Nakheel', 'النخيل', 'An Nakhil'], centre: [24.7454, 46.6417] },
  { id: 15, parent: 4, level: 4, name: ['Al Yasmin', 'الياسمين', 'Al Yasmin'], centre: [24.8229, 46.6443] },
] as const;

const kinds = {
  grocery: ['Grocery', 'بقالة', 'Épicerie'],
  market: ['Supermarket', 'سوبرماركت', 'Supermarché'],
  bakery: ['Bakery', 'مخبز', 'Boulangerie'],
  cafe: ['Café', 'مقهى', 'Café'],
  restaurant: ['Restaurant', 'مطعم', 'Restaurant'],
} as const;

/** Shops by district, in the order in which a van passes them. */
const shops: Record<number, [kind: keyof typeof kinds, name: string, arabic: string][]> = {
  10: [
    ['grocery', 'Al Noor', 'النور'],
    ['market', 'Olaya Star', 'نجمة العليا'],
    ['cafe', 'Morning Cup', 'فنجان الصباح'],
    ['grocery', 'Abu Faisal', 'أبو فيصل'],
    ['restaurant', 'Bait Al Mandi', 'بيت المندي'],
    ['market', 'Family Basket', 'سلة العائلة'],
    ['bakery', 'Golden Wheat', 'القمح الذهبي'],
    ['grocery', 'Tahlia Corner', 'ركن التحلية'],
    ['cafe', 'Qahwa House', 'دار القهوة'],
    ['market', 'City Fresh', 'طازج المدينة'],
  ],
  11: [
    ['grocery', 'Al Amal', 'الأمل'],
    ['bakery', 'Sham Oven', 'فرن الشام'],
    ['market', 'Thalatheen', 'الثلاثين'],
    ['restaurant', 'Najd Table', 'مائدة نجد'],
    ['grocery', 'Al Baraka', 'البركة'],
    ['cafe', 'Blue Door', 'الباب الأزرق'],
    ['grocery', 'Umm Khalid', 'أم خالد'],
    ['market', 'Daily Needs', 'حاجات اليوم'],
    ['restaurant', 'Grill Garden', 'حديقة المشاوي'],
    ['grocery', 'Al Wafa', 'الوفاء'],
  ],
  12: [
    ['market', 'Malaz Centre', 'مركز الملز'],
    ['grocery', 'Al Jazeera', 'الجزيرة'],
    ['bakery', 'Warm Loaf', 'الرغيف الدافئ'],
    ['grocery', 'Stadium', 'الملعب'],
    ['cafe', 'Dates and Coffee', 'تمر وقهوة'],
    ['restaurant', 'Al Bukhari', 'البخاري'],
    ['grocery', 'Al Salam', 'السلام'],
    ['market', 'Green Aisle', 'الممر الأخضر'],
    ['grocery', 'Siteen Street', 'شارع الستين'],
    ['bakery', 'Saj Corner', 'ركن الصاج'],
  ],
  13: [
    ['grocery', 'Old Palace', 'القصر القديم'],
    ['market', 'Murabba', 'المربع'],
    ['restaurant', 'Al Qaria', 'القرية'],
    ['grocery', 'Al Hilal', 'الهلال'],
    ['cafe', 'Museum', 'المتحف'],
    ['grocery', 'Al Rayyan', 'الريان'],
    ['bakery', 'Tamees House', 'بيت التميس'],
    ['market', 'Low Price', 'السعر القليل'],
    ['grocery', 'Abu Turki', 'أبو تركي'],
    ['restaurant', 'Spice Road', 'طريق البهارات'],
  ],
  14: [
    ['market', 'Palm', 'النخيل'],
    ['cafe', 'Campus Cup', 'فنجان الجامعة'],
    ['grocery', 'Al Waha', 'الواحة'],
    ['restaurant', 'Sea Basket', 'سلة البحر'],
    ['grocery', 'Al Rabie', 'الربيع'],
    ['bakery', 'Brioche Lane', 'ممر البريوش'],
    ['market', 'North Gate', 'بوابة الشمال'],
    ['grocery', 'Al Fajr', 'الفجر'],
    ['cafe', 'Quiet Corner', 'الركن الهادئ'],
    ['grocery', 'Al Manar', 'المنار'],
  ],
  15: [
    ['market', 'Jasmine', 'الياسمين'],
    ['grocery', 'Al Ihsan', 'الإحسان'],
    ['restaurant', 'Kabsa Time', 'وقت الكبسة'],
    ['grocery', 'New Dawn', 'الفجر الجديد'],
    ['bakery', 'Three Ears', 'السنابل الثلاث'],
    ['market', 'Home Pantry', 'مؤونة البيت'],
    ['grocery', 'Al Shifa', 'الشفاء'],
    ['cafe', 'Slow Roast', 'تحميص هادئ'],
    ['grocery', 'Al Khair', 'الخير'],
    ['market', 'Green Valley', 'الوادي الأخضر'],
  ],
};

const FIRST_ID = 101;
const CUSTOMERS_A_DAY = 14;
const ROUTES = 4;

const count = Object.values(shops).flat().length;
export const everyCustomer: readonly number[] = Array.from({ length: count }, (_, i) => FIRST_ID + i);

/** The routes take turns, a day each. */
const routeOf = (days: Days, day: number): number => days.count(day) % ROUTES;

/** The customer at a place of the day's route, counted from 1. */
export const customerOnRoute = (days: Days, place: number, day = 0): number =>
  FIRST_ID + routeOf(days, day) * CUSTOMERS_A_DAY + place - 1;

/** What waits today at some customers of the route, by their place in it. */
const onTheRoute: Record<number, Partial<Customer>> = {
  2: { IsOrderDelivery: 1 },
  5: { PendingReturnRequestCount: 1 },
  7: { IsGiftOrderDelivery: 1 },
  11: { IsOrderDelivery: 1, PendingReturnRequestCount: 2 },
};

/** Tasks at customers whom the route leaves out: one made today, one planned for today, one for tomorrow. */
const besideTheRoute = (days: Days): Partial<Customer>[] => [
  { TaskCreationDate: days.at(0, 7) },
  { TaskCreationDate: days.at(-3, 9), TaskScheduleDate: days.at(0, 11) },
  { TaskCreationDate: days.at(-1, 9), TaskScheduleDate: days.at(1, 10) },
];

/** The company sends no dates of work that was never done. */
type SentCustomer = Omit<Customer, keyof typeof customerStamps> & Partial<Customer>;

function customers(days: Days): SentCustomer[] {
  const all = areas.flatMap((area) =>
    'centre' in area ? shops[area.id]!.map((shop, i) => ({ area, shop, i })) : [],
  );
  const today = routeOf(days, 0);
  return all.map(({ area, shop: [kind, name, arabic], i }, index) => {
    const daysToVisit = (Math.floor(index / CUSTOMERS_A_DAY) - today + ROUTES) % ROUTES;
    const inRoute = daysToVisit === 0 && index < ROUTES * CUSTOMERS_A_DAY;
    const place = inRoute ? (index % CUSTOMERS_A_DAY) + 1 : 0;
    const afterTheRoute = (index - (today + 1) * CUSTOMERS_A_DAY + all.length) % all.length;
    const angle = (i / 10) * 2 * Math.PI;
    const onCredit = index % 3 === 0;
    return {
      CustomerID: FIRST_ID + index,
      CustomerNumber: String(2_000 + index * 7),
      CustomerNumberInt: 2_000 + index * 7,
      CustomerRefNo: `R${area.id}-${i + 1}`,
      ...inLan('CustomerDesc', [
        `${name} ${kinds[kind][0]}`,
        `${kinds[kind][1]} ${arabic}`,
        `${kinds[kind][2]} ${name}`,
      ]),
      CustomerDescLan4: null,
      CustomerBarcode: String(880_000 + FIRST_ID + index),
      GeoID: area.id,
      CustomerAddress: `${area.name[0]}, ${10 + i * 4} ${['King Fahd Rd', 'Tahlia St', 'Siteen St'][i % 3]}`,
      CustomerMobile: `+966 50 000 ${String(1_000 + index)}`,
      CustomerTaxNo: kind === 'market' ? `3000000${String(FIRST_ID + index)}00003` : null,
      Latitude: round(area.centre[0] + 0.006 * Math.sin(angle)),
      Longitude: round(area.centre[1] + 0.006 * Math.cos(angle)),
      PaymentMethodID: onCredit ? 2 : 1,
      PaymentTermID: onCredit ? 2 : 1,
      ClassID: kind === 'market' ? 2 : 1,
      CustomerSalesDirectionID: 1,
      Tax1Applicable: 1,
      Tax2Applicable: 0,
      Tax3Applicable: 0,
      TaxExciseApplicable: 1,
      TaxExciseBonusPaidByCustomer: 0,
      TaxBonusApplicable: 0,
      TaxFreeInvoiceApplicable: 0,
      TaxFreeInvoicePaidByCustomer: 0,
      StampTaxApplicable: 0,
      StampTaxVal: 0,
      CustomerCreditLimit: onCredit ? 5_000 : 0,
      CustomerBalance: onCredit ? openInvoices(index, days).reduce((sum, { rest }) => sum + rest, 0) : 0,
      OutstandingOrdersValue: 0,
      TodayOutstandingOrdersValue: 0,
      InTodayRoute: inRoute ? 1 : 0,
      IsVisited: 0,
      CustomerSequence: place,
      _LastVisitDate: days.at(daysToVisit - ROUTES, 10),
      TaskCreationDate: null,
      TaskScheduleDate: null,
      IsOrderDelivery: 0,
      IsGiftOrderDelivery: 0,
      PendingReturnRequestCount: 0,
      IsConfirmed: 1,
      IsStandby: 0,
      ...(inRoute ? onTheRoute[place] : besideTheRoute(days)[afterTheRoute]),
    };
  });
}

/** A credit customer owes an invoice that is overdue, one that soon will be and one with time left; some owe fewer. */
const openInvoices = (index: number, days: Days) =>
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
    rows(bfrdGeoLevel, [
      { GeoLevelNo: 1, ...inLan('GeoLevelDesc', ['Country', 'الدولة', 'Pays']) },
      { GeoLevelNo: 2, ...inLan('GeoLevelDesc', ['City', 'المدينة', 'Ville']) },
      { GeoLevelNo: 3, ...inLan('GeoLevelDesc', ['Zone', 'المنطقة', 'Zone']) },
      { GeoLevelNo: 4, ...inLan('GeoLevelDesc', ['District', 'الحي', 'Quartier']) },
    ]),
    rows(bfrdPaymentMethod, [
      { PaymentMethodID: 1, ...inLan('PaymentMethod', ['Cash', 'نقدي', 'Comptant']) },
      { PaymentMethodID: 2, ...inLan('PaymentMethod', ['Credit', 'آجل', 'À crédit']) },
      {
        PaymentMethodID: 3,
        ...inLan('PaymentMethod', ['Cash and credit', 'نقدي وآجل', 'Comptant et crédit']),
      },
    ]),
    rows(bfrdPaymentTerm, [
      {
        PaymentTermID: 1,
        ...inLan('PaymentTermDesc', ['At once', 'فوري', 'Immédiat']),
        PaymentTermDueDays: 0,
        PaymentTermNearDueDays: 0,
        StartDueID: 1,
      },
      {
        PaymentTermID: 2,
        ...inLan('PaymentTermDesc', ['30 days', '30 يوما', '30 jours']),
        PaymentTermDueDays: 30,
        PaymentTermNearDueDays: 5,
        StartDueID: 1,
      },
    ]),
    rows(
      bfrdInvoiceAging,
      list.flatMap(({ CustomerID, PaymentMethodID }, index) =>
        PaymentMethodID === 2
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
        })),
      ),
    ),
  ];
});

const range = (from: number, count: number) => Array.from({ length: count }, (_, i) => from + i);
