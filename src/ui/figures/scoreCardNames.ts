/** What a merchandiser's score cards are called, at home and where they are seen in depth. */
import { texts } from '../../base/translations.ts';

export const scoreCardNames = texts({
  today: ["Today's score", 'تقييم اليوم', 'Score du jour'],
  month: ['Score this month', 'تقييم الشهر', 'Score du mois'],
  card: ['Monthly score card', 'بطاقة تقييم الشهر', 'Fiche de score du mois'],
});

/** On the keys that choose between them. */
export const scoreCardKeys = texts({
  today: ['Today', 'اليوم', 'Jour'],
  month: ['Month', 'الشهر', 'Mois'],
  card: ['Score card', 'البطاقة', 'Fiche'],
});
