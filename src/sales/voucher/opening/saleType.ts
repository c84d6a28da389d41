/** The order that is delivered says how it is paid, and the salesman may have no right to sell in that way. */
import type { Check } from '../../../ui/asking/agree.ts';
import type { InvoiceController } from '../InvoiceController.ts';

const maySellSo: Check<InvoiceController> = ({ context, voucher: { header, kind } }) =>
  kind.parts[0] === 'Invoice' && !context.saleTypes.includes(header.invoiceType)
    ? { message: 'NoPrivilegeToAccess' }
    : undefined;
export default maySellSo;
