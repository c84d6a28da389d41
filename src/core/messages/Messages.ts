/** Notices, questions, pick lists and the busy mask: how the app speaks to its user. Each is one call that is awaited. */
import type { App } from '../../app.ts';
import type { RecordStore } from '../../data/RecordStore.ts';
import type { IconName } from '../../kit/icon.ts';
import type { ScreenController } from '../screens/ScreenController.ts';
import type { DialogConfig } from '../screens/ScreenStack.ts';
import type { NewMessageBoxAnswer, NewMessageBoxOptions } from './core-newmessagebox.ts';

// What several features say: a file for each subject.
import.meta.glob('./texts/*.ts', { eager: true });

export interface NoticeOptions {
  /** Another message that tells why, with the same parameters. It takes the place of the words that this one brings itself. */
  because?: string;
}

/** Something that is asked with a question, and turned by a tap. Whoever asks reads it when the question is answered. */
export interface Choice {
  text: string;
  isOn: boolean;
}

export interface ConfirmOptions extends NoticeOptions {
  /** Stands between the words and the keys. */
  choice?: Choice | undefined;
  /** The keys offered; yes and no unless said otherwise. */
  yes?: boolean;
  no?: boolean;
  getServerTime?: boolean;
  dataSync?: boolean;
  /** Captions in place of those that the message brings. */
  yesText?: string;
  noText?: string;
  isError?: boolean;
}

export interface MessageBoxConfig extends DialogConfig, ConfirmOptions {
  key: string;
  params: readonly unknown[];
  ok?: boolean;
}

export type MessageAnswer = 'yes' | 'no' | 'ok' | 'getServerTime' | 'dataSync';

/** A field, or what the columns of a text in all languages begin with: "CustomerDesc" for `CustomerDescLan1` to 4. */
type Shown<Row> =
  (keyof Row & string) | { [Name in keyof Row]: Name extends `${infer Text}Lan1` ? Text : never }[keyof Row];

export interface MenuListOptions<Row extends object, Field extends keyof Row & string = keyof Row & string> {
  /** On a wide screen the list opens beside this element. */
  anchor?: Element | undefined;
  rows: readonly Row[] | RecordStore<Row>;
  /** The value chosen now, or the list of those that are. */
  value?: unknown;
  valueField: Field;
  displayField: Shown<Row>;
  title?: string;
  /** A second line for a record, such as its number. It is searched as well. */
  more?(row: Row): string | null;
  /** The codes by which a scan finds a record. */
  barcodes?(row: Row): readonly (string | null)[];
}

/** Several records may be chosen; the answer is the list of their values, empty for none. */
export interface CheckListOptions<Row extends object, Field extends keyof Row & string>
  extends MenuListOptions<Row, Field> {
  value?: readonly Row[Field][];
  isMultiSelection: true;
}

export interface MenuListConfig extends DialogConfig {
  rows: readonly object[];
  value?: unknown;
  valueField: string;
  displayField: string;
  title?: string;
  isMultiSelection?: boolean;
  more?(row: object): string | null;
  barcodes?(row: object): readonly (string | null)[];
}

/** The limits are checked when the user confirms. */
export interface InputOptions {
  value?: string | number;
  /** A text unless said otherwise. Whatever is asked, it is answered as a text. */
  inputType?: 'text' | 'String' | 'number' | 'Integer' | 'Decimal';
  inputMaxVal?: number;
  inputMinVal?: number;
  inputMaxLength?: number;
  inputMinLength?: number;
  inputLabelText?: string;
  inputIsBarcodeFill?: boolean;
}

export interface BusyOptions {
  /** The parameters of the text. A number that comes first is shown as the percentage done. */
  params?: readonly unknown[];
  /** Offers a way to stop the work. */
  abort?: () => void;
  /** What longer work consists of, in its order. The work tells by `mask.stepAtHand` where it is. */
  steps?: readonly WorkStep[];
}

export interface WorkStep {
  name: string;
  icon: IconName;
}

export interface Mask {
  /** The work as a whole; `key` tells what is done of it just now. */
  readonly title: string;
  key: string;
  params: readonly unknown[];
  abort?: (() => void) | undefined;
  /** The user has stopped it, and it ends as soon as it can. */
  isStopping: boolean;
  steps: readonly WorkStep[];
  /** The place of the step that is done now. */
  stepAtHand: number;
  /** The dialogs that it covers. */
  dialogs: readonly ScreenController[];
}

/** How far the work is, where it says so. */
export const percentDone = ({ params: [first] }: Mask): number | undefined =>
  typeof first === 'number' ? first : undefined;

/** Notices and questions do no work of their own: a tap closes them. */
const isMessage = (dialog: ScreenController): boolean => dialog.type === 'messagebox';

export class Messages {
  #app: App;
  /** The masks of the works that run now; the latest is shown. Each comes and goes with its work: nothing else makes one. */
  #masks: Mask[] = [];
  /** What was done last, in words. Each time it is another object, also with the same words. */
  told: { readonly text: string; readonly more: string | undefined } | undefined;
  /** Notices that the user has not closed yet. */
  #notices = new Map<string, { config: MessageBoxConfig; closed: Promise<void> }>();

  constructor(app: App) {
    this.#app = app;
  }

  /**
   * What covers the app now. No mask lies above a notice or a question, whichever came first: they need none, and the work may
   * wait for their answer.
   */
  get mask(): Mask | undefined {
    const top = this.#app.core.getActiveModal();
    return top && isMessage(top) ? undefined : this.work;
  }

  /** Some work covers the app, or did so until it asked its user something. */
  get isWorking(): boolean {
    return this.#masks.length > 0;
  }

  /** The mask of the work that the user waits for, also while a message lies above it. Not that of a dialog's opener. */
  get work(): Mask | undefined {
    const mask = this.#masks.at(-1);
    const others = this.#app.core.modalPanels.filter((dialog) => !isMessage(dialog));
    return mask && others.every((dialog) => mask.dialogs.includes(dialog)) ? mask : undefined;
  }

  /** A notice that is still open is not put above itself, but above all that has opened since. */
  showMessage(key: string, params: readonly unknown[] = [], options: NoticeOptions = {}): Promise<void> {
    const id = [key, ...params].join('\n');
    const open = this.#notices.get(id);
    if (open) {
      this.#app.core.screens.raise(open.config);
      return open.closed;
    }
    const config: MessageBoxConfig = { key, params, ok: true, ...options };
    const closed = this.#ask(config)
      .then(() => {})
      .finally(() => this.#notices.delete(id));
    this.#notices.set(id, { config, closed });
    return closed;
  }

  tell(key: string, params: readonly unknown[] = []): void {
    const { core } = this.#app;
    this.told = { text: core.getText(key, params), more: core.locale.getMore(key, params) };
    core.redraw();
  }

  forgetTold(): void {
    this.told = undefined;
  }

  async showConfirmMessage(
    key: string,
    params: readonly unknown[] = [],
    options: ConfirmOptions = {},
  ): Promise<boolean | undefined> {
    const answer = await this.#ask({ key, params, yes: true, no: true, ...options });
    return answer === undefined ? undefined : answer !== 'no';
  }

  #ask(config: MessageBoxConfig): Promise<MessageAnswer | undefined> {
    return this.#app.core.addPanelModal('core-messagebox', config);
  }

  showMenuList<Row extends object, Field extends keyof Row & string>(
    options: CheckListOptions<Row, Field>,
  ): Promise<Row[Field][] | undefined>;
  showMenuList<Row extends object>(options: MenuListOptions<Row>): Promise<Row | undefined>;
  showMenuList<Row extends object>({ anchor, rows, ...shown }: MenuListOptions<Row>): Promise<unknown> {
    const config: MenuListConfig = {
      ...shown,
      rows: 'rows' in rows ? rows.rows : rows,
      dom: anchor,
      hideOnTap: true,
    };
    return this.#app.core.addPanelModal('core-menulist', config);
  }

  showInput(key: string, options: InputOptions = {}) {
    return this.#app.core.addPanelModal('core-textinput', { key, ...options });
  }

  showNewMessageBox<Data extends object>(options: NewMessageBoxOptions<Data>) {
    const asked = this.#app.core.addPanelModal('core-newmessagebox', options);
    return asked as Promise<NewMessageBoxAnswer<Data> | undefined>;
  }

  async busy<Result>(
    key: string,
    work: (mask: Mask) => Promise<Result>,
    { params = [], ...options }: BusyOptions = {},
  ): Promise<Result> {
    const mask = this.#cover(key, params, options);
    try {
      return await work(mask);
    } finally {
      this.#uncover(mask);
    }
  }

  setMask(key: string, params: readonly unknown[] = []): void {
    Object.assign(this.#masks.at(-1) ?? {}, { key, params });
    this.#app.core.redraw();
  }

  #cover(key: string, params: readonly unknown[], { abort, steps = [] }: BusyOptions = {}): Mask {
    const dialogs = this.#app.core.modalPanels;
    const mask: Mask = { title: key, key, params, abort, isStopping: false, steps, stepAtHand: 0, dialogs };
    this.#masks = [...this.#masks, mask];
    this.#app.core.redraw();
    return mask;
  }

  #uncover(mask: Mask): void {
    this.#masks = this.#masks.filter((other) => other !== mask);
    this.#app.core.screens.tellInSight();
    this.#app.core.redraw();
  }

  /** An error that nobody expected: kept for the company's engineers, and told to the user in plain words. */
  async reportDefect(error: unknown): Promise<void> {
    this.logDefect(error);
    // Telling may fail as well, and that is not worth another try.
    await this.showMessage(this.wordsFor(error)).catch(console.error);
  }

  /** The message for an error. Some name the one that helps, such as that the device is full. */
  wordsFor(error: unknown): string {
    const message = error instanceof Error ? error.message : '';
    return this.#app.core.locale.findText(message) === undefined ? 'UnexpectedError' : message;
  }

  /** Notes an error of which nobody can say whether they matter to the user. */
  logDefect(error: unknown): void {
    console.error(error);
    const { name, message, stack } = error instanceof Error ? error : new Error(String(error));
    this.#app.sync.insertSyncException({
      HHExceptionFunction: this.#app.core.activePanel?.panelCode ?? 'init',
      HHExceptionMessage: `${name}: ${message}`,
      HHExceptionTrack: stack ?? '',
    });
  }
}
