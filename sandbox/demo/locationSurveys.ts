/** What merchandisers are asked at the shelves of a shop: about the main shelf, about the fridge, and about both. */
import { bfrdMSGroupLocation } from '../../src/data/tables/locations.ts';
import { bfrdMSChoice, bfrdMSGroup, bfrdMSIssue, type SurveyIssue } from '../../src/data/tables/surveys.ts';
import { type Filled, inLan, rows } from '../data.ts';
import { demo } from './demo.ts';

type Names = readonly [english: string, arabic: string, french: string];

interface Asked {
  text: Names;
  /** As `AnswerType` numbers them. */
  type: number;
  choices?: readonly Names[];
  limits?: Partial<Filled<SurveyIssue>>;
}

const TEXT = 1;
const INTEGER = 2;
const DECIMAL = 3;
const DATE = 6;
const CHOICE = 7;
const CHOICES = 8;
const MUST = { MSIssueIsMust: 1 } as const;
const YES_NO: readonly Names[] = [
  ['Yes', 'نعم', 'Oui'],
  ['No', 'لا', 'Non'],
];

const surveys: readonly { id: number; name: Names; locations: readonly number[]; asked: readonly Asked[] }[] =
  [
    {
      id: 51,
      name: ['Order and cleanliness', 'الترتيب والنظافة', 'Ordre et propreté'],
      locations: [1, 2],
      asked: [
        {
          text: ['Is it clean?', 'هل المكان نظيف؟', 'Est-ce propre ?'],
          type: CHOICE,
          choices: YES_NO,
          limits: MUST,
        },
        {
          text: ['What stands in the way?', 'ما الذي يعيق الوصول؟', "Qu'est-ce qui gêne l'accès ?"],
          type: CHOICES,
          choices: [
            ['Boxes', 'صناديق', 'Des cartons'],
            ['Other brands', 'ماركات أخرى', "D'autres marques"],
            ['A display', 'حامل عرض', 'Un présentoir'],
          ],
        },
        {
          text: ['What should we know?', 'ما الذي يجب أن نعرفه؟', 'Que faut-il savoir ?'],
          type: TEXT,
          limits: { MSCustomFieldMaxLength: 200 },
        },
      ],
    },
    {
      id: 52,
      name: ['Prices and offers', 'الأسعار والعروض', 'Prix et promotions'],
      locations: [1],
      asked: [
        {
          text: ['Are all prices shown?', 'هل كل الأسعار ظاهرة؟', 'Tous les prix sont-ils affichés ?'],
          type: CHOICE,
          choices: YES_NO,
          limits: MUST,
        },
        {
          text: ['How many offers of others?', 'كم عرضًا للمنافسين؟', 'Combien de promotions concurrentes ?'],
          type: INTEGER,
          limits: { MSCustomFieldMinValue: 0, MSCustomFieldMaxValue: 50 },
        },
      ],
    },
    {
      id: 53,
      name: ['The fridge', 'الثلاجة', 'Le réfrigérateur'],
      locations: [2],
      asked: [
        {
          text: ['How warm is it, in °C?', 'كم درجة الحرارة (°م)؟', 'Quelle température, en °C ?'],
          type: DECIMAL,
          limits: { ...MUST, MSCustomFieldMinValue: -30, MSCustomFieldMaxValue: 40 },
        },
        { text: ['Last cleaned on', 'تاريخ آخر تنظيف', 'Dernier nettoyage le'], type: DATE },
      ],
    },
  ];

/** Nobody is asked these about a customer as a whole. */
const AT_LOCATIONS = 'LOC';

export default demo(() => {
  const asked = surveys.flatMap(({ asked, id }) =>
    asked.map((one, index) => ({
      ...one,
      MSGroupID: id,
      MSIssueID: id * 100 + index + 1,
      sequence: index + 1,
    })),
  );
  return [
    rows(
      bfrdMSGroup,
      surveys.map(({ id, name }) => ({
        MSGroupID: id,
        ...inLan('MSGroupDesc', name),
        MSGroupFillFrequency: 0,
        MSGroupFeatureCode: AT_LOCATIONS,
      })),
    ),
    rows(
      bfrdMSGroupLocation,
      surveys.flatMap(({ id, locations }) => locations.map((LocationID) => ({ LocationID, MSGroupID: id }))),
    ),
    rows(
      bfrdMSIssue,
      asked.map(({ limits, MSGroupID, MSIssueID, sequence, text, type }) => ({
        MSGroupID,
        MSIssueID,
        ...inLan('MSIssueDesc', text),
        MSIssueSequence: sequence,
        MSCustomFieldTypeID: type,
        MSIssueIsMust: 0,
        ...limits,
      })),
    ),
    rows(
      bfrdMSChoice,
      asked.flatMap(({ choices = [], MSGroupID, MSIssueID }) =>
        choices.map((choice, index) => ({
          MSGroupID,
          MSIssueID,
          MSChoiceID: MSIssueID * 10 + index + 1,
          MSChoiceSequence: index + 1,
          ...inLan('MSChoiceDesc', choice),
          MSChoiceVal: String(index + 1),
        })),
      ),
    ),
  ];
});
