/*
 * Holds the wording of the delivery screens in English, Arabic and French. The views read the
 * default export by property and hand an entry to screen.text, together with the values for its
 * placeholders. The messages call returns nothing that is used here: it takes effect when this
 * module loads, and its entries are then named by string, as in save.refuse('InvoiceIsDelivered',
 * ...). A key renamed there has to be renamed where that string is written as well.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * Each entry keeps the order English, Arabic, French, and swapping two of them would show the
 * wrong language. A placeholder may move within the sentence but has to stand in all three: with
 * '6 pcs', missingQty reads '6 pcs missing' in English and 'manque 6 pcs' in French. Two names are
 * close: allDelivered is the notice for an empty list of invoices, allDeliveredKey the button that
 * fills in all lines.
 */
export default texts({
  title: ['Proof of delivery', 'إثبات التسليم', 'Preuve de livraison'],
  asked: ['Updated', 'آخر تحديث', 'Mis à jour'],
  returnToVendor: ['Return to vendor', 'إرجاع للمورد', 'Retour au fournisseur'],
  refresh: ['Refresh', 'تحديث', 'Actualiser'],
  notRead: ['The company cannot be reached', 'تعذّر الاتصال بالشركة', "L'entreprise est injoignable"],
  notReadHint: [
    'It lists what this customer still has to get. Refresh when you have a network.',
    'الشركة هي التي تحدد ما بقي تسليمه لهذا العميل. حدّث القائمة عند توفر الشبكة.',
    'Elle sait ce que ce client doit encore recevoir. Actualisez dès que vous avez du réseau.',
  ],
  allDelivered: ['Nothing left to deliver', 'لا شيء بانتظار التسليم', 'Rien à livrer'],
  allDeliveredHint: [
    'This customer has got everything that the company has invoiced to him.',
    'استلم هذا العميل كل ما فوترته له الشركة.',
    "Ce client a reçu tout ce que l'entreprise lui a facturé.",
  ],

  // One invoice
  oneInvoice: ['What was delivered?', 'ما الذي تم تسليمه؟', "Qu'avez-vous livré ?"],
  allDeliveredKey: ['All delivered', 'تم تسليم الكل', 'Tout est livré'],
  deliverAllOf: ['All delivered: {0}', 'تم تسليم الكل: {0}', 'Tout livré : {0}'],
  allOfIt: ['All: {0}', 'الكل: {0}', 'Tout : {0}'],
  delivered: ['Delivered', 'المسلَّم', 'Livré'],
  checked: ['Checked', 'تمت المراجعة', 'Vérifiés'],
  ofLines: ['of {0}', 'من {0}', 'sur {0}'],
  invoicedQty: ['{0} invoiced', 'المفوتر {0}', '{0} facturé'],
  missingQty: ['{0} missing', 'ناقص {0}', 'manque {0}'],
  why: ['Why?', 'لماذا؟', 'Pourquoi ?'],
  whyMissing: ['Why not all of it: {0}', 'سبب النقص: {0}', 'Pourquoi pas tout : {0}'],
  more: ['One pack more', 'إضافة عبوة', 'Un colis de plus'],
  none: ['None delivered', 'لم يُسلَّم شيء', 'Rien de livré'],
  less: ['One pack less', 'إنقاص عبوة', 'Un colis de moins'],
  details: ['Details', 'التفاصيل', 'Détails'],
  deliveredBy: ['Delivered by', 'سلّمها', 'Livré par'],
  whoDelivered: ['Who delivered?', 'من سلّمها؟', 'Livré par qui ?'],
  sortBy: ['Sort', 'ترتيب', 'Trier'],
  reset: ['Start again', 'البدء من جديد', 'Recommencer'],

  // All of it
  summary: ['Before you save', 'قبل الحفظ', "Avant d'enregistrer"],
  invoiced: ['Invoiced', 'المفوتر', 'Facturé'],
  missing: ['Missing', 'الناقص', 'Manquant'],
  save: ['Save', 'حفظ', 'Enregistrer'],
  saveAndSend: ['Save and send', 'حفظ وإرسال', 'Enregistrer et envoyer'],
  goesBack: [
    'Missing: {0}. This is noted as a return to the vendor.',
    'الناقص: {0}. سيُسجَّل كإرجاع للمورد.',
    'Manquant : {0}. Ce sera noté en retour au fournisseur.',
  ],
});

// An ending ties a text to its message: '.more' explains it, '.yes' and '.no' are the answers to a
// question. Placeholders count through the whole message and do not start again in '.more'.
// InvoiceIsDelivered gets the invoice number as {0} for its title and the number of the earlier
// proof as {1} for the explanation. For TotalPODMsg the explanation is nothing but the fourth
// value, so the caller supplies that text complete.
messages({
  cancelPOD: ['Leave this delivery?', 'ترك هذا التسليم؟', 'Abandonner cette livraison ?'],
  'cancelPOD.more': [
    'What you have entered will be lost. The invoice waits as it was.',
    'سيُفقد ما أدخلته، وستبقى الفاتورة كما كانت.',
    'Ce que vous avez saisi sera perdu. La facture attend telle quelle.',
  ],
  'cancelPOD.yes': ['Leave', 'ترك', 'Abandonner'],
  'cancelPOD.no': ['Stay', 'البقاء', 'Rester'],
  OverOriginalQty: ['Only {0} were invoiced', 'تمت فوترة {0} فقط', "Il n'y a que {0} sur la facture"],
  EnterStatusReason: [
    'Why is some of it missing: {0}?',
    'ما سبب النقص في: {0}؟',
    'Pourquoi en manque-t-il : {0} ?',
  ],
  PleaseCheckAllItems: [
    'How much was delivered: {0}?',
    'كم الكمية المسلّمة من: {0}؟',
    'Combien avez-vous livré : {0} ?',
  ],
  'PleaseCheckAllItems.more': [
    'Enter 0 if the customer has got none of it.',
    'أدخل 0 إذا لم يستلم العميل شيئًا منه.',
    "Saisissez 0 si le client n'en a pas reçu.",
  ],
  InvoiceNotTold: [
    'The company has not said what is on {0}',
    'لم ترسل الشركة محتوى الفاتورة {0}',
    "L'entreprise n'a pas indiqué le contenu de {0}",
  ],
  'InvoiceNotTold.more': [
    'Try again in a moment. If it stays so, tell your company.',
    'حاول بعد قليل. إذا تكرر ذلك فأبلغ شركتك.',
    'Réessayez dans un moment. Si cela continue, prévenez votre entreprise.',
  ],
  InvoiceIsDelivered: ['{0} was delivered already', 'تم تسليم {0} من قبل', '{0} a déjà été livrée'],
  'InvoiceIsDelivered.more': [
    'Its proof of delivery {1} is saved, and will be sent. Leave this one.',
    'إثبات التسليم {1} محفوظ وسيُرسل. اترك هذا.',
    'Sa preuve de livraison {1} est enregistrée et sera envoyée. Quittez celle-ci.',
  ],
  TotalPODMsg: ['{0}: {1} delivered of {2}?', '{0}: تم تسليم {1} من {2}؟', '{0} : {1} livrés sur {2} ?'],
  'TotalPODMsg.more': ['{3}', '{3}', '{3}'],
  'TotalPODMsg.yes': ['Save', 'حفظ', 'Enregistrer'],
  'TotalPODMsg.no': ['Back', 'رجوع', 'Revenir'],
});
