/*
 * Checks by the files left on the device which pictures a clean-up removes, depending on the
 * status of each picture and on the time that has passed.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { TO_DELETE, UPLOADED } from './Images.ts';

test('the clean-up keeps what is still needed and deletes strays', async () => {
  const t = await startTestApp();
  const { images } = t.app.core;
  const { files } = t.app.platform.storage;
  const put = async (name: string) => files.write(`images/${name}`, 'picture');

  for (const id of ['waiting', 'sent', 'dropped']) {
    images.addImage(id, 1);
    await put(id);
    // Each picture has a second file with an underscore, which must stay or go together with the
    // first.
    await put(`${id}_`);
  }
  await put('stray');
  images.setImageStatus('sent', UPLOADED);
  images.setImageStatus('dropped', TO_DELETE);

  expect(await images.deleteImages()).toEqual({ ok: true });
  expect((await files.list('images')).sort()).toEqual(['sent', 'sent_', 'waiting', 'waiting_']);
  // A day later the sent picture goes too, with its status, while the waiting one stays.
  t.setClock(new Date(Date.now() + 24 * 60 * 60_000));
  await images.deleteImages();
  expect((await files.list('images')).sort()).toEqual(['waiting', 'waiting_']);
  expect(images.getImageStatus('sent')).toBeUndefined();
});
