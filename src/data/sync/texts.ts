/** What the company service's work tells the user: what happened, what is safe, and what comes next. */
import { messages, type Translations } from '../../base/translations.ts';

/** What phones and desktops call by names of their own. */
const upToDate: Translations = ['Everything is up to date', 'كل شيء محدّث', 'Tout est à jour'];
/**
 * Both finishSync.more and syncsuccessfully.more point to this one array, so an edit here changes
 * the two endings together. The position decides the language: English, then Arabic, then French,
 * and a text put in another place would appear to the wrong readers. The sentence promises two
 * things, that the company has the documents and that the device has the newest data. It therefore
 * suits only a run that did both; finishUpload.more, shown after sending alone, keeps just the
 * first half.
 */
const bothHaveAll: Translations = [
  'Your company has all your documents, and you have its latest data.',
  'استلمت شركتك كل مستنداتك، ولديك أحدث بياناتها.',
  'Votre entreprise a tous vos documents, et vous avez ses dernières données.',
];

messages({
  // While it runs.
  Connecting: ['Connecting', 'جارٍ الاتصال', 'Connexion'],
  Downloading: ['Getting your data', 'جارٍ جلب بياناتك', 'Réception de vos données'],
  syncDownloadPrepare: [
    'The company is preparing your data: {0}%',
    'الشركة تجهّز بياناتك: {0}%',
    "L'entreprise prépare vos données : {0} %",
  ],
  syncDownload: [
    'Getting your data: {0}% of {1} KB',
    'جارٍ جلب بياناتك: {0}% من {1} كيلوبايت',
    'Réception de vos données : {0} % de {1} Ko',
  ],
  downloadMedia: ['Getting pictures: {0}%', 'جارٍ جلب الصور: {0}%', 'Réception des images : {0} %'],
  synchronization: ['Synchronising', 'جارٍ المزامنة', 'Synchronisation'],
  PreparingUploadData: [
    'Preparing your work for sending',
    'جارٍ تجهيز عملك للإرسال',
    "Préparation de l'envoi",
  ],
  InsertingUploadRecords: ['Sending your work', 'جارٍ إرسال عملك', 'Envoi de votre travail'],
  Uploading: ['Preparing your work for sending', 'جارٍ تجهيز عملك للإرسال', "Préparation de l'envoi"],
  syncUpload: ['Sending your work: {0}%', 'جارٍ إرسال عملك: {0}%', 'Envoi de votre travail : {0} %'],
  syncUploadPrepare: [
    'The company is reading your work: {0}%',
    'الشركة تقرأ عملك: {0}%',
    "L'entreprise lit votre travail : {0} %",
  ],
  syncUploadFinish: [
    'The company is saving your work: {0}%',
    'الشركة تحفظ عملك: {0}%',
    "L'entreprise enregistre votre travail : {0} %",
  ],
  syncUploadImage: ['Sending your pictures: {0}%', 'جارٍ إرسال صورك: {0}%', 'Envoi de vos photos : {0} %'],
  Backup: ['Preparing a backup copy', 'جارٍ تجهيز نسخة احتياطية', "Préparation d'une copie de sauvegarde"],
  syncBackup: [
    'Sending the backup copy: {0}%',
    'جارٍ إرسال النسخة الاحتياطية: {0}%',
    'Envoi de la copie de sauvegarde : {0} %',
  ],
  stepWork: ['Your work', 'عملك', 'Votre travail'],
  stepPictures: ['Your pictures', 'صورك', 'Vos photos'],
  stepData: ['New data', 'بيانات جديدة', 'Nouvelles données'],

  // How it ended.
  finishSync: upToDate,
  'finishSync.more': bothHaveAll,
  syncsuccessfully: upToDate,
  'syncsuccessfully.more': bothHaveAll,
  InvoiceUploadedSuccessfully: [
    'The company has the invoice, and you its newest data',
    'وصلت الفاتورة إلى الشركة وتم تحديث بياناتك',
    "L'entreprise a la facture et vos données sont à jour",
  ],
  finishUpload: ['Your work is sent', 'أُرسل عملك', 'Votre travail est envoyé'],
  'finishUpload.more': [
    'Your company has all your documents.',
    'استلمت شركتك كل مستنداتك.',
    'Votre entreprise a tous vos documents.',
  ],
  ManualInterruption: [
    'You stopped the synchronisation',
    'أوقفتَ المزامنة',
    'Vous avez arrêté la synchronisation',
  ],
  'ManualInterruption.more': [
    'What was not sent yet is safe on this device.',
    'ما لم يُرسل بعد محفوظ على هذا الجهاز.',
    "Ce qui n'est pas encore parti est en sécurité sur cet appareil.",
  ],
  syncEventRequired: [
    'Your company wants a synchronisation first',
    'تطلب شركتك المزامنة أولًا',
    "Votre entreprise demande d'abord une synchronisation",
  ],

  // The company cannot be reached, or says no.
  InvalidConnection: [
    'The company cannot be reached',
    'تعذّر الوصول إلى الشركة',
    "L'entreprise est injoignable",
  ],
  'InvalidConnection.more': [
    'Your work is safe on this device. Check the connection and try again.',
    'عملك محفوظ على هذا الجهاز. تحقق من الاتصال وحاول مرة أخرى.',
    'Votre travail est en sécurité sur cet appareil. Vérifiez la connexion et réessayez.',
  ],
  ServerNotAvailable: ['The company does not answer', 'الشركة لا تستجيب', "L'entreprise ne répond pas"],
  'ServerNotAvailable.more': [
    'Your work is safe on this device. Try again in a moment.',
    'عملك محفوظ على هذا الجهاز. حاول مرة أخرى بعد قليل.',
    'Votre travail est en sécurité sur cet appareil. Réessayez dans un instant.',
  ],
  InvalidServerReply: [
    'Something other than the company answered',
    'جاء الرد من جهة غير الشركة',
    "La réponse ne vient pas de l'entreprise",
  ],
  'InvalidServerReply.more': [
    'Some Wi-Fi networks want you to sign in first. Do so, or use mobile data, and try again.',
    'بعض شبكات الواي فاي تطلب تسجيل الدخول أولًا. سجّل الدخول أو استخدم بيانات الهاتف، ثم حاول مرة أخرى.',
    "Certains réseaux Wi-Fi demandent d'abord une connexion. Identifiez-vous ou passez par le réseau mobile, puis réessayez.",
  ],
  ...Object.fromEntries(
    ['InvalidConnection', 'ServerNotAvailable', 'InvalidServerReply', 'SyncExeption'].map((key) => [
      `${key}.offline`,
      [
        'This device has no network. Your work is safe on it; try again when you are back online.',
        'لا توجد شبكة على هذا الجهاز. عملك محفوظ عليه؛ حاول مرة أخرى عند عودة الاتصال.',
        "Cet appareil n'a pas de réseau. Votre travail y est en sécurité ; réessayez une fois reconnecté.",
      ] as const,
    ]),
  ),
  OwnerNotAssigned: [
    'This device belongs to nobody yet',
    'هذا الجهاز غير مخصص لأحد بعد',
    "Cet appareil n'est encore attribué à personne",
  ],
  'OwnerNotAssigned.more': [
    'Ask your supervisor to assign it. Its number is {0}',
    'اطلب من مشرفك تخصيصه. رقمه هو {0}',
    "Demandez à votre superviseur de l'attribuer. Son numéro est {0}",
  ],
  InvalidDeployment: [
    'The app does not know its company yet',
    'التطبيق لا يعرف شركته بعد',
    "L'application ne connaît pas encore son entreprise",
  ],
  'InvalidDeployment.more': [
    'Tell your supervisor that the address of the company service is missing.',
    'أخبر مشرفك أن عنوان خدمة الشركة غير موجود.',
    "Dites à votre superviseur que l'adresse du service de l'entreprise manque.",
  ],
  retryRequest: ['The loyalty service has failed', 'تعطلت خدمة الولاء', 'Le service de fidélité a échoué'],
  'retryRequest.more': ['Try again?', 'هل تريد المحاولة مرة أخرى؟', 'Réessayer ?'],
  'retryRequest.yes': ['Try again', 'حاول مرة أخرى', 'Réessayer'],
  havePendingRequest: [
    'A loyalty request is still open',
    'لا يزال هناك طلب ولاء مفتوح',
    'Une demande de fidélité est encore ouverte',
  ],
  'havePendingRequest.more': [
    'Finish it first, then go on with your work.',
    'أكمله أولًا، ثم تابع عملك.',
    "Terminez-la d'abord, puis reprenez votre travail.",
  ],

  // The browser's data were deleted while the app was open.
  dataDeleted: ['Do not close the app', 'لا تغلق التطبيق', "Ne fermez pas l'application"],
  'dataDeleted.more': [
    'Its data were deleted in the browser. Your work is sent as soon as the company can be reached.',
    'حُذفت بياناته من المتصفح. سيُرسل عملك فور إمكان الوصول إلى الشركة.',
    "Ses données ont été effacées dans le navigateur. Votre travail part dès que l'entreprise est joignable.",
  ],
  beginsAnew: ['The app starts over', 'يبدأ التطبيق من جديد', "L'application repart de zéro"],
  'beginsAnew.more': [
    'Its data were deleted in the browser. All your work has been sent.',
    'حُذفت بياناته من المتصفح. أُرسل كل عملك.',
    'Ses données ont été effacées dans le navigateur. Tout votre travail a été envoyé.',
  ],
  beginsAnewWithLoss: ['The app starts over', 'يبدأ التطبيق من جديد', "L'application repart de zéro"],
  'beginsAnewWithLoss.more': [
    'Its data were deleted in the browser. Your documents have been sent. This was lost: {0}.',
    'حُذفت بياناته من المتصفح. أُرسلت مستنداتك، لكن فُقد ما يلي: {0}.',
    'Ses données ont été effacées dans le navigateur. Vos documents ont été envoyés. Ceci est perdu : {0}.',
  ],
  lostPictures: [
    '{0|1 picture|# pictures}',
    '{0|صورة واحدة|صورتان|# صور|# صورة|# صورة}',
    '{0|# photo|# photos}',
  ],
  lostWork: [
    '{0|1 unfinished document|# unfinished documents}',
    '{0|مستند واحد غير مكتمل|مستندان غير مكتملين|# مستندات غير مكتملة|# مستندًا غير مكتمل|# مستند غير مكتمل}',
    '{0|# document inachevé|# documents inachevés}',
  ],
  lostMessages: [
    '{0|1 message|# messages}',
    '{0|رسالة واحدة|رسالتان|# رسائل|# رسالة|# رسالة}',
    '{0|# message|# messages}',
  ],

  // A download ended early.
  syncAborted: [
    'The company stopped preparing your data',
    'أوقفت الشركة تجهيز بياناتك',
    "L'entreprise a interrompu la préparation de vos données",
  ],
  'syncAborted.more': [
    'You can go on working with the data you have. Try again later.',
    'يمكنك متابعة العمل بالبيانات التي لديك. حاول مرة أخرى لاحقًا.',
    'Vous pouvez continuer avec les données présentes. Réessayez plus tard.',
  ],
  ...Object.fromEntries(
    ['SyncExeption', 'syncfailed'].flatMap((key) => [
      [
        key,
        [
          'The synchronisation did not finish',
          'لم تكتمل المزامنة',
          "La synchronisation n'a pas abouti",
        ] as const,
      ],
      [
        `${key}.more`,
        [
          'Your work is safe on this device. Try again.',
          'عملك محفوظ على هذا الجهاز. حاول مرة أخرى.',
          'Votre travail est en sécurité sur cet appareil. Réessayez.',
        ] as const,
      ],
    ]),
  ),
  missingSyncData: [
    'The company is missing part of your work',
    'جزء من عملك لم يصل إلى الشركة',
    "Il manque à l'entreprise une partie de votre travail",
  ],
  'missingSyncData.more': [
    'It is safe on this device. Home shows what was refused, and why.',
    'إنه محفوظ على هذا الجهاز. تعرض الشاشة الرئيسية ما رُفض وسببه.',
    "Elle est en sécurité sur cet appareil. L'accueil montre ce qui a été refusé, et pourquoi.",
  ],
  downloadMediaFailed: [
    'Some pictures did not arrive',
    'بعض الصور لم تصل',
    'Certaines images ne sont pas arrivées',
  ],
  'downloadMediaFailed.more': [
    'Everything else is up to date. The next synchronisation brings the rest.',
    'كل شيء آخر محدّث. ستجلب المزامنة التالية الباقي.',
    'Tout le reste est à jour. La prochaine synchronisation apportera la suite.',
  ],
  InvalidDownload: [
    'The data that arrived cannot be used',
    'لا يمكن استخدام البيانات التي وصلت',
    'Les données reçues sont inutilisables',
  ],
  damagedPackage: [
    'The data arrived incomplete',
    'وصلت البيانات غير مكتملة',
    'Les données sont arrivées incomplètes',
  ],
  foreignPackage: [
    'The data that arrived are not for this app',
    'البيانات التي وصلت ليست لهذا التطبيق',
    'Les données reçues ne sont pas pour cette application',
  ],
  ...Object.fromEntries(
    ['InvalidDownload', 'damagedPackage', 'foreignPackage'].map((key) => [
      `${key}.more`,
      [
        'Nothing on this device has changed. Try again.',
        'لم يتغير شيء على هذا الجهاز. حاول مرة أخرى.',
        "Rien n'a changé sur cet appareil. Réessayez.",
      ] as const,
    ]),
  ),
  noUsersSent: [
    'Your company sent no users',
    'لم ترسل شركتك أي مستخدمين',
    "Votre entreprise n'a envoyé aucun utilisateur",
  ],
  'noUsersSent.more': [
    'Nobody could sign in with that, so everything has stayed as it was. Tell your company.',
    'لن يتمكن أحد من تسجيل الدخول هكذا، لذلك بقي كل شيء كما كان. أبلغ شركتك.',
    'Plus personne ne pourrait se connecter : tout est resté comme avant. Prévenez votre entreprise.',
  ],
  storageFull: ['This device is full', 'مساحة هذا الجهاز ممتلئة', 'Cet appareil est plein'],
  'storageFull.more': [
    'What was saved before is safe. Delete pictures or apps that you do not need, then try again.',
    'كل ما حُفظ من قبل آمن. احذف صورًا أو تطبيقات لا تحتاجها، ثم حاول مرة أخرى.',
    'Ce qui était enregistré est en sécurité. Supprimez des photos ou des applications inutiles, puis réessayez.',
  ],
  syncRunning: [
    'Your data are being updated',
    'يجري تحديث بياناتك',
    'Vos données sont en cours de mise à jour',
  ],
  'syncRunning.more': [
    'Open this when it has finished.',
    'افتح هذه الشاشة عند الانتهاء.',
    'Ouvrez cet écran une fois terminé.',
  ],
  syncNotCompleted: [
    'The last synchronisation was interrupted',
    'انقطعت المزامنة الأخيرة',
    'La dernière synchronisation a été interrompue',
  ],
  'syncNotCompleted.more': [
    'Your work is safe. Synchronise again before you go on.',
    'عملك محفوظ. أجرِ المزامنة مرة أخرى قبل المتابعة.',
    'Votre travail est en sécurité. Synchronisez à nouveau avant de continuer.',
  ],

  // An upload ended early.
  uploadNotTaken: [
    'The company has not taken all of your work',
    'لم تستلم الشركة كل عملك',
    "L'entreprise n'a pas pris tout votre travail",
  ],
  'uploadNotTaken.more': [
    'It stays on this device and is sent again with the next synchronisation.',
    'يبقى على هذا الجهاز ويُرسل مرة أخرى مع المزامنة التالية.',
    'Il reste sur cet appareil et repart à la prochaine synchronisation.',
  ],

  // Why the company has refused a document.
  numberTaken: [
    'Another of your devices has used this number',
    'استخدم جهاز آخر من أجهزتك هذا الرقم',
    'Un autre de vos appareils a utilisé ce numéro',
  ],
  'numberTaken.more': [
    'Show the document to your company, which can enter it under a new number.',
    'اعرض المستند على شركتك، فيمكنها إدخاله برقم جديد.',
    'Montrez le document à votre entreprise, qui peut le saisir sous un nouveau numéro.',
  ],
  waitsForRefused: [
    'Belongs to a document that the company has refused',
    'يخص مستندًا رفضته الشركة',
    "Se rattache à un document que l'entreprise a refusé",
  ],
  'waitsForRefused.more': [
    'It is sent by itself once the company accepts that one.',
    'يُرسل تلقائيًا عندما تقبل الشركة ذلك المستند.',
    "Il part tout seul dès que l'entreprise accepte celui-là.",
  ],
  orderDelivered: [
    'Somebody else has delivered this order',
    'سلّم شخص آخر هذه الطلبية',
    "Quelqu'un d'autre a livré cette commande",
  ],
  'orderDelivered.more': [
    'Ask the customer what he has received, and tell your company.',
    'اسأل العميل عمّا استلمه وأبلغ شركتك.',
    "Demandez au client ce qu'il a reçu, et prévenez votre entreprise.",
  ],
});
