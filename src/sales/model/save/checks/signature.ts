/** Some documents the customer signs before they count: the company says which. A free invoice is never signed. */
import type { Check } from '../../../../ui/asking/agree.ts';
import type { Draft } from '../draft.ts';
import { contentsOf, isSigned } from '../signature.ts';
import type { DocumentRole } from '../voucherDocuments.ts';
import { documentTitle } from '../voucherDocuments.ts';

/**
 * Holds up saving while a document in the draft asks for a signature and the voucher is not
 * signed. The objection's `fetch` opens the signature panel and puts the result on the voucher.
 */
const SIGNED: readonly DocumentRole[] = ['invoice', 'return', 'order'];

/**
 * One such document is enough. A free invoice does not count, but a return or an order made along
 * with it still does.
 */
const needsSignature = ({ stamp: { numbers }, voucher: { header } }: Draft): boolean =>
  SIGNED.some(
    (role) =>
      numbers[role]?.UseDigitalSignature === 1 &&
      !(role === 'invoice' && header.invoiceType === 'freeInvoice'),
  );

const hasSigned: Check<Draft> = (draft) =>
  needsSignature(draft) && !isSigned(draft.voucher)
    ? { message: 'Loading', fetch: () => sign(draft) }
    : undefined;
export default hasSigned;

async function sign(draft: Draft): Promise<boolean> {
  const { app, voucher } = draft;
  const signed = await app.core.addPanelModal('core-signature', {
    confirmMessage: 'ConfirmVoucher',
    confirmValue: documentTitle(draft),
  });
  // The contents are taken after the panel has closed and kept with the signature, which ties it
  // to what was signed.
  if (signed) voucher.change({ signature: { ...signed, signedFor: contentsOf(voucher) } });
  return signed !== undefined;
}
