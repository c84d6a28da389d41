/** Says why the company has not answered what a salesman asked it about a sale. */
import type { CoreController } from '../core/CoreController.ts';
import type { Failure } from '../data/outcomes.ts';

export async function tellWhy(
  core: CoreController,
  { message, params, reason }: Failure,
): Promise<undefined> {
  if (reason === 'notAssigned') await core.showMessage(message, params);
  else if (reason !== 'diverted') await core.showMessage('ServerNotAvailable');
}
