/*
 * Holds the words of the to-do list, each in English, Arabic and French, in that order. The
 * messages are registered under names by which the controller shows them, while the other texts
 * are exported for the controller, the view and the title bar.
 */
import { messages, texts } from '../../base/translations.ts';

// The {0} in the question is the label of the key that confirms, so it reads "Save the task?" or
// "Delete the task?".
messages({
  ConfirmToDoList: ['{0}?', '{0}؟', '{0} ?'],
  'ConfirmToDoList.no': ['Back', 'رجوع', 'Revenir'],
  EmptyToDoTask: ['What is to be done?', 'ما المهمة؟', "Qu'y a-t-il à faire ?"],
  'EmptyToDoTask.more': [
    'Write it in a few words.',
    'اكتبها في كلمات قليلة.',
    'Écrivez-le en quelques mots.',
  ],
  CantDeleteEditedTasks: [
    'This cannot be changed any more',
    'لم يعد بالإمكان تغيير ذلك',
    'Ceci ne peut plus être modifié',
  ],
  'CantDeleteEditedTasks.more': [
    'Past days and finished tasks stay as they are.',
    'تبقى الأيام الماضية والمهام المنتهية كما هي.',
    'Les jours passés et les tâches terminées restent tels quels.',
  ],
});

/**
 * The texts `save` and `delete` serve both as key labels and in that question, so they must make
 * sense in both. In `check`, {0} is the text of the task.
 */
export default texts({
  title: ['To-do list', 'قائمة المهام', 'Liste des tâches'],
  before: ['Previous day', 'اليوم السابق', 'Jour précédent'],
  after: ['Next day', 'اليوم التالي', 'Jour suivant'],
  nothing: ['Nothing to do', 'لا توجد مهام', 'Rien à faire'],
  nothingHint: [
    'Write down what you want to do on this day.',
    'اكتب ما تريد إنجازه في هذا اليوم.',
    'Notez ce que vous voulez faire ce jour-là.',
  ],
  nothingPlanned: ['Nothing was planned', 'لم تكن هناك مهام', "Rien n'était prévu"],
  past: ['This day is over', 'انتهى هذا اليوم', 'Cette journée est passée'],
  add: ['Add a task', 'إضافة مهمة', 'Ajouter une tâche'],
  check: ['Done: {0}', 'أُنجزت: {0}', 'Fait : {0}'],

  task: ['Task', 'المهمة', 'Tâche'],
  newTask: ['New task', 'مهمة جديدة', 'Nouvelle tâche'],
  note: ['Note', 'ملاحظة', 'Note'],
  state: ['Is it done?', 'هل أُنجزت؟', 'Est-ce fait ?'],
  done: ['Done', 'أُنجزت', 'Fait'],
  notDone: ['Not done', 'لم تُنجز', 'Pas fait'],
  save: ['Save the task', 'حفظ المهمة', 'Enregistrer la tâche'],
  delete: ['Delete the task', 'حذف المهمة', 'Supprimer la tâche'],
});
