/*
 * Answers the company's question on leaving a customer through the buttons of a test app, in each
 * of its three modes. leaveWith opens a visit and starts the exit, which then waits at the
 * question while a test taps, takes pictures and reads the outcome from the menu level, the saved
 * rows and the image status.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { TO_DELETE, TO_UPLOAD } from '../../core/images/Images.ts';
import type { GeneralGalleryController } from '../../merch/general-gallery/merch-generalgallery.ts';

/** At a customer who may be left once the company's question is answered. */
async function leaveWith(DisplayQuestionAtCustomerExit: number) {
  const t = await startTestApp({ user: 'sami', settings: { DisplayQuestionAtCustomerExit } });
  await t.visitCustomer();
  const CustomerID = t.app.core.getIntSetting('VisitCustomerID');
  // The exit cannot finish before the question is answered, so the taps that follow are what
  // brings it to its end.
  await t.run(() => t.app.customer.exitCustomer());

  // Works inside the open gallery, which the test has to enter first with a TakePicture of its
  // own.
  const takePicture = async (content: string) => {
    await t.tap('TakePicture');
    await t.takePicture(content);
    const gallery = t.app.core.getActiveModal() as GeneralGalleryController;
    return gallery.pictures.at(-1)!.PictureID;
  };
  const saved = () =>
    t.rows('SELECT PictureID, PictureActionID, LocationID, CustomerID FROM bfruPicturesData');
  return { t, CustomerID, takePicture, saved };
}

test('an answer that needs a picture is taken with one, which goes to the company', async () => {
  const { t, CustomerID, takePicture, saved } = await leaveWith(1);
  await t.tap('ok');
  expect(t.message()).toBe('ExitCustomerWithCamera');
  await t.tap('ok');

  await t.tap('TakePicture');
  const dropped = await takePicture('a thumb');
  const PictureID = await takePicture('the shelf');
  // Names the picture by its PictureID, so the place it has in the gallery does not matter.
  await t.tap(`Delete_${dropped}`);
  await t.tap('Back');
  await t.tap('ok');
  expect(t.app.menu.menuLevel).toBe(2);
  // Of two pictures one row remains, with the 7 of EXIT_PICTURE.
  expect(await saved()).toEqual([{ PictureID, PictureActionID: 7, LocationID: 0, CustomerID }]);
  expect(await t.app.platform.storage.files.read(`images/${PictureID}`)).toEqual(
    new TextEncoder().encode('the shelf at 50'),
  );
  const { images } = t.app.core;
  expect([PictureID, dropped].map((id) => images.getImageStatus(id))).toEqual([TO_UPLOAD, TO_DELETE]);
});

test.each([
  [1, undefined],
  [2, undefined],
  [3, 'ExitCustomerWithCamera'],
])('the second answer, where the company asks in its way %i', async (mode, refusal) => {
  const { t, saved } = await leaveWith(mode);
  await t.tap('button2');
  await t.tap('ok');
  // A refused answer leaves the level at 3, as the visit is still open.
  expect([t.message(), t.app.menu.menuLevel]).toEqual([refusal, refusal ? 3 : 2]);
  expect(await saved()).toEqual([]);
});

test('who stays after all has taken his pictures for nothing', async () => {
  const { t, takePicture, saved } = await leaveWith(3);
  await t.tap('TakePicture');
  const picture = await takePicture('the shelf');
  await t.tap('backButton');
  await t.tap('cancel');
  // No row may exist, because pictures are inserted in the transaction that closes the visit.
  expect([t.app.menu.menuLevel, await saved()]).toEqual([3, []]);
  expect(t.app.core.images.getImageStatus(picture)).toBe(TO_DELETE);
});
