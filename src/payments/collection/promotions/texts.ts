/*
 * Holds the words of the promotion pages and the messages around them, each as an array in the
 * order English, Arabic, French. The default export is read by the views, which hand an entry to
 * screen.text together with the values for its placeholders. The second table is passed to
 * messages while the module loads and is not exported, so it depends on this module being imported
 * somewhere. Its entries are found by their string keys, not through the export.
 */
import { messages, texts } from '../../../base/translations.ts';

/**
 * The number in braces is the position of the value passed, so a language may place it where its
 * grammar wants. Forms after a bar are chosen by that value, with # standing for the number: a
 * PayPeriod of 7 gives "If paid within 7 days". English and French list two forms, Arabic five,
 * and its forms for one and two use words without #. In someOf, {0} is a finished quantity text
 * while {1} is a count, so the two cannot be swapped. The entry for "or" joins two names;
 * optionText applies it again for a third.
 */
export default texts({
  title: ['Promotions', 'العروض', 'Promotions'],
  off: ['Off the invoice', 'خصم من الفاتورة', 'Remise sur la facture'],
  goods: ['Free goods', 'بضاعة مجانية', 'Articles offerts'],
  kinds: [
    '{0|# kind|# kinds} to choose from',
    '{0|نوع واحد|نوعان|# أنواع|# نوعًا|# نوع} للاختيار',
    '{0|# sorte|# sortes} au choix',
  ],
  within: [
    'If paid within {0|# day|# days}',
    'عند السداد خلال {0|يوم واحد|يومين|# أيام|# يومًا|# يوم}',
    'Si payée sous {0|# jour|# jours}',
  ],
  chooseGoods: ['Choose the goods', 'اختر البضاعة', 'Choisissez les articles'],
  choose: ['Choose {0}', 'اختر {0}', 'Choisissez {0}'],
  tooMuch: ['{0} too much', 'زيادة {0}', '{0} en trop'],
  ordered: ['Ordered', 'بطلبية', 'Sur commande'],
  next: ['Next', 'التالي', 'Suivant'],

  // The goods
  free: ['Free', 'مجانًا', 'Offert'],
  someOf: [
    '{0} of {1|# item|# items}',
    '{0} من {1|صنف واحد|صنفين|# أصناف|# صنفًا|# صنف}',
    '{0} parmi {1|# article|# articles}',
  ],
  or: ['{0} or {1}', '{0} أو {1}', '{0} ou {1}'],
  leftToChoose: ['Still to choose', 'المتبقي للاختيار', 'Reste à choisir'],
  leftToTakeOff: ['Too much', 'زيادة', 'En trop'],
  allChosen: ['All chosen', 'تم اختيار الكل', 'Tout est choisi'],
  allOfIt: ['All {0}', 'الكل: {0}', 'Tout : {0}'],
  whence: ['Where the goods come from', 'مصدر البضاعة', 'Provenance des articles'],
  fromVan: ['From the van', 'من الشاحنة', 'Du véhicule'],
  order: ['Order them', 'طلبها لاحقًا', 'À commander'],
  inVan: ['in the van', 'في الشاحنة', 'dans le véhicule'],
  less: ['Less of {0}', 'تقليل {0}', 'Moins de {0}'],
  more: ['More of {0}', 'زيادة {0}', 'Plus de {0}'],
  chooseAnew: ['Choose anew', 'إعادة الاختيار', 'Recommencer le choix'],
  done: ['Done', 'تم', 'Terminer'],
  noGoods: ['This promotion has changed', 'تغيّر هذا العرض', 'Cette promotion a changé'],
  noGoodsMore: [
    'Go back to see what there is now.',
    'ارجع لترى المتاح الآن.',
    "Revenez voir ce qu'il y a maintenant.",
  ],
  noneFound: ['Nothing found', 'لا توجد نتائج', 'Aucun résultat'],

  // What has earned it
  earnedBy: ['Bought', 'المشتريات', 'Achats'],
  about: ['What has earned {0}', 'سبب استحقاق {0}', 'Ce qui a donné droit à {0}'],
  soldAndBack: ['{0} sold, {1} came back', 'بيع {0} وأُرجع {1}', '{0} vendus, {1} rendus'],
  notListed: [
    'The goods of this invoice are not on this device',
    'بضاعة هذه الفاتورة غير موجودة على الجهاز',
    'Les articles de cette facture ne sont pas sur cet appareil',
  ],
});

// A key with .more adds an explanation to the message of the same name, and .yes and .no name its
// two answers; rename them together. Messages without the answers, such as InsertCorrectQty, just
// tell something. The positions are fixed across languages: InvoiceDiscountOverRemaining takes the
// invoice first and the open amount second, though English and French say the amount first.
// ChangeBonusType takes the present goods as {0} and the new ones as {1}. Two messages open with
// the same words about the van: ChangeVoucherToFreeOrder offers a choice,
// AllowChangeVoucherToFreeOrder says that ordering is the one way.
messages({
  SelectPromotion: [
    'Choose what the customer takes: {0}',
    'اختر ما يأخذه العميل: {0}',
    'Choisissez ce que le client prend : {0}',
  ],
  InvoiceDiscountOverRemaining: [
    'Only {1} of invoice {0} is open',
    'المتبقي من الفاتورة {0} هو {1} فقط',
    'Il ne reste que {1} sur la facture {0}',
  ],
  'InvoiceDiscountOverRemaining.more': [
    'Its promotions would take more off. Leave one of them out.',
    'خصومات العروض أكبر من ذلك. استبعد أحدها.',
    'Ses remises dépassent ce montant. Retirez-en une.',
  ],
  ChangeVoucherToFreeOrder: [
    'The van has not enough: {0}',
    'كمية الشاحنة لا تكفي: {0}',
    "Le véhicule n'en a pas assez : {0}",
  ],
  'ChangeVoucherToFreeOrder.more': [
    'The free goods can be ordered. The customer gets them later.',
    'يمكن طلب البضاعة المجانية ليستلمها العميل لاحقًا.',
    'Les articles offerts peuvent être commandés. Le client les recevra plus tard.',
  ],
  'ChangeVoucherToFreeOrder.yes': ['Order them', 'اطلبها', 'Commander'],
  'ChangeVoucherToFreeOrder.no': ['Choose others', 'اختيار غيرها', 'Choisir autre chose'],
  AllowChangeVoucherToFreeOrder: [
    'The van has not enough: {0}',
    'كمية الشاحنة لا تكفي: {0}',
    "Le véhicule n'en a pas assez : {0}",
  ],
  'AllowChangeVoucherToFreeOrder.more': [
    'These goods can only be ordered.',
    'يمكن طلب هذه البضاعة فقط.',
    'Ces articles ne peuvent être que commandés.',
  ],
  ChangeBonusType: ['Take {1} in place of {0}?', 'هل تريد {1} بدلًا من {0}؟', 'Prendre {1} au lieu de {0} ?'],
  'ChangeBonusType.more': [
    'What was chosen so far is cleared.',
    'سيُلغى ما اخترته حتى الآن.',
    'Les choix faits jusque-là seront effacés.',
  ],
  'ChangeBonusType.yes': ['Change', 'تغيير', 'Changer'],
  'ChangeBonusType.no': ['Keep', 'إبقاء', 'Garder'],
  InsertCorrectQty: [
    'The free goods have to come to {0}',
    'يجب أن يكون مجموع البضاعة المجانية {0}',
    'Les articles offerts doivent faire {0}',
  ],
  InsertOptionQuantity: [
    'Choose {0} of the free goods first',
    'اختر {0} من البضاعة المجانية أولًا',
    "Choisissez d'abord {0} d'articles offerts",
  ],
  ConfirmCollectionPro: [
    'Is this what the customer wants?',
    'هل هذا ما يريده العميل؟',
    'Est-ce bien ce que veut le client ?',
  ],
  'ConfirmCollectionPro.yes': ['Go on', 'متابعة', 'Continuer'],
  'ConfirmCollectionPro.no': ['Change it', 'تعديل', 'Modifier'],
  CancelCollectionPro: [
    'Give up this collection?',
    'هل تريد التراجع عن هذا التحصيل؟',
    'Abandonner cet encaissement ?',
  ],
  'CancelCollectionPro.more': [
    'The promotions chosen will be forgotten.',
    'لن تُحفظ العروض المختارة.',
    'Les promotions choisies seront oubliées.',
  ],
  'CancelCollectionPro.yes': ['Give up', 'تراجع', 'Abandonner'],
  'CancelCollectionPro.no': ['Stay', 'البقاء', 'Rester'],
  PromotionsStay: [
    'The money does not reach invoice {0}',
    'المبلغ لا يكفي للوصول إلى الفاتورة {0}',
    "L'argent ne suffit pas pour la facture {0}",
  ],
  'PromotionsStay.more': [
    'The customer gets its promotions when he pays it.',
    'يحصل العميل على عروضها عند سدادها.',
    'Le client aura ses promotions quand il la paiera.',
  ],
  'PromotionsStay.yes': ['Go on', 'متابعة', 'Continuer'],
  'PromotionsStay.no': ['Change it', 'تعديل', 'Modifier'],
});
