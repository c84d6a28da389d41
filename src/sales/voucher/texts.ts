/*
 * Holds the wording that the voucher's item list and summary share, in three languages. Other
 * modules import the result and pick a wording by its key: the summary's actions take `discount`
 * and `sortBy` as their labels, and `screen.text` turns such an entry into the words to show.
 * Nothing here depends on a voucher or its state, so figures come in only through placeholders.
 */
import { texts } from '../../base/texts.ts';

/**
 * Each entry is English, Arabic, French, in that order: the position alone tells the language, so
 * two swapped strings would show the wrong one. A `{0}` has to stand in all three strings of an
 * entry, though its place may differ: with 3, `items` reads "3 items" in English, while Arabic
 * puts the number last. One item has its own entry, `oneItem`, because "1 items" would be wrong.
 * Renaming a key means changing the modules that read it, as with `sortBy`, which is both an
 * action's label and its menu's title.
 */
export default texts({
  // The item list
  search: ['Name, number or barcode', 'الاسم أو الرقم أو الباركود', 'Nom, numéro ou code-barres'],
  scan: ['Scan a barcode', 'مسح الباركود', 'Scanner un code-barres'],
  sold: ['Sold', 'المباع', 'Vendu'],
  pieces: ['Pieces', 'العدد', 'Pièces'],
  piecesReturned: ['Pieces returned', 'عدد المرتجع', 'Pièces retournées'],
  bonusReturned: ['Free returned', 'المجاني المرتجع', 'Gratuit retourné'],
  bonusPieces: ['Bonus pieces', 'عدد المجاني', 'Pièces gratuites'],
  ordered: ['Ordered', 'المطلوب', 'Commandé'],
  returned: ['Returned', 'المرتجع', 'Retourné'],
  onVan: ['on the van', 'في السيارة', 'dans le camion'],
  notOnVan: ['None on the van', 'غير متوفر في السيارة', 'Rien dans le camion'],
  inWarehouse: ['in the warehouse', 'في المستودع', "dans l'entrepôt"],
  notInWarehouse: ['None in the warehouse', 'غير متوفر في المستودع', "Rien dans l'entrepôt"],
  noPrice: ['No price', 'بلا سعر', 'Sans prix'],
  items: ['{0} items', 'الأصناف: {0}', '{0} articles'],
  oneItem: ['1 item', 'صنف واحد', '1 article'],
  nothingYet: ['Choose the items', 'اختر الأصناف', 'Choisissez les articles'],
  entered: ['Entered so far', 'ما تم إدخاله', 'Déjà saisi'],
  next: ['Next', 'التالي', 'Suivant'],
  more: ['More', 'المزيد', 'Plus'],
  nothingFound: ['No item found', 'لا يوجد صنف مطابق', 'Aucun article trouvé'],
  searchHint: [
    'Try a part of the name or of the number.',
    'جرّب جزءًا من الاسم أو الرقم.',
    'Essayez une partie du nom ou du numéro.',
  ],

  // What else can be done there
  payment: ['Payment', 'طريقة الدفع', 'Paiement'],
  payLater: ['Pay later', 'الدفع لاحقًا', 'Payer plus tard'],
  categories: ['Categories', 'الفئات', 'Catégories'],
  onlyOnVan: ['On the van', 'المتوفر', 'Dans le camion'],
  sortBy: ['Sort', 'ترتيب', 'Trier'],
  startAgain: ['Clear all', 'مسح الكل', 'Tout effacer'],

  // Where the goods come from
  bonus: ['Bonus', 'المجاني', 'Gratuit'],
  promotion: ['Promotion', 'العرض', 'Promotion'],
  takeFrom: ['{0}: which ones?', '{0}: من أيها؟', '{0} : lesquels ?'],
  several: ['Several of them …', 'أكثر من واحدة …', 'Plusieurs …'],
  until: ['until {0}', 'حتى {0}', "jusqu'au {0}"],
  inWhichState: ['{0}: in which state?', '{0}: بأي حالة؟', '{0} : dans quel état ?'],
  stillToChoose: ['{0} to choose', 'باقي الاختيار: {0}', '{0} à choisir'],

  // The summary
  summary: ['Summary', 'الملخص', 'Récapitulatif'],
  free: ['free', 'مجانًا', 'gratuit'],
  value: ['Goods', 'البضاعة', 'Marchandises'],
  discount: ['Discount', 'الخصم', 'Remise'],
  discounts: ['Which discounts', 'تفاصيل الخصم', 'Détail des remises'],
  extraCharge: ['Extra charge', 'رسوم إضافية', 'Supplément'],
  excise: ['Excise', 'الضريبة الانتقائية', 'Accise'],
  tax: ['Tax', 'الضريبة', 'Taxe'],
  stampTax: ['Stamp tax', 'رسم الطوابع', 'Droit de timbre'],
  total: ['Total', 'الإجمالي', 'Total'],
  save: ['Save', 'حفظ', 'Enregistrer'],
});
