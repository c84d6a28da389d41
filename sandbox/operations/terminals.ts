/**
 * A terminal that takes cards and wallets, and gateways for phones, with a ledger of their own: `company.uploaded('PaymentLedger')`
 * has every sum that customers were really charged. Cards pay up to 5,000 at once. The code for phones is always 1234, and holds for
 * five minutes.
 *
 * Who pays with Tamara gets no code: he says yes on his phone after five seconds. One whose number ends in 9 never does.
 *
 * What goes back to a customer stands below 0 in the ledger.
 */
import { readObject } from '../../src/base/encodings.ts';
import type { SpanRequest } from '../../src/platform/device/DeviceInfo.ts';
import { type Company, type Fields, operations, type Reply } from '../operation.ts';
import type { Records } from '../records.ts';

/**
 * One row of the ledger. Repeated requests are recognised by `OrderID`, refunds look for
 * `Reference`.
 */
export interface Charged {
  /** By which the app knows the payment. */
  OrderID: string;
  /** By which the bank does. */
  Reference: string;
  /**
   * Set by whatever charged: 13 for `purchase`, 34 for `nearpayPurchase`, 35 for `spanPayment`, 8
   * for `momkinPay`, 12 for Tamara and 9 for other gateways. A refund keeps the type of its
   * payment.
   */
  PaymentType: number;
  Amount: number;
  /** When, in milliseconds. */
  Time: number;
  /** Of whom, where he has paid on his own phone. */
  Phone: string | null;
}

/**
 * Compared with `>`, so exactly 5,000 is still charged and 5,000.01 is declined.
 */
const MOST = 5_000;
export const PHONE_CODE = '1234';
/**
 * In milliseconds, as the clock is read with `getTime()`.
 */
const CODE_HOLDS = 5 * 60_000;
const TAMARA_GATEWAY = 3;
const CUSTOMER_TAKES = 5_000;

interface Asked {
  time: number;
  /** Of the document that is to be paid. */
  number: string;
}

/**
 * An answer's name need not be that of the command: `getTransactionDetailsBasedOnOrderID` answers
 * as `getLastTransactionByOrderID`.
 */
type Answers = [name: string, ...texts: unknown[]][];
type Command = (request: unknown[], ledger: Ledger) => Answers | Promise<Answers>;

/**
 * Holds no payments itself: each method awaits the records of the company, and `all`, `find` and
 * `refund` build on one another.
 */
class Ledger {
  #records: Promise<Records>;
  #now: () => Date;

  constructor({ now, records }: Pick<Company, 'now' | 'records'>) {
    this.#records = records;
    this.#now = now;
  }
  /**
   * The cast checks nothing at run time. It holds as long as `charge` writes the columns that
   * `Charged` names.
   */
  async all(): Promise<Charged[]> {
    return (await this.#records).rows('PaymentLedger') as object[] as Charged[];
  }
  /**
   * Compares strictly, and the ledger keeps order numbers as text, so an order has to be looked up
   * as text too.
   */
  async find(orderId: unknown): Promise<Charged | undefined> {
    return (await this.all()).find(({ OrderID }) => OrderID === orderId);
  }
  /**
   * Doesn't look whether the order was charged before. Whoever must not charge twice calls `find`
   * first, as `refund` and `ConfirmPayment` do.
   */
  async charge(
    PaymentType: number,
    OrderID: string,
    Amount: number,
    Phone: string | null = null,
  ): Promise<Charged> {
    const charged = {
      OrderID,
      Reference: crypto.randomUUID().slice(0, 12),
      PaymentType,
      Amount,
      Time: this.#now().getTime(),
      Phone,
    };
    // Keys and values come from the same object in the same order, so each value stands under its
    // own column.
    const row = { f: Object.keys(charged), d: [Object.values(charged)] };
    // Booked under owner 0, with a new batch id for each charge. The payment is returned only once
    // the records have taken it.
    await (await this.#records).take(0, crypto.randomUUID(), { PaymentLedger: row });
    return charged;
  }
  /**
   * The refund is an order of its own, named after the first: 250 for order A7 becomes -250 for
   * `back A7`. A second call finds that row and returns it, so nothing is paid back twice.
   */
  async refund({ Amount, OrderID, PaymentType, Phone }: Charged): Promise<Charged> {
    const order = `back ${OrderID}`;
    return (await this.find(order)) ?? this.charge(PaymentType, order, -Amount, Phone);
  }
}

const json = (value: unknown): string => JSON.stringify(value);
/**
 * The answers about nearpay purchases and transactions travel as base64 of the JSON;
 * `nearpayLogin` and `nearpayReconciliation` send plain JSON.
 */
const coded = (value: unknown): string => Buffer.from(json(value)).toString('base64');

/**
 * Built from the ledger row alone, so a receipt looked up later equals the one given at the
 * purchase. The value is text with two decimals: 12.5 becomes `12.50`.
 */
const receiptOf = ({ Amount, OrderID, Reference }: Charged) => ({
  id: Reference,
  retrieval_reference_number: Reference,
  amount_authorized: { label: { arabic: 'المبلغ', english: 'Amount' }, value: Amount.toFixed(2) },
  is_approved: true,
  transaction_uuid: Reference,
  customer_reference_number: OrderID,
});

/**
 * Each command gets its arguments by position from the parsed request. The keys become operations
 * below, so renaming one changes what a terminal must call.
 */
const commands: Record<string, Command> = {
  appInstalledOrNot: () => [],
  register: () => [['register', 'Registered']],
  async purchase([amount, order], ledger) {
    // Declined before anything is booked, so a later lookup of this order finds no payment.
    if (Number(amount) > MOST) return [['purchase', 'Declined', json({ order_id: order })]];
    const { Amount, Reference } = await ledger.charge(13, String(order), Number(amount));
    return [['purchase', 'Approved', json({ order_id: order, amount: Amount, rrn: Reference })]];
  },
  async getTransactionDetailsBasedOnOrderID([order], ledger) {
    const name = 'getLastTransactionByOrderID';
    const found = await ledger.find(order);
    if (!found) return [[name, 'Failed', json({ code: 1038, message: 'No such payment' })]];
    const payment = {
      order_id: order,
      transaction_status: 'Approved',
      formatted_amount: found.Amount,
      rrn: found.Reference,
    };
    return [[name, 'Success', json({ message: [payment] })]];
  },
  reconciliation: () => [['reconciliation', 'Approved']],

  nearpayAppInstalledOrNot: () => [],
  nearpayLogin: () => [['nearpayLogin', json({ result: { session_uuid: crypto.randomUUID() } })]],
  async nearpayPurchase([, , , order, , hundredths], ledger) {
    // This amount comes in hundredths: 500000 is 5,000 and passes, 500001 is 5,000.01 and is
    // declined.
    const amount = Number(hundredths) / 100;
    // The charge sits inside the choice, so a declined amount never reaches the ledger.
    const result =
      amount > MOST
        ? { declined_receipt: [{ is_approved: false }] }
        : { approved_receipts: [receiptOf(await ledger.charge(34, String(order), amount))] };
    return [['nearpayPurchase', coded({ result })]];
  },
  // Hands out the order itself as `uuid`, because `nearpayGetTransaction` looks up its third
  // argument as an order.
  async nearpayGetTransactionsList([, , order], ledger) {
    const found = await ledger.find(order);
    const result = found
      ? { transactions: [{ uuid: order, customer_reference_number: order }] }
      : { failure_message: 'Transaction not found' };
    return [['nearpayGetTransactionsList', coded({ result })]];
  },
  async nearpayGetTransaction([, , order], ledger) {
    const found = await ledger.find(order);
    return [['nearpayGetTransaction', coded({ result: { receipts: found ? [receiptOf(found)] : [] } })]];
  },
  nearpayReconciliation: () => [['nearpayReconciliation', json({ result: { id: 1 } })]],

  /** The card machine on the counter. */
  async spanPayment([request], ledger) {
    // Here the amount is compared and booked as it comes, without dividing by 100.
    const { paymentUniqueID, PaymentVal } = request as SpanRequest;
    const refusal = { ResponseCodeData: { IsApproved: false, Description: 'Above the limit of this card' } };
    if (PaymentVal > MOST) return [['spanPayment', json(refusal)]];
    const { Amount, Reference } = await ledger.charge(35, paymentUniqueID, PaymentVal);
    const taken = { RRN: Reference, TerminalID: 'GV-701', Amount };
    return [
      ['spanPayment', json({ ResponseCodeData: { IsApproved: true, Description: 'Approved' }, ...taken })],
    ];
  },

  momkinInitialize([accessKey]) {
    return [['momkinInitialize', json(accessKey ? { state: 'ready' } : { error: 'No access key' })]];
  },
  momkinCheckEligibility: () => [['momkinCheckEligibility', json({ eligible: true })]],
  momkinRequestInstallPermission: () => [['momkinRequestInstallPermission', 'granted']],
  momkinInstallApps: () => [['momkinInstallApps', json({ installed: ['wallet 2.1'] })]],
  momkinUpdateApps: () => [['momkinUpdateApps', 'up to date']],
  momkinForceUpdate: () => [['momkinForceUpdate', json({ installed: ['wallet 2.1'] })]],
  // The caller names no order, so a random one is booked, and the app knows the payment by its
  // `Reference`.
  async momkinPay([amount], ledger) {
    const { Reference } = await ledger.charge(8, crypto.randomUUID(), Number(amount));
    return [['momkinPay', json({ id: Reference, amount })]];
  },
  // Takes a minute more than asked: with `to` at 10:05:00, a payment at 10:06:00 still counts. A
  // moment that cannot be read becomes NaN, which fails every comparison and gives an empty list.
  // Refunds keep type 8, so they are listed too, below 0.
  async momkinGetTransactions([from, to], ledger) {
    const [first, last] = [from, to].map((moment) => new Date(String(moment)).getTime()) as [number, number];
    const paid = (await ledger.all()).filter(
      ({ PaymentType, Time }) => PaymentType === 8 && first <= Time && Time <= last + 60_000,
    );
    const transactions = paid.map(({ Amount, Reference }) => ({ id: Reference, amount: Amount }));
    return [['momkinGetTransactions', json({ count: transactions.length, transactions })]];
  },
};

/** They are asked by a terminal's address, not by a device of the company. */
export const TERMINAL_COMMANDS = Object.keys(commands);

const refused = (title: string): Reply => ({ success: false, result: json({ title, message: title }) });

export default operations((company) => {
  const ledger = new Ledger(company);
  /** What customers were asked for on their phones, by the number of the request. */
  const asked = new Map<string, Asked>();
  /** What each command has come to, by its id: the same one, sent again, charges nobody. */
  const answered = new Map<string, Promise<Answers>>();
  // Keeps the promise, not its outcome, and stores it without awaiting in between. A repeat that
  // comes while the first is still running therefore waits for the same charge. A command whose
  // promise fails stays failed for that id. Without an id each call gets a new one and counts as
  // new.
  const atTerminal = (command: Command) => async (fields: Fields) => {
    const { id = crypto.randomUUID(), request = '[]' } = fields;
    const answers = answered.get(id) ?? Promise.resolve(command(JSON.parse(request) as unknown[], ledger));
    answered.set(id, answers);
    return { success: true, answers: await answers };
  };
  return {
    ...Object.fromEntries(Object.entries(commands).map(([name, command]) => [name, atTerminal(command)])),
    GetNearpayToken: async () => new Response('a token'),

    // Nothing is charged yet and no amount is kept; `ConfirmPayment` brings it. The document
    // number is remembered for `VoidPayment`.
    RequestPayment: async ({ transactionnumber: number = '' }) => {
      const paymentRequestID = crypto.randomUUID();
      asked.set(paymentRequestID, { time: company.now().getTime(), number });
      return { success: true, result: json({ state: 'requested', id: paymentRequestID }), paymentRequestID };
    },
    /** Asked twice, it charges once. */
    ConfirmPayment: async (fields) => {
      const {
        mobilenumber = '',
        paymentamount,
        paymentgatewayid,
        paymentotp,
        paymentrequestid = '',
      } = fields;
      const isTamara = Number(paymentgatewayid) === TAMARA_GATEWAY;
      // The request's id serves as the order in the ledger. Each refusal below is skipped for a
      // known payment, so a repeat gets the first result even after the code has expired.
      const known = await ledger.find(paymentrequestid);
      // An id never asked for, or voided since, counts as asked at -Infinity. The wait is then
      // endless and the request is refused as expired.
      const waited = company.now().getTime() - (asked.get(paymentrequestid)?.time ?? -Infinity);
      if (!known && waited > CODE_HOLDS) return refused('The request has expired');
      // Tamara refuses at 4,999 ms and agrees from 5,000 ms until the request expires.
      if (!known && isTamara && (waited < CUSTOMER_TAKES || mobilenumber.endsWith('9')))
        return refused('The customer has not confirmed yet');
      if (!known && !isTamara && paymentotp !== PHONE_CODE) return refused('Wrong code');
      const { Amount, Reference } =
        known ??
        (await ledger.charge(isTamara ? 12 : 9, paymentrequestid, Number(paymentamount), mobilenumber));
      return { success: true, result: json({ amount: Amount, id: Reference }) };
    },
    /** Without the answer to a request, it ends all that were made for the document. */
    VoidPayment: async ({ paymentresponse, transactionnumber }) => {
      // This is the id that `RequestPayment` put in its result, not the `Reference` of a payment.
      const { id } = readObject(paymentresponse);
      const ended = [...asked].filter(([one, { number }]) =>
        id ? one === id : number === transactionnumber,
      );
      // All are checked before the first is deleted, so one paid request leaves the others as they
      // were.
      for (const [one] of ended) if (await ledger.find(one)) return refused('It was paid already');
      for (const [one] of ended) asked.delete(one);
      return { success: true, result: json({ state: 'voided' }) };
    },
    /** Asked twice, it pays once. */
    RefundPayment: async ({ paymentresponse }) => {
      // Here the id is the `Reference` that `ConfirmPayment` gave back. The answer carries the
      // refund's own one.
      const { id } = readObject(paymentresponse);
      const paid = (await ledger.all()).find(({ Reference }) => Reference === id);
      if (!paid) return refused('There is no such payment');
      const { Reference } = await ledger.refund(paid);
      return { success: true, result: json({ state: 'refunded', id: Reference }) };
    },
  };
});
