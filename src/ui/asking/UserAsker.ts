/**
 * Puts what checks object to before the user, and keeps what supervisors have allowed him:
 *
 *   readonly asker = new UserAsker(this.app);
 *   if (!(await agree(startChecks, facts, this.asker))) return this.refuse();
 *   await this.asker.approvals.save(tx);
 */
import type { App } from '../../app.ts';
import { findScreen } from '../../core/screens/registry.ts';
import type { ApprovalDetails } from '../access-card/Approvals.ts';
import { Approvals } from '../access-card/Approvals.ts';
import type { Objection } from './agree.ts';

/** What supervisors see of the facts, where they have it. */
interface Matter {
  customer?: { CustomerID: number };
  line?: { ItemID: number };
}

export class UserAsker {
  protected readonly app: App;
  readonly approvals: Approvals;

  constructor(app: App, approvals = new Approvals(app)) {
    this.app = app;
    this.approvals = approvals;
  }

  settle = async (objection: Objection, facts: object): Promise<boolean> => {
    const { core } = this.app;
    const { approval, ask, choice, fetch, isNotice, isQuestion, message, params = [], screen } = objection;
    if (fetch) return fetch();
    if (ask) return ask();
    if (approval) return this.#approve(approval, objection, facts);
    if (isQuestion) return (await core.showConfirmMessage(message, params, { choice })) === true;
    await this.tell(objection, facts);
    return isNotice === true || (screen !== undefined && goesOnWithout(this.app, screen));
  };

  /** Says why it does not go on, or what he has to know. */
  protected tell({ message, params }: Objection, _facts: object): Promise<void> {
    return this.app.core.showMessage(message, params);
  }

  async #approve(operation: string, objection: Objection, facts: object): Promise<boolean> {
    const { covers, details, isAboutDocument, message, params = [], readDetails } = objection;
    const line = isAboutDocument ? undefined : (facts as Matter).line;
    const item = covers === 'all' ? undefined : line?.ItemID;
    if (objection.isRenewal && !this.approvals.get(operation, item)) return true;
    const approval = await this.approvals.ask(
      operation,
      {
        ...(covers && { covers: typeof covers === 'string' ? 'all' : covers }),
        messageCode: message,
        messageParams: params,
        ...(line && { ACCustomField4: line.ItemID }),
        ...(await this.about(objection, facts)),
        ...details,
        ...(await readDetails?.()),
      },
      item,
    );
    return approval !== undefined;
  }

  /** Whom and which document it is about. */
  protected async about(_: Objection, facts: object): Promise<ApprovalDetails> {
    const { customer } = facts as Matter;
    return customer ? { ACCustomField3: customer.CustomerID } : {};
  }
}

const goesOnWithout = async ({ core }: App, screen: string): Promise<boolean> =>
  !(await findScreen(screen, core.deviceType === 'Desktop')) &&
  (await core.showConfirmMessage('workNotInApp')) === true;
