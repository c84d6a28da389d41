/** The first screen: where the user is in his day, what comes next, and whether the company has all that he did. */
import { JourneyLevel, type MenuEntry, MenuTab } from '../core/menu/menuEntries.ts';
import { type PushMessage, ScreenController } from '../core/screens/ScreenController.ts';
import { type Outcome, tellWhy } from '../data/outcomes.ts';
import type { WaitingWork } from '../data/sync/upload/deviceRows.ts';
import type { Customer } from '../data/tables/customers.ts';
import type { KeyTap, LabelTap } from '../kit/label.ts';
import { checkScheduledSync } from '../ui/synchronization/scheduledSync.ts';
import type { HomeBlock, ShownBlock } from './blocks/HomeBlock.ts';
import { homeBlocks } from './blocks/homeBlocks.ts';

/** The kind of push message that tells of a new request. */
const APPROVAL = 1;

/** The setting that names the blocks which he has opened; at a desk, where there is room for all of them, those that he has closed. */
const TURNED_BLOCKS = 'TurnedHomeBlocks';

/** The flag with which the company shows an indicator at a level of the journey. */
const SHOWN_AT = {
  [JourneyLevel.Company]: 'IsCompanyLevel',
  [JourneyLevel.Travelling]: 'IsTravelingLevel',
  [JourneyLevel.Customer]: 'IsCustomerLevel',
} as const;

export class HomeController extends ScreenController {
  /** What the company does not have yet. */
  waiting: WaitingWork = { documents: 0, others: 0 };
  /** The documents among it that the company does not want. */
  refused = 0;
  /** Whether the app starts without a network. Where it does not, it must not be closed on the road. */
  opensOffline = true;
  /** The visited customer as he stands now, after all that was sold to him. */
  visited: Customer | undefined;
  /** What is shown of the day, or of the customer. */
  blocks: readonly ShownBlock[] = [];
  /** What he has chosen in blocks, by their names, such as the month in place of today: it stays while the app is open. */
  readonly choices = new Map<string, string>();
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
    this.waiting = await this.sync.waitingWork();
    this.refused = (await this.sync.refusedDocuments()).length;
    this.opensOffline = (await this.app.platform.device.opensOffline?.()) ?? true;
    await this.#readBlocks();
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

  // Blocks ------------------------------------------------------------------------------------------------------------

  /** The old ones stay until the new ones are read: nobody waits for them. */
  async #readBlocks(): Promise<void> {
    const { customer, data, menu } = this;
    const { CustomerID } = menu.CustomerRecord ?? {};
    const blocks = homeBlocks.filter((one) => this.#isFor(one));
    const told = await Promise.all(blocks.map((block) => block.told?.(this)));
    this.blocks = await data.transaction(async (tx) => {
      this.visited = CustomerID === undefined ? undefined : await customer.getCustomer(tx, CustomerID);
      const shown: ShownBlock[] = [];
      for (const [index, block] of blocks.entries()) {
        const isTurned = this.#turnedBlocks.includes(block.name);
        const isOpen = !block.line || isTurned !== (this.core.deviceType === 'Desktop');
        const line = await block.line?.(this, tx, told[index]);
        const blockData = isOpen ? await block.read(this, tx, told[index]) : undefined;
        if (line || blockData) shown.push({ block, isOpen, line, data: blockData });
      }
      return shown;
    });
  }

  #isFor({ apps, kpi, levels }: HomeBlock): boolean {
    const { core, menu, tolka } = this;
    if (!apps.includes(core.hhType) || !levels.some((level) => level === menu.menuLevel)) return false;
    const indicator = kpi === undefined ? undefined : tolka.getSmartKpiDetails(kpi);
    return (
      !indicator ||
      (!indicator.IsHidden && indicator[SHOWN_AT[menu.menuLevel as keyof typeof SHOWN_AT]] === 1)
    );
  }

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
    return data && block.keys?.[tap.key.split('_', 1)[0]!]?.(this, data, tap);
  }

  /** The questions to the company that are on their way, by the keys that ask them. */
  readonly asking = new Set<string>();

  /** Has figures told anew. Until they come the old ones stay, with their age; where they do not come, he reads why. */
  async ask(key: string, question: () => Promise<Outcome<object>>): Promise<void> {
    if (this.asking.has(key)) return;
    this.asking.add(key);
    this.core.redraw();
    const asked = await question().finally(() => this.asking.delete(key));
    if (asked.ok) await this.refreshHome();
    else await tellWhy(this.core, asked);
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
