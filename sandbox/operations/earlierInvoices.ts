/** A customer's earlier invoices, for goods that he gives back. */
import type { EarlierInvoice, EarlierLine } from '../../src/data/tables/earlierInvoices.ts';
import type { InvoiceHeader } from '../../src/data/tables/invoices.ts';
import { tableOf } from '../data.ts';
import { owners } from '../demo/owners.ts';
import { type Operation, type Owner, operations } from '../operation.ts';

/**
 * Answers what is asked when goods come back: which invoices fit a search, what one invoice holds,
 * and which sold lines can take a return. The rows come from the master data of the owner who
 * asks; the search also reads the invoice headers kept in the records for him, for their barcodes.
 * The handlers list and whole each stand behind several operation names, so a change to one shows
 * under all of them. The three return operations go through salesOf, and newestOf relies on its
 * order.
 */
export default operations(({ masterData, records }) => {
  const list: Operation = async (asked, owner) => {
    const { customerid, filtertext = '', fromdate = '', todate = '', selecteditem = '' } = asked;
    const data = await masterData(owner);
    // The ids come as one text, such as 12,15, and are compared as text, so no blanks may stand
    // between them. Splitting an empty text would give one empty id that no item has, and the
    // search would then find nothing; hence the empty list, which means that any item will do.
    const items = selecteditem ? selecteditem.split(',') : [];
    const holding = new Set(
      tableOf<EarlierLine>(data, 'bfrdInvoiceDetailHistory')
        .filter(({ ItemID }) => items.includes(String(ItemID)))
        .map(({ InvoiceID }) => InvoiceID),
    );
    const printed = (await records).rows('bfruInvoiceHeader', owner.id) as unknown as InvoiceHeader[];
    // An empty filter text is part of every number, so it lets all invoices pass. A barcode must
    // match in full and in the same case.
    const isFound = (InvoiceNumber: string) =>
      InvoiceNumber.toLowerCase().includes(filtertext.toLowerCase()) ||
      printed.some((one) => one.InvoiceNumber === InvoiceNumber && one.InvoiceBarcode === filtertext);
    // Both ends of the period count, since only the day is compared: an invoice from late on the
    // last day still fits. An empty fromdate sorts before everything, but an empty todate would
    // shut out every dated invoice, so it is tested first.
    const isAsked = ({ CustomerID, InvoiceID, InvoiceNumber, InvoiceDate }: EarlierInvoice) =>
      (items.length === 0 || holding.has(InvoiceID)) &&
      String(CustomerID) === customerid &&
      isFound(InvoiceNumber) &&
      dayOf(InvoiceDate) >= dayOf(fromdate) &&
      (!todate || dayOf(InvoiceDate) <= dayOf(todate));
    return { success: true, data: tableOf<EarlierInvoice>(data, 'bfrdInvoiceHistory').filter(isAsked) };
  };

  /** Asked without saying by whom. */
  const whole: Operation = async (
    { invoiceid },
    owner = { id: owners.salesman.OwnerID, role: 'salesman' },
  ) => {
    const data = await masterData(owner);
    const rowsOf = (table: string) =>
      tableOf<{ InvoiceID: number }>(data, table).filter(({ InvoiceID }) => String(InvoiceID) === invoiceid);
    const lines = rowsOf('bfrdInvoiceDetailHistory') as { InvoiceID: number; ItemID: number }[];
    const outputs = rowsOf('bfrdInvoicePromotionOutputHistory');
    const points = rowsOf('bfrdInvoicePromotionPointHistory');
    // The definitions below are picked by ProGuid and not by InvoiceID, so the guids of this
    // invoice are gathered first, from its outputs and its points. The set keeps a promotion that
    // gave both from counting twice.
    const promotions = new Set([...outputs, ...points].map((row) => (row as { ProGuid?: string }).ProGuid));
    const items = new Set(lines.map(({ ItemID }) => ItemID));
    return {
      success: true,
      data: lines,
      data1: rowsOf('bfrdInvoiceSerialDetailHistory'),
      data2: rowsOf('bfrdInvoiceBatchDetailHistory'),
      data3: outputs,
      data4: tableOf<{ ProGuid: string }>(data, 'bfrdInvoicePromotionDefinitionHistory').filter(
        ({ ProGuid }) => promotions.has(ProGuid),
      ),
      data5: tableOf<{ ItemID: number }>(data, 'bfrdItemBatch').filter(({ ItemID }) => items.has(ItemID)),
      data10: rowsOf('bfrdInvoiceCreditNoteRequestHistory'),
      data11: points,
      data12: tableOf(data, 'bfrdLoyaltyProgram'),
      data13: [],
    };
  };

  /** What each invoice of a customer has left of its items, the newest first. */
  const salesOf = async (customerId: string | undefined, owner: Owner) => {
    const data = await masterData(owner);
    // The filter makes a new array, so the sort does not disturb the order of the table itself.
    const invoices = tableOf<EarlierInvoice>(data, 'bfrdInvoiceHistory')
      .filter(({ CustomerID }) => String(CustomerID) === customerId)
      .sort((a, b) => b.InvoiceDate.localeCompare(a.InvoiceDate));
    const lines = tableOf<EarlierLine>(data, 'bfrdInvoiceDetailHistory');
    // Going invoice by invoice keeps the newest first among the lines too. The discount is given
    // as a fraction: 5 off a value of 50 is 0.1, and a line without value gets 0 instead of a
    // division by zero.
    return invoices.flatMap(({ InvoiceID, InvoiceType, InvoiceNumber, InvoiceDate }) =>
      lines
        .filter((line) => line.InvoiceID === InvoiceID && line.InvoiceItemQty > 0)
        .map((line) => ({
          ItemID: line.ItemID,
          InvoiceID,
          InvoiceType,
          InvoiceNumber,
          InvoiceDate,
          ItemQty: line.InvoiceItemQty,
          isNetPrice: line.IsNetPrice === 1,
          ItemPrice: line.InvoiceItemPrice,
          ItemPriceDistributed: line.InvoicePriceDistributed ?? line.InvoiceItemPrice,
          ItemQtyPriceVal: line.InvoiceItemQtyPriceVal,
          ItemDiscountVal: line.InvoiceItemDiscountVal,
          ItemDiscountPer: line.InvoiceItemQtyPriceVal
            ? line.InvoiceItemDiscountVal / line.InvoiceItemQtyPriceVal
            : 0,
          CashDiscountVal: line.InvoiceCashDiscountVal,
          ItemTaxExciseVal: line.InvoiceItemTaxExciseItemVal ?? 0,
          ItemTaxPer: line.InvoiceItemTaxPer,
          ItemTaxVal: line.InvoiceItemTaxVal,
          ItemTotalVal: line.InvoiceItemTotalVal,
        })),
    );
  };

  return {
    GetAvailableItemForReturn: async ({ customerid }, owner) => ({
      success: true,
      data: await salesOf(customerid, owner),
      data1: [],
    }),
    GetMultiInvoiceItemForReturn: async ({ customerid, returnitems = '[]' }, owner) => {
      const sales = await salesOf(customerid, owner);
      const wanted = JSON.parse(returnitems) as ReturnItem[];
      return { success: true, data: wanted.flatMap((item) => newestOf(sales, item)) };
    },
    ConfirmAvailableItemForReturnValidation: async ({ customerid, returnitems = '[]' }, owner) => {
      const sales = await salesOf(customerid, owner);
      // An item is fine when a single sold line of that invoice covers the whole quantity. The
      // answer holds the items that fail, so an empty list means that all can be returned; an item
      // without an InvoiceID fails.
      const isGone = ({ ItemID, InvoiceID, ItemQty }: ReturnItem) =>
        !sales.some(
          (sale) => sale.ItemID === ItemID && sale.InvoiceID === InvoiceID && sale.ItemQty >= ItemQty,
        );
      return { success: true, data: (JSON.parse(returnitems) as ReturnItem[]).filter(isGone) };
    },
    GetInvoiceHistory: list,
    GetInvoiceHistoryForReturnRequest: list,
    GetInvoiceForCreditNote: list,
    GetInvoice: whole,
    GetInvoiceForReturnRequest: whole,
  };
});

interface ReturnItem {
  ItemID: number;
  ItemQty: number;
  InvoiceID?: number;
}

/** The newest sales that have so much of it, whole: their values are those of what is left. */
function newestOf<Sale extends { ItemID: number; ItemQty: number }>(sales: Sale[], item: ReturnItem): Sale[] {
  // The filter counts down as it goes, so the order of the sales matters. With 5 wanted and sales
  // of 3, 4 and 2, what is left goes from 5 to 2 to -2: the first two are taken and the third is
  // not. If the sales do not suffice, all of that item are returned.
  let left = item.ItemQty;
  return sales.filter((sale) => {
    const isWanted = sale.ItemID === item.ItemID && left > 0;
    if (isWanted) left -= sale.ItemQty;
    return isWanted;
  });
}

const dayOf = (date: string): string => date.slice(0, 8);
