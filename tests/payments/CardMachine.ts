/**
 * The card machine on a counter. It charges whenever it is told to, and answers as badly as chance wants it. What it has taken stands on its
 * display, for whoever looks there.
 */
import type { PaymentDevices, SpanReply, SpanRequest } from '../../src/platform/device/DeviceInfo.ts';
import type { Random } from '../faults/random.ts';

export interface MachinePayment {
  /** By which the app knows it. */
  order: string;
  /** By which the bank does. */
  id: string;
  amount: number;
  CustomerID: number;
}

const ANSWERS = [
  { pays: 8, refuses: 1, isOff: 1, isSilent: 1, paysInSilence: 1, paysSlowly: 2 },
  { pays: 3, refuses: 1, isOff: 1, isSilent: 3, paysInSilence: 4, paysSlowly: 3 },
];

export class CardMachine implements Pick<PaymentDevices, 'spanPayment'> {
  readonly payments: MachinePayment[] = [];
  #answers: (typeof ANSWERS)[number];
  #random: Random;
  /** What a cashier has ended there before a card came. */
  #ended = new Set<string>();

  constructor(random: Random) {
    this.#answers = random.pick(ANSWERS);
    this.#random = random;
  }

  async spanPayment({ paymentUniqueID: order, PaymentVal }: SpanRequest): Promise<SpanReply | undefined> {
    const answer = this.#random.pickBy(this.#answers);
    if (answer === 'isOff') throw new Error('The machine is switched off');
    if (answer === 'isSilent') return undefined;
    if (answer === 'paysSlowly') await new Promise((resolve) => setTimeout(resolve, 60_000));
    if (answer === 'refuses' || this.#ended.has(order))
      return { ResponseCodeData: { IsApproved: false, Description: 'No card' } };
    const id = `card ${crypto.randomUUID().slice(0, 8)}`;
    this.payments.push({ order, id, amount: PaymentVal, CustomerID: Number(order.split('_')[0]) });
    if (answer === 'paysInSilence') return undefined;
    return { ResponseCodeData: { IsApproved: true }, RRN: id, TerminalID: 'T1', Amount: PaymentVal };
  }

  /** Ends what still waits for a card, and tells what was taken. */
  look(order: string): MachinePayment | undefined {
    this.#ended.add(order);
    return this.payments.find((one) => one.order === order);
  }
}
