/** How the company has scored the work of its merchandisers in the shops. Their supervisor sees all of them, each of them what is hers. */
import { bfrdScoreboard } from '../../src/data/tables/scoreboard.ts';
import { inLan, rows } from '../data.ts';
import { demo } from './demo.ts';
import { nameOf, owners, staff } from './owners.ts';
import { appTypes } from './users.ts';

const ELEMENTS = [
  { names: ['Shelves are full', 'الرفوف ممتلئة', 'Les rayons sont pleins'], weight: 0.3 },
  { names: ['Prices are shown', 'الأسعار ظاهرة', 'Les prix sont affichés'], weight: 0.2 },
  { names: ['Share of the shelf', 'حصة الرف', 'Part de linéaire'], weight: 0.2 },
  {
    names: ['Older goods in front', 'الأقدم إنتاجًا في المقدمة', 'Les produits anciens devant'],
    weight: 0.2,
  },
  { names: ['Photos of each visit', 'صور لكل زيارة', 'Photos de chaque visite'], weight: 0.1 },
] as const;

/** With a score for each element. All but the first have no device here; the last one has not been at work long enough for all of them. */
const MERCHANDISERS = [
  { owner: staff.maya, scores: [92, 78, 64, 45, 100] },
  { owner: staff.lina, scores: [88, 95, 81, 84, 90] },
  { owner: staff.ramiSaab, scores: [58, 41, 47, 36, 70] },
  { owner: staff.nour, scores: [74, 83, 69] },
] as const;

export default demo(({ role }) => {
  const seesAll = appTypes[role] === 'KySupervisor';
  const shown = MERCHANDISERS.filter(({ owner }) => seesAll || owner === owners[role]);
  return [
    rows(
      bfrdScoreboard,
      shown.flatMap(({ owner, scores }) =>
        scores.map((score, index) => {
          const { names, weight } = ELEMENTS[index]!;
          return {
            ToOwnerID: owner.OwnerID,
            ...inLan('ToOwnerDesc', nameOf(owner)),
            MSIssueID: index + 1,
            ...inLan('MSIssueDesc', names),
            MSIssueSequence: index + 1,
            MSIssueWeight: weight,
            ElementScore: score,
            WeightedElementScore: Math.round(score * weight),
          };
        }),
      ),
    ),
  ];
});
