/** Gives the signed-in user a new password. It holds at once, and travels to the company with his other work. */
import type { App } from '../../app.ts';

const CODE = 'ChangePassword';

export async function changeUserPass(
  { action, core, data, device }: App,
  { NewPass }: { NewPass: string },
): Promise<void> {
  const HHUserID = core.getIntSetting('HHUserID', 0);
  const HHUserPassword = await device.decodePassword(NewPass);
  const changed = { IsPasswordReset: 1, IsFirstLogin: 0 };
  await data.transaction(async (tx) => {
    await tx.updateData({ bfrdHHUser: [{ pk: { HHUserID }, dt: { HHUserPassword, ...changed } }] });
    // An earlier change that the company has not heard of is worth nothing any more.
    await tx.deleteData({ bfruConfig: { ConfigCode: CODE, ConfigID: HHUserID } });
    const row = { ConfigCode: CODE, ConfigID: HHUserID, ConfigFieldInt1: HHUserID };
    await tx.insertData({ bfruConfig: [{ ...row, ConfigFieldNText1: HHUserPassword, ...changed }] });
    await action.onChangePassword(tx);
  });
}
