/**
 * What stands between a tap and its effect, as a list of demands that is read from top to bottom.
 *
 * A check is a small function named after what it demands. It answers nothing when all is well, else the message that
 * tells the user. With the name of an approval in its answer, a supervisor may allow the step all the same.
 */
import type { App } from '../app.ts';
import { findScreen } from '../core/screens/registry.ts';
import { Approvals } from './access-card/Approvals.ts';
import type { ApprovalDetails } from './access-card/approval.ts';

export interface Refusal {
  message: string;
  params?: readonly unknown[];
  /** Where the demanded work is done. Nobody is held up by a demand that this app has no screen for. */
  screen?: string | undefined;
  /** The access-card operation that waives the demand. */
  approval?: string;
  /** What the supervisor should see of the matter, besides the customer. */
  details?: ApprovalDetails;
}

/** The facts are read before, in one go. Only a check that needs the device, such as its position, waits for it. */
export type Check<Facts> = (facts: Facts) => Refusal | undefined | Promise<Refusal | undefined>;

/** Whether the step may take place. Where not, the user knows why. What had to be approved for it is in `approvals`. */
export async function meetAll<Facts extends { app: App; customer?: { CustomerID: number } }>(
  checks: readonly Check<Facts>[],
  facts: Facts,
  approvals = new Approvals(facts.app),
): Promise<boolean> {
  const { app, customer } = facts;
  for (const check of checks) {
    const refusal = await check(facts);
    if (!refusal) continue;
    const { message, params = [], screen, approval, details } = refusal;
    if (!approval) {
      await app.core.showMessage(message, params);
      if (screen && (await goesOnWithout(app, screen))) continue;
      return false;
    }
    const isApproved = await approvals.ask(approval, {
      messageCode: message,
      messageParams: params,
      ...(customer && { ACCustomField3: customer.CustomerID }),
      ...details,
    });
    if (!isApproved) return false;
  }
  return true;
}

const goesOnWithout = async ({ core }: App, screen: string): Promise<boolean> =>
  !(await findScreen(screen, core.deviceType === 'Desktop')) &&
  (await core.showConfirmMessage('workNotInApp')) === true;
