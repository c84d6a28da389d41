/*
 * Holds the words of the options screens and of the customer card, in English, Arabic and French.
 * The first table is the default export: views and field definitions pick an entry by its key and
 * hand it to `dialog.text` or use it as a label. The second table is handed to `messages` while
 * the module loads, and nothing is exported from it, so its entries are known by their names
 * alone.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * The order within an entry is fixed: English, Arabic, French. `{0}` takes the first value given
 * along with the text. In `discountWithin` that value also picks one of the forms between the
 * bars, and `#` is the number itself: 1 gives "Discount within 1 day", 10 gives "Discount within
 * 10 days". Arabic needs five forms where the other two languages have two. The customer card
 * types its labels as keys of this table, so a renamed key must be changed there too.
 */
export default texts({
  deliveryDate: ['Delivery date', 'تاريخ التسليم', 'Date de livraison'],
  orderNumber: ['Order number of the customer', 'رقم طلب العميل', 'Numéro de commande du client'],
  orderDate: ['Order date of the customer', 'تاريخ طلب العميل', 'Date de commande du client'],
  closingDate: ['Closing date', 'تاريخ الإغلاق', 'Date de clôture'],
  validFrom: ['Valid from', 'ساري من', 'Valable du'],
  validTo: ['Valid until', 'ساري حتى', "Valable jusqu'au"],
  referenceDate: ['Reference date', 'التاريخ المرجعي', 'Date de référence'],
  invoice: ['Number of the invoice', 'رقم الفاتورة', 'Numéro de la facture'],
  choice: ['Choice', 'الاختيار', 'Choix'],
  promotions: ['Promotions', 'العروض', 'Promotions'],
  pictures: ['Pictures', 'الصور', 'Photos'],
  attachments: ['Attachments', 'المرفقات', 'Pièces jointes'],
  fulfils: ['Requests on it: {0}', 'الطلبات المشمولة: {0}', 'Demandes comprises : {0}'],
  relatedReturn: ['See the return', 'عرض المرتجع', 'Voir le retour'],
  reference: ['Reference number', 'الرقم المرجعي', 'Numéro de référence'],
  note: ['Note', 'ملاحظة', 'Note'],
  delayedCheques: ['Pay by post-dated cheques', 'الدفع بشيكات مؤجلة', 'Payer par chèques postdatés'],
  byBatch: ['Count by expiry date', 'الجرد حسب تاريخ الصلاحية', "Compter par date d'expiration"],
  askStock: ['Ask for the warehouse stock', 'تحديث كميات المستودع', "Demander le stock de l'entrepôt"],
  stockIsFresh: [
    'The warehouse stock is up to date',
    'كميات المستودع محدّثة',
    "Le stock de l'entrepôt est à jour",
  ],

  // The card of a customer
  creditLeft: ['Credit left', 'الائتمان المتاح', 'Crédit disponible'],
  due: ['Due now', 'المستحق الآن', 'Échu'],
  creditLimit: ['Credit limit', 'حد الائتمان', 'Plafond de crédit'],
  creditUsed: ['Credit used', 'الائتمان المستخدم', 'Crédit utilisé'],
  chequeLimit: ['Cheque limit', 'حد الشيكات', 'Plafond de chèques'],
  chequesUsed: ['Open cheques', 'الشيكات القائمة', 'Chèques en cours'],
  chequesLeft: ['Left for cheques', 'المتاح للشيكات', 'Disponible en chèques'],
  chequePeriod: ['Cheques dated ahead', 'أقصى أجل للشيك', 'Chèques postdatés de'],
  balance: ['Account balance', 'رصيد الحساب', 'Solde du compte'],
  dueDays: ['Days to pay', 'مهلة السداد', 'Délai de paiement'],
  engagementLimit: ['Total exposure limit', 'حد الالتزام الكلي', "Plafond d'engagement"],
  atRisk: ['At risk', 'القيمة المعرضة للخطر', 'Valeur à risque'],
  engagementLeft: ['Exposure left', 'الالتزام المتاح', 'Engagement disponible'],
  discountWithin: [
    'Discount within {0|# day|# days}',
    'خصم السداد خلال {0|يوم واحد|يومين|# أيام|# يومًا|# يوم}',
    'Remise sous {0|# jour|# jours}',
  ],
});

// These names are plain strings that no import ties to their users, so a renamed one is not
// noticed by the type checker here. A name ending in `.more` belongs to the entry without it: the
// first says what happened, the second how to go on.
messages({
  noteMessage: ['Note', 'ملاحظة', 'Note'],
  referenceNumberMessage: ['Reference number', 'الرقم المرجعي', 'Numéro de référence'],
  RefNoMessage: ['Reference number', 'الرقم المرجعي', 'Numéro de référence'],
  authorizationMessage: ['Authorisation code', 'رمز التفويض', "Code d'autorisation"],
  shippingAddressMessage: ['Deliver to', 'التسليم إلى', 'Livrer à'],
  deliveryPersonMessage: ['Delivered by', 'مندوب التوصيل', 'Livré par'],
  optionsMessage: ['Options', 'خيارات', 'Options'],

  IncorrectDeliveryDate: [
    'The delivery date has passed',
    'تاريخ التسليم مضى',
    'La date de livraison est passée',
  ],
  'IncorrectDeliveryDate.more': [
    'Choose today or a later day.',
    'اختر اليوم أو يومًا لاحقًا.',
    "Choisissez aujourd'hui ou un jour à venir.",
  ],
  InvalidConnectionAndDataIsOffline: [
    'The warehouse cannot be asked now',
    'لا يمكن الاتصال بالمستودع الآن',
    "L'entrepôt ne répond pas",
  ],
  'InvalidConnectionAndDataIsOffline.more': [
    'You go on with the quantities known so far.',
    'تابع بالكميات المعروفة حتى الآن.',
    'Vous continuez avec les quantités connues.',
  ],
});
