/*
 * Holds the wording for paying, in two groups that are used differently. The messages are
 * registered as a side effect of loading the module and are then found by their key, so they work
 * only once it has been imported. The labels are the default export and are read as properties.
 * Each entry gives its wordings in the same order, English, Arabic, French, and a new entry has to
 * keep to it.
 */
import { messages, texts } from '../../../base/texts.ts';

// The keys are what callers pass when they show or refuse something, so renaming one here breaks
// them without a type having to complain. {0} is filled with the value passed along, for example
// the formatted amount due when an allowance is too high, and has to appear in all three wordings.
messages({
  PaymentIsTaken: [
    'The customer has paid {0} already. Keep it as an advance payment?',
    'دفع العميل {0} بالفعل. هل تريد حفظه كدفعة مقدمة؟',
    'Le client a déjà payé {0}. Les garder comme acompte ?',
  ],
  PleasefilltheReceiptReference: [
    'Enter the number of the paper receipt',
    'أدخل رقم سند القبض الورقي',
    'Saisissez le numéro du reçu papier',
  ],
  ExceedTotalSelectedInvoices: [
    'Only {0} is still to be paid',
    'المتبقي للدفع {0} فقط',
    'Il ne reste que {0} à payer',
  ],
});

/**
 * Some labels look alike but aren't interchangeable: `theRest` has a place for an amount,
 * `filledIn` has none and starts in lower case.
 */
export default texts({
  payment: ['Payment', 'الدفع', 'Paiement'],
  toPay: ['To pay', 'المطلوب', 'À payer'],
  stillToPay: ['Still to pay', 'المتبقي', 'Reste à payer'],
  onCredit: ['On credit', 'على الحساب', 'À crédit'],
  paid: ['Paid', 'المدفوع', 'Payé'],
  tooMuch: ['Too much', 'زيادة', 'En trop'],
  allowance: ['Allowance', 'السماح', 'Abattement'],
  creditAfter: ['Credit left', 'الائتمان المتاح', 'Crédit restant'],
  salesmanCreditAfter: ['Your credit left', 'ائتمانك المتاح', 'Votre crédit restant'],
  theRest: ['The rest: {0}', 'الباقي: {0}', 'Le reste : {0}'],
  filledIn: ['the rest', 'الباقي', 'le reste'],
  balance: ['{0} in advance', 'رصيد {0}', '{0} en acompte'],
  points: ['worth {0}', 'بقيمة {0}', "d'une valeur de {0}"],
  details: ['Receipt details', 'تفاصيل السند', 'Détails du reçu'],
  customer: ['Customer', 'العميل', 'Client'],
  save: ['Save', 'حفظ', 'Enregistrer'],
  none: ['No way to pay', 'لا توجد طرق دفع', 'Aucun mode de paiement'],
  noneHint: [
    'The company offers none for this document.',
    'لم تحدد الشركة طريقة دفع لهذا المستند.',
    "L'entreprise n'en propose pas pour ce document.",
  ],

  // The payments of one kind
  amount: ['Amount', 'المبلغ', 'Montant'],
  amountIn: ['Amount in {0}', 'المبلغ بـ {0}', 'Montant en {0}'],
  rate: ['Rate', 'سعر الصرف', 'Cours'],
  currency: ['Currency', 'العملة', 'Devise'],
  chequeNumber: ['Cheque number', 'رقم الشيك', 'Numéro du chèque'],
  cardNumber: ['Card number', 'رقم البطاقة', 'Numéro de carte'],
  paymentNumber: ['Payment number', 'رقم العملية', 'Numéro du paiement'],
  transferNumber: ['Transfer number', 'رقم الحوالة', 'Numéro du virement'],
  dueDate: ['Due date', 'تاريخ الاستحقاق', 'Échéance'],
  transferDate: ['Date', 'التاريخ', 'Date'],
  bank: ['Bank', 'البنك', 'Banque'],
  branch: ['Branch', 'الفرع', 'Agence'],
  depositBank: ['Paid in at', 'بنك الإيداع', 'Déposé à'],
  drawer: ['Signed by', 'صاحب الشيك', 'Signé par'],
  account: ['Account', 'الحساب', 'Compte'],
  cardType: ['Card', 'البطاقة', 'Carte'],
  commission: ['Commission', 'العمولة', 'Commission'],
  note: ['Note', 'ملاحظة', 'Note'],
  counts: ['Counts', 'محتسب', 'Compte'],
  another: ['Another one', 'إضافة', 'En ajouter un'],
  remove: ['Remove', 'إزالة', 'Retirer'],
  all: ['All', 'الكل', 'Tout'],
  done: ['Done', 'تم', 'Terminé'],
});
