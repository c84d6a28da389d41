/*
 * Holds what the user reads while he delivers orders and gifts, each text in English, Arabic and
 * French, in this order. The first group is registered through `messages` under keys by which
 * other code has a message shown. The second is the default export, which screens read as
 * properties. Placeholders such as {0} are filled by whoever shows the text, so their numbers must
 * agree across the three languages.
 */
import { messages, texts } from '../../../base/translations.ts';

// A key with `.more` adds the line beneath a question, and one with `.yes` names the button that
// agrees, so the part before the dot must match the question's own key. The gift question consists
// of its arguments alone: with 'A', 'B' and 'C' it reads 'B A?' and, beneath, 'C'. Punctuation is
// part of each string, since Arabic has its own question mark and French a space before it.
messages({
  // What goes on
  retrieveInvoice: ['Opening the order', 'جارٍ فتح الطلبية', 'Ouverture de la commande'],
  SendBackVoucher: ['Sending it back', 'جارٍ الإرجاع', 'Renvoi en cours'],
  RejectVoucher: ['Rejecting it', 'جارٍ الرفض', 'Refus en cours'],
  ConfirmGiftDeliveryOrder: ['Rejecting the gifts', 'جارٍ رفض الهدايا', 'Refus des cadeaux'],

  // What was done
  orderSentBack: ['Sent back: {0}', 'تم الإرجاع: {0}', 'Renvoyé : {0}'],
  orderRejected: ['Rejected: {0}', 'تم الرفض: {0}', 'Refusé : {0}'],

  // Whether it may
  DeliveryNotAllowed: [
    'To be delivered during a visit only',
    'التسليم أثناء الزيارة فقط',
    'À livrer uniquement pendant une visite',
  ],
  REJCTORDERDELV: [
    'The customer does not take this order',
    'العميل لا يستلم هذه الطلبية',
    'Le client refuse cette commande',
  ],
  EDITORDDELV: [
    'The delivery differs from the order',
    'التسليم يختلف عن الطلبية',
    'La livraison diffère de la commande',
  ],

  // Questions
  CancelGiftDeliveryOrderConfirmation: ['{1} {0}?', '{1} {0}؟', '{1} {0} ?'],
  'CancelGiftDeliveryOrderConfirmation.more': ['{2}', '{2}', '{2}'],
  CancelOrderDeliveryConfirmation: ['Reject {0}?', 'رفض {0}؟', 'Refuser {0} ?'],
  'CancelOrderDeliveryConfirmation.more': [
    'The customer will not get these goods.',
    'لن يستلم العميل هذه البضاعة.',
    'Le client ne recevra pas cette marchandise.',
  ],
  'CancelOrderDeliveryConfirmation.yes': ['Reject', 'رفض', 'Refuser'],
  ConfirmChangeDelivery: ['Change this delivery?', 'تعديل هذا التسليم؟', 'Modifier cette livraison ?'],
  'ConfirmChangeDelivery.more': [
    "Today's prices and promotions will hold.",
    'ستُطبَّق أسعار اليوم وعروضه.',
    "Les prix et promotions d'aujourd'hui s'appliqueront.",
  ],
  'ConfirmChangeDelivery.yes': ['Change', 'تعديل', 'Modifier'],
  DeliveredAsOrdered: [
    'This is delivered as it was ordered',
    'يُسلَّم هذا كما طُلب',
    'Ceci est livré comme commandé',
  ],
  ConvertOrderWithPromotionPartially: [
    'The promotions of this order hold for all of it',
    'عروض هذه الطلبية تسري عليها كاملة',
    'Les promotions de cette commande valent pour la totalité',
  ],

  // Gifts
  PleaseFixMapping: [
    'These goods do not make whole gifts',
    'هذه البضاعة لا تكفي لهدايا كاملة',
    'Ces articles ne font pas un nombre entier de cadeaux',
  ],
  invoiceFullyReturned: [
    'The invoice of these gifts has been returned',
    'فاتورة هذه الهدايا مُرجعة بالكامل',
    'La facture de ces cadeaux a été retournée',
  ],
  invoiceValueCannotBeLessThanGiftValue: [
    'The gifts are worth more than their invoice',
    'قيمة الهدايا أكبر من فاتورتها',
    'Les cadeaux valent plus que leur facture',
  ],
});

/**
 * Where a text depends on what is being delivered, `main` speaks of orders and `V` of gifts.
 * `othersWaiting` and `others` are crossed on purpose: under `V`, 'No gift is waiting' goes with
 * 'But there are orders to deliver.' and the word 'Orders', so a change to one side needs its
 * counterpart. In `makeOf`, {0} is what cannot be made whole and {1} what is missing, as in 'Box:
 * 2 missing. What instead?'.
 */
export default texts({
  fetch: ['Fetch orders', 'جلب الطلبيات', 'Actualiser'],
  orders: ['Waiting', 'بانتظار التسليم', 'En attente'],
  noneWaiting: {
    main: ['No order is waiting', 'لا توجد طلبيات بانتظار التسليم', 'Aucune commande en attente'],
    V: ['No gift is waiting', 'لا توجد هدايا بانتظار التسليم', 'Aucun cadeau en attente'],
  },
  othersWaiting: {
    main: [
      'But there are gifts to deliver.',
      'لكن هناك هدايا يجب تسليمها.',
      'Mais il y a des cadeaux à livrer.',
    ],
    V: [
      'But there are orders to deliver.',
      'لكن هناك طلبيات يجب تسليمها.',
      'Mais il y a des commandes à livrer.',
    ],
  },
  noneWaitingHint: [
    'New ones come with a synchronisation.',
    'تصل الطلبيات الجديدة مع المزامنة.',
    'Les nouvelles arrivent avec une synchronisation.',
  ],
  others: { main: ['Gifts', 'الهدايا', 'Cadeaux'], V: ['Orders', 'الطلبيات', 'Commandes'] },
  inCash: ['Cash', 'نقدًا', 'Comptant'],
  onCredit: ['On credit', 'آجل', 'À crédit'],
  deliver: ['Deliver', 'تسليم', 'Livrer'],
  sendBack: ['Send back', 'إرجاع', 'Renvoyer'],
  reject: ['Reject', 'رفض', 'Refuser'],
  toWarehouse: [
    'The goods go back to the warehouse.',
    'تعود البضاعة إلى المستودع.',
    "La marchandise retourne à l'entrepôt.",
  ],
  noGifts: [
    'The customer will not get these gifts.',
    'لن يستلم العميل هذه الهدايا.',
    'Le client ne recevra pas ces cadeaux.',
  ],
  change: ['Change', 'تعديل', 'Modifier'],
  makeOf: [
    '{0}: {1} missing. What instead?',
    '{0}: ينقص {1}. ما البديل؟',
    '{0} : il manque {1}. Par quoi remplacer ?',
  ],
  worth: ['{0} for {1}', '{0} بدل {1}', '{0} pour {1}'],
});
