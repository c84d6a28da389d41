/*
 * Holds the wording of the warehouse order screens in English, Arabic and French. The exported
 * texts are used directly, by the lists and by the stages, for titles, buttons and hints. The
 * messages are handed over by a call whose result is not kept, so they are there once this module
 * has been loaded, and are then referred to by name, as the stages do with their question and what
 * they tell at the end.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * The position in the array decides the language, so a new text needs all three in the same order:
 * English, Arabic, French. Numbers in braces are filled in on use and may stand anywhere in the
 * sentence: share with 3 and 5 reads '3 of 5'.
 */
export default texts({
  ordered: ['Orders of the vans', 'طلبات الشاحنات', 'Commandes des véhicules'],
  toPick: ['Orders to pick', 'طلبات للتجهيز', 'Commandes à préparer'],
  nothingOrdered: ['No order waits', 'لا توجد طلبات بانتظارك', "Aucune commande n'attend"],
  nothingOrderedHint: [
    'What supervisors order for their vans appears here.',
    'تظهر هنا طلبات المشرفين لشاحناتهم.',
    'Ce que les superviseurs commandent apparaît ici.',
  ],
  nothingToPick: ['Nothing to pick', 'لا شيء للتجهيز', 'Rien à préparer'],
  nothingToPickHint: [
    'Orders appear here once the warehouse has accepted them.',
    'تظهر الطلبات هنا بعد قبول المستودع لها.',
    "Les commandes apparaissent ici une fois acceptées par l'entrepôt.",
  ],
  kinds: ['Which orders', 'نوع الطلبات', 'Quelles commandes'],
  all: ['All', 'الكل', 'Tout'],
  loads: ['Loads', 'تحميل', 'Chargements'],
  unloads: ['Unloads', 'تفريغ', 'Déchargements'],
  refresh: ['Refresh', 'تحديث', 'Actualiser'],
  quantity: ['Quantity', 'الكمية', 'Quantité'],
  picked: ['Picked', 'المجهّز', 'Préparé'],
  ofOrder: ['{0} ordered', 'المطلوب {0}', '{0} commandé'],
  share: ['{0} of {1}', '{0} من {1}', '{0} sur {1}'],
  accept: ['Accept', 'قبول', 'Accepter'],
  done: ['Done', 'تم', 'Terminé'],
  sendBack: ['Send back', 'إعادة', 'Renvoyer'],
  cancel: ['Cancel the order', 'إلغاء الطلب', 'Annuler la commande'],
});

// A name alone is the headline; the same name with .more adds an explanation, and .yes and .no are
// the two answers to a question. {0} is filled by whoever shows the message: ExceedExpectedQty
// with 96 reads 'Too much: 96 ordered', and the explanation of ItemNotValidQty consists of nothing
// but the value given. The names must be spelled exactly as where they are used,
// LoadOerderConfirmComplete included, because the stages refer to it in that form.
messages({
  NoWHDefined: ['You have no warehouse yet', 'لم يُحدَّد لك مستودع بعد', "Vous n'avez pas encore d'entrepôt"],
  'NoWHDefined.more': [
    'The company has to say which one is yours.',
    'على الشركة أن تحدد مستودعك.',
    "L'entreprise doit indiquer le vôtre.",
  ],
  ConfirmLoadOrder: ['Accept order {0}?', 'قبول الطلب {0}؟', 'Accepter la commande {0} ?'],
  'ConfirmLoadOrder.more': [
    'Its goods can then be picked.',
    'يمكن بعدها تجهيز بضاعته.',
    'Elle pourra alors être préparée.',
  ],
  'ConfirmLoadOrder.yes': ['Accept', 'قبول', 'Accepter'],
  'ConfirmLoadOrder.no': ['Back', 'رجوع', 'Revenir'],
  ConfirmPickedOrder: ['Is order {0} ready?', 'هل الطلب {0} جاهز؟', 'La commande {0} est-elle prête ?'],
  'ConfirmPickedOrder.more': [
    'The salesman counts the goods next.',
    'يعدّ المندوب البضاعة بعد ذلك.',
    'Le vendeur compte ensuite la marchandise.',
  ],
  'ConfirmPickedOrder.yes': ['It is ready', 'جاهز', 'Elle est prête'],
  'ConfirmPickedOrder.no': ['Back', 'رجوع', 'Revenir'],
  SendBackOrder: ['Send order {0} back?', 'إعادة الطلب {0}؟', 'Renvoyer la commande {0} ?'],
  'SendBackOrder.more': [
    'The supervisor looks at it once more.',
    'يراجعه المشرف مرة أخرى.',
    'Le superviseur la revoit.',
  ],
  'SendBackOrder.yes': ['Send back', 'إعادة', 'Renvoyer'],
  'SendBackOrder.no': ['Keep it', 'إبقاء', 'Garder'],
  CancelOrder: ['Cancel order {0}?', 'إلغاء الطلب {0}؟', 'Annuler la commande {0} ?'],
  'CancelOrder.more': ['Nothing of it is moved.', 'لن يُنقل منه شيء.', "Rien n'en sera déplacé."],
  'CancelOrder.yes': ['Cancel it', 'إلغاء الطلب', 'Annuler la commande'],
  'CancelOrder.no': ['Keep it', 'إبقاء', 'Garder'],

  LoadOrderIsPicked: [
    'Somebody else is picking {0}',
    'يجهّز شخص آخر الطلب {0}',
    "Quelqu'un d'autre prépare {0}",
  ],
  ExceedExpectedQty: ['Too much: {0} ordered', 'المطلوب {0} فقط', 'Trop : {0} commandé'],
  ItemNotValidQty: ['Not all is picked yet', 'لم يكتمل التجهيز بعد', "Tout n'est pas encore préparé"],
  'ItemNotValidQty.more': ['{0}', '{0}', '{0}'],
  LoadOerderConfirmComplete: ['Order {0} is done', 'تم إنجاز الطلب {0}', 'Commande {0} terminée'],
  LoadOerderConfirmNotCompleteExceedQty: [
    'The warehouse has less of some items',
    'الكمية في المستودع أقل لبعض الأصناف',
    "L'entrepôt a moins de certains articles",
  ],
  LoadOerderConfirmNotCompleteNotAssignItem: [
    'Some items are not for this van',
    'بعض الأصناف ليست لهذه الشاحنة',
    'Certains articles ne sont pas pour ce véhicule',
  ],
  LoadOerderConfirmNotCompleteExceedQtyAndNotAssignItem: [
    'Some items are not for this van, of others there is less',
    'بعض الأصناف ليست لهذه الشاحنة وبعضها كميته أقل',
    "Certains articles ne sont pas pour ce véhicule, d'autres manquent",
  ],
  IncorrectSerial: [
    '{0} is none of the pieces that can go',
    'الرقم {0} ليس من القطع المتاحة للإخراج',
    "Le numéro {0} n'est pas parmi les pièces disponibles",
  ],
  PiecesRefused: ['These pieces cannot go', 'لا يمكن إخراج هذه القطع', 'Ces pièces ne peuvent pas partir'],
  'PiecesRefused.more': [
    '{0}: choose others in their place.',
    '{0}: اختر غيرها بدلًا منها.',
    "{0} : choisissez-en d'autres.",
  ],
});
