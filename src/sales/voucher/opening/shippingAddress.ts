/*
 * Holds back a voucher whose customer has no address on record, but only where needsAddress finds
 * that its kind and terms call for one.
 */
import { messages } from '../../../base/translations.ts';
import type { Check } from '../../../ui/asking/agree.ts';
import { needsAddress } from '../../model/shipping.ts';
import type { InvoiceController } from '../InvoiceController.ts';

messages({
  NoDefinedShippingAddress: [
    'The customer has no shipping address',
    'لا يوجد عنوان تسليم لهذا العميل',
    "Le client n'a pas d'adresse de livraison",
  ],
  'NoDefinedShippingAddress.more': [
    'The company has to add one before you can invoice him.',
    'يجب أن تضيفه الشركة قبل أن تصدر له فاتورة.',
    "L'entreprise doit en ajouter une avant que vous puissiez le facturer.",
  ],
});

/**
 * The length is tested first, so needsAddress is asked only when the list is empty. A single
 * address is enough to pass.
 */
const hasAddress: Check<InvoiceController> = ({ app, context, voucher: { kind, terms } }) =>
  context.addresses.length === 0 && needsAddress(app, kind, terms)
    ? { message: 'NoDefinedShippingAddress' }
    : undefined;
export default hasAddress;
