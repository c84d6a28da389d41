/*
 * Holds the words of both supervisor boards and of the merchandiser's own score screen, each in
 * English, Arabic and French, in this order. The plurals name the tabs of a board, the singulars
 * the page of a single entry.
 */
import { texts } from '../../base/translations.ts';

export default texts({
  salesmenTitle: ['Scoreboard', 'لوحة التقييم', 'Tableau des scores'],
  merchandisersTitle: ['Field checks', 'الفحوصات الميدانية', 'Contrôles sur le terrain'],
  ownTitle: ['Score details', 'تفاصيل التقييم', 'Détail du score'],
  show: ['Show', 'عرض', 'Afficher'],
  exceptions: ['Exceptions', 'الاستثناءات', 'Exceptions'],
  exception: ['Exception', 'استثناء', 'Exception'],
  salesmen: ['Salesmen', 'المندوبون', 'Vendeurs'],
  salesman: ['Salesman', 'المندوب', 'Vendeur'],
  elements: ['Elements', 'العناصر', 'Éléments'],
  element: ['Element', 'العنصر', 'Élément'],
  merchandisers: ['Merchandisers', 'منسقو العرض', 'Marchandiseurs'],
  merchandiser: ['Merchandiser', 'منسق العرض', 'Marchandiseur'],
  thisMonth: ['Score this month', 'تقييم الشهر', 'Score du mois'],
  average: ['Average score', 'متوسط التقييم', 'Score moyen'],
});
