/** The reasons of an operation while they are chosen: ticked, typed in one's own words, or both. Both dialogs of this folder have them. */
import { html, nothing, type TemplateResult } from 'lit';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { ACTransaction, ReasonUseAC } from '../../data/tables/accessCards.ts';
import { tick } from '../../kit/parts.ts';
import type { Reason, ReasonRow } from './Approvals.ts';
import texts from './texts.ts';

/** The values of `HHEntryReasonsMode` with which one's own words are taken, and with which one reason is all. */
const OWN_WORDS = [1, 3];
const ONE_ONLY = [3, 4];

export class ReasonChoice {
  readonly rows: readonly ReasonRow[];
  /** Whether he may type a reason himself. */
  readonly allowsText: boolean;
  readonly allowsOneOnly: boolean;
  CustomReason: string;

  constructor(rows: readonly (ReasonUseAC | ReasonRow)[], mode: number, text = '') {
    this.rows = rows.map((row) => ({ Checked: 0, ...row }));
    this.allowsText = OWN_WORDS.includes(mode);
    this.allowsOneOnly = ONE_ONLY.includes(mode);
    this.CustomReason = text;
  }

  get isPossible(): boolean {
    return this.rows.length > 0 || this.allowsText;
  }

  get ReasonList(): Reason[] {
    return this.rows.filter(({ Checked }) => Checked).map(({ Checked, ...reason }) => reason);
  }

  get count(): number {
    return this.ReasonList.length + (this.CustomReason.trim() ? 1 : 0);
  }

  /** Takes the tap on a reason; its key ends in its id. */
  turn(key: string): void {
    const row = this.rows.find(({ ReasonUseACID }) => key === `reason_${ReasonUseACID}`);
    if (row) row.Checked = row.Checked ? 0 : 1;
  }

  /** What is wrong with the choice, where one is demanded. */
  get refusal(): 'ChooseReason' | 'OneReasonOnly' | undefined {
    if (this.count === 0) return 'ChooseReason';
    return this.allowsOneOnly && this.count > 1 ? 'OneReasonOnly' : undefined;
  }
}

// What both dialogs show -----------------------------------------------------------------------------------------------

/** What the dialog is for: the message that tells it, or the name of the operation. */
export const whatFor = (
  dialog: ScreenController & { ACTransRecord: ACTransaction },
  message: string,
  params: readonly unknown[] = [],
): string =>
  dialog.core.locale.findText(message) === undefined
    ? dialog.lan(dialog.ACTransRecord, 'ACTransDesc')
    : dialog.text(message, ...params);

/** Reasons to tick, and a field for one's own words. */
export function reasonFields(
  dialog: ScreenController,
  { allowsText, CustomReason, rows }: ReasonChoice,
): TemplateResult {
  const title = dialog.text(texts.reasons);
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
