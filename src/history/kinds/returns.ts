/** Goods that came back, alone or together with an invoice. */
import { savedKind } from '../../documents/saved/savedKind.ts';
import { goodsLook } from '../goodsLook.ts';
import { noteState, voucherRows } from '../voucherRows.ts';

export default savedKind({
  lists: ['sales'],
  codes: ['RETURN'],
  rows: voucherRows(
    'bfruReturnHeader',
    'Return',
    'IsDeliveryNote, _InvoiceType AS InvType, _InvoiceNumber AS InvNumber, DocumentNumber',
  ),
  tells: [
    ...(['VoucherValue', 'LineOfBusinessID', 'IsDeliveryNote', 'InvType', 'InvNumber'] as const),
    'DocumentNumber',
  ],
  party: 'customer',
  isTaxed: true,
  state: noteState,
  look: goodsLook('Return', 'ReturnHeader', 'ReturnDetail'),
  view: ({ core }, { InvNumber, VoucherNumber, VoucherType }) =>
    core.addPanel('sales-viewreturn', {
      ReturnType: VoucherType,
      ReturnNumber: VoucherNumber,
      featureCode: InvNumber ? 'IR' : 'R',
    }),
  cancel: { operation: 'XRETURN', isApproved: true },
});
