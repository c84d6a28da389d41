/**
 * Draws the app: the open screens, of which one is seen, and above them the dialogs, the menu and the busy mask, each
 * in an element of its own. What was opened last lies on top.
 */
import { nothing, render } from 'lit';
import type { App } from '../../app.ts';
import { menuView } from '../menu/MenuView.ts';
import type { ScreenController } from '../screens/ScreenController.ts';
import type { DialogConfig } from '../screens/ScreenStack.ts';
import { dialogView, maskView } from './layers.ts';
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

class MainView {
  #app: App;
  #root: HTMLElement;
  #screens = new Map<ScreenController, HTMLElement>();
  /** By the dialog, or by the name of what there is once. */
  #layers = new Map<ScreenController | 'menu' | 'mask', HTMLElement>();
  /** What had the focus when a layer came over it. */
  #focused = new Map<HTMLElement, Element | null>();

  constructor(app: App, root: HTMLElement) {
    this.#app = app;
    this.#root = root;
    root.classList.add('app');
    root.classList.toggle('desktop', app.core.deviceType === 'Desktop');
    // Forms are only there for what the browser knows of them; nothing is ever sent by one.
    root.addEventListener('submit', (event) => event.preventDefault());
  }

  draw(): void {
    const { core, tolka } = this.#app;
    this.#root.lang = core.LangCode;
    this.#root.dir = core.LangDir.toLowerCase();
    document.documentElement.lang = core.LangCode;
    document.documentElement.dir = this.#root.dir;
    this.#root.style.setProperty('--main', tolka.MainColor);
    this.#drawScreens();
    this.#drawLayers();
  }

  #drawScreens(): void {
    const { panels, shownPanel } = this.#app.core.screens;
    this.#keep(this.#screens, panels);
    if (!shownPanel) return;
    const element = this.#screens.get(shownPanel) ?? this.#add(this.#screens, shownPanel, 'screen');
    for (const [screen, other] of this.#screens) other.hidden = screen !== shownPanel;
    render([titlebarView(shownPanel), shownPanel.view()], element, { host: shownPanel });
  }

  #drawLayers(): void {
    const { core, menu } = this.#app;
    const { modalPanels } = core.screens;
    const top = modalPanels.at(-1) ?? core.screens.shownPanel;
    const mask = top?.definition.showsProgress ? undefined : core.messages.mask;
    this.#keep(this.#layers, [
      ...modalPanels,
      ...(menu.isShown ? ['menu' as const] : []),
      ...(mask ? ['mask' as const] : []),
    ]);

    for (const dialog of modalPanels) {
      const element = this.#layer(dialog);
      const { right, dom } = dialog.config as DialogConfig;
      element.classList.toggle('edge', right !== undefined);
      render(dialogView(dialog), element, { host: dialog });
      if (dom) placeBeside(element, dom);
    }
    if (menu.isShown) render(menuView(menu), this.#layer('menu'), { host: menu });
    if (mask) render(maskView(core, mask), this.#layer('mask'));

    const layers = [...this.#layers.values()];
    for (const element of [...this.#screens.values(), ...layers])
      element.inert = layers.length > 0 && element !== layers.at(-1);
  }

  #layer(of: ScreenController | 'menu' | 'mask'): HTMLElement {
    const known = this.#layers.get(of);
    if (known) return known;
    const element = this.#add(this.#layers, of, of === 'mask' ? 'layer busy' : 'layer');
    this.#focused.set(element, document.activeElement);
    element.addEventListener('click', (event) => {
      if (event.target === element) this.#onMaskTap(of);
    });
    requestAnimationFrame(() => {
      element.querySelector<HTMLElement>('[autofocus], [tabindex="-1"]')?.focus({ preventScroll: true });
    });
    return element;
  }

  #onMaskTap(of: ScreenController | 'menu' | 'mask'): void {
    const { core, menu } = this.#app;
    if (of === 'menu') core.run(() => menu.setMenuWidth(0));
    else if (of !== 'mask') core.run(() => core.screens.onMaskTap(of));
  }

  #add<Key>(elements: Map<Key, HTMLElement>, key: Key, className: string): HTMLElement {
    const element = document.createElement('div');
    element.className = className;
    elements.set(key, element);
    this.#root.append(element);
    return element;
  }

  #keep<Key>(elements: Map<Key, HTMLElement>, wanted: readonly Key[]): void {
    for (const [key, element] of elements) {
      if (wanted.includes(key)) continue;
      render(nothing, element);
      element.remove();
      elements.delete(key);
      const before = this.#focused.get(element);
      this.#focused.delete(element);
      if (before instanceof HTMLElement && before.isConnected) before.focus({ preventScroll: true });
    }
  }
}

/** On a wide screen a pick list hangs below the element it belongs to, above it where there is more room. */
function placeBeside(layer: HTMLElement, anchor: Element): void {
  const sheet = layer.querySelector<HTMLElement>('.sheet');
  if (!sheet || matchMedia('(max-width: 59.99rem)').matches) return;
  const place = anchor.getBoundingClientRect();
  const room = layer.getBoundingClientRect();
  const width = Math.max(place.width, 100);
  const below = room.bottom - place.bottom;
  const isBelow = sheet.offsetHeight <= below || below >= place.top;
  Object.assign(sheet.style, {
    position: 'absolute',
    inlineSize: `${width}px`,
    left: `${Math.max(0, Math.min(place.left, room.right - width))}px`,
    top: isBelow ? `${place.bottom}px` : 'auto',
    bottom: isBelow ? 'auto' : `${room.bottom - place.top}px`,
    maxBlockSize: `${isBelow ? below : place.top}px`,
  });
}
