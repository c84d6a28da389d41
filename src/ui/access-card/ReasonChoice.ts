/** The reasons of an operation while they are chosen: ticked, typed in one's own words, or both. Both dialogs have one. */
import type { ReasonUseAC } from '../../data/tables/accessCards.ts';
import type { Reason } from './approval.ts';

export type ReasonRow = Reason & { Checked: 0 | 1 };

/** The company's `HHEntryReasonsMode`. */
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
