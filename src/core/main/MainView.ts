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
import { dialogInFootView, dialogView, maskView } from './layers.ts';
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
  /** Dialogs in the place of a foot: they stand in the screen that they belong to. */
  #feet = new Map<ScreenController, HTMLElement>();
  /** What had the focus when a layer came over it. */
  #focused = new WeakMap<HTMLElement, Element | null>();
  #failed = new WeakSet<ScreenController>();
  /** Where the user was at the last drawing. */
  #place: Element | undefined;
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
    root.addEventListener('click', (event) => this.#onClick(event.target as Element));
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
    const foot = this.#drawFoot(shownPanel);
    this.#render(shownPanel, element, (content) => [titlebarView(shownPanel), content, foot]);
    hideFoot(element, foot);
  }

  /** The dialog that has taken the place of this screen's foot. */
  #drawFoot(screen: ScreenController): HTMLElement | typeof nothing {
    const dialog = screen.dialogInFoot;
    if (!dialog) return nothing;
    let element = this.#feet.get(dialog);
    if (!element) {
      element = document.createElement('section');
      element.className = 'foot';
      element.role = 'dialog';
      element.tabIndex = -1;
      this.#feet.set(dialog, element);
      this.#focused.set(element, document.activeElement);
    }
    this.#render(dialog, element, (content) => dialogInFootView(dialog, content));
    element.ariaLabel = nameOf(dialog, element);
    return element;
  }

  #drawLayers(): void {
    const { core, menu } = this.#app;
    const { modalPanels, shownPanel } = core.screens;
    const showsProgress = (modalPanels.at(-1) ?? shownPanel)?.definition.showsProgress;
    const mask = showsProgress ? undefined : core.messages.mask;
    /** The lowest first. */
    const layers: Layer[] = [
      ...(menu.isShown ? ['menu' as const] : []),
      ...modalPanels.filter(({ inFootOf }) => !inFootOf),
      ...(mask ? ['mask' as const] : []),
    ];
    const left = this.#keep(this.#layers, layers) ?? this.#keep(this.#feet, modalPanels);

    for (const dialog of modalPanels) {
      if (dialog.inFootOf) continue;
      const element = this.#layer(dialog);
      const { right, dom } = dialog.config as DialogConfig;
      element.classList.toggle('edge', right !== undefined);
      const foot = this.#drawFoot(dialog);
      this.#render(dialog, element, (content) => dialogView(dialog, content, foot));
      hideFoot(element, foot);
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
    const layer = [...this.#layers].find(([, { inert }]) => !inert)?.[0];
    const top = this.#liveFoot ? this.#app.core.getActiveModal() : layer;
    if (top) this.#leave(top, 'onEscape');
    else this.#app.core.endSearch();
  }

  #leave(layer: Layer, way: 'onMaskTap' | 'onEscape'): void {
    const { core, menu } = this.#app;
    if (layer === 'menu') core.run(() => menu.setMenuWidth(0));
    else if (layer !== 'mask') core.run(() => core.screens[way](layer));
  }

  /** The dialog in the place of a foot, while nothing lies above it. */
  get #liveFoot(): HTMLElement | undefined {
    const dialog = this.#app.core.getActiveModal();
    const foot = dialog && this.#feet.get(dialog);
    return foot?.closest('[inert]') ? undefined : foot;
  }

  /** A tap on a row moves the dialog in the foot there. The keyboard goes on in it, and comes back to that row. */
  #onClick(target: Element): void {
    const row = target.closest('.row');
    const foot = this.#liveFoot;
    if (!row || !foot || foot.contains(row)) return;
    this.#focused.set(foot, row);
    foot.focus({ preventScroll: true });
  }

  /**
   * What asks for the focus gets it when it appears: a field with `autofocus`, else a new dialog, so that the keyboard
   * and the voice go on there. Otherwise it returns to where it was before a dialog came.
   */
  #moveFocus(before: Element | null | undefined): void {
    const top = [...this.#root.children].findLast(
      (one) => one instanceof HTMLElement && !one.hidden && !one.inert,
    );
    if (!top) return;
    const place = this.#liveFoot ?? top;
    const fields = [...top.querySelectorAll<HTMLElement>('[autofocus]')];
    const field = fields.find((one) => !this.#served.has(one));
    for (const one of fields) this.#served.add(one);
    if (field) {
      field.focus();
    } else if (before instanceof HTMLElement && place.contains(before)) {
      if (!place.contains(document.activeElement)) before.focus({ preventScroll: true });
    } else if (place !== this.#place) {
      const dialog =
        place === top ? top.querySelector<HTMLElement>(':scope > [tabindex="-1"]') : this.#liveFoot;
      dialog?.focus({ preventScroll: true });
    }
    this.#place = place;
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

/** What a dialog is called: its title, else the heading that it draws itself. */
function nameOf(dialog: ScreenController, element: HTMLElement): string {
  return (
    dialog.core.screens.titlebar.title(dialog) || (element.querySelector('h2')?.textContent ?? '').trim()
  );
}

/** Hides the screen's own foot while a dialog stands in its place. */
function hideFoot(element: HTMLElement, dialog: unknown): void {
  for (const foot of element.querySelectorAll<HTMLElement>('.screen > .foot')) {
    if (foot !== dialog) foot.hidden = dialog !== nothing;
  }
}

/** In place of a view that fails. Screens are left by their title bar, dialogs here. */
function failedView(screen: ScreenController): TemplateResult {
  const { core } = screen;
  const close = (): void => core.closeModal(screen);
  return html`${blank('stop', screen.text('UnexpectedError'))}
    ${core.modalPanels.includes(screen) ? html`<button class="btn" key="close" @click=${close}>${screen.text('close')}</button>` : nothing}`;
}
