/**
 * What is entered on a screen and not saved yet. A screen says what that is, and has all that its user expects:
 *
 *   readonly unsaved = new UnsavedWork(this, {
 *     entered: () => ({ goods: this.goods.kept, header: this.form.values }),
 *     isMissed: () => this.goods.entered.length > 0,
 *   });
 *
 *   async initPanel() {
 *     const kept = this.unsaved.takeUp();
 *     this.goods = new Goods(items, { placesOf, onChange: this.unsaved.keep });
 *     if (kept) this.goods.restore(kept.goods);
 *     …
 *   }
 *   onBackButtonTap = (): Promise<boolean> => this.unsaved.stays();
 *
 * With `enableRuntime: true` in its declaration the screen comes back after a killed app, for the same user at the same customer, with what
 * was entered and what supervisors have allowed for it. `confirmDocument` sees to it that nothing comes back of what was saved. Nobody throws
 * it away by a slip.
 */
import type { ScreenController } from '../core/screens/ScreenController.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import type { Held } from '../ui/access-card/Approvals.ts';
import type { UserAsker } from '../ui/asking/UserAsker.ts';
import { dropPicturesIn } from './pictures.ts';

/** One without an `asker` has nothing that a supervisor could allow. */
export type AskingScreen = ScreenController & { readonly asker?: UserAsker };

interface Work<Entered> {
  /** As plain data, without anything that can be computed. */
  entered: () => Entered;
  /** Whether he would have to enter something again. Unless said otherwise, whatever he has changed is missed. */
  isMissed?: (isChanged: boolean) => boolean;
  /** What he is asked before it is thrown away, where "Leave without saving?" does not say enough. */
  question?: () => string;
}

export class UnsavedWork<Entered extends object> {
  readonly #screen: AskingScreen;
  readonly #work: Work<Entered>;
  #isChanged = false;

  constructor(screen: AskingScreen, work: Work<Entered>) {
    this.#screen = screen;
    this.#work = work;
  }

  /** What a killed app has left of it. What was allowed then is not asked again. Called once, in `initPanel`. */
  takeUp(): Entered | undefined {
    const { core, runtime } = this.#screen;
    const kept = keptIn<Entered>(runtime?.d ?? {});
    const approvals = this.#screen.asker?.approvals;
    approvals?.restore(kept.approvals);
    if (approvals) approvals.onChange = () => core.addRuntime(this.#screen, 'approvals', approvals.held);
    this.#isChanged = kept.entered !== undefined;
    return kept.entered;
  }

  /** Called with each change. What a screen fills in while it opens nobody has entered: it does so again the next time. */
  readonly keep = (): void => {
    const { core } = this.#screen;
    if (!core.panels.includes(this.#screen)) return;
    this.#isChanged = true;
    core.addRuntime(this.#screen, 'entered', this.#work.entered());
  };

  /**
   * For what is entered in thousands of places, such as the items on all shelves of a shop: each is kept under a key of its own, and is found in
   * `parts` after a killed app.
   */
  readonly keepPart = (key: string, part: object | undefined): void => {
    const { core } = this.#screen;
    if (!core.panels.includes(this.#screen)) return;
    this.#isChanged = true;
    core.addRuntime(this.#screen, key, part);
  };
  get parts(): Readonly<Record<string, object>> {
    const { approvals: _, entered: __, ...parts } = this.#screen.runtime?.d ?? {};
    return parts;
  }

  /**
   * For a screen that stays open: called in the transaction that saves the work, so that a killed app does not bring back what would be
   * saved a second time, nor what was allowed for it. The screen says with `keep` what is entered now.
   */
  readonly saved = (tx: Pick<Transaction, 'setSetting'>): void => {
    const { runtime } = this.#screen.core.screens;
    for (const key of ['entered', 'approvals']) runtime.drop(tx, this.#screen, key);
  };

  /** For a screen that stays open as well: what was entered is given up there, or has gone another way. */
  clear(): void {
    this.#isChanged = false;
    this.#screen.core.addRuntime(this.#screen, 'entered', undefined);
  }

  /** Nothing can come of it any more, such as of changes to a document that the company has got meanwhile. */
  async forget(): Promise<void> {
    const { app, core, runtime } = this.#screen;
    const left = { ...runtime?.d };
    core.screens.runtime.closed(this.#screen);
    await dropPicturesIn(app, left);
  }

  /** Whether it may be thrown away. */
  async mayGiveUp(): Promise<boolean> {
    const { isMissed = (isChanged) => isChanged, question = () => 'cancelOrder' } = this.#work;
    return !isMissed(this.#isChanged) || (await this.#screen.core.showConfirmMessage(question())) === true;
  }

  /**
   * For `refreshPanel`: another document that is opened on the screen of this one takes its place, unless he stays. So nobody takes the one for
   * the other. `nameOf` tells them apart.
   */
  async giveWay<Config extends object>(config: Config, nameOf: (config: Config) => unknown): Promise<void> {
    const [asked, open] = [config, this.#screen.config as Config].map((one) => JSON.stringify(nameOf(one)));
    if (asked !== open && (await this.mayGiveUp())) await this.#screen.openAnew(config);
  }

  /** For the back key: whether he stays after all. Who leaves an inner page loses nothing. */
  async stays(): Promise<boolean> {
    return this.#screen.containerList.length === 0 && !(await this.mayGiveUp());
  }
}

interface Kept<Entered> {
  entered?: Entered | undefined;
  approvals?: Held | undefined;
}

/** In earlier versions the approvals stood within the rest, and that of payments and vouchers had another name. */
function keptIn<Entered>(d: Record<string, object>): Kept<Entered> {
  const { approvals, entered, unsaved } = d as Kept<Entered> & { unsaved?: Kept<Entered> };
  const before = unsaved ?? (entered as Kept<Entered> | undefined);
  return {
    entered: entered ?? unsaved?.entered ?? (unsaved as Entered | undefined),
    approvals: approvals ?? before?.approvals,
  };
}
