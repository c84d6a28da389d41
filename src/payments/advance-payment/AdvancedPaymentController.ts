/** The visited customer pays in advance. Later vouchers are paid from it. */
import { sumOf } from '../../base/arrays.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import type { Right } from '../../core/product/privileges.ts';
import { DocumentSave } from '../../core/product/saveDocument.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { askPayment } from '../../documents/charge.ts';
import { MoreKeys, type ScreenAction } from '../../documents/MoreKeys.ts';
import { UnsavedWork } from '../../documents/UnsavedWork.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { agree } from '../../ui/asking/agree.ts';
import { UserAsker } from '../../ui/asking/UserAsker.ts';
import { showCustomerInfo } from '../../ui/payment/customerStanding.ts';
import type { OfferedPaymentType } from '../../ui/payment/paymentFacts.ts';
import paymentTexts from '../../ui/payment/texts.ts';
import { WaysToPay } from '../../ui/payment/WaysToPay.ts';
import { AdvancePayment } from './AdvancePayment.ts';
import { advanceChecks, chargedAdvance, saveAdvance, writeNote } from './saveAdvance.ts';
import texts from './texts.ts';

/**
 * `initPanel` builds the payment and the ways to pay, taps on the list change the payment, and
 * `Confirm` saves it through `saveAdvance`. The payment reports each change to `unsaved`, which
 * keeps what was entered.
 */
export class AdvancedPaymentController extends ScreenController {
  readonly asker = new UserAsker(this.app);
  /**
   * Not set until `initPanel` has got past both refusals, and the same goes for `ways` and `vou`.
   */
  advance!: AdvancePayment;
  ways!: WaysToPay;
  vou!: NumberedVoucher;
  readonly more = new MoreKeys<AdvancedPaymentController>(this, () => actions);
  /**
   * These are functions because `advance` does not exist yet when this field is set up.
   */
  readonly unsaved = new UnsavedWork(this, {
    entered: () => this.advance.entered,
    isMissed: () => this.advance.payment.InvoicePaymentVal > 0,
    question: () => 'cancelInvoice',
  });

  right = (): Right => ({ makes: ['ADVANCENOTE'] });

  async initPanel(): Promise<unknown> {
    const { app, asker, core, customer, data, tolka } = this;
    // What was kept from an earlier, unsaved visit to the page goes into the new payment below.
    const entered = this.unsaved.takeUp();
    const { numbered, payer } = await core.busy('LoadingItem', () =>
      data.transaction(async (tx) => ({
        payer: await customer.getCustomer(tx, core.getIntSetting('VisitCustomerID', 0)),
        numbered: await tolka.getOwnerVou(tx, 'ADVANCENOTE'),
      })),
    );
    // Both refusals come before anything is assigned, so a refused page has no `advance`.
    if (!payer) return this.refuse('notAtCustomer');
    if (!numbered.ok) return this.refuse(numbered.message);
    this.vou = numbered.vou;
    // The approvals are passed as a function, so those given later are seen too.
    this.advance = new AdvancePayment(app, payer, () => asker.approvals, entered);
    this.advance.onChange = this.unsaved.keep;
    this.ways = new WaysToPay(this, this.advance);
    // This is awaited before the page opens, since the view shows `before`, which reads
    // `ways.facts`.
    await this.ways.start();
    this.openPage({ name: 'payment' });
    return true;
  }

  /** What he has paid in advance before. */
  get before(): number {
    // What remains counts, not what was paid: a note of 300 with 120 spent adds 180.
    return sumOf(this.ways.facts.notes, ({ AdvanceNoteRemainingVal }) => AdvanceNoteRemainingVal);
  }

  /** Other documents have spent or brought money, or a download has come. */
  onPanelChange = (): Promise<void> => this.ways.read();

  /**
   * The charged document is built when it is asked for, so it carries the amounts of that moment.
   */
  onAdvancedPaymentListItemTap = ({ record }: RecordTap<OfferedPaymentType>): Promise<void> =>
    askPayment(this.ways, record, () => chargedAdvance(this.advance, this.vou));

  onAdvancedPaymentLabelTap = async (tap: KeyTap): Promise<void> => {
    if (tap.key !== 'Confirm') return void (await this.more.tap(tap));
    // Where the number of the paper receipt is lacking, the details are asked for and nothing is
    // saved. `Confirm` has to be tapped again afterwards.
    if (await this.ways.lacksPaperReceipt(this.advance.entered.ReceiptRefNo)) return askDetails(this);
    await saveAdvance(this);
    // Where it was not saved, money that a terminal has taken may be there to be spent now.
    if (this.core.activePanel === this) await this.ways.read();
  };

  onBackButtonTap = (): Promise<boolean> => this.unsaved.stays();

  /** It is given up: money that was taken already stays the customer's. */
  async onRemovePanel(): Promise<void> {
    // A page that was refused has no payment, and so no customer to settle for.
    if (this.advance) await this.app.sales.settlePayments(this.advance.customer.CustomerID);
  }
}

type Action = ScreenAction<AdvancedPaymentController>;

const actions: readonly Action[] = [
  { key: 'Option', icon: 'edit', text: paymentTexts.details, tap: askDetails },
  { key: 'PrintDraft', icon: 'print', text: texts.draft, tap: printDraft },
  {
    key: 'CustomerInfo',
    icon: 'user',
    text: texts.customerInfo,
    tap: ({ advance, app }) => showCustomerInfo(app, advance.customer),
  },
];

async function askDetails({ advance, tolka }: AdvancedPaymentController): Promise<void> {
  // The form starts with what was entered before, so opening it again loses nothing.
  const answer = await tolka.showOptions({
    labelTitle: paymentTexts.details,
    RTVRefNumber: advance.entered.ReceiptRefNo,
    RTVRefNotes: advance.entered.ReceiptNote,
  });
  if (!answer) return;
  // A field left blank is stored as null, not as an empty text.
  advance.change({ ReceiptRefNo: answer.RTVRefNumber || null, ReceiptNote: answer.RTVRefNotes || null });
}

/** What the customer would get, to be read before it counts. */
async function printDraft({ advance, app, asker, core, tolka, vou }: AdvancedPaymentController) {
  // Printing a draft needs a right of its own, besides the one to make advance notes.
  if (!(await tolka.getVouPri(vou.VouTypeCode, tolka.VouPrivilegPrintDraft)))
    return core.showMessage('NoPrivilegeToAccess');
  // Only the checks of the payment itself apply here. The field limits and the checks before
  // charging are left to saving.
  if (!(await agree(advanceChecks, { advance }, asker))) return undefined;
  // A blank for a number is what a draft shows, and no saved document has it.
  const unnumbered = { ...vou, VouNumber: ' ' };
  const record = { VoucherCode: vou.VouTypeCode, VoucherType: vou.VouTypeID, VoucherNumber: ' ' };
  // `writeNote` is called without `writeAdvance` around it, so the draft gets its rows, but no
  // money is received and no balance changes.
  return app.printing.printDraft(record, (tx) =>
    writeNote(tx, new DocumentSave(app, tx), advance, unnumbered),
  );
}
