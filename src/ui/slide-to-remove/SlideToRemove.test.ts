/*
 * Puts a list with SlideToRemove into a running test app and swipes its rows by pointer events,
 * once per writing direction. It checks when the delete key appears and goes, and which of the two
 * handlers a tap reaches.
 */
import { html } from 'lit';
import { expect, test, vi } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { list } from '../../kit/list.ts';
import { SlideToRemove } from './SlideToRemove.ts';

// The distances are in pixels from x = 200. In English -100 ends at 100, a swipe to the left,
// which shows the key; Arabic runs from right to left, so there it takes +100, ending at 300.
test.each([
  ['en', -100, 100],
  ['ar', 100, -100],
] as const)(
  'in %s a swipe against the line shows the key to delete a row, and another tap hides it',
  async (lang, away, back) => {
    const t = await startTestApp({ user: 'sami' });
    const screen = t.app.core.activePanel!;
    const rows = [{ name: 'Tea' }, { name: 'Coffee' }];
    const deleted = vi.fn();
    const tapped = vi.fn();
    const slide = new SlideToRemove<(typeof rows)[number]>(screen, ({ record }) => deleted(record.name));
    const row = ({ name }: (typeof rows)[number]) => html`<button class="row" key="row">${name}</button>`;
    screen.view = () =>
      html`<div class="body">${list(slide.with({ rows, row, tap: ({ record }) => tapped(record.name) }))}</div>`;
    await t.run(() => t.app.core.changeLanguageTo(lang));

    const swipe = async (name: string, by: number) => {
      const element = [...document.querySelectorAll('.row')].find((one) => one.textContent === name)!;
      for (const [type, clientX] of [
        ['pointerdown', 200],
        ['pointerup', 200 + by],
      ] as const) {
        const at = { bubbles: true, pointerId: 1, pointerType: 'mouse', button: 0, clientX, clientY: 5 };
        element.dispatchEvent(new PointerEvent(type, at));
      }
      await t.wait();
    };
    await swipe('Coffee', away);
    await swipe('Coffee', back);
    await expect(t.tap('deleteItem')).rejects.toThrow('no "deleteItem"');
    await swipe('Coffee', away);
    // A tap on another row also hides Coffee's key, and still reaches that row's own handler.
    await t.tap('row', 'Tea');
    await expect(t.tap('deleteItem')).rejects.toThrow('no "deleteItem"');
    await swipe('Coffee', away);
    await t.tap('deleteItem');
    // One call each: the tap on the delete key was not passed on to the handler of the rows as
    // well.
    expect([deleted.mock.calls, tapped.mock.calls]).toEqual([[['Coffee']], [['Tea']]]);
  },
);
