/*
 * Holds the words of the market survey in English, Arabic and French, in that order, and only the
 * position tells the language. The default export is for labels, which the view and the actions
 * pass on as values. The messages are found by name instead: `showMessage` and
 * `showConfirmMessage` get the name as a string, so renaming one here means renaming it at the
 * callers too.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * A placeholder with bars picks a form by number and puts the number in place of `#`: in English,
 * `points` gives "1 point" for 1 and "3 points" for 3. Arabic lists more forms, and those for one
 * and two are written without a figure.
 */
export default texts({
  title: {
    main: ['Survey', 'استبيان', 'Enquête'],
    SA: ['Rate my work', 'التقييم الذاتي', 'Auto-évaluation'],
  },
  summary: ['All answers', 'كل الإجابات', 'Toutes les réponses'],
  /** Each question has its own. */
  note: ['Note on all of it', 'ملاحظة عامة', "Note sur l'ensemble"],
  ignore: ['Ignore the task', 'تجاهل المهمة', 'Ignorer la tâche'],
  exit: ['Leave customer', 'مغادرة العميل', 'Quitter le client'],
  next: ['Next', 'التالي', 'Suivant'],
  previous: ['Previous question', 'السؤال السابق', 'Question précédente'],
  pictures: ['{0|Picture|# pictures}', '{0|صورة|صورتان|# صور|# صورة|# صورة}', '{0|Photo|# photos}'],
  save: ['Save', 'حفظ', 'Enregistrer'],
  edit: ['Edit', 'تعديل', 'Modifier'],
  points: ['{0|1 point|# points}', '{0|نقطة واحدة|نقطتان|# نقاط|# نقطة|# نقطة}', '{0|1 point|# points}'],
  due: ['To answer', 'بانتظار الإجابة', 'À remplir'],
  newOne: ['New survey', 'استبيان جديد', 'Nouvelle enquête'],
  /** A new one that begins with these answers. */
  again: ['Answer alike', 'إجابة مماثلة', 'Répondre de même'],
});

// Names with `.more`, `.yes` and `.no` belong to the message before the dot. The two messages on
// non-identical answers share their headline and differ in `.more`: `tellOtherAnswers` takes the
// one with a period when the group has more than 0 days, so 14 reads "in 14 days". `IgnoreTask` is
// no question but the text for `core.busy` while the task is dropped.
messages({
  NoSurveyToAnswer: [
    'There is nothing to answer here',
    'لا يوجد استبيان هنا',
    "Il n'y a pas d'enquête à remplir ici",
  ],
  ConfirmMarketSurvey: ['{0}: {1}', '{0}: {1}', '{0} : {1}'],
  'ConfirmMarketSurvey.yes': ['Save', 'حفظ', 'Enregistrer'],
  'ConfirmMarketSurvey.no': ['Back', 'رجوع', 'Revenir'],
  SurveyNonIdenticalAnswers: [
    'Some answers are not what your company wants to see',
    'بعض الإجابات ليست كما تريدها الشركة',
    "Certaines réponses ne sont pas celles que l'entreprise souhaite",
  ],
  'SurveyNonIdenticalAnswers.more': [
    'The survey is saved. You can go on with the customer.',
    'تم حفظ الاستبيان، ويمكنك متابعة العمل مع العميل.',
    "L'enquête est enregistrée. Vous pouvez continuer avec le client.",
  ],
  SurveyNonIdenticalAnswersWithPeriod: [
    'Some answers are not what your company wants to see',
    'بعض الإجابات ليست كما تريدها الشركة',
    "Certaines réponses ne sont pas celles que l'entreprise souhaite",
  ],
  'SurveyNonIdenticalAnswersWithPeriod.more': [
    'The survey is saved. It is asked again in {0|1 day|# days}.',
    'تم حفظ الاستبيان، وسيُطلب مرة أخرى بعد {0|يوم واحد|يومين|# أيام|# يومًا|# يوم}.',
    "L'enquête est enregistrée. Elle reviendra dans {0|1 jour|# jours}.",
  ],
  IgnoreMarketSurvey: ['Ignore this task?', 'هل تريد تجاهل هذه المهمة؟', 'Ignorer cette tâche ?'],
  'IgnoreMarketSurvey.more': [
    'Your company hears that it was not answered.',
    'ستعلم الشركة أنه لم تتم الإجابة عنها.',
    "L'entreprise saura qu'elle est restée sans réponse.",
  ],
  'IgnoreMarketSurvey.yes': ['Ignore', 'تجاهل', 'Ignorer'],
  'IgnoreMarketSurvey.no': ['Back', 'رجوع', 'Revenir'],
  IgnoreTask: ['Saving', 'جارٍ الحفظ', 'Enregistrement'],
});
