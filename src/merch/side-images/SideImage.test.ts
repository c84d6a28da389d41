/*
 * Drives the album screen in a started test app, by taps on its keys, a clock that can be moved
 * and a company that receives uploads. The outcome is then read from three sides: SQL on the album
 * tables, the texts shown, and the images marked for deletion. The helpers carry the common path
 * of opening the screen, taking pictures and confirming, so each test adds just the moment at
 * which a sync, a restart or a step back interferes.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import { TO_DELETE } from '../../core/images/Images.ts';
import type { SideImageController } from './SideImageController.ts';

/**
 * With a visit the album gets the visited shop as its place by itself. With a journey alone it has
 * none, so saving must ask for one.
 */
async function openAlbums(inVisit = true): Promise<TestApp> {
  const t = await startTestApp({ user: 'maya' });
  if (inVisit) await t.visitCustomer();
  else await t.startJourney();
  await t.open('merch-sideimage');
  return t;
}
/**
 * The first Camera tap on the list begins a new album and opens it; later taps add to the open
 * one. Two pictures thus make one album, not two.
 */
async function take(t: TestApp, count = 1): Promise<void> {
  for (; count > 0; count--) {
    await t.tap('Camera');
    await t.takePicture();
  }
}
async function saveAlbum(t: TestApp, pictures = 1): Promise<void> {
  await take(t, pictures);
  await t.tap('Confirm');
}
/**
 * One text for each album: number, group within the number, count of pictures. 'IMG00001 1 2' is
 * the first album under IMG00001, with two pictures. Detail rows are counted, so a header without
 * pictures would not show up here.
 */
const albums = async (t: TestApp) => {
  const rows = await t.rows(`SELECT SideImageNumber, SideImageGroupID, COUNT(*) AS Pictures
    FROM bfruSideImageDetail GROUP BY SideImageNumber, SideImageGroupID`);
  return rows.map((row) => [row.SideImageNumber, row.SideImageGroupID, row.Pictures].join(' '));
};
const isDone = (t: TestApp) => t.app.core.getSetting('MenuState', '').includes('merch-sideimage');
const dropped = (t: TestApp) => t.app.core.images.getImages(TO_DELETE).length;

test('an album of the visited shop is taken offline, rated, and outlives a killed app', async () => {
  const t = await openAlbums();
  t.isOnline = false;
  await take(t, 2);
  await t.tap('0_Rate_4');
  await t.tap('1_Rate_2');
  // The same star again takes them back.
  await t.tap('1_Rate_2');
  await t.tap('0_note');
  await t.type('Notes', 'Half empty');
  await t.tap('ok');
  // Nothing is saved yet, so the pictures, stars and note can only come back from the unsaved work
  // that the controller takes up when the screen opens again.
  await t.restart();
  await t.signIn('maya');
  await t.tap('Confirm');
  const CustomerID = t.app.core.getIntSetting('VisitCustomerID', 0);
  expect(await t.rows('SELECT SideImageNumber, CustomerID FROM bfruSideImageHeader')).toEqual([
    { SideImageNumber: 'IMG00001', CustomerID },
  ]);
  expect(await t.rows('SELECT PictureRate, PictureNotes FROM bfruSideImageDetail ORDER BY Id')).toEqual([
    { PictureRate: 4, PictureNotes: 'Half empty' },
    { PictureRate: 0, PictureNotes: null },
  ]);
});

test('those of a day have one number; what the company has stays as it is', async () => {
  const t = await openAlbums();
  await saveAlbum(t, 2);
  await t.run(() => t.app.sync.fullSync());
  expect(await t.company.uploaded('bfruSideImageDetail')).toHaveLength(2);
  expect(t.shown()).toContain('The company has it');
  await saveAlbum(t);
  await saveAlbum(t);
  // Each new album takes the highest group of the day plus one: the sent one is 1, the two saved
  // after it are 2 and 3.
  expect(await albums(t)).toEqual(['IMG00001 1 2', 'IMG00001 2 1', 'IMG00001 3 1']);

  // The latest stand first. The one that was sent cannot be marked.
  await t.tap('0_mark');
  await t.tap('All');
  await t.tap('delete');
  await t.tap('yes');
  expect(await albums(t)).toEqual(['IMG00001 1 2']);
  // One file for each of the two deleted albums; the two pictures of the sent album are not
  // touched.
  expect(dropped(t)).toBe(2);
  await t.open('merch-viewmerch');
  expect(t.shown()).toMatch(/2 pictures IMG00001-1/);
  await t.tap('View');
  expect(t.shown()).toContain('The company has it');
  await expect(t.tap('Confirm')).rejects.toThrow();
});

test('an album outside of visits is asked for its place before it is saved, and changed alone', async () => {
  const t = await openAlbums(false);
  await saveAlbum(t, 2);
  // Confirm has stopped at the question for the place, and no row is written until it is answered.
  expect(await albums(t)).toEqual([]);
  await t.pick('Another customer');
  await t.tap('customer', 'Al Hilal Grocery');
  expect(t.shown()).toContain('Al Hilal Grocery');
  // A change updates the header row instead of replacing it, so its Id, date and number must be
  // the same afterwards.
  const before = await t.rows('SELECT Id, SideImageDate, SideImageNumber FROM bfruSideImageHeader');

  // This tap opens the album from the list; the next one opens its first picture.
  await t.tap('0');
  // The viewer deletes the picture that it shows, not the one that it was opened at.
  await t.tap('0');
  await t.tap('Image');
  await t.tap('NextLocation');
  const [first] = await t.rows('SELECT PictureID FROM bfruSideImageDetail ORDER BY Id');
  await t.tap('Delete');
  await t.tap('yes');
  await t.tap('Image');
  await t.tap('Back');
  // Until Confirm the picture is gone from the open album alone. Its file is given up after the
  // save has succeeded, as the changes could still be cancelled.
  expect(dropped(t)).toBe(0);
  await t.tap('Confirm');
  expect(await t.rows('SELECT PictureID FROM bfruSideImageDetail')).toEqual([first]);
  expect(await t.rows('SELECT Id, SideImageDate, SideImageNumber FROM bfruSideImageHeader')).toEqual(before);
  expect(dropped(t)).toBe(1);
});

test('albums of a colleague who had the device before are not shown', async () => {
  const t = await openAlbums();
  await saveAlbum(t, 2);
  const shown = () => (t.app.core.activePanel as SideImageController).albums.length;
  expect(shown()).toBe(1);
  await t.rows('UPDATE bfruSideImageHeader SET _OwnerID = 999');
  // The list is read again when the panel is told of a change; an update of the table alone would
  // not alter it.
  await t.run(() => t.app.core.onPanelChange('download', {}));
  expect(shown()).toBe(0);
});

test('pictures that are given up are not sent', async () => {
  const t = await openAlbums();
  await saveAlbum(t);
  await t.tap('0');
  await take(t);
  await t.tap('backButton');
  expect(t.message()).toBe('cancelChanges');
  await t.tap('yes');
  expect([await albums(t), dropped(t), isDone(t)]).toEqual([['IMG00001 1 1'], 1, true]);
  // Without its last picture an album is gone.
  await t.tap('0');
  await t.tap('0_mark');
  await t.tap('delete');
  await t.tap('yes');
  // Deleting the last picture deletes the saved album at once, without Confirm, and reopens its
  // menu entry. The count is 2 because the picture given up earlier is still in it.
  expect([await albums(t), dropped(t), isDone(t)]).toEqual([[], 2, false]);
});

test.each([
  ['of today', 0],
  ['that has waited for weeks, and that the device forgets then', 20],
])('what was taken while an album was sent becomes an album of its own: one %s', async (_, days) => {
  const t = await openAlbums();
  await saveAlbum(t);
  // Months count from 0, so this is 2 March, or 22 March with 20 days added.
  t.setClock(new Date(2026, 2, 2 + days, 9));
  await t.tap('0');
  await take(t, 2);
  await t.run(() => t.app.sync.fullSync());
  await t.tap('Confirm');
  expect(t.message()).toBe('AlbumWasSent');
  // Just the two added pictures go into the new album; the first went with the upload and is not
  // saved twice. On the same day the number goes on with group 2. Twenty days later no album of
  // that day exists, so a new number begins at group 1, and the old rows are gone.
  expect(await albums(t)).toEqual(days > 0 ? ['IMG00002 1 2'] : ['IMG00001 1 1', 'IMG00001 2 2']);
});

test('an album that the company refuses is not told to be there', async () => {
  const t = await openAlbums();
  await saveAlbum(t);
  t.company.refuse('IMG00001', 'CustomerClosed');
  await t.run(() => t.app.sync.fullUpload());
  expect(t.shown()).toContain('Not sent yet');
  t.company.refuse('IMG00001');
  await t.run(() => t.app.sync.retryRefused());
  expect(t.shown()).toContain('The company has it');
});

test('an album that the device forgets while it is open keeps its pictures, and is not taken for another', async () => {
  const t = await openAlbums();
  await saveAlbum(t);
  t.setClock(new Date(2026, 2, 22, 9));
  await saveAlbum(t);
  // The latest album comes first, so index 1 is the older one, IMG00001.
  await t.tap('1');
  await take(t);
  await t.open('merch-sideimage', { album: 'IMG00002-1' });
  expect(t.message()).toBe('closeOpenPanel');
  await t.tap('ok');
  await t.run(() => t.app.sync.fullSync());
  await t.tap('backButton');
  await t.tap('yes');
  // The new picture alone is dropped. The album still knows the ids it was saved with, even though
  // its rows are gone.
  expect(dropped(t)).toBe(1);
});

test('the company gets no picture before its album is saved', async () => {
  const t = await openAlbums();
  await saveAlbum(t);
  await t.tap('0');
  await take(t);
  // Counts all files that the company holds so far, not those of the last upload.
  const sent = async () => {
    await t.run(() => t.app.sync.fullUpload({ uploadImage: 1 }));
    return (await t.company.records).files().length;
  };
  expect(await sent()).toBe(1);
  await t.tap('Confirm');
  await t.tap('ok');
  expect(await sent()).toBe(2);
});
