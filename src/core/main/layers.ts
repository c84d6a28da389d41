/** What lies above the screens: dialogs and the busy mask. */
import { html, nothing, type TemplateResult } from 'lit';
import { icon } from '../../kit/icon.ts';
import { scale } from '../../kit/parts.ts';
import { isRightToLeft } from '../../kit/scroll.ts';
import type { CoreController } from '../CoreController.ts';
import { type Mask, percentDone } from '../messages/Messages.ts';
import type { ScreenController } from '../screens/ScreenController.ts';
import { coversApp, type DialogConfig } from '../screens/ScreenStack.ts';
import { titlebarView } from './titlebarView.ts';

/** Draws a dialog. `foot` is another one in the place of this dialog's own foot. */
export function dialogView(dialog: ScreenController, content: TemplateResult, foot: unknown): TemplateResult {
  if (coversApp(dialog)) {
    return html`<section class="screen" role="dialog" aria-modal="true" tabindex="-1">${titlebarView(dialog)}${content}${foot}</section>`;
  }
  const title = dialog.core.screens.titlebar.title(dialog);
  return html`<section class="sheet" role="dialog" aria-modal="true" tabindex="-1">
    ${title ? html`<header><h2>${title}</h2>${closeKey(dialog)}</header>` : nothing}${content}
  </section>`;
}

/** Draws a dialog in the place of a foot: the screen's own title bar says where one is. */
export function dialogInFootView(dialog: ScreenController, content: TemplateResult): TemplateResult {
  const title = dialog.core.screens.titlebar.title(dialog);
  return html`${title ? html`<h2>${title}</h2>` : nothing}${content}`;
}

/** What a tap beside it closes must be closed as well by those who cannot see that there is a beside. */
function closeKey(dialog: ScreenController): TemplateResult | typeof nothing {
  const { hideOnTap, hideOnMaskTap } = dialog.config as DialogConfig;
  if (!hideOnTap && !hideOnMaskTap) return nothing;
  const { core } = dialog;
  const close = (): void => void core.run(() => core.screens.onMaskTap(dialog));
  return html`<button class="tool" key="close" aria-label=${core.getText('close')} @click=${close}>${icon('close')}</button>`;
}

export const maskView = (core: CoreController, mask: Mask): TemplateResult =>
  html`<section class="sheet" role="status" tabindex="-1">${progressView(core, mask)}</section>`;

/** What the work consists of, where it says so, how far it is, and the way to stop it. */
export function progressView(core: CoreController, mask: Mask): TemplateResult {
  const { abort, isStopping, key, params, stepAtHand, steps, title } = mask;
  const text = isStopping ? core.getText('stopping') : core.getText(key, params);
  const stop = (): void => {
    mask.isStopping = true;
    core.run(() => abort?.());
  };
  return html`${
    steps.length > 1
      ? html`<h2>${core.getText(title)}</h2><ol class="stages">${steps.map(
          ({ name, icon: picture }, place) =>
            html`<li aria-current=${place === stepAtHand ? 'step' : nothing}>${icon(place < stepAtHand ? 'check' : picture)}${core.getText(name)}</li>`,
        )}</ol>`
      : nothing
  }
    <div class="figure"><span>${text}</span></div>
    ${scale(text, isStopping ? undefined : percentDone(mask))}
    ${abort && !isStopping ? html`<div class="acts"><button type="button" class="btn" key="abort" @click=${stop}>${core.getText('cancel')}</button></div>` : nothing}`;
}

/** The least width of a pick list beside its element. Entries are often longer than the key that asks for them. */
const LEAST_WIDTH = 256;
const ARROW = { width: 20, height: 10 };

/** On a wide screen a pick list hangs below the element it belongs to, or stands above it, and points at it. */
export function placeBeside(layer: HTMLElement, anchor: Element): void {
  const sheet = layer.querySelector<HTMLElement>('.sheet');
  // On phones it rises from below like all others.
  const isWide = matchMedia('(min-width: 60rem)').matches;
  layer.classList.toggle('beside', isWide);
  // An element that was drawn anew meanwhile has no place any more; the list keeps its own.
  if (!sheet || !isWide || !anchor.isConnected) return;

  const room = layer.getBoundingClientRect();
  const element = anchor.getBoundingClientRect();
  sheet.style.inlineSize = `${Math.max(element.width, LEAST_WIDTH)}px`;
  const width = sheet.offsetWidth;
  const height = sheet.offsetHeight + ARROW.height;

  const alongLeft = element.left - room.left;
  const alongRight = element.right - room.left - width;
  const fits = (left: number): boolean => left >= 0 && left + width <= room.width;
  const sides = isRightToLeft(layer) ? [alongRight, alongLeft] : [alongLeft, alongRight];
  const left = sides.find(fits) ?? (room.width - width) / 2;

  const above = element.top - room.top;
  const below = element.bottom - room.top;
  const place = below + height <= room.height ? 'below' : above >= height ? 'above' : 'middle';
  layer.dataset.place = place;
  // Its height may change while it is searched: the side that points at the element keeps its place.
  Object.assign(sheet.style, {
    left: `${left}px`,
    top: { below: `${below + ARROW.height}px`, above: 'auto', middle: `${(room.height - height) / 2}px` }[
      place
    ],
    bottom: place === 'above' ? `${room.height - above + ARROW.height}px` : 'auto',
  });
  const middle = element.left - room.left + element.width / 2;
  layer.style.setProperty('--arrow-left', `${middle - ARROW.width / 2}px`);
  layer.style.setProperty('--arrow-top', `${place === 'below' ? below : above - ARROW.height}px`);
}
