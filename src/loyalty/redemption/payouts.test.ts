/*
 * Lets one salesman live through 40 random steps of asking, paying, taking back, faults and
 * restarts, and checks his box against what the service holds. `live` builds the steps around one
 * test app and one seeded generator, then ends the faults and refreshes until late answers are in.
 * Only then does it compare: once before technicians confirm, once after a synchronisation. Last,
 * the uploaded documents must match the confirmed requests one for one.
 */
import { expect, test } from 'vitest';
import { daysFrom } from '../../../sandbox/demo/days.ts';
import { CASH_BOX, technicians, theirCustomer } from '../../../sandbox/demo/technicians.ts';
import { gifts } from '../../../sandbox/loyalty/LoyaltyService.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import { Random } from '../../../tests/faults/random.ts';
import { sumOf } from '../../base/arrays.ts';
import { notedPayouts, rewardFunds } from '../../core/product/payouts.ts';
import { follow, pay, RequestState, report, takeBack } from './payouts.ts';
import { readRequests } from './readRequests.ts';

// To search for longer: ROUNDS=2000 npx vitest run payouts. To repeat a failure: SEED=… with its number.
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

const customer = () => theirCustomer(daysFrom(new Date()));
/**
 * Reads the requests of the customer and lets `follow` bring the noted payouts into line with
 * them.
 */
const refresh = (t: TestApp) => t.run(() => follow(t.app, () => readRequests(t.app, customer())));

async function live(seed: number): Promise<void> {
  const random = new Random(seed);
  const story: string[] = [];
  const t = await startTestApp({ user: 'sami' });
  const { company } = t;
  const funds = async () => {
    const { cash, gifts } = await t.app.data.transaction(rewardFunds);
    return { cash, gifts: gifts.get(gift!.ItemID) };
  };
  const { inProcess, redeemed } = RequestState;
  /** What technicians have got, or are about to, is out of the box. */
  const expectTruth = async (when: string) => {
    // Open and rejected requests do not count, as their money is still in the box. The sum comes
    // from the service, so the app is not checked against itself.
    const out = (await company.loyalty.requests()).filter((one) =>
      [inProcess, redeemed].includes(one.RequestStatusID as never),
    );
    const sum = (isGift: number) =>
      sumOf(
        out.filter((one) => one.IsGiveaway === isGift),
        (one) => one.RequestValue,
      );
    // With 20 in cash in process and 3 gifts redeemed, the box must show `CASH_BOX` - 20 and 17 -
    // 3 = 14.
    const expected = { cash: CASH_BOX - sum(0), gifts: GIFTS - sum(1) };
    expect(await funds(), `seed ${seed}, ${when}: ${story}`).toEqual(expected);
  };
  // Each of the eight is picked equally often, so about five times in 40 steps.
  const steps: Record<string, () => Promise<unknown>> = {
    // Up to 40 are asked for, so a wish for 18 gifts or more is beyond the 17 in stock.
    ask: () =>
      company.loyalty.ask(
        technicians[random.below(2)]!.name[0],
        1 + random.below(40),
        random.pick([undefined, gift]),
      ),
    // He may look at an old list.
    pay: async () => {
      // Picked from all requests whatever their state, even those already redeemed.
      const request = random.pick(await company.loyalty.requests()) as never;
      return t.run(async () => (await pay(t.app, request)) && report(t.app, request));
    },
    takeBack: async () => {
      // Nothing happens while no payout is noted. In one case of four the service is not told at
      // once, and a later refresh has to do it.
      const payout = random.pick(notedPayouts(t.app.core));
      return (
        payout && t.run(() => takeBack(t.app, payout).then(() => random.isOnceIn(4) || report(t.app, payout)))
      );
    },
    confirm: () => company.loyalty.confirm(technicians[random.below(2)]!.name[0]),
    refresh: () => refresh(t),
    fail: async () => {
      const fault = random.pick(['drop', 'lose', 'late:1', 'late:3'] as const);
      company.fail(random.pick(OPERATIONS), fault, { after: random.below(3) });
    },
    restart: async () => {
      await t.restart();
      await t.signIn('sami');
    },
    synchronise: () => t.run(() => t.app.sync.fullSync()),
  };
  for (let step = 0; step < 40; step++) {
    const name = random.pick(Object.keys(steps));
    story.push(name);
    await steps[name]!();
    // A message left open would stand in the way of the next step.
    while (t.message()) await t.tap('ok');
  }
  // The faults end here. Before this the box and the service may rightly differ, so nothing is
  // compared until the refreshes are done.
  company.start();
  // What was late has arrived by then.
  for (let times = 0; times < 5; times++) await refresh(t);

  await expectTruth('in the end');
  // Home lets nobody synchronise before his payouts are confirmed.
  for (const { name } of technicians) await company.loyalty.confirm(name[0]);
  // The app has to hear of the confirmations first, or the synchronisation would have no documents
  // of them to upload.
  await refresh(t);
  while (t.message()) await t.tap('ok');
  await t.run(() => t.app.sync.fullSync());
  await expectTruth('after a synchronisation');
  // Cash and gifts go to different tables. The header stands for a gift, so each reward counts as
  // one row.
  const documents = [
    ...(await company.uploaded('bfruOwnerFoilCashBox')),
    ...(await company.uploaded('bfruOwnerFoilStockHeader')),
  ];
  // Sorted because the order of uploads means nothing. Doubles are kept, so a reward told twice
  // fails the comparison.
  const idsOf = (rows: readonly { RequestID?: unknown }[]) => rows.map(({ RequestID }) => RequestID).sort();
  const confirmed = (await company.loyalty.requests()).filter((one) => one.RequestStatusID === redeemed);
  expect(idsOf(documents), `seed ${seed}: ${story}`).toEqual(idsOf(confirmed));
}

// Each seed is a test of its own, named by its number: 1 to 6 by default.
test.each(Array.from({ length: Number(ROUNDS) }, (_, index) => Number(SEED) + index))(
  'whatever is lost on the way, the box lacks what technicians have got, and the company hears of each reward once: %i',
  live,
  60_000,
);
