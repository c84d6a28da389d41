/*
 * Holds what the counter says, in English, Arabic and French in that order. Labels go out as the
 * default export, by which other modules pick them. Messages are registered under a code when this
 * module is loaded, and are found by that code from then on, so the module has to be loaded before
 * one of them is shown.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * A placeholder such as `{0}` has to stand in all three languages, though its place in the
 * sentence may differ. `andOthers` takes two: a name and how many more there are.
 */
export default texts({
  // The goods
  goods: ['Goods', 'الأصناف', 'Articles'],
  categories: ['Categories', 'الفئات', 'Catégories'],
  search: ['Name or number', 'الاسم أو الرقم', 'Nom ou numéro'],
  nothingFound: ['No item found here', 'لا يوجد صنف مطابق هنا', 'Aucun article trouvé ici'],
  noPrice: ['No price', 'بلا سعر', 'Sans prix'],

  // Codes
  code: ['Code', 'الباركود', 'Code'],
  scanOrType: ['Scan or type a code', 'امسح الباركود أو اكتبه', 'Scanner ou saisir un code'],
  camera: ['Scan with the camera', 'المسح بالكاميرا', 'Scanner avec la caméra'],
  tell: ['Choose', 'اختيار', 'Choisir'],
  seen: ['Got it', 'حسنًا', 'Compris'],

  // The invoice
  invoice: ['Invoice', 'الفاتورة', 'Facture'],
  nothingYet: ['Ready for the next customer', 'جاهز للعميل التالي', 'Prêt pour le client suivant'],
  nothingYetHint: [
    'Scan the goods, or tap them.',
    'امسح الأصناف أو اضغط عليها.',
    'Scannez les articles, ou touchez-les.',
  ],
  remove: ['Take off', 'إزالة', 'Retirer'],
  customer: ['Customer', 'العميل', 'Client'],

  // Its keys
  hold: ['Hold', 'تعليق', 'En attente'],
  onHold: ['On hold', 'الفواتير المعلقة', 'En attente'],
  andOthers: ['{0} and {1} more', '{0} و{1} غيره', '{0} et {1} autres'],
  cashOrCredit: ['Cash or credit', 'نقدي أو آجل', 'Comptant ou crédit'],
  cash: ['Cash invoice', 'فاتورة نقدية', 'Facture au comptant'],
  credit: ['Credit invoice', 'فاتورة آجلة', 'Facture à crédit'],
  lastReceipt: ['Last receipt', 'آخر إيصال', 'Dernier reçu'],
  clearAll: ['Clear all', 'مسح الكل', 'Tout effacer'],
  otherWays: ['Card or other', 'بطاقة أو غيرها', 'Carte ou autre'],
  payCash: ['Pay cash', 'دفع نقدي', 'Espèces'],
  payNow: ['Pay now', 'الدفع الآن', 'Payer maintenant'],
  onCredit: ['On credit', 'على الحساب', 'À crédit'],
});

// A code may have companions: `.more` explains the question, and `.yes` names the key that agrees
// to it, so that the cashier reads "Clear all" there. They belong to the message whose code stands
// before the dot, and have to be renamed along with it. Where `{0}` follows a line break, the
// goods in question are listed below the sentence. `ALLWVOIDINVITMSMsg` is named by `mayVoid` for
// sales and returns alike, so its words must fit both, and the tests of returns look for the
// English ones.
messages({
  ChangeIsDue: ['Change: {0}', 'الباقي للعميل: {0}', 'Monnaie à rendre : {0}'],
  UnknownGoods: [
    'Nothing here has this code',
    'لا يوجد هنا صنف بهذا الباركود',
    'Aucun article ici ne porte ce code',
  ],
  GoodsLeftOut: [
    'It does not go on this invoice',
    'لا يمكن إضافته إلى هذه الفاتورة',
    'Il ne va pas sur cette facture',
  ],
  TellWhichGoods: ['Say which ones they are', 'حدد أيها المقصود', 'Précisez lesquels'],
  GoOnWithout: [
    'Go on without these?\n{0}',
    'هل تريد المتابعة بدون هذه الأصناف؟\n{0}',
    'Continuer sans ces articles ?\n{0}',
  ],
  'GoOnWithout.yes': ['Go on', 'متابعة', 'Continuer'],
  GoOnAfterClosing: [
    'The day is closed and its money counted. Go on all the same?',
    'تم إغلاق يوم العمل وعدّ النقد. هل تريد المتابعة رغم ذلك؟',
    "La journée est clôturée et l'argent compté. Continuer quand même ?",
  ],
  'GoOnAfterClosing.more': [
    'What you take or pay out now is not in that count.',
    'ما تقبضه أو تدفعه الآن لا يدخل في هذا العدّ.',
    "Ce que vous encaissez ou remboursez maintenant n'y figure pas.",
  ],
  'GoOnAfterClosing.yes': ['Go on', 'متابعة', 'Continuer'],
  ShowInProcessInvoices: ['On hold', 'الفواتير المعلقة', 'En attente'],
  selectCustomer: ['Customer', 'العميل', 'Client'],
  NoInProcessInvoice: ['No invoice is on hold', 'لا توجد فواتير معلقة', 'Aucune facture en attente'],
  deleteAllItems: [
    'Take everything off the invoice?',
    'هل تريد إزالة كل الأصناف من الفاتورة؟',
    'Retirer tous les articles de la facture ?',
  ],
  'deleteAllItems.yes': ['Clear all', 'مسح الكل', 'Tout effacer'],
  AnotherCustomer: [
    'Begin a new invoice for {0}?',
    'هل تريد بدء فاتورة جديدة باسم {0}؟',
    'Commencer une nouvelle facture pour {0} ?',
  ],
  'AnotherCustomer.more': [
    'He has prices of his own, so what you have entered goes.',
    'لهذا العميل أسعاره الخاصة، لذلك سيُمسح ما أدخلته.',
    'Ce client a ses propres prix : votre saisie sera effacée.',
  ],
  'AnotherCustomer.yes': ['New invoice', 'فاتورة جديدة', 'Nouvelle facture'],
  ScannedTooLate: [
    'Scanned after the sale, and on no invoice:\n{0}',
    'تم المسح بعد البيع ولم يُضف إلى أي فاتورة:\n{0}',
    'Scanné après la vente, sur aucune facture :\n{0}',
  ],
  ALLWVOIDINVITMSMsg: [
    'A supervisor has to allow that goods are taken off',
    'يلزم إذن من المشرف لإزالة الأصناف',
    'Un superviseur doit autoriser le retrait des articles',
  ],
});
