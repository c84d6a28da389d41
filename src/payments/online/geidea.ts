/** Geidea, a terminal app that takes cards. */
import { readObject } from '../../base/encodings.ts';
import { GEIDEA } from '../../ui/payment/paymentKinds.ts';
import { type Terminal, TerminalRefusal } from './TerminalLink.ts';

/** The code by which it says that there is no such payment. */
const NO_SUCH_PAYMENT = 1038;

/** The reply made readable: a list in it may come as a text within the text. */
const repaired = (text: string): string => text.replace(/":"\[\{/, '":[{').replace(/\}\]"\}/, '}]}');

/**
 * The order id may come in either spelling. All fields are optional, because they are read from a
 * text that the terminal app has written.
 */
interface GeideaPayment {
  order_id?: string;
  ORDER_ID?: string;
  transaction_status?: string;
  formatted_amount?: unknown;
}

/** What it knows of a payment, or why it does not say. */
interface GeideaFound {
  /**
   * `message` is a list where a payment was found, and may be plain text otherwise.
   */
  code?: number;
  message?: GeideaPayment[] | string;
}

/**
 * Only the first payment of the list is looked at; text or an empty list gives undefined.
 */
const paymentIn = ({ message }: GeideaFound): GeideaPayment | undefined =>
  Array.isArray(message) ? message[0] : undefined;

/** It was asked for this payment, and need not name it. */
const isAbout = (id: string, { order_id, ORDER_ID }: GeideaPayment = {}): boolean =>
  (order_id ?? ORDER_ID ?? id) === id;

/**
 * The `read` functions give undefined for an answer that names another payment, so a reply left
 * from an earlier sale is not taken for this one.
 */
export const geidea: Terminal = {
  PaymentType: GEIDEA,
  setting: 'geideaSetting',
  notSupported: 'geideaNotSupported',
  interrupted: 'geideaOperationInterrupted',
  endings: {
    Aborted: 'geideaPaymentAbortedMsg',
    Declined: 'geideaPaymentFailedMsg',
    Failed: 'geideaPaymentOtherMsg',
    NotExist: 'geideaPaymentNotExistMsg',
  },
  silent: 'attemptsCheckGeideaPayment',
  error: 'nativeError',
  async prepare(link) {
    // The app has to be installed before it can be registered with its terminal id.
    await link.tell('appInstalledOrNot', 'appInstalledOrNot', [], 'appInstalled');
    const { status } = await link.ask('geideaRegister', 'register', [link.request.TID], {
      read: ([status]) => ({ status, text: 'GeideaRegisterationStatus' }),
    });
    // Only "Failed" stops here, before any money is asked for; other statuses let the payment go
    // on.
    if (status === 'Failed') throw new TerminalRefusal('GeideaRegisterationStatus', [status]);
  },
  async purchase(link) {
    const { paymentAmount, paymentUniqueID } = link.request;
    const { status, text: reply } = await link.ask(
      'geideaPurchase',
      'purchase',
      [paymentAmount, paymentUniqueID],
      {
        // A reply without an order id is accepted, one with a different id is not.
        read: ([status, text = '']) =>
          isAbout(paymentUniqueID, readObject(text)) ? { status, text } : undefined,
      },
    );
    if (status === 'Approved') return { status, reply };
    // Any other status than the three known ones counts as failed, with the reply kept to show
    // why.
    return { status: status === 'Aborted' || status === 'Declined' ? status : 'Failed', reply };
  },
  async find(link) {
    const { paymentUniqueID } = link.request;
    const { status, text: reply } = await link.ask(
      'geideaGetLastTransactionByOrderID',
      'getTransactionDetailsBasedOnOrderID',
      [paymentUniqueID],
      {
        answer: 'getLastTransactionByOrderID',
        read: ([status, answer = '']) => {
          // For example, {"message":"[{"a":1}]"} becomes {"message":[{"a":1}]}. Unrepaired, the
          // inner quotes would make it unreadable as JSON.
          const text = repaired(answer);
          return isAbout(paymentUniqueID, paymentIn(readObject(text))) ? { status, text } : undefined;
        },
      },
    );
    const found = readObject(reply) as GeideaFound;
    // Only the code for an unknown payment proves that there is none. After any other failure the
    // outcome stays open, as the payment may exist all the same.
    if (status === 'Failed')
      return found.code === NO_SUCH_PAYMENT ? { status: 'NotExist', reply } : undefined;
    const state = paymentIn(found)?.transaction_status;
    // Only these two states are final; any other leaves the question unanswered.
    return state === 'Approved' || state === 'Declined' ? { status: state, reply } : undefined;
  },
  receiptIn(answer) {
    const payment = paymentIn(readObject(answer));
    // The formatted amount is offered as `amount` too. An answer without a list of payments goes
    // back unchanged.
    return payment ? JSON.stringify({ ...payment, amount: payment.formatted_amount }) : answer;
  },
};
