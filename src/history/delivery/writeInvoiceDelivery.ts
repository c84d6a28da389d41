/**
 * Writes what a customer has got of an invoice. What was missing makes a return to the vendor, which names the proof of delivery: whoever
 * cancels that takes both back. No goods of the van move.
 */
import type { App } from '../../app.ts';
import { grouped, sumOf } from '../../base/arrays.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import { readVendorPrices } from '../../core/product/customerPrices.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import {
  bfruInvoiceDeliveryBatchDetail,
  bfruInvoiceDeliveryDetail,
  bfruInvoiceDeliveryHeader,
} from '../../data/tables/invoiceDeliveries.ts';
import {
  bfruReturnToVendorDetail,
  bfruReturnToVendorHeader,
  bfruReturnToVendorReason,
} from '../../data/tables/returnsToVendor.ts';
import type { NumberedDocument } from '../../documents/confirmDocument.ts';
import type { NotedDetails } from '../../documents/DeliveryDetails.ts';
import { pictureRows } from '../../documents/pictures.ts';
import { returnReasonRows } from '../../documents/returnReasons.ts';
import { type Approval, Approvals } from '../../ui/access-card/Approvals.ts';
import {
  type DeliveredLine,
  type InvoiceToDeliver,
  missingOf,
  proofOf,
  readProofs,
} from './invoicesToDeliver.ts';

/**
 * All that the writer needs from the screen; numbers, dates and signatures come with the voucher
 * and the save.
 */
export interface Delivery {
  invoice: InvoiceToDeliver;
  lines: readonly DeliveredLine[];
  details: NotedDetails;
  /** Why something goes back, and who has allowed it. */
  reasons: Approval | undefined;
}

/**
 * The query behind readProofs looks for this same status. With another value here, a saved proof
 * would no longer keep its invoice off the list or stop a second delivery.
 */
const VALID = 'A';

/**
 * Writes the header, the lines, the pictures and then the return, all within the caller's
 * transaction.
 */
export async function writeInvoiceDelivery(
  app: App,
  tx: Transaction,
  save: DocumentSave,
  { signed, vou }: NumberedDocument,
  delivery: Delivery,
): Promise<void> {
  const { details, invoice, lines } = delivery;
  // The list of invoices may be older than the last saved proof, so this is asked again inside the
  // transaction that writes. It has to come before the header is inserted, or the query could find
  // the very proof being made.
  const earlier = proofOf(await readProofs(tx), invoice);
  if (earlier) save.refuse('InvoiceIsDelivered', invoice.InvoiceNumber, earlier.InvoiceDeliveryNumber);
  const CustomerID = app.core.getIntSetting('VisitCustomerID', 0);
  // These two fields are spread into the header and into each line, and tie them together.
  const name = { InvoiceDeliveryType: vou.VouTypeID, InvoiceDeliveryNumber: vou.VouNumber };
  const { YearID, HHUserID } = save.madeBy;
  await save.insert(bfruInvoiceDeliveryHeader, [
    {
      ...name,
      ...save.madeBy,
      ...signed,
      CustomerID,
      InvoiceDeliverySerial: vou.CurrentSerial,
      InvoiceDeliveryBarcode: vou.VouBarcode,
      InvoiceDeliveryStatusID: VALID,
      InvoiceDeliveryDate: save.date,
      InvoiceDeliveryFiscDate: save.fiscDate,
      DocumentType: invoice.InvoiceType,
      DocumentNumber: invoice.InvoiceNumber,
      DeliveryPersonID: details.DeliveryPersonID,
      InvoiceDeliveryReferenceNumber: details.reference,
      InvoiceDeliveryRefDate: details.referenceDate,
      InvoiceDeliveryNote: details.note,
    },
  ]);
  // The reason is kept only where something is missing, so one left over from an earlier entry is
  // not stored. Of 10 invoiced and 4 delivered, the row says 6 missing with its reason; with 10
  // delivered it says 0 and null.
  const rowOf = (line: DeliveredLine) => ({
    ...name,
    YearID,
    InvoiceDeliveryLineNo: line.LineNo,
    ItemID: line.ItemID,
    ItemStatusID: line.ItemStatusID,
    ItemStatusReasonID: missingOf(line) > 0 ? line.ItemStatusReasonID : null,
    InvoiceOriginalQty: line.OriginalQty,
    InvoiceDeliveredQty: line.DeliveredQty ?? 0,
    InvoiceDifferenceQty: missingOf(line),
  });
  await save.insert(bfruInvoiceDeliveryDetail, lines.filter(({ BatchID }) => BatchID === null).map(rowOf));
  await save.insert(
    bfruInvoiceDeliveryBatchDetail,
    lines.flatMap((line) => {
      const { BatchID, ExpiryDate, ItemBatch } = line;
      // The test is for null and not for falsy, because batch 0 is a batch without a name and
      // belongs in this table. The empty array makes flatMap drop a line.
      return BatchID === null ? [] : { ...rowOf(line), BatchID, ItemBatch, ExpiryDate };
    }),
  );
  await save.insertData({
    bfruVoucherPicturesData: pictureRows(vou, { HHUserID, CustomerID }, [
      ...details.pictures,
      ...details.files,
    ]),
  });
  // Called once the rows of the proof are inserted, and before the return is begun.
  await save.demand(app.action.onCreatePOD(tx, vou.VouNumber, vou.VouTypeID, save.date, true));
  const missing = lines.filter((line) => missingOf(line) > 0);
  // When nothing is missing, no return is written and no number is taken for one.
  if (missing.length > 0) await writeReturn(app, tx, save, { ...delivery, CustomerID, missing, proof: vou });
}

/**
 * The delivery with what its return needs besides; proof is the voucher of the delivery, not that
 * of the return.
 */
interface Shortfall extends Delivery {
  CustomerID: number;
  missing: readonly DeliveredLine[];
  proof: NumberedVoucher;
}

async function writeReturn(
  app: App,
  tx: Transaction,
  save: DocumentSave,
  { CustomerID, details, missing, proof, reasons }: Shortfall,
): Promise<void> {
  // The return gets a voucher of its own, so from here on vou is the return and proof the delivery
  // that its header points to.
  const vou = await save.takeNumberAlong('RETURNTOVENDOR');
  const name = { ReturnToVendorType: vou.VouTypeID, ReturnToVendorNumber: vou.VouNumber };
  const { YearID } = save.madeBy;
  await save.insert(bfruReturnToVendorHeader, [
    {
      ...name,
      ...save.madeBy,
      CustomerID,
      ReturnToVendorSerial: vou.CurrentSerial,
      ReturnToVendorBarcode: vou.VouBarcode,
      ReturnToVendorStatusID: VALID,
      ReturnToVendorDate: save.date,
      ReturnToVendorFiscDate: save.fiscDate,
      DocumentType: proof.VouTypeID,
      DocumentNumber: proof.VouNumber,
      DeliveryPersonID: details.DeliveryPersonID,
      ReturnToVendorRefNumber: details.reference,
      ReturnToVendorRefDate: details.referenceDate,
      ReturnToVendorNote: details.note,
      ReturnToVendorCustomReason: reasons?.CustomReason || null,
    },
  ]);
  const ids = missing.map(({ ItemID }) => ItemID);
  // Prices for all missing items are read in one go, and priceOf then looks them up for each
  // group.
  const priceOf = await readVendorPrices(app, tx, await app.customer.getCustomer(tx, CustomerID), ids);
  // Batches of an item are one line, where the same reason is given for them.
  const goods = grouped(missing, (line) =>
    [line.ItemID, line.ItemStatusID, line.ItemStatusReasonID ?? 0].join(),
  );
  await save.insert(
    bfruReturnToVendorDetail,
    [...goods.values()].map((same) => {
      // The first line can speak for its group, as these three fields make up the group's key; a
      // group has at least one line.
      const { ItemID, ItemStatusID, ItemStatusReasonID } = same[0]!;
      // Two batches of one item, short by 2 and 3 for the same reason, become one line of 5. At a
      // price of 1.5 its value is 7.5, and toMoney is applied to that product, not to the price.
      const quantity = sumOf(same, missingOf);
      const price = priceOf(ItemID).ItemPriceUnit1;
      return {
        ...name,
        YearID,
        ItemID,
        ItemStatusID,
        ItemStatuReasonID: ItemStatusReasonID ?? 0,
        ReturnToVendorItemQty: quantity,
        ReturnToVendorItemPrice: price,
        ReturnToVendorTotalValue: app.utils.toMoney(quantity * price),
      };
    }),
  );
  await save.insert(bfruReturnToVendorReason, returnReasonRows(vou, reasons));
  // As with the proof, this follows the inserts, so the return already has its header, lines and
  // reasons.
  await save.demand(app.action.onCreateRTV(tx, vou.VouNumber, vou.VouTypeID, save.date, true));
  // What was allowed before for other goods, or other reasons, is not told of this return.
  const approvals = new Approvals(app);
  if (reasons) approvals.add(reasons);
  await approvals.save(tx, { type: vou.VouTypeID, number: vou.VouNumber, date: save.date });
}
