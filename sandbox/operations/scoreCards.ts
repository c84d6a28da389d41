/** How merchandisers do: today by what they have uploaded, this month by that and the days before. */
import { inLan } from '../data.ts';
import { scoreElements } from '../demo/scoreCards.ts';
import { operations } from '../operation.ts';

/** Today is one of so many days of work in a month. */
const DAYS = 20;

export default operations(({ records }) => {
  const elementsOf = async (ownerId: number, isOfMonth: boolean) => {
    const known = await records;
    return scoreElements.map(({ earlier, HHActionID, id, names, table, target, weight }) => {
      const rows = known.rows(table, ownerId);
      const done = rows.filter((row) => !HHActionID || row.HHActionID === HHActionID).length;
      const today = Math.min(1, done / target);
      const ScoreAchieve = isOfMonth ? ((DAYS - 1) * earlier + today) / DAYS : today;
      return {
        ScoreElementID: id,
        ...inLan('ScoreElementShortDesc', names),
        ScoreWeight: weight,
        ScoreAchieve,
        ScoreValue: weight * ScoreAchieve,
        ...(!isOfMonth && { ScoreAchievedValue: done, ScoreTargetValue: target }),
      };
    });
  };
  return {
    GetMonthlyScoreCardKPI: async (_, { id }) => ({ success: true, data: await elementsOf(id, true) }),
    GetScoreCardScoreElementKPI: async ({ ismtddata }, { id }) => ({
      success: true,
      data: await elementsOf(id, ismtddata === '1'),
    }),
  };
});
