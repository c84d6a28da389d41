/*
 * Holds the wording of the promotion editors, each entry in English, Arabic and French, in that
 * order. The default export is for views, which pass an entry to `dialog.text` with the values for
 * its placeholders: `less` with a name fills `{0}` in "Less of {0}". The messages below are
 * registered when the module is imported.
 */
import { messages, texts } from '../../base/translations.ts';

export default texts({
  whichFree: ['Which goods are free?', 'أي بضاعة مجانية؟', 'Quels articles offerts ?'],
  whichCheaper: ['Which goods are cheaper?', 'أي بضاعة مخفّضة؟', 'Quels articles remisés ?'],
  free: ['Free', 'مجانًا', 'Gratuit'],
  pieces: ['Pieces', 'القطع', 'Pièces'],
  off: ['Discount', 'الخصم', 'Remise'],
  earned: ['Points', 'النقاط', 'Points'],
  leftToChoose: ['Still to choose', 'المتبقي للاختيار', 'Reste à choisir'],
  toChoose: ['{0} to choose', 'المتبقي للاختيار: {0}', '{0} à choisir'],
  leftToTakeOff: ['Too much', 'زيادة', 'En trop'],
  allChosen: ['All chosen', 'تم اختيار الكل', 'Tout est choisi'],
  less: ['Less of {0}', 'تقليل {0}', 'Moins de {0}'],
  more: ['More of {0}', 'زيادة {0}', 'Plus de {0}'],
  details: ['About batch {0}', 'تفاصيل التشغيلة {0}', 'À propos du lot {0}'],
  allOfIt: ['All {0}', 'الكل: {0}', 'Tout : {0}'],
  inStock: ['in stock', 'متوفر', 'en stock'],
  done: ['Done', 'تم', 'Terminer'],
});

// Nothing is exported here, so these messages are known by their keys alone, and renaming one
// breaks whoever names it by string. `{0}` has to stay in all three languages, or the value is
// lost in one of them.
messages({
  EnterBonusQty: ['Enter its weight first', 'أدخل الوزن أولًا', "Saisissez d'abord le poids"],
  NearestInt: [
    'That many pieces do not weigh this much',
    'هذا العدد لا يطابق الوزن',
    'Ce nombre de pièces ne pèse pas autant',
  ],
  InvalidItemQty: [
    'That is more than there is to choose',
    'الكمية أكبر من المتاح للاختيار',
    "C'est plus qu'il n'y a à choisir",
  ],
  QtyOverExpected: [
    'The promotion gives less of this item',
    'العرض يمنح كمية أقل من هذا الصنف',
    'La promotion donne moins de cet article',
  ],
  InvalidItemDiscount: [
    'The promotion gives a smaller discount here',
    'خصم العرض على هذا الصنف أقل',
    'La remise de la promotion est plus petite ici',
  ],
  InvalidProQty: [
    'The invoice gave less of it',
    'الكمية المجانية في الفاتورة أقل',
    'La facture en a donné moins',
  ],
  InvalidEnteredPackingUnit: [
    'This is only given in full units: {0}',
    'تُعطى بوحدات كاملة فقط: {0}',
    'Se donne seulement en unités entières : {0}',
  ],
});
