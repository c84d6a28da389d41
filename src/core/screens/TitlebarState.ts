/**
 * The title bars of screens and of dialogs that cover the app: what they show, their search, and what their buttons do.
 * Buttons that the shell does not know go to the screen's `onTitlebarButtonTap`.
 */
import type { App } from '../../app.ts';
import type { Text } from '../../base/translations.ts';
import type { ScreenController } from './ScreenController.ts';
import type { Titlebar } from './screen.ts';

export interface TitlebarButton {
  key: string;
  /** The name for people who cannot see the icon, and for keys that have none. */
  label: string;
  /** The number on the icon. */
  badge: number | string | undefined;
}

/** A finding in the result panel of the title bar's search. */
export interface SearchHit {
  key: string;
  name: string;
  meta?: string;
  end?: string;
}

export interface Search {
  screen: ScreenController;
  /** Narrows the screen's own list, or shows findings to choose from. */
  kind: 'filter' | 'results';
  text: string;
  hits?: SearchHit[] | undefined;
}

export class TitlebarState {
  /** The search that is open. */
  search: Search | undefined;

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
    return title === undefined ? '' : this.#caption(screen, title);
  }

  /** Names of titles and buttons may have a text for the screen's feature: "QUO" and "title" make "QUOtitle". */
  #caption(screen: ScreenController, text: Text | string): string {
    const { locale } = this.#app.core;
    const ofFeature =
      typeof text === 'string' && screen.featureCode && locale.findText(screen.featureCode + text);
    return ofFeature || screen.text(text);
  }

  hasBack(screen: ScreenController): boolean {
    return !screen.titlebar?.hideBack && !screen.titlebar?.hideTitlebar;
  }

  /** The option buttons in the order in which they are read; the menu, or what takes its place, comes last. */
  buttons(screen: ScreenController): TitlebarButton[] {
    const bar = screen.titlebar ?? {};
    const { hhType, modalPanels } = this.#app.core;
    const isSupervisor = hhType === 'KySupervisor';
    const buttons: TitlebarButton[] = [];
    const add = (key: string, badge = bar.badges?.[key]): void => {
      buttons.push({ key, label: this.#caption(screen, key), badge });
    };
    if (bar.option3 && !bar.hideRefreshCls && (isSupervisor || bar.option3 !== 'refresh')) {
      if (bar.smartFilterActiveCls) add('smartFilter', bar.badges?.smartFilter ?? '0');
      else add(bar.option3);
    }
    if (bar.option2 && !bar.hideBarcodeCls) add(bar.option2);
    if (bar.hideMenuCls) return buttons;
    if (bar.option1) add(bar.option1);
    else if (!(bar.hideSetting ?? modalPanels.includes(screen))) add('options');
    return buttons;
  }

  onButtonTap(screen: ScreenController, key: string): unknown {
    const { device, menu } = this.#app;
    switch (key) {
      case 'options':
        return menu.setMenuWidth(1);
      case 'titlebarSearch':
        this.search = { screen, kind: 'filter', text: '' };
        return undefined;
      case 'search':
        this.search = { screen, kind: 'results', text: '' };
        return undefined;
      case 'barcode':
        return device.showBarcodeScanner();
      default:
        return screen.onTitlebarButtonTap?.(key);
    }
  }

  /** The back key of a title bar, and of the device: leaves the search, an inner page, and then the screen. */
  async onBackButtonTap(screen = this.#app.core.activePanel): Promise<void> {
    const { core, menu } = this.#app;
    if (core.screens.isMenuOnTop) return menu.setMenuWidth(0);
    if (!screen) return;
    const top = core.getActiveModal();
    if (top && top.inFootOf === screen) return this.onBackButtonTap(top);
    const isDialog = core.modalPanels.includes(screen);
    if (!isDialog && (top || !this.hasBack(screen))) return;
    if (this.search?.screen === screen) return this.endSearch();
    if ((await screen.onBackButtonTap?.()) || (await screen.closePage())) return;
    if (isDialog) core.closeModal(screen);
    else core.removePanel(screen);
  }

  onSearchChange(text: string): unknown {
    const { search } = this;
    if (!search) return undefined;
    search.text = text;
    if (search.kind === 'filter') return search.screen.geTitlebarSearchData?.(text);
    search.hits = text === '' ? undefined : search.screen.getSearchData?.(text);
    return undefined;
  }

  onHitTap(key: string): unknown {
    const screen = this.search?.screen;
    this.endSearch();
    return screen?.onSearch?.(key);
  }

  endSearch(): void {
    const { search } = this;
    if (!search) return;
    this.search = undefined;
    const { core } = this.#app;
    if (search.kind === 'filter' && search.text !== '')
      core.run(() => search.screen.geTitlebarSearchData?.(''));
    core.redraw();
  }
}
