import { messages } from '../../base/translations.ts';

messages({
  EODNotAllowedDN: [
    'Delivery notes still have to become invoices',
    'لا تزال هناك سندات تسليم لم تتحول إلى فواتير',
    'Des bons de livraison ne sont pas encore facturés',
  ],
  'EODNotAllowedDN.more': [
    'Convert them first, then close the day.',
    'حوّلها أولًا، ثم أقفل اليوم.',
    "Convertissez-les d'abord, puis clôturez la journée.",
  ],
  EODNotAllowedDNACMessage: [
    'Close the day with delivery notes that are not invoiced',
    'إقفال اليوم مع سندات تسليم غير مفوترة',
    'Clôturer la journée avec des bons de livraison non facturés',
  ],
  MustDoStocktaking: [
    'Close the day without a stocktaking',
    'إقفال اليوم بدون جرد',
    'Clôturer la journée sans inventaire',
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
    'They have to be corrected or cancelled before the day is closed.',
    'يجب تصحيحها أو إلغاؤها قبل إقفال اليوم.',
    'Corrigez-les ou annulez-les avant de clôturer la journée.',
  ],

  dayIsClosed: ['Your day is closed', 'تم إقفال يومك', 'Votre journée est clôturée'],
  'dayIsClosed.more': [
    'Your company has all your documents.',
    'استلمت شركتك كل مستنداتك.',
    'Votre entreprise a tous vos documents.',
  ],
});
