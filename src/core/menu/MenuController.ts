/**
 * The side menu: the way into the operations of the app. It shows the entries of the user's journey level, in tabs and
 * folders, with what is done, locked or switched off, and it moves the app from level to level.
 */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { RecordStore } from '../../data/RecordStore.ts';
import { hasPendingRequests, showPendingRequests } from '../../data/sync/connect.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { Company } from '../../data/tables/owner.ts';
import type { HHUser } from '../../data/tables/users.ts';
import { acceptTap, type LabelTap } from '../../kit/label.ts';
import type { DocumentName } from '../product/posting.ts';
import type { OfferedSurvey } from '../product/surveyGroups.ts';
import { unreadMessages } from '../product/unreadMessages.ts';
import { countDeliveries } from '../product/waitingOrders.ts';
import { ScreenController } from '../screens/ScreenController.ts';
import { screen } from '../screens/screen.ts';
import { menuView } from './MenuView.ts';
import { isOnBreak, runEntry, screenCodeOf, showBreak, signOut, takeBreak } from './menuActions.ts';
import {
  DELIVERIES,
  isFolder,
  JourneyLevel,
  MESSAGES,
  type MenuEntry,
  MenuState,
  MenuTab,
  refreshStates,
  settingEntries,
  shownAt,
  synchronizationEntries,
} from './menuEntries.ts';
import { getMainMenu } from './queries.ts';

/** The states of operations, and beside them the operation that each document has finished. */
type Stored = Record<string, number | string>;
const finishedBy = ({ VouNumber, VouTypeID }: DocumentName): string => `${VouTypeID} ${VouNumber}`;

/** Handed on to the route list, where a change of level opens it. */
export interface RouteListOptions {
  hideMask?: boolean;
  ignorePosition?: boolean;
}

export class MenuController extends ScreenController {
  readonly MenuState = MenuState;
  isShown = false;

  /** All entries of the user. The menu shows those of the journey level, the tab and the open folder. */
  readonly menuStore = new RecordStore<MenuEntry>();
  MenuType: number = MenuTab.Main;
  /** The folder that is open; 0 for none. */
  ParentMenuId = 0;

  CompanyData: Company | undefined;
  HHUser: HHUser | undefined;
  /** The visited customer. */
  CustomerRecord: Customer | undefined;
  /** The names of the visited customer, also when he is out of use and has no record here. */
  VisitedCustomer: object | undefined;
  /** Surveys that come before any other work at the visited customer. */
  customerPreActivitySurveyGroupData: readonly OfferedSurvey[] = [];

  /** The time of the last tap that was taken. */
  lastTapDate: Date | undefined;

  /** The level that the screens show. The setting may already have been changed along with the day's rows. */
  #shownLevel = 0;

  constructor(app: App) {
    super(app);
    this.definition = screen({ type: 'menu', controller: MenuController, view: menuView });
    this.panelCode = 'core-menu';
  }

  /** Where the user is in his day: 1 at the company, 2 travelling, 3 at a customer. */
  get menuLevel(): number {
    return this.core.getIntSetting('menuLevel', JourneyLevel.Company);
  }

  async initPanel(): Promise<void> {
    this.#shownLevel = this.menuLevel;
    this.#setTitlebar();
    await this.refreshMenu();
  }

  /** Reads the menu anew: at the start, after a sign-in, which may be another user's, and after every download. */
  async refreshMenu(tx?: Transaction): Promise<void> {
    const read = async (tx: Transaction) => ({
      company: await this.tolka.getCompany(tx),
      user: await this.tolka.getHHUser(tx),
      rows: await getMainMenu(tx, this.core.getIntSetting('HHUserID', 0)),
      visit: await this.#readVisit(tx),
    });
    const { company, user, rows, visit } = await (tx ? read(tx) : this.data.transaction(read));
    this.CompanyData = company;
    this.HHUser = user;
    Object.assign(this, visit);
    // Where the check is not wanted, nothing may wait for it either.
    const hasFieldCheck = this.tolka.getSetting('PreFieldCheckMode', 1) !== 3;
    const entries = rows.filter(({ MenuCode }) => hasFieldCheck || MenuCode !== 'PreFieldCheck');
    this.menuStore.load([...(entries.length > 0 ? entries : synchronizationEntries()), ...settingEntries()]);
    this.reloadMenuStatus(true);
    this.refreshMenuOpenState();
    this.setMenuFilter();
  }

  /** Whether the company lets the user do this, at whatever level. */
  offers(menuCode: string): boolean {
    return this.menuStore.allRows.some(({ MenuCode }) => MenuCode === menuCode);
  }

  /** How much is new behind an entry, such as messages that nobody has read. */
  newIn({ MenuCode }: MenuEntry): number {
    return MenuCode === MESSAGES ? (unreadMessages(this.app)?.count ?? 0) : 0;
  }

  async #readVisit(tx: Transaction) {
    await this.app.survey.refreshFinishTask(tx);
    const customerId = this.core.getIntSetting('VisitCustomerID', 0);
    if (customerId === 0) {
      return {
        CustomerRecord: undefined,
        VisitedCustomer: undefined,
        customerPreActivitySurveyGroupData: [],
      };
    }
    return {
      CustomerRecord: await this.customer.getCustomer(tx, customerId),
      VisitedCustomer: await this.customer.getCustomerNames(tx, customerId),
      customerPreActivitySurveyGroupData: await this.customer.getCustomerPreActivitySurveyGroupData(
        tx,
        customerId,
      ),
    };
  }

  // What is shown -----------------------------------------------------------------------------------------------

  /** 0 hides the menu, any other width shows it. */
  setMenuWidth(width: number): void {
    const isShown = width !== 0;
    if (isShown === this.isShown) return;
    this.isShown = isShown;
    this.core.redraw();
  }

  setMenuFilter(): void {
    const { menuStore, menuLevel, MenuType, ParentMenuId } = this;
    menuStore.clearFilter(true);
    menuStore.filter(shownAt({ MenuLevel: menuLevel, MenuType, ParentMenuId }, menuStore.allRows));
    this.core.redraw();
  }

  refreshMenuAfterBack(): void {
    this.ParentMenuId = 0;
    this.MenuType = MenuTab.Main;
    this.setMenuFilter();
  }

  /** Opens a folder, or closes it when it was open. */
  showFolder(folder: MenuEntry): void {
    if (folder.MenuHaveChild !== 1) return;
    const isOpen = this.menuStore.rows.some((entry) => entry.ParentMenuId === folder.MenuId);
    this.ParentMenuId = isOpen ? folder.ParentMenuId : folder.MenuId;
    this.setMenuFilter();
  }

  /** Marks the entries whose screens are open: 1 for the active one, 2 for those below it. */
  refreshMenuOpenState(): void {
    const open = new Set(this.core.panels.map(({ panelCode }) => panelCode));
    for (const entry of this.menuStore.allRows) {
      const code = screenCodeOf(entry);
      entry.MenuOpenState = code === this.core.activePanel?.panelCode ? 1 : open.has(code) ? 2 : 0;
    }
  }

  // What is done, locked or switched off ------------------------------------------------------------------------

  /** A screen says how far its operation is: `setMenuOperationState('sales-order', MenuState.Finished)`. */
  setMenuOperationState(menuCode: string, state: number, noRedraw = false): void {
    const entry = this.#entryOf(menuCode);
    if (!entry) return;
    entry.MenuOperationState = state;
    this.core.setSetting('MenuState', this.#statesWith(menuCode, state));
    this.refreshMenuStatus();
    if (!noRedraw) this.core.redraw();
  }

  /** Sets the state of an entry together with the document that finishes the operation. The menu shows it after `reloadMenuStatus`. */
  storeOperationState(tx: Transaction, menuCode: string, state: number, document?: DocumentName): void {
    if (this.#entryOf(menuCode)) tx.setSetting('MenuState', this.#statesWith(menuCode, state, document));
  }

  /** That document is cancelled: unless another one has finished the operation as well, it is still to be done. */
  reopenOperation(tx: Transaction, document: DocumentName): void {
    const { [finishedBy(document)]: key, ...stored }: Stored = JSON.parse(tx.getSetting('MenuState') || '{}');
    if (key === undefined) return;
    if (!Object.values(stored).includes(key)) delete stored[key];
    tx.setSetting('MenuState', JSON.stringify(stored));
  }

  #entryOf(menuCode: string): MenuEntry | undefined {
    return this.menuStore.find((entry) => entry.MenuCode === menuCode && entry.MenuLevel === this.menuLevel);
  }

  #statesWith(menuCode: string, state: number, document?: DocumentName): string {
    const stored = this.core.getObjectSetting<Stored>('MenuState', {});
    const key = this.#stateKey(menuCode);
    return JSON.stringify({ ...stored, [key]: state, ...(document && { [finishedBy(document)]: key }) });
  }

  /** States are kept for each visited customer, and once for all the time between visits. */
  #stateKey(menuCode: string): string {
    return `${this.core.getIntSetting('VisitCustomerID', 0)}_${menuCode}`;
  }

  reloadMenuStatus(noRedraw = false): void {
    const stored = this.core.getObjectSetting<Record<string, number>>('MenuState', {});
    for (const entry of this.menuStore.allRows) {
      const { MenuCode } = entry;
      entry.MenuOperationState =
        this.app.survey.stateInMenu(MenuCode) ?? stored[this.#stateKey(MenuCode)] ?? MenuState.Enabled;
    }
    this.refreshMenuStatus();
    if (!noRedraw) this.core.redraw();
  }

  resetMenuStatus(): void {
    for (const entry of this.menuStore.allRows) entry.MenuOperationState = MenuState.Enabled;
  }

  refreshMenuStatus(): void {
    refreshStates(this.menuStore.allRows);
  }

  /** Puts a mark on an entry; without a code, shows the marks that were stored. */
  setMenuChecked(menuCode?: string, value = 0, noRedraw = false): void {
    const stored = this.core.getObjectSetting<Record<string, number>>('MenuChecked', {});
    if (menuCode) {
      stored[menuCode] = value;
      this.core.setSetting('MenuChecked', JSON.stringify(stored));
    }
    for (const entry of this.menuStore.allRows) {
      entry.MenuChecked = stored[entry.MenuCode] ?? 0;
      entry.MenuOperationState = entry.MenuChecked;
    }
    this.refreshMenuStatus();
    if (!noRedraw) this.core.redraw();
  }

  clearMenuChecked(): void {
    this.core.setSetting('MenuChecked', '{}');
    for (const entry of this.menuStore.allRows) entry.MenuChecked = 0;
    this.resetMenuStatus();
    this.refreshMenuStatus();
    this.core.redraw();
  }

  // Taps --------------------------------------------------------------------------------------------------------

  async onMenuListItemTap(entry: MenuEntry): Promise<void> {
    if (!(await this.tolka.checkChangeDate())) return;
    if (isFolder(entry)) return this.showFolder(entry);
    if (acceptTap(this)) await this.SwitchMenu(entry);
  }

  /** Does what the entry stands for: opens its screen, or runs its action. */
  async SwitchMenu(entry: MenuEntry): Promise<void> {
    await runEntry(this, entry);
  }

  async onMenuLabelTap({ key }: Pick<LabelTap, 'key'>): Promise<void> {
    switch (key) {
      case 'menu':
        return this.refreshMenuAfterBack();
      case 'extra':
        return this.#showTab(MenuTab.Extra);
      case 'setting':
        return this.#showTab(MenuTab.Settings);
      case 'logoutButton':
        // Nobody is at work: whoever signs in next begins with a new version.
        if ((await this.logout()) && this.core.update.isReady) await this.core.update.restart();
        return;
      case 'BreakTime':
        return takeBreak(this);
    }
  }

  #showTab(tab: number): void {
    this.MenuType = tab;
    this.setMenuFilter();
  }

  /** True when he is signed out. Whatever keeps him, he has been told. */
  logout(): Promise<boolean> {
    return signOut(this);
  }

  /** The signed-in user has begun a break and not ended it. */
  get isOnBreak(): boolean {
    return isOnBreak(this.core);
  }
  /** Goes on with a break after a sign-in, wherever the user was when the app closed. */
  async resumeBreak(): Promise<void> {
    if (this.isOnBreak) await showBreak(this.core);
  }

  /** The back key on the home screen leaves the level. */
  onBackButtonTap(): true {
    const { core, menuLevel } = this;
    if (menuLevel === JourneyLevel.Travelling) core.run(() => core.addPanelModal('tolka-endjourney'));
    // The back key is tapped by accident more often than a menu entry.
    if (menuLevel === JourneyLevel.Customer) core.run(() => this.confirmExitCustomer());
    return true;
  }

  /** Leaves the customer if the user wants. Who `hasAgreed` before is asked only about what waits. True once the visit is closed. */
  async confirmExitCustomer(byBarcode = false, hasAgreed = false): Promise<true | undefined> {
    const { app, core, customer, data } = this;
    if (hasPendingRequests(app)) {
      await showPendingRequests(app);
      return undefined;
    }
    const visited = core.getIntSetting('VisitCustomerID', 0);
    // Others only look after the same customers.
    const waiting = this.offers(DELIVERIES)
      ? await data.transaction((tx) => countDeliveries(tx, visited))
      : 0;
    const reminder = waiting > 0 ? { because: 'deliveriesWait' } : {};
    const isAsked = !hasAgreed || waiting > 0;
    if (isAsked && !(await core.showConfirmMessage('ExitCustomer', [waiting], reminder))) return undefined;
    const isForgetful = await customer.hasForgottenCoupons();
    if (isForgetful && !(await core.showConfirmMessage('ExitWithoutRedemption'))) return undefined;
    return customer.exitCustomer(byBarcode);
  }

  // Journey levels ----------------------------------------------------------------------------------------------

  /** The company wants the route list to open by itself on the road. */
  get showsRouteList(): boolean {
    return this.tolka.getSetting('ScreenAfterStartJourneyControl', 1) === 2;
  }

  /** A merchandiser whose days are planned is on the road as soon as he has signed in. */
  get followsPlan(): boolean {
    const { tolka } = this;
    return tolka.isOwnerType(tolka.MERCH) && tolka.getSetting('MerchandiserJourneyPlanMode', 1) === 2;
  }

  /** Moves the app to a journey level: its menu, its home screen, and the screens that open and close with it. */
  async setMenu(level = this.menuLevel, options: RouteListOptions = {}): Promise<void> {
    const { core, showsRouteList } = this;
    const hasChanged = level !== this.#shownLevel;
    this.#shownLevel = level;
    core.setSetting('menuLevel', level);
    this.#setTitlebar();
    if (level === JourneyLevel.Customer) core.endSearch();

    Object.assign(this, await this.data.transaction((tx) => this.#readVisit(tx)));
    this.reloadMenuStatus(true);
    this.ParentMenuId = 0;
    this.MenuType = this.#firstTab(level);
    this.setMenuFilter();

    if (hasChanged && !(showsRouteList && level === JourneyLevel.Travelling)) {
      await core.getViewController('tolka-home')?.refreshHome?.();
    }
    if (level === JourneyLevel.Travelling && (showsRouteList || this.followsPlan))
      await this.#openRouteList(options);
    if (level === JourneyLevel.Company && showsRouteList) {
      const routeList = core.getViewController('tolka-customerlist');
      if (routeList) core.removePanel(routeList);
    }
    // What he has begun there, and a colleague has interrupted.
    if (hasChanged) await core.screens.loadRuntime(false);
    if (level === JourneyLevel.Customer) await this.#openPreActivitySurvey();
  }

  #setTitlebar(): void {
    const { Travelling, Customer } = JourneyLevel;
    if (this.menuLevel === Customer) this.titlebar = { title: 'customer' };
    else if (this.menuLevel === Travelling) this.titlebar = this.showsRouteList ? {} : { title: 'traveling' };
    else this.titlebar = { title: 'company', hideBack: true };
  }

  /** The first tab that has entries at the level; the settings tab always has. */
  #firstTab(level: number): number {
    const hasEntries = (tab: number): boolean =>
      this.menuStore.allRows.some(({ MenuLevel, MenuType }) => MenuLevel === level && MenuType === tab);
    return [MenuTab.Main, MenuTab.Extra].find(hasEntries) ?? MenuTab.Settings;
  }

  async #openRouteList(options: RouteListOptions): Promise<void> {
    const { core } = this;
    if (core.getIntSetting('login', 0) !== 1 || core.activePanel?.panelCode === 'tolka-customerlist') return;
    await core.addPanel('tolka-customerlist', { ...options, ScreenAfterStartJourney: true });
  }

  async #openPreActivitySurvey(): Promise<void> {
    const { core, customerPreActivitySurveyGroupData: groups } = this;
    const isOpen = core.activePanel?.panelCode.startsWith('merch-marketsurvey');
    if (isOpen || groups.length === 0 || core.getSetting('_LastPreActivitySurveyDate')) return;
    const CustomerID = core.getIntSetting('VisitCustomerID', 0);
    await core.addPanel('merch-marketsurvey.{featureCode:"PA"}', { CustomerID, featureCode: 'PA' });
  }
}
