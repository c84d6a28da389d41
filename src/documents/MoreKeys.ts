/**
 * The rarer keys of a page: always in sight on wide screens, and behind one key on a phone.
 *
 *   readonly more = new MoreKeys(this, () => [chooseWarehouse, reset]);
 *
 *   html`${this.more.tiles()} <div class="acts">${this.more.moreKey()} … </div>`
 *   if (await this.more.tap(tap)) return; // first in the handler of the foot
 */
import { html, nothing, type TemplateResult } from 'lit';
import { repeat } from 'lit/directives/repeat.js';
import { type Text, texts } from '../base/translations.ts';
import type { ScreenController } from '../core/screens/ScreenController.ts';
import { type IconName, icon } from '../kit/icon.ts';
import type { KeyTap } from '../kit/label.ts';

const { more } = texts({ more: ['More', 'المزيد', 'Plus'] });

export interface ScreenAction<Screen extends ScreenController = ScreenController> {
  key: string;
  icon: IconName;
  text: Text;
  /** Of what is switched on and off. */
  isOn?: (screen: Screen) => boolean;
  isOffered?: (screen: Screen) => boolean;
  tap: (screen: Screen, anchor: Element | undefined) => unknown;
}

export class MoreKeys<Screen extends ScreenController> {
  /** On a phone. */
  isOpen = false;
  #screen: Screen;
  #actions: () => readonly ScreenAction<Screen>[];

  constructor(screen: Screen, actions: () => readonly ScreenAction<Screen>[]) {
    this.#screen = screen;
    this.#actions = actions;
  }

  get #offered(): readonly ScreenAction<Screen>[] {
    return this.#actions().filter(({ isOffered }) => isOffered?.(this.#screen) ?? true);
  }

  /** False when the key is none of these. They fold away when one has done its work; those of a switch stay, to show how it stands. */
  async tap({ element, key }: Pick<KeyTap, 'element' | 'key'>): Promise<boolean> {
    if (key === 'more') {
      this.isOpen = !this.isOpen;
      return true;
    }
    const action = this.#offered.find((one) => one.key === key);
    if (!action) return false;
    await action.tap(this.#screen, element);
    if (!action.isOn) this.isOpen = false;
    return true;
  }

  tiles(): TemplateResult {
    const screen = this.#screen;
    return html`<div class="tiles ${this.isOpen ? '' : 'if-wide'}">
      ${repeat(
        this.#offered,
        // The focus stays on its key when another one comes before it.
        ({ key }) => key,
        (action) =>
          html`<button class="key" key=${action.key} aria-pressed=${action.isOn?.(screen) ?? nothing}>${icon(action.icon)}${screen.text(action.text)}</button>`,
      )}
    </div>`;
  }

  moreKey(): TemplateResult | typeof nothing {
    if (this.#offered.length === 0) return nothing;
    return html`<button class="btn if-narrow" key="more" aria-label=${this.#screen.text(more)} aria-expanded=${this.isOpen}>
      ${icon(this.isOpen ? 'down' : 'more')}
    </button>`;
  }
}
