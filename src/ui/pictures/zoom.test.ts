/*
 * Sends pointer events to an element under `zoom` and reads the result from the transform of its
 * image. `show` builds a fresh element for each test, and its `draw` renders again into the same
 * place, so the directive keeps its state between pictures.
 */
import { html, render } from 'lit';
import { expect, test, vi } from 'vitest';
import { zoom } from './zoom.ts';

const SIZE = 400;

function show() {
  const place = document.createElement('div');
  const swipe = vi.fn();
  const draw = (picture: string) => render(html`<div ${zoom(picture, swipe)}><img alt="" /></div>`, place);
  draw('first');
  const held = place.querySelector('div')!;
  // An element outside the document has no size, and both the swipe threshold and the limits of
  // movement are computed from it.
  Object.defineProperties(held, { clientWidth: { value: SIZE }, clientHeight: { value: SIZE } });
  held.getBoundingClientRect = () => ({ left: 0, top: 0, width: SIZE, height: SIZE }) as DOMRect;
  held.setPointerCapture = () => {};
  const finger = (type: 'down' | 'move' | 'up', pointerId: number, clientX: number, clientY = SIZE / 2) =>
    held.dispatchEvent(new PointerEvent(`pointer${type}`, { pointerId, clientX, clientY, button: 0 }));
  const transform = () => place.querySelector('img')!.style.transform;
  return { draw, finger, swipe, transform };
}

const WHOLE = 'translate(0px, 0px) scale(1)';

test('one finger swipes to another picture, if it goes far enough', () => {
  const { finger, swipe, transform } = show();
  // A swipe needs more than a fifth of 400, which is 80: 50 pixels spring back, 220 count.
  for (const end of [250, 80]) {
    finger('down', 1, 300);
    finger('move', 1, end);
    expect(transform()).toBe(`translate(${end - 300}px, 0px) scale(1)`);
    finger('up', 1, end);
    expect(transform()).toBe(WHOLE);
  }
  expect(swipe.mock.calls).toEqual([['left']]);
});

test('two fingers enlarge what lies between them; it is not moved out of sight, and the next picture is whole', () => {
  const { draw, finger, swipe, transform } = show();
  finger('down', 1, 150);
  finger('down', 2, 250);
  // The fingers go from 100 to 200 pixels apart, which doubles the scale.
  finger('move', 1, 100);
  finger('move', 2, 300);
  expect(transform()).toBe('translate(0px, 0px) scale(2)');
  finger('up', 2, 300);
  finger('move', 1, 900);
  finger('up', 1, 900);
  // At scale 2 the room is 400 × (2 − 1) / 2 = 200, so a pull of 800 stops there.
  expect(transform()).toBe(`translate(${SIZE / 2}px, 0px) scale(2)`);
  expect(swipe).not.toHaveBeenCalled();
  draw('second');
  expect(transform()).toBe(WHOLE);
});
