/** Goods that come back from several invoices may have come back to a colleague meanwhile: the company has the last word. */
import { messages } from '../../../../base/translations.ts';
import { tellWhy } from '../../../../data/outcomes.ts';
import type { Check } from '../../../../ui/asking/agree.ts';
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

const isAvailable: Check<Draft> = (draft) => {
  const { kind, totals } = draft.voucher;
  const isAsked = kind.isMultiInvoiceReturn && !confirmed.has(totals) && itemsOf(draft).length > 0;
  return isAsked ? { message: 'Loading', fetch: () => confirm(draft) } : undefined;
};
export default isAvailable;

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
