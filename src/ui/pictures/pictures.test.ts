/*
 * Drives a started test app through taking, attaching, listing, deleting and viewing pictures, by
 * tapping buttons by their keys. A test camera supplies plain text as the picture, so a stored
 * file can be compared with a readable string. `t.run` comes back while the opened screen still
 * waits, which is why an `answer` is read only after the taps that close it. `openList` gives the
 * later tests a list whose files and image entries already exist. Beyond the answer, the tests
 * look at stored files, image states, messages and callbacks.
 */
import { expect, test, vi } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import { TO_DELETE, TO_UPLOAD } from '../../core/images/Images.ts';
import { TestCamera } from '../../platform/device/standIns.ts';

const MARKET_SURVEY = 6;

/**
 * Gives false where the result carries no text, so a missing picture fails the comparison instead
 * of throwing here.
 */
const contentOf = async ({ app }: TestApp, name: string) => {
  const result = await app.device.readFile({ fileName: `images/${name}` });
  return 'text' in result && result.text;
};

test('a picture is looked at, made smaller, and waits for the company', async () => {
  const camera = new TestCamera();
  const t = await startTestApp({
    settings: { ImageSizeResolution: '800,600,70' },
    device: { openCamera: async () => camera },
  });
  // The request is still open at this point: `asked` gets its `answer` once `confirm` is tapped
  // below.
  const asked = await t.run(() => t.app.device.getCameraPicture({ imageType: 2 }));
  camera.picture = 'a thumb';
  await t.tap('capture');
  // Gives up the first shot, so the checks on content below also prove that `a thumb` was not the
  // one kept.
  await t.tap('again');
  camera.picture = 'the shelf';
  await t.tap('capture');
  await t.tap('confirm');

  const { answer } = asked;
  if (!answer?.ok) throw new Error('It was not taken');
  expect(await contentOf(t, answer.pictureId)).toBe('the shelf in 800×600 at 70');
  // The thumbnail lies beside the picture under the same id with an underscore added; the
  // full-screen viewer strips that underscore to reach the large one.
  expect(await contentOf(t, `${answer.pictureId}_`)).toBe('the shelf in 100×100 at 70');
  const { images } = t.app.core;
  expect([images.getImageStatus(answer.pictureId), images.getImageType(answer.pictureId)]).toEqual([
    TO_UPLOAD,
    2,
  ]);
  expect(camera.isOpen).toBe(false);
});

test('several are taken in a row while the camera stays open', async () => {
  const camera = new TestCamera();
  const t = await startTestApp({ device: { openCamera: async () => camera } });
  const list = await t.run(() =>
    t.app.core.addPanelModal('merch-generalgallery', { imageType: 2, data: { ImagePicture: [] } }),
  );
  await t.tap('TakePicture');
  for (const [picture, key] of [
    ['first', 'next'],
    ['second', 'next'],
    ['blurred', 'again'],
  ] as const) {
    camera.picture = picture;
    await t.tap('capture');
    await t.tap(key);
  }
  // Who has no more to take goes back.
  await t.tap('backButton');
  // Leaving raises no question: `blurred` was already given up with `again`, and the two accepted
  // with `next` are kept.
  expect(t.message()).toBeUndefined();
  await t.tap('Back');
  // The first entry of the answer is skipped, and the pictures follow it in the order they were
  // taken.
  const [, ...pictures] = list.answer!;
  const contents = await Promise.all(pictures.map(({ PictureID }) => contentOf(t, PictureID)));
  expect(contents).toEqual([expect.stringContaining('first'), expect.stringContaining('second')]);
  expect(t.app.core.images.waiting).toHaveLength(2);
});

test('who has taken several in a row goes on when all of them are kept', async () => {
  const camera = new TestCamera();
  // A promise runs its executor at once, so `scale` is already the real `resolve` before the app
  // starts. Until it is called, every scaling hangs.
  let scale = (): void => {};
  const isScaled = new Promise<void>((resolve) => {
    scale = resolve;
  });
  const scalePicture = async (picture: Blob) => isScaled.then(() => picture);
  const t = await startTestApp({ device: { openCamera: async () => camera, scalePicture } });
  const taken: unknown[] = [];
  const each = (picture: unknown) => taken.push(picture);
  await t.run(() => t.app.device.getCameraPicture({ imageType: 2, each }));
  await t.tap('capture');
  await t.tap('next');
  await t.tap('backButton');
  // Leaving the camera does not overtake the scaling: nothing has been handed to `each` yet, and
  // the mask stays up until the picture is kept.
  expect([taken.length, t.app.core.messages.mask?.key]).toEqual([0, 'openingCamera']);
  scale();
  await t.wait();
  expect([taken.length, t.app.core.messages.mask]).toEqual([1, undefined]);
});

test('a document stays as it is; without a file there is no picture', async () => {
  const t = await startTestApp();
  const attach = () => t.run(() => t.app.device.getCameraPicture({ imageType: 7, _IsAttachment: 1 }));
  expect((await attach()).answer).toEqual({ ok: false, message: 'cameraCancelled' });
  expect(await t.app.platform.storage.files.list('images')).toEqual([]);

  t.file = new File(['%PDF'], 'delivery note.pdf', { type: 'application/pdf' });
  const { answer } = await attach();
  expect(answer).toEqual({ ok: true, pictureId: expect.any(String), fileName: 'delivery note.pdf' });
  // A single file means that an attachment gets no thumbnail, unlike a picture from the camera.
  expect(await t.app.platform.storage.files.list('images')).toHaveLength(1);
});

test('a camera that cannot be opened is told in plain words', async () => {
  const t = await startTestApp();
  const notLoaded = new TypeError('Failed to fetch dynamically imported module');
  // Only the next modal fails, as if its code could not be loaded. The caller must get an ordinary
  // answer with a message key, not the thrown error.
  vi.spyOn(t.app.core, 'addPanelModal').mockRejectedValueOnce(notLoaded);
  const { answer } = await t.run(() => t.app.device.getCameraPictureFoil());
  expect(answer).toEqual({ ok: false, message: 'UnexpectedError' });
});

/** The list of a record that has these pictures. */
async function openList(ids: string[], imageType = 2, itemData = {}) {
  // The limit of 4 applies to kinds other than a market survey, which takes its own from
  // `itemData`.
  const t = await startTestApp({ settings: { MaximumNumberOfMerchandisingPictures: 4 } });
  for (const PictureID of ids) {
    // Each file holds its own id as content. The viewer needs it to exist, since it refuses to
    // open a picture it cannot read.
    await t.app.platform.storage.files.write(`images/${PictureID}`, PictureID);
    t.app.core.images.addImage(PictureID, imageType);
  }
  const itemPicturesData = ids.map((PictureID) => ({ PictureID }));
  const list = await t.run(() =>
    t.app.core.addPanelModal('core-camera', { itemPicturesData, imageType, itemData }),
  );
  return { t, list };
}

test('selected pictures are deleted, and never reach the company', async () => {
  const { t, list } = await openList(['1', '2', '3', '4']);
  await t.tap('delete');
  expect(t.message()).toBe('SelectPicturesFirst');
  await t.tap('ok');
  // The keys are places counted from 0, not ids: `1` and `3` select the second and fourth
  // pictures, so ids 2 and 4 go and ids 1 and 3 stay.
  await t.hold('1');
  await t.tap('3');
  await t.tap('delete');
  expect(t.shown()).toContain('Pictures to delete: 2');
  await t.tap('yes');
  await t.tap('confirm');
  expect(list.answer).toEqual({ changed: true, pictures: [{ PictureID: '1' }, { PictureID: '3' }] });
  expect(t.app.core.images.getImages(TO_DELETE)).toEqual(['2', '4']);
});

// Four pictures are there from the start. Kind 2 meets the setting of 4 and the first survey meets
// its own 4, so both are refused, each with its own message; a survey that allows 5 has room for
// one more.
test.each([
  [2, {}, 'exceededMaximumAllowed'],
  [MARKET_SURVEY, { MSIssuePictureMaxVal: 4 }, 'ExceedPictureMaxVal'],
  [MARKET_SURVEY, { MSIssuePictureMaxVal: 5 }, undefined],
])('no more pictures than allowed (%i %j)', async (imageType, itemData, message) => {
  const { t, list } = await openList(['1', '2', '3', '4'], imageType, itemData);
  await t.tap('capture');
  expect(t.message()).toBe(message);
  if (message) return;
  await t.takePicture();
  // Leaving hands over the pictures just as confirming does, so the fifth is in the answer.
  await t.tap('backButton');
  expect(list.answer?.pictures).toHaveLength(5);
});

test('the viewer goes on to the neighbour of a deleted picture, and closes after the last', async () => {
  const { t } = await openList(['1', '2', '3']);
  const configCallback = vi.fn();
  const PictureList = ['1', '2', '3'].map((PictureID) => ({ PictureID }));
  const picture = { fieldName: 'PictureID', mediaType: -1 };
  await t.run(() =>
    t.app.core.addPanelModal('core-fullimage', {
      PictureList,
      LocationRecord: 2,
      configCallback,
      ...picture,
    }),
  );
  // Starting at index 2 of three, the first deletion leaves two and moves the index to 1, shown as
  // `2 / 2`. The second leaves one, for which no count is drawn. Deleting also hides the controls,
  // so each round has to tap the image first.
  for (const left of ['2 / 2', '']) {
    await t.tap('Image');
    await t.tap('Delete');
    await t.tap('yes');
    expect(t.shown()).toBe(left);
  }
  await t.tap('Image');
  await t.tap('Back');
  // Each deletion reports the index from before the list shrank, with the record that was removed.
  // The opener's own array stays whole, because the viewer filters into a new one.
  expect(configCallback.mock.calls).toEqual([
    ['delete', 2, PictureList[2]],
    ['delete', 1, PictureList[1]],
    ['Back', 0, PictureList[0]],
  ]);

  // Where nobody carries it out, nothing can be deleted.
  await t.run(() => t.app.core.addPanelModal('core-fullimage', { RecordData: PictureList[0], ...picture }));
  await t.tap('Image');
  // Without a `configCallback` the button is not drawn, so there is no key to tap.
  await expect(t.tap('Delete')).rejects.toThrow();
  await t.tap('Back');

  const RecordData = { PictureID: 'lost' };
  await t.run(() => t.app.core.addPanelModal('core-fullimage', { RecordData, ...picture }));
  // No file exists for `lost`, so the viewer refuses to open and the list from `openList`, whose
  // type is `camera`, is still in front.
  expect(t.app.core.getActiveModal()?.type).toBe('camera');
});
