/** Offers the version that lies ready, wherever a user has the time for it. */
import { html, nothing, type TemplateResult } from 'lit';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import type { ScreenController } from '../screens/ScreenController.ts';
import texts from './texts.ts';

/**
 * Gives nothing until a version is ready, so a screen can place it unconditionally. The tap
 * handler sits on the strip and acts on the key restart alone.
 */
export function newVersionStrip(screen: ScreenController): TemplateResult | typeof nothing {
  const { core } = screen;
  if (!core.update.isReady) return nothing;
  const tap = async ({ key }: KeyTap): Promise<void> => {
    // A restart interrupts the work, hence the question. After a no, the version and the strip
    // stay.
    if (key === 'restart' && (await core.showConfirmMessage('restartNow'))) await core.update.restart();
  };
  return html`<div class="strip" role="status" ${label({ tap })}>
    ${icon('newVersion')}<span><b>${screen.text(texts.ready)}</b></span>
    <button class="btn" key="restart">${screen.text(texts.restart)}</button>
  </div>`;
}
