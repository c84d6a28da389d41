/** Tells how a synchronisation has ended well, and with `because` what that means. What the company has refused leads to the list of it, with its reasons. */
import type { App } from '../../app.ts';
import type { NoticeOptions } from '../../core/messages/Messages.ts';
import { Scope } from '../../data/tables/sync.ts';
import './texts.ts';

export async function tellEnd(
  { core }: App,
  refused: number,
  scope: Scope,
  options: NoticeOptions = {},
): Promise<void> {
  if (refused > 0) {
    if (await core.showConfirmMessage('companyRefused', [refused]))
      await core.addPanel('core-refuseddocuments');
    return;
  }
  const isUpload = scope === Scope.Upload || scope === Scope.UploadWithPictures;
  const whole = core.deviceType === 'Desktop' ? 'syncsuccessfully' : 'finishSync';
  await core.showMessage(isUpload ? 'finishUpload' : whole, [], options);
}
