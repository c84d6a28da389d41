import { messages, texts } from '../../base/translations.ts';

/**
 * In talkParts.ts {0} is the first name, except in to and from, where talkTitle passes
 * partnerName. Not every caller passes a value: waitsForLinesHint, waitsForPartnerHint, noNetwork
 * and nobodyHint are asked for without one, so a placeholder added there would stay empty. The
 * hints of the giver do get the name, although only bothGive uses it. waitsForEnd and
 * waitsForEndHint belong to a message that is withdrawn, waitsForAnswer and asideHint to one that
 * still stands.
 */
export default texts({
  withWhom: ['With whom?', 'مع من؟', 'Avec qui ?'],
  nobody: ['Nobody to exchange with', 'لا يوجد زملاء للتبادل', 'Personne avec qui échanger'],
  nobodyHint: [
    'Your company has not named any colleagues for it yet.',
    'لم تحدد شركتك زملاء للتبادل بعد.',
    "Votre entreprise n'a encore désigné aucun collègue.",
  ],
  otherChooses: [
    '{0} chooses the other one on his phone.',
    'يختار {0} الخيار الآخر على هاتفه.',
    "{0} choisit l'autre sur son téléphone.",
  ],
  chooseFirst: ['Choose your colleague first.', 'اختر زميلك أولًا.', "Choisissez d'abord votre collègue."],
  give: ['I give', 'أُعطي', 'Je donne'],
  receive: ['I receive', 'أستلم', 'Je reçois'],
  youGive: ['You give', 'أنت تعطي', 'Vous donnez'],
  youReceive: ['You receive', 'أنت تستلم', 'Vous recevez'],
  to: ['to {0}', 'إلى {0}', 'à {0}'],
  from: ['from {0}', 'من {0}', 'de {0}'],
  waitsForAnswer: ['Waiting for {0} to accept', 'بانتظار قبول {0}', 'En attente de la réponse de {0}'],
  waitsForLines: ['Waiting for {0} to hand over', 'بانتظار تسليم {0}', 'En attente de la remise de {0}'],
  waitsForLinesHint: [
    'He chooses on his phone what you get. It appears here.',
    'يختار على هاتفه ما ستستلمه، وسيظهر هنا.',
    'Il choisit sur son téléphone ce que vous recevez. Cela apparaît ici.',
  ],
  waitsForPartner: ['Waiting for {0}', 'بانتظار {0}', 'En attente de {0}'],
  waitsForPartnerHint: [
    'He opens the same screen and taps "I receive".',
    'يفتح الشاشة نفسها ويضغط «أستلم».',
    'Il ouvre le même écran et touche « Je reçois ».',
  ],
  waitsForEnd: [
    '{0} has seen it: his phone has to let go of it',
    'اطّلع {0} عليه: بانتظار رد هاتفه',
    "{0} l'a vu : son téléphone doit encore répondre",
  ],
  waitsForEndHint: [
    'Ask him to open this screen. Until then what you give is set aside.',
    'اطلب منه فتح هذه الشاشة. يبقى ما تعطيه محجوزًا حتى ذلك الحين.',
    "Demandez-lui d'ouvrir cet écran. D'ici là, ce que vous donnez est mis de côté.",
  ],
  asideHint: [
    'What you give is set aside until he answers.',
    'يبقى ما تعطيه محجوزًا حتى يرد.',
    "Ce que vous donnez est mis de côté jusqu'à sa réponse.",
  ],
  bothGive: [
    '{0} gives you something as well. One of you has to cancel first.',
    '{0} يعطيك شيئًا أيضًا. على أحدكما الإلغاء أولًا.',
    "{0} vous donne aussi quelque chose. L'un de vous doit d'abord annuler.",
  ],
  noNetwork: [
    'No connection. It goes on by itself.',
    'لا يوجد اتصال. سيستمر تلقائيًا.',
    'Pas de connexion. Cela reprendra seul.',
  ],
  tellsHim: [
    'It is yours now. {0} does not know yet.',
    'أصبح لديك الآن. {0} لا يعرف بعد.',
    "C'est à vous. {0} ne le sait pas encore.",
  ],
  tellsHimNo: [
    'You have rejected it. {0} does not know yet.',
    'رفضت الاستلام. {0} لا يعرف بعد.',
    'Vous avez refusé. {0} ne le sait pas encore.',
  ],
  tellAgain: ['Tell him again', 'إبلاغه مجددًا', 'Le lui redire'],
  cancel: ['Cancel', 'إلغاء', 'Annuler'],
  leave: ['Leave', 'مغادرة', 'Quitter'],
  reject: ['Reject', 'رفض', 'Refuser'],
  accept: ['Accept', 'قبول', 'Accepter'],
});

// An entry ending in ".more" continues the message of the same name, and ".yes" and ".no" word its
// two keys, so a renamed message needs its companions renamed too. The place of the name differs:
// ExchangeBothSendError.more has it in {0}, leaveExchange.more and both sentences of leaveUntold
// in {1}. Whoever shows them has to pass the values in that order. leaveExchange speaks to the
// giver, whose goods stay set aside; leaveUntold to the one whose answer has not arrived.
messages({
  SelectOwner: ['Choose your colleague first', 'اختر زميلك أولًا', "Choisissez d'abord votre collègue"],
  ExchangeBothSendError: [
    'You both chose "I give"',
    'اختار كلاكما «أُعطي»',
    'Vous avez tous deux choisi « Je donne »',
  ],
  'ExchangeBothSendError.more': [
    'One of you taps "I receive": you or {0}.',
    'على أحدكما أن يضغط «أستلم»: أنت أو {0}.',
    "L'un de vous touche « Je reçois » : vous ou {0}.",
  ],
  exchangeOffline: [
    'No connection: nothing has been taken yet',
    'لا يوجد اتصال: لم يتم استلام شيء بعد',
    "Pas de connexion : rien n'est encore pris",
  ],
  'exchangeOffline.more': ['Try again in a moment.', 'حاول مجددًا بعد قليل.', 'Réessayez dans un instant.'],
  leaveExchange: ['Leave without an answer?', 'المغادرة دون رد؟', 'Quitter sans réponse ?'],
  'leaveExchange.more': [
    'What you give stays set aside until you open this again and {1} has answered.',
    'يبقى ما تعطيه محجوزًا حتى تفتح هذه الشاشة مجددًا ويرد {1}.',
    "Ce que vous donnez reste de côté jusqu'à ce que vous rouvriez cet écran et que {1} ait répondu.",
  ],
  'leaveExchange.yes': ['Leave', 'مغادرة', 'Quitter'],
  'leaveExchange.no': ['Wait', 'انتظار', 'Attendre'],
  leaveUntold: ['Leave before {1} knows?', 'المغادرة قبل أن يعرف {1}؟', 'Partir avant que {1} le sache ?'],
  'leaveUntold.more': [
    'He keeps waiting until you open this again with a connection.',
    'سيبقى منتظرًا حتى تفتح هذه الشاشة مجددًا مع وجود اتصال.',
    "Il attendra jusqu'à ce que vous rouvriez cet écran avec une connexion.",
  ],
  'leaveUntold.yes': ['Leave', 'مغادرة', 'Quitter'],
  'leaveUntold.no': ['Wait', 'انتظار', 'Attendre'],
});
