/** Quotations: the office has made one for each customer, and there are those that came from the devices. */
import { toTolkaString } from '../../src/base/dates.ts';
import type { OrderDetail, OrderHeader } from '../../src/data/tables/orders.ts';
import type { PromotionRow, ProOutput } from '../../src/data/tables/promotions.ts';
import type { VoucherPictureData } from '../../src/data/tables/visits.ts';
import { tableOf } from '../data.ts';
import { type Operation, type Owner, operations, received } from '../operation.ts';
import { CANCELLED } from '../records.ts';

/**
 * Lists the open quotations of a customer, tells the details of one, and closes them. The office's
 * quotation is made anew at each call from the constants here, while those from devices are read
 * from the uploaded orders. Closing only notes a number, and the list then leaves out what is
 * noted or already ordered. Details fall back to the office's offer for any id that no uploaded
 * quotation has.
 */
const QUOTATION = 105;
const VAT = 0.15;
/**
 * Customer 12 gets the id 60012. Details look among the uploaded serials first, so these must stay
 * clear of such ids.
 */
const FIRST_ID = 60_000;
/** The company notes here which of them are closed. */
const CLOSED = 'PriceQuotationClosed';

/**
 * In milliseconds, as getTime counts.
 */
const DAY = 86_400_000;
const VALID_DAYS = 14;

/** Orange juice for a little less than usual, with more of it free than the promotion gives today. */
const offered = [
  { ItemID: 1032, OrderItemQty: 24, OrderItemPriceUnit1: 2.1 },
  { ItemID: 1013, OrderItemQty: 48, OrderItemPriceUnit1: 0.95 },
];
/**
 * It goes out in place of uploaded promotion outputs, and its ProID picks the promotion that is
 * told with it.
 */
const promised = { ProID: 1, ItemID: 1032, BatchID: 0, TotalBonusQty: 6, TotalDiscountVal: 0 };

/**
 * 24 × 2.1 + 48 × 0.95 = 96, and with the tax 110.4. The free goods add nothing.
 */
const total =
  offered.reduce((sum, line) => sum + line.OrderItemQty * line.OrderItemPriceUnit1, 0) * (1 + VAT);

/**
 * The fields follow ROW, so a name added there must exist in OrderHeader, and the office's
 * quotation must fill it too.
 */
type Quotation = Pick<OrderHeader, (typeof ROW)[number]> & { OrderID: number };

/** What the list tells of a quotation: the whole, but not the discount on it. */
const ROW = [
  'OrderType',
  'OrderNumber',
  'OrderTotalVal',
  'OrderReferenceNumber',
  'OrderNote',
  'OrderDeliveryDate',
  'QuotationActiveFromDate',
  'QuotationActiveToDate',
] as const;
/**
 * Picks by name, so that what is only needed for filtering, such as CustomerID, does not go out.
 */
const rowOf = (quotation: Quotation) => ({
  OrderID: quotation.OrderID,
  ...Object.fromEntries(ROW.map((name) => [name, quotation[name]])),
});

/** A line with the names that a voucher has for it. */
const lineOf = (line: OrderDetail) => ({
  ItemID: line.ItemID,
  OrderItemQty: line.OrderItemQty,
  OrderItemCWQty: line.OrderItemCWQty,
  OrderBonusQty: line.OrderItemBonusCustomQty,
  // The others are given by promotions.
  OrderItemBonusCustomCWQty: Math.round(
    (line.OrderItemBonusTotalCWQty * line.OrderItemBonusCustomQty) / Math.max(1, line.OrderItemBonusTotalQty),
  ),
  OrderItemPriceUnit1: line.OrderItemPrice,
  OrderItemQtyPriceVal: line.OrderItemQtyPriceVal,
  OrderExtrachargePer: line.OrderItemExtraChargePer,
  OrderCashDiscountPer: line.OrderCashDiscountPer,
  OrderItemDiscountPer: line.OrderItemDiscountPer,
  OrderItemTaxPer: line.OrderItemTaxPer,
});

export default operations(({ changed, masterData, now, records }) => {
  // The dates start from the present at each call, so this offer does not run out. Its number
  // depends on the customer alone, QUO112 for customer 12, so a closing that was noted once holds
  // for later calls too.
  const office = (CustomerID: number) => ({
    OrderID: FIRST_ID + CustomerID,
    OrderType: QUOTATION,
    OrderNumber: `QUO1${CustomerID}`,
    CustomerID,
    OrderTotalVal: Math.round(total * 100) / 100,
    OrderReferenceNumber: null,
    OrderNote: 'Offered by phone',
    OrderDeliveryDate: null,
    QuotationActiveFromDate: toTolkaString(now()),
    QuotationActiveToDate: toTolkaString(new Date(now().getTime() + VALID_DAYS * DAY)),
  });

  /** Those that came from a device have their serial for an id. */
  const uploaded = async ({ id }: Owner) =>
    (await records)
      .rows('bfruOrderHeader', id)
      .map((row) => row as unknown as OrderHeader)
      .filter(({ OrderStatusID, OrderType }) => OrderType === QUOTATION && OrderStatusID === 'A')
      .map((header) => ({ ...header, OrderID: header.OrderSerial }));

  // Without a customerid the list is empty, as the text of an id never equals undefined.
  const list: Operation = async ({ customerid }, owner) => {
    const taken = await records;
    // An order closes the quotation that it names as its DocumentNumber. Once that order is
    // cancelled its number drops out here, and the quotation is open again unless it was also
    // noted as closed.
    const orders = taken
      .rows('bfruOrderHeader', owner.id)
      .filter(({ OrderStatusID }) => OrderStatusID !== CANCELLED)
      .map(({ DocumentNumber }) => DocumentNumber);
    // Orders are looked up for this owner, but the notes without an owner's id.
    const closed = new Set([...orders, ...taken.rows(CLOSED).map(({ OrderNumber }) => OrderNumber)]);
    const all = [office(Number(customerid)), ...(await uploaded(owner))];
    const isOpen = ({ CustomerID, OrderNumber }: { CustomerID: number; OrderNumber: string }) =>
      String(CustomerID) === customerid && !closed.has(OrderNumber);
    return { success: true, data: all.filter(isOpen).map(rowOf) };
  };

  const details: Operation = async ({ orderid }, owner) => {
    // Only active quotations of this owner are found, by their serial as text.
    const own = (await uploaded(owner)).find(({ OrderID }) => String(OrderID) === orderid);
    const lines = (await records).rows('bfruOrderDetail', owner.id) as unknown as OrderDetail[];
    // Uploaded lines need their names changed, while the offered ones have a voucher's names
    // already and lack only the tax.
    const data = own
      ? lines
          .filter(({ OrderNumber, OrderType }) => OrderType === QUOTATION && OrderNumber === own.OrderNumber)
          .map(lineOf)
      : offered.map((line) => ({ ...line, OrderItemTaxPer: VAT }));
    const taken = await records;
    const given = (table: string) =>
      (taken.rows(table, owner.id) as unknown as ProOutput[]).filter(
        ({ DocumentNumber }) => DocumentNumber === own?.OrderNumber,
      );
    // Loyalty points lie in a table of their own, and are told together with the other outputs.
    const data1 = own
      ? [...given('bfruProOutput'), ...given('bfruPromotionLoyaltyProgramPointOutput')]
      : [promised];
    const promotions = tableOf<PromotionRow>(await masterData(owner), 'bfrdPromotion');
    // Each promotion is told once, however many outputs it has. One that the master data no longer
    // holds is missing here, though its outputs are still told.
    const data2 = promotions.filter((promotion) => data1.some(({ ProID }) => ProID === promotion.ProID));
    // The office's quotation has no number here, so no picture that carries a VoucherNumber fits
    // it.
    const data3 = (taken.rows('bfruVoucherPicturesData', owner.id) as unknown as VoucherPictureData[]).filter(
      ({ VoucherNumber, VoucherTypeID }) => VoucherTypeID === QUOTATION && VoucherNumber === own?.OrderNumber,
    );
    return { success: true, data, data1, data2, data3 };
  };

  // Rejecting and confirming both come here and leave the same note, so the two cannot be told
  // apart afterwards. The number is not looked up first, and noting it twice does no harm, as the
  // list gathers the notes in a set.
  const close: Operation = async ({ ordernumber = '' }, owner) => {
    await (await records).take(owner.id, crypto.randomUUID(), {
      [CLOSED]: { f: ['OrderNumber'], d: [[ordernumber]] },
    });
    changed();
    return received();
  };

  return {
    GetPriceQuotationHistory: list,
    GetPriceQuotationDetails: details,
    RejectPriceQuotation: close,
    ConfirmPriceQuotation: close,
    // It stays open for another order.
    SavePriceQuotation: received,
  };
});
