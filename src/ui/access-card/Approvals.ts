/**
 * The approvals of one open document: who allowed what for it, and why.
 *
 *   readonly approvals = new Approvals(this.app);
 *
 *   const approval = await this.approvals.ask('BONUSQTY', { covers: { BonusQty: 3 } }, line.ItemID);
 *   if (!approval) return false; // nobody allowed it, and the user knows
 *
 *   await this.approvals.save(tx, { type: vou.VouTypeID, number: vou.VouNumber, date: save.date });
 *
 * A supervisor has allowed what she was asked for, or less of it. That is not asked again for the same document; more is.
 */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { type Approval, type ApprovalDetails, isWithin } from './approval.ts';
import { type ApprovedDocument, saveApprovals } from './saveApprovals.ts';
import type { ReasonDetails } from './tolka-accesscardreason.ts';

/** Approvals by what they are for. Plain data, for what outlives a killed app. */
export type Held = readonly (readonly [key: string, Approval])[];

const keyOf = (operation: string, item?: number | string): string =>
  item === undefined ? operation : `${operation} ${item}`;
/** Some operations need both. */
const REASONS = 'reasons';

type Asked = NonNullable<Approval['asked']>;

/** Figures are those of a customer. Without them all that the supervisor sees has to be the same. */
function askedFor({ covers, ...details }: ApprovalDetails): Asked {
  if (covers === 'all') return { question: '', figures: {} };
  return covers
    ? { question: `${details.ACCustomField3}`, figures: covers }
    : { question: JSON.stringify(details), figures: {} };
}

const isCovered = (asked: Asked, by: Asked | undefined): boolean =>
  asked.question === by?.question && isWithin(asked.figures, by.figures);

export class Approvals {
  #app: App;
  #held: Held;
  #onChange: () => void;

  /** Takes up what was `held` before the app was killed. */
  constructor(app: App, held: Held = [], onChange = () => {}) {
    this.#app = app;
    this.#held = held;
    this.#onChange = onChange;
  }

  get held(): Held {
    return this.#held;
  }

  /** The same, for whoever goes on with them after they were saved. */
  get saved(): Held {
    return this.#held.map(([key, approval]) => [key, { ...approval, isSaved: true }]);
  }

  /** How the log of the day names who allowed it: by the first of them. */
  get code(): string | null {
    return this.held[0]?.[1].ACCode ?? null;
  }

  /** The last one under the operation, however much it covers. */
  get(operation: string, item?: number | string): Approval | undefined {
    return this.#find(operation, item);
  }

  #find(
    operation: string,
    item: number | string | undefined,
    fits: (approval: Approval) => boolean = () => true,
  ): Approval | undefined {
    const key = keyOf(operation, item);
    return this.#held.findLast(([other, approval]) => other === key && fits(approval))?.[1];
  }

  /** The approval that covers it, else that of a supervisor. With an item, such as a line's, it counts for that alone. */
  async ask(
    operation: string,
    details: ApprovalDetails = {},
    item?: number | string,
  ): Promise<Approval | undefined> {
    const { core } = this.#app;
    const config = {
      ACCustomField3: core.getIntSetting('VisitCustomerID', 0) || null,
      ACCustomField4: item ?? null,
      ...details,
    };
    const asked = askedFor(config);
    const held = this.#find(
      operation,
      item,
      (approval) => details.covers === 'all' || isCovered(asked, approval.asked),
    );
    if (held) return held;
    const approval = await core.addPanelModal('tolka-accesscard', { ...config, ACTransCode: operation });
    return approval && this.add(approval, item, config);
  }

  /** Asks for reasons alone, which nobody has to approve. They are saved with the approvals. */
  async askReasons(operation: string, details: ReasonDetails = {}): Promise<Approval | undefined> {
    const held = this.get(operation, REASONS);
    if (held) return held;
    const { core } = this.#app;
    const reasons = await core.addPanelModal('tolka-accesscardreason', {
      ACTransCode: operation,
      ...details,
    });
    return reasons && this.add(reasons, REASONS);
  }

  hasReasons(operation: string): boolean {
    return this.get(operation, REASONS) !== undefined;
  }

  /** Takes an approval that came in another way. One that allows no more than the new one has had its time. */
  add(given: Approval, item?: number | string, details?: ApprovalDetails): Approval {
    const approval = details ? { ...given, asked: askedFor(details) } : given;
    const key = keyOf(approval.ACTransRecord.ACTransCode, item);
    const others = this.#held.filter(
      ([other, { asked }]) => other !== key || (asked && approval.asked && !isCovered(asked, approval.asked)),
    );
    this.#held = [...others, [key, approval]];
    this.#onChange();
    return approval;
  }

  /** Writes who allowed what, in the transaction of the document that it was for. Some operations have none. */
  save(tx: Transaction, document?: ApprovedDocument): Promise<void> {
    const approvals = this.#held.map(([, approval]) => approval).filter(({ isSaved }) => !isSaved);
    return saveApprovals(this.#app, tx, approvals, document);
  }
}
