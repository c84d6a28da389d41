/** What the company wants to know of every voucher is asked for before the summary, once it is missing. */
import { messages } from '../../../base/translations.ts';
import type { Check } from '../../../ui/asking/agree.ts';
import { mustHaveAddress } from '../../model/shipping.ts';
import type { InvoiceController } from '../InvoiceController.ts';
import { askOptions } from '../options.ts';

messages({
  SelectShippingAddressContinue: [
    'Where are the goods to be delivered?',
    'إلى أين تُسلَّم البضاعة؟',
    'Où livrer les marchandises ?',
  ],
  'SelectShippingAddressContinue.yes': ['Choose the address', 'اختيار العنوان', "Choisir l'adresse"],
  OrderClosingDateNotSet: [
    'Until when is the order to be delivered?',
    'حتى أي تاريخ يجب تسليم الطلبية؟',
    "Jusqu'à quand livrer la commande ?",
  ],
  'OrderClosingDateNotSet.yes': ['Set the date', 'تحديد التاريخ', 'Fixer la date'],
  FillReferenceInvoice: [
    'With which invoice were the goods sold?',
    'بأي فاتورة بيعت البضاعة؟',
    'Avec quelle facture les marchandises ont-elles été vendues ?',
  ],
  'FillReferenceInvoice.yes': ['Enter its number', 'إدخال الرقم', 'Saisir son numéro'],
});

/**
 * Makes a check out of a question and a test for what is missing. The test runs whenever the check
 * does, so an answer that has been filled in silences the question on the next pass. The message
 * is both the objection and the key of the question shown.
 */
const asked =
  (message: string, isMissing: (screen: InvoiceController) => boolean): Check<InvoiceController> =>
  (screen) =>
    isMissing(screen)
      ? {
          message,
          // Anything but a plain yes ends in false, and the options are not opened. After a yes,
          // what `askOptions` answers decides.
          fetch: async () => (await screen.core.showConfirmMessage(message)) === true && askOptions(screen),
        }
      : undefined;

/** The value of `returnFromInvoiceReference` with which a return needs no invoice. */
const NEEDS_NONE = 2;

/**
 * The order counts: the address is asked for before the closing date, and the invoice number last.
 */
export default [
  asked('SelectShippingAddressContinue', ({ app, context, voucher: { header, kind, terms } }) => {
    // An address that is no longer in the customer's list counts as missing, even if the header
    // still has its ID. A customer without any addresses is not asked, since there would be
    // nothing to choose from.
    const isKnown = context.addresses.some((one) => one.ShippingAddressID === header.ShippingAddressID);
    return context.addresses.length > 0 && !isKnown && mustHaveAddress(app, kind, terms);
  }),
  asked(
    'OrderClosingDateNotSet',
    ({ tolka, voucher: { header, kind } }) =>
      kind.hasClosingDate &&
      !header.OrderClosingDate &&
      tolka.getSetting('ClosingDateInOrderTaking', 0) === 1,
  ),
  asked(
    'FillReferenceInvoice',
    ({ tolka, voucher: { filled, header, kind, rfi } }) =>
      kind.needsReference &&
      !rfi &&
      !header.ReferenceInvoice &&
      filled.some(({ ReturnTotalQty, rfmi }) => ReturnTotalQty > 0 && !rfmi) &&
      tolka.isEInvoicing() &&
      tolka.getSetting('returnFromInvoiceReference', 0) !== NEEDS_NONE,
  ),
];
