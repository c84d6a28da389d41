/** The work that is measured, as the app does it and as the engine alone does it. */
import type { InvoiceDetail, InvoiceHeader } from '../src/data/tables/invoices.ts';
import type { bfruPricingDetail, bfruPricingHeader } from '../src/data/tables/priceChecks.ts';
import type { Row } from '../src/data/tables/table.ts';

/** What a screen reads for its list of items: 5,000 rows of the large company, with prices and what the van holds. */
export const ITEMS = `
  SELECT i.ItemID, i.ItemNumber, i.ItemNameLan1, i.ItemNameLan2, i.CategoryID, p.ClassID, p.PLModeID,
    p.PListSellPrice1, p.PListSellPrice2, p.PListSellPrice3, p.PListSellPrice4,
    p.PListReturnPrice1, p.PListReturnPrice2, p.PListReturnPrice3, p.PListReturnPrice4, q.OwnerItemQty
  FROM bfrdItem i
  JOIN bfrdPriceList p ON p.ItemID = i.ItemID AND p.ClassID = 1
  LEFT JOIN bfrdOwnerItemQty q ON q.ItemID = i.ItemID AND q.ItemStatusID = 0 AND q.ItemBatch = '0'
  ORDER BY i.SalesSequence`;

/** What customers owe, in the order in which it is listed: 26,000 rows. */
export const OPEN_INVOICES = `
  SELECT i.CustomerID, c.CustomerNumber, c.CustomerDescLan1, c.CustomerDescLan2, c.CustomerDescLan3, c.CustomerDescLan4, c.InTodayRoute,
    i.InvoiceType, i.InvoiceNumber, i.InvoiceDate, i.InvoiceDueDate, i.InvoiceNearDueDate, i.LineOfBusinessID,
    i.InvoiceTotalVal - i.InvoicePaidVal - i.NewPaymentVal AS RemainingVal
  FROM bfrdInvoiceAging i JOIN bfrdCustomer c ON c.CustomerID = i.CustomerID
  WHERE i.InvoiceTotalVal - i.InvoicePaidVal - i.NewPaymentVal > 0.001
  ORDER BY i.CustomerID, i.InvoiceDueDate`;

/** An invoice of 50 lines. */
export function invoice(serial: number): { bfruInvoiceHeader: object[]; bfruInvoiceDetail: object[] } {
  // Zeros fill the serial up to seven digits, so 42 gives INV0000042, and a longer serial is not
  // cut. Header and lines carry the same string, which ties them together, so two invoices need
  // different serials to stay apart.
  const InvoiceNumber = `INV${String(serial).padStart(7, '0')}`;
  // Apart from the number and the serial everything is fixed, the dates too, so that two calls
  // differ in nothing else and the work stays the same from run to run.
  const header: Partial<InvoiceHeader> = {
    InvoiceType: 1,
    InvoiceNumber,
    InvoiceSerial: serial,
    YearID: 2026,
    HHUserID: 1,
    VanID: 1,
    RouteID: 1,
    TodayRouteID: 1,
    HHLogJourneyNo: 1,
    HHLogVisitNo: 1,
    CustomerID: 17,
    DigitalSignature: null,
    DigitalSignatureCode: null,
    InvoiceStatusID: '1',
    InvoiceDate: '20260302081500000',
    InvoiceFiscDate: '20260302000000000',
    InvoiceTotalVal: 1234.5,
    IsDeliveryNote: 0,
    InvoiceIsUnpaid: 0,
  };
  // The figures of a line agree with each other: 12 pieces at 2.35 make 28.2, 15 percent of that
  // is 4.23, and together they are 32.43. ItemID runs from 1 to 50, so no two lines of an invoice
  // share an item.
  const lines = Array.from(
    { length: 50 },
    (_, line): Partial<InvoiceDetail> => ({
      YearID: 2026,
      InvoiceType: 1,
      InvoiceNumber,
      ItemID: line + 1,
      ItemBatch: '',
      InvoiceItemQty: 12,
      InvoiceItemBonusCustomQty: 0,
      InvoiceItemPrice: 2.35,
      InvoiceItemQtyPriceVal: 28.2,
      InvoiceItemTotalDiscountVal: 0,
      InvoiceItemTaxPer: 15,
      InvoiceItemTaxVal: 4.23,
      InvoiceItemTotalVal: 32.43,
    }),
  );
  return { bfruInvoiceHeader: [header], bfruInvoiceDetail: lines };
}

/** A price check of 5,000 items. */
export function priceCheck(serial: number): { bfruPricingHeader: object[]; bfruPricingDetail: object[] } {
  const PricingNumber = `PRC${String(serial).padStart(7, '0')}`;
  // The header and each of the 5,000 lines spread these four columns into themselves, so type,
  // number, year and currency cannot differ between them.
  const document = { PricingType: 18, PricingNumber, YearID: 2026, CurrencyID: 1 };
  const header: Partial<Row<typeof bfruPricingHeader>> = {
    ...document,
    PricingSerial: serial,
    HHUserID: 1,
    VanID: 1,
    RouteID: 1,
    TodayRouteID: 1,
    ACID: null,
    JourneyNo: 1,
    VisitNo: 1,
    CustomerID: 101,
    CurrConvRate: 1,
    PricingStatusID: 'A',
    PricingNote: null,
    PricingDate: '20260302081500000',
    PricingFiscDate: '20260302000000000',
  };
  // The lines differ in ItemID alone, from 1 to 5000. Each call builds new objects, so whoever
  // stores one price check does not change the rows of the next.
  const lines = Array.from(
    { length: 5000 },
    (_, line): Partial<Row<typeof bfruPricingDetail>> => ({
      ...document,
      ItemID: line + 1,
      ItemUnitListID: 1,
      PricingCurrConvRate: 1,
      PricingUnit1: -1,
      PricingUnit2: -1,
      PricingUnit3: -1,
      PricingUnit4: -1,
    }),
  );
  // Rows are listed under the name of their table, and the single header is a list too, so that
  // both tables have the same shape.
  return { bfruPricingHeader: [header], bfruPricingDetail: lines };
}
