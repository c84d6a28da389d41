import { expect, test } from 'vitest';
import { daysFrom } from '../../../sandbox/demo/days.ts';
import { loyaltyId, owners } from '../../../sandbox/demo/owners.ts';
import { CASH_BOX, technicians, theirCustomer, tokenOf } from '../../../sandbox/demo/technicians.ts';
import { gifts } from '../../../sandbox/loyalty/LoyaltyService.ts';
import { startTestApp } from '../../../tests/app.ts';
import { Random } from '../../../tests/faults/random.ts';
import { notedPayouts, type RewardRequest, rewardFunds } from '../../core/product/notedPayouts.ts';
import { UpdateType } from '../../data/sync/loyaltyService.ts';
import { findNoted, pay, RequestState, report, takeBack } from './payRewards.ts';
import { documentOf } from './queries.ts';
import { Rewards } from './Rewards.ts';

// To search for longer: ROUNDS=2000 npx vitest run payRewards. To repeat a failure: SEED=… with its number.
const { ROUNDS = '6', SEED = '1' } = process.env;

const [gift] = gifts;
const GIFTS = 17;
const OPERATIONS = [
  'Sync/RequestUploadUpdate',
  'Sync/GetSyncRequest',
  'Sync/ExecuteRoutine',
  'InsertUploadRecords',
  'GetSyncStream',
];
const SECOND = 1000;
const NIGHT = 24 * 3_600_000;
const SAMI = loyaltyId(owners.salesman.OwnerID);

/** What technicians really have got from him, and so what is left in his hands. The app is never asked for it. */
class Hands {
  readonly given = new Map<string, RewardRequest>();

  get left() {
    const left = { cash: CASH_BOX, gifts: GIFTS };
    for (const { IsGiveaway, RequestValue } of this.given.values())
      left[IsGiveaway ? 'gifts' : 'cash'] -= RequestValue;
    return left;
  }
}

async function live(seed: number): Promise<void> {
  const random = new Random(seed);
  const story: string[] = [];
  const hands = new Hands();
  const t = await startTestApp({ user: 'sami' });
  const { company } = t;
  const { loyalty } = company;
  const requests = async () => (await loyalty.requests()) as unknown as RewardRequest[];
  const close = async () => {
    while (t.message()) await t.tap('ok');
  };

  const refresh = () => {
    const customers = [theirCustomer(daysFrom(new Date()))];
    return t.run(() => new Rewards(t.app).read({ customers }));
  };
  const giveBack = async (payout: RewardRequest) => {
    hands.given.delete(payout.RequestID);
    await t.run(() => takeBack(t.app, payout).then(() => random.isOnceIn(4) || report(t.app, payout)));
  };
  /** Technicians confirm what they have got, and nothing else. */
  const confirm = async () => {
    for (const { RequestID, SystemUserName } of await requests())
      if (hands.given.has(RequestID)) await loyalty.confirm(SystemUserName!, RequestID);
  };
  const steps: Record<string, () => Promise<unknown>> = {
    ask: () =>
      loyalty.ask(
        technicians[random.below(2)]!.name[0],
        1 + random.below(40),
        random.pick([undefined, gift]),
      ),
    // He may look at an old list.
    pay: async () => {
      const request = random.pick(await requests());
      if (!request || findNoted(t.app.core, request)) return;
      const paid = await t.run(() => pay(t.app, request));
      if (paid.answer) hands.given.set(request.RequestID, request);
      if (paid.answer && !random.isOnceIn(4)) await t.run(() => report(t.app, request));
    },
    takeBack: async () => {
      const payout = random.pick(notedPayouts(t.app.core));
      // Nobody gives back what he has confirmed.
      const latest = (await requests()).find(({ RequestID }) => RequestID === payout?.RequestID);
      if (payout && latest?.RequestStatusID !== RequestState.redeemed) await giveBack(payout);
    },
    confirm,
    colleague: async () => {
      const taken = { RequestID: random.pick(await requests())?.RequestID, RequestStatusID: 2 };
      return t.run(() =>
        t.app.sync.uploadUpdate(tokenOf('colleague'), UpdateType.requests, { General_Request: [taken] }),
      );
    },
    refresh,
    lag: () => loyalty.lag(),
    fail: async () => {
      const fault = random.pick(['drop', 'lose', 'late:1', 'late:3'] as const);
      company.fail(random.pick(OPERATIONS), fault, { after: random.below(3) });
    },
    restart: async () => {
      await t.restart();
      await t.signIn('sami');
    },
    sleep: async () => random.isOnceIn(3) && t.setClock(new Date(Date.now() + NIGHT)),
    synchronise: () => t.run(() => t.app.sync.fullSync()),
  };

  const shown = async () => {
    const { cash, gifts } = await t.app.data.transaction(rewardFunds);
    return { cash, gifts: gifts.get(gift!.ItemID)! };
  };
  /** Others may have been first: he is told, and takes his money back. Nothing else leaves the notes without a document. */
  const lookAtNotes = async () => {
    const known = new Map((await requests()).map((request) => [request.RequestID, request]));
    for (const [id, given] of hands.given) {
      if (findNoted(t.app.core, given) || (await t.app.data.transaction((tx) => documentOf(tx, id))))
        continue;
      const { ResponseBySystemUserID: by, RequestStatusID: state } = known.get(id)!;
      expect(by, `seed ${seed} has lost a payout in state ${state}: ${story}`).not.toBe(SAMI);
      hands.given.delete(id);
    }
  };
  const settle = async () => {
    company.start();
    // What was late has arrived by then.
    for (let times = 0; times < 5; times++) await refresh();
    await close();
    await lookAtNotes();
    // What arrived late he has not given, and what nobody wants any more he fetches back: the wishes of the morning end with their day.
    const known = (await requests()).map(({ RequestID }) => RequestID);
    for (const payout of notedPayouts(t.app.core))
      if (!hands.given.has(payout.RequestID) || !known.includes(payout.RequestID)) await giveBack(payout);
    for (let times = 0; times < 2; times++) await refresh();
    await close();
    expect(await shown(), `seed ${seed}: ${story}`).toEqual(hands.left);
  };

  for (let step = 0; step < 40; step++) {
    const name = random.pick(Object.keys(steps));
    story.push(name);
    await steps[name]!();
    await t.wait(SECOND);
    await close();
    await lookAtNotes();
    const { cash, gifts } = await shown();
    const { left } = hands;
    const isTooMuch = cash > left.cash || gifts > left.gifts;
    expect(isTooMuch, `seed ${seed} shows ${cash} and ${gifts} of ${JSON.stringify(left)}: ${story}`).toBe(
      false,
    );
    if (random.isOnceIn(10)) await settle();
  }
  await settle();
  // Home lets nobody synchronise before his payouts are confirmed.
  await confirm();
  await refresh();
  await close();
  await t.run(() => t.app.sync.fullSync());
  await settle();
  const documents = [
    ...(await company.uploaded('bfruOwnerFoilCashBox')),
    ...(await company.uploaded('bfruOwnerFoilStockHeader')),
  ];
  expect(documents.map(({ RequestID }) => RequestID).sort(), `seed ${seed}: ${story}`).toEqual(
    [...hands.given.keys()].sort(),
  );
}

test.each(Array.from({ length: Number(ROUNDS) }, (_, index) => Number(SEED) + index))(
  'whatever is lost, late or old, the box shows what he holds, and the company hears of each reward once: %i',
  live,
  120_000,
);
