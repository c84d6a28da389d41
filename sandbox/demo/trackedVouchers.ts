/** Vouchers of the last days that the company has on its desk, or has decided on. What devices upload joins them: see `operations/voucherTracking.ts`. */
import { round } from '../../src/core/utils/numbers.ts';
import type { Names } from '../data.ts';
import { items } from './catalogue.ts';
import { customerOnRoute } from './customers.ts';
import type { Days } from './days.ts';
import { nameOf, staff } from './owners.ts';

/** How far the company is with a voucher, and what it has to say about that. */
export interface Processing {
  letter: string;
  name: Names;
  /** In the language of the office. */
  note?: string;
}

export const states = {
  new: { letter: 'N', name: ['New', 'جديد', 'Nouveau'] },
  working: { letter: 'P', name: ['In progress', 'قيد المعالجة', 'En cours'] },
  approved: { letter: 'A', name: ['Approved', 'تمت الموافقة', 'Approuvé'] },
  rejected: { letter: 'R', name: ['Rejected', 'مرفوض', 'Refusé'] },
  cancelled: { letter: 'C', name: ['Cancelled', 'ملغى', 'Annulé'] },
} as const satisfies Record<string, Processing>;

/** The kinds that are tracked, by the numbers that vouchers of devices have. */
export const VOUCHER = {
  order: 1,
  freeOrder: 2,
  exchange: 22,
  creditNote: 26,
  returnRequest: 62,
  creditNoteRequest: 90,
  cashTransfer: 109,
} as const;

/** Goods, or the payments of a transfer, which have names of their own. */
export interface TrackedLine {
  ItemID?: number;
  number?: string;
  names?: Names;
  quantity: number;
  value: number;
  /** What was invoiced for it, where a part comes back. */
  invoiced?: number;
}

export interface TrackedVoucher {
  type: number;
  number: string;
  date: string;
  state: Processing;
  CustomerID?: number;
  /** The two salesmen, where goods or money went from one to the other. */
  from?: Names;
  to?: Names;
  lines: readonly TrackedLine[];
  /** Of what has no lines, or is worth something else than they are. */
  value?: number;
  /** What only some kinds have, by the names that the company sends. */
  more?: Record<string, unknown>;
}

export const VAT = 0.15;
const money = (value: number): number => round(value, 2);

function goods(...all: readonly (readonly [name: string, quantity: number])[]): TrackedLine[] {
  return all.map(([name, quantity]) => {
    const { ItemID, price } = items.find(({ names }) => names[0] === name)!;
    return { ItemID, quantity, value: money(price * quantity * (1 + VAT)) };
  });
}

/** Nobody pays for what is free, or goes from van to van. */
const withoutValue = (line: TrackedLine): TrackedLine => ({ ...line, value: 0 });

const sami = nameOf(staff.sami);
const omar = nameOf(staff.omar);
const youssef = nameOf(staff.youssef);

/** Those of the van salesman, the newest first. Customers are those of today's route, so that he meets them. */
export const earlierVouchers = (days: Days): TrackedVoucher[] => [
  {
    type: VOUCHER.order,
    number: 'ORD04118',
    date: days.at(-1, 15),
    CustomerID: customerOnRoute(days, 1),
    state: {
      ...states.working,
      note: 'Being packed. It leaves tomorrow at six.',
    },
    lines: goods(['Still water 600 ml', 144], ['Orange juice 1 L', 30], ['Fresh milk 1 L', 12]),
    more: {
      VouDeliveryDate: days.at(1),
      VouNote: 'Deliver at the back door, before eight.',
      ShippingLocationNameLan1: 'Storeroom',
      ShippingLocationNameLan2: 'المخزن',
      ShippingLocationNameLan3: 'Réserve',
      ShippingAddressDescLan1: 'King Fahd Rd 14, yard on the left',
      ShippingAddressDescLan2: 'طريق الملك فهد 14، الفناء على اليسار',
      ShippingAddressDescLan3: 'King Fahd Rd 14, cour à gauche',
    },
  },
  {
    type: VOUCHER.cashTransfer,
    number: 'CTR04006',
    date: days.at(-1, 13),
    from: sami,
    to: youssef,
    state: states.approved,
    lines: [
      { names: ['Cash', 'نقدًا', 'Espèces'], quantity: 0, value: 400 },
      { names: ['Cheque', 'شيك', 'Chèque'], number: '20064', quantity: 0, value: 250.5 },
    ],
  },
  {
    type: VOUCHER.returnRequest,
    number: 'RRQ04031',
    date: days.at(-2, 12),
    CustomerID: customerOnRoute(days, 3),
    state: {
      ...states.rejected,
      note: 'The milk has passed its date by more than a week.',
    },
    lines: goods(['Fresh milk 1 L', 6]),
    more: { VouPickupDate: days.at(2) },
  },
  {
    type: VOUCHER.freeOrder,
    number: 'FOR04009',
    date: days.at(-2, 11),
    CustomerID: customerOnRoute(days, 1),
    state: states.approved,
    lines: goods(['Orange juice 1 L', 6]).map(withoutValue),
    more: { VouDeliveryDate: days.at(1) },
  },
  {
    type: VOUCHER.creditNote,
    number: 'CRN04021',
    date: days.at(-3, 10),
    CustomerID: customerOnRoute(days, 1),
    state: states.approved,
    lines: goods(['Pomegranate juice 330 ml', 12]).map((line) => ({ ...line, invoiced: 4 * line.value })),
    more: {
      InvoiceID: 70_001,
      InvoiceNumber: 'INV04001',
      VouCNRDate: days.at(-5, 10),
      CustomReason: 'Wrong price on the invoice',
      BranchID: 1,
      BranchAddress1: 'Industrial City 2, Riyadh',
    },
  },
  {
    type: VOUCHER.exchange,
    number: 'EXC04015',
    date: days.at(-3, 9),
    from: sami,
    to: omar,
    state: states.approved,
    lines: goods(['Still water 600 ml', 98], ['Mango nectar 1 L', 24]).map(withoutValue),
  },
  {
    type: VOUCHER.creditNoteRequest,
    number: 'CNR04013',
    date: days.at(-4, 14),
    CustomerID: customerOnRoute(days, 2),
    state: states.new,
    lines: [],
    value: 57.5,
    more: { CustomReason: 'Sign in the shop window, as agreed' },
  },
  {
    type: VOUCHER.order,
    number: 'ORD04102',
    date: days.at(-6, 10),
    CustomerID: customerOnRoute(days, 4),
    state: states.cancelled,
    lines: goods(['Still water 1.5 L', 48]),
  },
  {
    type: VOUCHER.order,
    number: 'ORD04087',
    date: days.at(-12, 10),
    CustomerID: customerOnRoute(days, 1),
    state: states.approved,
    lines: goods(['Still water 600 ml', 96]),
    more: { VouDeliveryDate: days.at(-10) },
  },
];
