/** Why a quantity cannot be taken. */
import { messages } from '../../../base/texts.ts';

messages({
  QtyOverVan: [
    'There is less of it on the van',
    'الكمية المتوفرة في الشاحنة أقل',
    'Il y en a moins dans le véhicule',
  ],
  OutdatedQtys: [
    'The company could not be asked. Its quantities may be out of date.',
    'تعذر الاتصال بالشركة. قد تكون كمياتها قديمة.',
    "La société n'a pas répondu. Ses quantités peuvent être dépassées.",
  ],
});
