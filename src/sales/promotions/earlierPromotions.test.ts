/*
 * Checks what `readInvoicePromotions` finds for an invoice in the company's history and for one
 * that only this device has. Each test fills the tables through `startRules` and reads in a
 * transaction.
 */
import { expect, test } from 'vitest';
import { startRules } from '../../core/product/testRules.ts';
import { readInvoicePromotions } from './earlierPromotions.ts';

const invoice = { InvoiceID: 1, InvoiceType: 4, InvoiceNumber: 'INV1' };
const promotion = { ProID: 5, ProGuid: 'guid', ItemID: 2, BatchID: 0 };

/** A return that took so many of the free goods back. */
const back = (ReturnNumber: string, TotalBonusQty: number, differences: object = {}) => ({
  header: {
    ReturnType: 10,
    ReturnNumber,
    ReturnStatusID: 'A',
    _IsUploaded: 0,
    _IsCounted: 0,
    ReturnDate: '20260302100000000',
    ReturnInvoiceType: 4,
    ReturnInvoiceNumber: 'INV1',
    ...differences,
  },
  output: {
    ...promotion,
    DocumentTypeID: 10,
    DocumentNumber: ReturnNumber,
    TotalBonusQty,
    TotalDiscountVal: 0,
  },
});

test('what was taken back here since the download is not taken back again', async () => {
  // Only R1 may count. The others each fail one condition: already counted by the company,
  // cancelled, or made from another invoice.
  const returns = [
    back('known to the company', 1, { _IsUploaded: 1, _IsCounted: 1 }),
    back('R1', 2),
    back('cancelled', 1, { ReturnStatusID: 'C' }),
    back('from another invoice', 1, { ReturnInvoiceNumber: 'INV2' }),
  ];
  const app = await startRules({
    bfrdInvoicePromotionDefinitionHistory: [{ ProGuid: 'guid', ProID: 5 }],
    bfrdInvoicePromotionOutputHistory: [
      { ...promotion, InvoiceID: 1, TotalBonusQty: 6, TotalDiscountVal: 1.5 },
    ],
    bfruReturnHeader: returns.map(({ header }) => header),
    bfruProOutput: returns.map(({ output }) => output),
  });
  // 6 given less the 2 of R1 leaves 4; had all four returns counted, 1 would be left. The discount
  // stays 1.5, as the returns took back 0 of it.
  expect(await app.data.transaction((tx) => readInvoicePromotions(tx, invoice))).toMatchObject({
    InvoicePromotionDefinition: [{ ProID: 5 }],
    InvoicePromotionOutput: [{ ProID: 5, ItemID: 2, TotalBonusQty: 4, TotalDiscountVal: 1.5 }],
  });
});

test('what a delivered order was promised is taken back, also when it is on offer no more', async () => {
  const given = { DocumentTypeID: 4, DocumentNumber: 'INV2', TotalBonusQty: 2, TotalDiscountVal: 0 };
  // Two orders carry the same promotion and `bfrdPromotion` has no row of it, so the definition
  // must come from the deliveries, and just once.
  const app = await startRules({
    bfrdDeliveryPromotionDefinition: [1, 2].map((OrderID) => ({ OrderID, ProGuid: 'guid', ProID: 5 })),
    bfruProOutput: [{ ...promotion, ...given }],
  });
  // `InvoiceID` 0 makes the queries read the device's own rows, found by type 4 and number INV2.
  const delivered = { InvoiceID: 0, InvoiceType: 4, InvoiceNumber: 'INV2' };
  expect(await app.data.transaction((tx) => readInvoicePromotions(tx, delivered))).toMatchObject({
    InvoicePromotionDefinition: [{ ProID: 5 }],
    InvoicePromotionOutput: [{ ItemID: 2, TotalBonusQty: 2 }],
  });
});
