/** Counts with their words, and why a quantity cannot be taken. */
import { messages } from '../../../base/translations.ts';

messages({
  itemCount: ['{0|1 item|# items}', '{0|صنف واحد|صنفان|# أصناف|# صنفًا|# صنف}', '{0|# article|# articles}'],
  // Beside a number
  pointUnit: ['{0|point|points}', '{0|نقطة|نقطة|نقاط|نقطة}', '{0|point|points}'],
  dayUnit: ['{0|day|days}', '{0|يوم|يوم|أيام|يومًا|يوم}', '{0|jour|jours}'],

  ItemIsBlock: [
    '{1} ({0}) has no price for this customer',
    '{1} ({0}) ليس له سعر لهذا العميل',
    "{1} ({0}) n'a pas de prix pour ce client",
  ],
  QtyOverVan: ['Too much: the van has {0}', 'في الشاحنة {0} فقط', 'Trop : le véhicule en a {0}'],
  BatchExists: ['This one is there already', 'هذه موجودة مسبقًا', 'Celui-ci existe déjà'],
  'BatchExists.more': [
    'Give it another number, date or status.',
    'اختر رقمًا أو تاريخًا أو حالة أخرى.',
    'Donnez-lui un autre numéro, une autre date ou un autre état.',
  ],
  OutdatedQtys: [
    'The company could not be asked. Its quantities may be out of date.',
    'تعذّر الاتصال بالشركة. قد تكون كمياتها قديمة.',
    "L'entreprise n'a pas répondu. Ses quantités peuvent être dépassées.",
  ],
});
