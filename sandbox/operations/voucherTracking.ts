/**
 * How far the company is with what its salesmen have sent. It takes its time with each voucher: first it is new, then somebody works on it, and
 * after some minutes it is decided.
 */
import { sumOf } from '../../src/base/arrays.ts';
import { toTolkaDate } from '../../src/base/dates.ts';
import { round } from '../../src/core/utils/numbers.ts';
import type { Customer } from '../../src/data/tables/customers.ts';
import type { EarlierInvoice } from '../../src/data/tables/earlierInvoices.ts';
import type { Item } from '../../src/data/tables/items.ts';
import type { PaymentType } from '../../src/data/tables/payments.ts';
import { type CompanyData, inLan, type Names, tableOf } from '../data.ts';
import { daysFrom } from '../demo/days.ts';
import { nameOf, team } from '../demo/owners.ts';
import {
  earlierVouchers,
  type Processing,
  states,
  type TrackedLine,
  type TrackedVoucher,
  VAT,
  VOUCHER,
} from '../demo/trackedVouchers.ts';
import { voucherKinds } from '../demo/vouchers.ts';
import { type Operation, type Owner, operations } from '../operation.ts';
import { CANCELLED, type Uploaded } from '../records.ts';

type Row = Record<string, unknown>;

/** In minutes since a voucher was made. */
const BEGUN = 1;
/**
 * Counted from the making of the voucher, not from the end of `BEGUN`.
 */
const DECIDED = 3;
/** Of so many vouchers one is rejected. */
const REJECTED = 4;

/** What the office says of each kind while it works on it, and why it rejects one. */
const notes: Partial<Record<number, { working: string; rejected: string }>> = {
  [VOUCHER.order]: {
    working: 'The warehouse packs the goods.',
    rejected: 'Not in stock before next week.',
  },
  [VOUCHER.returnRequest]: {
    working: 'The warehouse looks at it.',
    rejected: 'These goods cannot be sold again.',
  },
  [VOUCHER.creditNoteRequest]: {
    working: 'Accounting checks the invoice.',
    rejected: 'The invoice is right as it is.',
  },
};

/** The tables of devices, and how their columns begin. */
const tables = {
  Order: ['bfruOrderHeader', 'bfruOrderDetail'],
  ReturnRequest: ['bfruReturnRequestHeaderV2', 'bfruReturnRequestDetailV2'],
  CreditNoteRequest: ['bfruCreditNoteRequest', 'bfruCreditNoteRequestItems'],
  ItemExchange: ['bfruItemExchangeHeader', 'bfruItemExchangeDetail'],
  CashTransfer: ['bfruCashTransferHeader', 'bfruCashTransferDetail'],
} as const;
/**
 * Each key is put before a column's name, so `Order` and `Number` read `OrderNumber`.
 */
type Kind = keyof typeof tables;

export default operations(({ masterData, now, records }) => {
  // Works the state out anew at each call from the age of the voucher; nothing is stored.
  // Exchanges, cash transfers and cancelled vouchers keep the state their header carries.
  const processed = (type: number, header: Uploaded, date: string, serial: number): Processing => {
    const own = [VOUCHER.exchange, VOUCHER.cashTransfer].some((one) => one === type);
    // Found by its ending, because each table puts another word before `StatusID`.
    const letter = Object.entries(header).find(([name]) => name.endsWith('StatusID'))?.[1];
    const known = Object.values(states).find((state) => state.letter === letter);
    // Two salesmen decide on these by themselves.
    if (own || letter === CANCELLED) return known ?? states.new;
    const minutes = (now().getTime() - toTolkaDate(date)!.getTime()) / 60_000;
    // Free orders share the notes of orders. Any other type that gets this far needs an entry in
    // `notes`, or this line throws.
    const { rejected, working } = notes[type === VOUCHER.freeOrder ? VOUCHER.order : type]!;
    // At half a minute a voucher is new, from 1 minute to just under 3 it is in work, and from 3
    // on it is decided.
    if (minutes < BEGUN) return states.new;
    if (minutes < DECIDED) return { ...states.working, note: working };
    // The serial decides, so the outcome is the same at every call: 8 is rejected, 9 approved.
    return serial % REJECTED === 0 ? { ...states.rejected, note: rejected } : states.approved;
  };

  // Brings the rows of one pair of tables into the common shape of `TrackedVoucher`, so that
  // everything after it need not know from which table a voucher came.
  async function uploadedVouchers(kind: Kind, owner: Owner, data: CompanyData): Promise<TrackedVoucher[]> {
    const [headers, details] = tables[kind];
    const taken = await records;
    const [types, lines] = [Object.values(VOUCHER) as number[], taken.rows(details, owner.id)];
    // Tries several endings and takes the first column that is there, as the tables don't agree on
    // their names: a type may stand under `Type` or `TypeID`.
    const told = (row: Uploaded, ...names: string[]) =>
      names.map((name) => row[`${kind}${name}`]).find((value) => value !== undefined);
    // Type and number together tie lines to their header: type 3 with number A-17 gives `3 A-17`.
    // The number alone would mix vouchers of two types that share it.
    const keyOf = (row: Uploaded) => `${told(row, 'Type', 'TypeID')} ${told(row, 'Number')}`;
    return taken.rows(headers, owner.id).flatMap((header): TrackedVoucher[] => {
      const type = Number(told(header, 'Type', 'TypeID'));
      // A missing type becomes NaN, is not among the known ones either, and drops the voucher.
      if (!types.includes(type)) return [];
      const date = String(told(header, 'Date', 'CreationDate'));
      return [
        {
          type,
          date,
          number: String(told(header, 'Number')),
          state: processed(type, header, date, Number(told(header, 'Serial'))),
          ...('TransferorOwnerID' in header
            ? { from: personOf(header.TransferorOwnerID), to: personOf(header.RecipientOwnerID) }
            : { CustomerID: Number(header.CustomerID) }),
          lines: lines
            .filter((line) => keyOf(line) === keyOf(header))
            .map((line) => lineOf(kind, line, data)),
          value: Number(told(header, 'TotalVal', 'TotalValue') ?? 0),
          more: {
            VouDeliveryDate: header.OrderDeliveryDate,
            VouNote: told(header, 'Note'),
            InvoiceID: header.InvoiceID,
            CustomReason: header.CreditNoteRequestCustomReason,
            InvoiceNumber: tableOf<EarlierInvoice>(data, 'bfrdInvoiceHistory').find(
              ({ InvoiceID }) => InvoiceID === header.InvoiceID,
            )?.InvoiceNumber,
          },
        },
      ];
    });
  }

  /** The newest first. */
  async function vouchersOf(owner: Owner, data: CompanyData): Promise<TrackedVoucher[]> {
    const uploaded = await Promise.all(
      (Object.keys(tables) as Kind[]).map((kind) => uploadedVouchers(kind, owner, data)),
    );
    // Only salesmen get the made-up earlier vouchers; others see just what was uploaded.
    const earlier = owner.role === 'salesman' ? earlierVouchers(daysFrom(now())) : [];
    // Dates are compared as text, which works only while they begin with the largest unit.
    return [...uploaded.flat(), ...earlier].toSorted((a, b) => (a.date < b.date ? 1 : -1));
  }

  /** The named voucher, with what the master data say of its goods. */
  async function find(type: string | undefined, number: string | undefined, owner: Owner) {
    const data = await masterData(owner);
    // The type comes as text from the request and is a number in the voucher, hence `String`. The
    // number must match exactly, unlike the search in `GetVoucherList`.
    const voucher = (await vouchersOf(owner, data)).find(
      (one) => String(one.type) === type && one.number === number,
    );
    const items = new Map(tableOf<Item>(data, 'bfrdItem').map((item) => [item.ItemID, item]));
    // A line without an `ItemID`, such as one of a cash transfer, is looked up as 0. Callers have
    // to cope with finding no item.
    return { voucher, itemOf: ({ ItemID }: TrackedLine) => items.get(ItemID ?? 0) };
  }

  /** What papers of both kinds have in common. */
  const printed =
    (start: 'ItemExchange' | 'CashTransfer', lineRow: (line: TrackedLine, item?: Item) => Row): Operation =>
    async ({ vouchernumber, vouchertype }, owner) => {
      const { itemOf, voucher } = await find(vouchertype, vouchernumber, owner);
      // An unknown voucher is no failure here: both lists come back empty.
      if (!voucher) return { success: true, data: [], data1: [] };
      const { date, from, lines, more, number, to, type } = voucher;
      // The column names are put together from `start`, so one function serves both papers. Sender
      // and recipient must be there, which holds for vouchers with a `TransferorOwnerID`.
      const header = {
        [`${start}TypeID`]: type,
        [`${start}Number`]: number,
        [`${start}DateTime`]: date,
        ...inLan(`${start}Type`, kindNames(type)),
        SenderName: from?.[0],
        ...inLan('SenderName', from!),
        RecipientName: to?.[0],
        ...inLan('RecipientName', to!),
        [`${start}Note`]: more?.VouNote ?? '',
      };
      // For an exchange this is `false`, and spreading `false` adds no columns.
      const total = start === 'CashTransfer' && {
        CashTransferTotalValue: valueOfAll(voucher),
        CashTransferStatusID: voucher.state.letter,
      };
      return {
        success: true,
        data: [{ ...header, ...total }],
        data1: lines.map((line) => lineRow(line, itemOf(line))),
      };
    };

  return {
    GetVoucherList: async (
      { fromdate = '', selectedcustomers, selectedtypes, todate = '', vouchernumber = '' },
      owner,
    ) => {
      const data = await masterData(owner);
      const customers = tableOf<Customer>(data, 'bfrdCustomer');
      // No list means no restriction. A voucher without a customer compares as the text
      // `undefined`, so it drops out as soon as customers are chosen.
      const isChosen = (list: string | undefined, id: number | undefined) =>
        !list || list.split(',').includes(String(id));
      // Cuts off the time, so a voucher made late on the last day still counts. Both ends are
      // included.
      const day = (date: string) => date.slice(0, 8);
      const wanted = (await vouchersOf(owner, data)).filter(
        ({ CustomerID, date, number, type }) =>
          isChosen(selectedtypes, type) &&
          isChosen(selectedcustomers, CustomerID) &&
          number.toLowerCase().includes(vouchernumber.trim().toLowerCase()) &&
          day(date) >= day(fromdate) &&
          day(date) <= day(todate),
      );
      // `data` feeds the filter with every customer of the master data, whether he has vouchers or
      // not; `data1` holds the vouchers found.
      return {
        success: true,
        data: customers.map((customer) => ({
          CustomerID: customer.CustomerID,
          ...inLan('FilterDesc', namesOfCustomer(customer)),
          isChecked: 1,
        })),
        data1: wanted.map((voucher) =>
          listed(
            voucher,
            customers.find(({ CustomerID }) => CustomerID === voucher.CustomerID),
          ),
        ),
      };
    },

    GetVoucherListDetails: async ({ vounumber, voutype }, owner) => {
      const { itemOf, voucher } = await find(voutype, vounumber, owner);
      if (!voucher) return { success: false, messageCode: 'NoResult' };
      // The sum over all lines, repeated in each row below. Lines that were never invoiced add 0.
      const invoiced = sumOf(voucher.lines, (line) => line.invoiced ?? 0);
      return {
        success: true,
        data: voucher.lines.map((line) => {
          // The master data come first. Where they lack the item, the row uses the number and
          // names of the line itself, and blanks after that.
          const item = itemOf(line);
          return {
            ItemNumber: item?.ItemNumber ?? line.number ?? '',
            ...inLan('ItemName', item ? namesOfItem(item) : (line.names ?? ['', '', ''])),
            TotalItemQty: line.quantity,
            ItemTotalValue: line.invoiced ?? 0,
            VouTotalVal: line.value,
            InvoiceTotalVal: invoiced,
          };
        }),
      };
    },

    GetItemExchangePrint: printed('ItemExchange', ({ quantity }, item) => ({
      ...item,
      ItemQtyInt: quantity,
      ItemQty: '',
      ItemBatch: '0',
      ...inLan('ItemStatus', ['Good', 'سليم', 'Bon']),
    })),
    GetCashTransferPrint: printed('CashTransfer', ({ names, number, value }) => ({
      ...inLan('PaymentType', names!),
      PaymentType: number ? 2 : 1,
      PaymentNumber: number ?? '',
      CurrencySymbol: null,
      TransferredPaymentValue: value,
    })),
  };
});

/** A row of the list. */
function listed(voucher: TrackedVoucher, customer: Customer | undefined): Row {
  // Where no customer is found, the recipient stands in his place, then the sender, then blanks.
  const { CustomerID, date, from, more, number, state, to, type } = voucher;
  const kind = voucherKinds.find(({ VouTypeID }) => VouTypeID === type)!;
  const total = valueOfAll(voucher);
  // The order matters: `more` is spread after `InvoiceID: null` and replaces it. The VAT of a
  // credit note is taken out of a total that includes it; at a rate of 0.15, a total of 115 would
  // hold 15.
  return {
    VouType: type,
    VouNumber: number,
    VouTypeCode: kind.VouTypeCode,
    VouDate: date,
    VouStatusID: state.letter,
    ...inLan('VouStatus', state.name),
    ProgressNote: state.note ?? null,
    CustomerID: CustomerID ?? null,
    ...inLan('CustomerDesc', customer ? namesOfCustomer(customer) : (to ?? from ?? ['', '', ''])),
    VouTotalVal: total,
    CurrencySymbol: 'SAR',
    InvoiceID: null,
    ...(type === VOUCHER.creditNote && { VouVatVal: round((total * VAT) / (1 + VAT), 2) }),
    ...more,
    isUploaded: 1,
  };
}

/**
 * The columns differ by kind, so each kind has its own branch; orders and return requests share
 * the last one.
 */
function lineOf(kind: Kind, line: Uploaded, data: CompanyData): TrackedLine {
  const ItemID = Number(line.ItemID);
  if (kind === 'CashTransfer') {
    // The payment type has to be in the master data, since its names are read without a check.
    const payment = tableOf<PaymentType>(data, 'bfrdPaymentType').find(
      ({ PaymentType }) => PaymentType === line.PaymentType,
    );
    const { PaymentTypeLan1, PaymentTypeLan2, PaymentTypeLan3 } = payment!;
    // Type 1 gets no number. `GetCashTransferPrint` relies on this: it prints type 1 for a line
    // without a number and 2 for one with it.
    return {
      names: [PaymentTypeLan1!, PaymentTypeLan2!, PaymentTypeLan3!],
      ...(line.PaymentType !== 1 && { number: String(line.PaymentNumber) }),
      quantity: 0,
      value: Number(line.PaymentValue),
    };
  }
  // An exchange moves goods, not money, so its lines are worth 0.
  if (kind === 'ItemExchange') return { ItemID, quantity: Number(line.ItemQty), value: 0 };
  // `value` is the credit asked for, `invoiced` what the item cost on the invoice.
  if (kind === 'CreditNoteRequest')
    return {
      ItemID,
      quantity: 0,
      value: Number(line.ItemCreditNoteRequestVal),
      invoiced: Number(line.InvoiceItemTotalValue),
    };
  // Goods given as a bonus count in the quantity but are not added to the value: 10 sold and 2
  // free make 12.
  return {
    ItemID,
    quantity: Number(line[`${kind}ItemQty`]) + Number(line[`${kind}ItemBonusTotalQty`] ?? 0),
    value: Number(line[`${kind}ItemTotalVal`]),
  };
}

/**
 * A given value wins, even 0. Uploaded vouchers always carry one, so the lines are summed only for
 * earlier vouchers that have none.
 */
const valueOfAll = ({ lines, value }: TrackedVoucher): number =>
  value ??
  round(
    sumOf(lines, (line) => line.value),
    2,
  );

const namesOfCustomer = (customer: Customer): Names => [
  customer.CustomerDescLan1!,
  customer.CustomerDescLan2!,
  customer.CustomerDescLan3!,
];
const namesOfItem = (item: Item): Names => [item.ItemNameLan1!, item.ItemNameLan2!, item.ItemNameLan3!];

/**
 * Throws for a type that `voucherKinds` doesn't have, so it is called only with the type of a
 * voucher already found.
 */
function kindNames(type: number): Names {
  const { VouTypeNameLan1, VouTypeNameLan2, VouTypeNameLan3 } = voucherKinds.find(
    ({ VouTypeID }) => VouTypeID === type,
  )!;
  return [VouTypeNameLan1, VouTypeNameLan2, VouTypeNameLan3];
}

/**
 * The id may come as text or as a number. Somebody outside the team gets blank names, so the
 * voucher can still be shown.
 */
function personOf(id: unknown): Names {
  const person = team.find(({ OwnerID }) => OwnerID === Number(id));
  return person ? nameOf(person) : ['', '', ''];
}
