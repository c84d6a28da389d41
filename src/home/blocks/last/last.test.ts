/*
 * Covers the last documents of a customer in two ways. The table gives lastWork what the company
 * told, what this device made and the settings, and compares what is left to show. The second test
 * opens the documents in the running app, first with a network and then without.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../../tests/app.ts';
import { type DocumentKind, lastWork, type MadeDocument } from './lastWork.ts';

const [EARLIER, LATER] = ['20260301100000000', '20260302100000000'];
/**
 * There are no fields for an order or a collection, and the return has an empty date, so none of
 * the three appears unless the device has made one.
 */
const told = {
  LastVisitDateTime: EARLIER,
  LastVisitOwner: 101,
  LastInvoiceID: 7,
  LastInvoiceNumber: 'I7',
  LastInvoiceDate: EARLIER,
  LastDistributionNumber: 'D1',
  LastDistributionDate: EARLIER,
  // Without a date there was none.
  LastReturnID: 0,
  LastReturnNumber: null,
  LastReturnDate: '',
};
const madeAt = (kind: DocumentKind, date: string): MadeDocument => ({ kind, date, type: 4, number: 'mine' });

// Without settings, or with an empty object, everything known is shown. Once a setting is named,
// only what is switched on remains, and "1" as text counts like the number 1. The device's invoice
// replaces the company's only when its date is later.
test.each<[what: string, made: MadeDocument[], params: string | undefined, seen: string[]]>([
  ['what the company told', [], undefined, ['visit', 'Invoice I7 7', 'Distribution D1']],
  [
    'a newer one of this device',
    [madeAt('Invoice', LATER)],
    '{}',
    ['visit', 'Invoice mine', 'Distribution D1'],
  ],
  [
    'an older one is not the last',
    [madeAt('Invoice', '20260201100000000')],
    '{"LastInvoice":1}',
    ['Invoice I7 7'],
  ],
  ['the first return', [madeAt('Return', LATER)], '{"LastReturn":"1","LastVisit":0}', ['Return mine']],
])('%s', (_, made, params, seen) => {
  const { documents, visit } = lastWork(told, made, params);
  // A document made on the device has no id here, so the filter leaves "Invoice mine", while the
  // company's reads "Invoice I7 7".
  const texts = documents.map(({ id, kind, number }) => [kind, number, id].filter(Boolean).join(' '));
  expect([...(visit ? ['visit'] : []), ...texts]).toEqual(seen);
});

test('the last documents of a customer are opened as the company tells them, and then without a network as well', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer('Old Palace Grocery');
  const seen = async (key: string) => {
    await t.tap(key);
    const shown = t.shown();
    await t.tap('backButton');
    return shown;
  };
  const told = [
    ['lastInvoice', /Cash invoice INV.* Old Palace Grocery .* Total [1-9]/],
    ['lastReturn', /Return RET.* Old Palace Grocery .*Sold with INV.* Total [1-9]/],
    ['lastCollection', /Receipt REC.* Old Palace Grocery .*Cash [1-9].* Received [1-9]/],
  ] as const;
  // The order matters: the online round opens each document first, and the offline round then has
  // to show the same ones again.
  for (const isOnline of [true, false]) {
    t.isOnline = isOnline;
    for (const [key, words] of told) expect(await seen(key)).toMatch(words);
  }
  // Nobody prints what others have made.
  await t.tap('lastInvoice');
  await expect(t.tap('Print')).rejects.toThrow('no "Print"');
  await t.tap('backButton');
  // The network is still off after the loop, and the order was not opened before, so it can't be
  // shown.
  await t.tap('lastOrder');
  expect(t.message()).toBe('InvalidConnection');
});
