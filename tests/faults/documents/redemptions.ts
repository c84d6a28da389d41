/*
 * Plays both sides of a reward: the technician asks and confirms through the service, while the
 * app pays, reports and sometimes takes back. Requests are read at the start to find one to pay
 * and again at the end to learn what was confirmed meanwhile. Two checks belong to it:
 * checkRewards compares the company's redeemed requests with what the device knows, and the second
 * function given to documentKind looks for rewards paid twice.
 */
import type { Company } from '../../../sandbox/company.ts';
import { daysFrom } from '../../../sandbox/demo/days.ts';
import { loyaltyId, owners } from '../../../sandbox/demo/owners.ts';
import { theirCustomer } from '../../../sandbox/demo/technicians.ts';
import type { App } from '../../../src/app.ts';
import { notedPayouts } from '../../../src/core/product/notedPayouts.ts';
import { follow, pay, RequestState, report, takeBack } from '../../../src/loyalty/redemption/payRewards.ts';
import { documentOf } from '../../../src/loyalty/redemption/queries.ts';
import { readRequests } from '../../../src/loyalty/redemption/readRequests.ts';
import { documentKind } from '../documentKind.ts';

/** What technicians have confirmed is a document, or about to be one. */
export async function checkRewards({ core, data }: App, company: Company): Promise<void> {
  const own = loyaltyId(owners.salesman.OwnerID);
  for (const request of await company.loyalty.requests()) {
    const { RequestID, RequestStatusID, ResponseBySystemUserID } = request;
    // Only rewards that were redeemed and answered by this salesman have to be known on his
    // device.
    if (RequestStatusID !== RequestState.redeemed || ResponseBySystemUserID !== own) continue;
    // A noted payout is enough, as the document may still be to come. The database is asked only
    // if there is no such note.
    const isKnown =
      notedPayouts(core).some((payout) => payout.RequestID === RequestID) ||
      (await data.transaction((tx) => documentOf(tx, RequestID)));
    if (!isKnown) throw new Error(`The reward ${RequestID} is lost`);
  }
}

/** A technician's reward. It becomes a document once he has confirmed it, which may be when the next one is paid. */
export default documentKind(
  async (app, random) => {
    const customer = theirCustomer(daysFrom(app.core.getDate()));
    const phone = (does: string) => {
      const body = JSON.stringify({ technician: 'Jamil Tannous', value: 1 });
      const address = `${app.tolka.getSetting('FoilServiceURL', '')}Phone/${does}`;
      // The service may be gone for him as well.
      return app.platform.fetch(address, { method: 'POST', body }).catch(() => undefined);
    };
    const read = () => follow(app, () => readRequests(app, customer));
    await phone('Ask');
    // The reading may yield nothing, and then nothing is paid. The value of 1 matches what the
    // technician asks for above.
    const open = (await read())?.find(
      (one) => one.RequestStatusID === RequestState.open && one.RequestValue === 1,
    );
    // The report and the taking back depend on a payment that went through, and keep this order.
    if (open && (await pay(app, open))) {
      await report(app, open);
      if (random.isOnceIn(4)) await takeBack(app, open);
    }
    // Asked for whether or not something was paid just now. When it is left out, a reward can stay
    // unconfirmed until a later run.
    if (random.isOnceIn(2)) await phone('Confirm');
    await read();
  },
  (rowsOf) => {
    const paid = rowsOf('bfruOwnerFoilCashBox').map(({ RequestID }) => RequestID);
    // An id is repeated if its first position is not its own: in 4, 7, 4 the last one stands at
    // index 2 but is first found at 0.
    const twice = paid.find((id, index) => paid.indexOf(id) !== index);
    if (twice) throw new Error(`The reward ${twice} was paid twice`);
  },
);
