/** A customer may have asked for the money of goods before they come back. Whoever takes them back is asked then: their money would be paid twice. */
import { sumOf } from '../../../base/arrays.ts';
import { messages } from '../../../base/translations.ts';
import { sql } from '../../../data/sql.ts';
import type { RequestedBefore } from '../../../data/tables/creditNoteRequests.ts';
import type { SlowCheck } from '../../../ui/asking/agree.ts';
import type { Line } from '../lines.ts';
import type { Draft } from '../save/draft.ts';
import type { Voucher } from '../Voucher.ts';
import { invoiceKeyOf } from './soldBefore.ts';

messages({
  RequestedBefore: [
    'The money for these goods was already requested\n{0}',
    'سبق طلب قيمة هذه البضاعة\n{0}',
    'La valeur de ces articles a déjà été demandée\n{0}',
  ],
  'RequestedBefore.more': [
    'If you take them back as well, the customer is paid twice.',
    'إذا أرجعتها أيضًا فسيحصل العميل على قيمتها مرتين.',
    'Si vous les reprenez aussi, le client est payé deux fois.',
  ],
  'RequestedBefore.yes': ['Take them back', 'إرجاع', 'Reprendre'],
});

type Requested = Pick<RequestedBefore, 'InvoiceID' | 'ItemID' | 'ItemCreditNoteRequestVal'>;

/** The requests of this device stand in the history of each invoice that it knows. */
const REQUESTED = sql<Requested, [invoiceIds: string]>`
  SELECT InvoiceID, ItemID, ItemCreditNoteRequestVal FROM bfrdInvoiceCreditNoteRequestHistory
    WHERE InvoiceID IN (SELECT value FROM json_each(?1))
  UNION ALL SELECT d.InvoiceID, d.ItemID, d.ItemCreditNoteRequestVal FROM bfruCreditNoteRequestItems d
    JOIN bfruCreditNoteRequest h
      ON h.CreditNoteRequestTypeID = d.CreditNoteRequestTypeID AND h.CreditNoteRequestNumber = d.CreditNoteRequestNumber
    WHERE d.InvoiceID IN (SELECT value FROM json_each(?1)) AND h.CreditNoteRequestStatusID <> 'C'
      AND d.InvoiceID NOT IN (SELECT InvoiceID FROM bfrdInvoiceCreditNoteRequestHistory)`;

/** Goods of an invoice that come back, what they bring, and what the customer has left to get back for all of this item there. */
interface GoodsBack {
  line: Line;
  InvoiceID: number;
  value: number;
  left: number;
}

function goodsBack({ filled, rfi }: Voucher): GoodsBack[] {
  return filled.flatMap((line): GoodsBack[] => {
    const { ItemID, Return, rfmi = [] } = line;
    if (rfi) {
      const sold = rfi.InvoiceDetail.filter((one) => one.ItemID === ItemID);
      const left = sumOf(sold, ({ InvoiceItemTotalVal }) => InvoiceItemTotalVal);
      return [{ line, InvoiceID: rfi.InvoiceHeader.InvoiceID, value: Return.ItemTotalVal, left }];
    }
    return Return.sales.map((part) => {
      const sale = rfmi.find((one) => invoiceKeyOf(one) === invoiceKeyOf(part));
      const value = part.worth.ItemTotalVal;
      return {
        line,
        InvoiceID: part.InvoiceID,
        value,
        left: (value * (sale ?? part).ItemQty) / part.ItemQty,
      };
    });
  });
}

/** What was meant all the same, of each voucher: the counter asks before the refund is counted, and the save not again. */
const meant = new WeakMap<Voucher, string>();

export const isPaidBackOnce: SlowCheck<Pick<Draft, 'app' | 'voucher'>> = async ({ app, voucher }) => {
  const back = voucher.kind.isReturnRequest ? [] : goodsBack(voucher);
  const known = back.filter(({ InvoiceID, value }) => InvoiceID > 0 && value > 0);
  if (known.length === 0) return undefined;
  const ids = JSON.stringify(known.map(({ InvoiceID }) => InvoiceID));
  const requests = await app.data.transaction((tx) => tx.getData(REQUESTED, ids));
  const told = voucher.rfi?.InvoiceCreditNoteRequestHistory ?? [];
  const twice = known.filter(({ InvoiceID, left, line, value }) => {
    const requestedOf = (some: readonly Requested[]) =>
      sumOf(some, (one) => (one.ItemID === line.ItemID ? one.ItemCreditNoteRequestVal : 0));
    const here = requests.filter((one) => one.InvoiceID === InvoiceID);
    // The company has received some of those that were made here.
    const requested = Math.max(requestedOf(here), requestedOf(told));
    return requested > 0 && app.utils.toMoney(value + requested - left) > 0;
  });
  const goods = JSON.stringify(twice.map(({ InvoiceID, line, value }) => [InvoiceID, line.ItemID, value]));
  if (twice.length === 0 || meant.get(voucher) === goods) return undefined;
  const names = [...new Set(twice.map(({ line }) => app.core.lan(line, 'ItemName')))];
  const ask = async () => {
    const isMeant = (await app.core.showConfirmMessage('RequestedBefore', [names.join('\n')])) === true;
    if (isMeant) meant.set(voucher, goods);
    return isMeant;
  };
  return { message: 'RequestedBefore', ask };
};
