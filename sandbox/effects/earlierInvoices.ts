/**
 * What was sold on the road belongs to a customer's earlier invoices from the next download on, less what has come back from them:
 * they tell what he may still return, and what that is worth.
 */

import type { ReturnedBatch } from '../../src/core/product/returnedBefore.ts';
import { exact, round } from '../../src/core/utils/numbers.ts';
import type {
  EarlierBatch,
  EarlierInvoice,
  EarlierLine,
  EarlierSerial,
  OutstandingLine,
} from '../../src/data/tables/earlierInvoices.ts';
import {
  bfrdInvoiceBatchDetailHistory as batches,
  bfrdInvoiceHistory as headers,
  bfrdInvoiceDetailHistory as lines,
  bfrdOutstandingInvoiceDetail as outstanding,
  bfrdInvoiceSerialDetailHistory as serials,
} from '../../src/data/tables/earlierInvoices.ts';
import type { Item } from '../../src/data/tables/items.ts';
import type { Setting } from '../../src/data/tables/settings.ts';
import { leftOf } from '../../src/sales/model/returns/readSoldBefore.ts';
import { type CompanyData, tableOf, withColumns } from '../data.ts';
import { effect, type Work } from '../effect.ts';
import { CANCELLED, type Uploaded } from '../records.ts';

/** The company numbers what it gets, each kind of document by itself. */
export const FIRST_ID = 90_001;

/**
 * The invoices of the day are added first, so that the loop below takes returns off them just as
 * off those that were there before. It then writes what is left into the same rows.
 */
export default effect((data, work) => {
  addInvoices(data, work);
  const decimals = Number(
    tableOf<Setting>(data, 'bfrdSetting').find(({ SettingCode }) => SettingCode === 'MoneyRound')?.Value,
  );
  const money = (value: number): number => round(value, decimals);
  const goods = returned(work, 'bfruReturnDetail');
  const ofBatches = returned(work, 'bfruReturnBatchDetail');
  const isOf =
    ({ InvoiceID }: EarlierInvoice) =>
    (row: { InvoiceID: number }) =>
      row.InvoiceID === InvoiceID;
  for (const invoice of tableOf<EarlierInvoice>(data, headers.name)) {
    // The filters make new lists of the same row objects. Changing a row here changes the table,
    // but dropping one does not, which is why the serials are removed from the table's own list
    // further down.
    const sold = tableOf<EarlierLine>(data, lines.name).filter(isOf(invoice));
    const soldBatches = tableOf<EarlierBatch>(data, batches.name).filter(isOf(invoice));
    const soldSerials = tableOf<EarlierSerial>(data, serials.name).filter(isOf(invoice));
    const left = leftOf(
      {
        InvoiceHeader: invoice,
        InvoiceDetail: sold,
        InvoiceSerialDetail: soldSerials,
        InvoiceBatchDetail: soldBatches,
      },
      goods,
      ofBatches,
      money,
    );
    // Companies that send no whole history say how much was sold, and how much of it has come back.
    const open = tableOf<OutstandingLine>(data, outstanding.name).filter(
      ({ InvoiceNumber, InvoiceType }) =>
        InvoiceNumber === invoice.InvoiceNumber && InvoiceType === invoice.InvoiceType,
    );
    // Outstanding lines carry no InvoiceID here and are matched to the invoice's lines by
    // position, so both tables must hold them in the same order. What has come back is what was
    // sold less what is left: 20 sold with 15 left gives 5. The sold quantity stays as it is in
    // this table.
    for (const [index, line] of open.entries()) {
      const rest = left.InvoiceDetail[index]!;
      line.ReturnItemQty = line.InvoiceItemQty - rest.InvoiceItemQty;
      line.ReturnItemBonusCustomQty = line.InvoiceItemBonusCustomQty - rest.InvoiceItemBonusCustomQty;
      line.ReturnItemBonusProQty = line.InvoiceItemBonusProQty - rest.InvoiceItemBonusProQty;
      line.ReturnItemTaxBonusVal = exact(
        Number(line.InvoiceItemTaxBonusVal) - Number(rest.InvoiceItemTaxBonusVal),
      );
      line.ReturnItemTaxVal = exact(line.InvoiceItemTaxVal - rest.InvoiceItemTaxVal);
      line.ReturnItemTotalVal = exact(line.InvoiceItemTotalVal - rest.InvoiceItemTotalVal);
    }
    // In the history, unlike in the outstanding lines, the sold quantities themselves give way to
    // what is left.
    for (const [index, line] of sold.entries()) Object.assign(line, left.InvoiceDetail[index]);
    for (const [index, batch] of soldBatches.entries()) Object.assign(batch, left.InvoiceBatchDetail[index]);
    // Serials are compared as objects and not by number, so this relies on leftOf handing back the
    // very rows it was given.
    const gone = new Set(soldSerials.filter((serial) => !left.InvoiceSerialDetail.includes(serial)));
    if (gone.size === 0) continue;
    const all = tableOf<EarlierSerial>(data, serials.name);
    // The list is emptied and refilled in place, so whoever holds it sees the change. The filter
    // has run before anything is taken out.
    all.splice(0, all.length, ...all.filter((serial) => !gone.has(serial)));
  }
});

/** Each piece of these kinds of goods has its number. */
const TOLD_ONE_BY_ONE = [6, 8];

/**
 * Enters each uploaded invoice that was not cancelled as a header with its lines, serials and
 * batches, and its lines once more as outstanding ones. Lines and batches find their header by
 * type and number, as the InvoiceID is only given here.
 */
function addInvoices(data: CompanyData, { owner, uploaded }: Work): void {
  const items = new Map(tableOf<Item>(data, 'bfrdItem').map((item) => [item.ItemID, item]));
  // The position counts cancelled invoices too: the third header gets 90003 even if the second is
  // skipped. The cards of customers number their last invoice in the same way, so a change here
  // has to be made there as well.
  for (const [index, header] of uploaded('bfruInvoiceHeader').entries()) {
    if (header.InvoiceStatusID === CANCELLED) continue;
    const added = { InvoiceID: FIRST_ID + index, LiableOwnerID: owner.id, IsNetPrice: 1 };
    const isOf = (row: Uploaded) =>
      row.InvoiceType === header.InvoiceType && row.InvoiceNumber === header.InvoiceNumber;
    const sold = uploaded('bfruInvoiceDetail').filter(isOf);
    // An item that is not in the table counts as type 0, and so gets no serials.
    const isSerial = ({ ItemID }: Uploaded) =>
      TOLD_ONE_BY_ONE.includes(items.get(Number(ItemID))?.ItemTypeID ?? 0);
    const inBatches = uploaded('bfruInvoiceBatchDetail').filter(isOf);
    tableOf(data, headers.name).push(withColumns(headers, { ...header, ...added }));
    tableOf(data, lines.name).push(...sold.map((line) => withColumns<object>(lines, { ...line, ...added })));
    // The outstanding lines begin with nothing returned. The loop that runs after this fills in
    // what has come back.
    const nothingBack = { ReturnItemQty: 0, ReturnItemBonusCustomQty: 0, ReturnItemBonusProQty: 0 };
    const { CustomerID } = header;
    tableOf(data, outstanding.name).push(
      ...sold.map((line) => withColumns<object>(outstanding, { ...line, ...nothingBack, CustomerID })),
    );
    tableOf(data, serials.name).push(
      ...sold.filter(isSerial).map((line) => withColumns<object>(serials, { ...line, ...added })),
    );
    tableOf(data, batches.name).push(
      ...inBatches.map((batch) => {
        // The history of batches has other names for these two quantities. They are spread last,
        // and the inner sold hides the list of lines for this one row.
        const { InvoiceItemQty: InvoiceItemBatchQty, InvoiceItemBonusProQty: InvoiceItemProQty } = batch;
        const sold = { InvoiceItemBatchQty, InvoiceItemProQty };
        return withColumns<object>(batches, { ...batch, ...added, ...sold });
      }),
    );
  }
}

/** The lines of all returns from invoices, each with the invoice that it names, or its salesman does. */
function returned({ uploaded }: Work, table: string): ReturnedBatch[] {
  const rows = uploaded(table);
  // A return counts only if its header names an invoice. A line that names one itself keeps it,
  // and the others take that of the header. A type that is missing on both, or 0, becomes null.
  return uploaded('bfruReturnHeader')
    .filter(({ ReturnInvoiceNumber, ReturnStatusID }) => ReturnStatusID !== CANCELLED && ReturnInvoiceNumber)
    .flatMap((header) =>
      rows
        .filter((row) => row.ReturnType === header.ReturnType && row.ReturnNumber === header.ReturnNumber)
        .map((row) => ({
          ...(row as unknown as ReturnedBatch),
          InvoiceType: Number(row.InvoiceType || header.ReturnInvoiceType) || null,
          InvoiceNumber: String(row.InvoiceNumber || header.ReturnInvoiceNumber),
          // Of several invoices each has lost its own share.
          ReturnItemPromotionDiscountVal: header.ReturnInvoiceType
            ? Number(row.ReturnItemPromotionDiscountVal)
            : null,
        })),
    );
}
