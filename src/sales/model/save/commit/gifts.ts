/** What is given away counts towards the customer's limits at once. */
import type { CommitStep } from '../draft.ts';

const countGifts: CommitStep = async (tx, _, { app, voucher }) => {
  const { CustomerID } = voucher.terms;
  const given = voucher.filled
    .filter(({ ItemID }) => voucher.gifts.has(ItemID))
    .map(({ InvoiceBonusQty, InvoiceItemQty, ItemID }) => ({
      CustomerID,
      ItemID,
      Qty: InvoiceItemQty + InvoiceBonusQty,
    }));
  await app.tolka.countGifts(tx, given);
};
export default countGifts;
