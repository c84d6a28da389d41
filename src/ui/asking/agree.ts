/**
 * The one loop for all that may ask before something happens: an entry on a line, a step on the way to a summary, the start of a visit,
 * the save of a document.
 *
 * What stands in the way is a list of checks that is read from top to bottom. A check knows nothing of dialogs. It answers
 * nothing when all is well, else its objection: a message that refuses, a question, or an approval that is needed first. The
 * loop has it answered and begins again with the first check, since the answer took its time. Nothing is changed before all
 * have passed:
 *
 *   if (!(await agree(checks, { line, value }, this.asker))) return false;
 *   line.ItemQty = value;
 *
 * `UserAsker` puts objections before the user. A run over many lines can have an asker of its own, which answers for him.
 */
import type { Choice } from '../../core/messages/Messages.ts';
import type { ApprovalDetails, Figures } from '../access-card/Approvals.ts';

export interface Objection {
  message: string;
  params?: readonly unknown[];
  /** The user may say yes to it. */
  isQuestion?: true;
  /** What he may choose with his yes. */
  choice?: Choice | undefined;
  /** A question with more answers than yes and no puts itself. It answers whether one may go on. */
  ask?: () => Promise<boolean>;
  /** He is told, and may go on. */
  isNotice?: true;
  /** Where the demanded work is done. Nobody is held up by a demand that this app has no screen for. */
  screen?: string | undefined;
  /** What has to be known first is fetched without a word. It answers whether it was. */
  fetch?: () => Promise<boolean>;

  /** The access-card operation with which a supervisor allows it all the same. */
  approval?: string;
  /**
   * What her approval is good for later on: so much of the matter, or less; or whatever is asked under the operation for the item, or at all.
   * Where nothing is said, for the very same question.
   */
  covers?: Figures | 'item' | 'all';
  /** Asked only where it was approved before. */
  isRenewal?: true;
  /** It is no matter of the line alone, although something is entered there. */
  isAboutDocument?: true;
  /** Which of the documents that are made together the supervisor sees it for. */
  document?: string;
  /** What else she sees of it, known or still to be read. */
  details?: ApprovalDetails;
  readDetails?: () => Promise<ApprovalDetails>;
}

export type Check<Facts> = (facts: Facts) => Objection | undefined;

/** A check that waits for the device or the company, such as for a position. What it has found in order it does not look at again. */
export type SlowCheck<Facts> = (facts: Facts) => Promise<Objection | undefined>;

export type AnyCheck<Facts> = Check<Facts> | SlowCheck<Facts>;

/** Whoever can put an objection to the user. */
export interface Asker<Facts> {
  /** Whether one may go on. A refusal is told, and the answer is no. */
  settle(objection: Objection, facts: Facts): Promise<boolean>;
}

export async function agree<Facts>(
  checks: readonly AnyCheck<Facts>[],
  facts: Facts,
  asker: Asker<Facts>,
  /** What was agreed to already, when the facts had to be put together anew. */
  agreed = new Set<AnyCheck<Facts>>(),
): Promise<boolean> {
  for (;;) {
    const first = await firstObjection(checks, facts, agreed);
    if (!first) return true;
    if (!(await asker.settle(first.objection, facts))) return false;
    // What was fetched is looked at; what was agreed to is not asked again.
    if (!first.objection.fetch) agreed.add(first.check);
  }
}

async function firstObjection<Facts>(
  checks: readonly AnyCheck<Facts>[],
  facts: Facts,
  agreed: Set<AnyCheck<Facts>>,
) {
  for (const check of checks) {
    if (agreed.has(check)) continue;
    const answer = check(facts);
    const objection = answer instanceof Promise ? await answer : answer;
    if (objection) return { check, objection };
    if (answer instanceof Promise) agreed.add(check);
  }
  return undefined;
}
