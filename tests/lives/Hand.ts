/** A user who gets on: what he finds on a screen he enters, what he is asked he agrees to, and a supervisor allows him what he may not do. */
import type { TestApp } from '../app.ts';
import type { Random } from '../faults/random.ts';
import { quiet } from '../quiet.ts';

/** With what it goes on, the first that there is. */
const FORWARD = ['yes', 'ok', 'OK', 'Ok', 'done', 'Confirm', 'confirmButton', 'Next', 'Save', 'New'] as const;
/** So few goods that each document wants what others have taken: in batches, by weight, by numbers, and simple ones. */
const GOODS = [
  'Still water 600 ml',
  'Orange juice 1 L',
  'Fresh milk 200 ml',
  'White cheese',
  'Hot and cold dispenser',
];
const BACK = ['no', 'cancel', 'Cancel', 'close', 'skip', 'ok', 'backButton'] as const;
const KEYPADS = ['tolka-unitquantity', 'tolka-numberpad'];

export class Hand {
  readonly #t: TestApp;
  readonly #random: Random;
  readonly #tell: (step: string) => void;

  constructor(t: TestApp, random: Random, tell: (step: string) => void) {
    this.#t = t;
    this.#random = random;
    this.#tell = tell;
  }

  get #live(): HTMLElement[] {
    return this.#t.keyed.filter((one) => !one.closest(':disabled, [aria-disabled=true]'));
  }
  get #dialog() {
    return this.#t.app.core.getActiveModal();
  }

  async press(key: string): Promise<boolean> {
    const all = this.#live.filter((one) => one.getAttribute('key') === key);
    if (all.length === 0) return false;
    await this.#t.wait(3000);
    const element = this.#random.pick(all);
    const text = element.textContent?.replace(/\s+/g, ' ').trim().slice(0, 40);
    this.#tell(`  ${this.#t.message() ?? this.#dialog?.panelCode ?? ''} ${key} "${text}"`);
    element.click();
    await quiet();
    return true;
  }

  /** Presses what there is of these keys, one after another, and answers what each of them asks. */
  async enter(keys: readonly string[]): Promise<void> {
    for (const key of keys) {
      const isList = key === 'item' && this.#live.some((one) => one.getAttribute('key') === 'searchtext');
      if (isList) await this.#t.type('searchtext', this.#random.pick(GOODS));
      const isThere = await this.press(key);
      if (isList && !isThere) await this.#t.type('searchtext', '');
      if (!isThere && !(isList && (await this.press(key)))) continue;
      await this.#type();
      if (this.#dialog?.panelCode === 'core-menulist') await this.goOn();
    }
  }

  /** A quantity or an amount, where a keypad has opened. */
  async #type(): Promise<void> {
    if (!this.#live.some((one) => one.getAttribute('key') === '7')) return;
    for (let digits = 1 + this.#random.below(2); digits > 0; digits--)
      await this.press(String(1 + this.#random.below(9)));
    await this.press('ok');
  }

  /** Whatever leads on from here. False where nothing does. */
  async goOn(): Promise<boolean> {
    const dialog = this.#dialog;
    if (dialog?.type === 'accesscard') {
      const operation = (dialog.config as { ACTransCode: string }).ACTransCode;
      this.#tell(`  a supervisor allows ${operation}`);
      await this.#t.approve(operation);
      return true;
    }
    if (dialog?.panelCode === 'core-menulist') {
      const options = this.#live.filter((one) => one.matches('[role=option]'));
      if (options.length > 0) return this.press(this.#random.pick(options).getAttribute('key')!);
    }
    const reasons = this.#live.filter((one) => one.getAttribute('key')?.startsWith('reason_'));
    if (reasons.length > 0 && !reasons.some((one) => one.matches('[aria-checked=true]')))
      return this.press(this.#random.pick(reasons).getAttribute('key')!);
    if (dialog && KEYPADS.includes(dialog.panelCode)) await this.#type();
    for (const key of FORWARD) if (await this.press(key)) return true;
    return false;
  }

  /** Goes on until the screen has closed; the same notice twice is an end as well. */
  async finish(): Promise<void> {
    const { core } = this.#t.app;
    const screen = core.activePanel;
    const read = new Set<string>();
    for (let steps = 0; steps < 25 && core.activePanel === screen; steps++) {
      const message = this.#t.message();
      const isNotice = message !== undefined && !this.#live.some((one) => one.getAttribute('key') === 'yes');
      if (isNotice && read.has(message)) break;
      if (isNotice) read.add(message);
      if (!(await this.goOn())) break;
    }
    await this.answer();
  }

  /** Gives up what is asked, so that the screen itself is in sight. */
  async answer(): Promise<void> {
    for (let steps = 0; this.#dialog; steps++) {
      if (steps > 12) this.#dialog.close();
      else if (!(await this.#pressFirst(BACK))) this.#dialog?.close();
      await quiet();
    }
  }

  async #pressFirst(keys: readonly string[]): Promise<boolean> {
    for (const key of keys) if (await this.press(key)) return true;
    return false;
  }

  /** Says yes to whatever is asked, until nothing is. */
  async agree(): Promise<void> {
    for (let steps = 0; this.#dialog && steps < 12; steps++) if (!(await this.goOn())) break;
    await this.answer();
  }
}
