/*
 * Tests the notes of a customer through the whole app: a user signs in, visits a customer, opens
 * the notes and taps, types and synchronises. Results are read from the messages, from the store
 * of the screen and from the tables of the device. The setting `ChangeHHNote` decides what a test
 * may do: 2 changes freely, 0 only reads, and an empty object leaves it to the data of the
 * practice company.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { CustomerNoteController } from './CustomerNoteController.ts';

/** At the first customer of the route, about whom there are two notes: a medium one and a low one. */
async function atCustomer(settings: Record<string, number> = { ChangeHHNote: 2 }) {
  const t = await startTestApp({ user: 'sami', settings });
  await t.visitCustomer();
  await t.open('tolka-customernote');
  return { t, screen: t.app.core.getViewController('tolka-customernote') as CustomerNoteController };
}

/**
 * Dates are compared as text. An end of 20260304235959999 lies after '20260304', because the
 * longer of two strings with the same beginning sorts last. `IsKnown` is 0 while the note has the
 * negative id that `putOwnNotes` gives it.
 */
const notes = (t: TestApp) =>
  t.rows(`SELECT HHNoteDesc, HHNoteStartDate <= '20260302235959999' AND HHNoteEndDate > '20260304' AS IsInForce,
    RestrictionReturns, HHNoteID > 0 AS IsKnown FROM bfrdNote WHERE HHNoteDesc LIKE 'Beware%'`);

test('a new note is asked until when it holds, and is in force at once and after each download', async () => {
  const { t } = await atCustomer();
  await t.tap('AddNote');
  await t.tap('save');
  // The text is checked before the last day, so a wholly new note is refused for its text first.
  expect(t.message()).toBe('noteIsEmpty');
  await t.tap('ok');
  await t.type('HHNoteDesc', 'Beware of the dog');
  // Whoever is interrupted, even by a killed app, finds it again.
  await t.restart();
  await t.signIn('sami');
  await t.tap('save');
  // The text has survived the restart, so now the missing last day is what stops the note.
  expect(t.message()).toBe('noteEndsTooSoon');
  await t.tap('ok');
  await t.tap('HHNoteEndDate');
  await t.tap('Day_Up');
  await t.tap('Day_Up');
  await t.tap('Ok');
  await t.tap('RestrictionReturns');
  await t.pick('With approval');
  await t.tap('save');
  expect(t.shown()).toContain('Beware of the dog');
  const own = { HHNoteDesc: 'Beware of the dog', IsInForce: 1, RestrictionReturns: 1 };
  expect(await notes(t)).toEqual([{ ...own, IsKnown: 0 }]);
  expect(await t.app.sync.waitingWork()).toMatchObject({ documents: 1 });

  // This download brings nothing about the note, which must still be there once, under its
  // temporary id.
  await t.run(() => t.app.sync.download({ syncDownloadGuid: 'not uploaded' }));
  expect(await notes(t)).toEqual([{ ...own, IsKnown: 0 }]);
  await t.run(() => t.app.sync.fullSync({ syncDownloadGuid: 'uploaded' }));
  expect(await notes(t)).toEqual([{ ...own, IsKnown: 1 }]);

  await t.open('tolka-customernote');
  await t.tap('itemPage', 'Beware');
  await t.type('HHNoteDesc', 'Beware of the cat');
  await t.tap('save');
  await t.run(() => t.app.sync.fullSync({ syncDownloadGuid: 'changed' }));
  // One row is expected: the changed note replaces the earlier one and keeps the id it had got.
  expect(await notes(t)).toEqual([{ ...own, HHNoteDesc: 'Beware of the cat', IsKnown: 1 }]);
});

test('notes are narrowed by priority and searched; changes are not lost unasked', async () => {
  const { t, screen } = await atCustomer();
  const shown = () => screen.customerNoteStore.rows.map(({ NotePriorityID }) => NotePriorityID);
  // The query sorts by priority, so medium (2) comes before low (3).
  expect(shown()).toEqual([2, 3]);
  await t.tap('Medium');
  expect(shown()).toEqual([2]);
  await t.tap('All');
  await t.tap('titlebarSearch');
  // Capitals show that the search does not mind the case.
  await t.type('searchField', 'DOOR');
  expect(shown()).toEqual([3]);
  await t.tap('itemPage');
  await t.type('HHNoteDesc', 'Through the front door');
  await t.tap('backButton');
  expect(t.message()).toBe('cancelInvoice');
  await t.tap('no');
  expect(screen.page?.name).toBe('note');
  await t.tap('cancel');
  await t.tap('yes');
  expect(screen.page?.name).toBe('notes');
});

test('where notes may only be read, none is changed', async () => {
  const { t } = await atCustomer({ ChangeHHNote: 0 });
  await t.tap('NoNote');
  expect(t.message()).toBe('noPrivilegeToAddNote');
  await t.tap('ok');
  await t.tap('itemPage');
  expect(document.querySelector('main:not([hidden]) textarea')).toBeNull();

  // Nobody is visited here, so the list is empty, and with nothing to read the screen refuses to
  // open.
  const nobody = await startTestApp({ user: 'sami', settings: { ChangeHHNote: 0 } });
  await nobody.open('tolka-customernote');
  expect(nobody.message()).toBe('NoPrivilegeToAccess');
});

test('the practice company wants an approval to change notes, which is asked once and saved with the note', async () => {
  const { t } = await atCustomer({});
  // The approval is asked while the screen opens, before a note is tapped.
  await t.approve('HHNoteAddUpdate');
  await t.tap('itemPage');
  await t.type('HHNoteDesc', 'Changed');
  await t.tap('save');
  // No dialog is open after saving: the approval given at the start was enough.
  expect(t.app.core.getActiveModal()).toBeUndefined();
  expect(await t.rows('SELECT CustomerID > 0 AS IsOfCustomer FROM bfruACReason')).toEqual([
    { IsOfCustomer: 1 },
  ]);
});

test('what an earlier owner of the device has left to be sent is none of the notes of the next one', async () => {
  const { t } = await atCustomer();
  await t.tap('AddNote');
  await t.type('HHNoteDesc', 'Beware of the dog');
  await t.tap('HHNoteEndDate');
  await t.tap('Day_Up');
  await t.tap('Day_Up');
  await t.tap('Ok');
  await t.tap('save');
  await t.rows('UPDATE bfruNote SET _OwnerID = 999');
  await t.run(() => t.app.sync.download({ syncDownloadGuid: 'of the next owner' }));
  expect(await notes(t)).toEqual([]);
});
