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

/**
 * Stands in both lists of keys, beside the open invoices and on the payment, so it relies on
 * nothing but the app and the customer.
 */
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

/**
 * Its key, like that of receiptTotal, is also the name of the field in Figures at which the keypad
 * starts.
 */
export const allowance: Action = {
  key: 'CustomAllowance',
  icon: 'discount',
  text: paymentTexts.allowance,
  isOffered: mayLetOff,
  tap: (screen) => askFigure(screen, 'CustomAllowance'),
};

const receiptTotal: Action = {
  key: 'TotalReciept',
  icon: 'money',
  text: texts.receiptTotal,
  isOffered: mayFindMoney,
  tap: (screen) => askFigure(screen, 'TotalReciept'),
};

function mayLetOff({ tolka }: CollectingScreen): boolean {
  // Any value of the setting other than the number 1 leaves the allowance out.
  return tolka.getSetting('SupportCustomAllowance', 0) === 1;
}
/** The app finds the money for what is typed, as cash. A cash invoice is paid as a whole. */
function mayFindMoney({ collection }: CollectingScreen): boolean {
  return collection.terms.cash.isTaken && !collection.isCashInvoice;
}

/** What a collection comes to. Any of it can be typed: what the receipt has to say, what the customer hands over, and what he is let off. */
interface Figures {
  readonly TotalReciept: number;
  readonly TotalPayment: number;
  readonly CustomAllowance: number;
}

/**
 * Opens one keypad for up to three figures that depend on each other, beginning with the one whose
 * key was tapped. The receipt total and the payment both end in pay, which turns them into cash;
 * the allowance changes the collection directly.
 */
function askFigure(screen: CollectingScreen, first: keyof Figures): Promise<boolean> {
  const { collection, utils, ways } = screen;
  const pay = (value: number) => {
    // Read at each call, not once when the keypad opens, because an earlier entry may have changed
    // the payment.
    const { payment, terms, toMoney } = collection;
    // The part paid by other means than cash, which stays as it is. Of 100 paid with 30 in cash it
    // is 70: typing 90 makes the cash 20, and typing 60 is refused, since the cash would have to
    // be negative. Typing exactly 70 sets the cash to 0.
    const otherwise = toMoney(payment.InvoicePaymentVal - payment.totalOf(CASH));
    if (value < otherwise) return screen.refuse('PaidOtherwise', utils.moneyText(otherwise));
    ways.enter(CASH, [{ ...ownCash(terms), Value: toMoney(value - otherwise) }]);
    return true;
  };
  const keypad = new UnitQuantity<Figures>(screen, {
    title: () => screen.text(texts.payment),
    fieldList: [
      {
        fieldName: 'TotalReciept',
        fieldType: 'money',
        title: texts.receiptTotal,
        // Asked again for the field, because the keypad may have been opened by the allowance key,
        // whose own condition says nothing about cash.
        isOffered: () => mayFindMoney(screen),
        confirm: (_, total) => {
          // What is typed is the total on the receipt, not the money. paymentFor works back from
          // it to the payment, using the ticked invoices and what has been entered, the allowance
          // included; only then can pay find the cash.
          const { entered, ticked, toMoney } = collection;
          return pay(paymentFor(total, ticked, { ...entered, toMoney }));
        },
      },
      {
        fieldName: 'TotalPayment',
        fieldType: 'money',
        title: paymentTexts.paid,
        isOffered: () => mayFindMoney(screen),
        confirm: (_, value) => pay(value),
      },
      {
        fieldName: 'CustomAllowance',
        fieldType: 'money',
        title: paymentTexts.allowance,
        isOffered: () => mayLetOff(screen),
        confirm: (_, value) => {
          // The limit is what the terms ask for the invoices, and reaching it is allowed: at 85,
          // an allowance of 85 is taken and 90 is refused.
          const most = collection.terms.InvoiceTotalVal;
          if (value > most) return screen.refuse('ExceedTotalSelectedInvoices', utils.moneyText(most));
          collection.change({ InvoiceCustomAllowance: value });
          return true;
        },
      },
    ],
  });
  // Getters, not copied values, since confirming one figure can change the others. Whoever reads a
  // figure gets what the collection holds at that moment.
  const figures: Figures = {
    get TotalReciept() {
      return collection.receipt.ReceiptTotalVal;
    },
    get TotalPayment() {
      return collection.payment.InvoicePaymentVal;
    },
    get CustomAllowance() {
      return collection.entered.InvoiceCustomAllowance;
    },
  };
  return keypad.ask(figures, first);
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
  // Starts from what was entered before, so a second visit edits the details. For a cash invoice
  // the album is not handed over at all.
  const answer = await tolka.showOptions({
    labelTitle: paymentTexts.details,
    CustomerID: customer.CustomerID,
    RTVRefNumber: entered.ReceiptRefNumber,
    RTVRefNotes: entered.ReceiptNote,
    ...(!isCashInvoice && { VoucherImages: albumOf(entered.pictures) }),
  });
  // Without an answer the earlier details stay untouched.
  if (!answer) return;
  // A number or note that comes back empty is stored as null, so clearing a field removes the old
  // entry.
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
    // The privilege is looked up for this type of document and comes before the checks, so a user
    // without it is not asked questions about a draft he cannot print.
    if (!(await tolka.getVouPri(vou.VouTypeCode, tolka.VouPrivilegPrintDraft)))
      return core.showMessage('NoPrivilegeToAccess');
    // When the checks are not agreed to, nothing is printed and no further message is shown from
    // here.
    if (!(await agree(collectionChecks, { collection }, asker))) return undefined;
    // A blank for a number is what a draft shows, and no saved document has it.
    const unnumbered = { ...vou, VouNumber: ' ' };
    const { isCashInvoice } = collection;
    const record = {
      VoucherCode: vou.VouTypeCode,
      VoucherType: vou.VouTypeID,
      VoucherNumber: ' ',
      isCashInvoice,
    };
    // The content comes from writeReceipt, working in the transaction that printDraft supplies. It
    // gets the unnumbered copy and no signatures.
    return app.printing.printDraft(record, (tx) =>
      writeReceipt(tx, new DocumentSave(app, tx), collection, { vou: unnumbered, signed: {} }, true),
    );
  },
};

/**
 * The first two keys have conditions of their own and may be missing; the other three are listed
 * without one.
 */
export const paymentActions: readonly Action[] = [allowance, receiptTotal, details, printDraft, customerInfo];
