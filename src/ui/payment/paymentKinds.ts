/** The kinds of payments, by the numbers that the company and its documents know them by, and how each is entered. */
import type { IconName } from '../../kit/icon.ts';

export const CASH = 1;
export const CHEQUE = 2;
export const CREDIT_CARD = 3;
export const ATM = 4;
export const WIRE_TRANSFER = 5;
export const WALLET = 8;
export const HALA = 9;
export const LOYALTY_POINTS = 11;
export const TAMARA = 12;
export const GEIDEA = 13;
/** What the customer has with the company on its books. */
export const CUSTOMER_BALANCE = 31;
export const GEIDEA_NEARPAY = 34;
export const SPAN = 35;
export const ADVANCE_NOTE = 69;

/** Kinds that a terminal or a gateway takes while the document is saved. */
export const CHARGED_AT_SAVE: readonly number[] = [HALA, TAMARA, GEIDEA, GEIDEA_NEARPAY, SPAN];
/** All that is taken online. A wallet is asked for the money before the save. */
export const ONLINE: readonly number[] = [WALLET, ...CHARGED_AT_SAVE];

/** Gateways, which can give money back. */
export const REFUNDABLE: readonly number[] = [HALA, TAMARA];

const IN_ADVANCE: readonly number[] = [
  CASH,
  CHEQUE,
  CREDIT_CARD,
  ATM,
  WIRE_TRANSFER,
  WALLET,
  HALA,
  CUSTOMER_BALANCE,
];

/** Where people queue, and the card machines stand. */
const AT_COUNTER: readonly number[] = [CASH, CHEQUE, CREDIT_CARD, ATM, WIRE_TRANSFER, SPAN, ADVANCE_NOTE];

/** Whether a document takes this kind at all, by the code of its number and the place where it is made. The company leaves out more. */
export function isTakenFor(code: string, type: number, isAtCounter = false): boolean {
  if (isAtCounter) return AT_COUNTER.includes(type);
  if (type === SPAN) return false;
  if (code === 'ADVANCENOTE') return IN_ADVANCE.includes(type);
  return type !== CUSTOMER_BALANCE && !(code === 'RECEIPT' && type === TAMARA);
}

interface PaymentForm {
  icon: IconName;
  /** Whether such payments are entered one by one, each with its number. Others are one amount. */
  hasLines?: true;
}

/** How each kind is entered and shown. What is not named here is not taken. */
export const paymentForms: Readonly<Record<number, PaymentForm>> = {
  [CASH]: { icon: 'cash' },
  [CHEQUE]: { icon: 'sign', hasLines: true },
  [CREDIT_CARD]: { icon: 'card', hasLines: true },
  [ATM]: { icon: 'card', hasLines: true },
  [WIRE_TRANSFER]: { icon: 'bank', hasLines: true },
  [WALLET]: { icon: 'money' },
  [HALA]: { icon: 'mobile' },
  [LOYALTY_POINTS]: { icon: 'gift' },
  [TAMARA]: { icon: 'mobile' },
  [GEIDEA]: { icon: 'card' },
  [CUSTOMER_BALANCE]: { icon: 'money' },
  [GEIDEA_NEARPAY]: { icon: 'card' },
  [SPAN]: { icon: 'card' },
  [ADVANCE_NOTE]: { icon: 'money' },
};
