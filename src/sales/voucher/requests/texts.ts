/*
 * Holds the wording for handling a customer's waiting requests, both for goods he wants to buy and
 * for goods to be taken back, in English, Arabic and French. The labels go through texts() and are
 * exported for a screen to use. The questions, refusals and approval titles go through messages(),
 * whose result is not kept: they are registered as a side effect of loading this module, so it has
 * to be imported before one of their keys is shown.
 */
import { messages, texts } from '../../../base/translations.ts';

/**
 * The position in the array decides the language: English, Arabic, French. A swapped pair still
 * compiles and shows the wrong language. The {0} of goOn has to stay in all three, or the value
 * put there is lost in that language.
 */
export default texts({
  stockRequests: ['Stock requests', 'طلبات البضاعة', 'Demandes de stock'],
  vendorRequests: ['Goods to take back', 'بضاعة للاسترجاع', 'Articles à reprendre'],
  whyStock: [
    'The customer has asked for these goods. Tick what you sell him now.',
    'طلب العميل هذه البضاعة. حدد ما تبيعه له الآن.',
    'Le client a demandé ces articles. Cochez ce que vous lui vendez maintenant.',
  ],
  whyVendor: [
    'These goods wait to be taken back. Tick what you take now.',
    'هذه البضاعة بانتظار استرجاعها. حدد ما تأخذه الآن.',
    'Ces articles sont à reprendre. Cochez ce que vous prenez maintenant.',
  ],
  all: ['All requests', 'كل الطلبات', 'Toutes les demandes'],
  onlyTicked: ['Only ticked', 'المحدد فقط', 'Cochées'],
  reject: ['Reject', 'رفض', 'Refuser'],
  refresh: ['Refresh', 'تحديث', 'Actualiser'],
  goOn: ['Go on with {0}', 'متابعة ({0})', 'Continuer avec {0}'],
  without: ['Without a request', 'بدون طلب', 'Sans demande'],
  none: ['No request is waiting', 'لا توجد طلبات في الانتظار', 'Aucune demande en attente'],
  noneMore: [
    'Refresh asks the company for new ones.',
    'التحديث يجلب الطلبات الجديدة من الشركة.',
    "Actualisez pour recevoir les nouvelles demandes de l'entreprise.",
  ],
  notFound: ['No request found', 'لا يوجد طلب مطابق', 'Aucune demande trouvée'],
});

// These keys are looked up as plain strings, so a spelling such as StkRquestNotAvlble must stay
// exactly as the code that raises it has it. A key ending in .more or .yes belongs to the question
// named before the dot, as its explanation and its button. The two rejections ask the same
// question but differ in .more: one customer does not get the goods, the other keeps them.
messages({
  TickRequests: [
    'Tick the requests that you take in',
    'حدد الطلبات التي تنفذها',
    'Cochez les demandes que vous reprenez',
  ],
  selectOrdersToCancel: [
    'Tick the requests that you reject',
    'حدد الطلبات التي ترفضها',
    'Cochez les demandes que vous refusez',
  ],
  selectRTVToCancel: [
    'Tick the requests that you reject',
    'حدد الطلبات التي ترفضها',
    'Cochez les demandes que vous refusez',
  ],
  CancelCSROrderConfirmation: [
    'Reject the ticked requests?',
    'هل تريد رفض الطلبات المحددة؟',
    'Refuser les demandes cochées ?',
  ],
  'CancelCSROrderConfirmation.more': [
    'The customer does not get these goods.',
    'لن يحصل العميل على هذه البضاعة.',
    'Le client ne recevra pas ces marchandises.',
  ],
  'CancelCSROrderConfirmation.yes': ['Reject', 'رفض', 'Refuser'],
  CancelRTVRequestConfirmation: [
    'Reject the ticked requests?',
    'هل تريد رفض الطلبات المحددة؟',
    'Refuser les demandes cochées ?',
  ],
  'CancelRTVRequestConfirmation.more': [
    'These goods stay with the customer.',
    'ستبقى هذه البضاعة لدى العميل.',
    'Ces marchandises restent chez le client.',
  ],
  'CancelRTVRequestConfirmation.yes': ['Reject', 'رفض', 'Refuser'],
  CSTMREQINV: [
    'An invoice without a request needs an approval',
    'الفاتورة بدون طلب تحتاج إلى موافقة',
    'Facturer sans demande exige une autorisation',
  ],
  RTVRETURN: [
    'A return without a request needs an approval',
    'المرتجع بدون طلب يحتاج إلى موافقة',
    'Un retour sans demande exige une autorisation',
  ],
  CSREJECT: [
    'Rejecting requests needs an approval',
    'رفض الطلبات يحتاج إلى موافقة',
    'Refuser des demandes exige une autorisation',
  ],
  RTVREJECT: [
    'Rejecting requests needs an approval',
    'رفض الطلبات يحتاج إلى موافقة',
    'Refuser des demandes exige une autorisation',
  ],
  StkRquestNotAvlble: [
    'The van has less than was asked for\n{0}',
    'الكمية في الشاحنة أقل من المطلوب\n{0}',
    'Le véhicule en a moins que demandé\n{0}',
  ],
  StatusNotSellable: [
    'What the van has of it cannot be sold to this customer',
    'حالة البضاعة الموجودة في الشاحنة لا تسمح ببيعها لهذا العميل',
    "L'état des articles à bord ne permet pas de les vendre à ce client",
  ],
  ItemNotAssign: [
    '{0} cannot come back from this customer',
    'لا يمكن استرجاع {0} من هذا العميل',
    '{0} ne peut pas être repris chez ce client',
  ],
});
