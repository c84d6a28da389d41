/*
 * Holds the words of the sales target screens, each in English, Arabic and French, in this order.
 * The view and both screen declarations read the exported table, while the loading message is
 * registered by name as soon as the module is loaded.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * Category, Item, Value and Qty must be spelled like the choices themselves, because the view
 * looks up its buttons with texts[one]. The forms in units are chosen by the number: 1 gives
 * "unit", 5 gives "units". Arabic needs four, as it has a form for two.
 */
export default texts({
  title: ['Monthly target', 'هدف الشهر', 'Objectif du mois'],
  target: ['Target', 'الهدف', 'Objectif'],
  listed: ['Show', 'عرض', 'Afficher'],
  Category: ['Categories', 'الفئات', 'Catégories'],
  Item: ['Items', 'الأصناف', 'Articles'],
  measure: ['Count by', 'الحساب حسب', 'Compter par'],
  Value: ['Value', 'القيمة', 'Valeur'],
  Qty: ['Quantity', 'الكمية', 'Quantité'],
  units: ['{0|unit|units}', '{0|وحدة|وحدتان|وحدات|وحدة}', '{0|unité|unités}'],
  details: ['Details', 'التفاصيل', 'Détails'],
  due: ['Expected by today', 'المتوقع حتى اليوم', 'Attendu à ce jour'],
  daily: ['To sell each day', 'المطلوب بيعه يوميًا', 'À vendre par jour'],
  sales: ['Sold', 'المبيعات', 'Vendu'],
  returns: ['Returned', 'المرتجعات', 'Retourné'],
  returnRate: ['Return rate', 'نسبة المرتجعات', 'Taux de retour'],
  days: ['Working days gone', 'أيام العمل المنقضية', 'Jours ouvrés écoulés'],
  ofDays: ['of {0}', 'من {0}', 'sur {0}'],
  of: ['of', 'من', 'sur'],
  other: ['Other items', 'أصناف أخرى', 'Autres articles'],
  noTarget: ['No target', 'بلا هدف', 'Sans objectif'],
  picture: ['Picture of {0}', 'صورة {0}', 'Photo de {0}'],
  none: ['No target for this month', 'لا يوجد هدف لهذا الشهر', 'Aucun objectif pour ce mois'],
  noneMore: [
    'Your company sends it with a synchronisation.',
    'ترسله شركتك مع المزامنة.',
    "Votre entreprise l'envoie lors d'une synchronisation.",
  ],
  helpPace: [
    'The long mark shows where you should be today.',
    'تبيّن العلامة الطويلة أين ينبغي أن تكون اليوم.',
    "Le grand trait montre où vous devriez en être aujourd'hui.",
  ],
});

// Not part of the export: it is found by its name.
messages({ LoadingTarget: ['Loading the targets', 'جارٍ تحميل الأهداف', 'Chargement des objectifs'] });
