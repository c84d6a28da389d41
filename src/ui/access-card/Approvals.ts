/**
 * The approvals of one open document: who allowed what for it, and why.
 *
 *   readonly approvals = new Approvals(this.app);
 *
 *   const approval = await this.approvals.ask('CHNGITMPRICE', { messageCode: 'priceIsFixed' }, line.ItemID);
 *   if (!approval) return false; // nobody allowed it, and the user knows
 *
 *   await this.approvals.save(tx, { type: vou.VouTypeID, number: vou.VouNumber, date: save.date });
 *
 * Whatever has been allowed once is not asked again for the same document.
 */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/types.ts';
import type { Approval, ApprovalDetails } from './approval.ts';
import { type ApprovedDocument, saveApprovals } from './saveApprovals.ts';
import type { ReasonDetails } from './tolka-accesscardreason.ts';

/** An approval by what it is for. Plain data, for what outlives a killed app. */
export type Held = readonly (readonly [key: string, Approval])[];

const keyOf = (operation: string, item?: number | string): string =>
  item === undefined ? operation : `${operation} ${item}`;
/** Some operations need both. */
const REASONS = 'reasons';

export class Approvals {
  #app: App;
  #held: Map<string, Approval>;

  /** Takes up what was `held` before the app was killed. */
  constructor(app: App, held: Held = []) {
    this.#app = app;
    this.#held = new Map(held);
  }

  get held(): Held {
    return [...this.#held];
  }

  /** How the log of the day names who allowed it: by the first of them. */
  get code(): string | null {
    return this.held[0]?.[1].ACCode ?? null;
  }

  get(operation: string, item?: number | string): Approval | undefined {
    return this.#held.get(keyOf(operation, item));
  }

  /** The approval that is held, else that of a supervisor. With an item, such as a line's, it counts for that alone. */
  async ask(
    operation: string,
    details: ApprovalDetails = {},
    item?: number | string,
  ): Promise<Approval | undefined> {
    return this.get(operation, item) ?? this.askAnew(operation, details, item);
  }

  /** Asks also when there was one: for what is approved each time. The new one takes its place. */
  async askAnew(
    operation: string,
    details: ApprovalDetails = {},
    item?: number | string,
  ): Promise<Approval | undefined> {
    const { core } = this.#app;
    const approval = await core.addPanelModal('tolka-accesscard', {
      ACTransCode: operation,
      ACCustomField3: core.getIntSetting('VisitCustomerID', 0) || null,
      ACCustomField4: item ?? null,
      ...details,
    });
    return approval && this.add(approval, item);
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

  /** Takes an approval that came in another way. */
  add(approval: Approval, item?: number | string): Approval {
    this.#held.set(keyOf(approval.ACTransRecord.ACTransCode, item), approval);
    return approval;
  }

  /** Writes who allowed what, in the transaction of the document that it was for. Some operations have none. */
  save(tx: Transaction, document?: ApprovedDocument): Promise<void> {
    return saveApprovals(this.#app, tx, [...this.#held.values()], document);
  }
}
