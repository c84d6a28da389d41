/*
 * Offers a key to change a voucher while `isAsQuoted` holds for it, and hands the tap to
 * `editQuotation`.
 */
import { isAsQuoted } from '../../model/quotations/quotation.ts';
import type { VoucherAction } from '../actions.ts';
import { editQuotation } from '../quotations/editQuotation.ts';

const edit: VoucherAction = {
  key: 'isPriceQuotationEditable',
  icon: 'edit',
  text: ['Change', 'تغيير', 'Modifier'],
  isOffered: ({ voucher }) => isAsQuoted(voucher),
  tap: editQuotation,
};
export default edit;
