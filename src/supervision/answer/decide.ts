/** Tells the company what she has decided about an online request. */
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { updateRequest } from '../../ui/access-card/openRequests.ts';
import type { Generator } from './Generator.ts';

export interface RequestToDecide {
  ACRequestID: number;
  /** The request code. */
  ACKeyCode: string;
}

/** The first decision holds, and who has taken his request back needs none. */
const SETTLED: Record<string, string> = {
  A: 'ACAlreadyApproved',
  C: 'ACAlredyCanceled',
  D: 'ACAlreadyRejected',
  R: 'ACAlreadyRejected',
};

/** Asks her first. Answers how the request stands then; nothing when it is as it was. */
export async function decide(
  screen: ScreenController,
  generator: Generator,
  { ACKeyCode, ACRequestID }: RequestToDecide,
  status: 'A' | 'R',
): Promise<string | undefined> {
  const { app, core } = screen;
  if (!(await generator.check(ACKeyCode))) return undefined;
  // Whatever he may not do at all needs no limit.
  const obstacle = status === 'A' ? generator.obstacle : undefined;
  if (obstacle) return void (await core.showMessage(obstacle));

  const { operation, salesman } = generator.asked!;
  const names = [screen.lan(salesman, 'SupervisorOwnerDesc'), screen.lan(operation, 'ACTransDesc')];
  const question = status === 'A' ? 'ConfirmSendKey' : 'ConfirmRejectKey';
  if (!(await core.showConfirmMessage(question, names))) return undefined;

  const acKey = generator.answer ?? '';
  const outcome = await updateRequest(app, { ACRequestID, acKey }, status, { silent: false });
  if (!outcome.ok) {
    if (outcome.reason !== 'diverted') await core.showMessage(outcome.message, outcome.params);
    return undefined;
  }
  const until = outcome.reply.data?.[0]?.ACRequestStatusID ?? '';
  if (!SETTLED[until]) return status;
  await core.showMessage(SETTLED[until]);
  return until;
}
