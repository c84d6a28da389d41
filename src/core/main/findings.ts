/** What a search of the title bar has found. One letter may find thousands, and the start of the app needs none. */
import { html, nothing } from 'lit';
import { list } from '../../kit/list.ts';
import type { ScreenController } from '../screens/ScreenController.ts';
import type { SearchHit } from '../screens/TitlebarState.ts';

export const findings = (screen: ScreenController, hits: readonly SearchHit[]): unknown =>
  list({
    rows: hits,
    row: ({ key, name, meta, end }) => html`<button class="row" key=${key}>
      <span class="name">${name}</span>${end ? html`<span class="end">${end}</span>` : nothing}${
        meta ? html`<span class="meta">${meta}</span>` : nothing
      }
    </button>`,
    tap: ({ record }) => screen.core.screens.titlebar.onHitTap(record.key),
    blank: html`<p class="row"><span class="name">${screen.text('nothingFound')}</span></p>`,
  });
