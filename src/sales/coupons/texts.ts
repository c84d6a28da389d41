/*
 * Holds the wording of the coupon screen in two groups. The labels are exported as a table, which
 * the view and the screen definition read by property. The messages are registered by a call when
 * the module loads and are found by their name, so renaming one also means changing the code that
 * refuses with it.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * Each entry gives English, Arabic and French in this order. Placeholders are filled by position:
 * piecesChosen with 0 and 1 reads "Serials: 0 of 1", so a translation may move {0} and {1} but not
 * swap their meaning.
 */
export default texts({
  technicians: ["Technicians' coupons", 'قسائم الفنيين', 'Coupons des techniciens'],
  coupons: ['Coupons', 'القسائم', 'Coupons'],
  redemption: ['Redeem coupons', 'استبدال القسائم', 'Échanger des coupons'],
  couponCount: ['Coupons: {0}', 'القسائم: {0}', 'Coupons : {0}'],
  scan: ['Scan', 'مسح', 'Scanner'],
  nothingScanned: ['No coupons yet', 'لا توجد قسائم بعد', 'Pas encore de coupon'],
  nothingScannedHint: [
    'Scan what he hands in, one after the other.',
    'امسح القسائم التي يسلّمها واحدة بعد الأخرى.',
    "Scannez ce qu'il remet, un coupon après l'autre.",
  ],
  startAgain: ['Start again', 'البدء من جديد', 'Recommencer'],
  redeem: ['Hand over', 'تسليم', 'Remettre'],
  quantity: ['Pieces', 'القطع', 'Pièces'],
  whichPieces: ['{0}: which ones?', '{0}: أي قطع؟', '{0} : lesquelles ?'],
  piecesChosen: ['Serials: {0} of {1}', 'الأرقام التسلسلية: {0} من {1}', 'Numéros de série : {0} sur {1}'],
});

// For CouponUsed, saving passes the coupon's code as {0} and the date of its redemption as {1}.
messages({
  noTechnicians: [
    'This customer has no technicians',
    'لا يوجد فنيون لدى هذا العميل',
    "Ce client n'a pas de technicien",
  ],
  SelectCouponToRedeem: ['Scan a coupon first', 'امسح قسيمة أولًا', "Scannez d'abord un coupon"],
  AlreadyScannedBarcode: [
    'This one is scanned already',
    'تم مسح هذا الرمز من قبل',
    'Celui-ci est déjà scanné',
  ],
  CouponForOtherTech: [
    'This coupon belongs to another technician',
    'هذه القسيمة تخص فنيًا آخر',
    'Ce coupon appartient à un autre technicien',
  ],
  CouponUsed: [
    'Coupon {0} was redeemed on {1}',
    'تم استبدال القسيمة {0} في {1}',
    'Le coupon {0} a été échangé le {1}',
  ],
  'CouponUsed.more': [
    'Nothing is handed over for it again.',
    'لا يُسلَّم مقابلها شيء مرة أخرى.',
    'Il ne donne plus droit à rien.',
  ],
  CouponBarcodeInvalid: ['No coupon has this code', 'لا توجد قسيمة بهذا الرمز', "Aucun coupon n'a ce code"],
  InvalidSerial: [
    'No piece on the van has this number',
    'لا توجد قطعة بهذا الرقم في الشاحنة',
    'Aucune pièce du véhicule ne porte ce numéro',
  ],
  CouponsRedeemed: ['Redeemed: {0}', 'تم الاستبدال: {0}', 'Échangés : {0}'],
});
