/** The first screen: where the user is in his day, what comes next, and whether the company has all that he did. */
import type { TemplateResult } from 'lit';
import { startJourney } from '../core/menu/menuActions.ts';
import { JourneyLevel, type MenuEntry, MenuTab, synchronizationEntries } from '../core/menu/menuEntries.ts';
import { type Page, type PushMessage, ScreenController } from '../core/screens/ScreenController.ts';
import type { Titlebar } from '../core/screens/screen.ts';
import { customerCodeOf } from '../core/utils/typedTexts.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import { type Failure, type Outcome, tellWhy } from '../data/outcomes.ts';
import { sql } from '../data/sql.ts';
import { hasPendingRequests, showPendingRequests } from '../data/sync/connect.ts';
import type { WaitingWork } from '../data/sync/upload/deviceRows.ts';
import type { Customer } from '../data/tables/customers.ts';
import type { KeyTap, LabelTap } from '../kit/label.ts';
import { durationText } from '../ui/figures/duration.ts';
import { askExceptions, sendSettled } from '../ui/synchronization/exceptionRefresh.ts';
import { checkScheduledSync } from '../ui/synchronization/scheduledSync.ts';
import type { HomeBlock, ShownBlock } from './blocks/HomeBlock.ts';
import { askViews, DailyViews, isShown, type ToldViews, toldViews } from './indicators.ts';
import { CALM, knownRequests, type NextStep, nextStep, readSituation, type Situation } from './nextStep.ts';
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

/** The setting that names the blocks which he has opened on his phone; elsewhere, where there is room for all of them, those that he has closed. */
const TURNED_BLOCKS = 'TurnedHomeBlocks';

/** What a block opens in the place of home, such as a map. The back key leads home. */
export interface HomePage extends Page {
  titlebar: Titlebar;
  view: () => TemplateResult;
  /** With the button `titlebarSearch` in its title bar. */
  search?: (text: string) => void;
}

/** The milliseconds after which home asks again by itself. */
const RENEWAL_PAUSE = 5 * 60_000;

/** What is asked of the company, by the name of its block or of the key that asks it. */
type Question = readonly [name: string, ask: () => Promise<Outcome<object>>];

/** Where his day stands. */
interface Standing {
  /** What the company does not have yet. */
  waiting: WaitingWork;
  /** The documents among it that the company does not want. */
  refused: number;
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
  opensOffline = true;
  situation = CALM;
  visited: Customer | undefined;
  shopTime: number | undefined;
  notes: number | undefined;
  /** What is shown of the day, or of the customer. */
  blocks: readonly ShownBlock[] = [];
  /** What he has chosen in blocks, by their names, such as the month in place of today: it stays while he is signed in. */
  readonly choices = new Map<string, string>();

  #readings = 0;
  /** The user, the level and the customer of whom they tell. */
  #blocksOf = '';
  readonly #dailyViews = new DailyViews();
  #isOpening = false;
  /** He has just come here: signed in, or from another screen or step of his day. */
  #hasCome = true;
  #hasAskedPassword = false;

  initPanel(): Promise<void> {
    this.openPage({ name: 'home' });
    return this.refreshHome();
  }

  async refreshInterval(): Promise<void> {
    await this.#refreshInSight();
  }

  async onPanelChange(): Promise<void> {
    await this.#refreshInSight();
  }

  /** Below other screens it reads nothing: it is read when they close. */
  async #refreshInSight(): Promise<void> {
    if (this.core.activePanel === this) await this.refreshHome();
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
      this.blocks = [];
      this.#hasCome = true;
      await this.closePage();
    }
    this.#blocksOf = of;
    Object.assign(this, standing);
    (this.containerList[0] ?? this).titlebar = this.#titlebar();
    this.core.redraw();
    if (this.core.activePanel === this) this.run(() => this.#readBlocks(() => reading === this.#readings));
    await this.#askFirstPassword();
  }

  async #readStanding(): Promise<Standing> {
    const { app, customer, data, menu, sync } = this;
    const level = menu.menuLevel;
    const [waiting, refused, opensOffline, requests] = await Promise.all([
      sync.waitingWork(),
      sync.refusedDocuments(),
      app.platform.device.opensOffline?.(),
      knownRequests(app),
    ]);
    return data.transaction(async (tx) => {
      const CustomerID = menu.CustomerRecord?.CustomerID;
      return {
        waiting,
        refused: refused.length,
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

  /** Each in a transaction of its own, so that a tap need not wait for all of them. On a phone the first ones are seen as they come. */
  async #readBlocks(isLatest: () => boolean): Promise<void> {
    const { app, core } = this;
    // They come with what every day needs, and may be missing where the app is not all there yet.
    const { homeBlocks } = await import('./blocks/homeBlocks.ts').catch(() => ({ homeBlocks: [] }));
    const views = await toldViews(app);
    const areFirst = core.deviceType === 'Phone' && this.blocks.length === 0;
    const shown: ShownBlock[] = [];
    const old: HomeBlock[] = [];
    for (const block of homeBlocks.filter((one) => this.#isFor(one, views))) {
      const read = await this.#readBlock(block);
      if (!isLatest()) return;
      if (read?.line || read?.data) {
        shown.push(read);
        if (read.isOld) old.push(block);
      }
      if (!areFirst) continue;
      this.blocks = [...shown];
      this.core.redraw();
    }
    this.blocks = shown;
    if (await this.#dailyViews.ask(app, views)) await this.refreshHome();
    else await this.#renew(old);
  }

  /** Blocks that could not be read: engineers hear of each once. */
  readonly #broken = new Set<HomeBlock>();

  /** One that cannot be read takes none of the others with it. */
  async #readBlock(block: HomeBlock): Promise<(ShownBlock & { isOld: boolean | undefined }) | undefined> {
    const { core, data } = this;
    const isTurned = this.#turnedBlocks.includes(block.name);
    const isOpen = !block.line || isTurned !== (core.deviceType !== 'Phone');
    try {
      const told = await block.told?.(this);
      const read = await data.transaction(async (tx) => ({
        line: await block.line?.(this, tx, told),
        data: isOpen ? await block.read(this, tx, told) : undefined,
      }));
      return { block, isOpen, ...read, isOld: block.isOld?.(this, told) };
    } catch (error) {
      if (!this.#broken.has(block)) core.messages.logDefect(error);
      this.#broken.add(block);
      return undefined;
    }
  }

  /** When home has asked for the figures of a block by itself. */
  readonly #renewed = new Map<string, number>();

  /** Figures that are too old are asked for quietly, and again after a while: meanwhile there is a key for it. */
  async #renew(blocks: readonly HomeBlock[]): Promise<void> {
    const now = this.now().getTime();
    const due = blocks.filter(({ name }) => now - (this.#renewed.get(name) ?? 0) >= RENEWAL_PAUSE);
    if (due.length === 0 || !this.device.isOnline) return;
    for (const { name } of due) this.#renewed.set(name, now);
    await this.#askAll(this.#questionsOf(due));
  }

  #isFor({ apps, kpi, levels }: HomeBlock, views: ToldViews | undefined): boolean {
    return (
      apps.includes(this.core.hhType) &&
      levels.some((level) => level === this.level) &&
      (kpi === undefined || isShown(this.app, kpi, this.level, views))
    );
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
    return {
      ...menu.titlebar,
      // Without its one customer a counter sells nothing: nobody leaves him by the back key.
      ...(level === InShop && isCounter ? { hideBack: true } : {}),
      ...(place ? { title: place } : {}),
      ...(since || user ? { subtitle: since ? this.text(texts.inShop, since) : user! } : {}),
      ...(scans ? { option2: 'barcode' } : {}),
      ...(notes === undefined
        ? {}
        : {
            option3: 'CustomerNotes',
            icons: { CustomerNotes: 'message' },
            badges: { CustomerNotes: notes || undefined },
          }),
      // Supervisors alone have it.
      ...(level === InShop ? {} : { option3: 'refresh' }),
    };
  }

  // Blocks ------------------------------------------------------------------------------------------------------------

  get #turnedBlocks(): readonly string[] {
    return JSON.parse(this.core.getSetting(TURNED_BLOCKS, '[]'));
  }

  async onBlockTap({ block, data }: ShownBlock, tap: KeyTap): Promise<unknown> {
    if (tap.key === 'Expand') {
      const others = this.#turnedBlocks.filter((name) => name !== block.name);
      const isTurned = others.length < this.#turnedBlocks.length;
      this.core.setSetting(TURNED_BLOCKS, JSON.stringify(isTurned ? others : [...others, block.name]));
      return this.refreshHome();
    }
    if (tap.key === 'Refresh' && block.refresh) return this.ask(block.name, () => block.refresh!(this));
    return data && block.keys?.[tap.key.split('_', 1)[0]!]?.(this, data, tap);
  }

  /** The questions to the company that are on their way, by the names of their blocks or the keys that ask them. */
  readonly asking = new Set<string>();

  /** Has figures told anew. Until they come the old ones stay, with their age; where they do not come, he reads why. */
  async ask(name: string, question: () => Promise<Outcome<object>>): Promise<void> {
    await this.#tell(await this.#askAll([[name, question]]));
  }

  #questionsOf(blocks: readonly HomeBlock[]): Question[] {
    return blocks.flatMap(({ name, refresh }) => (refresh ? [[name, () => refresh(this)] as const] : []));
  }

  /** Answers the first failure. */
  async #askAll(questions: readonly Question[]): Promise<Failure | undefined> {
    const asked = await Promise.all(
      questions
        .filter(([name]) => !this.asking.has(name))
        .map(([name, ask]) => {
          this.asking.add(name);
          return ask().finally(() => this.asking.delete(name));
        }),
    );
    if (asked.some(({ ok }) => ok)) await this.refreshHome();
    return asked.find((one) => !one.ok) as Failure | undefined;
  }

  /** A silent company is given up after half a minute: whoever does something else by then is left in peace, and home shows how old its figures are. */
  async #tell(failure: Failure | undefined): Promise<void> {
    const isInSight = this.core.activePanel === this && !this.core.getActiveModal();
    if (failure && isInSight) await tellWhy(this.core, failure);
  }

  /** A supervisor has all her figures told anew. */
  async onTitlebarButtonTap(key: string): Promise<void> {
    if (key === 'CustomerNotes') return void (await this.core.addPanel('tolka-customernote'));
    if (key !== 'refresh') return;
    const questions = this.#questionsOf(this.blocks.map(({ block }) => block));
    await this.#tell(await this.#askAll([['views', () => askViews(this.app)], ...questions]));
  }

  async refreshExceptions(): Promise<void> {
    await askExceptions(this.app);
    await this.refreshHome();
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

  /** The main entries of the journey level, in the order of the menu. */
  get entries(): MenuEntry[] {
    return this.menu.menuStore.allRows.filter(
      ({ MenuLevel, MenuType, ParentMenuId }) =>
        MenuLevel === this.level && MenuType === MenuTab.Main && ParentMenuId === 0,
    );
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
    if (key === 'refused') await this.core.addPanel('core-refuseddocuments');
    else await this.#open(synchronizationEntries()[0]!);
  }

  /** Has the missing part fetched. The browser goes on by itself; home tells again when it does not succeed. */
  async onIncompleteStripTap(): Promise<void> {
    const looked = await this.core.update.look();
    if (!looked.ok) await this.core.showMessage('ServerNotAvailable');
    await this.refreshHome();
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
