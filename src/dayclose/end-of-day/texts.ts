/*
 * Registers what the salesman reads when his day cannot be closed, needs an approval or is over;
 * `endDay.ts` imports it for this effect alone and refers to the texts by key.
 */
import { messages } from '../../base/translations.ts';

// The languages stand in the order English, Arabic, French. A key with `.more` adds a second text
// to the key before the dot. `EODWithRejectedZATCAVouchers` serves both the refusal and the
// question to a supervisor, whereas delivery notes have a key for each.
messages({
  EODNotAllowedDN: [
    'Delivery notes still have to become invoices',
    'لا تزال هناك سندات تسليم لم تتحول إلى فواتير',
    'Des bons de livraison ne sont pas encore facturés',
  ],
  'EODNotAllowedDN.more': ['Convert them first.', 'حوّلها أولًا.', "Convertissez-les d'abord."],
  EODNotAllowedDNACMessage: [
    'End the day with delivery notes that are not invoiced',
    'إنهاء اليوم مع سندات تسليم غير مفوترة',
    'Finir la journée avec des bons de livraison non facturés',
  ],
  MustDoStocktaking: [
    'End the day without a stocktaking',
    'إنهاء اليوم بدون جرد',
    'Finir la journée sans inventaire',
  ],
  'MustDoStocktaking.more': [
    'Your company wants the van counted first.',
    'تطلب شركتك جرد الشاحنة أولًا.',
    "Votre entreprise demande d'abord l'inventaire du véhicule.",
  ],
  EODWithRejectedZATCAVouchers: [
    'The tax authority has rejected invoices of today',
    'رفضت هيئة الضرائب فواتير من اليوم',
    "L'administration fiscale a rejeté des factures du jour",
  ],
  'EODWithRejectedZATCAVouchers.more': [
    'They have to be corrected or cancelled before the day ends.',
    'يجب تصحيحها أو إلغاؤها قبل إنهاء اليوم.',
    'Corrigez-les ou annulez-les avant de finir la journée.',
  ],

  dayIsClosed: ['That was your day', 'انتهى يومك', 'Votre journée est finie'],
  'dayIsClosed.more': [
    'Your company has all your documents.',
    'استلمت شركتك كل مستنداتك.',
    'Votre entreprise a tous vos documents.',
  ],
});
