/**
 * The app as its users have it, for tests: a device in memory, the practice company as its service, and a screen that is
 * tapped and read.
 *
 *   const t = await startTestApp({ user: 'sami' });
 *   await t.startJourney();
 *   await t.open('tolka-customerlist');
 *   await t.tap('customer', 'Al Hilal Grocery');
 *   await t.tap('VisitCustomer');
 *   expect(t.message()).toBe('NearDueOutstandingInvoicesNotification');
 *   expect(await t.rows('SELECT Id FROM bfruHHUserLog WHERE HHActionID = 13')).toHaveLength(1);
 *
 * An action ends when the app has nothing left to do but wait for its user. Time stands still but for what an action
 * or `wait` lets pass, and the day is always the same.
 */
import './document.ts';
import '../src/core/shellTexts.ts';
import { nothing, render } from 'lit';
import { onTestFinished, vi } from 'vitest';
import { type Company, createCompany } from '../sandbox/company.ts';
import type { Role } from '../sandbox/demo/owners.ts';
import { appTypes, users } from '../sandbox/demo/users.ts';
import { openDatabase } from '../sandbox/sqlite.ts';
import { App, type AppType } from '../src/app.ts';
import { drawApp } from '../src/core/main/MainView.ts';
import { JourneyLevel } from '../src/core/menu/menuEntries.ts';
import type { MessageBoxConfig } from '../src/core/messages/Messages.ts';
import type { Code, ConfigFor } from '../src/core/screens/screenCodes.ts';
import type { SqlValue } from '../src/data/sql.ts';
import type { Customer } from '../src/data/tables/customers.ts';
import type { DeviceInfo } from '../src/platform/device/DeviceInfo.ts';
import { testPhone } from '../src/platform/device/standIns.ts';
import { keyCodeOf, watchKeyboard } from '../src/platform/device/watchKeyboard.ts';
import { MemoryDisk, memoryStorage } from '../src/platform/storage/memoryStorage.ts';
import { startApp } from '../src/startApp.ts';
import type { AccessCardController } from '../src/ui/access-card/AccessCardController.ts';
import { testApproval } from '../src/ui/access-card/testApproval.ts';
import type { SignatureController } from '../src/ui/signature/core-signature.ts';
import { quiet, watched } from './quiet.ts';

/** A Monday morning. */
const TODAY = new Date(2026, 2, 2, 8, 0);
/** What a person needs from one tap to the next. Guards against slips see two taps in this time as meant. */
const BETWEEN_TAPS = 3000;
const SERVICE = 'http://company.example';

export interface TestAppOptions {
  /** Signs in, by the login name, on his own device. Without it the app stands at the login screen. */
  user?: string;
  /** A new device, before its first download. */
  isNew?: boolean;
  /** Whose device it is, if not the user's. Without a user it is the van salesman's. */
  role?: Role;
  /** Server settings that differ from those of the practice company. */
  settings?: Record<string, string | number | undefined>;
  /** The company to work for, where two devices share one or its data have to be prepared. */
  company?: Company;
  /** Another app than its owner works with. */
  hhType?: AppType;
  /** What differs from a phone with a browser that has private file storage. */
  device?: Partial<DeviceInfo>;
}

/** Work that may wait for its user. */
export interface Running<Answer> {
  isDone: boolean;
  answer: Answer | undefined;
}

export async function startTestApp(given: TestAppOptions = {}): Promise<TestApp> {
  onTestFinished(clearPage);
  holdTheClock();
  const { user, isNew, company } = given;
  const role = given.role ?? users.find(({ name }) => name === user)?.role;
  const options = { hhType: role && appTypes[role], ...given, role };
  const usesDemoData = !isNew && !company;
  const t = new TestApp(options, usesDemoData ? await downloaded(options) : new MemoryDisk());
  await t.start();
  if (!isNew && !usesDemoData) await t.tap('start');
  if (user) await t.signIn(user);
  return t;
}

/** The next test has the same page, and finds no other app there. */
function clearPage(): void {
  for (const element of [...document.body.children]) takeAway(element);
  document.documentElement.scrollTop = 0;
}

/** Once for each test, however many devices it has, unless the test holds it by itself. */
function holdTheClock(): void {
  if (vi.isFakeTimers()) return;
  onTestFinished(() => void vi.useRealTimers());
  vi.useFakeTimers({
    now: TODAY,
    toFake: ['Date', 'performance', 'setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'],
  });
}

/** Lists listen to the page as long as they are drawn, and would keep the whole app in memory. */
function takeAway(element: Element): void {
  for (const layer of element.children) render(nothing, layer as HTMLElement);
  element.remove();
}

/** Devices after their first download of the demo data: made once in a process, then copied. */
const devices = new Map<string, Promise<MemoryDisk>>();

async function downloaded({
  role = 'salesman',
  hhType = 'Tolka',
  settings,
}: TestAppOptions): Promise<MemoryDisk> {
  const kind = JSON.stringify([role, hhType, Object.entries(settings ?? {})]);
  const download = async (): Promise<MemoryDisk> => {
    const t = new TestApp({ role, hhType, settings }, new MemoryDisk());
    await t.start();
    await t.tap('start');
    await t.stop();
    return t.disk;
  };
  if (!devices.has(kind)) devices.set(kind, download());
  return new MemoryDisk(await devices.get(kind));
}

export class TestApp {
  app!: App;
  /** Scripts faults, changes master data and holds what was uploaded. */
  readonly company: Company;
  /** False takes the network away. */
  isOnline = true;
  disk: MemoryDisk;
  /** What the user chooses when the app lets him choose a file. */
  file: File | undefined;

  #options: TestAppOptions;
  #element!: HTMLElement;
  /** Of the running app: a killed one reaches the company no more. */
  #life: object | undefined;

  constructor(options: TestAppOptions, disk: MemoryDisk) {
    this.#options = options;
    this.company = options.company ?? createCompany();
    this.disk = disk;
    for (const [code, value] of Object.entries(options.settings ?? {})) this.company.setSetting(code, value);
  }

  async start(): Promise<void> {
    const { device, hhType, role } = this.#options;
    const hasFiles = device?.platform !== 'None';
    // The company's engine is loaded here: later, an app that waits for it would look as if it waited for its user.
    (await openDatabase()).close();
    const life = {};
    this.#life = life;
    const storage = await memoryStorage(this.disk, hasFiles);
    // All tests of a process share the memory of one engine. What the app still does after its test does not matter.
    onTestFinished(() => void storage.closeDatabase().catch(() => {}));
    this.app = new App(
      {
        storage: watched(storage),
        device: {
          ...testPhone,
          identifier: 'test-device',
          isOnline: () => this.isOnline,
          onKeyboard: (listener) => watchKeyboard(listener, this.#element),
          chooseFile: async () => this.file,
          ...device,
        },
        fetch: async (input, init) => {
          if (this.#life !== life) throw new TypeError('The app was killed');
          return this.#fetch(new URL(String(input), SERVICE), init);
        },
      },
      hhType,
    );
    if (role) this.company.assign(this.app.device.getDeviceId(), role);
    this.#element = document.createElement('div');
    document.body.append(this.#element);
    drawApp(this.app, this.#element);
    void startApp(this.app);
    await quiet();
  }

  /** The app is killed as it stands, and started again on what its disk holds. */
  async restart(): Promise<void> {
    await this.stop();
    await this.start();
  }

  async stop(): Promise<void> {
    // What the killed app may still do happens to a disk that nobody reads again.
    this.disk = new MemoryDisk(this.disk);
    this.#life = undefined;
    const now = Date.now();
    vi.clearAllTimers(); // sets the clock back to where the test began
    vi.setSystemTime(now);
    takeAway(this.#element);
  }

  // What users do -----------------------------------------------------------------------------------------------

  /**
   * Taps what carries this key; with a text, the one in the row, field or part that shows it. While a dialog stands in the
   * place of a foot, its keys and those of the list above can both be tapped.
   */
  async tap(key: string, beside?: string): Promise<void> {
    await this.wait(BETWEEN_TAPS);
    this.#find(key, beside).click();
    await quiet();
  }

  /** Taps the entry of a pick list that shows this text. */
  async pick(text: string): Promise<void> {
    const entry = [...this.#top.querySelectorAll('[role=option]')].find((one) =>
      one.textContent?.includes(text),
    );
    if (!entry) throw new Error(`There is no "${text}" to pick. The app shows: ${this.shown()}`);
    await this.tap(entry.getAttribute('key') ?? '', text);
  }

  /** A finger that rests on it. */
  async hold(key: string, beside?: string): Promise<void> {
    await this.wait(BETWEEN_TAPS);
    const element = this.#find(key, beside);
    const press = { bubbles: true, pointerId: 1, pointerType: 'touch', button: 0 };
    element.dispatchEvent(new PointerEvent('pointerdown', press));
    await vi.advanceTimersByTimeAsync(800);
    element.dispatchEvent(new PointerEvent('pointerup', press));
    await quiet();
  }

  /** Types into a field in place of what it holds, and leaves it. */
  async type(key: string, text: string, beside?: string): Promise<void> {
    const field = this.#find(key, beside);
    if (!(field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement)) {
      throw new Error(`"${key}" is no field to type into`);
    }
    field.focus();
    field.value = text;
    field.dispatchEvent(new Event('input', { bubbles: true }));
    field.dispatchEvent(new Event('change', { bubbles: true }));
    await quiet();
  }

  /** Looks for an item in the list in sight, and types a quantity on its keypad: of its smallest unit, or of another by its number. */
  async enter(name: string, quantity: number, unit = 1): Promise<void> {
    await this.type('searchtext', name);
    await this.tap('item', name);
    if (this.keyed.some((element) => element.getAttribute('key') === `unit${unit}`))
      await this.tap(`unit${unit}`);
    for (const digit of String(quantity)) await this.tap(digit);
    await this.tap('ok');
    await this.type('searchtext', '');
  }

  /** Presses a key of the keyboard, such as "Enter" or "Control+Enter", in a field or where the focus is. */
  async press(name: string, key?: string): Promise<void> {
    const element = key === undefined ? document.activeElement! : this.#find(key);
    const ctrlKey = name.startsWith('Control+');
    const pressed = { key: name.replace('Control+', ''), ctrlKey, bubbles: true, cancelable: true };
    for (const type of ['keydown', 'keyup']) element.dispatchEvent(new KeyboardEvent(type, pressed));
    await quiet();
  }

  /** Takes the picture that the app has asked for. */
  async takePicture(content = 'a picture'): Promise<void> {
    this.file = new File([content], 'photo.jpg', { type: 'image/jpeg' });
    await this.tap('library');
  }

  /**
   * Types on a keyboard, key by key; "\n" is Enter. The keys go to the field that has the focus, else to the app. With
   * a few milliseconds between them it is a scanner that types.
   */
  async keys(text: string, milliseconds = 150): Promise<void> {
    for (const character of text) {
      await vi.advanceTimersByTimeAsync(milliseconds);
      const key = character === '\n' ? 'Enter' : character;
      const focused = document.activeElement;
      const target = focused && this.#element.contains(focused) ? focused : this.#element;
      const event = {
        key,
        keyCode: keyCodeOf(character === '\n' ? '\r' : character),
        bubbles: true,
        cancelable: true,
      };
      const isTyped = target.dispatchEvent(new KeyboardEvent('keydown', event));
      if (isTyped && target instanceof HTMLInputElement && key.length === 1) {
        target.value += key;
        target.dispatchEvent(new Event('input', { bubbles: true }));
      }
      target.dispatchEvent(new KeyboardEvent('keyup', event));
    }
    await this.wait(milliseconds);
  }

  async scan(text: string): Promise<void> {
    await this.wait(BETWEEN_TAPS);
    this.app.core.readBarcode(text);
    await quiet();
  }

  /**
   * A supervisor allows what the app asks him for, such as "ChangePlan"; with a reason, where the operation wants one.
   * Anything else that is on the screen is an error.
   */
  async approve(operation: string, CustomReason?: string): Promise<void> {
    await this.wait(BETWEEN_TAPS);
    const dialog = this.app.core.getActiveModal();
    const asked = dialog?.type === 'accesscard' && (dialog.config as { ACTransCode: string }).ACTransCode;
    if (!dialog || asked !== operation) {
      throw new Error(`No approval is asked for "${operation}". The app shows: ${this.shown()}`);
    }
    const approval = testApproval(operation, CustomReason ? { CustomReason } : {});
    const { ACTransID } = (dialog as unknown as AccessCardController).ACTransRecord;
    dialog.close({ ...approval, ACTransRecord: { ...approval.ACTransRecord, ACTransID } });
    await quiet();
  }

  /** The customer signs on the pad that is before him. */
  async sign(picture = 'signed'): Promise<void> {
    const pad = this.app.core.getActiveModal() as SignatureController;
    await this.run(() => pad.onSignatureDrawn({ strokes: [] }, picture));
    await this.tap('ok');
  }

  async signIn(name: string): Promise<void> {
    const user = users.find((one) => one.name === name);
    if (!user) throw new Error(`Nobody signs in as "${name}"; see sandbox/demo/users.ts`);
    await this.scan(name);
    await this.scan(user.password);
  }

  /** Opens a screen by its code, as the menu does. */
  async open<Given extends string>(code: Code<Given>, ...config: ConfigFor<Given>): Promise<void> {
    await this.run(() => this.app.core.addPanel<Given>(code, ...config));
  }

  /**
   * Does what a screen would do after a tap, such as asking something, and lets it come to where it waits:
   *
   *   const asked = await t.run(() => t.app.core.addPanelModal('tolka-datepicker'));
   *   await t.tap('Ok');
   *   expect(asked.answer).toEqual(…);
   */
  async run<Answer>(work: () => Answer | Promise<Answer>): Promise<Running<Answer>> {
    const running: Running<Answer> = { isDone: false, answer: undefined };
    this.app.core.run(async () => {
      running.answer = await work();
      running.isDone = true;
    });
    await quiet();
    return running;
  }

  /** Leaves the company for the road. */
  async startJourney(): Promise<void> {
    await this.run(() => this.app.core.addPanelModal('tolka-startjourney', { StartJourneyBarcode: 'test' }));
    await this.tap('ok');
    if (this.app.menu.menuLevel === JourneyLevel.Company) throw new Error(`He stays here: ${this.shown()}`);
  }

  /** Goes to a customer of today's route, by his name or his place on it, the first one unless told, and closes the notices about him. */
  async visitCustomer(name: string | number = 1): Promise<void> {
    if (this.app.menu.menuLevel === JourneyLevel.Company) await this.startJourney();
    const route = await this.rows<Customer>(
      'SELECT * FROM bfrdCustomer WHERE InTodayRoute = 1 ORDER BY CustomerSequence',
    );
    const customer =
      typeof name === 'number' ? route[name - 1] : route.find((one) => one.CustomerDescLan1 === name);
    if (!customer) throw new Error(`"${name}" is not on today's route`);
    await this.run(() => this.app.customer.visitCustomer(customer));
    while (this.message()) await this.tap('ok');
    // Nothing that he may do for the customer besides is begun.
    while (this.app.core.getActiveModal()?.type === 'newmessagebox')
      await this.tap(this.keyed.some((one) => one.getAttribute('key') === 'button1') ? 'button1' : 'cancel');
  }

  /** Lets time pass, and with it whatever the app does by the clock; without a time, what it is doing now. */
  async wait(milliseconds = 0): Promise<void> {
    await vi.advanceTimersByTimeAsync(milliseconds);
    await quiet();
  }

  /** Sets the clock of the device. Nothing happens that would have in between. */
  setClock(time: Date): void {
    vi.setSystemTime(time);
  }

  // What users see ----------------------------------------------------------------------------------------------

  /** The text of the top dialog, or of the active screen when there is none. */
  shown(): string {
    return textOf(this.#top).replace(/\s+/g, ' ').trim();
  }

  /** The key of the notice or question that is shown. */
  message(): string | undefined {
    const dialog = this.app.core.getActiveModal();
    return dialog?.type === 'messagebox' ? (dialog.config as MessageBoxConfig).key : undefined;
  }

  /** All that carries a key. A dialog in the place of a foot comes before the screen that it stands in. */
  get keyed(): HTMLElement[] {
    const live = [...this.#top.querySelectorAll<HTMLElement>('[key]')].filter(
      (one) => !one.closest('[hidden]'),
    );
    const isInFoot = (one: Element): boolean => one.closest('.foot[role=dialog]') !== null;
    return [...live.filter(isInFoot), ...live.filter((one) => !isInFoot(one))];
  }

  /** Rows of the device's databases. */
  rows<Row = Record<string, SqlValue>>(sql: string, ...params: SqlValue[]): Promise<Row[]> {
    return this.app.data.transaction((tx) => tx.getData<Row, SqlValue[]>({ text: sql }, ...params));
  }

  // -------------------------------------------------------------------------------------------------------------

  get #top(): HTMLElement {
    const layers = [...this.#element.children] as HTMLElement[];
    return layers.findLast(({ hidden, inert }) => !hidden && !inert) ?? this.#element;
  }

  #find(key: string, beside?: string): HTMLElement {
    const all = this.keyed;
    const named = all.filter((element) => element.getAttribute('key') === key);
    const found = beside === undefined ? named[0] : nearest(named, beside);
    if (!found) {
      const others = [...new Set(all.map((element) => element.getAttribute('key')))].join(', ');
      const place = beside === undefined ? '' : ` beside "${beside}"`;
      throw new Error(
        `There is no "${key}"${place}, but: ${others || 'nothing'}. The app shows: ${this.shown()}`,
      );
    }
    if (found.closest(':disabled, [aria-disabled=true]')) throw new Error(`"${key}" is disabled`);
    return found;
  }

  #fetch(url: URL, init?: RequestInit): Promise<Response> {
    if (!this.isOnline || url.origin !== SERVICE) return Promise.reject(new TypeError('fetch failed'));
    return this.company.fetch(url, init);
  }
}

/** Of several elements the one with the smallest surroundings that show the text. */
function nearest(elements: HTMLElement[], text: string): HTMLElement | undefined {
  let around: (HTMLElement | null)[] = elements;
  while (around.some(Boolean)) {
    const found = around.findIndex((element) => element?.textContent?.includes(text));
    if (found >= 0) return elements[found];
    around = around.map((element) => element?.parentElement ?? null);
  }
  return undefined;
}

/** As people read it: parts of one line belong together, elements stand apart. */
function textOf(node: Node): string {
  if (node instanceof HTMLElement && node.hidden) return '';
  if (node.nodeType === Node.TEXT_NODE) return node.textContent ?? '';
  const text = [...node.childNodes].map(textOf).join('');
  return node instanceof Element && node.localName !== 'mark' ? ` ${text} ` : text;
}
