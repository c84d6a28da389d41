/** The numbering records of the owner, with the next serial of each kind. */
import { bfrdOwnerVou, type VoucherCode } from '../../src/data/tables/vouchers.ts';
import { inLan, type Names, rows } from '../data.ts';
import { demo } from './demo.ts';

/**
 * Builds one numbering record from a line of the table below. The names must come in the order
 * English, Arabic, French, because the draft names take them by index and add the word for a draft
 * in that same language: 'Order' becomes 'Order (draft)', 'Commande' becomes 'Commande
 * (brouillon)'. A list in another order would mix the languages without any error. VouTypeCode is
 * typed, so a code that VoucherCode lacks doesn't compile, while the number and the prefix are
 * taken as they are. The signature is 0 unless a line ends with a 1, as those of FREEORDER and
 * PROOFOFDLVRY do.
 */
const kind = (
  VouTypeID: number,
  VouTypeCode: VoucherCode,
  VouPrefix: string,
  CurrentSerial: number,
  names: Names,
  /** 1: the customer signs it. */
  UseDigitalSignature: 0 | 1 = 0,
) => ({
  VouTypeID,
  VouTypeCode,
  VouPrefix,
  CurrentSerial,
  VouTypeBarcodeID: 1,
  UseDigitalSignature,
  ...inLan('VouTypeName', names),
  ...inLan('VouTypeDraft', [`${names[0]} (draft)`, `${names[1]} (مسودة)`, `${names[2]} (brouillon)`]),
});

// biome-ignore format: to be read as a table
export const voucherKinds = [
  // At the customer's
  kind(4, 'CASHINV', 'INV', 7, ['Cash invoice', 'فاتورة نقدية', 'Facture au comptant']),
  kind(5, 'CREDITINV', 'CRD', 12, ['Credit invoice', 'فاتورة آجلة', 'Facture à crédit']),
  kind(9, 'FREEINV', 'FRE', 3, ['Free invoice', 'فاتورة مجانية', 'Facture gratuite']),
  kind(1026, 'DELIVERYNOTE', 'DLV', 1, ['Delivery note', 'سند تسليم', 'Bon de livraison']),
  kind(10, 'RETURN', 'RET', 4, ['Return', 'مرتجع', 'Retour']),
  kind(62, 'RETRNREQST', 'RRQ', 2, ['Return request', 'طلب إرجاع', 'Demande de retour']),
  kind(1, 'ORDER', 'ORD', 31, ['Order', 'طلبية', 'Commande']),
  kind(2, 'FREEORDER', 'FOR', 1, ['Free order', 'طلبية مجانية', 'Commande gratuite'], 1),
  kind(41, 'GIFTORDER', 'GFT', 1, ['Gift order', 'طلبية هدايا', 'Commande de cadeaux']),
  kind(105, 'PRICEQUOTATION', 'QUO', 5, ['Price quotation', 'عرض سعر', 'Devis']),
  kind(93, 'CUSSTOCKREQ', 'CSR', 1, ['Customer stock request', 'طلب بضاعة عميل', 'Demande de stock client']),
  kind(107, 'PROOFOFDLVRY', 'POD', 1, ['Proof of delivery', 'إثبات تسليم', 'Preuve de livraison'], 1),
  kind(1015, 'COUPONREDEEM', 'CPN', 1, ['Coupon redemption', 'استبدال قسائم', 'Échange de coupons']),
  kind(1016, 'WATERDELIVERY', 'WTR', 1, ['Water delivery', 'توصيل مياه', "Livraison d'eau"]),

  // Money
  kind(3, 'RECEIPT', 'REC', 18, ['Receipt', 'سند قبض', 'Reçu']),
  kind(69, 'ADVANCENOTE', 'ADV', 1, ['Advance payment', 'دفعة مقدمة', 'Acompte']),
  kind(26, 'CREDITNOTE', 'CRN', 1, ['Credit note', 'إشعار دائن', 'Avoir']),
  kind(80, 'DISCOUNTCN', 'DCN', 1, ['Discount credit note', 'إشعار دائن بخصم', 'Avoir de remise']),
  kind(90, 'CREDITNOTEREQ', 'CNR', 1, ['Credit note request', 'طلب إشعار دائن', "Demande d'avoir"]),
  kind(109, 'CASHTRANSFER', 'CTR', 1, ['Cash transfer', 'تحويل نقد', 'Transfert de caisse']),
  kind(1013, 'WORKINGDAY', 'DAY', 1, ['Working day', 'يوم عمل', 'Journée de travail']),

  // Stock
  kind(7, 'LOADORDER', 'LOD', 1, ['Load', 'تحميل', 'Chargement']),
  kind(21, 'UNLOADORDER', 'UNL', 1, ['Unload', 'تفريغ', 'Déchargement']),
  kind(32, 'STOCKIOLOAD', 'SIL', 1, ['Prepared load', 'تحميل مجهّز', 'Chargement préparé']),
  kind(38, 'STOCKIOUNLOAD', 'SIU', 1, ['Prepared unload', 'تفريغ مجهّز', 'Déchargement préparé']),
  kind(77, 'STOCKREQUEST', 'SRQ', 1, ['Stock request', 'طلب بضاعة', 'Demande de stock']),
  kind(78, 'STOCKUNLOADRQST', 'URQ', 1, ['Unload request', 'طلب تفريغ', 'Demande de déchargement']),
  kind(79, 'UNLOADREQUEST', 'UNR', 1, ['Unload request', 'طلب تفريغ', 'Demande de déchargement']),
  kind(1011, 'STOCKTAKING', 'STK', 1, ['Stocktaking', 'جرد', 'Inventaire']),
  kind(1012, 'STOCKADJUSTMENT', 'ADJ', 1, ['Stock adjustment', 'تسوية مخزون', 'Ajustement de stock']),
  kind(74, 'STOREADJUSTMENT', 'SAJ', 1, ['Store adjustment', 'تسوية مستودع', "Ajustement d'entrepôt"]),
  kind(1024, 'STOCKTRANSFER', 'TRF', 1, ['Stock transfer', 'نقل مخزون', 'Transfert de stock']),
  kind(22, 'ITEMEXCHANGE', 'EXC', 1, ['Goods exchange', 'تبادل بضاعة', 'Échange de marchandises']),

  // In the shop
  kind(16, 'DISTRIBUTION', 'DST', 1, ['Shop check', 'فحص المتجر', 'Relevé en magasin']),
  kind(97, 'SALESOUTCHK', 'SOC', 1, ['Sell-out check', 'فحص المبيعات', 'Contrôle des ventes']),
  kind(18, 'PRICING', 'PRC', 1, ['Price check', 'فحص الأسعار', 'Relevé de prix']),
  kind(42, 'LOCATIONTRACK', 'LOC', 1, ['Shelf check', 'فحص الرفوف', 'Contrôle des rayons']),
  kind(43, 'EXPIRYDAMAGE', 'EXP', 1, ['Dates and damage', 'الصلاحية والتلف', 'Dates et casse']),
  kind(17, 'SHELVING', 'SHV', 1, ['Shelf places', 'مواضع الرفوف', 'Places en rayon']),
  kind(1018, 'FIXTURECHECK', 'FXC', 1, ['Equipment check', 'فحص التجهيزات', 'Contrôle des équipements']),
  kind(128, 'FIXTUREREQ', 'FXR', 1, ['Equipment request', 'طلب تجهيزات', "Demande d'équipement"]),
  kind(1020, 'MARKETSURVEY', 'SUR', 1, ['Survey', 'استبيان', 'Enquête']),
  kind(1027, 'COMPSURVEY', 'CMP', 1, ['Market survey', 'مسح السوق', 'Étude de marché']),
  kind(1021, 'MERCHIMAGE', 'IMG', 1, ['Photos', 'صور', 'Photos']),
  kind(94, 'RETURNTOVENDOR', 'RTV', 1, ['Return to vendor', 'إرجاع للمورد', 'Retour au fournisseur']),

  // Technicians' loyalty
  kind(1022, 'FREDEEM', 'FRD', 1, ['Redemption', 'استبدال', 'Échange']),
  kind(1023, 'FUNLOAD', 'FUL', 1, ['Giveaway', 'توزيع هدايا', 'Remise de cadeaux']),

  // What no customer sees
  kind(1001, 'LOGSERIAL', '', 1, ['Activity log', 'سجل النشاط', "Journal d'activité"]),
  kind(1002, 'ACREASON', 'ACR', 1, ['Approval', 'موافقة', 'Autorisation']),
];

/**
 * The records are the same for every role. `users.ts` goes through the same table to give each
 * user a privilege for each kind, so a new line here also adds one row per user there, and its
 * place becomes the Sequence: CASHINV has 1, CREDITINV 2. Moving a line renumbers those after it.
 * The sales codes there are plain strings: if one is renamed only here, it no longer matches, and
 * roles that don't sell get all privileges for it. The numbers of VOUCHER in `trackedVouchers.ts`
 * are written out again, so a changed VouTypeID has to be changed there as well.
 */
export default demo(() => [rows(bfrdOwnerVou, voucherKinds)]);
