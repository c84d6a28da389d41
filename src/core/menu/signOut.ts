/** Signs the user out: not from a visit, and not from open screens without a question. */
import type { MenuController } from './MenuController.ts';
import { JourneyLevel } from './menuEntries.ts';

/**
 * Resolves to true only after the login panel has been added; a refused question or a failed
 * logout gives false.
 */
export async function signOut(menu: MenuController): Promise<boolean> {
  const { action, core, customer, data, tolka } = menu;
  // The customer level does not count as a visit when the owner type is POS.
  const isVisiting = menu.menuLevel === JourneyLevel.Customer && !tolka.isOwnerType(tolka.POS);
  if (isVisiting && !(await customer.isVisitOfColleague())) {
    await core.showMessage('SignOutFromLevel3');
    return false;
  }
  menu.setMenuWidth(0);
  if (core.panels.length > 1) {
    if (!(await core.showConfirmMessage('closeAllOpenedScreens'))) return false;
    while (core.panels.length > 1) core.removePanel();
  }
  const logged = await core.busy('Logout', () => data.transaction((tx) => action.onLogout(tx)));
  if (!logged.ok) {
    await core.showMessage(logged.message);
    return false;
  }
  // Comes after the check of `logged`, so a failed logout leaves the `login` setting as it was.
  core.setSetting('login', 0);
  await core.addPanel('core-login');
  return true;
}
