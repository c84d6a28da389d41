/*
 * Works the app from a keyboard: signing in and starting a day, selling items in a row, and typing
 * with keyboards that compose their text. The focus is followed by the key attribute of the active
 * element, and is polled because it moves after the app has drawn. Composition is imitated through
 * the browser's devtools, which tell the page of unfinished text as an input method would.
 */
import { expect, test } from 'vitest';
import type { App } from '../../src/app.ts';
import { openBrowser } from './browser.ts';

/** Keys that follow each other faster come from a scanner. */
const BY_HAND = { delay: 100 };

test('a day begins with the keyboard alone, and what was refused or filled in is typed over', async () => {
  const t = await openBrowser({ size: 'desktop' });
  const { keyboard } = t.page;
  const focused = () => t.page.evaluate(() => document.activeElement?.getAttribute('key'));
  await t.firstDownload();
  await expect.poll(focused).toBe('userName');
  await t.press('Enter', 's', 'Enter');
  await expect.poll(focused).toBe('password');
  await keyboard.type('9999', BY_HAND);
  await keyboard.press('Enter');
  await t.sees('This password is not right');
  await t.press('Enter');
  await expect.poll(focused).toBe('password');
  // The 9999 that was refused is not deleted by the test. These Arabic digits for 1111 must
  // replace it, or signing in would fail.
  await keyboard.type('١١١١');
  await keyboard.press('Enter');
  await t.sees('Start the journey');

  await t.tap('tolka-startjourney');
  await expect.poll(focused).toBe('StartJourneyCode');
  const speedMeter = t.key('SpeedMeter');
  await speedMeter.click();
  await keyboard.type('١٢٠١٥');
  // Arabic digits are shown as Western ones in the field.
  expect(await speedMeter.inputValue()).toBe('12015');
  // The second tap sets the cursor.
  await speedMeter.click({ position: { x: 4, y: 10 } });
  // The click near the left edge has put the cursor before the first digit, so Delete takes the 1
  // from 12015.
  await keyboard.press('Delete');
  expect(await speedMeter.inputValue()).toBe('2015');

  // The cursor is still in front, so this 1 makes 2015 into 12015 again.
  await keyboard.type('1');
  await t.type('StartJourneyCode', '1234');
  await t.press('Control+Enter');
  await t.sees('On the road');
  await t.tap('tolka-customerlist');
  await expect.poll(focused).toBe('customerSearch');
  // A smaller window has no such field: the keyboard stays with the app.
  await t.page.setViewportSize({ width: 500, height: 740 });
  await expect.poll(focused).not.toBe('customerSearch');
  await expect.poll(() => t.page.evaluate(() => document.activeElement?.tagName)).toBe('MAIN');
  await t.page.waitForTimeout(400); // what is new wants to be read
  await t.press('Control+Enter');
  await t.key('customer').waitFor({ state: 'detached' });
});

test('items are sold one after another without a mouse', async () => {
  const t = await openBrowser({ size: 'desktop' });
  const { keyboard } = t.page;
  // An element without a key gives an empty string, so '' below means that the focus has left the
  // search field.
  const focused = () => t.page.evaluate(() => document.activeElement?.getAttribute('key') ?? '');
  await t.firstDownload();
  await t.signIn();
  await t.run((app) => void app.core.addPanel('sales-invoice', { CustomerID: 102 }));
  await expect.poll(focused).toBe('searchtext');
  const list = () => t.key('item').boundingBox();
  const before = await list();
  for (const [place, item] of ['1011', '1012'].entries()) {
    await t.type('searchtext', item);
    await t.press('Enter');
    await expect.poll(focused).toBe('');
    await t.tap('unit2');
    await t.settled();
    // Tapping a unit must not move the focus to something with a key, or the digit typed next
    // would go there.
    expect(await focused()).toBe('');
    // Enter confirms what is typed, wherever the Tab key has led.
    for (let steps = 0; steps < place * 2; steps++) await keyboard.press('Tab');
    await t.press('3', 'Enter');
    await expect.poll(focused).toBe('searchtext');
  }
  // What is entered stands beside the list, which stays where it is.
  expect(await list()).toMatchObject({ x: before!.x, width: before!.width });
  // Used for each step that Control+Enter confirms. The pause comes after the press, so the next
  // call meets a screen that has been there for a while.
  const goOn = async () => {
    await t.press('Control+Enter');
    // What comes next wants to be read.
    await t.page.waitForTimeout(400);
  };
  await goOn();
  await t.sees('Summary');
  await goOn();
  await t.key('yes').waitFor();
  await goOn();
  // Two items were sold, but they make one document.
  await t.sees('Documents to send: 1');
});

// Keyboards for Arabic and others put together what is typed, and go on from what they believe to be in the field.
test('digits and words that a keyboard composes arrive as they were typed', async () => {
  const t = await openBrowser();
  await t.firstDownload();
  const keyboard = await t.context.newCDPSession(t.page);
  /** Adds letter after letter to what is being composed. The app draws in between. */
  const compose = async (text: string) => {
    for (let end = 1; end <= text.length; end++) {
      // The whole text so far is sent each time, not just the new letter: ١٢٠ goes as ١, then ١٢,
      // then ١٢٠.
      const typed = text.slice(0, end);
      const cursor = typed.length;
      await keyboard.send('Input.imeSetComposition', {
        text: typed,
        selectionStart: cursor,
        selectionEnd: cursor,
      });
      await t.settled();
    }
  };
  // Ends the composition: the finished text takes the place of what was being composed.
  const take = (text: string) => keyboard.send('Input.insertText', { text });
  const ask = async (inputType: 'number' | 'Decimal') => {
    const limits = inputType === 'number' ? { inputMaxVal: 2000 } : {};
    await t.page.evaluate(
      ([type, more]) => {
        const { app } = document.querySelector('#app') as Element & { app: App };
        const answer = app.core.showInput('qty', { inputType: type, ...more });
        // The promise is kept in the page and not returned. Evaluate would wait for it, and the
        // dialog could not be filled in meanwhile.
        Object.assign(globalThis, { answer });
      },
      [inputType, limits] as const,
    );
    await t.tap('inputValue');
  };
  // This does wait for the promise, so it may be called only after the dialog has been confirmed.
  const answer = () => t.page.evaluate(() => (globalThis as unknown as { answer: Promise<string> }).answer);
  const shown = () => t.key('inputValue').inputValue();

  await ask('number');
  await compose('١٢٠');
  await take('١٢٠');
  await expect.poll(shown).toBe('120');
  await t.page.keyboard.press('ArrowLeft');
  // The cursor stands before the 0 of 120, so ٥ makes 1250. A 7 behind it would make 12570, beyond
  // the limit of 2000, and the field is expected to show 1257.
  for (const [digit, number] of [
    ['٥', '1250'],
    ['٧', '1257'],
  ] as const) {
    await compose(digit);
    await take(digit);
    await expect.poll(shown).toBe(number);
  }
  await t.tap('OK');
  expect(await answer()).toBe('1257');

  // Nobody has to end it before he goes on.
  await ask('Decimal');
  for (const word of ['۱', '۲']) {
    await compose(word);
    await take(word);
  }
  // The decimal sign and the last digit are left uncommitted. OK must still count them, so that ۱,
  // ۲ and ٫۵ give 12.5.
  await compose('٫۵');
  await t.tap('OK');
  expect(await answer()).toBe('12.5');
  await ask('Decimal');
  await t.page.keyboard.type('12,5');
  // A comma is taken as the decimal sign and shown as a point.
  expect(await shown()).toBe('12.5');
  await t.tap('Cancel');

  await t.signIn();
  await t.tap('tolka-startjourney');
  await t.tap('SpeedMeter');
  await compose('١٢٠');
  await take('١٢٠');
  await expect.poll(() => t.key('SpeedMeter').inputValue()).toBe('120');
  await t.tap('cancel');
  await t.run((app) => void app.core.addPanel('sales-invoice', { CustomerID: 102 }));
  await t.tap('searchtext');
  const items = () => t.page.locator('[key=item]:visible').count();
  const all = await items();
  await compose('Still');
  // The list must already narrow while the word is being composed, before take ends it.
  await expect.poll(items).toBeLessThan(all);
  await take('Still');
  expect(await t.key('searchtext').inputValue()).toBe('Still');
  await compose('x');
  // The x is still being composed when the button beside the field is clicked. Clearing must drop
  // it too, and bring back the whole list.
  await t.page.locator('.entry:has([key=searchtext]) button[tabindex="-1"]').click();
  await expect.poll(items).toBe(all);
  expect(await t.key('searchtext').inputValue()).toBe('');
});
