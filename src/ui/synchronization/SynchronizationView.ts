/** Draws where both sides stand, and while they synchronise, how far they are. */
import { html, nothing, type TemplateResult } from 'lit';
import { progressView } from '../../core/main/layers.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { tick } from '../../kit/parts.ts';
import type { SynchronizationController } from './SynchronizationController.ts';
import { nextStepOf, sentenceOf } from './SynchronizationController.ts';
import texts from './texts.ts';

export function synchronizationView(dialog: SynchronizationController): TemplateResult {
  const { core, syncData } = dialog;
  const { mask } = core.messages;
  // Progress is drawn only while a run is under way and a mask exists. In any other case, for
  // example once a failure has put syncing back to false, the standing is drawn. The key
  // attributes of the buttons must match the names that onSyncLabelTap compares.
  return html`<form ${label({ tap: dialog.onSyncLabelTap })}>
    ${syncData.syncing && mask ? progressView(core, mask) : standing(dialog)}
  </form>`;
}

/**
 * Needs the state that initPanel has read. A row whose count is 0 is left out, but its choice
 * still holds: with 0 photos uploadImage stays true, and fullSync passes 1 for it.
 */
function standing(dialog: SynchronizationController): TemplateResult {
  const { app, state, syncData } = dialog;
  const { refused, photos } = state;
  return html`<h2>${sentenceOf(app, state)}</h2>
    <p>${dialog.text(nextStepOf(app, state))}</p>
    <div>
      ${
        refused > 0
          ? html`<button type="button" class="row check" key="refused">
              ${icon('stop', 'lead')}<span class="name">${dialog.text(texts.why)}</span><span class="end">${icon('next')}</span>
            </button>`
          : nothing
      }
      ${photos > 0 ? choice('uploadImage', syncData.uploadImage, dialog.text(texts.sendPhotos, photos)) : nothing}
      ${choice('Checked', syncData.Checked, dialog.text(texts.getMedia), dialog.text(texts.getMediaMore))}
    </div>
    <div class="acts">
      <button type="button" class="btn" key="cancel">${dialog.text('close')}</button>
      <button class="btn main" key="sync" submitButton>${icon('sync')} ${dialog.text(texts.start)}</button>
    </div>`;
}

/**
 * The key must name a boolean of syncData that onSyncLabelTap turns over. The tick and
 * aria-checked both come from isOn, so they cannot differ.
 */
const choice = (key: string, isOn: boolean, name: string, more?: string): TemplateResult =>
  html`<button type="button" class="row check" role="checkbox" aria-checked=${isOn} key=${key}>
    ${tick(isOn)}<span class="name">${name}${more ? html`<small>${more}</small>` : nothing}</span>
  </button>`;
