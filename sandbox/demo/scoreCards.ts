/** What merchandisers are scored by, and how much of it makes a whole day. */
import { bfrdScoreCardScoreElementKPI, bfrdScoreElement } from '../../src/data/tables/visits.ts';
import { inLan, rows } from '../data.ts';
import { CUSTOMERS_A_DAY } from './customers.ts';
import { demo } from './demo.ts';

/**
 * Each is done as often as the table has rows, or those of one kind of step in the log of the day. `earlier` is how much of it was reached on the
 * other days of the month.
 */
export const scoreElements = [
  {
    id: 1,
    weight: 0.4,
    target: CUSTOMERS_A_DAY,
    earlier: 0.92,
    table: 'bfruHHUserLog',
    HHActionID: 13,
    names: ['Visits', 'الزيارات', 'Visites'],
  },
  {
    id: 2,
    weight: 0.35,
    target: 6,
    earlier: 0.78,
    table: 'bfruDistributionHeader',
    HHActionID: undefined,
    names: ['Goods checked', 'فحص البضاعة', 'Produits contrôlés'],
  },
  {
    id: 3,
    weight: 0.25,
    target: 10,
    earlier: 0.5,
    table: 'bfruPicturesData',
    HHActionID: undefined,
    names: ['Photos', 'الصور', 'Photos'],
  },
] as const;

export default demo(({ role }) => {
  const elements = role === 'merchandiser' ? scoreElements : [];
  return [
    rows(
      bfrdScoreElement,
      elements.map(({ id, names }) => ({ ScoreElementID: id, ...inLan('ScoreElementShortDesc', names) })),
    ),
    rows(
      bfrdScoreCardScoreElementKPI,
      elements.map(({ id, target, weight }, index) => ({
        ScoreElementID: id,
        ScoreWeight: weight,
        ScoreFactor: 0,
        ScoreFactorCount: target,
        ScoreOrder: index + 1,
      })),
    ),
  ];
});
