/** Goods that came back, alone or together with an invoice. */
import { texts } from '../../base/translations.ts';
import { savedKind } from '../../documents/saved/savedKind.ts';
import { goodsLook } from '../goodsLook.ts';
import { noteState, voucherRows } from '../voucherRows.ts';

/** An invoice has sold the goods to their customer again. */
const { reversed } = texts({ reversed: ['reversed', 'عُكس', 'rendu au client'] });

/**
 * IsReversed holds only while the invoice of the reversal has status 'A'; with any other status
 * the return reads as before. ReturnType and ReturnNumber have no alias in the subquery, so they
 * reach the outer row only as long as the joined tables have no columns of those names.
 */
export default savedKind({
  lists: ['sales'],
  codes: ['RETURN'],
  rows: voucherRows(
    'bfruReturnHeader',
    'Return',
    `IsDeliveryNote, _InvoiceType AS InvType, _InvoiceNumber AS InvNumber, DocumentNumber,
    EXISTS (SELECT 1 FROM bfruReversalVoucher r JOIN bfruInvoiceHeader i ON i.InvoiceType = r.InvoiceType AND i.InvoiceNumber = r.InvoiceNumber
      WHERE r.VoucherType = ReturnType AND r.VoucherNumber = ReturnNumber AND i.InvoiceStatusID = 'A') AS IsReversed`,
  ),
  tells: [
    'VoucherValue',
    'LineOfBusinessID',
    'IsDeliveryNote',
    'IsReversed',
    'InvType',
    'InvNumber',
    'DocumentNumber',
  ],
  party: 'customer',
  isTaxed: true,
  // The reversal goes first: a row with both IsReversed and IsDeliveryNote is told as reversed,
  // and noteState is not asked.
  state: (document) => (document.IsReversed ? reversed : noteState(document)),
  look: goodsLook('Return', 'ReturnHeader', 'ReturnDetail'),
  // Credit notes borrow this function, so a change here reaches their panel too. A null or empty
  // InvNumber gives 'R'.
  view: ({ core }, { InvNumber, VoucherNumber, VoucherType }) =>
    core.addPanel('sales-viewreturn', {
      ReturnType: VoucherType,
      ReturnNumber: VoucherNumber,
      featureCode: InvNumber ? 'IR' : 'R',
    }),
  cancel: { operation: 'XRETURN', isApproved: true, isAfterUpload: true },
});
