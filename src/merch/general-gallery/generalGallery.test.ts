/*
 * Opens albums as a caller would, taps through them and checks the list that comes back on
 * closing. One test follows attached files from choosing to opening, the other an album that takes
 * a single picture. The answer starts with the group, so the pictures begin at its second place.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { PictureKind, showAlbum } from '../../core/images/album.ts';

test('files are attached, annotated and opened in the app that the device has for them', async () => {
  const opened: File[] = [];
  // Stands in for the device and collects the files it is asked to open.
  const open = async (file: File) => void opened.push(file);
  const t = await startTestApp({ user: 'sami', device: { open } });
  await t.visitCustomer('Old Palace Grocery');
  const album = await t.run(() =>
    showAlbum(t.app, { kind: PictureKind.document, pictures: [], _IsAttachment: 1 }),
  );
  expect(t.shown()).toMatch(/Old Palace Grocery.* No files yet/);
  for (const name of ['Delivery note.PDF', 'page.html']) {
    // Set before the tap, which takes this file as the chosen one.
    t.file = new File(['signed'], name);
    await t.tap('TakePicture');
  }
  await t.tap('0');
  await t.tap('1');
  // What might hold a script is nothing that the browser shows by itself.
  expect(opened.map(({ name, type }) => [name, type])).toEqual([
    ['Delivery note.PDF', 'application/pdf'],
    ['page.html', ''],
  ]);
  expect(await opened[0]!.text()).toBe('signed');
  await t.tap('0_note');
  await t.type('Notes', 'With a stamp');
  await t.tap('ok');

  const { files } = t.app.platform.storage;
  // With the stored files gone, opening has to fail with a message, but the entries stay in the
  // album's answer.
  for (const name of await files.list('images')) await files.delete(`images/${name}`);
  await t.tap('1');
  expect(t.message()).toBe('FileNotOpened');
  await t.tap('ok');
  await t.tap('Back');
  expect(album.answer).toMatchObject([
    {},
    { fileName: 'Delivery note.PDF', PictureNotes: 'With a stamp', _IsAttachment: 1 },
    { fileName: 'page.html' },
  ]);
});

test('of some kinds there is one picture, and whom it is about the opener says', async () => {
  const t = await startTestApp({ user: 'sami' });
  const album = await t.run(() =>
    showAlbum(t.app, { kind: PictureKind.single, pictures: [], CustomerID: 102 }),
  );
  expect(t.shown()).toContain('Olaya Star Supermarket');
  await t.tap('TakePicture');
  await t.takePicture();
  await t.tap('TakePicture');
  expect(t.message()).toBe('exceededMaximumAllowed');
  await t.tap('ok');
  await t.tap('Back');
  // The group and the one picture; the refused second attempt has added nothing.
  expect(album.answer).toHaveLength(2);
});
