/**
 * Draws the app: the open screens, of which one is seen, and above them the dialogs, the menu and the busy mask, each
 * in an element of its own. What was opened last lies on top.
 */
import { html, nothing, render, type TemplateResult } from 'lit';
import { keyed } from 'lit/directives/keyed.js';
import type { App } from '../../app.ts';
import { markPressed, sendClicks } from '../../kit/gestures.ts';
import { icon } from '../../kit/icon.ts';
import { blank } from '../../kit/parts.ts';
import { bringIntoView } from '../../kit/scroll.ts';
import { Thumb } from '../../kit/Thumb.ts';
import { menuView } from '../menu/MenuView.ts';
import type { Mask } from '../messages/Messages.ts';
import type { Page, ScreenController } from '../screens/ScreenController.ts';
import type { DialogConfig } from '../screens/ScreenStack.ts';
import { Focus } from './Focus.ts';
import { dialogInFootView, dialogView, maskView, placeBeside } from './layers.ts';
import { SpokenTotal } from './SpokenTotal.ts';
import { serveShortcuts } from './shortcuts.ts';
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

/** What has an element of its own: a screen or dialog, each inner page of it, and by its name what there is once. */
type Shown = ScreenController | Page | 'menu' | 'mask';

/** The pages of a screen, of which the last is seen. On its first one it stands for itself. */
const pagesOf = (screen: ScreenController): Shown[] => [
  screen,
  ...[...screen.containerList, screen.page!].slice(1),
];

class MainView {
  #app: App;
  #root: HTMLElement;
  /** Pages that are gone back to keep theirs, hidden, so that everything there is as it was left. */
  #elements = new Map<Shown, HTMLElement>();
  #focus = new Focus();
  #thumb = new Thumb();
  #total = new SpokenTotal();
  /** Says what was just done. It is always there, or screen readers would not notice a change in it. */
  #told = document.createElement('div');
  #failed = new WeakSet<ScreenController>();
  /** The screen, page or dialog that lies on top. */
  #top: HTMLElement | undefined;

  constructor(app: App, root: HTMLElement) {
    this.#app = app;
    this.#root = root;
    // Another window may have been spoken of here.
    this.#told.className = 'told';
    this.#told.role = 'status';
    root.replaceChildren(this.#told);
    root.classList.add('app');
    root.classList.toggle('desktop', app.core.deviceType === 'Desktop');
    // Forms are only there for what the browser knows of them; nothing is ever sent by one.
    root.addEventListener('submit', (event) => event.preventDefault());
    // A click on nothing in particular leaves the keyboard with the app.
    root.tabIndex = -1;
    markPressed(root);
    sendClicks(root);
    // Some keys are there on wide windows only. A drawing gives the keyboard to what is left.
    root.addEventListener('focusout', ({ relatedTarget, target }) => {
      if (relatedTarget || (target as Element).checkVisibility()) return;
      this.#focus.keep(target as Element);
      app.core.redraw();
    });
    serveShortcuts(app, root, () => (this.#mask ? undefined : (this.#liveFoot ?? this.#top)));
    root.addEventListener('click', (event) => this.#onClick(event.target as Element));
    // Whoever goes on has read what was done before.
    root.addEventListener('click', () => app.core.messages.forgetTold(), true);
  }

  /** A screen that shows the progress of its work itself needs no mask. */
  get #mask(): Mask | undefined {
    const { messages, modalPanels, screens } = this.#app.core;
    const top = modalPanels.at(-1) ?? screens.shownPanel;
    return top?.definition.showsProgress ? undefined : messages.mask;
  }

  draw(): void {
    const { core, tolka } = this.#app;
    const underThumb = this.#thumb.under;
    this.#focus.keep(document.activeElement);
    this.#setLanguage(core.LangCode, core.LangDir.toLowerCase());
    this.#root.style.setProperty('--main', tolka.MainColor);
    this.#root.ariaBusy = String(core.screens.isPreparing && !core.messages.mask);

    this.#removeClosed();
    const { shownPanel } = core.screens;
    const screen = shownPanel && this.#drawScreen(shownPanel);
    /** The lowest first. */
    const layers = this.#drawLayers();
    const seen = screen ? [screen, ...layers] : layers;
    for (const element of this.#root.children as HTMLCollectionOf<HTMLElement>) {
      if (element === this.#told) continue;
      element.hidden = !seen.includes(element);
      element.inert = element !== seen.at(-1);
      element.style.zIndex = String(seen.indexOf(element));
    }

    this.#drawTold();

    this.#top = seen.at(-1);
    // Lists find out in between where they stand.
    queueMicrotask(() => {
      if (!this.#top) return;
      this.#focus.move(this.#liveFoot ?? this.#top, this.#top);
      this.#focusField(this.#top);
      this.#total.follow(this.#top);
      // It is in sight now, and has the focus.
      if (!core.screens.isPreparing) core.dispatch.nextKeypad = undefined;
    });
    this.#thumb.protect(underThumb);
  }

  /** Says what was just done. The line fades by its styles; what is told anew begins anew. */
  #drawTold(): void {
    const { told } = this.#app.core.messages;
    const line =
      told &&
      html`<div>${icon('check')}<b>${told.text}${told.more ? html`<small>${told.more}</small>` : nothing}</b></div>`;
    render(told ? keyed(told, line) : nothing, this.#told);
  }

  /** Brings the cursor into the field that the screen has named, once the notice about it is closed. */
  #focusField(top: HTMLElement): void {
    const { modalPanels, shownPanel } = this.#app.core.screens;
    const screen = modalPanels.at(-1) ?? shownPanel;
    if (!screen?.fieldToFocus) return;
    const named = `[key="${screen.fieldToFocus}"]`;
    // Of several payments each has such a field: it is the one that is marked.
    const field = top.querySelector<HTMLElement>(`.bad > ${named}`) ?? top.querySelector<HTMLElement>(named);
    if (!field) return;
    screen.fieldToFocus = undefined;
    field.focus();
    if (field instanceof HTMLInputElement) field.select();
    // With its name, and with what is said of it below.
    bringIntoView(field.closest('.field') ?? undefined);
  }

  /** Sets the language of the page, only when it changes: each setting makes the browser look at all styles anew. */
  #setLanguage(lang: string, dir: string): void {
    for (const element of [document.documentElement, this.#root]) {
      if (element.lang !== lang) element.lang = lang;
      if (element.dir !== dir) element.dir = dir;
    }
  }

  #removeClosed(): void {
    const { menu } = this.#app;
    const { panels, modalPanels } = this.#app.core.screens;
    const open = new Set([...panels, ...modalPanels].flatMap(pagesOf));
    if (menu.isShown) open.add('menu');
    if (this.#mask) open.add('mask');
    for (const [shown, element] of this.#elements) {
      if (open.has(shown)) continue;
      render(nothing, element);
      element.remove();
      this.#elements.delete(shown);
    }
  }

  /** The element of what is shown. A new one is dressed by `prepare`. */
  #element(shown: Shown, tag: string, prepare: (element: HTMLElement) => void): HTMLElement {
    let element = this.#elements.get(shown);
    if (!element) {
      element = document.createElement(tag);
      prepare(element);
      this.#elements.set(shown, element);
    }
    return element;
  }

  #drawScreen(screen: ScreenController): HTMLElement {
    const element = this.#element(pagesOf(screen).at(-1)!, 'main', (main) => {
      main.className = 'screen';
      main.tabIndex = -1;
      this.#root.append(main);
    });
    const foot = this.#drawFoot(screen);
    this.#render(screen, element, (content) => [titlebarView(screen), content, foot]);
    hideFoot(element, foot);
    giveName(screen, element);
    return element;
  }

  /** The dialog that has taken the place of this screen's foot. */
  #drawFoot(screen: ScreenController): HTMLElement | typeof nothing {
    const dialog = screen.dialogInFoot;
    if (!dialog) return nothing;
    const element = this.#element(pagesOf(dialog).at(-1)!, 'section', (section) => {
      section.className = 'foot';
      section.role = 'dialog';
      section.tabIndex = -1;
    });
    this.#render(dialog, element, (content) => dialogInFootView(dialog, content));
    giveName(dialog, element);
    return element;
  }

  #drawLayers(): HTMLElement[] {
    const { core, menu } = this.#app;
    const mask = this.#mask;
    const layers: HTMLElement[] = [];
    if (menu.isShown) {
      const element = this.#layer('menu', () => core.run(() => menu.setMenuWidth(0)));
      render(menuView(menu), element, { host: menu });
      layers.push(element);
    }
    for (const dialog of core.modalPanels) if (!dialog.inFootOf) layers.push(this.#drawDialog(dialog));
    if (mask) {
      const element = this.#layer('mask');
      element.classList.add('busy');
      render(maskView(core, mask), element);
      layers.push(element);
    }
    return layers;
  }

  #drawDialog(dialog: ScreenController): HTMLElement {
    const { core } = this.#app;
    const element = this.#layer(pagesOf(dialog).at(-1)!, () =>
      core.run(() => core.screens.onMaskTap(dialog)),
    );
    const { right, dom } = dialog.config as DialogConfig;
    element.classList.toggle('edge', right !== undefined);
    const foot = this.#drawFoot(dialog);
    this.#render(dialog, element, (content) => dialogView(dialog, content, foot));
    hideFoot(element, foot);
    giveName(dialog, element.firstElementChild!);
    if (dom) placeBeside(element, dom);
    return element;
  }

  #layer(shown: Shown, onTapBeside?: () => unknown): HTMLElement {
    return this.#element(shown, 'div', (layer) => {
      layer.className = 'layer';
      layer.addEventListener('click', ({ target }) => target === layer && onTapBeside?.());
      this.#root.append(layer);
    });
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

  /** The dialog in the place of a foot, while nothing lies above it. */
  get #liveFoot(): HTMLElement | undefined {
    const dialog = this.#app.core.getActiveModal();
    const foot = dialog?.inFootOf && this.#elements.get(pagesOf(dialog).at(-1)!);
    return foot?.closest('[inert]') ? undefined : foot;
  }

  /** A tap on a row moves the dialog in the foot there. The keyboard goes on in it, and comes back to that row. */
  #onClick(target: Element): void {
    const row = target.closest('.row');
    const foot = this.#liveFoot;
    if (!row || !foot || foot.contains(row)) return;
    this.#focus.keep(row);
    foot.focus({ preventScroll: true });
  }
}

/**
 * What screen readers say when a screen or dialog opens: its title, else the heading that it draws itself, and the words that
 * explain a message.
 */
function giveName(screen: ScreenController, element: Element): void {
  const wordsOf = (part: string) =>
    element.querySelector(part)?.textContent.trim().replace(/\s+/g, ' ') ?? '';
  const name = screen.core.screens.titlebar.title(screen) || wordsOf('h1, h2');
  if (element.ariaLabel !== name) element.ariaLabel = name;
  const more = wordsOf(':scope > .lines') || null;
  if (element.ariaDescription !== more) element.ariaDescription = more;
}

/** Hides the screen's own foot while a dialog stands in its place. */
function hideFoot(element: HTMLElement, dialog: unknown): void {
  for (const foot of element.querySelectorAll<HTMLElement>('.screen > .foot')) {
    if (foot !== dialog) foot.hidden = dialog !== nothing;
  }
}

/** Stands in the place of a view that fails. Screens are left by their title bar, dialogs here. */
function failedView(screen: ScreenController): TemplateResult {
  const { core } = screen;
  const close = (): void => core.closeModal(screen);
  return html`${blank('stop', screen.text('UnexpectedError'))}
    ${core.modalPanels.includes(screen) ? html`<button class="btn" key="close" @click=${close}>${screen.text('close')}</button>` : nothing}`;
}
