/** The first screen: where the user is in his day, what comes next, and whether the company has all that he did. */
import type { TemplateResult } from 'lit';
import { startJourney } from '../core/menu/menuActions.ts';
import { JourneyLevel, type MenuEntry, synchronizationEntries } from '../core/menu/menuEntries.ts';
import { type Page, type PushMessage, ScreenController } from '../core/screens/ScreenController.ts';
import type { Titlebar } from '../core/screens/screen.ts';
import { customerCodeOf } from '../core/utils/typedTexts.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import { sql } from '../data/sql.ts';
import { hasPendingRequests, showPendingRequests } from '../data/sync/connect.ts';
import type { WaitingWork } from '../data/sync/upload/deviceRows.ts';
import type { Customer } from '../data/tables/customers.ts';
import type { Uncleared } from '../einvoice/waitingInvoices.ts';
import type { KeyTap, LabelTap } from '../kit/label.ts';
import { durationText } from '../ui/figures/duration.ts';
import { askExceptions, sendSettled } from '../ui/synchronization/exceptionRefresh.ts';
import { checkScheduledSync } from '../ui/synchronization/scheduledSync.ts';
import type { ShownBlock } from './blocks/HomeBlock.ts';
import {
  CALM,
  knownRequests,
  mainEntries,
  type NextStep,
  nextStep,
  readSituation,
  type Situation,
} from './nextStep.ts';
import { ShownBlocks } from './ShownBlocks.ts';
import texts from './texts.ts';
import { readShopTime } from './workTimes.ts';

const { Company, Customer: InShop, Travelling } = JourneyLevel;

const EXCEPTIONS = 'exceptionmanagement-merchandisingexception';

/** Where push messages lead, by their `NotificationType`. */
const PUSHES = [
  { type: 1, apps: ['KySupervisor'], levels: [Company], opens: 'supervisor-accesscardrequest' },
  { type: 2, apps: ['KySupervisor'], levels: [Company, Travelling], opens: 'store-autoload' },
  { type: 3, apps: ['Tolka', 'KyMerchandising'], levels: [Company, Travelling, InShop], opens: EXCEPTIONS },
];

/** What a block opens in the place of home, such as a map. The back key leads home. */
export interface HomePage extends Page {
  titlebar: Titlebar;
  view: () => TemplateResult;
  /** With the button `titlebarSearch` in its title bar. */
  search?: (text: string) => void;
}

/** Where his day stands. */
interface Standing {
  /** What the company does not have yet. */
  waiting: WaitingWork;
  /** The documents and pictures among it that the company does not want. */
  refused: number;
  /** The e-invoices that the tax authority has not taken. */
  uncleared: Uncleared;
  /** Whether the app starts without a network. Where it does not, it must not be closed on the road. */
  opensOffline: boolean;
  /** What decides about the next step. */
  situation: Situation;
  /** The visited customer as he stands now, after all that was sold to him. */
  visited: Customer | undefined;
  /** The minutes since he was entered. */
  shopTime: number | undefined;
  /** How many there are about him; nothing where he may neither read nor write any. */
  notes: number | undefined;
}

const NOTES = sql<{ count: number }, [customerId: number]>`
  SELECT COUNT(*) AS count FROM bfrdNote WHERE CustomerID = ?`;
/** The value of `ChangeHHNote` with which nobody writes any. */
const ONLY_READ = 0;

export class HomeController extends ScreenController implements Standing {
  waiting: WaitingWork = { documents: 0, others: 0 };
  refused = 0;
  uncleared: Uncleared = { waiting: 0, rejected: 0 };
  opensOffline = true;
  situation = CALM;
  visited: Customer | undefined;
  shopTime: number | undefined;
  notes: number | undefined;
  /** What is shown of the day, or of the customer. */
  readonly blocks = new ShownBlocks(this);
  /** What he has chosen in blocks, by their names, such as the month in place of today: it stays while he is signed in. */
  readonly choices = new Map<string, string>();

  #readings = 0;
  /** The user, the level and the customer of whom they tell. */
  #blocksOf = '';
  #isOpening = false;
  /** He has just come here: signed in, or from another screen or step of his day. */
  #hasCome = true;
  #hasAskedPassword = false;

  initPanel(): Promise<void> {
    this.openPage({ name: 'home' });
    return this.refreshHome();
  }

  /** Below other screens it reads nothing: it is read when they close. */
  async refreshInterval(): Promise<void> {
    if (this.core.activePanel === this) await this.refreshHome();
  }

  onPanelChange(): Promise<void> {
    return this.refreshHome();
  }

  changeLanguage(): Promise<void> {
    return this.refreshHome();
  }

  /** What technicians wait for comes before everything else. */
  async onDialogClose(closed: ScreenController): Promise<void> {
    const { app } = this;
    this.#hasCome = true;
    if (hasPendingRequests(app)) return showPendingRequests(app);
    if (closed.panelCode.startsWith(EXCEPTIONS)) await sendSettled(app);
    else this.run(() => checkScheduledSync(app));
    return this.refreshHome();
  }

  async pushNotification({ NotificationType }: PushMessage): Promise<void> {
    const { core, menu } = this;
    const push = PUSHES.find(({ type }) => type === Number(NotificationType));
    if (push?.apps.includes(core.hhType) && push.levels.some((level) => level === menu.menuLevel))
      await core.addPanel(push.opens);
  }

  // What is shown -----------------------------------------------------------------------------------------------------

  /** Nobody waits for the blocks: the next step is there before them, and their old figures stay until the new ones are read. */
  async refreshHome(): Promise<void> {
    const reading = ++this.#readings;
    const standing = await this.#readStanding();
    // One that has begun later knows more.
    if (reading !== this.#readings) return;
    const user = `${this.core.getIntSetting('HHUserID', 0)} `;
    const of = `${user}${standing.situation.level} ${standing.visited?.CustomerID}`;
    // A colleague must not take a part that somebody else has chosen for the whole.
    if (!this.#blocksOf.startsWith(user)) this.choices.clear();
    if (of !== this.#blocksOf) {
      this.blocks.list = [];
      this.#hasCome = true;
      await this.closePage();
    }
    this.#blocksOf = of;
    Object.assign(this, standing);
    (this.containerList[0] ?? this).titlebar = this.#titlebar();
    this.core.redraw();
    if (this.core.activePanel === this) this.run(() => this.blocks.read(() => reading === this.#readings));
    await this.#askFirstPassword();
  }

  /**
   * Has the user choose a password of his own after the first sign-in, where the company wants that. He may put it off for the
   * moment: every other time that he comes home he is asked again.
   */
  async #askFirstPassword(): Promise<void> {
    const { core, data, tolka } = this;
    if (tolka.getSetting('ChangePasswordMode', 1) !== 2) return;
    if (!this.#hasCome || core.activePanel !== this || core.getActiveModal()) return;
    this.#hasCome = false;
    const user = await data.transaction((tx) => tolka.getHHUser(tx));
    if (!user?.IsFirstLogin || user.IsPasswordReset) return;
    this.#hasAskedPassword = !this.#hasAskedPassword;
    if (this.#hasAskedPassword) core.run(() => core.addPanel('core-setting', { asks: 'ChangePass' }));
  }

  async #readStanding(): Promise<Standing> {
    const { app, customer, data, menu, sync } = this;
    const level = menu.menuLevel;
    const [waiting, refused, opensOffline, requests] = await Promise.all([
      sync.waitingWork(),
      sync.countRefused(),
      app.platform.device.opensOffline?.(),
      knownRequests(app),
    ]);
    return data.transaction(async (tx) => {
      const CustomerID = menu.CustomerRecord?.CustomerID;
      return {
        waiting,
        refused,
        uncleared: await app.einvoice.countUncleared(tx),
        opensOffline: opensOffline ?? true,
        situation: await readSituation(app, tx, { level, requests }),
        visited: CustomerID === undefined ? undefined : await customer.getCustomer(tx, CustomerID),
        shopTime: await readShopTime(this, tx),
        notes: CustomerID === undefined ? undefined : await this.#countNotes(tx, CustomerID),
      };
    });
  }

  async #countNotes(tx: Transaction, customerId: number): Promise<number | undefined> {
    const { count } = (await tx.getRecord(NOTES, customerId))!;
    return count || this.tolka.getSetting('ChangeHHNote') !== ONLY_READ ? count : undefined;
  }

  #titlebar(): Titlebar {
    const { core, level, menu, notes, shopTime, tolka } = this;
    const { CompanyData, HHUser, VisitedCustomer } = menu;
    const isCounter = tolka.isOwnerType(tolka.POS);
    const place = VisitedCustomer
      ? this.lan(VisitedCustomer, 'CustomerDesc')
      : level === Company && CompanyData && this.lan(CompanyData, 'CompanyDesc');
    const user = HHUser && this.lan(HHUser, 'HHUserDesc');
    const since = shopTime === undefined || isCounter ? undefined : durationText(this, shopTime);
    const scans = level === InShop ? core.deviceType !== 'Desktop' && !isCounter : core.hhType !== 'KyStore';
    const titlebar: Titlebar = { ...menu.titlebar };
    // Without its one customer a counter sells nothing: nobody leaves him by the back key.
    if (level === InShop && isCounter) titlebar.hideBack = true;
    if (place) titlebar.title = place;
    if (since) titlebar.subtitle = this.text(texts.inShop, since);
    else if (user) titlebar.subtitle = user;
    if (scans) titlebar.option2 = 'barcode';
    // Supervisors alone have it.
    if (level !== InShop) titlebar.option3 = 'refresh';
    else if (notes !== undefined) {
      titlebar.option3 = 'CustomerNotes';
      titlebar.icons = { CustomerNotes: 'message' };
      titlebar.badges = { CustomerNotes: notes || undefined };
    }
    return titlebar;
  }

  // Blocks ------------------------------------------------------------------------------------------------------------

  async onBlockTap({ block, data }: ShownBlock, tap: KeyTap): Promise<unknown> {
    if (tap.key === 'Expand') return this.blocks.turn(block);
    if (tap.key === 'Refresh' && block.refresh)
      return this.blocks.ask(block.name, () => block.refresh!(this));
    return data && block.keys?.[tap.key.split('_', 1)[0]!]?.(this, data, tap);
  }

  async onTitlebarButtonTap(key: string): Promise<void> {
    if (key === 'CustomerNotes') return void (await this.core.addPanel('tolka-customernote'));
    if (key === 'refresh') await this.blocks.refreshAll();
  }

  async refreshExceptions(): Promise<void> {
    await askExceptions(this.app);
    await this.refreshHome();
  }

  // What can be done --------------------------------------------------------------------------------------------------

  /** The journey levels that the user's day has: who works in a warehouse never travels. */
  get levels() {
    const known = new Set(this.menu.menuStore.allRows.map(({ MenuLevel }) => MenuLevel));
    return Object.values(JourneyLevel).filter((level) => level === this.level || known.has(level));
  }

  /** Where he was in his day when home was read. */
  get level(): number {
    return this.situation.level;
  }

  /** By the menu as it is at this moment, so that no key moves under a finger. */
  get next(): NextStep | undefined {
    return nextStep(this.situation, this.menu.menuStore.allRows);
  }

  get entries(): MenuEntry[] {
    return mainEntries(this.menu.menuStore.allRows, this.level);
  }

  async onHomeLabelTap({ key }: Pick<LabelTap, 'key'>): Promise<void> {
    if (key === 'allEntries') return this.#openMenu();
    if (key === 'endJourney') return void (await this.core.addPanelModal('tolka-endjourney'));
    const entry = [this.next?.entry, ...this.entries].find((one) => one?.MenuCode === key);
    if (!entry) return;
    if (entry.MenuIsFolder) return this.#openMenu(entry);
    await this.#open(entry);
  }

  /** A second tap, while the first one still prepares its screen, is a slip. */
  async #open(entry: MenuEntry): Promise<void> {
    if (this.#isOpening) return;
    this.#isOpening = true;
    try {
      await this.menu.SwitchMenu(entry);
    } finally {
      this.#isOpening = false;
    }
  }

  #openMenu(folder?: MenuEntry): void {
    this.menu.refreshMenuAfterBack();
    if (folder) this.menu.showFolder(folder);
    this.menu.setMenuWidth(1);
  }

  async onSyncStripTap({ key }: Pick<LabelTap, 'key'>): Promise<void> {
    const { einvoice } = this.app;
    if (key === 'refused') await this.core.addPanel('core-refuseddocuments');
    else if (key === 'rejected') await einvoice.tellRejected();
    else if (key === 'uncleared') await this.#clear();
    else await this.#open(synchronizationEntries()[0]!);
  }

  async #clear(): Promise<void> {
    const sent = await this.app.einvoice.resendPendingZatcaInvoices({ isResendAllPendingInvoice: true });
    await sent.tell?.();
  }

  /** Has the missing part fetched. The browser goes on by itself; home tells again when it does not succeed. */
  async onIncompleteStripTap(): Promise<void> {
    const looked = await this.core.update.look();
    if (!looked.ok) await this.core.showMessage('ServerNotAvailable');
    await this.refreshHome();
  }

  /** Whether the browser may delete the app's data, and nobody here has read of it yet. */
  get mayLoseData(): boolean {
    const { device } = this.app.platform;
    return device.mayLoseData?.() === true && this.core.getIntSetting('KnowsDataRisk', 0) === 0;
  }

  async onUnsafeStripTap(): Promise<void> {
    await this.core.showMessage('dataMayBeDeleted');
    this.core.setSetting('KnowsDataRisk', 1);
  }

  /** Printed codes start a journey and end it, and those of customers begin a visit and end it. */
  async readBarcode(scan: string): Promise<void> {
    const { app, core, menu, tolka, visited } = this;
    // Whatever is asked there comes first.
    if (core.getActiveModal()) return;
    const is = (setting: string): boolean => scan !== '' && scan === tolka.getSetting(setting, '');
    if (this.level === Company && is('StartJourneyBarcode'))
      return startJourney(menu, { StartJourneyBarcode: scan });
    if (this.level === Travelling) {
      if (is('EndJourneyBarcode'))
        return void core.addPanelModal('tolka-endjourney', { EndJourneyBarcode: scan });
      if (is('StartReplenishmentBarcode'))
        return void core.addPanelModal('tolka-endjourney', { ReplenishmentBarcode: scan });
      return this.customer.visitByBarcode(scan);
    }
    if (this.level === InShop && visited && visited.CustomerBarcode === customerCodeOf(app, scan))
      return void (await menu.confirmExitCustomer(true));
    await core.showMessage('InvalidBarcode', [scan]);
  }

  /** The home screen stays: the back key ends the journey or the visit instead. */
  onBackButtonTap(): boolean {
    return this.innerPage ? false : this.menu.onBackButtonTap();
  }

  // Inner pages -------------------------------------------------------------------------------------------------------

  get innerPage(): HomePage | undefined {
    return this.containerList.length > 0 ? (this.page as HomePage) : undefined;
  }

  /** A second tap, while it is there already, changes nothing. */
  openInnerPage(page: HomePage): void {
    if (!this.innerPage) this.openPage(page);
  }

  geTitlebarSearchData(text: string): void {
    this.innerPage?.search?.(text);
  }
}
