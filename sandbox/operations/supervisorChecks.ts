/** What a survey supervisor compares with what she finds: a customer's last vouchers and visits, what he owes, and what a van should hold. */
import { sumOf } from '../../src/base/arrays.ts';
import { addDays } from '../../src/base/dates.ts';
import { round } from '../../src/core/utils/numbers.ts';
import { type InvoiceAging, leftToPay } from '../../src/data/tables/customers.ts';
import type { OwnerItemQty } from '../../src/data/tables/stock.ts';
import { inLan, tableOf } from '../data.ts';
import { categoryOf, DEPARTMENTS, items } from '../demo/catalogue.ts';
import { type DocumentKind, rememberedDocuments } from '../demo/customerHistory.ts';
import { daysFrom } from '../demo/days.ts';
import { nameOf, roleOfOwner, salesmen } from '../demo/owners.ts';
import { VOUCHER } from '../demo/salesDays.ts';
import { type Operation, type Owner, operations } from '../operation.ts';
import { CANCELLED, type Uploaded } from '../records.ts';
import { salesOf } from '../salesBook.ts';

/** So many days back she is told of visits. */
const VISITS_SINCE = 30;
/**
 * Cut off after sorting, so the latest ones stay.
 */
const MOST_VISITS = 10;

const money = (value: number): number => round(value, 2);

export default operations(({ masterData, now, records }) => {
  /** The last one of a customer, whoever has made it: today's, or what the company remembers. */
  const lastOf = (kind: DocumentKind, customerId: string | undefined) =>
    rememberedDocuments(daysFrom(now())).find(
      (one) => one.kind === kind && String(one.CustomerID) === customerId,
    );
  // The column names are built from `start`: 'Receipt' reads bfruReceiptHeader, ReceiptStatusID
  // and ReceiptDate. No owner is given to `rows`, so it does not matter which salesman has
  // uploaded the document. Without a match the result is undefined, and the callers turn to
  // `lastOf`.
  const uploadedLast = async (start: 'Invoice' | 'Receipt', customerId: string | undefined) =>
    (await records)
      .rows(`bfru${start}Header`)
      .filter((row) => String(row.CustomerID) === customerId && row[`${start}StatusID`] !== CANCELLED)
      .sort((a, b) => String(a[`${start}Date`]).localeCompare(String(b[`${start}Date`])))
      .at(-1);

  // Rounding comes before the filter, so that a remainder such as 0.004 becomes 0 and the invoice
  // counts as paid.
  const openInvoicesOf = async (owner: Owner, customerId: string | undefined) =>
    tableOf<InvoiceAging>(await masterData(owner), 'bfrdInvoiceAging')
      .filter(({ CustomerID }) => String(CustomerID) === customerId)
      .map((one) => ({ ...one, RemainingVal: money(leftToPay(one)) }))
      .filter(({ RemainingVal }) => RemainingVal > 0);

  /** So many pieces of each item stood on his last invoice. */
  const lastSold = (customerId: string | undefined) =>
    (lastOf('Invoice', customerId)?.lines ?? []).map(({ InvoiceItemQty: ItemQty, ItemID }) => ({
      ItemID,
      ItemQty,
    }));

  // An uploaded invoice goes before a remembered one. The reply has a row for each line with the
  // header repeated in it, so an invoice without lines gives an empty list.
  const lastInvoice: Operation = async ({ customerid }) => {
    const header = await uploadedLast('Invoice', customerid);
    if (header) {
      // The number alone is not enough to find the lines: the type must match too.
      const isOfIt = (row: Uploaded): boolean =>
        row.InvoiceType === header.InvoiceType && row.InvoiceNumber === header.InvoiceNumber;
      const lines = (await records).rows('bfruInvoiceDetail').filter(isOfIt);
      // The header is spread last, so its value wins where both have a column of the same name.
      return { success: true, data: lines.map((line) => ({ ...line, ...header })) };
    }
    // The empty defaults turn a customer without any known invoice into an empty list instead of
    // an error.
    const { invoice, lines = [] } = lastOf('Invoice', customerid) ?? {};
    return { success: true, data: lines.map((line) => ({ ...line, ...invoice })) };
  };

  return {
    SurveyLastInvoice: lastInvoice,
    SurveyCustomerLastVoucher: lastInvoice,
    SurveyLastReceipt: async ({ customerid }) => {
      const uploaded = await uploadedLast('Receipt', customerid);
      if (uploaded) return { success: true, data: [uploaded] };
      // The remembered documents call a receipt 'Collection', and their fields are renamed here to
      // those of an uploaded one.
      const known = lastOf('Collection', customerid);
      const told = known && {
        ReceiptNumber: known.number,
        ReceiptDate: known.date,
        ReceiptTotalVal: known.value,
      };
      return { success: true, data: told ? [told] : [] };
    },
    SurveyLastVisit: async ({ customerid }) => {
      const book = await records;
      // From 30 days ago up to today.
      const period = { from: addDays(now(), -VISITS_SINCE), to: now() };
      // The sales are kept for each salesman apart, so all of them are asked, and each visit is
      // marked with who made it.
      const visits = salesmen.flatMap((salesman) =>
        salesOf(book, salesman.OwnerID, period, now())
          .visits.filter(({ CustomerID }) => String(CustomerID) === customerid)
          .map(({ date: VisitDate }) => ({
            VisitDate,
            OwnerID: salesman.OwnerID,
            ...inLan('OwnerDesc', nameOf(salesman)),
          })),
      );
      // The visits come grouped by salesman. Without sorting them, newest first, the cut below
      // would favour the first salesmen in the list.
      const latest = visits.sort((a, b) => b.VisitDate.localeCompare(a.VisitDate));
      return { success: true, data: latest.slice(0, MOST_VISITS) };
    },
    // The invoices go into `data1` here, and not into `data` as in the other replies.
    SurveyCustomerOutstanding: async ({ customerid }, owner) => ({
      success: true,
      data1: await openInvoicesOf(owner, customerid),
    }),
    // Sums the amounts that are already rounded, and rounds once more because adding decimals
    // brings small errors back.
    SurveyCustomerBalance: async ({ customerid }, owner) => {
      const open = await openInvoicesOf(owner, customerid);
      return { success: true, data: [{ CustomerBalance: money(sumOf(open, (one) => one.RemainingVal)) }] };
    },
    SurveyLastDist: ({ customerid }) => ({ success: true, data: lastSold(customerid) }),
    SurveyLastDistCategory: ({ customerid, distributionitemcategorylevel }) => {
      const sold = new Map<number, number>();
      // Adds up by group: 3 pieces of one item and 5 of another in the same category make one row
      // of 8.
      for (const { ItemID, ItemQty } of lastSold(customerid)) {
        const category = categoryOf(ItemID);
        // Needs every category to belong to a department; the lookup fails for an item outside
        // them.
        const department = DEPARTMENTS.find(({ categories }) => categories.includes(category))!.id;
        // '1' asks for departments, and any other value for the categories below them.
        const id = distributionitemcategorylevel === '1' ? department : category;
        sold.set(id, (sold.get(id) ?? 0) + ItemQty);
      }
      return {
        success: true,
        data: [...sold].map(([ItemCategoryID, ItemQty]) => ({ ItemCategoryID, ItemQty })),
      };
    },
    SurveyOwnerInRoute: () => ({ success: true, data: salesmen }),
    /** The `ownerId` is that of the salesman. */
    SurveyVanAudit: async ({ ownerid }) => {
      const id = Number(ownerid);
      // An unknown id, or a text that is no number, gives an empty list before any data is fetched
      // for it.
      if (!salesmen.some(({ OwnerID }) => OwnerID === id)) return { success: true, data: [] };
      const role = roleOfOwner(id) ?? 'colleague';
      // The data is fetched as the salesman and not as the supervisor who asks, because the stock
      // wanted is that of his van.
      const stock = tableOf<OwnerItemQty>(await masterData({ id, role }), 'bfrdOwnerItemQty');
      // An item that is not in the catalogue counts as worth 0.
      const priceOf = (ItemID: number): number => items.find((one) => one.ItemID === ItemID)?.price ?? 0;
      // The period begins and ends now, so it covers today alone.
      const today = salesOf(await records, id, { from: now(), to: now() }, now()).vouchers;
      const worth = (type: number): number =>
        money(
          sumOf(
            today.filter((one) => one.type === type),
            ({ total }) => total,
          ),
        );
      // Of invoices worth 500 and receipts of 200, 300 are outstanding. Receipts of 700 would give
      // -200, which is shown as 0, since older debts may be collected today.
      return {
        success: true,
        data: [
          {
            CashOnHand: worth(VOUCHER.receipt),
            Outstanding: Math.max(0, money(worth(VOUCHER.invoice) - worth(VOUCHER.receipt))),
            VanStock: money(sumOf(stock, (one) => one.OwnerItemQty * priceOf(one.ItemID))),
          },
        ],
      };
    },
  };
});
