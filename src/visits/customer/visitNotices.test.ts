/*
 * Opens a visit with a stubbed fetch and checks which notices appear, which screens they lead to
 * and what the loyalty service is asked. The first test sets the answer to each notice beforehand
 * under its template name, then compares the recorded steps and requests. The second makes fetch
 * reject and expects nothing back instead of an error.
 */
import { gzipSync, strToU8 } from 'fflate';
import { expect, test } from 'vitest';
import { CUSTOMER, startVisits } from './testVisits.ts';

/**
 * Technician 5 has 0 coupons and technician 6 has 1, so the sum is 1, just enough for the coupon
 * notice to appear.
 */
const technicians = [5, 6].map((number) => ({
  ReferenceUserID: String(number),
  CustomerID: CUSTOMER,
  NoOfRedeemedCoupons: number - 5,
}));

test('a visit tells of coupons and of requests that wait at the loyalty service, and leads to them', async () => {
  const t = await startVisits(
    { FoilServiceURL: 'http://loyalty.example/' },
    { bfrdCustomerUser: technicians, bfrdUserToken: [{ UserID: 1, Token: 'secret' }] },
  );
  t.answers.RedemptionProcess = { key: 'button2' };
  t.answers.RequestNumber = { key: 'ok' };
  const requests: [address: string, body: unknown][] = [];
  // Under f stands the place of each column in a row, so [8, 3] reads as customer 8 with 3
  // requests.
  const table = {
    f: { RequestCount: 1, ReferenceCustomerID: 0 },
    d: [
      [CUSTOMER, 2],
      [8, 3],
    ],
  };
  Object.assign(t.app.platform, {
    fetch: async (address: string, { body }: { body: string }) => {
      requests.push([address, JSON.parse(body)]);
      return new Response(gzipSync(strToU8(JSON.stringify({ data0: table }))));
    },
  });
  await t.visit();
  await expect
    .poll(() => t.steps.slice(-4))
    .toEqual(['RedemptionProcess', 'sales-coupontechnician', 'RequestNumber', 'foil-customerpendingrequest']);
  // Has to come before the direct call below, which sends a request of its own.
  expect(requests).toEqual([
    [
      'http://loyalty.example/Sync/ExecuteRoutine',
      {
        RoutineName: 'General.CustomerPendingRequestGetByTechnician',
        RoutineParams: {
          ExtraParm: '{"T":"5, 6"}',
          RequestDate: expect.stringMatching(/^\d{4}-\d\d-\d\dT[\d:]{8}$/),
        },
      },
    ],
  ]);
  expect(await t.app.customer.getPendingRequestData()).toEqual([
    { ReferenceCustomerID: CUSTOMER, RequestCount: 2 },
    { ReferenceCustomerID: 8, RequestCount: 3 },
  ]);
});

test('a silent loyalty service keeps nobody from his work', async () => {
  const t = await startVisits(
    {},
    { bfrdCustomerUser: technicians, bfrdUserToken: [{ UserID: 1, Token: 'secret' }] },
  );
  Object.assign(t.app.platform, { fetch: () => Promise.reject(new TypeError('fetch failed')) });
  expect(await t.app.customer.getPendingRequestData()).toBeUndefined();
  // The call above was not silent and so went through core.busy; no mask may stay behind.
  expect(t.app.core.messages.mask).toBeUndefined();
});
