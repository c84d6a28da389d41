/*
 * Registers the messages of the customer card and exports its labels, in English, Arabic and
 * French. The controller refers to the messages by their keys, while the view looks the labels up
 * by name.
 */
import { messages, texts } from '../../base/translations.ts';

// These keys are used as plain strings: `customerNotHere` when the card is refused, `editCustomer`
// for the key in the title bar.
messages({
  editCustomer: ['Correct the record', 'تصحيح البيانات', 'Corriger la fiche'],
  customerNotHere: [
    'This customer is not on the device',
    'هذا العميل غير موجود على الجهاز',
    "Ce client n'est pas sur l'appareil",
  ],
  'customerNotHere.more': [
    'He comes with the next synchronisation.',
    'سيصل مع المزامنة القادمة.',
    'Il arrive avec la prochaine synchronisation.',
  ],
});

/**
 * The capitalised keys double as the kinds of documents: the view takes `texts[kind]` as the label
 * of a row. A new kind needs its text here, and renaming a key means renaming the kind as well.
 */
export default texts({
  title: ['Customer', 'العميل', 'Client'],

  balance: ['Balance', 'الرصيد', 'Solde'],
  inProcess: ['Of that, not sent yet', 'منه لم يُرسل بعد', 'Dont pas encore envoyé'],
  openOrders: ['Open orders', 'طلبيات مفتوحة', 'Commandes ouvertes'],
  creditLimit: ['Credit limit', 'حد الائتمان', 'Plafond de crédit'],
  creditLeft: ['Credit left', 'الائتمان المتاح', 'Crédit disponible'],
  payment: ['Pays', 'طريقة الدفع', 'Paiement'],
  term: ['Payment term', 'مهلة السداد', 'Délai de paiement'],

  last: ['Last time', 'آخر ما تم معه', 'La dernière fois'],
  visit: ['Visit', 'زيارة', 'Visite'],
  Invoice: ['Invoice', 'فاتورة', 'Facture'],
  Order: ['Order', 'طلبية', 'Commande'],
  Collection: ['Collection', 'تحصيل', 'Encaissement'],
  Distribution: ['Distribution', 'توزيع', 'Distribution'],
  Return: ['Return', 'مرتجع', 'Retour'],
  Expiry: ['Expiry dates', 'تواريخ الصلاحية', 'Dates de péremption'],
  Pricing: ['Price check', 'فحص الأسعار', 'Relevé de prix'],
  Rotation: ['Rotation', 'تدوير البضاعة', 'Rotation'],
  you: ['you', 'أنت', 'vous'],
  nothingYet: [
    'Nothing has been done with this customer yet.',
    'لم يتم أي عمل مع هذا العميل بعد.',
    "Rien n'a encore été fait avec ce client.",
  ],

  contact: ['Contact', 'التواصل', 'Contact'],
  email: ['E-mail', 'البريد الإلكتروني', 'E-mail'],
  area: ['Area', 'المنطقة', 'Secteur'],
  address: ['Address', 'العنوان', 'Adresse'],
  vatNumber: ['VAT number', 'الرقم الضريبي', 'Numéro de TVA'],
});
