/**
 * A salesman's life, while the service drops, delays, refuses and forgets, and the app is killed at any moment. In the end the company must have
 * every document once, in its last state: no coupon redeemed twice, no budget overdrawn.
 */
import { expect, test } from 'vitest';
import { checkBooks } from './faults/books.ts';
import type { DocumentKind } from './faults/documentKind.ts';
import adjustments from './faults/documents/adjustments.ts';
import advances from './faults/documents/advances.ts';
import cancellations from './faults/documents/cancellations.ts';
import cardPayments from './faults/documents/cardPayments.ts';
import cashTransfers from './faults/documents/cashTransfers.ts';
import collections from './faults/documents/collections.ts';
import coupons from './faults/documents/coupons.ts';
import creditNoteRequests from './faults/documents/creditNoteRequests.ts';
import creditSales from './faults/documents/creditSales.ts';
import delays from './faults/documents/delays.ts';
import deliveries from './faults/documents/deliveries.ts';
import exchanges from './faults/documents/exchanges.ts';
import gifts from './faults/documents/gifts.ts';
import handIns from './faults/documents/handIns.ts';
import heldSales from './faults/documents/heldSales.ts';
import invoiceReturns from './faults/documents/invoiceReturns.ts';
import invoices from './faults/documents/invoices.ts';
import loadRequests from './faults/documents/loadRequests.ts';
import loads from './faults/documents/loads.ts';
import orders from './faults/documents/orders.ts';
import points from './faults/documents/points.ts';
import preparedOrders from './faults/documents/preparedOrders.ts';
import promotions from './faults/documents/promotions.ts';
import redemptions, { checkRewards } from './faults/documents/redemptions.ts';
import requests from './faults/documents/requests.ts';
import settledReturns from './faults/documents/settledReturns.ts';
import specialDiscounts from './faults/documents/specialDiscounts.ts';
import stockRequests from './faults/documents/stockRequests.ts';
import stocktakings from './faults/documents/stocktakings.ts';
import waterDeliveries from './faults/documents/waterDeliveries.ts';
import { simulate, type Tally } from './faults/simulation.ts';

/** Of one device and its company. The next life begins with others. */
const ROUNDS_OF_A_LIFE = 40;

// To search for longer: ROUNDS=100000 npx vitest run faults. To repeat a failure: SEED=… with its number.
const { ROUNDS = '200', SEED = '1' } = process.env;

/**
 * Handed on to simulate as its last arguments. What a test leaves out falls to the defaults of
 * simulate.
 */
type Given = [made?: readonly DocumentKind[], check?: typeof checkBooks];

/**
 * Runs one life after another, each with the next seed, and adds up their tallies. Rounds are
 * taken from the tally, so the loop ends once the lives have really run that many: 200 rounds at
 * 40 each take the seeds 1 to 5.
 */
async function live(...given: Given): Promise<Tally> {
  const total: Tally = { rounds: 0, faults: 0, kills: 0, documents: 0 };
  for (let seed = Number(SEED); total.rounds < Number(ROUNDS); seed++) {
    const tally = await simulate(seed, ROUNDS_OF_A_LIFE, ...given);
    for (const [name, count] of Object.entries(tally)) total[name as keyof Tally] += count;
  }
  console.log(
    `${total.documents} documents in ${total.rounds} rounds with ${total.faults} faults and ${total.kills} kills`,
  );
  return total;
}

// Names neither kinds nor a check, so simulate chooses both. At least one document has to come of
// it, or the test would pass without having tried anything.
test('whatever happens, the company has every document once and in its last state', async () => {
  expect((await live()).documents).toBeGreaterThan(0);
}, 3_600_000);

// Naming requests twice gives them two of the four places in the list.
test('whatever happens, no order, request or quotation is taken in twice', async () => {
  expect((await live([deliveries, orders, requests, requests])).documents).toBeGreaterThan(0);
}, 3_600_000);

test('whatever happens, an invoice that waits at the counter is sold once', async () => {
  expect((await live([heldSales, heldSales, invoices])).documents).toBeGreaterThan(0);
}, 3_600_000);

// Replaces the check of the books by checkRewards, which comes with the redemptions themselves.
test('whatever happens, no reward that a technician has got is forgotten', async () => {
  expect((await live([redemptions], checkRewards)).documents).toBeGreaterThan(0);
}, 3_600_000);

// checkBooks adds up the valid documents and compares them with how far the sums on the device
// have moved since the start, within 0.001.
test('whatever happens, the van, the cash and the debts are what the documents tell', async () => {
  const kinds = [cardPayments, creditSales, deliveries, invoiceReturns, points, settledReturns];
  expect((await live(kinds, checkBooks)).documents).toBeGreaterThan(0);
}, 3_600_000);

// Goods for 100, paid in full with 20 more in advance, give documents that come to -20. The 20
// held in advance are added, so the device has to show 0 as owed.
test('whatever happens, what customers owe and have in advance is what they have paid', async () => {
  const kinds = [
    advances,
    cancellations,
    collections,
    collections,
    creditSales,
    creditSales,
    stocktakings,
    stocktakings,
  ];
  expect((await live(kinds, checkBooks)).documents).toBeGreaterThan(0);
}, 3_600_000);

// The change in unpaid cash invoices kept with the salesman has to equal that in the ageing of
// invoices of type 4. A cancelled receipt no longer counts as payment, so its invoice must be owed
// again.
test('whatever happens, a cash invoice is owed until it is paid, however often that is taken back', async () => {
  const kinds = [
    advances,
    cancellations,
    cardPayments,
    collections,
    delays,
    delays,
    invoiceReturns,
    points,
    points,
    settledReturns,
  ];
  expect((await live(kinds, checkBooks)).documents).toBeGreaterThan(0);
}, 3_600_000);

// Cash is what was collected and taken, less what was given away: 100 collected, 30 taken from the
// colleague and 80 handed in leave 50. Transfers to the colleague count as handed in. Transfers
// and hand-ins fill seven of the fourteen places.
test('whatever happens, a salesman holds what he has collected and taken, and neither given to others nor handed in', async () => {
  const kinds = [
    advances,
    cancellations,
    collections,
    collections,
    creditSales,
    delays,
    cashTransfers,
    cashTransfers,
    cashTransfers,
    cashTransfers,
    handIns,
    handIns,
    handIns,
    points,
  ];
  expect((await live(kinds, checkBooks)).documents).toBeGreaterThan(0);
}, 3_600_000);

// A promotion counts once for each document, however many outputs it has there, while its goods
// and discounts are summed over all of them.
test('whatever happens, no more is given away than the documents tell', async () => {
  const kinds = [
    coupons,
    gifts,
    points,
    promotions,
    promotions,
    promotions,
    specialDiscounts,
    waterDeliveries,
  ];
  expect((await live(kinds, checkBooks)).documents).toBeGreaterThan(0);
}, 3_600_000);

// A document with a cancelled header drops out of the sums with all its rows. If 5 pieces were
// sold and the sale cancelled, the documents come to 0, and the van must have the 5 back.
test('whatever happens, a cancelled voucher leaves no trace in the books', async () => {
  const kinds = [creditSales, deliveries, points, promotions, settledReturns, cancellations, cancellations];
  expect((await live(kinds, checkBooks)).documents).toBeGreaterThan(0);
}, 3_600_000);

test('whatever happens, no more comes back than was sold', async () => {
  expect((await live([invoices, invoiceReturns, invoiceReturns, invoiceReturns])).documents).toBeGreaterThan(
    0,
  );
}, 3_600_000);

// The books compare what was asked back for EARLIER_INVOICE alone, so requests for other invoices
// do not show in that sum.
test('whatever happens, no more is asked back of an invoice than was paid for it', async () => {
  expect(
    (await live([creditNoteRequests, creditNoteRequests, orders], checkBooks)).documents,
  ).toBeGreaterThan(0);
}, 3_600_000);

// Goods to load are compared by value, their quantity times STOCK_PRICE, and unload requests by
// their number.
test('whatever happens, what a salesman waits for is what he has asked for', async () => {
  expect((await live([stockRequests, orders], checkBooks)).documents).toBeGreaterThan(0);
}, 3_600_000);

// Loading 20 and selling 8 must leave 12 more in the van. Adjustments count once their status is A
// and if they belong to no other document; exchanges with status D or R do not count, as those
// goods are in the van again.
test('whatever happens, the van holds what has come in less what has left, and no order comes twice', async () => {
  const kinds = [
    loads,
    loads,
    preparedOrders,
    loadRequests,
    creditSales,
    adjustments,
    adjustments,
    exchanges,
    exchanges,
  ];
  expect((await live(kinds, checkBooks)).documents).toBeGreaterThan(0);
}, 3_600_000);
