/*
 * Holds the words for the questionnaires of a place, each entry in English, Arabic and French, in
 * this order. The view takes the default export and picks from it by property; the second block
 * exports nothing and hands its entries to `messages` by name, when this module is loaded.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * In a counted text `#` stands for the number. Arabic has five forms where the others have two.
 */
export default texts({
  title: ['Survey', 'استبيان', 'Enquête'],
  all: ['All', 'الكل', 'Toutes'],
  answered: ['Answered', 'تمت الإجابة', 'Répondues'],
  notAnswered: ['Open', 'بلا إجابة', 'Sans réponse'],
  narrow: ['Which questions', 'أي أسئلة', 'Quelles questions'],
  saved: ['Saved', 'محفوظ', 'Enregistré'],
  notSaved: ['Not saved yet', 'لم يُحفظ بعد', 'Pas encore enregistré'],
  questions: [
    '{0|1 question|# questions}',
    '{0|سؤال واحد|سؤالان|# أسئلة|# سؤالًا|# سؤال}',
    '{0|1 question|# questions}',
  ],
  progress: ['All together', 'الإجمالي', 'Au total'],
  next: ['Next', 'التالي', 'Suivant'],
  save: ['Save', 'حفظ', 'Enregistrer'],
});

// A name with a dot adds to the message before the dot: `.yes` and `.no` are its keys, `.more` a
// further sentence.
messages({
  LoadingSurveys: ['Looking for questions', 'جارٍ البحث عن الأسئلة', 'Recherche des questions'],
  noLocationSurvey: [
    'Nothing is asked about this place',
    'لا توجد أسئلة عن هذا المكان',
    "Il n'y a pas de questions sur cet endroit",
  ],
  pleaseCloseOpenedSurvey: [
    'First save your answers to “{0}”',
    'احفظ أولًا إجاباتك عن «{0}»',
    "Enregistrez d'abord vos réponses à « {0} »",
  ],
  'pleaseCloseOpenedSurvey.more': [
    'Or tap its name: it closes, and your answers stay there.',
    'أو اضغط على اسمه لإغلاقه، وستبقى إجاباتك محفوظة فيه.',
    'Ou touchez son nom : il se ferme et garde vos réponses.',
  ],
  ConfirmLocationSurvey: ['{0}: {1}', '{0}: {1}', '{0} : {1}'],
  'ConfirmLocationSurvey.yes': ['Save', 'حفظ', 'Enregistrer'],
  'ConfirmLocationSurvey.no': ['Back', 'رجوع', 'Revenir'],
  ConfirmLocationSurveyMask: ['Saving', 'جارٍ الحفظ', 'Enregistrement'],
});
