/** The customer pays a cash invoice that was left unpaid: the whole of it, with a receipt as for any debt. */
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import type { Right } from '../../core/product/privileges.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { CustomerCode } from '../../documents/CustomerCode.ts';
import { askPayment } from '../../documents/charge.ts';
import { MoreKeys } from '../../documents/MoreKeys.ts';
import { UnsavedWork } from '../../documents/UnsavedWork.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import type { Check } from '../../ui/asking/agree.ts';
import { UserAsker } from '../../ui/asking/UserAsker.ts';
import { type OfferedPaymentType, paidWithoutCash } from '../../ui/payment/paymentFacts.ts';
import paymentTexts from '../../ui/payment/texts.ts';
import { WaysToPay } from '../../ui/payment/WaysToPay.ts';
import { Collection, nameOf, type OpenInvoice } from '../collection/Collection.ts';
import {
  allowance,
  askReceiptDetails,
  customerInfo,
  details,
  printDraft,
} from '../collection/collectionActions.ts';
import { readOpenInvoices } from '../collection/queries.ts';
import { type CollectingScreen, chargedCollection, saveCollection } from '../collection/saveCollection.ts';
import type { CashInvoice } from './queries.ts';

const paymentActions = [allowance, details, printDraft, customerInfo];

/**
 * Works like a collection with exactly one invoice in it. The config only names the invoice;
 * initPanel looks it up among the customer's open ones, builds the collection and the ways to pay
 * from it, and opens the page. Confirming saves a receipt, provided nothing is left unpaid.
 */
export class CashInvoicePaymentController
  extends ScreenController<Pick<CashInvoice, 'CustomerID' | 'InvoiceType' | 'InvoiceNumber'>>
  implements CollectingScreen
{
  readonly asker = new UserAsker(this.app);
  /**
   * This and the next four are set by initPanel only once its checks have passed. After a refusal
   * they stay undefined, whatever their types say.
   */
  invoice!: OpenInvoice;
  collection!: Collection;
  ways!: WaysToPay;
  code!: CustomerCode;
  vou!: NumberedVoucher;
  readonly more = new MoreKeys<CollectingScreen>(this, () => paymentActions);
  /**
   * The answers are given as functions because the collection and the ways to pay do not exist yet
   * when this field is set.
   */
  readonly unsaved = new UnsavedWork(this, {
    entered: () => this.collection.entered,
    // An entry counts as work that would be missed once some payment has a value, even a value of
    // zero.
    isMissed: () => this.ways.payments.some(({ Value }) => Value !== undefined),
    question: () => 'CancelCollectionPayment',
  });

  right = (): Right => ({ makes: ['RECEIPT'] });

  async initPanel(): Promise<unknown> {
    const { app, asker, config, core, customer, data, tolka } = this;
    const { CustomerID, InvoiceNumber: VouNumber, InvoiceType: VouTypeID } = config;
    // Fetched before the reading starts and handed to the new collection below, so that earlier
    // entries are carried into it.
    const entered = this.unsaved.takeUp();
    const read = await core.busy('LoadingItem', () =>
      data.transaction(async (tx) => {
        const payer = await customer.getCustomer(tx, CustomerID);
        const open = payer ? await readOpenInvoices(app, tx, payer) : [];
        // The config has the same type and number as the invoice, so both give the same name. An
        // invoice that is no longer open is not found.
        const invoice = open.find((one) => nameOf(one) === nameOf(config));
        return {
          payer,
          invoice,
          isBeingCancelled: app.sales.isBeingCancelled(tx, { VouTypeID, VouNumber }),
          numbered: await tolka.getOwnerVou(tx, 'RECEIPT', invoice?.LineOfBusinessID),
          withoutCash: (await paidWithoutCash(tx, CustomerID)).includes('RECEIPT'),
        };
      }),
    );
    const { invoice, numbered, payer, withoutCash } = read;
    if (read.isBeingCancelled) return this.refuse('CancellationUnanswered', VouNumber);
    // A missing customer ends here as well, since no open invoices are read without one.
    if (!payer || !invoice) return this.refuse('InvoicePaidMeanwhile', VouNumber);
    if (!numbered.ok) return this.refuse(numbered.message);
    this.vou = numbered.vou;
    this.invoice = invoice;
    this.code = new CustomerCode(app, CustomerID);
    this.collection = new Collection(app, {
      customer: payer,
      invoices: [this.invoice],
      withoutCash,
      isCashInvoice: true,
      LOBID: invoice.LineOfBusinessID,
      isFromCollectionPlan: 0,
      // Passed as a function, so the approvals are looked up when they are needed and not fixed
      // now.
      approvals: () => asker.approvals,
      entered,
    });
    this.collection.onChange = this.unsaved.keep;
    // The only invoice is ticked from the start, so there is nothing for the user to choose.
    this.collection.change({ ticked: [nameOf(invoice)] });
    this.ways = new WaysToPay(this, this.collection);
    // Awaited before the page opens, because the page shows the payments that this prepares.
    await this.ways.start();
    const subtitle = this.lan(payer, 'CustomerDesc');
    this.openPage({ name: 'payment', titlebar: { title: paymentTexts.payment, subtitle } });
    return true;
  }

  refreshPanel(config: CashInvoicePaymentController['config']): Promise<void> {
    return this.unsaved.giveWay(config, nameOf);
  }

  /** Other documents have spent or brought money, or a download has come. */
  onPanelChange = (): Promise<void> => this.ways.read();

  onPaymentListItemTap = ({ record }: RecordTap<OfferedPaymentType>): Promise<void> =>
    askPayment(this.ways, record, () => chargedCollection(this.collection, this.vou));

  onPaymentLabelTap = async (tap: KeyTap): Promise<void> => {
    if (tap.key !== 'Confirm') return void (await this.more.tap(tap));
    // Where the number of the paper receipt is still lacking, the tap leads to the receipt details
    // and not to the save below.
    if (await this.ways.lacksPaperReceipt(this.collection.entered.ReceiptRefNumber))
      return askReceiptDetails(this);
    await this.onConfirmPaymentButtonTap();
  };

  async onConfirmPaymentButtonTap(): Promise<void> {
    const { action, config, invoice } = this;
    await saveCollection(this, {
      checks: [isPaidInFull],
      menuCode: 'sales-cashpaymentmanagement',
      // The demand is made with the tx of the receipt's own save and carries its date, so the two
      // belong together.
      write: (tx, save) => {
        const { CustomerID, InvoiceNumber, InvoiceType } = config;
        // Kept as a fixed tuple, because spreading a plain array into the call would lose the
        // number and types of the arguments.
        const document = [InvoiceType, InvoiceNumber, save.date] as const;
        return save.demand(
          action.onCashPaymentManagement(tx, CustomerID, false, invoice.InvoiceTotalVal, ...document),
        );
      },
    });
    // Where it was not saved, money that a terminal has taken may be there to be spent now.
    if (this.core.activePanel === this) await this.ways.read();
  }

  onBackButtonTap = (): Promise<boolean> => this.unsaved.stays();

  /** It is given up: what the customer has paid for it stays his. */
  async onRemovePanel(): Promise<void> {
    // A panel that was refused while opening has no collection, and so no payments to settle.
    if (this.collection) await this.app.sales.settlePayments(this.collection.customer.CustomerID);
  }
}

/**
 * Gives a message to stop the save, or undefined to let it pass. With 12 of 50 still unpaid he is
 * told of the 12; with 0 unpaid nothing is said.
 */
const isPaidInFull: Check<{ collection: Collection }> = ({ collection: { app, payment } }) =>
  payment.unpaid > 0
    ? { message: 'PaymentIsMissing', params: [app.utils.moneyText(payment.unpaid)] }
    : undefined;
