/*
 * Holds the wording of the conversations, with English, Arabic and French in that order in every
 * entry. The texts leave by two ways. Those given to messages() are handed over while the module
 * loads, and nothing of that call is kept here: they are reached by their key. Those given to
 * texts() are the default export and are reached as properties, as texts.title is for the title
 * bar. Importing the default export therefore hands over the messages as well.
 */
import { messages, texts } from '../base/translations.ts';

// A key is a plain string where it is used, as in core.showMessage, and a text that is no key is
// shown as it is: a key renamed here but not at its callers would put the bare key on the screen.
// A key that ends in .more repeats the name of the key before it, so the two have to be renamed
// together.
messages({
  nobodyChosen: ['Choose who gets it', 'اختر من تصله الرسالة', 'Choisissez à qui écrire'],
  'nobodyChosen.more': [
    'One colleague, or several who read it together.',
    'زميل واحد، أو عدة زملاء يقرؤونها معًا.',
    'Un collègue, ou plusieurs qui lisent ensemble.',
  ],
  othersRead: [
    'More colleagues are in this conversation now',
    'انضم زملاء آخرون إلى هذه المحادثة',
    "D'autres collègues ont rejoint cette conversation",
  ],
  noMessageTypes: [
    'Your company has not set up messages yet',
    'لم تُعدّ شركتك الرسائل بعد',
    "Votre entreprise n'a pas encore préparé la messagerie",
  ],
  'noMessageTypes.more': [
    'What you have written stays here. Tell your supervisor.',
    'ما كتبته محفوظ هنا. أخبر مشرفك.',
    'Votre texte reste ici. Prévenez votre superviseur.',
  ],
});

/**
 * The place in an entry decides the language, so words that are alike in two languages are still
 * written twice, as in title. Two languages swapped would still be three valid strings, and nobody
 * would notice before reading them. In says, {0} takes the first parameter, and each language sets
 * its own spacing around it: Sami becomes "Sami:" in English and "Sami :" in French.
 */
export default texts({
  title: ['Messages', 'الرسائل', 'Messages'],
  newMessage: ['New message', 'رسالة جديدة', 'Nouveau message'],
  people: ['Who gets it?', 'من تصله الرسالة؟', 'À qui écrire ?'],
  formerColleague: ['Former colleague', 'زميل سابق', 'Ancien collègue'],

  loading: ['Getting your messages', 'جارٍ جلب رسائلك', 'Réception de vos messages'],
  noConversations: ['Nobody has written yet', 'لا توجد رسائل بعد', "Personne n'a encore écrit"],
  noConversationsHint: [
    'Write to a colleague: he reads it on his phone.',
    'اكتب إلى زميل، وسيقرؤها على هاتفه.',
    'Écrivez à un collègue : il le lira sur son téléphone.',
  ],
  noneFound: ['Nobody found', 'لم يتم العثور على أحد', 'Personne trouvé'],
  isNobody: ['You have no messages here', 'لا توجد لك رسائل هنا', "Vous n'avez pas de messagerie ici"],
  isNobodyHint: [
    'Your company can add you. Ask your supervisor.',
    'يمكن لشركتك إضافتك. اسأل مشرفك.',
    'Votre entreprise peut vous ajouter. Voyez avec votre superviseur.',
  ],

  offline: ['No connection to the company', 'لا اتصال بالشركة', "Pas de connexion à l'entreprise"],
  offlineHint: [
    'What you write stays here until it can be sent.',
    'ما تكتبه يبقى هنا حتى يمكن إرساله.',
    "Ce que vous écrivez reste ici jusqu'à l'envoi.",
  ],
  again: ['Try again', 'حاول مرة أخرى', 'Réessayer'],

  you: ['You', 'أنت', 'Vous'],
  says: ['{0}:', '{0}:', '{0} :'],
  picture: ['Picture', 'صورة', 'Photo'],
  showPicture: ['Show the picture', 'عرض الصورة', 'Voir la photo'],
  dropPicture: ['Remove the picture', 'إزالة الصورة', 'Retirer la photo'],
  unreadable: [
    'This message cannot be shown here',
    'لا يمكن عرض هذه الرسالة هنا',
    'Ce message ne peut pas être affiché ici',
  ],
  unread: ['new', 'جديدة', 'à lire'],
  earlier: ['Earlier messages', 'رسائل أقدم', 'Messages précédents'],
  notHere: [
    'With a connection you read here what was written',
    'عند توفر الاتصال تقرأ هنا ما كُتب',
    'Avec une connexion, vous lirez ici ce qui a été écrit',
  ],
  noneOpen: ['Choose a conversation', 'اختر محادثة', 'Choisissez une conversation'],
  firstMessage: ['Write the first message', 'اكتب الرسالة الأولى', 'Écrivez le premier message'],

  sent: ['Sent', 'أُرسلت', 'Envoyé'],
  sending: ['Sending', 'جارٍ الإرسال', 'Envoi'],
  notSent: ['Not sent yet', 'لم تُرسل بعد', 'Pas encore envoyé'],
  notTaken: ['The company did not take it', 'لم تقبلها الشركة', "L'entreprise ne l'a pas accepté"],
  change: ['Change it', 'تعديل', 'Modifier'],
  draft: ['Draft', 'مسودة', 'Brouillon'],

  type: ['What kind of message is it?', 'ما نوع الرسالة؟', 'Quel type de message ?'],
  message: ['Message', 'رسالة', 'Message'],
  camera: ['Take a picture', 'التقط صورة', 'Prendre une photo'],
  send: ['Send', 'إرسال', 'Envoyer'],

  helpAdd: [
    'Write to one colleague, or to several at once. With one you go on where you were.',
    'اكتب إلى زميل واحد أو إلى عدة زملاء معًا. مع زميل واحد تتابع المحادثة نفسها.',
    'Écrivez à un collègue ou à plusieurs. Avec un seul, la conversation continue.',
  ],
  helpConversation: [
    'Tap a conversation to read it and to answer.',
    'اضغط على محادثة لقراءتها والرد عليها.',
    'Touchez une conversation pour la lire et répondre.',
  ],
});
