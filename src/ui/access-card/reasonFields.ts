/** What both dialogs show: what they are for, reasons to tick, and a field for one's own words. */
import { html, nothing, type TemplateResult } from 'lit';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { ACTransaction } from '../../data/tables/accessCards.ts';
import { tick } from '../../kit/parts.ts';
import type { ReasonChoice } from './ReasonChoice.ts';
import texts from './texts.ts';

/** The message that tells it; without one, the name of the operation. */
export const whatFor = (
  dialog: ScreenController & { ACTransRecord: ACTransaction },
  message: string,
  params: readonly unknown[] = [],
): string =>
  dialog.core.locale.findText(message) === undefined
    ? dialog.lan(dialog.ACTransRecord, 'ACTransDesc')
    : dialog.text(message, ...params);

/**
 * The two parts are independent: no rows leaves out the group, `allowsText` decides about the
 * input, and with neither nothing is shown.
 */
export function reasonFields(
  dialog: ScreenController,
  { allowsText, CustomReason, rows }: ReasonChoice,
): TemplateResult {
  // Serves as heading and accessible name of the group, and labels the input when there are no
  // rows.
  const title = dialog.text(texts.reasons);
  // No listeners are bound here; a row is told by its key, such as reason_7 for ReasonUseACID 7.
  // Only a Checked of exactly 1 shows as ticked. Lit compares `.value` with what it rendered last,
  // so rendering again with the same CustomReason leaves typed text alone.
  return html`${
    rows.length > 0
      ? html`<div role="group" aria-label=${title}><span class="field">${title}</span>
          ${rows.map(
            (
              reason,
            ) => html`<button type="button" class="row check" role="checkbox" aria-checked=${reason.Checked === 1}
              key=${`reason_${reason.ReasonUseACID}`}>
              ${tick(reason.Checked === 1)}<span class="name">${dialog.lan(reason, 'ReasonUseACDesc')}</span>
            </button>`,
          )}
        </div>`
      : nothing
  }${
    allowsText
      ? html`<label class="field">${dialog.text(rows.length > 0 ? texts.otherReason : texts.reasons)}
          <span class="entry"><input key="CustomReason" dir="auto" autocomplete="off" .value=${CustomReason} /></span>
        </label>`
      : nothing
  }`;
}
