/** How the company scores a merchandiser's work in the shops, element by element. */
import { decimal, inLanguages, int, type Row, table } from './table.ts';

export const bfrdScoreboard = table('bfrdScoreboard', {
  /** Who is scored. */
  ToOwnerID: int,
  ...inLanguages('ToOwnerDesc'),
  MSIssueID: int,
  ...inLanguages('MSIssueDesc'),
  MSIssueSequence: int,
  /** How much of the whole the element makes, as a share of 1. */
  MSIssueWeight: decimal,
  /** In percent. */
  ElementScore: decimal,
  /** What it adds to a whole of 100 %, by its weight. */
  WeightedElementScore: decimal,
});
export type ElementScore = Row<typeof bfrdScoreboard>;
