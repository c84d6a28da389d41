/** The terminal apps that take cards: how each is made ready, how it takes money, and how it is asked what became of it. */
import { readObject } from '../../base/encodings.ts';
import { toInt } from '../../core/utils/numbers.ts';
import { type TerminalLink, type TerminalNames, TerminalRefusal } from './TerminalLink.ts';
import './terminalMessages.ts';

/** "NotExist": it has never heard of the payment. */
export type PaymentOutcome =
  | { status: 'Approved'; reply: string }
  | { status: 'Declined' | 'Aborted' | 'NotExist' | 'Failed'; reply: string }
  /** It is still at it, or does not say. */
  | undefined;

export interface Terminal extends TerminalNames {
  /** Where its parameters lie. */
  setting: 'geideaSetting' | 'geideaNearpaySetting';
  interrupted: string;
  prepare(link: TerminalLink): Promise<void>;
  purchase(link: TerminalLink): Promise<PaymentOutcome>;
  find(link: TerminalLink): Promise<PaymentOutcome>;
}

export const parametersOf = ({ setting }: Pick<Terminal, 'setting'>, { app }: Pick<TerminalLink, 'app'>) =>
  (app.tolka[setting] ?? {}) as Record<string, unknown>;

// Geidea ------------------------------------------------------------------------------------------------------------------

/** The code by which it says that there is no such payment. */
const NO_SUCH_PAYMENT = 1038;

/** A list may come as a text within the text. */
const repaired = (text: string): string => text.replace(/":"\[\{/, '":[{').replace(/\}\]"\}/, '}]}');

interface GeideaFound {
  code?: number;
  message?: {
    order_id?: string;
    ORDER_ID?: string;
    transaction_status?: string;
    formatted_amount?: unknown;
  }[];
}

const geidea: Terminal = {
  PaymentType: 13,
  setting: 'geideaSetting',
  notSupported: 'geideaNotSupported',
  interrupted: 'geideaOperationInterrupted',
  error: 'nativeError',
  async prepare(link) {
    await link.tell('appInstalledOrNot', 'appInstalledOrNot', []);
    const [status] = await link.ask('geideaRegister', 'register', [link.request.TID]);
    if (status === 'Failed') throw new TerminalRefusal('GeideaRegisterationStatus', [status]);
  },
  async purchase(link) {
    const { paymentAmount, paymentUniqueID } = link.request;
    const [status = '', reply = ''] = await link.ask('geideaPurchase', 'purchase', [
      paymentAmount,
      paymentUniqueID,
    ]);
    const { order_id, ORDER_ID } = readObject(reply);
    const order = order_id ?? ORDER_ID;
    // It speaks of an earlier payment.
    if (order !== undefined && order !== paymentUniqueID) return undefined;
    if (status === 'Approved') return { status, reply };
    return { status: status === 'Aborted' || status === 'Declined' ? status : 'Failed', reply };
  },
  async find(link) {
    const { paymentUniqueID } = link.request;
    const [status, reply = ''] = await link.ask(
      'geideaGetLastTransactionByOrderID',
      'getTransactionDetailsBasedOnOrderID',
      [paymentUniqueID],
      'getLastTransactionByOrderID',
    );
    const found = readObject(repaired(reply)) as GeideaFound;
    if (status === 'Failed')
      return found.code === NO_SUCH_PAYMENT ? { status: 'NotExist', reply } : undefined;
    const [payment] = Array.isArray(found.message) ? found.message : [];
    if (!payment || (payment.order_id ?? payment.ORDER_ID) !== paymentUniqueID) return undefined;
    if (payment.transaction_status === 'Declined') return { status: 'Declined', reply };
    if (payment.transaction_status !== 'Approved') return undefined;
    return {
      status: 'Approved',
      reply: JSON.stringify({ ...payment, amount: payment.formatted_amount }),
    };
  },
};

export const terminals: Readonly<Record<number, Terminal>> = { 13: geidea };

export const attemptsOf = (terminal: Terminal, link: Pick<TerminalLink, 'app'>) => {
  const parameters = parametersOf(terminal, link);
  const number = (name: string, otherwise: number) => toInt(String(parameters[name] ?? otherwise));
  return {
    NumberOfAttempts: number('NumberOfAttempts', 3),
    AttemptIdleTimeInSecond: number('AttemptIdleTimeInSecond', 30),
    /** 1: the document is wanted although the terminal has fallen silent. */
    ConfirmVoucherAfterTrials: number('ConfirmVoucherAfterTrials', 1),
  };
};
