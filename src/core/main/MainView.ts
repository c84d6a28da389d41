/**
 * Draws the app: the open screens, of which one is seen, and above them the dialogs, the menu and the busy mask, each
 * in an element of its own. What was opened last lies on top.
 */
import { html, nothing, render, type TemplateResult } from 'lit';
import type { App } from '../../app.ts';
import { blank } from '../../kit/parts.ts';
import { menuView } from '../menu/MenuView.ts';
import type { ScreenController } from '../screens/ScreenController.ts';
import type { DialogConfig } from '../screens/ScreenStack.ts';
import { dialogView, maskView } from './layers.ts';
import { placeBeside } from './placeBeside.ts';
import { titlebarView } from './titlebarView.ts';

/** Draws into the element now, and again whenever the core asks for it, at most once a frame. */
export function drawApp(app: App, element: HTMLElement): void {
  const view = new MainView(app, element);
  let isWaiting = false;
  app.core.onRedraw(() => {
    if (isWaiting) return;
    isWaiting = true;
    requestAnimationFrame(() => {
      isWaiting = false;
      view.draw();
    });
  });
  view.draw();
}

/** What can lie above the screens: dialogs, and by its name what there is once. */
type Layer = ScreenController | 'menu' | 'mask';

class MainView {
  #app: App;
  #root: HTMLElement;
  #screens = new Map<ScreenController, HTMLElement>();
  #layers = new Map<Layer, HTMLElement>();
  /** What had the focus when a layer came over it. */
  #focused = new WeakMap<HTMLElement, Element | null>();
  #failed = new WeakSet<ScreenController>();
  /** Where the user was at the last drawing. */
  #top: Element | undefined;
  /** Fields that have had the focus which they ask for. */
  #served = new WeakSet<Element>();

  constructor(app: App, root: HTMLElement) {
    this.#app = app;
    this.#root = root;
    // Another window may have been spoken of here.
    root.replaceChildren();
    root.classList.add('app');
    root.classList.toggle('desktop', app.core.deviceType === 'Desktop');
    // Forms are only there for what the browser knows of them; nothing is ever sent by one.
    root.addEventListener('submit', (event) => event.preventDefault());
    // A click on nothing in particular leaves the keyboard with the app.
    root.tabIndex = -1;
    root.addEventListener('keydown', (event) => this.#onKeydown(event));
  }

  draw(): void {
    const { core, tolka } = this.#app;
    this.#setLanguage(core.LangCode, core.LangDir.toLowerCase());
    this.#root.style.setProperty('--main', tolka.MainColor);
    this.#root.ariaBusy = String(core.screens.isPreparing && !core.messages.mask);
    this.#drawScreens();
    this.#drawLayers();
  }

  /** Only when it changes: each setting makes the browser look at all styles anew. */
  #setLanguage(lang: string, dir: string): void {
    for (const element of [document.documentElement, this.#root]) {
      if (element.lang !== lang) element.lang = lang;
      if (element.dir !== dir) element.dir = dir;
    }
  }

  #drawScreens(): void {
    const { panels, shownPanel } = this.#app.core.screens;
    this.#keep(this.#screens, panels);
    if (!shownPanel) return;
    const element = this.#screens.get(shownPanel) ?? this.#add(this.#screens, shownPanel, 'screen');
    for (const [screen, other] of this.#screens) other.hidden = screen !== shownPanel;
    this.#render(shownPanel, element, (content) => [titlebarView(shownPanel), content]);
  }

  #drawLayers(): void {
    const { core, menu } = this.#app;
    const { modalPanels, shownPanel } = core.screens;
    const showsProgress = (modalPanels.at(-1) ?? shownPanel)?.definition.showsProgress;
    const mask = showsProgress ? undefined : core.messages.mask;
    /** The lowest first. */
    const layers: Layer[] = [
      ...(menu.isShown ? ['menu' as const] : []),
      ...modalPanels,
      ...(mask ? ['mask' as const] : []),
    ];
    const left = this.#keep(this.#layers, layers);

    for (const dialog of modalPanels) {
      const element = this.#layer(dialog);
      const { right, dom } = dialog.config as DialogConfig;
      element.classList.toggle('edge', right !== undefined);
      this.#render(dialog, element, (content) => dialogView(dialog, content));
      if (dom) placeBeside(element, dom);
    }
    if (menu.isShown) render(menuView(menu), this.#layer('menu'), { host: menu });
    if (mask) render(maskView(core, mask), this.#layer('mask'));

    layers.forEach((layer, index) => {
      const element = this.#layer(layer);
      element.style.zIndex = String(index + 1);
      element.inert = index < layers.length - 1;
    });
    for (const element of this.#screens.values()) element.inert = layers.length > 0;
    this.#moveFocus(left);
  }

  /** Draws a screen or dialog. One whose view fails keeps its way back, and is reported once. */
  #render(screen: ScreenController, element: HTMLElement, frame: (content: TemplateResult) => unknown): void {
    try {
      render(frame(screen.view()), element, { host: screen });
    } catch (error) {
      if (!this.#failed.has(screen)) this.#app.core.messages.reportDefect(error);
      this.#failed.add(screen);
      render(frame(failedView(screen)), element, { host: screen });
    }
  }

  #layer(of: Layer): HTMLElement {
    const known = this.#layers.get(of);
    if (known) return known;
    const element = this.#add(this.#layers, of, of === 'mask' ? 'layer busy' : 'layer');
    this.#focused.set(element, document.activeElement);
    element.addEventListener('click', (event) => {
      if (event.target === element) this.#leave(of, 'onMaskTap');
    });
    return element;
  }

  #onKeydown(event: KeyboardEvent): void {
    if (event.key !== 'Escape' || event.isComposing) return;
    const top = [...this.#layers].find(([, { inert }]) => !inert)?.[0];
    if (top) this.#leave(top, 'onEscape');
    else this.#app.core.endSearch();
  }

  #leave(layer: Layer, way: 'onMaskTap' | 'onEscape'): void {
    const { core, menu } = this.#app;
    if (layer === 'menu') core.run(() => menu.setMenuWidth(0));
    else if (layer !== 'mask') core.run(() => core.screens[way](layer));
  }

  /**
   * What asks for the focus gets it when it appears: a field with `autofocus`, else a new layer, so that the keyboard
   * and the voice go on there. Otherwise it returns to where it was before a layer came.
   */
  #moveFocus(before: Element | null | undefined): void {
    const top = [...this.#root.children].findLast(
      (one) => one instanceof HTMLElement && !one.hidden && !one.inert,
    );
    if (!top) return;
    const field = top.querySelector<HTMLElement>('[autofocus]');
    if (field && !this.#served.has(field)) {
      this.#served.add(field);
      field.focus();
    } else if (before instanceof HTMLElement && top.contains(before)) {
      before.focus({ preventScroll: true });
    } else if (top !== this.#top) {
      top.querySelector<HTMLElement>(':scope > [tabindex="-1"]')?.focus();
    }
    this.#top = top;
  }

  #add<Key>(elements: Map<Key, HTMLElement>, key: Key, className: string): HTMLElement {
    const element = document.createElement('div');
    element.className = className;
    elements.set(key, element);
    this.#root.append(element);
    return element;
  }

  /** Removes what is open no more. Answers what had the focus before the lowest of it came. */
  #keep<Key>(elements: Map<Key, HTMLElement>, wanted: readonly Key[]): Element | null | undefined {
    let before: Element | null | undefined;
    for (const [key, element] of elements) {
      if (wanted.includes(key)) continue;
      render(nothing, element);
      element.remove();
      elements.delete(key);
      before ??= this.#focused.get(element);
      this.#focused.delete(element);
    }
    return before;
  }
}

/** In place of a view that fails. Screens are left by their title bar, dialogs here. */
function failedView(screen: ScreenController): TemplateResult {
  const { core } = screen;
  const close = (): void => core.closeModal(screen);
  return html`${blank('stop', screen.text('UnexpectedError'))}
    ${core.modalPanels.includes(screen) ? html`<button class="btn" key="close" @click=${close}>${screen.text('close')}</button>` : nothing}`;
}
