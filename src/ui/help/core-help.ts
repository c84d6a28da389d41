/**
 * Explains the screen below it, one element after the other, each in a spot of light. It opens over every new screen that has
 * something to explain, until the user has had enough of it, and from the menu at any time.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen, textsOf } from '../../core/screens/screen.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { tick } from '../../kit/parts.ts';
import texts from './texts.ts';

/** How often one looks for something to explain, and after how many milliseconds: a screen that loads its rows needs a moment. */
const PATIENCE = { step: 100, times: 15 };
/** How far the words lie from their spot and from the edges, and how wide they are, in pixels. */
const GAP = 12;
const MARGIN = 16;
const WIDEST = 416;

export class HelpController extends ScreenController {
  /** At a desk there are other keys to tell of: texts may have a variant `Desktop`. */
  override featureCode: string | undefined = this.core.deviceType;
  spots: readonly Spot[] = [];
  index = 0;
  /** The one that is shown of the messages about an element. */
  message = 0;
  #end = new AbortController();

  async initPanel(): Promise<unknown> {
    for (let i = 0; i < PATIENCE.times && this.#isWanted; i++) {
      await new Promise((resolve) => setTimeout(resolve, PATIENCE.step));
      this.findSpots();
      if (this.spots.length === 0 || !this.#isWanted) continue;
      // A turned phone has everything in other places.
      addEventListener('resize', () => this.run(() => this.findSpots()), { signal: this.#end.signal });
      return undefined;
    }
    return this.refuse();
  }

  onRemovePanel(): void {
    this.#end.abort();
  }

  /** The user has gone on, or is being asked something. */
  get #isWanted(): boolean {
    return this.core.screens.shownPanel === this.parentPanel && !this.core.getActiveModal();
  }

  findSpots(): void {
    this.spots = findSpots(Object.keys(this.parentPanel?.definition.help ?? {}));
  }

  get messages(): readonly string[] {
    const entry = this.parentPanel?.definition.help?.[this.spots[this.index]?.name ?? ''];
    return entry ? textsOf(entry).map((text) => this.text(text)) : [];
  }

  get isFirst(): boolean {
    return this.index === 0 && this.message === 0;
  }
  get isLast(): boolean {
    return this.index === this.spots.length - 1 && this.message === this.messages.length - 1;
  }
  get helpNextTime(): boolean {
    return this.core.getIntSetting('showHelpNextTime', 1) === 1;
  }

  onHelpLabelTap({ key }: KeyTap): void {
    if (key === 'helpClose') this.close();
    else if (key === 'helpNextTime') this.core.setSetting('showHelpNextTime', this.helpNextTime ? 0 : 1);
    else if (key === 'helpNext') this.#next();
    else if (key === 'helpBack') this.#back();
    else if (key in this.spots) this.#show(Number(key), 0);
  }

  #show(index: number, message: number): void {
    this.index = index;
    this.message = message;
  }

  #next(): void {
    if (this.message < this.messages.length - 1) this.message++;
    else if (!this.isLast) this.#show(this.index + 1, 0);
  }

  #back(): void {
    if (this.message > 0) this.message--;
    else if (!this.isFirst) {
      this.#show(this.index - 1, 0);
      this.message = this.messages.length - 1;
    }
  }

  onBackButtonTap(): true {
    this.close();
    return true;
  }
}

function helpView(help: HelpController): TemplateResult {
  const { spots, index, messages, message, isFirst, isLast, helpNextTime } = help;
  const spot = spots[index]!;
  return html`<div class="help" ${label({ tap: help.onHelpLabelTap })}>
    <div class="spot" style=${box(spot)}></div>
    ${spots.map((one, place) =>
      place === index
        ? nothing
        : html`<button class="area" key=${place} style=${box(one)}
            aria-label=${help.text(texts.explain, place + 1, one.shown)}><b>${place + 1}</b></button>`,
    )}
    <section class="words" style=${besides(spot)}>
      <p class="lines" role="status">${messages[message]}</p>
      <button class="row check" role="checkbox" aria-checked=${helpNextTime} key="helpNextTime">
        ${tick(helpNextTime)}<span class="name">${help.text(texts.nextTime)}</span>
      </button>
      <div class="acts">
        ${isFirst ? nothing : html`<button class="btn" key="helpBack">${help.text(texts.back)}</button>`}
        ${isLast ? nothing : html`<button class="btn" key="helpClose" aria-label=${help.text('close')}>${icon('close')}</button>`}
        <button class="btn main" key=${isLast ? 'helpClose' : 'helpNext'} autofocus>
          ${help.text(isLast ? texts.done : texts.next)}
        </button>
      </div>
    </section>
  </div>`;
}

const box = ({ left, top, width, height }: Spot): string =>
  `left: ${left}px; top: ${top}px; width: ${width}px; height: ${height}px`;

/** Above what lies in the lower half, else below it; over the middle of what is too high for both. */
function besides({ left, top, width, height }: Spot): string {
  const app = appSize();
  const inline = Math.min(WIDEST, app.width - 2 * MARGIN);
  const start = Math.min(app.width - inline - MARGIN, Math.max(MARGIN, left + width / 2 - inline / 2));
  const place = `left: ${start}px; width: ${inline}px;`;
  if (height > app.height / 2) return `${place} top: ${top + height / 2}px; translate: 0 -50%`;
  return top > app.height / 2
    ? `${place} bottom: ${app.height - top + GAP}px`
    : `${place} top: ${top + height + GAP}px`;
}

// Where the explained elements lie -------------------------------------------------------------------------------------

interface Spot {
  name: string;
  /** What one reads there, for those who hear it. */
  shown: string;
  /** In the app's own pixels. */
  left: number;
  top: number;
  width: number;
  height: number;
}

/** The app's element, which all screens lie in, and its size. */
const appSize = (): DOMRect => document.querySelector('.app')!.getBoundingClientRect();

/** The spots of these elements. The first counts where there are several, as in the rows of a list. What is not in view has none. */
function findSpots(names: readonly string[]): Spot[] {
  const screen = document.querySelector('.app > .screen:not([hidden])');
  const app = appSize();
  return names.flatMap((name) => {
    const named = screen?.querySelectorAll(`[key="${CSS.escape(name)}"], [help="${CSS.escape(name)}"]`) ?? [];
    for (const element of named) {
      const { left, top, width, height } = element.getBoundingClientRect();
      if (width > 0 && height > 0) {
        const shown = (element.ariaLabel ?? element.textContent ?? '').replace(/\s+/g, ' ').trim();
        return [{ name, shown, left: left - app.left, top: top - app.top, width, height }];
      }
    }
    return [];
  });
}

declare global {
  interface Screens {
    'core-help': HelpController;
  }
}

export default screen({
  type: 'help',
  controller: HelpController,
  view: helpView,
  titlebar: { title: texts.title, hideTitlebar: true },
  coversApp: true,
});
