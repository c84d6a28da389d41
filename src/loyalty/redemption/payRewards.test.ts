/*
 * Plays random days of salesmen who pay technicians while the network fails, the app is killed and
 * clocks are turned, and checks that no reward gets lost or is counted twice. A `Life` owns one
 * sandbox company and two phones, picks a step, moves the clock and then compares the phones with
 * `Hands`, its own record of who really holds what. Now and then, and at the end, it lets
 * everything settle; last, it demands that box, notes and uploaded documents agree exactly.
 * Choices come from one seeded generator, so a seed tells its story again.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { type Company, createCompany } from '../../../sandbox/company.ts';
import { tableOf } from '../../../sandbox/data.ts';
import { daysFrom } from '../../../sandbox/demo/days.ts';
import { loyaltyId, owners } from '../../../sandbox/demo/owners.ts';
import { CASH_BOX, technicians, theirCustomer } from '../../../sandbox/demo/technicians.ts';
import { gifts } from '../../../sandbox/loyalty/LoyaltyService.ts';
import { MortalDevice } from '../../../tests/faults/MortalDevice.ts';
import { Random } from '../../../tests/faults/random.ts';
import { smallCompany } from '../../../tests/faults/smallCompany.ts';
import { notedPayouts, type RewardRequest, rewardFunds } from '../../core/product/notedPayouts.ts';
import { findNoted, pay, RequestState, reject, report, takeBack } from './payRewards.ts';
import { documentOf } from './queries.ts';
import { Rewards } from './Rewards.ts';

// To search for longer: ROUNDS=100 npx vitest run payRewards. To repeat a failure: SEED=… with its number.
const { ROUNDS = '3', SEED = '1' } = process.env;

/** How often each happens. */
const OFTEN = {
  ask: 6,
  pay: 12,
  takeBack: 4,
  reject: 1,
  confirm: 2,
  read: 6,
  fail: 7,
  lag: 1,
  move: 1,
  sleep: 1,
  turnClock: 1,
  upload: 1,
  synchronise: 2,
};
/**
 * The weights in `OFTEN` add up to 45, so among 60 steps `pay` comes up about 16 times and `sleep`
 * once or twice.
 */
const STEPS = 60;
const OPERATIONS = [
  'Sync/RequestUploadUpdate',
  'Sync/GetSyncRequest',
  'Sync/ExecuteRoutine',
  'InsertUploadRecords',
  'GetSyncStream',
  'Connect',
];
const FAULTS = ['drop', 'lose', 'cut', 'garbage', 'late:1', 'late:3', 'late:9'] as const;
const HOUR = 3_600_000;

const [gift] = gifts;
const GIFTS = 17;

type Payer = 'salesman' | 'colleague';
const PAYERS: readonly Payer[] = ['salesman', 'colleague'];
/**
 * The id under which the service names a payer in `ResponseBySystemUserID`; `confirm` and
 * `#lookAtNotes` compare with it.
 */
const idOf = (payer: Payer) => loyaltyId(owners[payer].OwnerID);

/** What technicians really have got from somebody, and so what is left in his hands. The app is never asked for it. */
class Hands {
  /**
   * By `RequestID`. Two phones of one salesman share these hands, so a reward given with either is
   * in here once.
   */
  readonly given = new Map<string, RewardRequest>();

  /** Of all that he has given, or of some of it. */
  left(counts = (_: string) => true) {
    // After 20 in cash and 3 gifts this is `CASH_BOX` - 20 and 17 - 3 = 14. With `counts` the sum
    // leaves out what a single phone cannot know of yet.
    const left = { cash: CASH_BOX, gifts: GIFTS };
    for (const { IsGiveaway, RequestID, RequestValue } of this.given.values())
      if (counts(RequestID)) left[IsGiveaway ? 'gifts' : 'cash'] -= RequestValue;
    return left;
  }
}

/**
 * A phone that can be killed in the middle of its work. It belongs to one payer, and remembers for
 * the checks what was given with it, apart from what the app has noted.
 */
class Phone extends MortalDevice {
  readonly name: string;
  readonly payer: Payer;
  /** What was given with this phone. */
  readonly paid = new Set<string>();

  constructor(company: Company, name: string, payer: Payer) {
    super({ company, identifier: name });
    this.name = name;
    this.payer = payer;
    // Ties the device to its owner at the company, before the first download asks for his data.
    company.assign(name, payer);
  }

  override async start(): Promise<void> {
    await super.start();
    // Nobody is there to tap a message away, so each counts as read at once. This has to follow
    // `super.start()`, as it changes the app itself.
    this.app.core.showMessage = async () => {};
  }

  noted(request: RewardRequest) {
    return findNoted(this.app.core, request);
  }

  async shown() {
    // The same sum that `pay` checks a request against, so what is compared here is also what the
    // app would let him spend.
    const { cash, gifts } = await this.app.data.transaction(rewardFunds);
    return { cash, gifts: gifts.get(gift!.ItemID)! };
  }
}

/**
 * One story from a seed: the company, its phones, and what is truly in the hands of each payer.
 * `#steps` change these, the checks below compare them, and `#story` keeps the tale for the error
 * text.
 */
class Life {
  /**
   * The one source of chance. A call more or less anywhere shifts every later choice, and a seed
   * then tells another story.
   */
  readonly #random: Random;
  readonly #company: Company;
  readonly #phones: readonly Phone[];
  readonly #hands = { salesman: new Hands(), colleague: new Hands() };
  /** The clocks of the phones are so much ahead. */
  #ahead = 0;
  readonly #story: string[] = [];

  constructor(seed: number, owners: readonly Payer[]) {
    this.#random = new Random(seed);
    // The faked `Date` is the clock of the phones; the company subtracts what they are ahead. With
    // phones 2 hours ahead that show 10:00, it is 8:00 at the company.
    this.#company = createCompany({ data: smallCompany, now: () => new Date(Date.now() - this.#ahead) });
    const stock = { ItemID: gift!.ItemID, ItemStockQty: GIFTS };
    // Put in before any phone starts, so that the first download already brings the 17 gifts.
    this.#company.change((data) => void tableOf<object>(data, 'bfrdOwnerFoilItemStockQty').push(stock));
    this.#phones = owners.map((owner, index) => new Phone(this.#company, `phone ${index}`, owner));
  }

  async run(): Promise<void> {
    for (const phone of this.#phones) {
      await phone.start();
      // Nothing fails yet: each phone needs its data before the first fault may come.
      expect(await phone.app.sync.firstDownload()).toEqual({ ok: true });
    }
    for (let step = 0; step < STEPS; step++) {
      const phone = this.#random.pick(this.#phones);
      await this.#steps[this.#random.pickBy(OFTEN)](phone);
      // Between 1 and 100 seconds pass, so changes of different steps bear different times.
      // `settle` in `payRewards.ts` compares `ModifiedOn` to tell an old answer from a new one.
      vi.setSystemTime(Date.now() + 1000 * (1 + this.#random.below(100)));
      // Goes before the check of the box: where somebody else was first, the app has dropped its
      // note and shows more money. Unless he has fetched the reward back by then, the next check
      // would call that too much.
      await this.#lookAtNotes();
      await this.#neverShowTooMuch();
      if (this.#random.isOnceIn(12)) await this.#settle();
    }
    await this.#settle();
    // Only after settling, when the service has heard who paid what; `confirm` passes over
    // requests without a known payer.
    await this.#steps.confirm();
    await this.#comeHome();
  }

  async end(): Promise<void> {
    for (const { app } of this.#phones) await app.data.close();
    (await this.#company.records).close();
  }

  /**
   * The last 50 entries of the story are enough to follow what led here. The type `never` lets
   * callers go on as if the case were closed.
   */
  #fail(text: string): never {
    throw new Error(`${text}, after:\n  ${this.#story.slice(-50).join('\n  ')}`);
  }

  // What happens --------------------------------------------------------------------------------------------------------

  async #requests(): Promise<RewardRequest[]> {
    // What the service itself holds at this moment, not what a phone has read of it.
    return (await this.#company.loyalty.requests()) as unknown as RewardRequest[];
  }

  /** The app may be killed over it, or find no room on the device. Answers whether it was killed. */
  async #attempt(phone: Phone, does: string, work: () => Promise<unknown>): Promise<boolean> {
    const random = this.#random;
    // One attempt in eight is cut short, after 1 to 3, 1 to 8 or 1 to 20. The small ranges make an
    // early end more frequent than a single wide one would.
    const dieAfter = random.isOnceIn(8) ? 1 + random.below(random.pick([3, 8, 20])) : undefined;
    phone.isFull = random.isOnceIn(15);
    this.#story.push(`${phone.name} ${does}${phone.isFull ? ', and is full' : ''}`);
    const isKilled = await phone.attempt(work, dieAfter);
    // There is room again before the checks and the next step, so a full device spoils this one
    // attempt only.
    phone.isFull = false;
    if (isKilled) this.#story.push(`  killed after ${dieAfter}`);
    return isKilled;
  }

  readonly #steps = {
    ask: async () => {
      // Mostly small wishes, but up to 20: one for 18 to 20 gifts exceeds the 17 in stock, so
      // `pay` has to refuse it.
      const value = 1 + this.#random.below(this.#random.pick([3, 20]));
      const item = this.#random.pick([undefined, gift]);
      await this.#company.loyalty.ask(this.#random.pick(technicians).name[0], value, item);
    },
    pay: async (phone: Phone) => {
      const { given } = this.#hands[phone.payer];
      // He may look at an old list.
      const listed = ({ RequestStatusID }: RewardRequest) =>
        RequestStatusID === RequestState.open || this.#random.isOnceIn(8);
      const request = this.#random.pick((await this.#requests()).filter(listed));
      // `pay` answers true for a reward that is noted already. The salesman also remembers what he
      // gave with his other phone, and does not give it a second time.
      if (!request || phone.noted(request) || given.has(request.RequestID)) return;
      let isPaid = false;
      const isKilled = await this.#attempt(phone, `pays ${nameOf(request)}`, async () => {
        // A refusal gives undefined, which counts as not paid.
        isPaid = (await pay(phone.app, request)) ?? false;
        // One payout in four is not reported at once, so a later `follow` has to tell the service.
        if (isPaid && !this.#random.isOnceIn(4)) await report(phone.app, request);
      });
      // The note decides after a kill, because the payout may have been stored before `isPaid` was
      // set. Without a kill, a note beside a refusal means that the refused transaction has left
      // something behind.
      const isNoted = phone.noted(request) !== undefined;
      if (!isPaid && isNoted && !isKilled) this.#fail(`${phone.name} has noted what was not paid`);
      // After a restart he believes the screen.
      if (isKilled ? !isNoted : !isPaid) return;
      this.#story.push('  and gives it');
      // Both records are made together, and `#fetch` clears both; `#lookAtNotes` relies on finding
      // in `given` whatever is in `paid`.
      given.set(request.RequestID, request);
      phone.paid.add(request.RequestID);
    },
    takeBack: async (phone: Phone) => {
      const payout = this.#random.pick(notedPayouts(phone.app.core));
      // The phone may not have heard of the confirmation, so the service is asked for the present
      // state.
      const latest = (await this.#requests()).find(({ RequestID }) => RequestID === payout?.RequestID);
      // Nobody gives back what he has confirmed.
      if (!payout || latest?.RequestStatusID === RequestState.redeemed) return;
      await this.#attempt(phone, `takes back ${nameOf(payout)}`, async () => {
        await takeBack(phone.app, payout);
        if (!this.#random.isOnceIn(4)) await report(phone.app, payout);
      });
      // No note left means that the service has heard and the app has forgotten it; `isBack` means
      // that it is stored but perhaps not heard. In both cases he has the reward again. A note
      // without `isBack` shows that he was stopped before that, and the technician keeps it.
      if (phone.noted(payout)?.isBack ?? true) this.#fetch(phone, payout.RequestID);
    },
    reject: async (phone: Phone) => {
      // A request that this phone has noted is paid, so it is not one to reject. Rejecting moves
      // no money, and `#hands` stays as it is.
      const isOpen = (request: RewardRequest) =>
        request.RequestStatusID === RequestState.open && !phone.noted(request);
      const request = this.#random.pick((await this.#requests()).filter(isOpen));
      if (request) await this.#attempt(phone, `rejects ${nameOf(request)}`, () => reject(phone.app, request));
    },
    /** Technicians confirm what they have got, and nothing else. */
    confirm: async () => {
      for (const request of await this.#requests()) {
        const payer = PAYERS.find((one) => idOf(one) === request.ResponseBySystemUserID);
        // He must really have got it, and the service must name its payer. A payout that was never
        // reported waits until a later `confirm`.
        if (!payer || !this.#hands[payer].given.has(request.RequestID)) continue;
        this.#story.push(`${nameOf(request)} is confirmed`);
        await this.#company.loyalty.confirm(request.SystemUserName!, request.RequestID);
      }
    },
    read: (phone: Phone) => this.#attempt(phone, 'reads', () => this.#read(phone, this.#random.isOnceIn(3))),
    fail: async () => {
      const [operation, fault] = [this.#random.pick(OPERATIONS), this.#random.pick(FAULTS)];
      this.#story.push(`fault: ${operation} ${fault}`);
      // The fault is only laid out here; it strikes in whichever later step uses that operation.
      this.#company.fail(operation, fault, { after: this.#random.below(3) });
    },
    lag: async () => {
      this.#story.push('the next list is as of now');
      await this.#company.loyalty.lag();
    },
    /** The service lists a request at another customer. Here it does not tell any more which of two salesmen has paid it. */
    move: async () => {
      const request = this.#random.pick(await this.#requests());
      if (!request || this.#phones.some((phone) => phone.payer === 'colleague')) return;
      this.#story.push(`${nameOf(request)} moves`);
      const moved = { ...request, ReferenceCustomerID: 1 } as never;
      await (await this.#company.records).note('LoyaltyRequest', [request.RequestID], moved);
    },
    /** The wishes of a morning end with their day. */
    sleep: async () => {
      this.#story.push('a night');
      vi.setSystemTime(Date.now() + 24 * HOUR);
    },
    turnClock: async () => {
      const by = this.#random.pick([-30, -2, 2, 30]) * HOUR;
      // The phones stay within 30 hours of the company: 2 ahead and 30 more would be 32, so
      // nothing happens, while 30 ahead and 30 back ends at 0.
      if (Math.abs(this.#ahead + by) > 30 * HOUR) return;
      // The same hours go onto the faked `Date` and onto `#ahead`, so they cancel out in the
      // company's `now`.
      this.#ahead += by;
      this.#story.push(`the clocks of the phones are ${this.#ahead / HOUR} hours ahead`);
      vi.setSystemTime(Date.now() + by);
    },
    upload: (phone: Phone) => this.#attempt(phone, 'uploads', () => phone.app.sync.fullUpload()),
    synchronise: (phone: Phone) => this.#attempt(phone, 'synchronises', () => phone.app.sync.fullSync()),
  };

  #read({ app }: Phone, isToday = false): Promise<void> {
    // The customer is built anew for each read, since his days depend on a clock that nights and
    // turns move.
    return new Rewards(app).read({ customers: [theirCustomer(daysFrom(new Date()))], isToday });
  }

  /** He has it himself again. */
  #fetch({ payer }: Phone, id: string): void {
    this.#hands[payer].given.delete(id);
    // Every phone of this payer lets go of it, as there is only one pair of hands behind them.
    for (const phone of this.#phones) if (phone.payer === payer) phone.paid.delete(id);
  }

  // What must hold ------------------------------------------------------------------------------------------------------

  /** A note ends with a document, or because somebody else was first: then he is told, and takes back what he has given. */
  async #lookAtNotes(): Promise<void> {
    const known = new Map((await this.#requests()).map((request) => [request.RequestID, request]));
    for (const phone of this.#phones)
      for (const id of phone.paid) {
        // Present because `paid` holds nothing that `given` lacks.
        const payout = this.#hands[phone.payer].given.get(id)!;
        if (phone.noted(payout) || (await phone.app.data.transaction((tx) => documentOf(tx, id)))) continue;
        // A request that the service no longer lists leaves both undefined, and then the note must
        // still be there.
        const { RequestStatusID: state, ResponseBySystemUserID: by } = known.get(id) ?? {};
        // State 2 answered by the colleague is a fair end, and so is 5. State 1 with nobody named
        // is not: the technician has the reward and the phone knows nothing of it.
        if (state !== RequestState.rejected && (!by || by === idOf(phone.payer)))
          this.#fail(`${phone.name} has lost ${nameOf(payout)} in state ${state}`);
        this.#fetch(phone, id);
      }
  }

  async #neverShowTooMuch(): Promise<void> {
    for (const phone of this.#phones) {
      // Counts only what this phone has paid. If he gave 5 with it and 3 with his other one, it
      // may show `CASH_BOX` - 5 until it hears of the 3, but no more than that. Less is allowed,
      // as it may have heard already.
      const left = this.#hands[phone.payer].left((id) => phone.paid.has(id));
      const { cash, gifts } = await phone.shown();
      if (cash > left.cash || gifts > left.gifts)
        this.#fail(`${phone.name} shows ${cash} and ${gifts} of ${left.cash} and ${left.gifts}`);
    }
  }

  /** All is well again, and what was late arrives. What he has not given he fetches back. */
  async #settle(): Promise<void> {
    this.#story.push('all is well');
    this.#company.start();
    for (let times = 0; times < 9; times++)
      for (const phone of this.#phones) {
        await this.#read(phone);
        // After each read, since that is when the app drops notes; `given` must follow before it
        // is used below.
        await this.#lookAtNotes();
        // The first five rounds only read, so that late answers can come in. Taking back earlier
        // could hit a payout whose fate is still on its way.
        if (times < 5) continue;
        const known = (await this.#requests()).map(({ RequestID }) => RequestID);
        for (const payout of notedPayouts(phone.app.core)) {
          const id = payout.RequestID;
          // A note stays where he has really given the reward and the service still lists it. Any
          // other is taken back and reported, such as one that was marked as back but not yet
          // heard.
          if (this.#hands[phone.payer].given.has(id) && known.includes(id)) continue;
          this.#fetch(phone, id);
          await takeBack(phone.app, payout);
          await report(phone.app, payout);
        }
      }
  }

  /** In the evening the company hears of each reward. */
  async #comeHome(): Promise<void> {
    // Several rounds, because a reading may turn a confirmed payout into a document that only the
    // next synchronisation uploads.
    for (let times = 0; times < 5; times++)
      for (const phone of this.#phones) {
        await phone.app.sync.fullSync();
        await this.#read(phone);
      }
    for (const phone of this.#phones) {
      const open = [...notedPayouts(phone.app.core), ...(await phone.app.sync.refusedDocuments())];
      // Now the amounts must be equal, not just small enough, and counted over all that he gave
      // with either phone. No note may be open and no document refused. The name is compared only
      // to show which phone failed.
      expect([phone.name, await phone.shown(), open], this.#story.join('\n')).toEqual([
        phone.name,
        this.#hands[phone.payer].left(),
        [],
      ]);
    }
    // Both payers are checked even where the colleague has no phone: then nothing may be uploaded
    // for him, and nothing is in his hands.
    for (const payer of PAYERS) {
      const rows = [
        ...(await this.#company.uploaded('bfruOwnerFoilCashBox', payer)),
        ...(await this.#company.uploaded('bfruOwnerFoilStockHeader', payer)),
      ];
      // Two phones of a salesman may tell of the same one.
      const told = rows.map(({ RequestID }) => RequestID);
      // With one phone a document told twice must fail the test, so doubles stay in. Two phones
      // may each upload the same reward, and only there are they merged.
      const isAlone = this.#phones.filter((phone) => phone.payer === payer).length === 1;
      expect((isAlone ? told : [...new Set(told)]).sort(), this.#story.join('\n')).toEqual(
        [...this.#hands[payer].given.keys()].sort(),
      );
    }
  }
}

/**
 * For the story: request 12 over 5 gifts reads "12 (5 gifts)", the same in cash "12 (5)".
 */
const nameOf = ({ IsGiveaway, RequestNumber, RequestValue }: RewardRequest): string =>
  `${RequestNumber} (${RequestValue}${IsGiveaway ? ' gifts' : ''})`;

/**
 * By default 1, 2 and 3. `SEED=7` alone gives 7, 8 and 9; with `ROUNDS=1` it gives just 7.
 */
const seeds = Array.from({ length: Number(ROUNDS) }, (_, index) => Number(SEED) + index);

test.each([
  ['of a salesman and his colleague', ['salesman', 'colleague']],
  ['of a salesman who has two', ['salesman', 'salesman']],
] as const)(
  'whatever is lost, late or old, the phones %s show what is in his hands, and the company hears of each reward',
  async (_, usual) => {
    // One after the other, as the faked clock is shared by the whole process.
    for (const seed of seeds) {
      // Only `Date` is faked. Real timers go on, so work that waits for one still ends. Each seed
      // starts at the same hour, or it would not repeat.
      vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 2, 2, 8, 0) });
      onTestFinished(() => void vi.useRealTimers());
      const life = new Life(seed, usual);
      try {
        await life.run();
      } catch (error) {
        // The seed goes in front and the failure itself stays as the cause, with its story.
        throw new Error(`Seed ${seed}`, { cause: error });
      } finally {
        await life.end();
      }
    }
  },
  3_600_000,
);
