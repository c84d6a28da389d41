/** Notices, questions, pick lists and the busy mask: how the app speaks to its user. Each is one call that is awaited. */
import type { App } from '../../app.ts';
import type { RecordStore } from '../../data/RecordStore.ts';
import type { DialogConfig } from '../screens/ScreenStack.ts';

export interface ConfirmOptions {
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

export interface MenuListOptions<Row extends object> {
  /** On a wide screen the list opens beside this element. */
  anchor?: Element;
  rows: readonly Row[] | RecordStore<Row>;
  /** The value chosen now. */
  value?: unknown;
  valueField: keyof Row & string;
  displayField: keyof Row & string;
  title?: string;
}

export interface MenuListConfig extends DialogConfig {
  rows: readonly object[];
  value: unknown;
  valueField: string;
  displayField: string;
  title?: string;
}

export interface InputOptions {
  value?: string;
  inputType?: 'text' | 'number' | 'password';
  inputMaxVal?: number;
  inputMinVal?: number;
  inputMaxLength?: number;
  inputMinLength?: number;
  inputLabelText?: string;
  inputIsBarcodeFill?: boolean;
}

export interface NewMessageBoxOptions<Data extends object> {
  LabelData: Data;
  /** The name of the template that the box shows. */
  tplMessage: string;
  cancelAutoRemove?: boolean;
  hideOnMaskTap?: boolean;
  _IsAttachment?: boolean;
}

export interface BusyOptions {
  params?: readonly unknown[];
  /** Offers a way to stop the work. */
  abort?: () => void;
}

export interface Mask {
  key: string;
  params: readonly unknown[];
  abort?: (() => void) | undefined;
}

export class Messages {
  #app: App;
  /** The works that cover the app now; the text of the latest is shown. */
  #masks: Mask[] = [];

  constructor(app: App) {
    this.#app = app;
  }

  get mask(): Mask | undefined {
    return this.#masks.at(-1);
  }

  async showMessage(key: string, params: readonly unknown[] = []): Promise<void> {
    await this.#ask({ key, params, ok: true, yes: false, no: false });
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
    return this.#app.core.addPanelModal<MessageAnswer>('core-messagebox', config);
  }

  async showMenuList<Row extends object>(options: MenuListOptions<Row>): Promise<Row | undefined> {
    const { anchor, rows, value, valueField, displayField, title } = options;
    const config: MenuListConfig = {
      rows: 'rows' in rows ? rows.rows : rows,
      value,
      valueField,
      displayField,
      hideOnTap: true,
      ...(title === undefined ? {} : { title }),
      ...(anchor ? { dom: anchor } : {}),
    };
    return this.#app.core.addPanelModal<Row>('core-menulist', config);
  }

  showInput(key: string, options: InputOptions = {}): Promise<string | undefined> {
    return this.#app.core.addPanelModal<string>('core-textinput', { key, ...options });
  }

  showNewMessageBox<Data extends object>(
    options: NewMessageBoxOptions<Data>,
  ): Promise<{ key: string; data: Data } | undefined> {
    return this.#app.core.addPanelModal('core-newmessagebox', options);
  }

  async busy<Result>(
    key: string,
    work: () => Promise<Result>,
    { params = [], abort }: BusyOptions = {},
  ): Promise<Result> {
    const mask: Mask = { key, params, abort };
    this.#masks = [...this.#masks, mask];
    this.#app.core.redraw();
    try {
      return await work();
    } finally {
      this.#masks = this.#masks.filter((other) => other !== mask);
      this.#app.core.redraw();
    }
  }

  setMask(mode: boolean | 'gps', key = mode === 'gps' ? 'gps' : '', params: readonly unknown[] = []): void {
    const running = this.mask;
    if (!mode) this.#masks = [];
    else if (running) Object.assign(running, { key, params });
    else this.#masks = [{ key, params }];
    this.#app.core.redraw();
  }

  /** An error that nobody expected: kept for the company's engineers, and told to the user in plain words. */
  reportDefect(error: unknown): void {
    console.error(error);
    const { name, message, stack } = error instanceof Error ? error : new Error(String(error));
    this.#app.sync.insertSyncException({
      HHExceptionFunction: this.#app.core.activePanel?.panelCode ?? 'init',
      HHExceptionMessage: `${name}: ${message}`,
      HHExceptionTrack: stack ?? '',
    });
    void this.showMessage('UnexpectedError');
  }
}
