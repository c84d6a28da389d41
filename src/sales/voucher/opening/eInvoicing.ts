/*
 * Registers the texts for a refused return and exports the check that raises them, which stops a
 * voucher from opening when its kind, electronic invoicing and the integration mode together rule
 * it out.
 */
import { messages } from '../../../base/translations.ts';
import type { Check } from '../../../ui/asking/agree.ts';
import type { InvoiceController } from '../InvoiceController.ts';

messages({
  NotAllowForJordanFotara: [
    'Electronic invoicing does not allow returns without their invoice',
    'نظام الفوترة لا يسمح بمرتجع دون فاتورته',
    'La facturation électronique exige la facture de chaque retour',
  ],
  'NotAllowForJordanFotara.more': [
    'Take the goods back against the invoice that they were sold with.',
    'أرجع البضاعة على الفاتورة التي بيعت بها.',
    "Reprenez les marchandises à partir de la facture d'origine.",
  ],
});

/** The value of `ZatcaIntegrationModeID` with which the tax authority of Jordan clears the invoices. */
const JORDAN = 3;

/**
 * All three conditions must hold. Without a `zatcaSetting` the mode is undefined, which is not 3,
 * so the voucher passes.
 */
const isCleared: Check<InvoiceController> = ({ tolka, voucher }) =>
  voucher.kind.isRefusedInJordan &&
  tolka.isEInvoicing() &&
  tolka.zatcaSetting?.ZatcaIntegrationModeID === JORDAN
    ? { message: 'NotAllowForJordanFotara' }
    : undefined;
export default isCleared;
