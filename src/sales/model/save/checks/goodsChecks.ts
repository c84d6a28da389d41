/** What is on a voucher has to be in order before it is saved: its goods, what they are worth, and what promotions give on them. */
import { sumOf } from '../../../../base/arrays.ts';
import { messages } from '../../../../base/translations.ts';
import { tellWhy } from '../../../../data/outcomes.ts';
import type { ProOutput } from '../../../../data/tables/promotions.ts';
import { byItem } from '../../../../documents/places.ts';
import type { Check } from '../../../../ui/asking/agree.ts';
import type { Totals } from '../../computeVoucher.ts';
import type { Line } from '../../lines.ts';
import { sellsOnline } from '../../onlineSales.ts';
import { PRICED_PARTS } from '../../voucherKinds.ts';
import type { Draft } from '../draft.ts';

messages({
  NotAvailableQty: [
    '{1} ({0}) cannot come back any more',
    'لم يعد بالإمكان إرجاع {1} ({0})',
    '{1} ({0}) ne peut plus être retourné',
  ],
  ReturnNotConfirmed: [
    'The company has not confirmed this return',
    'لم تؤكد الشركة هذا المرتجع',
    "L'entreprise n'a pas confirmé ce retour",
  ],
  ReturnRequest: [
    'The customer wants to give goods back',
    'يريد العميل إعادة بضاعة',
    'Le client veut rendre des marchandises',
  ],
  ProDetailNotMatch: [
    'The promotions do not fit the items any more',
    'العروض لم تعد مطابقة للأصناف',
    'Les promotions ne correspondent plus aux articles',
  ],
  'ProDetailNotMatch.more': [
    'Go back to the items and on again, so that they are calculated anew.',
    'ارجع إلى الأصناف ثم تابع ليُعاد احتسابها.',
    'Revenez aux articles puis continuez pour les recalculer.',
  ],
});

/** An order without a value is a slip, unless it is free or the company takes it all the same. */
export const isWorthSomething: Check<Draft> = ({ app, voucher }) => {
  const { header, kind, totals } = voucher;
  const isTaken =
    !kind.hasBasket ||
    header.orderType === 'freeOrder' ||
    totals.OrderItemTotalVal !== 0 ||
    app.tolka.getSetting('AllowZeroValueOrders', 0) !== 0;
  return isTaken ? undefined : { message: 'TotalOrderLessThanZero' };
};

/** Who sells from the warehouse sells something: it hears of nothing else. */
export const isSomethingSold: Check<Draft> = ({ voucher }) => {
  const { InvoiceItemOrderedQty, InvoiceItemQty, InvoiceItemTotalVal } = voucher.totals;
  return sellsOnline(voucher) && InvoiceItemTotalVal + InvoiceItemOrderedQty + InvoiceItemQty === 0
    ? { message: 'InsertInvoiceItem' }
    : undefined;
};

/** Promotions can take off more than an item costs. On an invoice other goods may make up for that. */
export const isNothingNegative: Check<Draft> = ({ app, voucher: { filled, kind, totals } }) => {
  const line = filled.find(
    ({ InvoiceItemTotalVal, OrderItemTotalVal, ReturnItemTotalVal }) =>
      ReturnItemTotalVal < 0 ||
      (kind.hasBasket && OrderItemTotalVal < 0) ||
      (totals.InvoiceItemTotalVal < 0 && InvoiceItemTotalVal < 0),
  );
  return line && { message: 'InvalidItemTotalVal', params: [app.core.lan(line, 'ItemName')] };
};

/** What was confirmed holds until something else is entered. */
const confirmed = new WeakSet<Totals>();

/** Goods that come back from several invoices may have come back to a colleague meanwhile: the company has the last word. */
export const isReturnAvailable: Check<Draft> = (draft) => {
  const { kind, totals } = draft.voucher;
  const isAsked = kind.isMultiInvoiceReturn && !confirmed.has(totals) && itemsOf(draft).length > 0;
  return isAsked ? { message: 'Loading', fetch: () => confirm(draft) } : undefined;
};

/** What was sold here since the last download is known to nobody else. */
const itemsOf = ({ voucher }: Draft) =>
  voucher.filled
    .flatMap(({ Return }) => Return.sales)
    .filter(({ InvoiceID }) => InvoiceID > 0)
    .map(({ ItemID, InvoiceID, ItemQty }) => ({ ItemID, ItemQty, InvoiceID }));

async function confirm(draft: Draft): Promise<boolean> {
  const { app, voucher } = draft;
  const { core, sync } = app;
  const asked = await sync.request<{ data?: { ItemID: number }[] }>(
    'ConfirmAvailableItemForReturnValidation',
    { customerId: voucher.terms.CustomerID, returnItems: JSON.stringify(itemsOf(draft)) },
    { standard: ['hhVersion', 'dbVersion', 'companyId', 'ownerId'] },
  );
  const refused = asked.ok ? (asked.reply.data ?? []) : [];
  const gone = voucher.line(refused[0]?.ItemID ?? 0);
  if (gone) await core.showMessage('NotAvailableQty', [gone.ItemNumber, core.lan(gone, 'ItemName')]);
  else if (asked.ok && refused.length === 0) confirmed.add(voucher.totals);
  else if (asked.ok || asked.reason === 'refused') await core.showMessage('ReturnNotConfirmed');
  else await tellWhy(core, asked);
  return asked.ok && refused.length === 0;
}

/** Who asks to give goods back says why. */
export const isReasoned: Check<Draft> = ({ approvals, stamp, voucher }) =>
  voucher.kind.isReturnRequest && stamp.numbers.return && !approvals.hasReasons('ReturnRequest')
    ? {
        message: 'ReturnRequest',
        fetch: async () => (await approvals.askReasons('ReturnRequest')) !== undefined,
      }
    : undefined;

/** The lines give exactly what the promotions have earned: goods item by item, and all discounts. */
export const promotionsMatch: Check<Draft> = ({ rows, voucher }) => {
  const { toMoney } = voucher.terms;
  const outputs = (rows.bfruProOutput ?? []) as ProOutput[];
  const onLine = (line: Line | undefined, field: 'ProQty' | 'ProDiscount' | 'CNDiscount') =>
    sumOf(PRICED_PARTS, (part) => line?.[part][field] ?? 0);
  const isGiven = ([ItemID, ofItem]: [number, readonly ProOutput[]]): boolean =>
    sumOf(ofItem, ({ TotalBonusQty }) => TotalBonusQty) === onLine(voucher.line(ItemID), 'ProQty');
  // What comes back may bear the discounts of what the customer keeps.
  const discounts = sumOf(outputs, ({ TotalDiscountVal }) => TotalDiscountVal);
  const onLines = voucher.filled.reduce(
    (sum, line) => sum + onLine(line, 'ProDiscount') + onLine(line, 'CNDiscount'),
    0,
  );
  const isMatching = [...byItem(outputs)].every(isGiven) && toMoney(discounts) === toMoney(onLines);
  return isMatching ? undefined : { message: 'ProDetailNotMatch' };
};

/** Every value fits its column, before anybody is charged. */
export const valuesFit: Check<Draft> = ({ app, rows }) => {
  const wrong = app.data.checkData(rows);
  return wrong && { message: 'CheckData', params: [wrong.columnName] };
};
