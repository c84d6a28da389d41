/*
 * Types into an open customer list at two speeds and records where the keys end up: as a finished
 * scan in the screen's `readBarcode`, or key by key in its keypad handler. Each test begins with a
 * fresh app, and the recorders replace the handlers of the screen that is active by then.
 */
import { beforeEach, expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';

const SCANNER = 5;
const HAND = 150;

let t: TestApp;
let scans: string[];
let keys: [code: number, typed: string][];

async function start(settings?: Record<string, string | number>): Promise<void> {
  t = await startTestApp({ user: 'sami', settings });
  await t.startJourney();
  await t.open('tolka-customerlist');
  scans = [];
  keys = [];
  const screen = t.app.core.activePanel!;
  screen.readBarcode = (text) => scans.push(text);
  screen.accessNumpadByKeyboard = (code, typed) => keys.push([code, typed]);
}
// Wrapped, because Vitest hands its hook a context that `start` would take for settings.
beforeEach(() => start());

test('keys typed by hand reach the keypad, those of a scanner only the scans', async () => {
  await t.keys('12\n', HAND);
  // Each key comes with the text typed so far; Enter, code 13, adds nothing to it.
  expect([scans, keys]).toEqual([
    [],
    [
      [49, '1'],
      [50, '12'],
      [13, '12'],
    ],
  ]);
  keys = [];
  await t.keys('6281007\n', SCANNER);
  expect([scans, keys]).toEqual([['6281007'], []]);
});

test('a scan that lands in a field is taken back, unless nobody else wants it', async () => {
  await t.tap('titlebarSearch');
  const field = document.activeElement as HTMLInputElement;
  await t.keys('shop', HAND);
  await t.keys('6281007\n', SCANNER);
  expect([scans, field.value]).toEqual([['6281007'], 'shop']);

  t.app.core.activePanel!.readBarcode = undefined;
  await t.keys('6281007\n', SCANNER);
  expect(field.value).toBe('shop6281007');
});

test('a number that a dialog asks for may be scanned into its field', async () => {
  const asked = await t.run(() => t.app.tolka.showMoreInfo({ ReferenceNumber: null, PaymentNote: '' }));
  document.querySelector<HTMLInputElement>('[key=ReferenceNumber]')!.focus();
  // The Enter at the end of the scan answers the dialog as well; nothing is tapped.
  await t.keys('6281007\n', SCANNER);
  expect([scans, asked.answer?.ReferenceNumber]).toEqual([[], '6281007']);
});

test('under an Arabic layout a scanner is understood', async () => {
  const press = (key: string, code: string) =>
    document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { key, code, bubbles: true }));
  await t.tap('titlebarSearch');
  // The physical key counts, not the letter it gives: KeyC is read as c, whatever the layout.
  press('ؤ', 'KeyC');
  press('8', 'Digit8');
  press('ظ', 'Slash');
  await t.keys('\n', 0);
  expect(scans).toEqual(['c8/']);
});

test('the company may choose the key that ends a scan, or switch such scanners off', async () => {
  await start({ KeyboardBarcodeEndChar: 35 });
  // 35 is the character code of #, which ends the scan and is left out of its text.
  await t.keys('628#', SCANNER);
  expect(scans).toEqual(['628']);

  await start({ EnableKeyboardBarcode: 0 });
  await t.keys('628\n', SCANNER);
  expect([scans, keys.at(-1)]).toEqual([[], [13, '628']]);
});
