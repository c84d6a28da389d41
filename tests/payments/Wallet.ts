/**
 * The wallet device beside a phone. It knows payments by their amount and time alone, has a clock of its own, and answers as badly as
 * chance wants it.
 */
import type { Role } from '../../sandbox/demo/owners.ts';
import type { PaymentDevices } from '../../src/platform/device/DeviceInfo.ts';
import type { Random } from '../faults/random.ts';

export interface WalletPayment {
  id: string;
  amount: number;
  /** By its own clock. */
  time: number;
  CustomerID: number;
  seller: Role;
}

/** Who stands before it. */
type Payer = Pick<WalletPayment, 'CustomerID' | 'seller'>;

const ANSWERS = [
  { pays: 8, refuses: 1, isSilent: 1, paysInSilence: 1, paysSlowly: 2 },
  { pays: 3, refuses: 1, isSilent: 4, paysInSilence: 4, paysSlowly: 1 },
];

export class Wallet implements Pick<PaymentDevices, 'momkinPay' | 'momkinGetTransactions'> {
  readonly payments: WalletPayment[] = [];
  /** How often it answers how. */
  #answers: (typeof ANSWERS)[number];
  #random: Random;
  #now: () => number;
  #payer: () => Payer;

  constructor(random: Random, now: () => number, payer: () => Payer) {
    this.#answers = random.pick(ANSWERS);
    this.#random = random;
    this.#now = now;
    this.#payer = payer;
  }

  async momkinPay(amount: number): Promise<unknown> {
    const answer = this.#random.pickBy(this.#answers);
    if (answer === 'refuses') throw new Error('The customer has too little in his wallet');
    if (answer === 'isSilent') return undefined;
    const id = `wallet ${crypto.randomUUID().slice(0, 8)}`;
    this.payments.push({ id, amount, time: this.#now(), ...this.#payer() });
    if (answer === 'paysInSilence') return undefined;
    if (answer === 'paysSlowly') await new Promise((resolve) => setTimeout(resolve, 60_000));
    return JSON.stringify({ id, amount });
  }

  async momkinGetTransactions(from: Date, to: Date): Promise<unknown> {
    if (this.#random.isOnceIn(5)) return undefined;
    const isListed = ({ time }: WalletPayment) => from.getTime() <= time && time <= to.getTime();
    return JSON.stringify(this.payments.filter(isListed).map(({ amount, id }) => ({ amount, id })));
  }
}
