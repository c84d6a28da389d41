/** How customers stand on a map of visits. */
import type { ListedCustomer } from './queries.ts';

/** On today's route or beside it, still to be visited or done. */
const COLORS = [
  ['CACCCC', '7da7d9'],
  ['FB5240', '8bc34a'],
] as const;

/** The colour alone would not tell everybody who is done. */
export const looks = ({ CustomerSequence, InTodayRoute, IsVisited }: ListedCustomer) => ({
  color: COLORS[InTodayRoute ? 1 : 0][IsVisited ? 1 : 0],
  text: IsVisited ? '✓' : InTodayRoute && CustomerSequence ? CustomerSequence : undefined,
});
