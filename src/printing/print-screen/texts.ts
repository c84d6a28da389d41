/*
 * Holds the wording of the print screen in English, Arabic and French, in that order: labels are
 * exported for callers to look up, while messages are registered by name when the module loads.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * `total` ends up on the paper itself, in the footer of `plainLayout`, and `paper` names the PDF
 * when a document has neither number nor type name.
 */
export default texts({
  title: ['Print preview', 'معاينة الطباعة', 'Aperçu avant impression'],
  print: ['Print', 'طباعة', 'Imprimer'],
  paper: ['Paper', 'مستند', 'Document'],
  share: ['Share', 'مشاركة', 'Partager'],
  zoom: ['Larger letters', 'تكبير الخط', 'Agrandir'],
  total: ['Total', 'الإجمالي', 'Total'],
});

// `PrintController` passes these keys as plain strings, two of them also in `NOT_TRIED`, so rename
// them together. `{0}` takes the document number: for 17, "17 may not be printed again".
messages({
  PrintCompleted: ['Printed', 'تمت الطباعة', 'Imprimé'],
  // It takes the place of what was told of the save.
  'PrintCompleted.more': ['{0}', '{0}', '{0}'],
  NoPrinter: ['You have no printer yet', 'ليست لديك طابعة بعد', "Vous n'avez pas encore d'imprimante"],
  'NoPrinter.more': [
    'The company gives you one, with the next synchronisation.',
    'تخصص لك الشركة طابعة مع المزامنة التالية.',
    "L'entreprise vous en attribue une à la prochaine synchronisation.",
  ],
  InvalidPrintLayout: [
    'The layout of this paper cannot be read',
    'تعذّرت قراءة تصميم هذا المستند',
    'Le modèle de ce document est illisible',
  ],
  'InvalidPrintLayout.more': [
    'Synchronise, and tell the company if that does not help.',
    'أجرِ مزامنة، وأبلغ الشركة إن لم يُجدِ ذلك.',
    "Synchronisez, et prévenez l'entreprise si cela ne suffit pas.",
  ],
  ExceedPrintingAllowed: [
    '{0} may not be printed again',
    'لا يمكن طباعة {0} مرة أخرى',
    '{0} ne peut plus être imprimé',
  ],
  'ExceedPrintingAllowed.more': [
    'The original and all copies are out already.',
    'تمت طباعة الأصل وجميع النسخ.',
    "L'original et toutes les copies ont déjà été imprimés.",
  ],
});
