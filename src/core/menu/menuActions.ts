/**
 * What taps in the menu do: on its entries, and on the keys below them for breaks and for signing out. Most entries open the
 * screen of their code; the tables name those that do something else.
 */
import { toDateTolkaString } from '../../base/dates.ts';
import { MUST_STOP } from '../../data/sync/schedule.ts';
import type { CoreController } from '../CoreController.ts';
import type { DialogConfig } from '../screens/ScreenStack.ts';
import type { MenuController } from './MenuController.ts';
import { isFolder, JourneyLevel, type MenuEntry, MenuState, MenuTab, requiredEntry } from './menuEntries.ts';

type Action = (menu: MenuController, entry: MenuEntry) => unknown;

/** What is always possible, whatever the state of the entry says. */
const ACTIONS: Record<string, Action> = {
  aboutButton: (menu, entry) => {
    const isDesktop = menu.core.deviceType === 'Desktop';
    const open = isDesktop
      ? openDialog('core-about', { right: 0, hideOnMaskTap: true })
      : openScreen('core-about');
    return open(menu, entry);
  },
  helpButton: (menu) => {
    menu.setMenuWidth(0);
    return menu.core.showHelpPanel();
  },
  settingButton: openScreen('core-setting'),
  'core-synchronization': (menu, entry) => {
    const { core } = menu;
    const isVisit = core.getIntSetting('VisitCustomerID', 0) !== 0;
    if (isVisit && core.getIntSetting('VisitCustomerIsCompleted', 0) === 0) {
      return core.showMessage('OperationNotAllowedForNewCustomers');
    }
    return openDialog('core-synchronization', { right: 0 })(menu, entry);
  },
  'tolka-startjourney': (menu) => startJourney(menu),
  'tolka-endjourney': openDialog('tolka-endjourney'),
  'tolka-EODSynch': openDialog('tolka-EODSynch'),
  'sales-openworkingday': openDialog('sales-openworkingday', { right: 0 }),
};

/** What is possible unless the entry is locked or disabled. */
const OPERATIONS: Record<string, Action> = {
  exitCustomer: async (menu) => {
    const { core } = menu;
    menu.setMenuWidth(0);
    if (core.panels.length > 1) return core.showMessage('closeOpenPanel');
    await menu.confirmExitCustomer();
  },
  'sales-outstandinginvoice': (menu, entry) => {
    const { core, tolka } = menu;
    if (core.activePanel?.type !== 'collection') return openScreen(entry.MenuCode)(menu, entry);
    menu.setMenuWidth(0);
    const customerId = core.getIntSetting('VisitCustomerID', 0);
    const isPlanned =
      tolka.getCustomerSetting('AllowCreditCollectionThroughCollectionPlan', customerId, 0) !== 0;
    return isPlanned ? core.showMessage('NotAllowOpenOutstandingScreen') : undefined;
  },
};

/** Entries that open a screen in one of its variants. */
const SCREEN_CODES: Record<string, string> = {
  'sales-pricequotation': "sales-invoice.{featureCode:'QUO'}",
  'sales-multiinvoicereturn': "sales-invoice.{featureCode:'MULR'}",
  'sales-pricequotationprocessing': "sales-invoice.{featureCode:'QTO'}",
  'sales-customeroffsitestockrequest': "sales-invoice.{featureCode:'CO',isOffSite: 1}",
};

/** The code of the screen that an entry opens. */
export const screenCodeOf = (entry: MenuEntry): string => SCREEN_CODES[entry.MenuCode] ?? entry.MenuCode;

/** Does what an entry stands for, or says why not. */
export function runEntry(menu: MenuController, entry: MenuEntry): unknown {
  const { core } = menu;
  const action = ACTIONS[entry.MenuCode];
  if (action) return action(menu, entry);
  if (entry.MenuType === MenuTab.ScreenAction) return core.activePanel?.onMenuButtonTap?.(entry.MenuCode);
  if (isFolder(entry)) return menu.showFolder(entry);
  if (entry.MenuOperationState === MenuState.Locked) {
    menu.setMenuWidth(0);
    const required = requiredEntry(entry, menu.menuStore.allRows);
    return core.showMessage('lockedOperation', [required ? menu.lan(required, 'Menu') : '']);
  }
  if (entry.MenuOperationState === MenuState.Disabled) {
    menu.setMenuWidth(0);
    return core.showMessage('disabledOperation');
  }
  return (OPERATIONS[entry.MenuCode] ?? openScreen(screenCodeOf(entry)))(menu, entry);
}

/** The company may want a synchronisation before. */
export async function startJourney(menu: MenuController, config?: object): Promise<void> {
  const { core } = menu;
  menu.setMenuWidth(0);
  const event = await menu.sync.checkSyncEvent('STARTJOURNEY');
  if (!event.ok) {
    if (event.mode === MUST_STOP) return;
    await core.showMessage(event.message, event.params);
  }
  await core.addPanelModal('tolka-startjourney', config);
}

function openScreen(code: string): Action {
  return (menu) => {
    menu.setMenuWidth(0);
    return menu.core.addPanel(code);
  };
}

function openDialog(code: string, config?: DialogConfig): Action {
  return (menu) => {
    menu.setMenuWidth(0);
    return menu.core.addPanelModal(code, config);
  };
}

// Breaks and signing out ----------------------------------------------------------------------------------------------

/** Whether he is on a break. One that he forgot to end keeps him from no other day's work. */
export function isOnBreak(core: CoreController): boolean {
  const is = (mark: string): boolean => core.getIntSetting(mark, 0) === 1;
  return (
    is('BreakStarted') &&
    !is('BreakEnded') &&
    core.getSetting('BreakHHUserID') === core.getSetting('HHUserID') &&
    core.getSetting('BreakExpectedEnd', '') >= toDateTolkaString(core.getDate())
  );
}

/** Opens the dialog of a break, which writes what the break leaves behind. */
export const showBreak = (core: CoreController) =>
  core.addPanelModal('tolka-breaktime', { width: '100%', height: '100%' });

export async function takeBreak(menu: MenuController): Promise<void> {
  const { core, menuLevel } = menu;
  if (menuLevel === JourneyLevel.Customer) return core.showMessage('CantStartBreakFromCustomerlevel');
  menu.setMenuWidth(0);
  await showBreak(core);
}

/** Signs the user out: not from a visit, and not from open screens without a question. */
export async function signOut(menu: MenuController): Promise<boolean> {
  const { action, core, customer, data, tolka } = menu;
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
  core.setSetting('login', 0);
  await core.addPanel('core-login');
  return true;
}
