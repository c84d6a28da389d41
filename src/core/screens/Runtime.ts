/**
 * The runtime state: which screens with unsaved work are open, with what they were opened and what was entered, so
 * that a restart brings them back. Each value is a setting of its own: a screen may hold thousands, and writes one with each entry.
 *
 * Work is that of the user who has begun it, with the customer that it is for. Whatever was open when somebody else signs in is
 * set aside: it comes back when its own user is there again, and with this customer.
 */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { ScreenController } from './ScreenController.ts';
import type { ScreenConfig } from './screen.ts';

export interface RuntimeEntry {
  /** Tells it from what is begun on the same screen later. */
  id?: string;
  /** What the screen was opened with; absent when its code said it all. */
  config?: ScreenConfig;
  /** Place on the screen stack, 0 for the first. */
  index?: number;
  /** Unsaved values by a key of the screen's choice. */
  d: Record<string, object>;
  /** The inner page that was shown. */
  c?: string;
  /** Who has begun it, and in the visit of which customer; 0 outside of visits. */
  HHUserID?: number;
  CustomerID?: number;
}

/** A screen to reopen, with what it was opened with. */
export interface KeptScreen {
  code: string;
  config: ScreenConfig;
}

type Aside = readonly (readonly [code: string, entry: RuntimeEntry])[];
const ENTRIES = 'RuntimeData';
const ASIDE = 'RuntimeAside';
/** Before the id of an entry and the key of a value. */
const VALUE = 'Runtime ';
const nameOf = ({ id }: RuntimeEntry, key = ''): string => `${VALUE}${id} ${key}`;

/** The document that was saved last, as long as its screen has not closed. */
interface JustSaved {
  /** The entry of its screen. */
  id?: string | undefined;
  /** What its user is told. */
  title?: readonly string[];
}
const JUST_SAVED = 'JustSaved';

/** The place of screens that had none on the stack. */
const LAST = Number.MAX_SAFE_INTEGER;

export class Runtime {
  #app: App;
  #entries: Record<string, RuntimeEntry>;
  #aside: Aside;
  /** Screens that are gone: what still arrives there is not kept. */
  #gone = new WeakSet<ScreenController>();

  constructor(app: App) {
    this.#app = app;
    const { settings } = app.data;
    this.#entries = settings.getObjectSetting(ENTRIES, {});
    this.#aside = settings.getObjectSetting(ASIDE, []);
    const { id: savedId } = this.#justSaved;
    for (const [code, entry] of Object.entries(this.#entries)) {
      // Earlier versions did not say whose it is: that of him who was signed in. They kept all values within it.
      const { d } = entry as Partial<RuntimeEntry>;
      Object.assign(entry, { id: crypto.randomUUID(), ...this.#here(), ...entry, d: this.#valuesOf(entry) });
      if (entry.id === savedId) this.#forget(code);
      else for (const key of Object.keys(d ?? {})) this.#saveValue(entry, key);
    }
  }

  #valuesOf(entry: RuntimeEntry): RuntimeEntry['d'] {
    const { settings } = this.#app.data;
    const name = nameOf(entry);
    const values = settings.names
      .filter((one) => one.startsWith(name))
      .map((one) => [one.slice(name.length), settings.getObjectSetting<object>(one)]);
    return { ...entry.d, ...Object.fromEntries(values.filter(([, value]) => value !== undefined)) };
  }

  /** Who is signed in, and at which customer. */
  #here() {
    const { settings } = this.#app.data;
    const [HHUserID, CustomerID] = ['HHUserID', 'VisitCustomerID'].map((key) =>
      settings.getIntSetting(key, 0),
    );
    return { HHUserID: HHUserID!, CustomerID: CustomerID! };
  }

  #isHere({ HHUserID, CustomerID }: RuntimeEntry): boolean {
    const here = this.#here();
    return HHUserID === here.HHUserID && CustomerID === here.CustomerID;
  }

  /** A screen keeps its state under its own code, or under a name that it shares with another screen. */
  #codeOf(screen: ScreenController): string {
    return screen.definition.enableRuntimeCode ?? screen.panelCode;
  }

  entry(screen: ScreenController): RuntimeEntry | undefined {
    return this.#entries[this.#codeOf(screen)];
  }

  opened(screen: ScreenController, config: ScreenConfig | undefined): void {
    if (!screen.definition.enableRuntime) return;
    const entry = this.#entryOf(screen);
    // What comes back has its own.
    if (config && !config.silent) entry.config ??= lasting(config);
    this.#save();
  }

  /**
   * Called in the transaction that saves what was entered on a screen, with the name, the number and the total of the document. An app that
   * is killed right after it says that it is saved, and does not bring the same work back.
   */
  saved(tx: Pick<Transaction, 'setSetting'>, screen: ScreenController, title: readonly string[]): void {
    const saved: JustSaved = { id: this.entry(screen)?.id, title };
    tx.setSetting(JUST_SAVED, JSON.stringify(saved));
  }
  get #justSaved(): JustSaved {
    return this.#app.data.settings.getObjectSetting(JUST_SAVED, {});
  }
  /** Tells at the start what the app could not say any more. */
  tellSaved(): void {
    const { title } = this.#justSaved;
    if (!title) return;
    this.#app.core.tell('documentSaved', title);
    this.#forgetSaved();
  }
  /** Together with its entry. */
  #forgetSaved(): void {
    this.#app.data.settings.setSetting(JUST_SAVED, null);
    this.#save();
  }

  /** An entry under a shared name stays: the other screen may still need it. */
  closed(screen: ScreenController): void {
    this.#gone.add(screen);
    const { id, title } = this.#justSaved;
    if (title && id === this.entry(screen)?.id) this.#forgetSaved();
    this.#forget(screen.panelCode);
  }

  /**
   * Called when a screen does not open after all. What was to be taken up again waits; what it has kept while it was prepared
   * belongs to nothing.
   */
  refused(screen: ScreenController, wasKept: boolean): void {
    this.#gone.add(screen);
    if (wasKept) this.setAside(screen.panelCode);
    else this.#forget(screen.panelCode);
  }

  /** What could not come back by itself is there when its user opens the same screen. */
  findAgain(code: string, config: ScreenConfig = {}): void {
    const asked = JSON.stringify(lasting(config));
    this.#takeBack((other, entry) => other === code && JSON.stringify(entry.config ?? {}) === asked);
  }

  #forget(code: string): void {
    const entry = this.#entries[code];
    if (!entry) return;
    delete this.#entries[code];
    for (const key of Object.keys(entry.d)) this.#app.data.settings.setSetting(nameOf(entry, key), null);
    this.#save();
  }

  isOfColleague(screen: ScreenController): boolean {
    const entry = this.entry(screen);
    return entry !== undefined && entry.HHUserID !== this.#here().HHUserID;
  }

  /**
   * Sets work aside whose screen is not open any more, and which nobody has given up. Without any entries there is nothing to come
   * back to.
   */
  setAside(code: string): void {
    const entry = this.#entries[code];
    if (!entry) return;
    const d = withTexts(entry.d);
    if (Object.keys(d).length > 0) this.#putAside([...this.#aside, [code, { ...entry, d }]]);
    this.#forget(code);
  }

  #putAside(aside: Aside): void {
    this.#aside = aside;
    this.#app.data.settings.setSetting(ASIDE, JSON.stringify(aside));
  }

  /** How much unsaved work waits for its user, or for the next visit of its customer. */
  get countAside(): number {
    return this.#aside.length;
  }

  /** The customers to whom the signed-in user has to go to find something that waits for him there. */
  get waitsWith(): readonly number[] {
    const { HHUserID } = this.#here();
    const own = this.#aside.filter(([, entry]) => entry.HHUserID === HHUserID && !this.#isHere(entry));
    return [...new Set(own.map(([, { CustomerID = 0 }]) => CustomerID))];
  }

  restack(panels: readonly ScreenController[]): void {
    let moved = false;
    panels.forEach((screen, index) => {
      const entry = this.#entries[screen.panelCode];
      if (!entry || entry.index === index) return;
      entry.index = index;
      moved = true;
    });
    if (moved) this.#save();
  }

  /** Keeps unsaved values. Without data, what was kept under the key is forgotten. */
  add(screen: ScreenController, key: string, data: object | undefined): void {
    if (this.#gone.has(screen)) return;
    const entry = this.#entryOf(screen);
    if (data) entry.d[key] = data;
    else delete entry.d[key];
    this.#saveValue(entry, key);
  }

  /** Forgets what was kept under the key if the transaction comes to its end, and together with it. */
  drop(tx: Pick<Transaction, 'setSetting'>, screen: ScreenController, key: string): void {
    const entry = this.entry(screen);
    if (entry) tx.setSetting(nameOf(entry, key), null);
  }

  saveCard(screen: ScreenController, itemId: string): void {
    this.#entryOf(screen).c = itemId;
    this.#save();
  }

  /** Whether unsaved work speaks of what has this id. What waits for this user until another visit keeps nothing waiting. */
  mentions(id: string): boolean {
    const { HHUserID } = this.#here();
    const waiting = this.#aside.filter(([, entry]) => entry.HHUserID !== HHUserID || this.#isHere(entry));
    return this.#allIn(waiting, [id]).length > 0;
  }

  /** Those of the ids that unsaved work speaks of, wherever it waits: it may come back in weeks. */
  remembered(ids: readonly string[]): readonly string[] {
    return ids.length > 0 ? this.#allIn(this.#aside, ids) : [];
  }

  /** Invoices that are held at a counter are unsaved work too. */
  #allIn(waiting: Aside, ids: readonly string[]): readonly string[] {
    const held = this.#app.tolka.inProcessInvoices.Invoices;
    const open = Object.values(this.#entries).map(({ d, ...entry }) => ({ ...entry, d: withTexts(d) }));
    const text = JSON.stringify([open, waiting, held]);
    return ids.filter((id) => text.includes(id));
  }

  /** The screens to reopen for the user who is signed in, the lowest first, besides those that are open. */
  toRestore(open: readonly string[] = []): KeptScreen[] {
    for (const [code, entry] of Object.entries(this.#entries)) {
      if (!open.includes(code) && !this.#isHere(entry)) this.setAside(code);
    }
    this.#takeBack();
    return Object.entries(this.#entries)
      .map(([code, { config = {}, index = LAST }]) => ({ code, config, index }))
      .filter(({ code }) => !open.includes(code))
      .sort((a, b) => a.index - b.index);
  }

  /** Takes back what was set aside. Of two that were made on the same screen, the later one waits until the first is done. */
  #takeBack(isMeant: (code: string, entry: RuntimeEntry) => boolean = () => true): void {
    const others = this.#aside.filter(([code, entry]) => {
      const isBack = this.#isHere(entry) && !(code in this.#entries) && isMeant(code, entry);
      if (isBack) {
        this.#entries[code] = entry;
        for (const key of Object.keys(entry.d)) this.#saveValue(entry, key);
      }
      return !isBack;
    });
    if (others.length === this.#aside.length) return;
    this.#putAside(others);
    this.#save();
  }

  /** The entry of a screen, made if need be: one that was opened without it may begin to keep something. */
  #entryOf(screen: ScreenController): RuntimeEntry {
    const code = this.#codeOf(screen);
    const known = this.#entries[code];
    if (known) return known;
    const entry = { id: crypto.randomUUID(), d: {}, ...this.#here() };
    this.#entries[code] = entry;
    this.#save();
    return entry;
  }

  /** The entries, without their values. */
  #save(): void {
    this.#app.data.settings.setLater(ENTRIES, () => {
      const entries = Object.entries(this.#entries).map(([code, { d: _, ...entry }]) => [code, entry]);
      return JSON.stringify(Object.fromEntries(entries));
    });
  }

  #saveValue(entry: RuntimeEntry, key: string): void {
    this.#app.data.settings.setLater(nameOf(entry, key), () => this.#textOf(entry, key));
  }

  /** The text is made when it is stored. A value that has none must not keep the others from the disk. */
  #textOf({ d }: RuntimeEntry, key: string): string | null {
    try {
      return JSON.stringify(d[key]) ?? null;
    } catch (error) {
      this.#app.core.messages.logDefect(error);
      delete d[key];
      return null;
    }
  }
}

/** The part of a configuration that can come back. The opener, his stores and callbacks end with the app. */
function lasting(config: ScreenConfig): ScreenConfig {
  return withTexts(Object.fromEntries(Object.entries(config).filter(([, value]) => isPlain(value))));
}

const withTexts = <Values extends object>(values: Values): Values =>
  Object.fromEntries(Object.entries(values).filter(([, value]) => hasText(value))) as Values;

const isPlain = (value: unknown): boolean =>
  typeof value !== 'object' ||
  value === null ||
  [Object.prototype, Array.prototype, null].includes(Object.getPrototypeOf(value));

function hasText(value: unknown): boolean {
  try {
    return JSON.stringify(value) !== undefined;
  } catch {
    return false;
  }
}
