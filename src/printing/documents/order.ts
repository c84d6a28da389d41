/** Orders, requests for stock, and price quotations: the same data on two papers. */
import type { App } from '../../app.ts';
import { sumOf } from '../../base/arrays.ts';
import { toTolkaDate } from '../../base/dates.ts';
import { messages } from '../../base/translations.ts';
import { taxTermsOf } from '../../core/product/taxTerms.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { completeHeader, currencies, fullAddress, inAll, named } from '../headers.ts';
import {
  getPListSellingUnitPrice,
  type PrintedLine,
  printedLine,
  storedLines,
  totalUnitText,
  withBonusLines,
  withBonusValue,
} from '../lines.ts';
import type { PrintRow } from '../printData.ts';
import { type PaperReader, printedDocument } from '../printedDocument.ts';

interface Header extends PrintRow {
  CustomerID: number;
  LOBID: number | null;
  OrderTakingTypeID: number;
  HHUserID: number;
  GeoID: number | null;
  IsCashOnDelivery: number | null;
  IsPreSalesOrder: number | null;
  PaymentMethodID: number | null;
}

const HEADER = sql<Header, [type: number, number: string]>`
  SELECT h.OrderType AS OrderTakingTypeID, h.OrderNumber AS OrderTakingNumber, h.OrderDate AS OrderTakingDate,
    h.CustomerID, c.PaymentMethodID, c.GeoID, h.LineOfBusinessID AS LOBID, h.HHUserID, h.HHLogJourneyNo, h.HHLogVisitNo,
    h.DigitalSignature, h.DigitalSignatureCode,

    h.OrderQtyPriceVal AS OrderTakingTotalValueWithoutBonus, h.OrderTotalDiscountVal AS OrderTakingTotalDiscount,
    h.OrderCashDiscountVal AS OrderTakingCashDiscount,
    h.OrderTotalDiscountVal - h.OrderCashDiscountVal AS OrderTakingNonCashDiscount,
    h.OrderTaxVal AS OrderTakingTotalTax, h.OrderTotalVal AS OrderTakingNetValue,
    h.OrderTaxExciseItemVal, h.OrderTaxExciseBonusVal, h.OrderTaxExciseBonusActualVal, h.OrderTaxExciseTotalVal,

    h.OrderNote, h.OrderReferenceNumber, h.IsCashOnDelivery, h.IsPreSalesOrder, h.OrderDeliveryDate,
    h.QuotationActiveFromDate AS QuotationFromDate, h.QuotationActiveToDate AS QuotationToDate
  FROM bfruOrderHeader h LEFT JOIN bfrdCustomer c ON c.CustomerID = h.CustomerID
  WHERE h.OrderType = ? AND h.OrderNumber = ?`;

/** An order names him who has taken it; other documents name the salesman whose data these are. */
const SALESMAN = sql<PrintRow, [userId: number]>`
  SELECT ${named('HHUserDesc', 'SalesmanName')} FROM bfrdHHUser WHERE HHUserID = ?`;

const LINES = storedLines('Order', 'bfruOrderDetail', { each: 'd.ItemID' });

const DATES = ['OrderTakingDate', 'OrderDeliveryDate', 'QuotationFromDate', 'QuotationToDate'];

const FREE_ORDER = 2;

const PAYS_ON_CREDIT = 3;
/** The values of `ApplyCashOnDelivery`, with the orders whose customers on credit may pay so all the same. */
const ON_DELIVERY: Readonly<Record<number, { preSales: boolean; usual: boolean }>> = {
  0: { preSales: false, usual: false },
  1: { preSales: true, usual: true },
  2: { preSales: false, usual: true },
  3: { preSales: true, usual: false },
};

/** What a draft says of it. Who does not buy on credit pays when the goods come, whatever the order will say. */
function draftedOnDelivery({ tolka }: App, order: Header): number | null {
  const applies = ON_DELIVERY[tolka.getSetting('ApplyCashOnDelivery', 0)];
  if (!applies) return null;
  if (order.PaymentMethodID !== PAYS_ON_CREDIT) return 1;
  return applies[order.IsPreSalesOrder ? 'preSales' : 'usual'] ? order.IsCashOnDelivery : 0;
}

/** Who pays when the goods come. A free order without an answer has another word for it. */
function cashOnDelivery({ core }: App, { IsCashOnDelivery: isPaid, OrderTakingTypeID }: Header): PrintRow {
  const word = isPaid ? 'Yes' : isPaid === null && OrderTakingTypeID === FREE_ORDER ? 'Free' : 'No';
  const text = core.getFormatString(word);
  return inAll('CashOnDelieveryDesc', (n) => text[`messageLan${n}`]);
}

/** Whether free goods are taxed, and who pays their excise. */
async function taxesOfBonus(app: App, tx: Transaction, customerId: number): Promise<PrintRow> {
  const customer = await app.tolka.getCustomer(tx, customerId);
  const terms = customer && taxTermsOf(app, customer);
  return {
    TaxBonusApplicable: Number(terms?.isTaxBonusApplicable ?? false),
    TaxExciseBonusPaidByCustomer: Number(terms?.isTaxExciseBonusPaidByCustomer ?? false),
  };
}

/** These layouts call the texts of quantities what others call the quantities. */
const orderLine = (line: PrintedLine) => ({
  ...line,
  TotalQty: line.ItemTotalQty,
  ItemSoldQtyInt: line.ItemSoldQty,
  ItemBonusInt: line.ItemBonus,
  ItemTotalQty: line.ItemTotalQtyDesc,
  ItemSoldQty: line.ItemSoldQtyDesc,
  ItemBonus: line.ItemBonusDesc,
  UnitPrice: getPListSellingUnitPrice(line),
});

async function readOrder(reader: PaperReader) {
  const { app, tx, VoucherNumber, VoucherType } = reader;
  const stored = await tx.getRecord(HEADER, VoucherType, VoucherNumber);
  const lines = await tx.getData(LINES, stored?.CustomerID ?? 0, VoucherType, VoucherNumber);
  const printed = lines.map((line) => printedLine(app, line));
  const own: Header | undefined = stored && {
    ...stored,
    IsCashOnDelivery: reader.isDraft ? draftedOnDelivery(app, stored) : stored.IsCashOnDelivery,
    ...(await tx.getRecord(SALESMAN, stored.HHUserID)),
    ...(await fullAddress(tx, stored.GeoID)),
    ...(await taxesOfBonus(app, tx, stored.CustomerID)),
  };
  const header = own && {
    ...withBonusValue(app, 'OrderTaking', await completeHeader(reader, 'OrderTaking', own), printed),
    ...(await currencies(app, tx)),
    ...Object.fromEntries(DATES.map((date) => [date, toTolkaDate(own[date] as string | null) ?? null])),
    ...cashOnDelivery(app, own),
    TotalQty: sumOf(printed, ({ ItemTotalQty }) => ItemTotalQty),
    TotalQtyStr: totalUnitText(app, printed, 'ItemTotalQty'),
  };
  return {
    OrderTakingHeader: header ? [header] : [],
    OrderTakingDetail: printed.map(orderLine),
    OrderTakingDetailsWithBonusLine: withBonusLines(app, lines).map(orderLine),
  };
}

const order = { needs: ['OrderTakingHeader', 'OrderTakingDetail'], isDirect: true, read: readOrder } as const;

const logged = {
  value: 'OrderTakingTotalValue',
  type: 'OrderTakingTypeID',
  number: 'OrderTakingNumber',
  date: 'OrderTakingDate',
};

export default [
  printedDocument({
    ...order,
    codes: ['ORDER', 'FREEORDER', 'GIFTORDER', 'CUSSTOCKREQ'],
    layout: 10,
    lineOfBusiness: 'OrderTakingHeader',
    log: { saved: 'order', draft: 'orderDraft', ...logged },
  }),
  // The whole company quotes, whatever its line of business.
  printedDocument({
    ...order,
    codes: ['PRICEQUOTATION'],
    layout: 54,
    log: { saved: 'priceQuotation', draft: 'priceQuotationDraft', ...logged },
  }),
];

messages({ Free: ['Free', 'مجاني', 'Gratuit'] });
