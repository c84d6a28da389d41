/*
 * Holds the wording of the promotion screens and registers two messages about having no
 * promotions. The default export is what the views read by name; the call to `messages` runs as a
 * side effect of importing this module.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * The wordings stand in a fixed order: English, Arabic, French. In `timesCount` the bars part the
 * plural forms, whose number differs by language.
 */
export default texts({
  PromotionDetails: ['Promotions', 'العروض', 'Promotions'],
  list: ['All promotions', 'كل العروض', 'Toutes les promotions'],
  cards: ['One by one', 'واحدًا واحدًا', 'Une par une'],
  previous: ['Previous', 'السابق', 'Précédente'],
  next: ['Next', 'التالي', 'Suivante'],
  from: ['From', 'من', 'Du'],
  until: ['Until', 'حتى', "Jusqu'au"],
  appliesTo: ['Applies to', 'يشمل', 'Concerne'],
  cash: ['cash sales', 'البيع النقدي', 'ventes au comptant'],
  credit: ['credit sales', 'البيع الآجل', 'ventes à crédit'],
  orders: ['orders', 'الطلبيات', 'commandes'],
  returns: ['returns', 'المرتجعات', 'retours'],
  times: ['For each customer', 'لكل عميل', 'Par client'],
  timesCount: [
    '{0|once|# times at most}',
    '{0|مرة واحدة|مرتان على الأكثر|# مرات على الأكثر|# مرة على الأكثر}',
    '{0|# fois|# fois au plus}',
  ],
  notRunning: ['Not running now', 'غير سارٍ الآن', 'Pas en cours'],
  notForHim: ['Not for this customer', 'ليس لهذا العميل', 'Pas pour ce client'],
  nothingFound: ['No promotion found', 'لا يوجد عرض مطابق', 'Aucune promotion trouvée'],
  exit: ['Close', 'إغلاق', 'Fermer'],
});

// Nothing is exported here: these are found by their key, so renaming one breaks whoever shows it.
messages({
  Customerhavenopromotions: [
    'There are no promotions for this customer',
    'لا توجد عروض لهذا العميل',
    "Il n'y a pas de promotion pour ce client",
  ],
  NoPromotions: ['There are no promotions', 'لا توجد عروض', "Il n'y a pas de promotion"],
});
