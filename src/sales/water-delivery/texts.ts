/*
 * Holds the wording of the water delivery in English, Arabic and French, in that order. The labels
 * are exported, and the view and the title bar use them directly. The messages are looked up by
 * key instead, so the module has to be loaded before one is shown; that is why code which only
 * names a key imports it for its effect alone.
 */
import { messages, texts } from '../../base/translations.ts';

export default texts({
  WaterDelivery: ['Water for coupons', 'مياه مقابل قسائم', 'Eau contre bons'],
  serial: ['Number of the coupon', 'رقم القسيمة', 'Numéro du bon'],
  add: ['Add', 'إضافة', 'Ajouter'],
  barcode: ['Scan a coupon', 'مسح قسيمة', 'Scanner un bon'],
  coupons: ['Coupons', 'القسائم', 'Bons'],
  items: ['Items', 'الأصناف', 'Articles'],
  handOver: ['Deliver', 'تسليم', 'Livrer'],
  nothingRead: ['No coupon yet', 'لا توجد قسائم بعد', 'Pas encore de bon'],
  nothingReadHint: [
    'Scan the coupons that the customer gives you, or type their numbers.',
    'امسح القسائم التي يعطيك إياها العميل أو اكتب أرقامها.',
    'Scannez les bons que le client vous donne, ou saisissez leurs numéros.',
  ],
});

// The {0} takes the first parameter: refusing 5002 reads 'Coupon 5002 has been used already'. Keys
// with .more, .yes or .no go with the message named before the dot, so they must be renamed
// together.
messages({
  InvalidCouponSerial: ['No coupon has this number', 'لا توجد قسيمة بهذا الرقم', "Aucun bon n'a ce numéro"],
  CouponAlreadyScanned: ['This coupon is in already', 'هذه القسيمة مُدخلة بالفعل', 'Ce bon est déjà saisi'],
  BookletCouponUsed: [
    'Coupon {0} has been used already',
    'تم استخدام القسيمة {0} من قبل',
    'Le bon {0} a déjà été utilisé',
  ],
  'BookletCouponUsed.more': [
    'Nothing is delivered for it again.',
    'لا يُسلَّم مقابلها شيء مرة أخرى.',
    'Il ne donne plus droit à rien.',
  ],
  ConfirmStockTaking: ['Coupons: {0}', 'القسائم: {0}', 'Bons : {0}'],
  'ConfirmStockTaking.more': [
    'Once the goods are delivered, the coupons are used.',
    'بعد تسليم البضاعة تصبح القسائم مستخدمة.',
    'Une fois la marchandise livrée, les bons sont utilisés.',
  ],
  'ConfirmStockTaking.yes': ['Deliver', 'تسليم', 'Livrer'],
  'ConfirmStockTaking.no': ['Back', 'رجوع', 'Retour'],
});
