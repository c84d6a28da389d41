/*
 * Registers the texts of paying, taking back and rejecting rewards under short keys, each text in
 * English, Arabic and French, in that order. It runs once on import and exports nothing, so
 * `payRewards.ts` imports it for that effect alone. The code there passes bare keys such as
 * `TooLittleCash` to `save.refuse`, so a key renamed here has to be renamed there too. A key
 * ending in `.more` holds the longer explanation of the same message, one ending in `.yes` the
 * words for agreeing to it.
 */
import { messages } from '../../base/translations.ts';

// The numbers in braces keep their meaning within a message and across languages, whatever their
// order: `RedemptionRejection` has only {1} in its title and only {0} in its `.more`, and the
// Arabic question of `RequestOperationList` puts {1} before {0}. The refusals in `pay` give a
// single value, what is left: with 5 gifts in hand and 8 asked for, `TooFewGifts` gets 5 for its
// {0}.
messages({
  CheckRequests: ['Looking for requests', 'جارٍ البحث عن الطلبات', 'Recherche des demandes'],
  uploadUpdate: ['Telling the loyalty service', 'جارٍ إبلاغ خدمة الولاء', 'Envoi au service de fidélité'],
  unauthorizedToken: [
    'You have no part in the loyalty programme',
    'لست مشتركًا في برنامج الولاء',
    'Vous ne participez pas au programme de fidélité',
  ],
  'unauthorizedToken.more': [
    'Your company can add you. Then synchronise.',
    'يمكن لشركتك إضافتك. بعد ذلك قم بالمزامنة.',
    'Votre entreprise peut vous ajouter. Synchronisez ensuite.',
  ],
  NoDefinedTechnicians: [
    'No technicians are known here',
    'لا يوجد فنيون معروفون هنا',
    "Aucun technicien n'est connu ici",
  ],

  RequestOperationList: ['Give {0} to {1}?', 'هل تعطي {1} {0}؟', 'Donner {0} à {1} ?'],
  'RequestOperationList.more': [
    'From now on he has it. He confirms that on his phone.',
    'يُعد مستلَمًا من الآن، ويؤكد هو ذلك على هاتفه.',
    "À partir de maintenant, c'est à lui. Il le confirme sur son téléphone.",
  ],
  AbortRequest: ['Take {0} back from {1}?', 'هل تسترد {0} من {1}؟', 'Reprendre {0} à {1} ?'],
  'AbortRequest.more': [
    'He can get it another time.',
    'يمكنه الحصول عليها في وقت آخر.',
    'Il pourra la recevoir une autre fois.',
  ],
  'AbortRequest.yes': ['Take back', 'استرداد', 'Reprendre'],
  RedemptionRejection: [
    'Reject this request of {1}?',
    'هل ترفض طلب {1} هذا؟',
    'Refuser cette demande de {1} ?',
  ],
  'RedemptionRejection.more': [
    'He does not get {0}, and reads so on his phone.',
    'لن يحصل على {0}، وسيقرأ ذلك على هاتفه.',
    'Il ne recevra pas {0} et le lira sur son téléphone.',
  ],
  'RedemptionRejection.yes': ['Reject', 'رفض', 'Refuser'],
  rewardUntold: [
    'The loyalty service does not answer',
    'خدمة الولاء لا تستجيب',
    'Le service de fidélité ne répond pas',
  ],
  'rewardUntold.more': [
    'Nothing has changed. Try again in a moment.',
    'لم يتغير شيء. حاول مرة أخرى بعد قليل.',
    "Rien n'a changé. Réessayez dans un instant.",
  ],
  differentStatusRedeemed: [
    'The technician has this reward already',
    'استلم الفني هذه المكافأة بالفعل',
    'Le technicien a déjà reçu cette prime',
  ],
  differentStatusInProcess: [
    'Somebody else has taken care of this reward',
    'شخص آخر تولى هذه المكافأة',
    "Quelqu'un d'autre s'est occupé de cette prime",
  ],
  'differentStatusInProcess.more': [
    'Take {0} back from {1}: it counts as yours again.',
    'استرد {0} من {1}: فهي تُحتسب لديك من جديد.',
    'Reprenez {0} à {1} : cela vous est compté de nouveau.',
  ],
  TooLittleCash: [
    'There is too little in your cash box',
    'المبلغ في صندوقك لا يكفي',
    "Il n'y a pas assez dans votre caisse",
  ],
  'TooLittleCash.more': [
    'It holds {0}. Your company fills it up.',
    'فيه {0}. شركتك هي التي تعبئه.',
    'Elle contient {0}. Votre entreprise la remplit.',
  ],
  TooFewGifts: [
    'You have too few of these gifts',
    'لا يكفي ما لديك من هذه الهدايا',
    "Vous n'avez pas assez de ces cadeaux",
  ],
  'TooFewGifts.more': [
    'There are {0} in your van. Your company brings more.',
    'لديك {0} في الشاحنة. شركتك تزودك بالمزيد.',
    'Il y en a {0} dans votre véhicule. Votre entreprise en apporte.',
  ],
});
