/** Geidea, a terminal app that takes cards. */
import { readObject } from '../../base/encodings.ts';
import { GEIDEA } from '../../ui/payment/paymentKinds.ts';
import { type Terminal, TerminalRefusal } from './TerminalLink.ts';

/** The code by which it says that there is no such payment. */
const NO_SUCH_PAYMENT = 1038;

/** The reply made readable: a list in it may come as a text within the text. */
const repaired = (text: string): string => text.replace(/":"\[\{/, '":[{').replace(/\}\]"\}/, '}]}');

/** What it knows of a payment. */
interface GeideaFound {
  code?: number;
  message?: {
    order_id?: string;
    ORDER_ID?: string;
    transaction_status?: string;
    formatted_amount?: unknown;
  }[];
}

export const geidea: Terminal = {
  PaymentType: GEIDEA,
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
