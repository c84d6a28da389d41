/**
 * What the next documents of a customer rely on, before the company has told of this one: what has counted towards his limits, what he
 * need not order, what may come back, and when work was last done with him.
 */
import { type FoundGoods, foundInShop } from '../../../../core/product/documentCounts.ts';
import { gaveAway } from '../../../../core/product/gifts.ts';
import { discountBalance, keepSoldLines } from '../../../../core/product/uncountedWork.ts';
import type { OrderHeader } from '../../../../data/tables/orders.ts';
import type { ReturnDetail } from '../../../../data/tables/returns.ts';
import { completionOf } from '../../../promotions/engine/EarnedPromotion.ts';
import { takenOfBalance } from '../../entries/discountRules.ts';
import type { CommitStep, PlainStep } from '../draft.ts';
import type { DocumentRole } from '../voucherDocuments.ts';

/** What is given away counts towards his limits. */
export const countGifts: PlainStep = async (tx, save, { stamp, voucher }) => {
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

/** Promotions count towards their limits, and the log tells of what he has had by them and not given back. */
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
  await save.demand(action.OnDecreasePromotion(tx, vou.VouNumber, vou.VouTypeID, voucher.terms.CustomerID));
};

/** Another invoice may have taken of the customer's discount balance meanwhile. This one has taken its part by now. */
export const keepToDiscountBalance: CommitStep = async (tx, save, { app, voucher }) => {
  const taken = takenOfBalance(voucher);
  if (taken === 0) return;
  const left = await discountBalance(app, tx, voucher.terms.CustomerID);
  if (left < 0) save.refuse('exceedDiscountBalance', app.utils.moneyText(Math.max(0, left + taken)));
};

/** What he still has he need not order. */
export const lowerSuggestions: CommitStep = async (_, save, { rows, stamp, voucher }) => {
  const { distribution } = stamp.numbers;
  if (!distribution || !voucher.kind.isDistribution) return;
  const found = (rows.bfruDistributionDetail ?? []) as FoundGoods[];
  await save.post(foundInShop(distribution, voucher.terms.CustomerID, found));
};

/** Goods come back from a sale that counts. It may have been cancelled since they were entered. */
export const refuseUnsold: CommitStep = async (tx, save, { app, rows }) => {
  const returned = [...(rows.bfruReturnDetail ?? []), ...(rows.bfruReturnRequestDetailV2 ?? [])];
  const sales = new Map(
    (returned as SoldWith[]).map(({ InvoiceNumber: VouNumber, InvoiceType: VouTypeID }) => [
      `${VouTypeID} ${VouNumber}`,
      { VouTypeID, VouNumber },
    ]),
  );
  await app.sales.refuseCancelled(tx, save, [...sales.values()]);
};
type SoldWith = Pick<ReturnDetail, 'InvoiceType' | 'InvoiceNumber'>;

/** What was sold may come back from now on. */
export const keepSold: PlainStep = async (tx, _, { stamp }) => {
  const { invoice } = stamp.numbers;
  if (invoice) await keepSoldLines(tx, invoice);
};

/** The columns of a customer that tell when he had a document last. */
const LAST_DATES: Partial<Record<DocumentRole, string>> = {
  invoice: '_LastInvoiceDate',
  return: '_LastReturnDate',
  order: '_LastOrderDate',
  distribution: '_LastDistributionDate',
  receipt: '_LastReceiptDate',
};

/** When work was last done with him: leaving him asks for what is still due. */
export const dateLastWork: CommitStep = async (tx, _, { app, voucher, stamp }) => {
  // He has only asked for a price, or been asked what he has sold.
  if (voucher.kind.isPriceQuotation || voucher.kind.isSalesOut) return;
  const { edited } = voucher.header;
  const { CustomerID } = voucher.terms;
  // What was found in his shop is corrected: that is work with him only where he is visited again.
  const isVisited = CustomerID === app.core.getIntSetting('VisitCustomerID', 0);
  const { LogVisitID } = app.action.getLogState(tx);
  if (edited?.found && (!isVisited || edited.madeBy.HHLogVisitNo === LogVisitID)) return;
  const all = Object.keys(stamp.numbers) as DocumentRole[];
  const made = all.filter((role) => LAST_DATES[role] && (role !== 'return' || !voucher.kind.isReturnRequest));
  if (made.length === 0) return;
  const dt = Object.fromEntries(made.map((role) => [LAST_DATES[role], stamp.date]));
  await tx.updateData({ bfrdCustomer: [{ pk: { CustomerID }, dt }] });
};
