/** What a voucher counts for its customer: gifts, promotions and discounts towards their limits, what he need not order, what was fetched. */
import { discountBalance } from '../../../../core/product/discountBalance.ts';
import { type FoundGoods, fetchedAtRequest, foundInShop } from '../../../../core/product/documentCounts.ts';
import { gaveAway } from '../../../../core/product/gifts.ts';
import type { OrderHeader } from '../../../../data/tables/orders.ts';
import type { ReturnHeader } from '../../../../data/tables/returns.ts';
import { completionOf } from '../../../promotions/engine/EarnedPromotion.ts';
import { takenOfBalance } from '../../entries/discountCeilings.ts';
import { fetchedRequests } from '../../requests/pickups.ts';
import type { CommitStep } from '../draft.ts';

export const countGifts: CommitStep = async (tx, save, { stamp, voucher }) => {
  const { invoice } = stamp.numbers;
  if (!invoice) return;
  const given = voucher.filled
    .filter(({ ItemID }) => voucher.gifts.has(ItemID))
    .map(({ InvoiceBonusQty, InvoiceItemQty, ItemID }) => ({
      ItemID,
      Qty: InvoiceItemQty + InvoiceBonusQty,
    }));
  const { CustomerID } = voucher.terms;
  await save.post(await gaveAway(tx, invoice, { CustomerID, date: stamp.date }, given));
};

export const lowerSuggestions: CommitStep = async (_, save, { rows, stamp, voucher }) => {
  const { distribution } = stamp.numbers;
  if (!distribution || !voucher.kind.isDistribution) return;
  const found = (rows.bfruDistributionDetail ?? []) as FoundGoods[];
  await save.post(foundInShop(distribution, voucher.terms.CustomerID, found));
};

/** The log tells of what he has had by promotions and not given back. */
export const countPromotions: CommitStep = async (tx, save, { app, rows, voucher, stamp }) => {
  const { promotion, action } = app;
  for (const order of (rows.bfruOrderHeader ?? []) as OrderHeader[]) {
    // An order that comes from a quotation gives what was promised there.
    const { DocumentType, DocumentNumber, OrderNumber } = order;
    const isFromQuotation = DocumentType && DocumentNumber && DocumentNumber !== OrderNumber;
    if (isFromQuotation) await promotion.withdrawPromotions(tx, DocumentType, DocumentNumber);
  }
  for (const { VouTypeID, VouNumber } of Object.values(stamp.numbers)) {
    await promotion.countPromotions(tx, VouTypeID, VouNumber);
  }
  const vou = stamp.numbers.return;
  if (!vou || completionOf(voucher.promotions?.Return ?? []).isComplete) return;
  await save.demand(action.OnDecreasePromotion(tx, vou.VouNumber, vou.VouTypeID));
};

/** Goods that were asked to be fetched have been, once: the customer has one request less. */
export const endPickupRequest: CommitStep = async (tx, save, { rows, stamp, voucher }) => {
  const [header] = (rows.bfruReturnHeader ?? []) as ReturnHeader[];
  const { DocumentNumber, DocumentType } = header ?? {};
  if (!stamp.numbers.return || !DocumentType || !DocumentNumber) return;
  const { CustomerID } = voucher.terms;
  const fetched = await fetchedRequests(tx, CustomerID, DocumentType);
  if (fetched.filter((number) => number === DocumentNumber).length > 1) {
    save.refuse('RequestIsClosed', DocumentNumber);
  }
  await save.post([fetchedAtRequest(stamp.numbers.return, CustomerID)]);
};

/** Another invoice may have taken of the customer's discount balance meanwhile. This one has taken its part by now. */
export const keepToDiscountBalance: CommitStep = async (tx, save, { app, voucher }) => {
  const taken = takenOfBalance(voucher);
  if (taken === 0) return;
  const left = await discountBalance(app, tx, voucher.terms.CustomerID);
  if (left < 0) save.refuse('exceedDiscountBalance', app.utils.moneyText(Math.max(0, left + taken)));
};
