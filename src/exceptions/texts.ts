/*
 * Holds the wording about exceptions in English, Arabic and French, in that order. The names of
 * the importances stand apart from the other words, because they are looked up by a number from
 * the data and not by a key in the code. They are plain `Translations`, which do not pass through
 * `texts` here. A number other than the three has no entry.
 */
import { type Translations, texts } from '../base/translations.ts';
import { Importance } from '../data/tables/exceptions.ts';

/** By the values of `ExceptionImportanceID`. */
export const importanceNames: Readonly<Record<number, Translations>> = {
  [Importance.high]: ['High', 'مرتفعة', 'Haute'],
  [Importance.medium]: ['Medium', 'متوسطة', 'Moyenne'],
  [Importance.low]: ['Low', 'منخفضة', 'Basse'],
};

/**
 * `due` and `wasDue` take a value at {0}, whereas `dueOn` and `until` are labels without one. In
 * `more` the Arabic text needs four forms by number; English and French do with the bare number. A
 * new text needs all three languages, in the same order.
 */
export default texts({
  title: ['Exceptions', 'الاستثناءات', 'Exceptions'],
  exception: ['Exception', 'الاستثناء', 'Exception'],
  show: ['Show', 'عرض', 'Afficher'],
  all: ['All', 'الكل', 'Toutes'],
  oldest: ['Oldest first', 'الأقدم أولًا', "Les plus anciennes d'abord"],
  mostImportant: ['Most important first', 'الأهم أولًا', "Les plus importantes d'abord"],

  more: ['{0} more', '{0|واحدة أخرى|اثنتان أخريان|# أخرى|# أخرى}', '{0} de plus'],
  important: ['Important', 'مهم', 'Important'],
  due: ['Due {0}', 'تُستحق {0}', 'À régler {0}'],
  wasDue: ['Was due {0}', 'كانت مستحقة {0}', 'Échue {0}'],

  nothing: ['Nothing has been noticed', 'لا توجد ملاحظات', "Rien n'a été remarqué"],
  nothingNew: ['Nothing new', 'لا جديد', 'Rien de nouveau'],
  nothingNewHint: [
    'Everything that was noticed is settled.',
    'كل ما لوحظ تمت معالجته.',
    'Tout ce qui a été remarqué est réglé.',
  ],
  noneOfThese: ['None of these', 'لا يوجد شيء من هذا النوع', 'Aucune de ce type'],

  importance: ['Importance', 'الأهمية', 'Importance'],
  noticed: ['Noticed', 'لوحظ في', 'Remarquée le'],
  dueOn: ['To be settled by', 'المعالجة حتى', "À régler d'ici le"],
  task: ['Task', 'المهمة', 'Tâche'],
  doer: ['Who does it', 'المسؤول', 'Qui la fait'],
  until: ['Until', 'حتى', "Jusqu'au"],
  planned: ['Planned for', 'مجدولة في', 'Prévue le'],
  note: ['Note', 'ملاحظة', 'Remarque'],

  toTask: ['Go to the task', 'الانتقال إلى المهمة', 'Aller à la tâche'],
  toCustomer: ['Customer', 'العميل', 'Client'],
  toShelves: ['Shelves', 'الرفوف', 'Rayons'],
});
