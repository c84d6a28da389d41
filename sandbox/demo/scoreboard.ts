/** How the company has scored the merchandiser's work in the shops. */
import { bfrdScoreboard } from '../../src/data/tables/scoreboard.ts';
import { inLan, rows } from '../data.ts';
import { demo } from './demo.ts';
import { owners } from './owners.ts';

const ELEMENTS = [
  { names: ['Shelves are full', 'الرفوف ممتلئة', 'Les rayons sont pleins'], score: 92, weight: 0.3 },
  { names: ['Prices are shown', 'الأسعار ظاهرة', 'Les prix sont affichés'], score: 78, weight: 0.2 },
  { names: ['Share of the shelf', 'حصة الرف', 'Part de linéaire'], score: 64, weight: 0.2 },
  {
    names: ['Older goods in front', 'الأقدم إنتاجًا في المقدمة', 'Les produits anciens devant'],
    score: 45,
    weight: 0.2,
  },
  { names: ['Photos of each visit', 'صور لكل زيارة', 'Photos de chaque visite'], score: 100, weight: 0.1 },
] as const;

export default demo(({ role }) => [
  rows(
    bfrdScoreboard,
    (role === 'merchandiser' ? ELEMENTS : []).map(({ names, score, weight }, index) => ({
      ToOwnerID: owners.merchandiser.OwnerID,
      ToOwnerDescLan1: owners.merchandiser.OwnerDescLan1,
      ToOwnerDescLan2: owners.merchandiser.OwnerDescLan2,
      ToOwnerDescLan3: owners.merchandiser.OwnerDescLan3,
      MSIssueID: index + 1,
      ...inLan('MSIssueDesc', names),
      MSIssueSequence: index + 1,
      ElementScore: score,
      WeightedElementScore: Math.round(score * weight),
    })),
  ),
]);
