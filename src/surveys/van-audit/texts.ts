/*
 * Registers two dialogs of the van audit by message name and exports the labels of its pages. Each
 * entry holds one text in English, Arabic and French, in that order, so a new entry needs all
 * three in the same places. The view looks figures up with texts[name], which is why some keys are
 * spelled exactly like the names of the figures.
 */
import { messages, texts } from '../../base/translations.ts';

// {0} marks where a value is put in. Each language has it at a different place in the sentence, so
// a translation may move it but has to keep it.
messages({
  CancelVanAudit: [
    'Leave without saving the audit?',
    'هل تريد الخروج دون حفظ التدقيق؟',
    'Quitter sans enregistrer le contrôle ?',
  ],
  NoVanAudit: [
    "The company has no figures of {0}'s van",
    'لا تملك الشركة أرقامًا عن شاحنة {0}',
    "L'entreprise n'a pas de chiffres sur le véhicule de {0}",
  ],
  'NoVanAudit.more': [
    'You can still type what you count.',
    'يمكنك إدخال ما تعدّه على أي حال.',
    'Vous pouvez quand même saisir ce que vous comptez.',
  ],
});

/**
 * ofAll takes two numbers: with 2 salesmen audited out of 5 it reads "2 of 5 audited".
 */
export default texts({
  vans: ['Whose van do you audit?', 'شاحنة من تدقّق؟', 'Quel véhicule contrôlez-vous ?'],
  ofAll: ['{0} of {1} audited', 'تم تدقيق {0} من {1}', '{0} contrôlés sur {1}'],
  audited: ['Audited', 'تم التدقيق', 'Contrôlé'],
  told: ["In the company's books", 'في سجلات الشركة', "Dans les comptes de l'entreprise"],
  counted: ['What you count', 'ما تعدّه', 'Ce que vous comptez'],
  save: ['Save', 'حفظ', 'Enregistrer'],
  savedToday: [
    'Saved today. Your company does not let you change what you counted.',
    'حُفظ اليوم. لا تسمح شركتك بتغيير ما عددته.',
    "Enregistré aujourd'hui. Votre entreprise ne permet pas de modifier ce que vous avez compté.",
  ],

  CashOnHand: ['Cash', 'النقد', 'Espèces'],
  UDOutstanding: ['Money not banked yet', 'مبالغ لم تودع بعد', 'Argent pas encore déposé'],
  VanStock: ['Goods in the van', 'بضاعة الشاحنة', 'Marchandises du véhicule'],
  NotLoadedInv: ['Invoices not loaded yet', 'فواتير لم تُحمّل بعد', 'Factures non chargées'],
  Outstanding: ['Open invoices', 'الفواتير المستحقة', 'Factures ouvertes'],
  Damaged: ['Damaged and expired goods', 'بضاعة تالفة ومنتهية', 'Produits abîmés et périmés'],
  CreditNote: ['Credit notes', 'إشعارات دائنة', 'Avoirs'],

  // The same on the keypad, where there is little room
  notBanked: ['Not banked', 'لم يودع', 'Non déposé'],
  notLoaded: ['Not loaded', 'لم تُحمّل', 'Non chargées'],
  damaged: ['Damaged', 'تالف', 'Abîmés'],
});
