/*
 * Holds the wording of the load request screen in English, Arabic and French, in that order in
 * each list. The short texts are exported, for the view and the controller to pass to their text
 * method. The messages are registered when the module is loaded, and the controller shows them by
 * name.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * The place {0} takes the value that the caller passes, so batch with L7 reads "Batch L7".
 */
export default texts({
  title: ['Goods for your van', 'بضاعة لشاحنتك', 'À charger'],
  whichRequest: ['Which load?', 'أي حمولة؟', 'Quel chargement ?'],
  accepted: ['Accepted', 'مقبول', 'Accepté'],
  rejected: ['Rejected', 'مرفوض', 'Refusé'],
  leaves: ['Leaves the van', 'يخرج من الشاحنة', 'Quitte le véhicule'],
  acceptAll: ['Accept all', 'قبول الكل', 'Tout accepter'],
  rejectAll: ['Reject all', 'رفض الكل', 'Tout refuser'],
  reset: ['Decide anew', 'من جديد', 'Recommencer'],
  answer: ['Confirm', 'تأكيد', 'Valider'],
  until: ['until {0}', 'حتى {0}', "jusqu'au {0}"],
  details: ['Details', 'التفاصيل', 'Détails'],
  batch: ['Batch {0}', 'الدفعة {0}', 'Lot {0}'],
});

// The controller names these messages as plain strings, so a name changed here has to change there
// too. Entries ending in .more explain a message further, those in .yes and .no are the answers to
// a question. Where the wording depends on a count, its forms follow {0| and # is the number:
// MustCheckAllItems with 3 gives "3 lines are still open", with 1 "1 line is still open". Arabic
// has more forms than the other two.
messages({
  NoLoadRequests: [
    'No warehouse asks you to load anything',
    'لا توجد حمولة تنتظر ردك',
    "Aucun entrepôt n'attend votre réponse",
  ],
  'NoLoadRequests.more': [
    'New loads come with the next synchronisation.',
    'تصل الحمولات الجديدة مع المزامنة التالية.',
    'Les nouveaux chargements arrivent avec la prochaine synchronisation.',
  ],
  LoadRequestHasChanged: [
    'The warehouse has changed this load',
    'غيّر المستودع هذه الحمولة',
    "L'entrepôt a modifié ce chargement",
  ],
  'LoadRequestHasChanged.more': [
    'Decide again about what is different now.',
    'حدد ردك من جديد على ما تغيّر.',
    'Décidez à nouveau de ce qui a changé.',
  ],
  LoadRequestIsUnknown: [
    'The load has items that are not on this device yet',
    'في الحمولة أصناف غير موجودة على هذا الجهاز بعد',
    'Le chargement contient des articles que cet appareil ne connaît pas encore',
  ],
  'LoadRequestIsUnknown.more': ['Synchronise first.', 'أجرِ المزامنة أولًا.', "Synchronisez d'abord."],
  MustCheckAllItems: [
    '{0|1 line is|# lines are} still open',
    'بقي تحديد {0|سطر واحد|سطرين|# أسطر|# سطرًا|# سطر}',
    '{0|# ligne reste|# lignes restent} à décider',
  ],
  'MustCheckAllItems.more': [
    'Accept or reject each of them.',
    'اقبل كل سطر أو ارفضه.',
    'Acceptez ou refusez chacune.',
  ],
  AcceptAll: ['Accept everything that is listed?', 'قبول كل ما في القائمة؟', 'Accepter toute la liste ?'],
  'AcceptAll.yes': ['Accept', 'قبول', 'Accepter'],
  'AcceptAll.no': ['Back', 'رجوع', 'Revenir'],
  RejectAll: ['Reject everything that is listed?', 'رفض كل ما في القائمة؟', 'Refuser toute la liste ?'],
  'RejectAll.yes': ['Reject', 'رفض', 'Refuser'],
  'RejectAll.no': ['Back', 'رجوع', 'Revenir'],
  RejectWholeLoad: ['Reject the whole load?', 'رفض الحمولة كلها؟', 'Refuser tout le chargement ?'],
  'RejectWholeLoad.more': [
    'None of it comes into your van.',
    'لن يدخل منها شيء إلى شاحنتك.',
    "Rien n'entre dans votre véhicule.",
  ],
  'RejectWholeLoad.yes': ['Reject', 'رفض', 'Refuser'],
  'RejectWholeLoad.no': ['Back', 'رجوع', 'Revenir'],
});
