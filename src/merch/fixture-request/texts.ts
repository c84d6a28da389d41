/*
 * Holds the words of the fixture request and the messages that its steps show, in English, Arabic
 * and French, in this order. The controller and both screens take labels from the default export,
 * while messages are registered by name and found by it, as in
 * `showMessage('FixtureRequestNotChanged')`.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * A bare {0} is replaced by the value. With bars it picks a form by number: in English 1 gives "1
 * piece" and 12 gives "12 pieces". Arabic needs five forms where English and French have two.
 */
export default texts({
  title: ['Ask for equipment', 'طلب تجهيزات', "Demander de l'équipement"],
  wanted: ['Wanted', 'المطلوب', 'Demandé'],
  hasNow: ['{0} here now', 'لديه الآن {0}', '{0} ici à présent'],
  pieces: ['{0|1 piece|# pieces}', '{0|قطعة واحدة|قطعتان|# قطع|# قطعة|# قطعة}', '{0|1 pièce|# pièces}'],
  note: ['Note', 'ملاحظة', 'Note'],
  onlyNote: ['a note', 'ملاحظة', 'une note'],
  save: ['Save', 'حفظ', 'Valider'],
});

// The endings belong to the name before them: `.more` explains the message, `.yes` and `.no` label
// its answers. A renamed message needs all of them renamed.
messages({
  ALLWMAKEFIXREQ: [
    'Equipment for this customer needs an approval',
    'طلب تجهيزات لهذا العميل يحتاج إلى موافقة',
    "L'équipement pour ce client demande une autorisation",
  ],
  CannotMakeFixtureRequest: [
    'This customer gets no equipment',
    'لا تُطلب تجهيزات لهذا العميل',
    "Pas d'équipement pour ce client",
  ],
  'CannotMakeFixtureRequest.more': [
    'The company has decided so. Ask your supervisor.',
    'هذا قرار الشركة. راجع مشرفك.',
    "C'est une décision de l'entreprise. Voyez avec votre superviseur.",
  ],
  FixtureRequestNotChanged: ['Nothing has changed', 'لم يتغير شيء', "Rien n'a changé"],
  'FixtureRequestNotChanged.more': [
    'The request is saved as it is.',
    'الطلب محفوظ كما هو.',
    'La demande est enregistrée telle quelle.',
  ],
  ConfirmFixtureRequest: ['Ask for {0}?', 'حفظ الطلب ({0})؟', 'Demander {0} ?'],
  'ConfirmFixtureRequest.more': [
    'The company gets the request with the next synchronisation.',
    'تصل الشركة هذا الطلب مع المزامنة القادمة.',
    "L'entreprise reçoit la demande à la prochaine synchronisation.",
  ],
  'ConfirmFixtureRequest.yes': ['Save', 'حفظ', 'Valider'],
  'ConfirmFixtureRequest.no': ['Back', 'رجوع', 'Revenir'],
  CancelFixtureRequest: ['Leave this request?', 'مغادرة هذا الطلب؟', 'Quitter cette demande ?'],
  'CancelFixtureRequest.more': [
    'What you have entered will be lost.',
    'لن يُحفظ ما أدخلته.',
    'Ce que vous avez saisi sera perdu.',
  ],
  'CancelFixtureRequest.yes': ['Leave', 'مغادرة', 'Quitter'],
  'CancelFixtureRequest.no': ['Stay', 'البقاء', 'Rester'],
});
