/** A changed password holds on every device. */
import type { HHUser } from '../../src/data/tables/users.ts';
import { tableOf } from '../data.ts';
import { effect } from '../effect.ts';

/**
 * Matches the ConfigID of uploaded ChangePassword rows with a user's HHUserID and writes the new
 * password with its two flags.
 */
export default effect((data, { uploaded }) => {
  for (const { ConfigCode, ConfigID, ConfigFieldNText1 } of uploaded('bfruConfig')) {
    const user = tableOf<HHUser>(data, 'bfrdHHUser').find(({ HHUserID }) => HHUserID === ConfigID);
    // An empty text leaves the old password in place.
    if (ConfigCode === 'ChangePassword' && user && ConfigFieldNText1)
      Object.assign(user, { HHUserPassword: ConfigFieldNText1, IsFirstLogin: 0, IsPasswordReset: 1 });
  }
});
