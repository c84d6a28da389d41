/** The rarer keys of a collection. */
import { DocumentSave } from '../../core/product/saveDocument.ts';
import type { ScreenAction } from '../../documents/MoreKeys.ts';
import { albumOf, picturesIn } from '../../documents/pictures.ts';
import { agree } from '../../ui/asking/agree.ts';
import { showCustomerInfo } from '../../ui/payment/customerStanding.ts';
import { CASH } from '../../ui/payment/paymentKinds.ts';
import { ownCash } from '../../ui/payment/paymentOf.ts';
import { paymentFor } from '../../ui/payment/settleInvoices.ts';
import paymentTexts from '../../ui/payment/texts.ts';
import { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import type { CollectionController } from './CollectionController.ts';
import { collectionChecks } from './collectionChecks.ts';
import { type CollectingScreen, writeReceipt } from './saveCollection.ts';
import texts from './texts.ts';

/** What can be done with the payment of any open invoice. */
type Action = ScreenAction<CollectingScreen>;

export const customerInfo: Action = {
  key: 'CustomerInfo',
  icon: 'user',
  text: texts.customerInfo,
  tap: ({ app, collection }) => showCustomerInfo(app, collection.customer),
};

/** Beside the open invoices. */
export const invoiceActions: readonly ScreenAction<CollectionController>[] = [
  {
    key: 'InProcessInvoices',
    icon: 'clock',
    text: texts.inProcess,
    tap: (screen) => screen.showInProcessInvoices(),
  },
  customerInfo,
];

export const allowance: Action = {
  key: 'CustomAllowance',
  icon: 'discount',
  text: paymentTexts.allowance,
  isOffered: ({ tolka }) => tolka.getSetting('SupportCustomAllowance', 0) === 1,
  tap: (screen) =>
    askMoney(screen, 'allowance', screen.collection.entered.InvoiceCustomAllowance, (value) => {
      const { collection, utils } = screen;
      const most = collection.terms.InvoiceTotalVal;
      if (value > most) return screen.refuse('ExceedTotalSelectedInvoices', utils.moneyText(most));
      collection.change({ InvoiceCustomAllowance: value });
      return true;
    }),
};

/** Typed where the customer says what his receipt has to say: the app finds the money for it. */
const receiptTotal: Action = {
  key: 'TotalReciept',
  icon: 'money',
  text: texts.receiptTotal,
  isOffered: ({ collection }) => collection.terms.cash.isTaken,
  tap: (screen) =>
    askMoney(screen, 'receiptTotal', screen.collection.receipt.ReceiptTotalVal, (value) => {
      const { collection, ways } = screen;
      const { entered, payment, terms, ticked, toMoney } = collection;
      const { InvoiceCustomAllowance } = entered;
      const paid = paymentFor(value, ticked, { InvoiceCustomAllowance, toMoney });
      const otherwise = toMoney(payment.InvoicePaymentVal - payment.totalOf(CASH));
      ways.enter(CASH, [{ ...ownCash(terms), Value: Math.max(0, toMoney(paid - otherwise)) }]);
      return true;
    }),
};

function askMoney(
  screen: CollectingScreen,
  name: 'allowance' | 'receiptTotal',
  value: number,
  confirm: (value: number) => ReturnType<CollectingScreen['refuse']> | true,
): Promise<boolean> {
  const title = name === 'allowance' ? paymentTexts.allowance : texts.receiptTotal;
  const keypad = new UnitQuantity<{ readonly Value: number }>(screen, {
    title: () => screen.text(title),
    fieldList: [{ fieldName: 'Value', fieldType: 'money', title, confirm: (_, typed) => confirm(typed) }],
  });
  return keypad.ask({ Value: value });
}

export const details: Action = {
  key: 'Option',
  icon: 'edit',
  text: paymentTexts.details,
  tap: askReceiptDetails,
};

/** The number of the receipt on paper, a note, and pictures, such as of a cheque. */
export async function askReceiptDetails({ collection, tolka }: CollectingScreen): Promise<void> {
  const { customer, entered, isCashInvoice } = collection;
  const answer = await tolka.showOptions({
    labelTitle: paymentTexts.details,
    CustomerID: customer.CustomerID,
    RTVRefNumber: entered.ReceiptRefNumber,
    RTVRefNotes: entered.ReceiptNote,
    ...(!isCashInvoice && { VoucherImages: albumOf(entered.pictures) }),
  });
  if (!answer) return;
  collection.change({
    ReceiptRefNumber: answer.RTVRefNumber || null,
    ReceiptNote: answer.RTVRefNotes || null,
    pictures: picturesIn(answer.VoucherImages),
  });
}

/** What the customer would get, to be read before it counts. */
export const printDraft: Action = {
  key: 'PrintDraft',
  icon: 'print',
  text: texts.draft,
  tap: async ({ app, asker, collection, core, tolka, vou }) => {
    if (!(await tolka.getVouPri(vou.VouTypeCode, tolka.VouPrivilegPrintDraft)))
      return core.showMessage('NoPrivilegeToAccess');
    if (!(await agree(collectionChecks, { collection }, asker))) return undefined;
    // A blank for a number is what a draft shows, and no saved document has it.
    const unnumbered = { ...vou, VouNumber: ' ' };
    const record = { VoucherCode: vou.VouTypeCode, VoucherType: vou.VouTypeID, VoucherNumber: ' ' };
    return app.printing.printDraft(record, (tx) =>
      writeReceipt(tx, new DocumentSave(app, tx), collection, { vou: unnumbered, signed: {} }, true),
    );
  },
};

export const paymentActions: readonly Action[] = [allowance, receiptTotal, details, printDraft, customerInfo];
