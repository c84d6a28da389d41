/** Asks for the reasons of an operation that nobody has to approve. */
import { html, type TemplateResult } from 'lit';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import type { ACTransaction } from '../../data/tables/accessCards.ts';
import { type KeyTap, type LabelChange, label } from '../../kit/label.ts';
import { formActs } from '../form/formFields.ts';
import type { Approval, ReasonDetails } from './Approvals.ts';
import { getACTransaction, getReasonUseAC } from './queries.ts';
import { ReasonChoice, reasonFields, whatFor } from './ReasonChoice.ts';

/**
 * Closes with an approval of the same shape as a supervisor's, so that it can be saved in the same
 * way, but with IsUsingAC 0. Leaving by cancel or the back button closes it without an answer.
 */
export class AccessCardReasonController extends ScreenController<
  ReasonDetails & { ACTransCode: string },
  Approval
> {
  /**
   * Set by `initPanel` once the operation is found, as are the reasons. Neither may be read before
   * that.
   */
  ACTransRecord!: ACTransaction;
  reasons!: ReasonChoice;

  async initPanel(config: ReasonDetails & { ACTransCode: string }) {
    const { core, data, tolka } = this;
    const { operation, reasons } = await core.busy('LoadingAC', () =>
      data.transaction(async (tx) => {
        // The operation has to come first, since its ACTransID finds the reasons. For an unknown
        // one the reasons are not even looked up.
        const operation = await getACTransaction(tx, config.ACTransCode);
        return { operation, reasons: operation ? await getReasonUseAC(tx, operation.ACTransID) : [] };
      }),
    );
    if (!operation) return this.refuse('ACNotSetUp', config.ACTransCode);
    // A mode of 0 from the caller counts as given. Only where it is missing does the company's
    // setting apply.
    const mode = config.HHEntryReasonsMode ?? tolka.getSetting('HHEntryReasonsMode', 0);
    this.ACTransRecord = operation;
    // Reasons from the caller replace those of the operation, even when his list is empty.
    this.reasons = new ReasonChoice(config.reasonList ?? reasons, mode, config.customReason);
    return undefined;
  }

  async onAccessCardLabelTap({ key }: KeyTap): Promise<void> {
    if (key.startsWith('reason_')) this.reasons.turn(key);
    else if (key === 'cancel') this.close();
    else if (key === 'ok') await this.confirmAccessCard();
  }

  onAccessCardLabelChange({ key, value }: LabelChange): void {
    // The text is kept as typed and trimmed only on confirming, so that spaces do not vanish while
    // he is still writing.
    if (key === 'CustomReason') this.reasons.CustomReason = value;
  }

  onBackButtonTap(): true {
    this.close();
    return true;
  }

  async confirmAccessCard(): Promise<void> {
    const { ACTransRecord, config, core, reasons } = this;
    // The refusal is shown as a message and the dialog stays open, with the choices made so far.
    if (reasons.refusal) return core.showMessage(reasons.refusal);
    // Taken out so that TransACKey does not travel on with the answer.
    const { TransACKey, ...operation } = ACTransRecord;
    this.close({
      IsUsingAC: 0,
      ACMessage: config.messageCode ?? config.ACTransCode,
      ACTransRecord: operation,
      ACCode: '',
      ACRecord: { ACID: 0, ACBarcode: '' },
      UserID: null,
      IsOnline: 0,
      ReasonList: reasons.ReasonList,
      CustomReason: reasons.CustomReason.trim(),
    });
  }
}

function accessCardReasonView(dialog: AccessCardReasonController): TemplateResult {
  const { ACTransCode, messageCode = ACTransCode } = dialog.config;
  // Both events lead to the same handler. It only stores the value, so hearing of one entry twice
  // changes nothing.
  const listen = { input: dialog.onAccessCardLabelChange, change: dialog.onAccessCardLabelChange };
  return html`<form ${label({ tap: dialog.onAccessCardLabelTap, ...listen })}>
    <h2>${whatFor(dialog, messageCode)}</h2>
    <div class="fields">${reasonFields(dialog, dialog.reasons)}</div>
    ${formActs(dialog, dialog.text('confirm'), { leave: dialog.text('back') })}
  </form>`;
}

declare global {
  interface Screens {
    'tolka-accesscardreason': AccessCardReasonController;
  }
}

export default screen({
  type: 'accesscardreason',
  controller: AccessCardReasonController,
  view: accessCardReasonView,
});
