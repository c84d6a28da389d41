/**
 * One record of a list, such as a note or a task, filled in on a page of its own. What is typed outlives a killed app, and nobody leaves it by a
 * slip. The declaration of the screen says `enableRuntime: true`.
 *
 *   readonly editor = new FormPage<Note>(this);
 *
 *   initPanel() {
 *     const kept = this.editor.takeUp();
 *     this.openPage({ name: 'notes' });
 *     if (kept) this.#edit(kept.before, kept.typed);
 *   }
 *   #edit(note: Note, typed?: Note) {
 *     this.editor.open({ name: 'note' }, new Form(this, fields, note, typed));
 *   }
 *   async #save() {
 *     // A new record, which gets its number in the transaction, says there that it is saved: `this.editor.saved(tx)`.
 *     if (await saveNote(this.editor.form!.values)) await this.editor.close();
 *   }
 */
import type { Page } from '../core/screens/ScreenController.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import type { KeyTap, LabelChange } from '../kit/label.ts';
import type { Form } from '../ui/form/Form.ts';
import { dropPicturesIn } from './pictures.ts';
import { type AskingScreen, UnsavedWork } from './UnsavedWork.ts';

export class FormPage<Values extends object> {
  /** What is being filled in. */
  form: Form<Values> | undefined;
  readonly #screen: AskingScreen;
  readonly #unsaved: UnsavedWork<{ before?: Values | undefined; typed?: Values | undefined }>;

  constructor(screen: AskingScreen) {
    this.#screen = screen;
    this.#unsaved = new UnsavedWork(screen, {
      entered: () => ({ before: this.form?.before, typed: this.form?.values }),
      isMissed: () => this.form?.isChanged === true,
      question: () => 'cancelInvoice',
    });
  }

  /** What a killed app has left. Called once, in `initPanel`. */
  takeUp(): { before: Values; typed: Values } | undefined {
    const { before, typed } = this.#unsaved.takeUp() ?? {};
    return before && typed && { before, typed };
  }

  open(page: Page, form: Form<Values>): void {
    this.form = form;
    this.#screen.openPage({ ...page, confirmContainer: () => this.#mayLeave() });
  }

  async #mayLeave(): Promise<boolean> {
    if (!(await this.#unsaved.mayGiveUp())) return false;
    const left = this.form?.values ?? {};
    this.#forget();
    await dropPicturesIn(this.#screen.app, left);
    return true;
  }

  #forget(): void {
    this.form = undefined;
    this.keep();
  }

  /** Called when a value was set in another way than through its field. */
  readonly keep = (): void => this.#unsaved.keep();

  /** Called in the transaction that saves it: see `UnsavedWork`. */
  readonly saved = (tx: Pick<Transaction, 'setSetting'>): void => this.#unsaved.saved(tx);

  readonly onChange = (change: LabelChange): void => {
    this.form?.onChange(change);
    this.keep();
  };

  readonly onTap = async (tap: KeyTap): Promise<void> => {
    await this.form?.onTap(tap);
    this.keep();
  };

  /** It is saved: there is nothing to come back to. */
  async close(): Promise<void> {
    this.#forget();
    await this.#screen.closePage();
  }
}
