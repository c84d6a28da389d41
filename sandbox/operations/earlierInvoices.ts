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
    const items = new Set(lines.map(({ ItemID }) => ItemID));
    return {
      success: true,
      data: lines,
      data1: rowsOf('bfrdInvoiceSerialDetailHistory'),
      data2: rowsOf('bfrdInvoiceBatchDetailHistory'),
      data3: [],
      data4: [],
      data5: tableOf<{ ItemID: number }>(data, 'bfrdItemBatch').filter(({ ItemID }) => items.has(ItemID)),
      data11: [],
      data12: [],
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
