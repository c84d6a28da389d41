/** Writes what a customer asks back. From then on there is so much less to be asked for, of these items of the invoice. */
import type { App } from '../../app.ts';
import { sourceIn } from '../../core/product/posting.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import {
  bfruCreditNoteRequest,
  bfruCreditNoteRequestItems,
  bfruCreditNoteRequestReasons,
} from '../../data/tables/creditNoteRequests.ts';
import type { NumberedDocument } from '../../documents/confirmDocument.ts';
import type { Approval } from '../../ui/access-card/Approvals.ts';
import type { CreditNote, InvoicedItem } from './CreditNote.ts';
import { readItemsLeft } from './readInvoice.ts';
import './texts.ts';

export interface CreditNoteDraft {
  CustomerID: number;
  /** What he wants back of an invoice; without one it is just the total. */
  credit: CreditNote | undefined;
  total: number;
}

export async function writeCreditNoteRequest(
  app: App,
  tx: Transaction,
  save: DocumentSave,
  { credit, CustomerID, total }: CreditNoteDraft,
  reasons: Pick<Approval, 'CustomReason' | 'ReasonList'>,
  { signed, vou }: NumberedDocument,
): Promise<void> {
  const { action, core } = app;
  const InvoiceID = credit?.invoice.InvoiceID ?? null;
  const request = { CreditNoteRequestTypeID: vou.VouTypeID, CreditNoteRequestNumber: vou.VouNumber };
  const items = (credit?.chosen ?? []).map((item) => ({
    ...request,
    ItemID: item.ItemID,
    InvoiceID: credit!.invoice.InvoiceID,
    InvoiceItemPrice: item.InvoiceItemPrice,
    InvoiceItemTotalValue: item.InvoiceItemTotalVal,
    ItemCreditNoteRequestVal: credit!.valueOf(item),
  }));

  if (credit) await refuseGone(app, tx, save, CustomerID, credit);

  await save.insert(bfruCreditNoteRequest, [
    {
      ...request,
      InvoiceID,
      CustomerID,
      CreditNoteRequestSerial: vou.CurrentSerial,
      CreditNoteRequestStatusID: 'N',
      HHUserID: core.getIntSetting('HHUserID', 0),
      CreditNoteRequestTotalValue: total,
      CreditNoteRequestCustomReason: reasons.CustomReason || null,
      CreditNoteRequestCreationDate: save.date,
      CreditNoteRequestPercentage: Math.round(100 * (credit?.applied ?? 0)),
      ...signed,
    },
  ]);
  await save.insert(bfruCreditNoteRequestItems, items);
  await save.insert(
    bfruCreditNoteRequestReasons,
    reasons.ReasonList.map(({ ReasonUseACID }) => ({ ...request, ReasonUseACID })),
  );
  await save.post(
    items.map(({ InvoiceID, ItemCreditNoteRequestVal: value, ItemID }) => ({
      source: sourceIn(bfruCreditNoteRequest.name)(vou),
      table: 'bfrdInvoiceCreditNoteRequestHistory',
      key: { InvoiceID, ItemID },
      add: { ItemCreditNoteRequestVal: value, ItemCreditNoteRequestRemainVal: -value },
    })),
  );
  await save.demand(
    action.onConfirmCreditNoteRequest(tx, total, vou.VouTypeID, vou.VouNumber, save.date, true),
  );
}

/** Since the invoice was opened it may have been cancelled, goods may have come back, and others may have asked for their money. */
async function refuseGone(
  app: App,
  tx: Transaction,
  save: DocumentSave,
  CustomerID: number,
  credit: CreditNote,
): Promise<void> {
  const { answer, chosen, invoice } = credit;
  const { InvoiceNumber, InvoiceType } = invoice;
  await app.sales.refuseCancelled(tx, save, [{ VouTypeID: InvoiceType, VouNumber: InvoiceNumber }]);
  const items = await readItemsLeft(app, tx, CustomerID, invoice, answer);
  const isGone = (item: InvoicedItem) => {
    const left = items?.find(({ ItemID }) => ItemID === item.ItemID)?.remaining ?? 0;
    // Amounts are whole cents; what is left need not be.
    return left < item.remaining && left < credit.valueOf(item);
  };
  if (chosen.some(isGone)) save.refuse('requestedMeanwhile', InvoiceNumber);
}
