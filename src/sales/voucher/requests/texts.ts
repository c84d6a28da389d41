import { texts } from '../../../base/translations.ts';

export default texts({
  stockRequests: ['Stock requests', 'طلبات البضاعة', 'Demandes de stock'],
  vendorRequests: ['Goods to take back', 'بضاعة للاسترجاع', 'Articles à reprendre'],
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
