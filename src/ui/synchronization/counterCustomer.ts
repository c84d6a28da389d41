/**
 * A cashier sells to one customer, who stands for all and is visited from the sign-in on. When the company has put another in
 * his place, the next sign-in begins the visit of that one.
 */
import type { App } from '../../app.ts';

/** `visited` is the customer who was visited before the synchronisation. */
export async function followCounterCustomer({ core, menu, tolka }: App, visited: number): Promise<void> {
  if (!tolka.isOwnerType(tolka.POS)) return;
  const hasChanged = visited !== 0 && tolka.getSetting('POSCustomerID', 0) !== visited;
  core.setSetting('ChangedPosCustomerID', hasChanged ? 1 : 0);
  if (!hasChanged || core.activePanel?.type === 'login') return;
  if (!(await core.showConfirmMessage('posCustomerChanged'))) return;
  if (core.getIntSetting('HHUserID', 0) !== 0 && !(await menu.logout())) return;
  core.setSetting('VisitCustomerID', null);
  core.setSetting('ChangedPosCustomerID', 0);
}
