/*
 * Either cancels an earlier document or saves a new proof of delivery. One run in three picks
 * proofs or returns, reads those still open and cancels one of them. The others build three lines
 * with a few pieces missing and write them with a made-up invoice under a new number.
 */
import { type SavedKind, savedDocuments } from '../../../src/documents/saved/savedKind.ts';
import type { DeliveredLine } from '../../../src/history/delivery/invoicesToDeliver.ts';
import { type Delivery, writeInvoiceDelivery } from '../../../src/history/delivery/writeInvoiceDelivery.ts';
import proofs from '../../../src/history/kinds/proofsOfDelivery.ts';
import returns from '../../../src/history/kinds/returnsToVendor.ts';
import { documentKind } from '../documentKind.ts';

/** Some of an invoice is missing, or nothing. Of those before, a proof or its return is cancelled, whatever the company has of it. */
export default documentKind(
  async (app, random) => {
    const { tolka } = app;
    if (random.below(3) === 0) {
      const kind: SavedKind = random.pick([proofs, returns]);
      await tolka.saveDocument(async (tx, save) => {
        // Only documents in status A can be chosen. With none of them the run saves no
        // cancellation and still ends normally.
        const open = (await tx.getData(savedDocuments([kind]))).filter(({ StatusID }) => StatusID === 'A');
        const earlier = random.pick(open);
        if (earlier) await kind.cancel!.write!(app, tx, save, earlier);
        return true;
      });
      return;
    }
    const lines = [1, 2, 3].map((ItemID) => {
      // From 5 to 13 pieces were invoiced and 0 to 2 are missing, so the delivered quantity never
      // falls below 3. With 9 invoiced and 2 missing, 7 are delivered.
      const [OriginalQty, missing] = [5 + random.below(9), random.below(3)];
      return {
        ItemID,
        LineNo: ItemID,
        ItemStatusID: 0,
        ItemStatusReasonID: 7,
        OriginalQty,
        BatchID: ItemID === 3 ? 30 : null,
        ItemBatch: null,
        ExpiryDate: null,
        DeliveredQty: OriginalQty - missing,
      };
    }) as unknown as DeliveredLine[];
    // The random part of the invoice number lets the proofs name different invoices. The total is
    // fixed and does not follow from the lines.
    const delivery: Delivery = {
      invoice: {
        InvoiceID: 1,
        InvoiceType: 5,
        InvoiceNumber: `OFF${random.next()}`,
        InvoiceDate: '20260301100000000',
        InvoiceTotalVal: 100,
      },
      details: {
        DeliveryPersonID: 1,
        reference: null,
        referenceDate: null,
        note: null,
        pictures: [],
        files: [],
      },
      lines,
      reasons: undefined,
    };
    await tolka.saveDocument(async (tx, save) => {
      const vou = await save.takeNumber('PROOFOFDLVRY');
      await writeInvoiceDelivery(app, tx, save, { vou, signed: {} }, delivery);
      return vou;
    });
  },
  undefined,
  { changesEarlier: 2 },
);
