/** The rarer keys of a page: always in sight on wide screens, and behind one key on a phone. */
import { html, nothing, type TemplateResult } from 'lit';
import { repeat } from 'lit/directives/repeat.js';
import { icon } from '../../kit/icon.ts';
import type { VoucherAction } from './actions.ts';
import type { InvoiceController } from './InvoiceController.ts';
import texts from './texts.ts';

/**
 * With `isShown` false the tiles get the class `if-wide`, which leaves them to wide screens; with
 * true they carry no such limit. An action without `isOn` gets no `aria-pressed` at all, while one
 * that answers false gets the value "false", so plain keys are not announced as switches.
 */
export const actionTiles = (
  screen: InvoiceController,
  actions: readonly VoucherAction[],
  isShown: boolean,
): TemplateResult =>
  html`<div class="tiles ${isShown ? '' : 'if-wide'}">
    ${repeat(
      actions,
      // The focus stays on its key when another one comes before it.
      ({ key }) => key,
      (action) =>
        html`<button class="key" key=${action.key} aria-pressed=${action.isOn?.(screen) ?? nothing}>${icon(action.icon)}${screen.text(action.text)}</button>`,
    )}
  </div>`;

/**
 * The counterpart for narrow screens. It holds no state: `isShown` comes from the caller and
 * should be the value given to `actionTiles`, so that icon and `aria-expanded` match what is seen.
 */
export const moreKey = (screen: InvoiceController, isShown: boolean): TemplateResult =>
  html`<button class="btn if-narrow" key="more" aria-label=${screen.text(texts.more)} aria-expanded=${isShown}>
    ${icon(isShown ? 'down' : 'more')}
  </button>`;
