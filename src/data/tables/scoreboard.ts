/** How the company scores a merchandiser's work in the shops, element by element. */
import { decimal, inLanguages, int, type Row, table } from './table.ts';

export const bfrdScoreboard = table('bfrdScoreboard', {
  /** Who is scored. */
  ToOwnerID: int,
  ...inLanguages('ToOwnerDesc'),
  MSIssueID: int,
  ...inLanguages('MSIssueDesc'),
  MSIssueSequence: int,
  /** In percent. */
  ElementScore: decimal,
  /** What the element adds to a whole of 100 %, by its weight. */
  WeightedElementScore: decimal,
});
export type ElementScore = Row<typeof bfrdScoreboard>;
