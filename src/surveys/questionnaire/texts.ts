/*
 * Holds the wording of the questionnaire screens in English, Arabic and French, in that order. The
 * general words are exported for the code that draws the questions, while the messages are
 * registered by name when this module is loaded, so it has to be imported before one of them is
 * shown. Numbers in braces are filled in from the arguments.
 */
import { messages, texts } from '../../base/translations.ts';

/**
 * A form such as `{0|1 picture|# pictures}` picks its wording by the number: 3 reads "3 pictures".
 * Arabic needs five forms where English and French have two, so the lists differ in length on
 * purpose.
 */
export default texts({
  number: ['Question {0}', 'السؤال {0}', 'Question {0}'],
  mustNumber: [
    'Question {0} · must be answered',
    'السؤال {0} · الإجابة مطلوبة',
    'Question {0} · réponse obligatoire',
  ],
  choose: ['Choose', 'اختر', 'Choisir'],
  note: ['Note', 'ملاحظة', 'Note'],
  picture: ['Picture', 'صورة', 'Photo'],
  pictures: ['{0|1 picture|# pictures}', '{0|صورة واحدة|صورتان|# صور|# صورة|# صورة}', '{0|1 photo|# photos}'],
  picturesNeeded: [
    '{0|1 picture|# pictures} needed',
    '{0|مطلوب صورة واحدة|مطلوب صورتان|مطلوب # صور|مطلوب # صورة|مطلوب # صورة}',
    '{0|1 photo demandée|# photos demandées}',
  ],
  deletePictures: ['Delete {0}', 'حذف {0}', 'Supprimer {0}'],
  clear: ['No answer', 'بلا إجابة', 'Sans réponse'],
});

// Nothing is kept from this call: it works by registering. `PleaseTakePictureForIssueNumber` takes
// the question's number first and the count second, so 4 and 2 read "Question 4 needs 2 pictures".
messages({
  QuestionMustBeAnswered: [
    'This question needs an answer',
    'هذا السؤال يحتاج إلى إجابة',
    'Cette question attend une réponse',
  ],
  InvalidEmail: [
    'This is not an e-mail address',
    'هذا ليس عنوان بريد إلكتروني',
    "Ce n'est pas une adresse e-mail",
  ],
  'InvalidEmail.more': [
    'It reads like name@example.com.',
    'يُكتب هكذا: name@example.com',
    "Elle s'écrit comme nom@exemple.com.",
  ],
  PleaseAnswerIssueNumber: [
    'Question {0} still needs an answer',
    'السؤال {0} ما زال بلا إجابة',
    'La question {0} attend encore une réponse',
  ],
  PleaseTakePictureForIssueNumber: [
    'Question {0} needs {1|a picture|# pictures}',
    'السؤال {0} يحتاج إلى {1|صورة|صورتين|# صور|# صورة|# صورة}',
    'La question {0} demande {1|une photo|# photos}',
  ],
  changeChoice: [
    'This leads to other questions',
    'هذه الإجابة تقود إلى أسئلة أخرى',
    "Cette réponse mène à d'autres questions",
  ],
  'changeChoice.more': [
    'The answers that follow it are taken out.',
    'ستُحذف الإجابات التي تليها.',
    'Les réponses qui la suivent seront retirées.',
  ],
  'changeChoice.yes': ['Change', 'تغيير', 'Modifier'],
  'changeChoice.no': ['Keep', 'إبقاء', 'Garder'],
});
