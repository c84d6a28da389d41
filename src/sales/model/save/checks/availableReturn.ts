/** Goods that come back from several invoices may have come back to a colleague meanwhile: the company has the last word. */
import { messages } from '../../../../base/texts.ts';
import { tellWhy } from '../../../companyAnswers.ts';
import type { Check } from '../../asking.ts';
import type { Totals } from '../../totals.ts';
import type { Draft } from '../saveVoucher.ts';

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
});

/** What was confirmed holds until something else is entered. */
const confirmed = new WeakSet<Totals>();

const isAvailable: Check<Draft> = (draft) =>
  draft.voucher.kind.isMultiInvoiceReturn && !confirmed.has(draft.voucher.totals)
    ? { message: 'Loading', fetch: () => confirm(draft) }
    : undefined;
export default isAvailable;

async function confirm({ app: { core, sync }, voucher }: Draft): Promise<boolean> {
  const returnItems = voucher.filled.flatMap(({ Return }) =>
    Return.sales.map(({ ItemID, InvoiceID, ItemQty }) => ({ ItemID, ItemQty, InvoiceID })),
  );
  const asked = await sync.request<{ data?: { ItemID: number }[] }>(
    'ConfirmAvailableItemForReturnValidation',
    { customerId: voucher.terms.CustomerID, returnItems: JSON.stringify(returnItems) },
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
