/**
 * A visit that is still open when a colleague signs in. He may go on with it, close it without the work that was not his
 * to do there, or sign out again.
 */
import './texts.ts';
import type { App } from '../../app.ts';
import { JourneyLevel } from '../../core/menu/menuEntries.ts';
import { type Visitor, visitorOf } from './queries.ts';

/** Who opened the visit, if that is not the signed-in user. */
export async function getColleague({ core, data }: App): Promise<Visitor | undefined> {
  const visitor = await data.transaction((tx) => visitorOf(tx, core.getIntSetting('LogVisitID', 0)));
  return visitor?.HHUserID === core.getIntSetting('HHUserID', 0) ? undefined : visitor;
}

export async function offerToLeave(app: App): Promise<void> {
  const { core, customer, menu, tolka } = app;
  if (menu.menuLevel !== JourneyLevel.Customer || tolka.isOwnerType(tolka.POS)) return;
  const colleague = await getColleague(app);
  if (!colleague) return;
  const names = [core.lan(colleague, 'HHUserDesc'), core.lan(menu.CustomerRecord ?? {}, 'CustomerDesc')];
  if (!(await core.showConfirmMessage('colleagueVisit', names))) return;
  // What he had open there belongs to the visit.
  while (core.panels.length > 1) core.removePanel();
  await customer.exitCustomer();
}
