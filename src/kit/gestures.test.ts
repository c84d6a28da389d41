/*
 * Presses one element of a small page, ends the press and checks which ids carry the mark at each
 * step. After a release the mark stays until its time is up, while a cancelled press loses it at
 * once. Time is faked, so the wait is exact.
 */
import { html, render } from 'lit';
import { expect, test, vi } from 'vitest';
import { markPressed } from './gestures.ts';

test.each<[string, on: string, marked: string[], end: string, left: string[]]>([
  ['a key, for long enough to be seen', 'key', ['key'], 'pointerup', ['key']],
  ['what is in a row goes before the row', 'box', ['box'], 'pointerup', ['box']],
  ['a row from which a scroll begins', 'name', ['row'], 'pointercancel', []],
  ['nothing that is locked', 'locked', [], 'pointerup', []],
  ['no field', 'field', [], 'pointerup', []],
])('what is pressed is marked: %s', (_, on, marked, end, left) => {
  // The clock stands still between the two events: the press lasts 0 ms, and its mark has the full
  // 100 left.
  vi.useFakeTimers();
  // By the calendar: later than whatever tests before this one have scrolled in the same process.
  vi.spyOn(Event.prototype, 'timeStamp', 'get').mockImplementation(() => Date.now());
  const root = document.createElement('div');
  render(
    html`<button id="key"></button><button id="locked" disabled></button><input id="field" key="name" />
      <div id="row" key="row"><span id="name"></span><button id="box"></button></div>`,
    root,
  );
  // Releases are listened for on the window, which events reach only from an element in the
  // document.
  document.body.append(root);
  markPressed(root);
  const shown = () => [...root.querySelectorAll('[data-pressed]')].map(({ id }) => id);
  const send = (type: string) =>
    root.querySelector(`#${on}`)!.dispatchEvent(new PointerEvent(type, { bubbles: true, pointerId: 1 }));

  // Both events share a pointer id, by which the release finds its press.
  send('pointerdown');
  expect(shown()).toEqual(marked);
  send(end);
  expect(shown()).toEqual(left);
  vi.advanceTimersByTime(100);
  expect(shown()).toEqual([]);
  root.remove();
  vi.useRealTimers();
  vi.restoreAllMocks();
});
