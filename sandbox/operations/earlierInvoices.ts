/** A customer's earlier invoices, for goods that he gives back. */
import type { EarlierInvoice } from '../../src/data/tables/earlierInvoices.ts';
import { tableOf } from '../data.ts';
import { type Operation, operations } from '../operation.ts';

export default operations(({ masterData }) => {
  const list: Operation = async ({ customerid, filtertext = '', fromdate = '', todate = '' }, owner) => {
    const isAsked = ({ CustomerID, InvoiceNumber, InvoiceDate }: EarlierInvoice) =>
      String(CustomerID) === customerid &&
      InvoiceNumber.toLowerCase().includes(filtertext.toLowerCase()) &&
      dayOf(InvoiceDate) >= dayOf(fromdate) &&
      (!todate || dayOf(InvoiceDate) <= dayOf(todate));
    const invoices = tableOf<EarlierInvoice>(await masterData(owner), 'bfrdInvoiceHistory');
    return { success: true, data: invoices.filter(isAsked) };
  };

  const whole: Operation = async ({ invoiceid }, owner) => {
    const data = await masterData(owner);
    const rowsOf = (table: string) =>
      tableOf<{ InvoiceID: number }>(data, table).filter(({ InvoiceID }) => String(InvoiceID) === invoiceid);
    const lines = rowsOf('bfrdInvoiceDetailHistory') as { InvoiceID: number; ItemID: number }[];
    const outputs = rowsOf('bfrdInvoicePromotionOutputHistory');
    const points = rowsOf('bfrdInvoicePromotionPointHistory');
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
      data11: points,
      data12: tableOf(data, 'bfrdLoyaltyProgram'),
      data13: [],
    };
  };

  return {
    GetInvoiceHistory: list,
    GetInvoiceHistoryForReturnRequest: list,
    GetInvoice: whole,
    GetInvoiceForReturnRequest: whole,
  };
});

const dayOf = (date: string): string => date.slice(0, 8);
