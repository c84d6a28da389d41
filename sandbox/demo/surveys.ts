/** What shops are asked: a questionnaire for each occasion, with all kinds of answers. */
import type { SurveyOccasion } from '../../src/core/product/surveyGroups.ts';
import { bfrdSetting } from '../../src/data/tables/settings.ts';
import {
  bfrdMSChoice,
  bfrdMSCustomerLastFrequency,
  bfrdMSGroup,
  bfrdMSGroupIssueFlow,
  bfrdMSIssue,
  type SurveyIssue,
} from '../../src/data/tables/surveys.ts';
import { AnswerType } from '../../src/surveys/questionnaire/questions.ts';
import { type Filled, inLan, type Names, rows, setting } from '../data.ts';
import { customerOnRoute, everyCustomer } from './customers.ts';
import { demo } from './demo.ts';
import { dueWork } from './visits.ts';

/** By their `MSGroupID`. */
export const surveyGroups = {
  aboutTheShop: 1,
  waterOnTheShelf: 2,
  beforeYouBegin: 3,
  ownWork: 4,
  quickLook: 5,
  whatHappened: 6,
  fullness: 7,
  labels: 8,
  hisMonth: 9,
} as const;

/** The values of `MSGroupFillFrequency` and `MSGroupIssueDisplayModeID`. */
const ONCE = 5;
/**
 * Used for the questions before a visit and for a merchandiser's or salesman's look at his own
 * work; the first of them also sets `daysBetween`.
 */
const IN_EACH_VISIT = 6;
/**
 * Also what a survey gets that names no frequency, such as those for the shelves.
 */
const WHEN_YOU_LIKE = 1;
/**
 * Set just for a survey with a `flow`; the others get null.
 */
const ALL_ON_ONE_PAGE = 2;

/** A right one counts in the score. */
interface Choice {
  /**
   * The English one does more than show: in capitals it becomes `MSChoiceVal`, so rewording it
   * changes the stored value too.
   */
  names: Names;
  /**
   * Becomes 1 in `MSChoiceNumVal`; without it the choice has 0 there.
   */
  isRight?: true;
}
/**
 * Beside its own three fields a question may set columns of the issue table directly. They are
 * spread last into the row, so they win over the defaults there.
 */
interface Question extends Partial<Filled<SurveyIssue>> {
  /**
   * A name, turned into its number through `AnswerType` when the rows are made.
   */
  type: keyof typeof AnswerType;
  asks: Names;
  /**
   * Left out for answers that are typed in, which then add no rows to the table of choices.
   */
  choices?: readonly Choice[];
}

/**
 * The rest parameter has the type `Names`, so a call that leaves out a language does not compile.
 */
const choice = (...names: Names): Choice => ({ names });
const right = (...names: Names): Choice => ({ names, isRight: true });
/**
 * Stored as `YES`, the value that `MSCustomFieldDefault` names in the question about the marked
 * price. Both have to change together.
 */
const YES = right('Yes', 'نعم', 'Oui');
/**
 * Shared like `YES`, but its id depends on where it stands: second in a `yesNo` question, third in
 * "Are they full?", where its id is 1043.
 */
const NO = choice('No', 'لا', 'Non');
/**
 * Has to be spread into a question to have an effect, since the rows start from `MSIssueIsMust:
 * 0`.
 */
const MUST = { MSIssueIsMust: 1 } as const;
/**
 * Sets mode and minimum together; the question where the water stands asks for at least one
 * picture.
 */
const withPictures = (least: number) => ({ MSIssuePictureModeID: 2, MSIssuePictureMinVal: least });

/**
 * Closes both surveys of the occasion `EXS`. One object can serve both because ids come from
 * survey and place: it is issue 602 in the one and 902 in the other. A change here alters both.
 */
const WHAT_WAS_AGREED: Question = {
  type: 'text',
  asks: ['What was agreed?', 'على ماذا تم الاتفاق؟', "Qu'avez-vous convenu ?"],
  ...MUST,
  MSCustomFieldMaxLength: 200,
};

/**
 * One entry is spread over four tables: the group, its questions, their choices and the flow
 * between them.
 */
interface Survey {
  /**
   * The ids of questions and choices are built on it, so it must differ from survey to survey.
   */
  id: number;
  name: Names;
  /** LS: at the shelves to which it is linked. */
  occasion: SurveyOccasion | 'LS';
  /**
   * Falls back to `WHEN_YOU_LIKE`.
   */
  frequency?: number;
  /**
   * Written as the least period before the survey is filled in again; null where it is left out.
   */
  daysBetween?: number;
  /** Others have little time for it. */
  isForMerchandisers?: true;
  /**
   * The order counts: the place of a question gives its id and sequence, and `flow` refers to it.
   * A question put in the middle renumbers those after it, and the places in `flow` have to
   * follow.
   */
  questions: readonly Question[];
  /** From question to question, by their places; the condition compares the answer. */
  flow?: readonly (readonly [from: number, to: number, condition?: string])[];
}

/** Has to be answered, and counts so much in the score. */
const yesNo = (asks: Names, MSIssueWeight?: number): Question => ({
  type: 'choice',
  asks,
  ...MUST,
  ...(MSIssueWeight !== undefined && { MSIssueWeight }),
  choices: [YES, NO],
});

/**
 * Where questions have weights, these add up to 1 in a survey: 0.3 + 0.3 + 0.4 for the water, 0.5
 * + 0.3 + 0.2 for one's own work. A question that gets a weight takes it from the others. In the
 * flow about fridges, the answer 0 leads to "Why none?", from which no step goes on; the step
 * without a condition leads to the owner of the fridges and then to how full they are.
 */
const surveys: readonly Survey[] = [
  {
    id: surveyGroups.aboutTheShop,
    name: ['About the shop', 'عن المتجر', 'À propos du magasin'],
    occasion: 'MS',
    frequency: ONCE,
    questions: [
      {
        type: 'integer',
        asks: ['How many fridges?', 'كم عدد الثلاجات؟', 'Combien de réfrigérateurs ?'],
        ...MUST,
        MSCustomFieldMinValue: 0,
        MSCustomFieldMaxValue: 40,
      },
      {
        type: 'text',
        asks: ['Why none?', 'لماذا لا توجد ثلاجات؟', 'Pourquoi aucun ?'],
        ...MUST,
        MSCustomFieldMinLength: 3,
        MSCustomFieldMaxLength: 200,
      },
      {
        type: 'choice',
        asks: ['Whose are they?', 'لمن هي؟', 'À qui sont-ils ?'],
        ...MUST,
        choices: [
          choice('Ours', 'لنا', 'À nous'),
          choice("The shop's", 'للمتجر', 'Au magasin'),
          choice("A competitor's", 'لمنافس', 'À un concurrent'),
        ],
      },
      {
        type: 'choice',
        asks: ['Are they full?', 'هل هي ممتلئة؟', 'Sont-ils pleins ?'],
        ...MUST,
        choices: [YES, choice('Half', 'نصف ممتلئة', 'À moitié'), NO],
      },
    ],
    flow: [
      [0, 1, '= 0'],
      [0, 2],
      [2, 3],
    ],
  },
  {
    id: surveyGroups.waterOnTheShelf,
    name: ['Water on the shelf', 'المياه على الرف', 'Eau en rayon'],
    occasion: 'MS',
    isForMerchandisers: true,
    frequency: WHEN_YOU_LIKE,
    questions: [
      yesNo(['Is our water there?', 'هل مياهنا موجودة؟', 'Notre eau est-elle là ?'], 0.3),
      {
        type: 'choice',
        asks: ['Where does our water stand?', 'أين توجد مياهنا؟', 'Où se trouve notre eau ?'],
        ...MUST,
        ...withPictures(1),
        MSIssueWeight: 0.3,
        choices: [
          right('At eye level', 'على مستوى العين', 'À hauteur des yeux'),
          choice('Within reach', 'في متناول اليد', 'À portée de main'),
          choice('On the lowest shelf', 'على الرف الأسفل', 'Sur le rayon du bas'),
          choice('Only in the cool cabinet', 'في الثلاجة فقط', 'Seulement au frais'),
          choice('Nowhere', 'غير موجودة', 'Nulle part'),
        ],
      },
      {
        type: 'integer',
        asks: [
          'How many bottles stand side by side?',
          'كم زجاجة تقف جنبًا إلى جنب؟',
          'Combien de bouteilles côte à côte ?',
        ],
        MSCustomFieldMinValue: 0,
        MSCustomFieldMaxValue: 200,
      },
      {
        type: 'currency',
        asks: [
          'What does a bottle of 1.5 litres cost?',
          'كم سعر زجاجة 1.5 لتر؟',
          'Prix de la bouteille de 1,5 litre ?',
        ],
        MSCustomFieldMinValue: 0,
        MSCustomFieldMaxValue: 100,
      },
      {
        type: 'choices',
        asks: ['Which other waters are there?', 'أي مياه أخرى موجودة؟', 'Quelles autres eaux y a-t-il ?'],
        choices: [
          choice('Nada Springs', 'ينابيع ندى', 'Sources Nada'),
          choice('Blue Hill', 'التل الأزرق', 'Colline Bleue'),
          choice('Oasis Pure', 'واحة نقية', 'Oasis Pure'),
          choice('Others', 'غيرها', 'Autres'),
        ],
      },
      {
        type: 'date',
        asks: [
          'When does the oldest bottle expire?',
          'متى تنتهي صلاحية أقدم زجاجة؟',
          'Quand expire la plus ancienne ?',
        ],
      },
      {
        ...yesNo(['Is the price marked?', 'هل السعر مكتوب؟', 'Le prix est-il affiché ?'], 0.4),
        MSCustomFieldDefault: 'YES',
      },
      {
        type: 'email',
        asks: ['Where can we write to the owner?', 'ما بريد صاحب المتجر؟', 'Où écrire au propriétaire ?'],
      },
    ],
  },
  {
    id: surveyGroups.beforeYouBegin,
    name: ['Before you begin', 'قبل أن تبدأ', 'Avant de commencer'],
    occasion: 'PA',
    isForMerchandisers: true,
    frequency: IN_EACH_VISIT,
    daysBetween: 30,
    questions: [
      yesNo([
        'Is the shop open as usual?',
        'هل المتجر مفتوح كالمعتاد؟',
        'Le magasin est-il ouvert comme toujours ?',
      ]),
      yesNo(['Is the owner there?', 'هل صاحب المتجر موجود؟', 'Le propriétaire est-il là ?']),
    ],
  },
  {
    id: surveyGroups.ownWork,
    name: ['My work in this shop', 'عملي في هذا المتجر', 'Mon travail dans ce magasin'],
    occasion: 'SA',
    frequency: IN_EACH_VISIT,
    questions: [
      yesNo(['Are all shelves filled?', 'هل كل الرفوف ممتلئة؟', 'Tous les rayons sont-ils remplis ?'], 0.5),
      yesNo(
        [
          'Do old goods stand in front?',
          'هل البضاعة الأقدم في الأمام؟',
          'Les plus anciens sont-ils devant ?',
        ],
        0.3,
      ),
      yesNo(['Is everything clean?', 'هل كل شيء نظيف؟', 'Tout est-il propre ?'], 0.2),
    ],
  },
  {
    id: surveyGroups.quickLook,
    name: ['A quick look', 'نظرة سريعة', "Coup d'œil"],
    occasion: 'PS',
    frequency: WHEN_YOU_LIKE,
    questions: [
      {
        type: 'checklist',
        asks: ['What did you see?', 'ماذا رأيت؟', "Qu'avez-vous vu ?"],
        ...MUST,
        choices: [
          choice('A new competitor', 'منافس جديد', 'Un nouveau concurrent'),
          choice('A price war', 'حرب أسعار', 'Une guerre des prix'),
          choice('Empty shelves', 'رفوف فارغة', 'Des rayons vides'),
        ],
      },
      { type: 'text', asks: ['Tell more', 'أخبرنا المزيد', 'Dites-en plus'], MSCustomFieldMaxLength: 200 },
    ],
  },
  {
    id: surveyGroups.whatHappened,
    name: ['Follow-up', 'متابعة', 'Suivi'],
    occasion: 'EXS',
    questions: [
      {
        type: 'choice',
        asks: ['What is behind it?', 'ما السبب؟', 'Quelle en est la cause ?'],
        ...MUST,
        choices: [
          choice('Too much was ordered', 'طُلب أكثر من اللازم', 'Trop a été commandé'),
          choice('The goods were damaged', 'كانت البضاعة تالفة', 'La marchandise était abîmée'),
          choice('It is a mistake', 'هذا خطأ', "C'est une erreur"),
          choice('Something else', 'شيء آخر', 'Autre chose'),
        ],
      },
      WHAT_WAS_AGREED,
    ],
  },
  {
    id: surveyGroups.hisMonth,
    name: ['Talk about the month', 'حديث عن الشهر', 'Bilan du mois'],
    occasion: 'EXS',
    questions: [
      {
        type: 'choice',
        asks: ['What holds him back?', 'ما الذي يعيقه؟', "Qu'est-ce qui le freine ?"],
        ...MUST,
        choices: [
          choice('Customers order less', 'العملاء يطلبون أقل', 'Les clients commandent moins'),
          choice('Items were missing', 'كانت هناك أصناف ناقصة', 'Des articles manquaient'),
          choice('He was away', 'كان غائبًا', 'Il était absent'),
          choice('Something else', 'شيء آخر', 'Autre chose'),
        ],
      },
      WHAT_WAS_AGREED,
    ],
  },
  {
    id: surveyGroups.fullness,
    name: ['How it looks', 'كيف يبدو', 'Son aspect'],
    occasion: 'LS',
    questions: [
      yesNo(['Is it clean?', 'هل هو نظيف؟', 'Est-il propre ?']),
      {
        type: 'integer',
        asks: ['How many gaps are there?', 'كم عدد الفراغات؟', 'Combien de trous y a-t-il ?'],
        MSCustomFieldMinValue: 0,
        MSCustomFieldMaxValue: 99,
      },
      { type: 'date', asks: ['When was it repaired?', 'متى تم إصلاحه؟', 'Quand a-t-il été réparé ?'] },
    ],
  },
  {
    id: surveyGroups.labels,
    name: ['Labels and posters', 'الملصقات والإعلانات', 'Étiquettes et affiches'],
    occasion: 'LS',
    questions: [
      {
        type: 'choices',
        asks: ['What hangs there?', 'ما المعلّق هناك؟', "Qu'y a-t-il d'accroché ?"],
        choices: [
          choice('Price labels', 'ملصقات الأسعار', 'Étiquettes de prix'),
          choice('Our poster', 'إعلاننا', 'Notre affiche'),
          choice("A competitor's poster", 'إعلان منافس', "L'affiche d'un concurrent"),
        ],
      },
    ],
  },
];

/**
 * Places count from 0, so the first question of survey 2 is 201. A survey has room for a hundred
 * questions before its ids run into those of the next. Choices add one more digit, 2011 and 2012
 * for that question, which leaves room for ten of them.
 */
const issueId = ({ id }: Survey, place: number): number => id * 100 + place + 1;
const answerOf = (from: number, condition?: string) => (condition ? `@p${from} ${condition}` : '');

/**
 * Groups, questions, choices and flow are all made from the same filtered list, so none of their
 * rows belongs to a survey that the role does not get.
 */
export default demo(({ days, role }) => {
  // A merchandiser gets all nine surveys. For other roles the water on the shelf and the questions
  // before the visit drop out, and seven stay.
  const asked = surveys.filter(({ isForMerchandisers }) => !isForMerchandisers || role === 'merchandiser');
  // Writes an earlier answer for every customer except the one that `customerOnRoute` finds for
  // `but`. That customer has no date for the survey, so it stands out from the rest as not yet
  // asked.
  const answeredBefore = (MSGroupID: number, daysAgo: number, but: number) =>
    everyCustomer
      .filter((CustomerID) => CustomerID !== customerOnRoute(days, but))
      .map((CustomerID) => ({ MSGroupID, CustomerID, LastFrequencyDate: days.at(-daysAgo, 10) }));
  return [
    rows(bfrdSetting, [setting('SelfAssessmentSurveyGroupID', surveyGroups.ownWork)]),
    rows(
      bfrdMSGroup,
      asked.map(({ daysBetween = null, flow, frequency = WHEN_YOU_LIKE, id, name, occasion }) => ({
        MSGroupID: id,
        ...inLan('MSGroupDesc', name),
        MSGroupFillFrequency: frequency,
        MSGroupFeatureCode: occasion,
        MSGroupIssueDisplayModeID: flow ? ALL_ON_ONE_PAGE : null,
        MSGroupMinRefillPeriod: daysBetween,
      })),
    ),
    rows(
      bfrdMSIssue,
      asked.flatMap((survey) =>
        survey.questions.map(({ asks, choices: _, type, ...issue }, place) => ({
          MSGroupID: survey.id,
          MSIssueID: issueId(survey, place),
          ...inLan('MSIssueDesc', asks),
          MSIssueSequence: place + 1,
          MSCustomFieldTypeID: AnswerType[type],
          MSIssueIsMust: 0 as const,
          ...issue,
        })),
      ),
    ),
    rows(
      bfrdMSChoice,
      asked.flatMap((survey) =>
        survey.questions.flatMap(({ choices = [] }, place) =>
          choices.map(({ isRight, names }, index) => ({
            MSGroupID: survey.id,
            MSIssueID: issueId(survey, place),
            MSChoiceID: issueId(survey, place) * 10 + index + 1,
            MSChoiceSequence: index + 1,
            ...inLan('MSChoiceDesc', names),
            MSChoiceVal: names[0].toUpperCase(),
            MSChoiceNumVal: isRight ? 1 : 0,
          })),
        ),
      ),
    ),
    rows(
      bfrdMSGroupIssueFlow,
      asked.flatMap((survey) =>
        (survey.flow ?? []).map(([from, to, condition], index) => ({
          MSGroupID: survey.id,
          FlowSequence: index + 1,
          IssueID: String(issueId(survey, from)),
          NextIssueID: String(issueId(survey, to)),
          Expression: answerOf(issueId(survey, from), condition),
        })),
      ),
    ),
    rows(bfrdMSCustomerLastFrequency, [
      ...answeredBefore(surveyGroups.aboutTheShop, 60, dueWork.survey),
      ...answeredBefore(surveyGroups.waterOnTheShelf, 20, dueWork.survey),
      ...answeredBefore(surveyGroups.beforeYouBegin, 10, dueWork.preActivity),
    ]),
  ];
});
