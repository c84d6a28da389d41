/** What a search of the title bar has found. One letter may find thousands, and the start of the app needs none. */
import { html, nothing } from 'lit';
import { list } from '../../kit/list.ts';
import { marked } from '../../kit/search.ts';
import type { ScreenController } from '../screens/ScreenController.ts';
import type { SearchHit } from '../screens/TitlebarState.ts';

export const findings = (screen: ScreenController, typed: string, hits: readonly SearchHit[]): unknown =>
  list({
    rows: hits,
    row: ({ key, name, meta, end }) => html`<button class="row" key=${key}>
      <span class="name">${marked(name, typed)}</span>${end ? html`<span class="end">${end}</span>` : nothing}${
        meta ? html`<span class="meta">${marked(meta, typed)}</span>` : nothing
      }
    </button>`,
    tap: ({ record }) => screen.core.screens.titlebar.onHitTap(record.key),
    blank: html`<p class="row"><span class="name">${screen.text('nothingFound')}</span></p>`,
  });
