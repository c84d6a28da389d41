/** The first screen: where the user is in his day, what comes next, and whether the company has all that he did. */
import { JourneyLevel, type MenuEntry, MenuTab } from '../core/menu/menuEntries.ts';
import {
  type CustomerProgramme,
  getCustomerProgrammes,
  getOpenProgrammes,
} from '../core/product/loyaltyPoints.ts';
import { type PushMessage, ScreenController } from '../core/screens/ScreenController.ts';
import type { WaitingWork } from '../data/sync/upload/deviceRows.ts';
import type { Customer } from '../data/tables/customers.ts';
import type { LabelTap } from '../kit/label.ts';
import { checkScheduledSync } from '../ui/synchronization/scheduledSync.ts';
import { type Day, dayOf } from './queries.ts';

/** The kind of push message that tells of a new request. */
const APPROVAL = 1;

/** The value of `AllowCustomerLoyaltyRegistration` with which no customer joins a programme here. */
const NO_REGISTRATION = 2;

export const programmeKey = ({ LoyaltyProgramID }: Pick<CustomerProgramme, 'LoyaltyProgramID'>): string =>
  `LoyaltyProgram_${LoyaltyProgramID}`;

export class HomeController extends ScreenController {
  /** What the company does not have yet. */
  waiting: WaitingWork = { documents: 0, others: 0 };
  /** The documents among it that the company does not want. */
  refused = 0;
  /** Whether the app starts without a network. Where it does not, it must not be closed on the road. */
  opensOffline = true;
  /** What the user has achieved today; nothing on a day without customers. */
  day: Day | undefined;
  /** The visited customer as he stands now, after all that was sold to him. */
  visited: Customer | undefined;
  /** The loyalty programmes that the visited customer is in, and whether there are more to join. */
  LoyaltyProgramData: readonly CustomerProgramme[] = [];
  mayJoin = false;
  #isOpening = false;
  #hasAskedPassword = false;

  initPanel(): Promise<void> {
    return this.refreshHome();
  }

  onDialogClose(): Promise<void> {
    this.run(() => checkScheduledSync(this.app));
    return this.refreshHome();
  }

  refreshInterval(): Promise<void> {
    return this.refreshHome();
  }

  onPanelChange(): Promise<void> {
    return this.refreshHome();
  }

  /** Shows a supervisor that a salesman asks for an approval. On the road she opens the list herself. */
  async pushNotification({ NotificationType }: PushMessage): Promise<void> {
    const isHers = this.core.hhType === 'KySupervisor' && this.menu.menuLevel === JourneyLevel.Company;
    if (isHers && Number(NotificationType) === APPROVAL) {
      await this.core.addPanel('supervisor-accesscardrequest');
    }
  }

  async refreshHome(): Promise<void> {
    this.day = await this.data.transaction(dayOf);
    this.waiting = await this.sync.waitingWork();
    this.refused = (await this.sync.refusedDocuments()).length;
    this.opensOffline = (await this.app.platform.device.opensOffline?.()) ?? true;
    await this.#readCustomer();
    const { titlebar, CompanyData, HHUser, menuLevel, VisitedCustomer } = this.menu;
    const place = VisitedCustomer
      ? this.lan(VisitedCustomer, 'CustomerDesc')
      : menuLevel === JourneyLevel.Company && CompanyData && this.lan(CompanyData, 'CompanyDesc');
    this.titlebar = {
      ...titlebar,
      ...(place ? { title: place } : {}),
      ...(HHUser ? { subtitle: this.lan(HHUser, 'HHUserDesc') } : {}),
    };
    this.core.redraw();
    await this.#askFirstPassword();
  }

  async #readCustomer(): Promise<void> {
    const { customer, data, menu, tolka } = this;
    const { CustomerID } = menu.CustomerRecord ?? {};
    const isOpen =
      CustomerID !== undefined &&
      tolka.getCustomerSetting('AllowCustomerLoyaltyRegistration', CustomerID, NO_REGISTRATION) !==
        NO_REGISTRATION;
    const [visited, own, open] = await data.transaction(async (tx) => [
      CustomerID === undefined ? undefined : await customer.getCustomer(tx, CustomerID),
      CustomerID === undefined ? [] : await getCustomerProgrammes(tx, CustomerID, this.now()),
      isOpen ? await getOpenProgrammes(tx, CustomerID, this.now()) : [],
    ]);
    this.visited = visited;
    this.LoyaltyProgramData = own;
    this.mayJoin = open.length > 0;
  }

  /**
   * Has the user choose a password of his own after the first sign-in, where the company wants that. He may put it off for the
   * moment: every other look at home asks again.
   */
  async #askFirstPassword(): Promise<void> {
    const { core, data, tolka } = this;
    if (tolka.getSetting('ChangePasswordMode', 1) !== 2) return;
    if (core.activePanel !== this || core.getActiveModal()) return;
    const user = await data.transaction((tx) => tolka.getHHUser(tx));
    if (!user?.IsFirstLogin || user.IsPasswordReset) return;
    this.#hasAskedPassword = !this.#hasAskedPassword;
    if (this.#hasAskedPassword) core.run(() => core.addPanel('core-setting', { asks: 'ChangePass' }));
  }

  /** The journey levels that the user's day has: who works in a warehouse never travels. */
  get levels() {
    const { menuLevel, menuStore } = this.menu;
    const known = new Set(menuStore.allRows.map(({ MenuLevel }) => MenuLevel));
    return Object.values(JourneyLevel).filter((level) => level === menuLevel || known.has(level));
  }

  /** The main entries of the journey level, in the order of the menu. */
  get entries(): MenuEntry[] {
    return this.menu.menuStore.allRows.filter(
      ({ MenuLevel, MenuType, ParentMenuId }) =>
        MenuLevel === this.menu.menuLevel && MenuType === MenuTab.Main && ParentMenuId === 0,
    );
  }

  /** The first operation that can be done and has not been done. */
  get nextStep(): MenuEntry | undefined {
    const { Enabled, NotCompleted } = this.menu.MenuState;
    return this.entries.find(
      ({ MenuIsFolder, MenuOperationState: state }) =>
        !MenuIsFolder && (state === Enabled || state === NotCompleted),
    );
  }

  async onHomeLabelTap({ key }: Pick<LabelTap, 'key'>): Promise<void> {
    if (key === 'allEntries') return this.#openMenu();
    if (key === 'endJourney') return void (await this.core.addPanelModal('tolka-endjourney'));
    const entry = this.entries.find(({ MenuCode }) => MenuCode === key);
    if (!entry) return;
    if (entry.MenuIsFolder) return this.#openMenu(entry);
    // A second tap, while the first one still prepares its screen, is a slip.
    if (this.#isOpening) return;
    this.#isOpening = true;
    try {
      await this.menu.SwitchMenu(entry);
    } finally {
      this.#isOpening = false;
    }
  }

  async onSyncStripTap({ key }: Pick<LabelTap, 'key'>): Promise<void> {
    if (key === 'refused') await this.core.addPanel('core-refuseddocuments');
  }

  /** Has the missing part fetched. The browser goes on by itself; home tells again when it does not succeed. */
  async onIncompleteStripTap(): Promise<void> {
    const looked = await this.core.update.look();
    if (!looked.ok) await this.core.showMessage('ServerNotAvailable');
    await this.refreshHome();
  }

  async onCustomerLabelTap({ key }: Pick<LabelTap, 'key'>): Promise<void> {
    if (key === 'RegistCustomer') await this.core.addPanel('sales-loyaltyregistration');
    const LoyaltyProgram = this.LoyaltyProgramData.find((one) => key === programmeKey(one));
    if (LoyaltyProgram) await this.core.addPanel('sales-loyaltyprogrampoint', { LoyaltyProgram });
  }

  #openMenu(folder?: MenuEntry): void {
    this.menu.refreshMenuAfterBack();
    if (folder) this.menu.showFolder(folder);
    this.menu.setMenuWidth(1);
  }

  /** The home screen stays: the back key ends the journey or the visit instead. */
  onBackButtonTap(): true {
    return this.menu.onBackButtonTap();
  }
}
