/**
 * A colleague for whoever tries alone how money is handed over: he speaks by the mailbox as a phone does, and books what he takes or gives. At
 * `/practice` he is told how to behave.
 */
import { toToday, toTolkaString } from '../src/base/dates.ts';
import type { CashTransfer } from '../src/data/tables/cashTransfers.ts';
import {
  type HandedPayment,
  type Person,
  type Transfer,
  TransferStatus,
  toldApart,
  transferRows,
} from '../src/dayclose/cash-transfer/transfer.ts';
import { type Given, Handshake, type Ledger, type Mailbox } from '../src/documents/handshake/Handshake.ts';
import { staff } from './demo/owners.ts';
import { voucherKinds } from './demo/vouchers.ts';
import type { Letter, Post } from './operations/mailbox.ts';
import type { Batch, Records, Uploaded } from './records.ts';

export const MOODS = {
  accepts: 'takes what he is given',
  rejects: 'rejects what he is given',
  leaves: 'leaves before he is given anything',
  silent: 'does not answer',
  gives: 'has money to give',
} as const;
export type Mood = keyof typeof MOODS;

/** Nobody reads and decides at once: he takes so many seconds. */
const THINKS = 3;

const { youssef } = staff;
const transferVou = voucherKinds.find(({ VouTypeCode }) => VouTypeCode === 'CASHTRANSFER')!;
const own = { HHUserID: 107, RouteID: 7 };

/** What he has collected. */
const cash = { CurrencyID: 1, PaymentType: 1, PaymentNumber: '', TransferredPaymentValue: 150 };
/**
 * With the cash this makes 475.5, the sum that a salesman reads when the colleague gives.
 */
const cheque = { CurrencyID: 1, PaymentType: 2, PaymentNumber: '20071', TransferredPaymentValue: 325.5 };
const details = {
  BankID: 0,
  BankBranchID: 0,
  BankAccountID: 0,
  CheckDueDate: '',
  CreditCardTypeID: 0,
  VoucherType: 0,
  VoucherNumber: '',
  CommissionRatio: 0,
  CommissionValue: 0,
};

interface Conversation {
  handshake: Handshake<HandedPayment>;
  /** Since something has happened. */
  turns: number;
}

/**
 * Each call of turn moves the handshake with one salesman a step on. The handshake reaches the
 * outside through two objects made here: a mailbox on the company's post, and a ledger which
 * answers from his offers, his refusals and the vouchers that the company has of him. Offers and
 * refusals live in memory only, vouchers in the records.
 */
export class Colleague {
  readonly id = youssef.OwnerID;
  #mood: Mood = 'accepts';
  readonly #records: Promise<Records>;
  readonly #now: () => Date;
  /** With each salesman. */
  readonly #conversations = new Map<number, Conversation>();
  /** His own offers without an answer. */
  readonly #offers = new Map<string, { lines: readonly HandedPayment[]; standing: Given }>();
  /**
   * The ids of transfers that he has turned down. The ledger looks here, so that a question about
   * the same id gets the same answer after the conversation has ended.
   */
  readonly #refused = new Set<string>();

  constructor(records: Promise<Records>, now: () => Date) {
    this.#records = records;
    this.#now = now;
  }

  /**
   * Whether he gives or takes is settled when a conversation begins, so those in which nobody has
   * offered anything are dropped and begin anew with the new mood. Where an offer is open the
   * conversation stays, because its answer is still due.
   */
  set mood(mood: Mood) {
    this.#mood = mood;
    for (const [partner, { handshake }] of this.#conversations)
      if (!handshake.own && !handshake.theirs) this.#conversations.delete(partner);
  }

  /** Once for each time that somebody asks whether he has written. */
  async turn(post: Post, partner: number): Promise<void> {
    // He returns before a handshake exists or a letter is read, so whatever the salesman writes
    // stays in its box.
    if (this.#mood === 'silent') return;
    const now = this.#conversations.get(partner) ?? this.#begin(post, partner);
    this.#conversations.set(partner, now);
    const { handshake } = now;
    await handshake.turn();
    const { end, isMet, own: offered, theirs } = handshake;
    // Counts the turns in a row in which the two have met or an offer lies before him; a turn with
    // neither sets it back to 0. With THINKS at 3 he acts on the third.
    now.turns = isMet || theirs ? now.turns + 1 : 0;
    if (now.turns >= THINKS && !offered) {
      // An offer before him is answered first, whatever the mood: only one who rejects refuses it,
      // so one who leaves or gives accepts it too. After his own offer the method returns early
      // and keeps the conversation, because the answer has yet to come.
      if (theirs) await (this.#mood === 'rejects' ? handshake.refuse() : handshake.accept());
      else if (this.#mood === 'leaves') await handshake.leave();
      else if (this.#mood === 'gives') return this.#offer(handshake);
      else return;
    } else if (!end) return;
    // The next one begins anew.
    this.#conversations.delete(partner);
  }

  #offer(handshake: Handshake<HandedPayment>): void {
    const id = crypto.randomUUID();
    const lines = [cash, cheque].map((payment) => ({ ...details, ...payment }));
    // The offer is in his books before the handshake hears of it, since settle expects to find the
    // id there.
    this.#offers.set(id, { lines, standing: 'offered' });
    handshake.offer({ id, lines });
  }

  #begin(post: Post, partner: number): Conversation {
    // Until a letter of the partner has been read, only the owner is known and the other two
    // numbers are 0. The ledger gets a function instead of this object, so a booking uses what the
    // latest letter said.
    let writer: Person = { OwnerID: partner, HHUserID: 0, RouteID: 0 };
    const heard = ({ from }: Letter) => {
      // Reads by position, in the order in which the mailbox below writes its own sender: user
      // second, route fourth. The names become NaN, but they are skipped.
      const [, HHUserID, , RouteID] = from.map(Number);
      writer = { OwnerID: partner, HHUserID: HHUserID!, RouteID: RouteID! };
    };
    const handshake = new Handshake<HandedPayment>({
      mailbox: this.#mailbox(post, partner, heard),
      ledger: this.#ledger(() => writer),
    });
    handshake.meet(this.#mood === 'gives' ? 'giver' : 'taker');
    return { handshake, turns: 0 };
  }

  #mailbox(post: Post, partner: number, heard: (letter: Letter) => void): Mailbox<HandedPayment> {
    const { OwnerDescLan1, OwnerDescLan2, OwnerDescLan3 } = youssef;
    const from = [-1, own.HHUserID, 0, own.RouteID, OwnerDescLan1, OwnerDescLan2, OwnerDescLan3, ''];
    return {
      send: async ({ id, lines, state }) => post.box(this.id, partner).push({ from, id, lines, state }) > 0,
      read: async (whose) => {
        // A box belongs to a writer and a reader, in this order, so his own letters lie in the one
        // and the partner's in the reverse. Reading takes the oldest letter out; an empty box
        // gives undefined.
        const box = whose === 'own' ? post.box(this.id, partner) : post.box(partner, this.id);
        const letter = box.shift();
        // His own letters must not count here, or he would take himself for the partner.
        if (letter && whose === 'partner') heard(letter);
        return letter && { ...letter, lines: letter.lines as readonly HandedPayment[] };
      },
      clear: async () => {
        post.box(this.id, partner).length = 0;
      },
    };
  }

  // His books ---------------------------------------------------------------------------------------------------------

  #ledger(partner: () => Person): Ledger<HandedPayment> {
    return {
      // Looks through his own offers first, then his refusals, and last the vouchers at the
      // company. An id found in none of them gives undefined.
      find: async (id) => {
        const offer = this.#offers.get(id);
        if (offer) return offer.standing;
        if (this.#refused.has(id)) return 'refused';
        const booked = (await this.#vouchers()).some((one) => one.CashTransferUniqueID === id);
        return booked ? 'taken' : undefined;
      },
      settle: async (id, standing) => {
        const { lines } = this.#offers.get(id)!;
        this.#offers.set(id, { lines, standing });
        // Money leaves his books only now; any other standing is just remembered.
        if (standing === 'given')
          await this.#book({ id, isSender: true, partner: partner(), payments: lines });
      },
      take: async ({ id, lines }) => {
        await this.#book({ id, isSender: false, partner: partner(), payments: toldApart(lines) });
        return true;
      },
      refuse: async (id) => this.#refused.add(id),
      answered: async () => {},
    };
  }

  async #vouchers(): Promise<CashTransfer[]> {
    return (await this.#records).rows('bfruCashTransferHeader', this.id) as unknown as CashTransfer[];
  }

  /** As his phone would have sent it. */
  async #book(transfer: Pick<Transfer, 'id' | 'isSender' | 'partner' | 'payments'>): Promise<void> {
    const now = this.#now();
    // Counts on from the vouchers that the company has of him: after two of them the next gets
    // serial 3, and its number ends in -3.
    const CurrentSerial = (await this.#vouchers()).length + 1;
    const VouNumber = `CTR${this.id}-${CurrentSerial}`;
    const save = { date: toTolkaString(now), fiscDate: toTolkaString(toToday(now)), madeBy: own };
    const vou = { VouTypeID: transferVou.VouTypeID, VouNumber, CurrentSerial };
    const { header, lines } = transferRows(save, vou, {
      ...transfer,
      ownerId: this.id,
      status: TransferStatus.accepted,
      Note: null,
      RefNo: null,
    });
    const { _IsSender, ...sent } = header;
    const batch = { bfruCashTransferHeader: asBatch([sent]), bfruCashTransferDetail: asBatch(lines) };
    await (await this.#records).take(this.id, transfer.id, batch);
  }
}

/**
 * The column names are taken from the first row and the values of each row follow in their own
 * order. So there must be at least one row, and all need the same keys in the same order: {A: 1,
 * B: 2} and {A: 3, B: 4} give f [A, B] and d [[1, 2], [3, 4]].
 */
const asBatch = (rows: readonly object[]): Batch[string] => ({
  f: Object.keys(rows[0]!),
  d: rows.map((row) => Object.values(row) as Uploaded[string][]),
});
