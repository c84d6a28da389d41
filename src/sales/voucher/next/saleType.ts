/** A voucher may have begun on credit, and what is free needs a reason. */
import { messages } from '../../../base/translations.ts';
import type { Check } from '../../../ui/asking/agree.ts';
import { creditChecks } from '../../model/customer/creditChecks.ts';
import type { InvoiceController } from '../InvoiceController.ts';

messages({
  FreeInvoiceReason: ['Why is it free?', 'ما سبب المجانية؟', 'Pourquoi est-ce gratuit ?'],
});

/**
 * Also the default below: a customer for whom nothing is set has to give a reason.
 */
const MUST_TELL = 1;

/**
 * The reason is kept in `Notes` of the header, so a note that is there already, whatever it says,
 * counts as one.
 */
const isReasoned: Check<InvoiceController> = ({ core, tolka, voucher }) => {
  const { header, kind, terms } = voucher;
  const mode = tolka.getCustomerSetting('MustSelectFreeInvoiceReason', terms.CustomerID, MUST_TELL);
  if (!kind.hasSaleTypes || header.invoiceType !== 'freeInvoice' || mode !== MUST_TELL || header.Notes)
    return undefined;
  return {
    message: 'FreeInvoiceReason',
    fetch: async () => {
      const Notes = await core.showInput('FreeInvoiceReason', {
        inputLabelText: core.getText('FreeInvoiceReason'),
        inputMinLength: 2,
        inputMaxLength: 200,
      });
      // The note is stored before the check answers, so the next pass finds it. Closing the input
      // without a text changes nothing and holds the voucher back.
      if (Notes) voucher.change({ Notes });
      return Boolean(Notes);
    },
  };
};

/**
 * Credit matters for goods that are sold: a voucher with returns alone has an `InvoiceTotalQty` of
 * 0 and skips these checks.
 */
const onCredit =
  (check: (typeof creditChecks)[number]): Check<InvoiceController> =>
  (screen) =>
    screen.voucher.header.invoiceType === 'creditInvoice' && screen.voucher.totals.InvoiceTotalQty > 0
      ? check(screen)
      : undefined;

export default [...creditChecks.map(onCredit), isReasoned];
