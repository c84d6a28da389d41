/**
 * A visit or a journey that is still open when a colleague signs in. He may go on with it, end it without the work that
 * was not his to do, or sign out again.
 */
import './texts.ts';
import type { App } from '../../app.ts';
import { JourneyLevel } from '../../core/menu/menuEntries.ts';
import { START_JOURNEY, VISIT_CUSTOMER } from '../action/ActivityLog.ts';
import { beginnerOf, type Colleague } from './queries.ts';

/** The steps of the activity log that begin visits and journeys, by the settings that hold their serials. */
const BEGINNINGS = { LogVisitID: VISIT_CUSTOMER, LogJourneyID: START_JOURNEY };

/** Who began the open visit or journey, if that is not the signed-in user. */
export async function getColleague(
  { core, data }: App,
  of: keyof typeof BEGINNINGS,
): Promise<Colleague | undefined> {
  const beginner = await data.transaction((tx) => beginnerOf(tx, BEGINNINGS[of], core.getIntSetting(of, 0)));
  return beginner?.HHUserID === core.getIntSetting('HHUserID', 0) ? undefined : beginner;
}

export async function offerToLeave(app: App): Promise<void> {
  const { menu, tolka } = app;
  if (tolka.isOwnerType(tolka.POS)) return;
  await tellWhatWaits(app);
  if (menu.menuLevel === JourneyLevel.Customer && !(await offerToEndVisit(app))) return;
  if (menu.menuLevel === JourneyLevel.Travelling) await offerToEndJourney(app);
}

/**
 * Tells of visits that a colleague has ended although this user had begun something there: it comes back when he visits these
 * customers.
 */
async function tellWhatWaits({ core, customer, data, utils }: App): Promise<void> {
  const customers = core.screens.runtime.waitsWith.filter((id) => id !== 0);
  if (customers.length === 0) return;
  const names = await data.transaction((tx) =>
    Promise.all(customers.map((id) => customer.getCustomerNames(tx, id))),
  );
  core.tell('workWaits', [utils.series(names.map((name) => core.lan(name ?? {}, 'CustomerDesc')))]);
}

/** True when the visit has ended. */
async function offerToEndVisit(app: App): Promise<true | undefined> {
  const { core, customer, menu } = app;
  const colleague = await getColleague(app, 'LogVisitID');
  if (!colleague) return undefined;
  const names = [core.lan(colleague, 'HHUserDesc'), core.lan(menu.VisitedCustomer ?? {}, 'CustomerDesc')];
  if (!(await core.showConfirmMessage('colleagueVisit', names))) return undefined;
  closeScreens(app);
  return customer.exitCustomer();
}

async function offerToEndJourney(app: App): Promise<void> {
  const { core } = app;
  const colleague = await getColleague(app, 'LogJourneyID');
  if (!colleague) return;
  if (!(await core.showConfirmMessage('colleagueJourney', [core.lan(colleague, 'HHUserDesc')]))) return;
  closeScreens(app);
  await core.addPanelModal('tolka-endjourney');
}

/** Closes the screens of the visit. What this user had begun there himself is not given up. */
function closeScreens({ core }: App): void {
  for (const screen of core.panels.slice(1)) core.screens.setAside(screen);
}
