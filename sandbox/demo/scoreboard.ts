/** How the company has scored the work of its merchandisers in the shops. Their supervisor sees all of them, each of them what is hers. */
import { bfrdScoreboard } from '../../src/data/tables/scoreboard.ts';
import { inLan, rows } from '../data.ts';
import { demo } from './demo.ts';
import { owners } from './owners.ts';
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

const { OwnerDescLan1, OwnerDescLan2, OwnerDescLan3, OwnerID } = owners.merchandiser;

/** With a score for each element. All but the first have no device here; the last one has not been at work long enough for all of them. */
const MERCHANDISERS = [
  { OwnerID, names: [OwnerDescLan1, OwnerDescLan2, OwnerDescLan3], scores: [92, 78, 64, 45, 100] },
  { OwnerID: 121, names: ['Lina Aoun', 'لينا عون', 'Lina Aoun'], scores: [88, 95, 81, 84, 90] },
  { OwnerID: 122, names: ['Rami Saab', 'رامي صعب', 'Rami Saab'], scores: [58, 41, 47, 36, 70] },
  { OwnerID: 123, names: ['Nour Aziz', 'نور عزيز', 'Nour Aziz'], scores: [74, 83, 69] },
] as const;

export default demo(({ role }) => {
  const seesAll = appTypes[role] === 'KySupervisor';
  const shown = MERCHANDISERS.filter((one) => seesAll || one.OwnerID === owners[role].OwnerID);
  return [
    rows(
      bfrdScoreboard,
      shown.flatMap(({ names, OwnerID, scores }) =>
        scores.map((score, index) => {
          const { names: element, weight } = ELEMENTS[index]!;
          return {
            ToOwnerID: OwnerID,
            ...inLan('ToOwnerDesc', names),
            MSIssueID: index + 1,
            ...inLan('MSIssueDesc', element),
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
