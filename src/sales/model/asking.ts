/**
 * The one loop for all that may ask: an entry on a line, a step on the way to the summary, a check of the save.
 *
 * What stands in the way is a list of checks that is read from top to bottom. A check knows nothing of dialogs. It answers
 * nothing when all is well, else its objection: a message that refuses, a question, or an approval that is needed first. The
 * loop has it answered and begins again with the first check, since the answer took its time. Nothing is changed before all
 * have passed:
 *
 *   if (!(await agree(checks, entry, asker))) return false;
 *   voucher.enter(line, 'Invoice', { ItemQty: value });
 */
import type { ApprovalDetails, Figures } from '../../ui/access-card/approval.ts';
import type { Refusal } from '../../ui/checks.ts';
import type { DocumentRole } from './save/documents.ts';

export interface Objection extends Refusal {
  /** The user may say yes to it. */
  isQuestion?: true;
  /** He is told, and may go on. */
  isNotice?: true;
  /**
   * What an approval is good for later on: so much of the matter, or less; or whatever is asked under the operation for the item, or for the
   * voucher. Where nothing is said, for the very same question.
   */
  covers?: Figures | 'item' | 'voucher';
  /** Asked only where it was approved before. */
  isRenewal?: true;
  /** It is no matter of the line alone, although something is entered there. */
  isAboutVoucher?: true;
  /** The document that the supervisor sees it is for. */
  document?: DocumentRole;
  /** What the supervisor sees of it, where it has to be read. */
  readDetails?: () => Promise<ApprovalDetails>;
  /** What has to be known first is fetched without a word. It answers whether it was. */
  fetch?: () => Promise<boolean>;
}

export type Check<Facts> = (facts: Facts) => Objection | undefined;

/** What a file may hold: one check, or several that belong together. */
export type Checks<Facts> = Check<Facts> | readonly Check<Facts>[];

/** Whoever can put a question. In a run over many lines he may answer for the user and tell him in the end. */
export interface Asker<Facts> {
  /** Whether one may go on. A refusal is told, and the answer is no. */
  settle(objection: Objection, facts: Facts): Promise<boolean>;
}

export async function agree<Facts>(
  checks: readonly Check<Facts>[],
  facts: Facts,
  asker: Asker<Facts>,
  /** What was agreed to already, when the facts had to be put together anew. */
  agreed = new Set<Check<Facts>>(),
): Promise<boolean> {
  for (;;) {
    const first = firstObjection(checks, facts, agreed);
    if (!first) return true;
    if (!(await asker.settle(first.objection, facts))) return false;
    // What was fetched is looked at; what was agreed to is not asked again.
    if (!first.objection.fetch) agreed.add(first.check);
  }
}

function firstObjection<Facts>(checks: readonly Check<Facts>[], facts: Facts, agreed: Set<Check<Facts>>) {
  for (const check of checks) {
    const objection = agreed.has(check) ? undefined : check(facts);
    if (objection) return { check, objection };
  }
  return undefined;
}
