/** The screen is gone by now: a line tells that the document is kept, under which number, and what it came to. */
import type { App } from '../../../app.ts';
import '../../model/save/messages.ts';
import { documentTitle } from '../../model/save/voucherDocuments.ts';
import { isUnanswered } from '../afterSave.ts';
import type { Follow } from '../save.ts';

const tellSaved: Follow = ({ app, voucher }, stamp) => {
  app.core.tell('documentSaved', documentTitle({ app, voucher, stamp }));
};
export default tellSaved;

/** The app was killed before it could say so. Nobody waits for the answer: the app is starting. */
export async function tellSavedBefore(app: App, number: string): Promise<void> {
  if (await isUnanswered(app, number)) void app.core.showMessage('voucherNotCleared', [number]);
  else app.core.tell('savedBefore', [number]);
}
