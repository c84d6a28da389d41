/**
 * The two stacks on which the whole user interface runs: open screens, of which the top one is active, and dialogs
 * above them. Everything is opened by its code: the name of its module, where wanted followed by a configuration, as
 * in `sales-invoice.{featureCode:'QUO'}`. The whole code is the identity of the open screen.
 */
import type { App } from '../../app.ts';
import { Runtime } from './Runtime.ts';
import { findScreen } from './registry.ts';
import { REFUSED, type ScreenController } from './ScreenController.ts';
import type { ScreenConfig, ScreenDefinition } from './screen.ts';
import { TitlebarState } from './TitlebarState.ts';

/** How a dialog lies on the app, besides its own keys. */
export interface DialogConfig extends ScreenConfig {
  /** A tap beside the dialog closes it. */
  hideOnTap?: boolean;
  hideOnMaskTap?: boolean;
  /** On a wide screen: "0px" puts it at the right edge. */
  right?: string | number;
  /** "100%" in both covers the app. */
  width?: string;
  height?: string;
  /** On a wide screen the dialog opens beside this element. */
  dom?: Element;
}

export class ScreenStack {
  panels: readonly ScreenController[] = [];
  modalPanels: readonly ScreenController[] = [];
  /** The screen that is seen. A screen opened silently is active, but not seen until something brings it up. */
  shownPanel: ScreenController | undefined;

  readonly titlebar: TitlebarState;
  readonly runtime: Runtime;

  #app: App;
  #opening = new Set<string>();
  #answers = new Map<ScreenController, (answer: unknown) => void>();

  constructor(app: App) {
    this.#app = app;
    this.titlebar = new TitlebarState(app);
    this.runtime = new Runtime(app);
  }

  get activePanel(): ScreenController | undefined {
    return this.panels.at(-1);
  }

  getViewController(screenType: string): ScreenController | undefined {
    return this.panels.find((screen) => screenTypeOf(screen.panelCode) === screenType);
  }

  async addPanel(code: string, config?: ScreenConfig): Promise<ScreenController | undefined> {
    // A second tap while the screen is still being prepared opens nothing twice.
    if (!code || this.#opening.has(code)) return undefined;
    if (!this.#app.sync.checkIfSyncComplete(code)) return undefined;
    this.titlebar.endSearch();

    const open = this.panels.find((screen) => screen.panelCode === code);
    if (open) {
      await this.#bringUp(open, config ?? (await literalOf(code)));
      return undefined;
    }

    this.#opening.add(code);
    try {
      const screen = await this.#create(code, config ?? (await literalOf(code)));
      if (!screen) return undefined;
      if (this.#isRestricted(screen)) {
        this.#app.core.showMessage('closeOpenPanel');
        return undefined;
      }
      if ((await screen.initPanel?.(screen.config)) === REFUSED) return undefined;
      this.#push(screen, config);
      return screen;
    } finally {
      this.#opening.delete(code);
    }
  }

  /** Closes the top screen, or the given one wherever it lies. */
  removePanel(screen = this.activePanel): void {
    if (!screen || !this.panels.includes(screen)) return;
    const wasTop = screen === this.activePanel;
    this.titlebar.endSearch();
    this.panels = this.panels.filter((other) => other !== screen);
    screen.onRemovePanel?.();
    this.runtime.closed(screen);
    this.runtime.restack(this.panels);

    const top = this.activePanel;
    if (wasTop || screen === this.shownPanel) this.shownPanel = top;
    if (wasTop && top?.onDialogClose) this.#app.core.run(() => top.onDialogClose?.(screen));
    if (this.panels.length === 1) this.#app.data.destoryStores();
    this.#app.menu.refreshMenuOpenState();
    this.#app.core.redraw();
  }

  async addPanelModal<Answer>(code: string, config: ScreenConfig): Promise<Answer | undefined> {
    if (!code) return undefined;
    const type = screenTypeOf(code);
    const open = this.modalPanels.find((dialog) => screenTypeOf(dialog.panelCode) === type);
    const dialog = open ?? (await this.#create(code, config));
    if (!dialog) return undefined;
    if (open) {
      // One dialog of a kind: who opened it before is told that his question will not be answered.
      this.#answer(open, undefined);
      open.config = config;
      open.panelCode = code;
      open.featureCode = config.featureCode;
    }
    if ((await dialog.initPanel?.(config)) === REFUSED) {
      if (open) this.closeModal(open);
      return undefined;
    }
    this.modalPanels = [...this.modalPanels.filter((other) => other !== dialog), dialog];
    dialog.modalIndex = this.modalPanels.length;
    const answer = new Promise<unknown>((resolve) => this.#answers.set(dialog, resolve));
    this.#app.core.redraw();
    return (await answer) as Answer | undefined;
  }

  /** The dialog closes before its opener goes on. */
  closeModal(dialog: ScreenController, answer?: unknown): void {
    if (!this.modalPanels.includes(dialog)) return;
    this.modalPanels = this.modalPanels.filter((other) => other !== dialog);
    dialog.onRemovePanel?.();
    this.#answer(dialog, answer);
    this.#app.core.redraw();
  }

  removePanelModal(): void {
    const top = this.modalPanels.at(-1);
    if (top) this.closeModal(top);
  }

  /** A tap beside the dialog: the dialog may deal with it as with its back key. */
  async onMaskTap(dialog: ScreenController): Promise<void> {
    const { hideOnTap, hideOnMaskTap } = dialog.config as DialogConfig;
    if (!hideOnTap && !hideOnMaskTap) return;
    await this.titlebar.onDialogBackTap(dialog);
  }

  /** Reopens, silently and in their old order, the screens whose unsaved work was kept. */
  async loadRuntime(): Promise<void> {
    for (const { code, config } of this.runtime.toRestore()) {
      await this.addPanel(code, { ...config, silent: true });
    }
  }

  async showHelpPanel(): Promise<void> {
    if (await findScreen('core-help', this.#isDesktop)) await this.addPanelModal('core-help', {});
  }

  onPanelChange(event: string, data: object): void {
    for (const screen of this.panels) {
      if (screen.onPanelChange) this.#app.core.run(() => screen.onPanelChange?.(event, data));
    }
  }

  get #isDesktop(): boolean {
    return this.#app.core.deviceType === 'Desktop';
  }

  async #create(code: string, config: ScreenConfig): Promise<ScreenController | undefined> {
    const definition: ScreenDefinition | undefined = await findScreen(screenTypeOf(code), this.#isDesktop);
    if (!definition) {
      this.#app.core.showMessage('screenNotAvailable');
      return undefined;
    }
    const screen = new definition.controller(this.#app);
    screen.definition = definition;
    screen.panelCode = code;
    screen.config = config;
    screen.parentPanel = this.activePanel;
    screen.titlebar = definition.titlebar;
    screen.featureCode = config.featureCode;
    screen.PanelRestrictioncode ??= config.PanelRestrictioncode;
    return screen;
  }

  #isRestricted(next: ScreenController): boolean {
    const active = this.activePanel;
    if (!active) return false;
    const types = [active.type, next.type];
    if (types.includes('deliverynoteconversion') && types.includes('stocktaking')) return true;
    if (!active.PanelRestrictioncode || active.PanelRestrictioncode !== next.PanelRestrictioncode)
      return false;
    const allowed = active.definition.AllowedPanels;
    if (allowed && !allowed.includes(next.type)) return false;
    // The route list may open a stock request for a customer who is not visited.
    const isOffSiteRequest = next.panelCode.includes('isOffSite') && next.panelCode.includes('CustomerID');
    return !(active.type === 'customerlist' && isOffSiteRequest);
  }

  #push(screen: ScreenController, config: ScreenConfig | undefined): void {
    const { core, menu } = this.#app;
    this.panels = [...this.panels, screen];
    if (!screen.config.silent) {
      this.shownPanel = screen;
      menu.setMenuWidth(0);
    }
    this.runtime.opened(screen, config);
    this.runtime.restack(this.panels);
    menu.refreshMenuOpenState();
    core.redraw();
    if (core.getIntSetting('showHelpNextTime', 1) === 1) void this.showHelpPanel();
  }

  async #bringUp(screen: ScreenController, config: ScreenConfig): Promise<void> {
    this.panels = [...this.panels.filter((other) => other !== screen), screen];
    this.shownPanel = screen;
    this.runtime.restack(this.panels);
    this.#app.menu.setMenuWidth(0);
    this.#app.menu.refreshMenuOpenState();
    this.#app.core.redraw();
    await screen.refreshPanel?.(config);
  }

  #answer(dialog: ScreenController, answer: unknown): void {
    this.#answers.get(dialog)?.(answer);
    this.#answers.delete(dialog);
  }
}

/** The module name at the head of a screen code. */
export function screenTypeOf(code: string): string {
  return code.split('.', 1)[0] ?? '';
}

/** The configuration written into a code: a relaxed literal, read as data and never run. */
async function literalOf(code: string): Promise<ScreenConfig> {
  const literal = code.split('.')[1];
  if (!literal) return {};
  const { default: json5 } = await import('json5');
  return json5.parse(literal);
}
