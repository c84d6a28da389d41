/*
 * Tries what the app does with the camera and with a finger on the glass. The camera is fed with a
 * generated video, and signatures are judged by reading pixels back from the canvas. Strokes are
 * given as fractions of the square's width, so the same numbers serve for the page, where the
 * pointer moves, and for the canvas, which has its own pixel size.
 */
import { expect, test } from 'vitest';
import { barcodeVideo } from './barcodeVideo.ts';
import { openBrowser } from './browser.ts';

test('the camera scans and takes pictures, without a network', async () => {
  // The barcode in the video is the text that the message has to repeat after the scan.
  const t = await openBrowser({ seen: barcodeVideo('96385074') });
  await t.firstDownload();
  await t.signIn();
  await t.installed();
  await t.offline();
  await t.run((app) => {
    // Replaces the handler of the panel that is active now, so it has to be set before the scanner
    // opens.
    app.core.activePanel!.readBarcode = (text) => app.core.showMessage(`Scanned ${text}`);
    void app.device.showBarcodeScanner();
  });
  await t.sees('Scanned 96385074');
  await t.tap('ok');

  await t.run((app) => void app.core.addPanelModal('core-camera', { imageType: 1 }));
  await t.isAccessible();
  await t.tap('capture');
  await t.sees('Take picture');
  await t.isAccessible();
  await t.tap('capture');
  await t.tap('confirm');
  // `naturalWidth` is the width of the picture itself, whatever its size on the screen, and 0
  // until it is loaded; hence the poll.
  const shown = () => t.page.locator('.photos img').evaluate((image: HTMLImageElement) => image.naturalWidth);
  await expect.poll(shown).toBe(640);
  await t.isAccessible();
  // Marked and unmarked again, with a wait in between so that the second tap meets the pressed
  // state.
  await t.tap('0_mark');
  await t.page.locator('.photos [aria-pressed=true]').waitFor();
  await t.tap('0_mark');
  await t.tap('0');
  await t.tap('Image');
  await t.isAccessible();
});

test('a screen is explained; a signature stays whole when the phone is turned', async () => {
  const t = await openBrowser();
  await t.firstDownload();
  await t.tap('help');
  await t.sees('Choose your name here');
  await t.isAccessible();
  await t.tap('helpClose');

  await t.run((app) => void app.core.addPanelModal('core-signature'));
  await t.isAccessible();
  const square = t.page.locator('.square canvas');
  const { x, y, width } = (await square.boundingBox())!;
  await t.page.mouse.move(x + 0.2 * width, y + 0.2 * width);
  await t.page.mouse.down();
  // The stroke runs along the diagonal from 0.2 to 0.8 and so passes through the middle, 0.5.
  await t.page.mouse.move(x + 0.8 * width, y + 0.8 * width, { steps: 10 });
  await t.page.mouse.up();

  /** How dark the middle is, which the stroke has crossed, and how dark a corner that it has not. */
  const ink = () =>
    square.evaluate((canvas: HTMLCanvasElement) => {
      const { width: side } = canvas;
      // Reads 8 by 8 pixels around a point at half the height. Pixels never drawn on are 0 in all
      // channels, so a single value above 0 means ink. The point at 0.1 lies left of the stroke
      // and has to stay empty, which rules out a canvas that is simply filled.
      const darkness = (at: number) =>
        canvas
          .getContext('2d')!
          .getImageData(at * side - 4, side / 2 - 4, 8, 8)
          .data.some((value) => value > 0);
      return [darkness(0.5), darkness(0.1)];
    });
  await expect.poll(ink).toEqual([true, false]);
  await t.tap('Notes');
  await t.isAccessible();
  // Turned while the notes are open, then turned back with the signature in view: the ink has to
  // survive both.
  await t.page.setViewportSize({ width: 740, height: 360 });
  await t.tap('Signature');
  await expect.poll(ink).toEqual([true, false]);
  await t.page.setViewportSize({ width: 360, height: 740 });
  await expect.poll(ink).toEqual([true, false]);
});

test('a finger signs while the hand rests on the glass, whichever comes first', async () => {
  const t = await openBrowser({ size: 'tablet' });
  await t.firstDownload();
  await t.run((app) => void app.core.addPanelModal('core-signature'));
  const square = t.page.locator('.square canvas');
  const { x, y, width } = (await square.boundingBox())!;
  await t.page.waitForTimeout(400); // what is new wants to be read
  // Playwright's mouse is a single pointer; two touches with a breadth of their own are sent
  // through the browser's developer protocol.
  const devtools = await t.context.newCDPSession(t.page);
  // The height of a touch is fixed when it is made; later calls change only how far right it is.
  const touch = (id: number, radius: number, top: number) => {
    const send = (what: 'Start' | 'Move' | 'End', at: number) =>
      devtools.send('Input.dispatchTouchEvent', {
        type: `touch${what}`,
        touchPoints: [{ id, x: x + at * width, y: y + top * width, radiusX: radius, radiusY: radius }],
      });
    return {
      down: (at: number) => send('Start', at),
      move: (at: number) => send('Move', at),
      up: (at: number) => send('End', at),
    };
  };
  const finger = touch(1, 12, 0.3);
  const write = async (from: number, to: number) => {
    await finger.down(from);
    // Small steps, as a finger makes them: from 0.2 to 0.4 there are about ten moves.
    for (let at = from; at < to; at += 0.02) await finger.move(at);
    await finger.up(to);
  };
  /** Which places have ink: two where the finger writes, and that of the hand. */
  const ink = () =>
    square.evaluate((canvas: HTMLCanvasElement) => {
      const { width: side } = canvas;
      const places = [
        [0.3, 0.3],
        [0.6, 0.3],
        [0.8, 0.8],
      ] as const;
      return places.map(([left, top]) => {
        // Looks at 30 by 30 pixels around each place, so the line need not hit it exactly.
        const { data } = canvas.getContext('2d')!.getImageData(left * side - 15, top * side - 15, 30, 30);
        return data.some((value) => value > 0);
      });
    });

  const clear = async () => {
    await t.tap('Clear');
    await t.settled();
  };

  // Not every phone tells how broad a touch is.
  for (const radius of [12, 80]) {
    // With 12 the hand is as broad as the finger, so breadth cannot tell them apart; with 80 it
    // can.
    const hand = touch(2, radius, 0.8);
    // The hand comes first and shifts by only 0.01 between two strokes. These cross 0.3 and 0.6,
    // the places looked at, and nothing may be drawn at 0.8 where the hand lies.
    await hand.down(0.8);
    await write(0.2, 0.4);
    await hand.move(0.81);
    await write(0.5, 0.7);
    await hand.up(0.81);
    await expect.poll(ink).toEqual([true, true, false]);
    await clear();

    // Now the finger comes first, and the hand lands in the middle of its stroke. That one stroke
    // has to go on from 0.2 to 0.7 and cross both places.
    await finger.down(0.2);
    await finger.move(0.4);
    await hand.down(0.8);
    await finger.move(0.7);
    await finger.up(0.7);
    await hand.move(0.85);
    await hand.up(0.85);
    await expect.poll(ink).toEqual([true, true, false]);
    await clear();

    // Many names have dots.
    await hand.down(0.8);
    // Down and up without a move has to leave a dot at 0.3. The hand stays for another half
    // second, so the dot must also outlast its lifting.
    await finger.down(0.3);
    await finger.up(0.3);
    await t.page.waitForTimeout(500);
    await hand.up(0.8);
    await expect.poll(ink).toEqual([true, false, false]);
    await clear();
  }
});
