/** Why a quantity cannot be taken. */
import { messages } from '../../../base/texts.ts';

messages({
  QtyOverVan: [
    'There is less of it on the van',
    'الكمية المتوفرة في الشاحنة أقل',
    'Il y en a moins dans le véhicule',
  ],
});
