/*
 * Supplies the date picker's wording in three languages, each entry giving English, Arabic and
 * French in that order.
 */
import { texts } from '../../base/translations.ts';

/**
 * Only its place tells a language, so the three must keep their order. The {0} marks where a value
 * is put in and has to stay in each wording.
 */
export default texts({
  today: ['Today', 'اليوم', "Aujourd'hui"],
  scheduleAll: ['All {0} open tasks', 'كل المهام المفتوحة ({0})', 'Les {0} tâches ouvertes'],

  // For people who cannot see the arrows
  Day_Down: ['Day before', 'اليوم السابق', 'Jour précédent'],
  Day_Up: ['Day after', 'اليوم التالي', 'Jour suivant'],
  Month_Down: ['Month before', 'الشهر السابق', 'Mois précédent'],
  Month_Up: ['Month after', 'الشهر التالي', 'Mois suivant'],
  Year_Down: ['Year before', 'السنة السابقة', 'Année précédente'],
  Year_Up: ['Year after', 'السنة التالية', 'Année suivante'],
  y_Pre: ['Earlier years', 'سنوات أقدم', 'Années précédentes'],
  y_Next: ['Later years', 'سنوات أحدث', 'Années suivantes'],
  months: ['Choose the month', 'اختر الشهر', 'Choisir le mois'],
  years: ['Choose the year', 'اختر السنة', "Choisir l'année"],
});
