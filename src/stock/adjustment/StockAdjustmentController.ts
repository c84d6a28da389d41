/** The adjustments that were made on this device. A draft is gone on with; what is confirmed is opened, printed or taken back. */
import { toDMYString } from '../../base/dates.ts';
import { namesFrom } from '../../base/names.ts';
import { type DocumentKey, SavedListController } from '../../documents/saved/SavedListController.ts';
import {
  CANCELLED,
  type SavedDocument,
  type SavedKind,
  savedKind,
  UPLOADED,
} from '../../documents/saved/savedKind.ts';
import { Approvals } from '../../ui/access-card/Approvals.ts';
import adjustments from '../saved/kinds/adjustments.ts';
import { cancelAdjustment, isMadeForAnother, Status } from './adjustment.ts';
import texts from './texts.ts';

const named = ({ VoucherNumber, VoucherSerial, VoucherType }: SavedDocument) => ({
  StockAdjustmentType: VoucherType,
  StockAdjustmentNumber: VoucherNumber,
  StockAdjustmentSerial: VoucherSerial,
});

/**
 * The spread comes first so that these two ways of opening win over those of the shared kind.
 * Editing uses the panel for new adjustments, which gets the name of the draft to go on with.
 */
const ownKind = savedKind({
  ...adjustments,
  view: ({ core }, document): unknown => core.addPanel('store-viewstockadjustment', named(document)),
  edit: ({ core }, document): unknown => core.addPanel('store-newstockadjustment', named(document)),
});

/** The values of `StockAdjustmentCancellationMode`. With others nothing happens. */
const Cancelling = { refused: 1, free: 2, approved: 3 } as const;

export class StockAdjustmentController extends SavedListController {
  readonly kinds: readonly SavedKind[] = [ownKind];
  override readonly create = {
    text: texts.newOne,
    none: texts.none,
    hint: texts.noneHint,
    tap: () => this.core.addPanel('store-newstockadjustment'),
  };

  /** There are few of them, and a draft of yesterday is still to be seen. */
  override get hasDays(): boolean {
    return false;
  }

  /**
   * Without a chosen adjustment there are no keys. Print is there in every status and Delete until
   * it is cancelled. The last comparison gives Edit to drafts alone and the remaining keys to all
   * others: for a confirmed one, Edit yields true === false, so it is hidden.
   */
  override hasKey(key: DocumentKey): boolean {
    const { voucher } = this;
    if (!voucher) return false;
    const isDraft = voucher.StatusID === Status.draft;
    if (key === 'Delete') return voucher.StatusID !== CANCELLED;
    return key === 'Print' || (key === 'Edit') === isDraft;
  }

  /**
   * What can be refused without asking comes first, then the question, then the mode, and last the
   * approval, so that nobody is asked to approve what is refused anyway.
   */
  protected override async cancel(document: SavedDocument): Promise<void> {
    const { app, core, data, tolka } = this;
    const name = { VouTypeID: document.VoucherType, VouNumber: document.VoucherNumber };
    if (await data.transaction((tx) => isMadeForAnother(tx, name)))
      return core.showMessage('CancelVoucherNotAllowed');
    if (document._IsUploaded === UPLOADED) return core.showMessage('VoucherIsUploaded');
    if ((await core.showConfirmMessage('stockAdjustmentCancellationMessage')) !== true) return;
    const mode = tolka.getSetting('StockAdjustmentCancellationMode', Cancelling.refused);
    if (mode === Cancelling.refused) return core.showMessage('stockAdjustmentCancelationMessage');
    // An approval is asked for in mode 3 only. An unknown mode, or an approval not given, ends
    // here without a message.
    if (mode !== Cancelling.free && !(mode === Cancelling.approved && (await this.#isApproved(document))))
      return;
    // cancelAdjustment checks the upload and the other document again inside the transaction,
    // since either may have changed while a question was open. That a colleague owns it is found
    // only there.
    const isCancelled = await tolka.saveDocument(async (tx, save) => {
      await cancelAdjustment(app, tx, save, name);
      return true;
    });
    // After a refusal the panel stays open with the adjustment still in it.
    if (!isCancelled) return;
    core.removePanel(this);
    core.tell('stockAdjustmentCancelled', [document.VoucherNumber]);
  }

  /** She only allows it: nothing of that is kept with the adjustment. */
  async #isApproved({ StatusID, VoucherDate, VoucherNumber, VoucherType }: SavedDocument): Promise<boolean> {
    const { app } = this;
    // Read as for printing, to show the approver the lines. If nothing comes back, the list of
    // items is empty and the approval is still asked for.
    const paper = await app.printing.read({ VoucherCode: 'STOCKADJUSTMENT', VoucherNumber, VoucherType });
    const [en, ar, fr] = StatusID === Status.draft ? texts.isDraft : texts.isConfirmed;
    const seen = {
      VouStatusLan1: en,
      VouStatusLan2: ar,
      VouStatusLan3: fr,
      VouStatusLan4: en,
      ...namesFrom(paper?.StockAdjustmentHeader?.[0], 'HHUserDesc'),
      VoucherNumber,
      VoucherDate: toDMYString(VoucherDate),
      items: (paper?.StockAdjustmentDetail ?? []).map((line) => ({
        ...line,
        adjustmentType: line.AdjustmentTypeDescLan1,
      })),
    };
    const approval = await new Approvals(app).ask('XSTOCKADJUST', {
      messageCode: 'CancelVoucherConfirmation',
      messageParams: [VoucherNumber],
      reasons: 'ifWanted',
      ACCustomField9: JSON.stringify(seen),
    });
    return approval !== undefined;
  }
}
