/** A code that is sent to the customer's phone: to confirm a document, or to pay for it. */
import { messages } from '../../../base/translations.ts';

messages({
  emptyCustomerMobileNumber: [
    'The customer has no mobile number',
    'لا يوجد رقم جوال للعميل',
    "Le client n'a pas de numéro de mobile",
  ],
});
