/*
 * Holds the wording about tasks in English, Arabic and French, in that order. What a message says
 * is registered through `messages`, and code such as `completeTask` names it by its key; the words
 * for the screen itself are exported and read as properties. `{0}` and `{1}` are places for the
 * values that a caller hands over, in the order of his list.
 */
import { messages, texts } from '../../base/translations.ts';

// A key with `.more`, `.yes` or `.no` goes with the one before the dot, so they have to be renamed
// together. In `completeDiffCustomerTask` {0} is the customer who is left and {1} the next one, as
// `hasLeft` passes them. `tasksPlanned` chooses a form by the number, which stands where # is:
// English and French have two forms, Arabic four.
messages({
  NoTasks: ['You have no tasks', 'لا توجد مهام لك', "Vous n'avez aucune tâche"],
  'NoTasks.more': [
    'What your company asks you to do appears here.',
    'تظهر هنا المهام التي تطلبها منك الشركة.',
    'Ce que votre entreprise vous demande de faire apparaît ici.',
  ],
  TaskAlready: [
    'Nothing is left to do here: {0}',
    'لم يبقَ ما يُنجز هنا: {0}',
    "Il n'y a plus rien à faire ici : {0}",
  ],
  ShouldStartJourney: ['Start your journey first', 'ابدأ رحلتك أولًا', "Commencez d'abord votre tournée"],
  'ShouldStartJourney.more': [
    'This task is done at the customer: {0}.',
    'تُنجز هذه المهمة عند العميل: {0}.',
    'Cette tâche se fait chez le client : {0}.',
  ],
  completeDiffCustomerTask: [
    'Leave {0} and go to {1}?',
    'هل تريد مغادرة {0} والذهاب إلى {1}؟',
    'Quitter {0} pour aller chez {1} ?',
  ],
  'completeDiffCustomerTask.more': [
    'The task is done there. Whatever you have saved here is safe.',
    'المهمة تُنجز هناك. كل ما حفظته هنا آمن.',
    'La tâche se fait là-bas. Tout ce que vous avez enregistré ici est en sécurité.',
  ],
  'completeDiffCustomerTask.yes': ['Leave and go there', 'المغادرة والذهاب', 'Quitter et y aller'],
  'completeDiffCustomerTask.no': ['Stay', 'البقاء', 'Rester'],
  SelectCorrectDate: [
    'Choose today or a later day',
    'اختر اليوم أو يومًا لاحقًا',
    "Choisissez aujourd'hui ou un jour suivant",
  ],
  tasksPlanned: [
    '{0|1 task is|# tasks are} planned for {1}',
    'جدولة {0|مهمة واحدة|مهمتين|# مهام|# مهمة}: {1}',
    '{0|1 tâche prévue|# tâches prévues} : {1}',
  ],
});

/**
 * Case matters in these keys: `Due` is a bare word, while `due` has a place for a value.
 * `withdrawn` also fills {0} of the message `TaskAlready`, when a task is no longer found.
 */
export default texts({
  title: ['My tasks', 'مهامي', 'Mes tâches'],
  details: ['Task', 'المهمة', 'Tâche'],
  filters: ['Which tasks', 'أي مهام', 'Quelles tâches'],
  New: ['New', 'جديدة', 'Nouvelles'],
  Today: ['Today', 'اليوم', "Aujourd'hui"],
  Due: ['Due', 'مستحقة', 'À échéance'],
  All: ['All', 'الكل', 'Toutes'],
  noneOfThese: ['No tasks here', 'لا توجد مهام هنا', 'Aucune tâche ici'],
  showAll: ['Show all {0}', 'عرض الكل ({0})', 'Afficher les {0}'],

  urgent: ['Urgent', 'عاجلة', 'Urgente'],
  due: ['Due {0}', 'موعدها {0}', 'Échéance {0}'],
  wasDue: ['Was due {0}', 'كان موعدها {0}', 'Échue {0}'],
  planned: ['Planned {0}', 'مجدولة {0}', 'Prévue {0}'],
  answer: ['Answer', 'إجابة', 'Répondre'],
  plan: ['Plan', 'جدولة', 'Planifier'],

  because: ['Because', 'السبب', 'Raison'],
  state: ['State', 'الحالة', 'État'],
  given: ['Given', 'تاريخ الإسناد', 'Confiée'],
  until: ['Due', 'الموعد', 'Échéance'],
  plannedFor: ['Planned for', 'مجدولة ليوم', 'Prévue pour'],
  withdrawn: ['Withdrawn', 'مسحوبة', 'Retirée'],
  note: ['Note', 'ملاحظة', 'Note'],
});
