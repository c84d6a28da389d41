/** What lies above the screens: dialogs and the busy mask. */
import { html, nothing, type TemplateResult } from 'lit';
import { icon } from '../../kit/icon.ts';
import { scale } from '../../kit/parts.ts';
import type { CoreController } from '../CoreController.ts';
import { type Mask, percentDone } from '../messages/Messages.ts';
import type { ScreenController } from '../screens/ScreenController.ts';
import { coversApp, type DialogConfig } from '../screens/ScreenStack.ts';
import { titlebarView } from './titlebarView.ts';

/** `foot` is a dialog in the place of this dialog's own foot. */
export function dialogView(dialog: ScreenController, content: TemplateResult, foot: unknown): TemplateResult {
  if (coversApp(dialog)) {
    return html`<section class="screen" role="dialog" aria-modal="true" tabindex="-1">${titlebarView(dialog)}${content}${foot}</section>`;
  }
  const title = dialog.core.screens.titlebar.title(dialog);
  return html`<section class="sheet" role="dialog" aria-modal="true" tabindex="-1">
    ${title ? html`<header><h2>${title}</h2>${closeKey(dialog)}</header>` : nothing}${content}
  </section>`;
}

/** In the place of a foot the screen's own title bar says where one is. */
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
