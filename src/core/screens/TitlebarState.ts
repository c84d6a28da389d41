/**
 * The title bar of the active screen: what it shows, its search, and what its buttons do. Buttons that the shell does
 * not know go to the screen's `onTitlebarButtonTap`.
 */
import type { App } from '../../app.ts';
import type { ScreenController } from './ScreenController.ts';
import type { Titlebar } from './screen.ts';

export interface TitlebarButton {
  key: string;
  /** For people who cannot see the icon, and for keys that have none. */
  label: string;
  /** The number on the icon. */
  badge?: string;
}

/** A finding in the result panel of the title bar's search. */
export interface SearchHit {
  key: string;
  name: string;
  meta?: string;
  end?: string;
}

export class TitlebarState {
  /** The search that is open: the live filter of the screen's own list, or the panel with results. */
  search: 'filter' | 'results' | undefined;
  searchText = '';
  hits: SearchHit[] | undefined;

  #app: App;

  constructor(app: App) {
    this.#app = app;
  }

  get searchIsActive(): boolean {
    return this.search !== undefined;
  }

  /** Gives the active screen another title bar. */
  set(titlebar: Titlebar | undefined): void {
    const screen = this.#app.core.activePanel;
    if (screen && titlebar) screen.titlebar = titlebar;
    this.#app.core.redraw();
  }

  title(screen: ScreenController): string {
    const title = screen.titlebar?.title;
    if (title === undefined) return '';
    const { locale } = this.#app.core;
    const ofFeature =
      typeof title === 'string' ? locale.findText((screen.featureCode ?? '') + title) : undefined;
    return ofFeature ?? screen.text(title);
  }

  hasBack(screen: ScreenController): boolean {
    return !screen.titlebar?.hideBack && !screen.titlebar?.hideTitlebar;
  }

  /** The option buttons in the order in which they are read; the menu, or what takes its place, comes last. */
  buttons(screen: ScreenController): TitlebarButton[] {
    const bar = screen.titlebar ?? {};
    const isSupervisor = this.#app.core.hhType === 'KySupervisor';
    const buttons: TitlebarButton[] = [];
    const add = (key: string, badge?: string): void => {
      buttons.push({ key, label: screen.text(key), ...(badge === undefined ? {} : { badge }) });
    };
    if (bar.option3 && !bar.hideRefreshCls && (isSupervisor || bar.option3 !== 'refresh')) {
      if (bar.smartFilterActiveCls) add('smartFilter', '0');
      else add(bar.option3);
    }
    if (bar.option2 && !bar.hideBarcodeCls) add(bar.option2);
    if (bar.hideMenuCls) return buttons;
    if (bar.option1) add(bar.option1);
    else if (!bar.hideSetting) add('options');
    return buttons;
  }

  onButtonTap(key: string): unknown {
    const { core, device, menu } = this.#app;
    switch (key) {
      case 'options':
        return menu.setMenuWidth(1);
      case 'titlebarSearch':
        this.search = 'filter';
        return undefined;
      case 'search':
        this.search = 'results';
        return undefined;
      case 'barcode':
        return device.showBarcodeScanner();
      default:
        return core.activePanel?.onTitlebarButtonTap?.(key);
    }
  }

  /** The back key of the title bar and of the device: the search, the screen itself, its pages, then the screen stack. */
  async onBackButtonTap(): Promise<void> {
    const { core, menu } = this.#app;
    if (menu.isShown) return menu.setMenuWidth(0);
    const screen = core.activePanel;
    if (core.getActiveModal() || !screen || !this.hasBack(screen)) return;
    if (this.searchIsActive) return this.endSearch();
    if (await this.#isDealtWith(screen)) return;
    core.removePanel(screen);
  }

  /** The back key in the title bar of a dialog that covers the app. */
  async onDialogBackTap(dialog: ScreenController): Promise<void> {
    if (!(await this.#isDealtWith(dialog))) this.#app.core.closeModal(dialog);
  }

  async #isDealtWith(screen: ScreenController): Promise<boolean> {
    return Boolean(await screen.onBackButtonTap?.()) || screen.closePage();
  }

  onSearchChange(text: string): unknown {
    this.searchText = text;
    const screen = this.#app.core.activePanel;
    if (this.search === 'filter') return screen?.geTitlebarSearchData?.(text);
    this.hits = text === '' ? undefined : screen?.getSearchData?.(text);
    return undefined;
  }

  onHitTap(key: string): unknown {
    this.endSearch();
    return this.#app.core.activePanel?.onSearch?.(key);
  }

  endSearch(): void {
    if (!this.search) return;
    const { search, searchText } = this;
    this.search = undefined;
    this.searchText = '';
    this.hits = undefined;
    if (search === 'filter' && searchText !== '') this.#app.core.activePanel?.geTitlebarSearchData?.('');
    this.#app.core.redraw();
  }
}
