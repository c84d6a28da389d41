/**
 * Somebody who taps whatever there is, types whatever comes to his mind and never waits, while the service fails and the
 * app is killed. It must never report an error, never leave him without a way on, and in the end the company must
 * have everything that was saved, once.
 */
import { expect, vi } from 'vitest';
import { owners, type Role } from '../../sandbox/demo/owners.ts';
import { users } from '../../sandbox/demo/users.ts';
import type { Fault } from '../../sandbox/faults.ts';
import { JourneyLevel } from '../../src/core/menu/menuEntries.ts';
import type { SqlValue } from '../../src/data/sql.ts';
import type { Customer } from '../../src/data/tables/customers.ts';
import { TestPrinter } from '../../src/platform/device/standIns.ts';
import { startTestApp, type TestApp } from '../app.ts';
import { watchDefects } from '../defects.ts';
import { documentsAtCompany, documentsOnDevice, stateOf } from '../faults/documents.ts';
import { Random } from '../faults/random.ts';
import { quiet } from '../quiet.ts';

/**
 * Relative weights for the draw in #act. They add up to 142, so a tap comes in about 42 of 100
 * steps and a kill in about 2. A new kind of action needs a weight here and a case in the switch
 * there.
 */
const ACTIONS = {
  tap: 60,
  work: 14,
  hurry: 14,
  type: 10,
  back: 5,
  scan: 5,
  wait: 5,
  approve: 8,
  picture: 3,
  network: 2,
  fault: 3,
  kill: 3,
  clock: 1,
  full: 2,
  printer: 3,
  push: 1,
  lie: 3,
};

/** What he may open once he is on his way. */
const SCREENS = [
  'tolka-customerlist',
  'tolka-myroute',
  'tolka-customernew',
  'tolka-customernote',
  'tolka-customergps',
  'tolka-customerinfo',
  'tolka-inactivecustomers',
  'merch-standbycustomers',
  'supervisor-accesscardrequest',
  'sales-waterdelivery',
  'sales-coupontechnician',
  'sales-specialdiscount',
  'sales-loyaltyregistration',
  'sales-invoicepromotion',
  'store-manualload',
  'store-manualunload',
  'store-stockrequest',
  'store-stockunloadrequest',
  'store-confirmautoload',
  'store-mystock',
  'store-warehousequantity',
  'store-viewstockvou',
  'store-loadrequest',
  'store-itemexchange',
  'store-itemexchangev2',
  'sales-cashtransfer',
  'sales-cashtransfers',
  'sales-bankdeposit',
  'sales-cashcollection',
  'sales-closeworkingday',
  'sales-dailysalesreport',
  'sales-yearlytargetplan',
  'merch-merchscoreboard',
  'survey-todolistcheck',
];

/** Most of his work. */
const VOUCHERS = [
  'sales-invoice',
  'sales-invoice',
  'sales-order',
  ...['R', 'F', 'IR', 'IF', 'MULR', 'O', 'CO', 'QUO', 'QTO', 'D', 'SO', 'GT', 'Y', 'V'].map(
    (code) => `sales-invoice.{featureCode:'${code}'}`,
  ),
  "sales-invoice.{featureCode:'R',isReturnRequest:1}",
];

/** What a merchandiser does in a shop. */
const CHECKS = [
  'merch-pricing',
  'merch-shelving',
  'merch-fixturecheck',
  'merch-fixturerequest',
  'merch-returntovendor',
  'merch-expirydamagetracking',
  'merch-sideimage',
  'merch-viewmerch',
  'merch-comprehensivemarketsurvey',
  'merch-promoteractivity',
  "sales-invoice.{featureCode:'D'}",
];

/** What a survey supervisor checks, of the company or in a shop. */
const FIELD_CHECKS = [
  'survey-vanauditsalesman',
  "survey-vanmaintenance.{option:'Electrical'}",
  'survey-qusselectsalesman',
  'survey-clockin',
  'survey-clockout',
  'survey-todolistcheck',
  ...['PreFieldUniform', 'Balance', 'DispStatus', 'Greeting'].map(
    (option) => `survey-qusyesno.{option:'${option}'}`,
  ),
  "survey-qusselectitem.{option:'Distribution'}",
  "survey-qusselectitemoption.{option:'Freshness'}",
];
/** For who sells nothing. */
const WORK: Partial<Record<Role, readonly string[]>> = { merchandiser: CHECKS, surveyor: FIELD_CHECKS };

/** What is decided about the vans of others, from where it is chosen. */
const OFFICE: Partial<Record<Role, readonly string[]>> = {
  supervisor: [
    'store-autoload',
    'store-autounload',
    'store-sentbackautoload',
    'store-sentbackautounload',
    'store-loadunload',
    'store-teamvanstock',
  ],
  storekeeper: [
    'store-managevanloadoperations',
    'store-processvanloadoperations',
    'store-confirmvanloadoperations',
  ],
};

/** What is tapped there to say something of an item, a fixture or an album. */
const THINGS = [
  'item',
  'CheckBox',
  'Checked',
  'salesman',
  'Camera',
  'ReturnItemQty',
  'Expand',
  'there',
  'notThere',
  'ItemQtyAdd',
  'CopyOption',
  'UnloadAll',
];

/** Tables of documents that show pictures, and the column that names them. */
const PICTURES = {
  bfruMerchPictures: 'ImageGuid',
  bfruVoucherPicturesData: 'PictureID',
  bfruPicturesData: 'PictureID',
  bfruDistributionDetail: 'PictureID',
  bfruMSComprehensivePicturesData: 'PictureID',
  bfruPromoterActivitySurveyPicture: 'PictureID',
};

/**
 * Typed into fields, scanned and pushed as messages. Some have a counterpart in #check: the image
 * tag would be found by its onerror attribute if it were taken for markup, and 1e999 becomes
 * Infinity when it is read as a number.
 */
const HOSTILE = [
  '<img src=x onerror=alert(1)>',
  `Robert'); DROP TABLE bfrdCustomer;--`,
  '\u202Eevil\u202C',
  'a\0b',
  '٢٣',
  '-1',
  '0',
  '1e999',
  '12,5',
  '999999999999999999999',
  '%1 {0} \\n',
  'x'.repeat(5000),
  '',
  ' ',
  '\ud800',
];
const OPERATIONS = [
  'Connect',
  'InsertUploadRecords',
  'CheckUploadRecords',
  'SyncDownload',
  'GetSyncStream',
  'UploadGpsRecord',
  'SyncUploadPicture',
  'GetPartialDownloadData',
  'SendExchangeData',
  'ReceiveExchangeData',
  'GetSupervisorReportLoad',
  'ConfirmSupervisorLoad',
  'ConfirmSupervisorUnload',
  'CheckPickLoadOrder',
  'ConfirmSPLoadOrder',
];
const FAULTS = ['drop', 'lose', 'cut', 'garbage', 'stop', 'refuse:Busy', 'late:3', 'delay:40000'] as const;

/** Here a company is believed, and rightly so: that it has the work, whose the device is, and who may sign in. */
const BELIEVED = /Connect|Upload|SetSync|GetSyncStream|GetOwnerHHUsers|deployment/;

/** A reply in which something is of another kind than agreed. */
function distorted(value: unknown, random: Random, depth = 0): unknown {
  // The whole reply is replaced once in 12 times, each value inside it once in 4. So most lies
  // keep their outer shape and get past a first look at the reply.
  if (random.isOnceIn(depth === 0 ? 12 : 4))
    return random.pick([null, 0, '', 'x', [], {}, [null], [[]], -1, true, '20991231', ['a']]);
  if (Array.isArray(value)) return value.map((one) => distorted(one, random, depth + 1));
  if (value === null || typeof value !== 'object') return value;
  // The success flag is kept whenever the object around it survives, so that the app goes on to
  // read the rest. In { success: true, rows: [1, 2] } the flag stays, while rows may become null
  // as a whole or have just its 2 turned into an empty list.
  return Object.fromEntries(
    Object.entries(value).map(([name, one]) => [
      name,
      name === 'success' ? one : distorted(one, random, depth + 1),
    ]),
  );
}

/**
 * One life, from the first start of the app to the last comparison with the company. It resolves
 * if nothing was found wrong. The end runs in both cases, so that a failed life leaves no app
 * behind for the next.
 */
export async function letLoose(role: Role, seed: number, steps: number): Promise<void> {
  const monkey = new Monkey(role, seed);
  try {
    await monkey.run(steps);
  } catch (error) {
    // The last 40 entries of the story go into the message, along with the role and seed needed to
    // repeat them. The failure itself is kept as the cause.
    throw new Error(`${role}, seed ${seed}, after:\n  ${monkey.story.slice(-40).join('\n  ')}`, {
      cause: error,
    });
  } finally {
    await monkey.end();
  }
}

/**
 * Every choice is drawn from one seeded Random, so the order of the draws is part of what a seed
 * means. A draw that is added, dropped or moved changes all that follows, and a seed noted earlier
 * then tells another story.
 */
class Monkey {
  readonly story: string[] = [];
  t!: TestApp;
  #role: Role;
  #random: Random;
  /**
   * The app is asked for through a function because there is none before run has started it, and
   * because each restart puts another in its place.
   */
  #defects = watchDefects(() => this.t?.app);
  #lies = false;
  /**
   * Does nothing until the app hands over its listener for the back key through the device in run.
   */
  #pressBack = (): void => {};
  #printer = new TestPrinter();
  /**
   * How many documents the device held before the last synchronisation. It stays 0 in a life that
   * fails before #settle counts them.
   */
  saved = 0;
  /** Screens that were seen, for who wants to know how far it came. */
  readonly seen = new Map<string, number>();

  constructor(role: Role, seed: number) {
    this.#role = role;
    this.#random = new Random(seed);
  }

  /**
   * Starts the app, puts the liar between it and the company, takes the steps and then compares
   * both sides. To be called once, and followed by end even if it throws.
   */
  async run(steps: number): Promise<void> {
    // Only the latest listener is kept, so an app that registers again after a restart takes the
    // key over from the one before.
    const onBackKey = (listener: () => void): void => {
      this.#pressBack = listener;
    };
    const device = { onBackKey, bluetooth: this.#printer, share: async () => true };
    this.t = await startTestApp({
      role: this.#role,
      device,
      ...(this.#role === 'supervisor' && { hhType: 'KySupervisor' }),
      // Nobody would guess the codes by which she comes and goes.
      ...(this.#role === 'surveyor' && {
        settings: { ClockInOutReadMode: 4, ClockInBarcode: '1', ClockOutBarcode: '1' },
      }),
    });
    const { company } = this.t;
    const honest = company.fetch;
    // The honest fetch comes first: the company has already done what was asked when the reply is
    // distorted. The app may thus take for failed what has in fact been stored, and must not give
    // it twice when it tries again.
    company.fetch = async (input, init) => {
      const response = await honest(input, init);
      const isJson = response.headers.get('Content-Type')?.includes('json');
      // Has to be decided before the body is read, since a body can be read only once. Past this
      // line the old response is used up and a new one is built from the text.
      if (!this.#lies || !isJson || BELIEVED.test(String(input))) return response;
      const text = JSON.stringify(distorted(await response.json(), this.#random));
      this.#tell(`lie ${String(input).split('/').at(-1)} ${text.slice(0, 200)}`);
      return new Response(text, { headers: { 'Content-Type': 'application/json' } });
    };
    // Mostly he stands in a shop already: else half of his life would pass on the way there.
    if (this.#isOnRoute && !this.#random.isOnceIn(4)) {
      this.#tell('visits a customer');
      await this.t.signIn(users.find(({ role }) => role === this.#role)!.name);
      await this.t.visitCustomer(1 + this.#random.below(14));
    }
    // The check follows each step, so a failure is noticed right after the step that showed it,
    // and the story ends there.
    for (let step = 0; step < steps; step++) {
      await this.#act();
      await this.#check();
      // Comes after steps 50, 100 and so on. A life of 60 steps goes home once and has ten more
      // steps after that; one of fewer than 50 never does.
      if (step % 50 === 49) await this.#findHome();
    }
    // Reached only if no step has failed: what is on the device is compared with the company at
    // the very end, not in between.
    await this.#settle();
  }

  /**
   * Also called when the app failed to start, so t may still be unset here.
   */
  async end(): Promise<void> {
    this.#defects.end();
    await this.t?.stop();
    // The next life begins on the same day, whatever became of the clock in this one.
    vi.clearAllTimers();
    if (process.env.SEEN) console.log(this.#role, this.saved, Object.fromEntries(this.seen));
  }

  // What happens --------------------------------------------------------------------------------------------------------

  async #act(): Promise<void> {
    const { t } = this;
    const random = this.#random;
    const { core } = t.app;
    // A dialog covers the panel below it, so it counts as the place where he is. It is empty where
    // there is neither.
    const here = core.getActiveModal()?.panelCode ?? core.activePanel?.panelCode ?? '';
    this.seen.set(here, (this.seen.get(here) ?? 0) + 1);
    if (here === 'core-login' && random.isOnceIn(2)) {
      return this.#signIn();
    }
    switch (random.pickBy(ACTIONS)) {
      case 'work':
        return this.#work();
      case 'tap':
        return this.#tap(true);
      // Two to four taps that do not wait for one another, with only a few turns of the event loop
      // between them. The app comes to rest once, after the last, so that the check does not look
      // at work half done.
      case 'hurry': {
        for (let taps = 2 + random.below(3); taps > 0; taps--) await this.#tap(false);
        return quiet();
      }
      case 'type':
        return this.#type();
      case 'back':
        this.#tell('back');
        this.#pressBack();
        return quiet();
      case 'scan':
        return this.#scan();
      case 'wait': {
        const time = random.pick([300, 5000, 60_000, 600_000]);
        this.#tell(`wait ${time}`);
        return t.wait(time);
      }
      // Where no access card is asked for, the step is spent on an ordinary tap instead of being
      // lost.
      case 'approve': {
        if (!(await this.#getAllowed())) await this.#tap(true);
        return;
      }
      case 'picture':
        t.file = random.isOnceIn(4) ? undefined : new File(['x'], 'photo.jpg', { type: 'image/jpeg' });
        return this.#tap(true);
      case 'network':
        t.isOnline = !t.isOnline;
        return this.#tell(t.isOnline ? 'online' : 'offline');
      case 'fault': {
        if (random.isOnceIn(2)) t.company.start();
        const operation = random.pick(OPERATIONS);
        const fault: Fault = random.pick(FAULTS);
        // The fault skips none, one or two calls of the operation and then strikes once or twice,
        // so it can also hit the middle of a longer exchange.
        t.company.fail(operation, fault, { after: random.below(3), times: 1 + random.below(2) });
        return this.#tell(`fault ${operation} ${fault}`);
      }
      case 'full': {
        const { disk } = t;
        // Full means that the disk has a save of its own, which hides the inherited one. Deleting
        // it brings the real one back, so no flag is needed, but this works only as long as save
        // is otherwise inherited.
        const isFull = Object.hasOwn(disk, 'save');
        this.#tell(isFull ? 'has room again' : 'the device is full');
        if (isFull) return void Reflect.deleteProperty(disk, 'save');
        disk.save = async () => {
          throw new DOMException('No room', 'QuotaExceededError');
        };
        return;
      }
      case 'printer': {
        const step = random.pick(['checkIsOn', 'connect', 'write', 'disconnect'] as const);
        const fault = random.pick(['', 'silence', 'Out of paper']);
        // The faults are replaced, not added to: at most one step of printing goes wrong at a
        // time, and an empty draw, one in three, mends the printer.
        this.#printer.faults = fault ? { [step]: fault } : {};
        this.#printer.isConnected = false;
        core.setSetting('PrinterID', random.pick([1, 2]));
        return this.#tell(fault ? `the printer: ${step} ${fault}` : 'the printer works');
      }
      case 'lie':
        this.#lies = !this.#lies;
        return this.#tell(this.#lies ? 'the service lies' : 'the service is honest');
      case 'push':
        this.#tell('push');
        core.pushNotification({ NotificationType: random.below(8), Message: random.pick(HOSTILE) });
        return quiet();
      case 'kill':
        return this.#kill();
      case 'clock': {
        // Counted from the present time, so the shifts add up: 90 followed by -5 leaves the clock
        // 85 minutes ahead.
        const minutes = random.pick([-90, -5, 5, 90]);
        this.#tell(`clock ${minutes}`);
        return t.setClock(new Date(Date.now() + minutes * 60_000));
      }
    }
  }

  /**
   * True for the salesman and for the roles that have an entry in WORK, the merchandiser and the
   * surveyor. An entry added there also makes its role start most lives in a shop.
   */
  get #isOnRoute(): boolean {
    return this.#role === 'salesman' || WORK[this.#role] !== undefined;
  }

  async #signIn(): Promise<void> {
    const { t } = this;
    const user = users.find(({ role }) => role === this.#role)!;
    this.#tell('sign in');
    // What he did in haste may only now come to its end.
    if (!(await this.#press('userName'))) return;
    // The user is chosen from a list. If a late dialog has come up instead, he gives up here, and
    // a later step can try again.
    if (t.app.core.getActiveModal()?.panelCode !== 'core-menulist') return;
    await t.pick(owners[this.#role][`OwnerDesc${t.app.core.LangTag as 'Lan1'}`]);
    await t.type('password', user.password);
    await t.tap('login');
  }

  /** Pure chance would hardly ever come to a customer, or sell him anything. */
  async #work(): Promise<void> {
    const { t } = this;
    const random = this.#random;
    const { core, customer, menu } = t.app;
    // Nobody works before he has signed in: what opened over the login would leave it in sight when it closes.
    if (core.getActiveModal() || core.activePanel?.panelCode === 'core-login') return this.#tap(true);
    // The first thing that fits is done: decisions for roles with an office, then going on with
    // the voucher or check that is open, then the journey, and last a new screen. The odds at each
    // stage let him stray, so that screens are also left half done.
    const office = OFFICE[this.#role];
    if (office && !random.isOnceIn(5)) return this.#decide(office);
    const isSelling = ['invoice', 'order', 'distribution'].includes(core.activePanel?.type ?? '');
    if (isSelling && !random.isOnceIn(4)) return this.#sell();
    if (WORK[this.#role]?.includes(core.activePanel?.panelCode ?? '') && !random.isOnceIn(4))
      return this.#lookAround();
    // Before the journey there are no customers to visit, so starting it comes first. Once in
    // three times the dialog is left open, for later steps to deal with.
    if (menu.menuLevel === JourneyLevel.Company) {
      this.#tell('goes on the road');
      await t.run(() => core.addPanelModal('tolka-startjourney', { StartJourneyBarcode: 'test' }));
      if (!random.isOnceIn(3)) await this.#press('ok');
    } else if (menu.menuLevel === JourneyLevel.Travelling && !random.isOnceIn(3)) {
      // An empty route ends the step, since there would be nothing to pick from.
      const route = await t.rows<Customer>('SELECT * FROM bfrdCustomer WHERE InTodayRoute = 1');
      if (route.length === 0) return;
      const next = random.pick(route);
      this.#tell(`visits ${next.CustomerDescLan1}`);
      await t.run(() => customer.visitCustomer(next));
    } else {
      const work = WORK[this.#role] ?? VOUCHERS;
      const code = random.pick(random.isOnceIn(3) ? SCREENS : work);
      this.#tell(`opens ${code}`);
      await t.run(() => core.addPanel(code as string));
    }
  }

  /** As far as he gets. */
  async #sell(): Promise<void> {
    // One to three lines, each an item, a quantity from 1 to 5 and ok. The first key that is not
    // there ends the attempt, and later steps find the voucher as it was left.
    const lines = 1 + this.#random.below(3);
    this.#tell(`sells ${lines}`);
    for (let line = 0; line < lines; line++)
      for (const key of ['item', String(1 + this.#random.below(5)), 'ok'])
        if (!(await this.#press(key))) return;
    const { core } = this.t.app;
    const screen = core.activePanel;
    // Goes on until the voucher is no longer the active panel, which is taken for a sale. The
    // limit of 20 keeps a question that returns again and again from holding him here forever.
    for (let steps = 0; steps < 20 && core.activePanel === screen; steps++) {
      if (this.#random.isOnceIn(8)) await this.#press('PrintDraft');
      if (!(await this.#goOn())) return;
    }
    this.#tell('has sold');
  }

  /** Notes something in a shop, as far as he gets. */
  async #lookAround(): Promise<void> {
    const random = this.#random;
    const { core } = this.t.app;
    const screen = core.activePanel;
    this.#tell('looks around');
    // Of the keys pressed after a thing, each screen has only some, so the answers of #press are
    // ignored there. Only a thing that is itself missing skips the rest of its round.
    for (let things = 1 + random.below(3); things > 0; things--) {
      if (!(await this.#press(random.pick(THINGS)))) continue;
      for (const key of ['library', 'Ok', 'ReturnItemQtyAdd', String(1 + random.below(5)), 'ok', 'Confirm'])
        await this.#press(key);
    }
    for (let steps = 0; steps < 12 && core.activePanel === screen; steps++) if (!(await this.#goOn())) return;
    this.#tell('has noted it');
  }

  async #decide(screens: readonly string[]): Promise<void> {
    const { core } = this.t.app;
    // With an order already open he works on it, else he opens one of the screens and picks from
    // it. The order itself is thus dealt with in a later step.
    if (['teamorder', 'warehouseorder'].includes(core.activePanel?.type ?? '')) {
      if (this.#random.isOnceIn(2)) await this.#press('more');
      return this.#lookAround();
    }
    const code = this.#random.pick(screens);
    this.#tell(`opens ${code}`);
    await this.t.run(() => core.addPanel(code as string));
    await this.#press(this.#role === 'supervisor' ? 'salesman' : 'order');
  }

  /** Whatever leads on from here: an answer, the first of a list, or the next step. */
  async #goOn(): Promise<boolean> {
    // The order matters: an access card is answered first, then a list, and only then the keys
    // that say yes. False means that neither a dialog nor one of these keys was there, and tells
    // the callers to stop.
    const { core } = this.t.app;
    if (await this.#getAllowed()) return true;
    const dialog = core.getActiveModal();
    if (dialog?.panelCode === 'core-menulist') return this.#press(this.#live[0]?.getAttribute('key') ?? '');
    // Some dialogs want something filled in before their key can be pressed, so now and then he
    // types first.
    if (dialog && this.#random.isOnceIn(3)) await this.#type();
    for (const key of ['yes', 'ok', 'OK', 'Ok', 'Confirm', 'confirmButton', 'Next', 'Save'])
      if (await this.#press(key)) return true;
    if (dialog) await this.#tap(true);
    return dialog !== undefined;
  }

  /** False where no supervisor is asked. */
  async #getAllowed(): Promise<boolean> {
    const dialog = this.t.app.core.getActiveModal();
    // Tells by the type of the top dialog, so a request that lies under another dialog is not
    // answered yet.
    if (dialog?.type !== 'accesscard') return false;
    const operation = (dialog.config as { ACTransCode: string }).ACTransCode;
    this.#tell(`approve ${operation}`);
    await this.t.approve(operation);
    return true;
  }

  /**
   * Clicks one of the usable elements with this key, whichever chance picks. False means that
   * there was none and nothing was done, not even a wait, so callers can try one key after another
   * cheaply.
   */
  async #press(key: string): Promise<boolean> {
    const all = this.#live.filter((one) => one.getAttribute('key') === key);
    if (all.length === 0) return false;
    await this.t.wait(3000);
    this.#random.pick(all).click();
    await quiet();
    return true;
  }

  /** What is there once for each row is as likely as what is there once. */
  #choose(): HTMLElement | undefined {
    const live = this.#live;
    const main = live.filter((one) => one.matches('.main'));
    if (main.length > 0 && this.#random.isOnceIn(4)) return this.#random.pick(main);
    // First a key is drawn, then one of its elements. With 50 rows keyed item and a single ok, ok
    // is chosen every second time instead of once in 51.
    const keys = [...new Set(live.map((one) => one.getAttribute('key')!))];
    if (keys.length === 0) return undefined;
    const key = this.#random.pick(keys);
    return this.#random.pick(live.filter((one) => one.getAttribute('key') === key));
  }

  /**
   * With settles he waits before the tap and lets the app come to rest after it. Without, he taps
   * at once and returns after 0 to 5 turns, while the app may still be busy with it.
   */
  async #tap(settles: boolean): Promise<void> {
    if (settles) await this.t.wait(this.#random.pick([100, 700, 3000, 3000]));
    const element = this.#choose();
    if (!element) return this.t.wait(1000);
    const text = (element.textContent ?? '').replace(/\s+/g, ' ').trim().slice(0, 30);
    this.#tell(`tap ${element.getAttribute('key')} "${text}"${settles ? '' : ' in haste'}`);
    const taps = this.#random.isOnceIn(6) ? 3 : 1;
    // Three clicks follow one another without a turn between them, so the app has no chance to
    // redraw or to finish anything asynchronous before the last.
    for (let i = 0; i < taps; i++) element.click();
    if (settles) return quiet();
    await turns(this.#random.below(6));
  }

  async #type(): Promise<void> {
    const fields = this.t.keyed.filter((one) => one instanceof HTMLInputElement || one.matches('textarea'));
    if (fields.length === 0) return this.#tap(true);
    const field = this.#random.pick(fields) as HTMLInputElement;
    // Half of the time a hostile text, else a number of up to five digits. The number of digits is
    // drawn first, so small numbers are common: a draw of 2 gives 10 ** 3 and thus something from
    // 0 to 999.
    const text = this.#random.isOnceIn(2)
      ? this.#random.pick(HOSTILE)
      : String(this.#random.below(10 ** (1 + this.#random.below(5))));
    this.#tell(`type ${field.getAttribute('key')} ${JSON.stringify(text.slice(0, 40))}`);
    field.focus();
    field.value = text;
    // Setting a value from a script fires no events, so both are sent by hand. They bubble, so
    // that listeners further up hear them too.
    field.dispatchEvent(new Event('input', { bubbles: true }));
    field.dispatchEvent(new Event('change', { bubbles: true }));
    return quiet();
  }

  async #scan(): Promise<void> {
    const random = this.#random;
    // Beyond the last row there is no result, and the default makes it an empty scan. A row
    // without a barcode ends up the same a few lines below.
    const [{ code } = { code: '' }] = await this.t.rows<{ code: string }>(
      random.pick([
        'SELECT ItemBarcode AS code FROM bfrdItemBarcode LIMIT 1 OFFSET ?',
        'SELECT CustomerBarcode AS code FROM bfrdCustomer LIMIT 1 OFFSET ?',
      ]),
      random.below(12),
    );
    const text = random.isOnceIn(4) ? random.pick(HOSTILE) : (code ?? '');
    this.#tell(`scan ${text.slice(0, 40)}`);
    return this.t.scan(text);
  }

  async #kill(): Promise<void> {
    const { t } = this;
    // Every second time something is tapped just before, and 0 to 39 turns later the app dies, so
    // that it is hit at different points of its work, such as between two writes.
    const before = this.#random.isOnceIn(2) ? this.#choose() : undefined;
    const steps = this.#random.below(40);
    this.#tell(`killed ${steps} turns after ${before?.getAttribute('key') ?? 'nothing'}`);
    before?.click();
    await turns(steps);
    // Has to be kept before the restart, which puts the new app into t.app. The old data is closed
    // only afterwards and nobody waits for it.
    const dead = t.app;
    await t.restart();
    void dead.data.close();
  }

  #tell(what: string): void {
    const { core } = this.t.app;
    // The place is read at the moment of telling. Most actions tell before they act, so that an
    // entry names the screen he was on and not the one he came to.
    const here = core.getActiveModal()?.panelCode ?? core.activePanel?.panelCode;
    this.story.push(`${here}: ${what}`);
    if (process.env.STORY) console.log(this.story.at(-1));
  }

  // What must hold ------------------------------------------------------------------------------------------------------

  async #check(): Promise<void> {
    const { t } = this;
    // What the app reported itself comes first, as it says more about the cause than what is then
    // seen on the screen.
    if (this.#defects.found.length > 0) throw this.#defects.found[0];
    const wrong = t.shown().match(/.{0,40}\b(undefined|NaN|Infinity|null|\[object .*?\])\b.{0,40}/);
    if (wrong) throw new Error(`The app shows: ${wrong[0]}`);
    if (document.querySelector('img[onerror]')) throw new Error('A text became part of the page');
    // A screen may be without keys while something is under way. It gets 15 minutes on the app's
    // clock, and only if there is still nothing to tap is it a dead end.
    if (this.#live.length === 0) await t.wait(900_000);
    if (this.#live.length === 0) throw new Error(`There is no way on: ${t.shown()}`);
  }

  /** Whoever only says no, and goes back, comes home; where the company wants a supervisor to allow that, with her help. */
  async #findHome(): Promise<void> {
    const { t } = this;
    const WAYS = [
      'getServerTime',
      'yes',
      'close',
      'cancel',
      'Cancel',
      'searchCancelButton',
      'backButton',
      'ok',
      'skip',
      'start',
      // A picture shows its keys after a tap on it.
      'Back',
      'Image',
      // Some questions come before all other work in a shop.
      'ExitCustomer',
    ];
    // Serves both as the record for the error message and to count how often an access card was
    // asked for.
    const path: string[] = [];
    // A clock that was set back can only be put right by the company.
    t.isOnline = true;
    // The way home is judged without lies, a stopped company or a full device: if he cannot get
    // out now, the app itself holds him.
    this.#lies = false;
    t.company.start();
    Reflect.deleteProperty(t.disk, 'save');
    this.#tell('goes home');
    for (let steps = 0; steps < 60; steps++) {
      const { core } = t.app;
      const top = core.getActiveModal() ?? core.activePanel;
      if (top?.type === 'home' || top?.panelCode === 'core-login') return;
      await t.wait(3000);
      // He refuses the first two access cards, as most requests can be turned down. If a third is
      // asked for there is no way round it, and it is approved.
      if (path.filter((step) => step.startsWith('tolka-accesscard')).length > 1 && (await this.#getAllowed()))
        continue;
      const ways = WAYS.filter((key) => this.#live.some((one) => one.getAttribute('key') === key));
      // WAYS is in order of preference, and the first that is there is taken. Every tenth step
      // takes the last instead, which breaks a circle in which the first choice leads back to the
      // same question.
      const way = steps % 10 === 9 ? ways.at(-1) : ways[0];
      path.push(`${top?.panelCode}: ${way}`);
      if (way) this.#live.find((one) => one.getAttribute('key') === way)!.click();
      else this.#pressBack();
      await quiet();
      await this.#check();
    }
    throw new Error(`There is no way home:\n${path.slice(-12).join('\n')}\n${t.shown().slice(0, 600)}`);
  }

  /**
   * Read anew at each use, as every step may redraw the page. An element also counts as disabled
   * if something around it is, so a key in a blocked part is no way on.
   */
  get #live(): HTMLElement[] {
    return this.t.keyed.filter((one) => !one.closest(':disabled, [aria-disabled=true]'));
  }

  async #settle(): Promise<void> {
    const { t } = this;
    t.isOnline = true;
    this.#lies = false;
    t.company.start();
    // The app begins afresh from what was stored, so the comparison is about what has survived and
    // not about what was merely in memory.
    await t.restart();
    this.#tell('everything is well again');
    await this.#expectNoDoubles();
    // Taken before the synchronisation, since that may clear documents from the device. The names
    // and the stock noted here are what the company must answer for.
    const before = await documentsOnDevice(t.app);
    const stock = await this.#stock();
    // Two in a row: the second must succeed and must change nothing, so anything sent again would
    // show as a difference below. Only its answer is looked at.
    const synchronised = await t.run(async () => {
      await t.app.sync.fullSync({ uploadImage: 1 });
      return t.app.sync.fullSync({ uploadImage: 1 });
    });
    await t.wait(60_000);
    if (!synchronised.answer?.ok) throw new Error(`It ended with ${JSON.stringify(synchronised)}`);
    for (let i = 0; i < 4; i++) await t.app.sync.connect();
    await this.#check();
    // Sending the documents must leave the quantities alone. Another sum here means that something
    // was counted twice or got lost on the way.
    expect(await this.#stock()).toEqual(stock);
    await this.#expectPictures();
    const taken = await documentsAtCompany(t.company, Object.keys(owners) as Role[]);
    const after = await documentsOnDevice(t.app);
    this.saved += before.size;
    // Names from both sides, so a document that only the company knows is noticed as well as one
    // that never arrived.
    for (const name of new Set([...before.keys(), ...taken.keys()])) {
      // The state after the synchronisation counts. For a document that is gone from the device by
      // then, the state from before is compared.
      const [here, there] = [stateOf(after.get(name) ?? before.get(name)), stateOf(taken.get(name))];
      if (here !== there) throw new Error(`${name} is\n${here}\nbut the company has\n${there}`);
    }
  }

  /** Whatever picture a document shows has arrived. */
  async #expectPictures(): Promise<void> {
    const { company } = this.t;
    const files = (await company.records).files().join(' ');
    for (const [table, column] of Object.entries(PICTURES))
      for (const row of (await company.uploaded(table)) as Record<string, string>[])
        if (row[column] && !files.includes(row[column]))
          throw new Error(`The company lacks a picture of ${table}: ${JSON.stringify(row)}`);
  }

  /** The company comes to the same as the device. */
  #stock(): Promise<unknown[]> {
    // Sums that come to zero are left out, so an item used up equals one that was never there. The
    // fixed order lets the lists before and after be compared as they are.
    return this.t.rows(
      'SELECT ItemID, ItemStatusID, SUM(OwnerItemQty) AS Qty FROM bfrdOwnerItemQty GROUP BY 1, 2 HAVING Qty <> 0 ORDER BY 1, 2',
    );
  }

  /**
   * Looks at the device alone and before anything is sent: a number given to two vouchers, for
   * instance after a kill between saving and counting on, would make them one at the company.
   */
  async #expectNoDoubles(): Promise<void> {
    const doubled = await this.t.rows<Record<string, SqlValue>>(
      'SELECT InvoiceNumber, count(*) AS n FROM bfruInvoiceHeader GROUP BY InvoiceNumber HAVING n > 1',
    );
    if (doubled.length > 0) throw new Error(`Given twice: ${JSON.stringify(doubled)}`);
  }
}

async function turns(count: number): Promise<void> {
  // Each round lets the promise callbacks that are ready run before the next, so the count
  // measures progress of the app and not time. With 0 it returns without giving way to the event
  // loop.
  for (let i = 0; i < count; i++) await new Promise((resolve) => setImmediate(resolve));
}
