/**
 * Money that a terminal, a gateway or a wallet takes for a document: last of all, when nothing else can stop its save. The customer is
 * charged once, however often it is tried.
 */
import type { App } from '../app.ts';
import { readObject } from '../base/encodings.ts';
import { messages } from '../base/translations.ts';
import type { Charge } from '../payments/online/services.ts';
import type { PaymentTaken } from '../payments/online/takePayment.ts';
import type { Check } from '../ui/asking/agree.ts';
import type { OfferedPaymentType } from '../ui/payment/paymentFacts.ts';
import { GEIDEA, GEIDEA_NEARPAY, HALA, SPAN, TAMARA, WALLET } from '../ui/payment/paymentKinds.ts';
import { isAsked, onlinePayments, type Payment, type PaymentLine } from '../ui/payment/paymentOf.ts';
import type { WaysToPay } from '../ui/payment/WaysToPay.ts';

messages({
  TransactionSuccessfully: ['The customer has paid {0}', 'دفع العميل {0}', 'Le client a payé {0}'],
  WalletHasPaid: [
    'The customer has paid {0} with his wallet',
    'دفع العميل {0} بمحفظته',
    'Le client a payé {0} avec son portefeuille',
  ],
  'WalletHasPaid.more': [
    'It counts for this document. If you have taken cash for it, give it back.',
    'يُحتسب المبلغ لهذا المستند. إذا استلمت نقدًا بدلًا منه، فأعده إلى العميل.',
    'Ce paiement compte pour ce document. Si vous avez encaissé des espèces à la place, rendez-les.',
  ],
});

export interface ChargedDocument {
  app: App;
  /** Tells it from others, also after a restart. */
  id: string;
  CustomerID: number;
  /** What the document comes to. */
  due: number;
  /** His payments, as they were entered. */
  payments: readonly PaymentLine[];
  /** Those of them that go over a terminal, a gateway or a wallet, with the amounts that nobody typed. */
  online: readonly PaymentLine[];
  pay(payments: readonly PaymentLine[]): void;
  /** The numbers that it will have; nothing without a receipt. */
  numbers: Pick<Charge, 'transactionDate' | 'invoice' | 'receipt'> | undefined;
  rehearse(): Promise<boolean>;
}

type Paid = Pick<ChargedDocument, 'CustomerID' | 'due' | 'id'>;

/** With what a terminal has answered. Of a card machine the receipt names the payment as the bank does. */
export const paidBy = (payment: PaymentLine, { id, reply }: PaymentTaken): PaymentLine => ({
  ...payment,
  attempt: id,
  ...(payment.PaymentTypeID === SPAN && { Number: String(readObject(reply).RRN ?? '') }),
  ...(reply !== null && { MomknPaymentInfo: reply }),
});

/** The payment at a terminal whose slip may follow the paper: `printing.print({ …, voucherPaymentTransactionID })`. */
export const slipFor = ({ lines }: Pick<Payment, 'lines'>): string | undefined =>
  lines.find(
    ({ Checked, PaymentTypeID }) =>
      Checked === 1 && (PaymentTypeID === GEIDEA || PaymentTypeID === GEIDEA_NEARPAY),
  )?.attempt;

/** Asks the customer's money of whoever takes it. Nothing when it was not taken. */
export const takeMoney = (
  { sales }: App,
  { CustomerID, due, id }: Paid,
  { PaymentTypeID, Value = 0 }: PaymentLine,
  numbers: NonNullable<ChargedDocument['numbers']>,
): ReturnType<App['sales']['takePayment']> =>
  sales.takePayment({
    PaymentType: PaymentTypeID,
    CustomerID,
    documentId: id,
    paymentAmount: Value,
    transactionAmount: due,
    ...numbers,
  });

/** Asks for what the customer pays in this way. A wallet takes it at once, not while the document is saved. */
export async function askPayment(
  ways: WaysToPay,
  type: OfferedPaymentType,
  charged: () => Omit<ChargedDocument, 'rehearse'>,
): Promise<void> {
  if ((await ways.ask(type)) && type.PaymentType === WALLET) await payByWallet(ways, charged());
}

export async function payByWallet(
  ways: WaysToPay,
  charged: Omit<ChargedDocument, 'rehearse'>,
): Promise<void> {
  const payment = ways.payments.find(isAsked);
  if (!payment?.Value || !charged.numbers) return;
  const taken = await takeMoney(charged.app, charged, payment, charged.numbers);
  if (taken === 'otherAmount') {
    await ways.ask(ways.types.find(({ PaymentType }) => PaymentType === WALLET)!);
    return payByWallet(ways, charged);
  }
  // What nobody knows yet stays in sight: the save looks for it again.
  if (taken === 'unknown') return;
  ways.enter(WALLET, taken ? [paidBy(payment, taken)] : []);
  const { core, utils } = charged.app;
  if (taken) core.tell('TransactionSuccessfully', [utils.moneyText(payment.Value)]);
}

/** The app may have been killed right after a wallet had taken the money. */
const isFound: Check<ChargedDocument> = (document) => {
  const asked = document.payments.find(isAsked);
  return asked && { message: 'Loading', fetch: () => find(document, asked) };
};

async function find(document: ChargedDocument, asked: PaymentLine): Promise<boolean> {
  const { app, CustomerID, id } = document;
  const { PaymentTypeID: PaymentType, Value: paymentAmount = 0 } = asked;
  const found = await app.sales.findPayment({ PaymentType, CustomerID, documentId: id, paymentAmount });
  if (found === 'unknown') return false;
  const isTaken = found && found !== 'kept';
  // Until now the document was to be paid in another way.
  if (isTaken) await app.core.showMessage('WalletHasPaid', [app.utils.moneyText(paymentAmount)]);
  replace(document, asked, isTaken ? [paidBy(asked, found)] : []);
  return found !== 'kept';
}

const isCharged: Check<ChargedDocument> = (document) => {
  const payment = document.online.find(({ attempt }) => !attempt);
  return payment && { message: 'Loading', fetch: () => charge(document, payment) };
};

async function charge(document: ChargedDocument, payment: PaymentLine): Promise<boolean> {
  if (!document.numbers || !(await document.rehearse())) return false;
  const taken = await takeMoney(document.app, document, payment, document.numbers);
  if (typeof taken !== 'object') return false;
  replace(document, payment, [paidBy(payment, taken)]);
  return true;
}

function replace(
  document: ChargedDocument,
  { PaymentTypeID }: PaymentLine,
  lines: readonly PaymentLine[],
): void {
  const others = document.payments.filter((line) => line.PaymentTypeID !== PaymentTypeID);
  document.pay([...others, ...lines]);
}

/** The last checks of a document that is paid: `lastChecks: chargeChecks.map(…)`, each over the document as it is then. */
export const chargeChecks = [isFound, isCharged] as const;

// What the salesman reads when the document is saved ------------------------------------------------------------------

const byCard = ['{0} was paid by card', 'تم دفع {0} بالبطاقة', '{0} ont été payés par carte'] as const;

const numbered = ['Payment number {1}', 'رقم العملية {1}', 'Paiement numéro {1}'] as const;

const silent = [
  'The terminal has not confirmed {0}',
  'لم يؤكد جهاز الدفع مبلغ {0}',
  "Le terminal n'a pas confirmé {0}",
] as const;

const isAskedLater = [
  'The document is saved. It is asked again later.',
  'تم حفظ المستند وسيُعاد الاستعلام لاحقًا.',
  'Le document est enregistré. Il sera interrogé plus tard.',
] as const;

messages({
  halaPaymentSuccessfulMsg: ['{0} was paid with Hala', 'تم دفع {0} عبر هلا', '{0} ont été payés avec Hala'],
  'halaPaymentSuccessfulMsg.more': numbered,
  tamaraPaymentSuccessfulMsg: [
    '{0} was paid with Tamara',
    'تم دفع {0} عبر تمارا',
    '{0} ont été payés avec Tamara',
  ],
  'tamaraPaymentSuccessfulMsg.more': numbered,
  geideaPaymentSuccessfulMsg: byCard,
  'geideaPaymentSuccessfulMsg.more': numbered,
  geideaPaymentNoResponseMsg: silent,
  'geideaPaymentNoResponseMsg.more': isAskedLater,
  geideaNearpayPaymentSuccessfulMsg: byCard,
  'geideaNearpayPaymentSuccessfulMsg.more': numbered,
  geideaNearpayPaymentNoResponseMsg: silent,
  'geideaNearpayPaymentNoResponseMsg.more': isAskedLater,
});

const takenMessages: Readonly<Record<number, string>> = {
  [HALA]: 'halaPaymentSuccessfulMsg',
  [TAMARA]: 'tamaraPaymentSuccessfulMsg',
  [GEIDEA]: 'geideaPaymentSuccessfulMsg',
  [GEIDEA_NEARPAY]: 'geideaNearpayPaymentSuccessfulMsg',
};

/** What is told of a payment without an answer. Only terminals may fall silent. */
const silentMessages: Readonly<Record<number, string>> = {
  [GEIDEA]: 'geideaPaymentNoResponseMsg',
  [GEIDEA_NEARPAY]: 'geideaNearpayPaymentNoResponseMsg',
};

/**
 * In the end the salesman sees what a terminal or a gateway has taken, and under which number. A card machine stands before him, and has said so
 * itself.
 */
export function tellCharge({ core, sales, utils }: App, paid: Payment) {
  const [payment] = onlinePayments(paid);
  if (!payment || payment.PaymentTypeID === SPAN) return undefined;
  const type = payment.PaymentTypeID;
  const reply = sales.readPaymentReply(type, payment.MomknPaymentInfo);
  const amount = utils.moneyText(reply?.amount ?? payment.Value);
  return () =>
    payment.MomknPaymentInfo
      ? core.showMessage(takenMessages[type]!, [amount, reply?.reference ?? ''])
      : core.showMessage(silentMessages[type]!, [amount]);
}
