/** How old figures of the company are, on the key that has them told anew. */
import { html, nothing, type TemplateResult } from 'lit';
import { toDateTolkaString } from '../../base/dates.ts';
import { texts } from '../../base/translations.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { icon } from '../../kit/icon.ts';

const { never, refreshed, refreshing } = texts({
  refreshed: [
    'Refresh. Last updated: {0}',
    'تحديث. آخر تحديث: {0}',
    'Actualiser. Dernière mise à jour : {0}',
  ],
  refreshing: ['Refreshing', 'جارٍ التحديث', 'Actualisation'],
  never: ['Refresh', 'تحديث', 'Actualiser'],
});

/**
 * `toldAt` is nothing where the company has never been asked, or did not answer. While it is asked a tap does nothing, but the key is not disabled:
 * the keyboard would leave it.
 */
export function age(
  screen: ScreenController,
  key: string,
  toldAt: string | undefined,
  isAsking: boolean,
): TemplateResult {
  const time = toldAt ? screen.utils.getTimeStamp(toldAt) : '';
  const name = isAsking ? screen.text(refreshing) : time ? screen.text(refreshed, time) : screen.text(never);
  return html`<button class="chip age" key=${key} aria-disabled=${isAsking ? 'true' : nothing} aria-label=${name}>
    ${icon('sync')}${screen.text(isAsking ? refreshing : time || never)}
  </button>`;
}

/** Beside a closed figure of the company, which has no such key in sight: when it was told. */
export const toldTime = (screen: ScreenController, toldAt: string | undefined): unknown =>
  toldAt ? html`<span class="state">${icon('sync')}${screen.utils.getTimeStamp(toldAt)}</span>` : nothing;

/** The same, unless that was today. */
export const toldBefore = (screen: ScreenController, toldAt: string | undefined): unknown =>
  toldAt?.startsWith(toDateTolkaString(screen.now())) ? nothing : toldTime(screen, toldAt);
