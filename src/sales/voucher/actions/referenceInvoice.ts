/** The invoice that the tax authority wants to know of is looked up, not typed. */
import { texts } from '../../../base/translations.ts';
import type { VoucherAction } from '../actions.ts';

const { soldWith } = texts({ soldWith: ['Sold with', 'فاتورة البيع', 'Facture de vente'] });

const referenceInvoice: VoucherAction = {
  key: 'ReferenceInvoice',
  icon: 'invoice',
  text: soldWith,
  isOn: ({ voucher }) => Boolean(voucher.header.ReferenceInvoice),
  isOffered: ({ tolka, voucher: { kind, rfi } }) => kind.needsReference && !rfi && tolka.isEInvoicing(),
  async tap({ core, customerData, voucher }) {
    const invoice = await core.addPanelModal('sales-invoicepicking', { customerData });
    if (invoice) voucher.change({ ReferenceInvoice: invoice.InvoiceHeader.InvoiceNumber });
  },
};
export default referenceInvoice;
