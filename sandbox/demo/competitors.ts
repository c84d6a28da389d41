/** Whose goods stand beside ours in shops, and what the company wants to know about them. */
import {
  bfrdCompetitor,
  bfrdCompetitorCheck,
  bfrdCompetitorCheckChoice,
  bfrdCompetitorItem,
} from '../../src/data/tables/comprehensiveSurveys.ts';
import { inLan, type Names, rows } from '../data.ts';
import { items } from './catalogue.ts';
import { demo } from './demo.ts';

/** Some sell everything that we do; others have the categories that are named. */
const competitors: readonly { names: Names; categories?: readonly number[] }[] = [
  { names: ['Golden Palm', 'النخلة الذهبية', 'Palmier Doré'] },
  { names: ['Northern Star', 'نجمة الشمال', 'Étoile du Nord'] },
  { names: ['Clear Spring', 'النبع الصافي', 'Source Claire'], categories: [1] },
  { names: ['Green Valley Dairy', 'ألبان الوادي الأخضر', 'Laiterie du Val Vert'], categories: [2] },
  { names: ["Shop's own brand", 'علامة المتجر الخاصة', 'Marque du magasin'] },
];

/**
 * Numbers of competitors start at 1, so 0 is free to mark checks of the company's own goods. It is
 * not the same as the null that check fills in when no competitor is given.
 */
const OURS = 0;
const Asked = { ifThere: 1, ifNot: 2, always: 3 };
/**
 * Only the price check has this mode; the others keep the default of 1.
 */
const MUST = 2;
/**
 * A check of type choice also needs rows from choices under its CheckID, as PROMOTION and REASON
 * have.
 */
const Answer = { text: 1, integer: 2, money: 4, choice: 5, reminder: 6 };

/**
 * The CheckID is also the place in the sequence, so a new number moves the question. The cast on
 * null lets a caller pass a number such as OURS, and the empty default lets him leave the last
 * argument out.
 */
const check = (
  CheckID: number,
  names: Names,
  CheckValueTypeID: number,
  CheckShowModeID: number,
  { CheckModeID = 1, CompetitorID = null as number | null } = {},
) => ({
  CheckID,
  ...inLan('CheckName', names),
  CheckSequence: CheckID,
  CheckValueTypeID,
  CheckShowModeID,
  CheckModeID,
  CompetitorID,
});
const PROMOTION = 3;
const REASON = 4;
/**
 * Numbers start again at 1 for each check, so a ChoiceID is unique only together with its CheckID:
 * 2 is 'Lower price' under 3 and 'Never ordered' under 4. ChoiceVal is the first name in every
 * language.
 */
const choices = (CheckID: number, ...all: Names[]) =>
  all.map((names, index) => ({
    CheckID,
    ChoiceID: index + 1,
    ChoiceSequence: index + 1,
    ...inLan('ChoiceDesc', names),
    ChoiceVal: names[0],
  }));

/**
 * A competitor's number is his place in the list plus one, so inserting one shifts those after
 * him. Without categories he gets AssignToAllItems 1 and no item rows; Clear Spring, number 3,
 * gets 0 and a row for each item of category 1.
 */
export default demo(() => [
  rows(
    bfrdCompetitor,
    competitors.map(({ categories, names }, index) => ({
      CompetitorID: index + 1,
      CompetitorNumber: `C-${index + 1}`,
      ...inLan('CompetitorName', names),
      AssignToAllItems: categories ? 0 : 1,
      CompetitorOrder: index + 1,
    })),
  ),
  rows(
    bfrdCompetitorItem,
    competitors.flatMap(({ categories = [] }, index) =>
      items
        .filter(({ CategoryID }) => categories.includes(CategoryID))
        .map(({ ItemID }) => ({ CompetitorID: index + 1, ItemID })),
    ),
  ),
  rows(bfrdCompetitorCheck, [
    check(1, ['Price', 'السعر', 'Prix'], Answer.money, Asked.ifThere, { CheckModeID: MUST }),
    check(2, ['Faces', 'الواجهات', 'Facings'], Answer.integer, Asked.ifThere),
    check(PROMOTION, ['Promotion', 'العرض', 'Promotion'], Answer.choice, Asked.ifThere),
    check(REASON, ['Why not?', 'لماذا؟', 'Pourquoi ?'], Answer.choice, Asked.ifNot, { CompetitorID: OURS }),
    check(
      5,
      ['Price tag straight', 'بطاقة السعر مستقيمة', 'Étiquette droite'],
      Answer.reminder,
      Asked.ifThere,
      {
        CompetitorID: OURS,
      },
    ),
    check(6, ['Remark', 'ملاحظة', 'Remarque'], Answer.text, Asked.ifNot, { CompetitorID: OURS }),
  ]),
  rows(bfrdCompetitorCheckChoice, [
    ...choices(
      PROMOTION,
      ['None', 'لا يوجد', 'Aucune'],
      ['Lower price', 'سعر مخفّض', 'Prix réduit'],
      ['Free goods', 'بضاعة مجانية', 'Produits offerts'],
    ),
    ...choices(
      REASON,
      ['Sold out', 'نفدت الكمية', 'Épuisé'],
      ['Never ordered', 'لم يُطلب من قبل', 'Jamais commandé'],
      ['In the storeroom', 'في المخزن', 'En réserve'],
    ),
  ]),
]);
