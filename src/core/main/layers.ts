/** What lies above the screens: dialogs and the busy mask. */
import { html, nothing, type TemplateResult } from 'lit';
import type { Mask } from '../messages/Messages.ts';
import type { ScreenController } from '../screens/ScreenController.ts';
import type { DialogConfig } from '../screens/ScreenStack.ts';
import { titlebarView } from './titlebarView.ts';

/** Dialogs that cover the app are screens in all but name; the others are sheets. */
export const coversApp = (dialog: ScreenController): boolean => {
  const { width, height } = dialog.config as DialogConfig;
  return width === '100%' && height === '100%';
};

export function dialogView(dialog: ScreenController, content: TemplateResult): TemplateResult {
  if (coversApp(dialog)) {
    return html`<section class="screen" role="dialog" aria-modal="true">${titlebarView(dialog)}${content}</section>`;
  }
  const title = dialog.core.screens.titlebar.title(dialog);
  return html`<section class="sheet" role="dialog" aria-modal="true" aria-label=${title || nothing} tabindex="-1">
    ${title ? html`<h2>${title}</h2>` : nothing}${content}
  </section>`;
}

export function maskView(core: ScreenController['core'], { key, params, abort }: Mask): TemplateResult {
  const text = core.getText(key, params);
  const stop = (): void => void core.run(() => abort?.());
  const percent = typeof params[0] === 'number' ? Math.min(100, Math.max(0, params[0])) : undefined;
  return html`<section class="sheet" role="status" tabindex="-1">
    <div class="figure"><span>${text}</span></div>
    <div class="scale ${percent === undefined ? 'wait' : ''}" role="progressbar" aria-label=${text}
      aria-valuenow=${percent ?? nothing} aria-valuemin="0" aria-valuemax="100" style=${`--at: ${percent ?? 0}%`}></div>
    ${abort ? html`<div class="acts"><button class="btn" key="abort" @click=${stop}>${core.getText('cancel')}</button></div>` : nothing}
  </section>`;
}
