/*
 * Registers the words, in English, Arabic and French, for what the device code tells the user
 * about camera, location, navigation, printing and card terminals. It exports nothing: the call
 * runs when the module is loaded, so it has to be imported for its effect before a message is
 * shown. The other files know only the keys. Sending a print, for example, answers with
 * printerNotReached or DisconnectField, and reconciling shows the notSupported and interrupted
 * keys of its terminal. A key that is renamed here must therefore be renamed there too, letter
 * case included, as the keys are plain strings.
 */
import { messages } from '../../base/translations.ts';

// The three texts of an entry stand in a fixed order, so a new one needs all three in the same
// places. A key ending in .more carries further advice for the key before the dot, and not every
// key has one. {0} is the first parameter and has to stay in each language: a terminal status of
// Failed gives "The payment terminal says: Failed". The entries built near the end give both
// interrupted messages the same advice, under geideaOperationInterrupted.more and
// GeideaNearpayOperationInterrupted.more; "as const" there keeps the texts a tuple of three
// instead of an array of any length.
messages({
  openingCamera: ['Opening the camera', 'جارٍ فتح الكاميرا', "Ouverture de l'appareil photo"],
  cameraCancelled: ['No picture was taken', 'لم تُلتقط أي صورة', "Aucune photo n'a été prise"],
  PermissionNotGranted: [
    'The app may not use the camera',
    'لا يُسمح للتطبيق باستخدام الكاميرا',
    "L'application ne peut pas utiliser l'appareil photo",
  ],
  damagedPicture: ['This picture cannot be read', 'لا يمكن قراءة هذه الصورة', 'Cette photo est illisible'],
  TurnOnLocation: ['Location is switched off', 'خدمة الموقع متوقفة', 'La localisation est désactivée'],
  'TurnOnLocation.more': [
    'Switch it on, allow this app to use it, and try again.',
    'شغّلها واسمح لهذا التطبيق باستخدامها، ثم حاول مرة أخرى.',
    "Activez-la, autorisez cette application à s'en servir, puis réessayez.",
  ],
  noNavigation: [
    'No navigation app has opened',
    'لم يُفتح أي تطبيق ملاحة',
    "Aucune application de navigation ne s'est ouverte",
  ],
  'noNavigation.more': [
    'Install one on this device. The place is {0}.',
    'ثبّت تطبيقًا للملاحة على هذا الجهاز. الموقع هو {0}.',
    'Installez-en une sur cet appareil. Le lieu est {0}.',
  ],
  NotSupported: [
    'This device cannot do that',
    'لا يمكن لهذا الجهاز القيام بذلك',
    'Cet appareil ne peut pas le faire',
  ],
  printerNotReached: ['The printer does not answer', 'الطابعة لا تستجيب', "L'imprimante ne répond pas"],
  'printerNotReached.more': [
    'Switch the printer and Bluetooth on, keep it near and check its paper. Then print again.',
    'شغّل الطابعة والبلوتوث، وأبقها قريبة وتأكد من الورق، ثم اطبع مرة أخرى.',
    "Allumez l'imprimante et le Bluetooth, gardez-la à portée et vérifiez le papier. Puis réimprimez.",
  ],
  printerNotChosen: ['No printer was chosen', 'لم تُختر أي طابعة', "Aucune imprimante n'a été choisie"],
  'printerNotChosen.more': [
    'Pair it with this device, then choose it in the settings with a test print.',
    'اقرنها بهذا الجهاز، ثم اخترها من الإعدادات بطباعة تجريبية.',
    'Associez-la à cet appareil, puis choisissez-la dans les réglages avec une page de test.',
  ],
  BTDisconnectMessage: ['Is everything printed?', 'هل انتهت الطباعة؟', "L'impression est-elle terminée ?"],
  'BTDisconnectMessage.more': [
    'The printer is disconnected when you close this.',
    'يُقطع الاتصال بالطابعة عند إغلاق هذه الرسالة.',
    "L'imprimante est déconnectée quand vous fermez ce message.",
  ],
  DisconnectField: [
    'The printer is still connected',
    'لا تزال الطابعة متصلة',
    "L'imprimante est restée connectée",
  ],
  'DisconnectField.more': [
    'Switch it off and on again before the next print.',
    'أطفئها ثم شغّلها قبل الطباعة التالية.',
    'Éteignez-la et rallumez-la avant la prochaine impression.',
  ],
  geideaNotSupported: [
    'The payment terminal cannot be settled here',
    'لا يمكن تسوية جهاز الدفع من هنا',
    "La télécollecte du terminal n'est pas possible ici",
  ],
  GeideaNearpayNotSupported: [
    'Card payments by phone cannot be settled here',
    'لا يمكن تسوية الدفع بالبطاقة عبر الهاتف من هنا',
    "La télécollecte des paiements par téléphone n'est pas possible ici",
  ],
  GeideaReconciliationStatus: [
    'The payment terminal says: {0}',
    'رد جهاز الدفع: {0}',
    'Réponse du terminal de paiement : {0}',
  ],
  geideaOperationInterrupted: [
    'The payment terminal broke off',
    'توقف جهاز الدفع قبل الانتهاء',
    "Le terminal de paiement s'est interrompu",
  ],
  GeideaNearpayOperationInterrupted: [
    'The card payments were not settled',
    'لم تتم تسوية المدفوعات بالبطاقة',
    'La télécollecte des paiements par carte a échoué',
  ],
  ...Object.fromEntries(
    ['geideaOperationInterrupted', 'GeideaNearpayOperationInterrupted'].map((key) => [
      `${key}.more`,
      [
        'No payment is lost. If the customer was just paying, save again: he is not charged twice.',
        'لم يضِع أي مبلغ. إذا كان العميل يدفع الآن، فاحفظ مرة أخرى، ولن يُخصم المبلغ منه مرتين.',
        "Aucun paiement n'est perdu. Si le client était en train de payer, enregistrez de nouveau : il ne sera pas débité deux fois.",
      ] as const,
    ]),
  ),
  featureNotAllowed: [
    'Your company does not allow this on this device',
    'لا تسمح شركتك بهذا على هذا الجهاز',
    "Votre entreprise n'autorise pas cela sur cet appareil",
  ],
});
