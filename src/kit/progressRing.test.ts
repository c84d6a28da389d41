/*
 * Renders three rings into a detached element and reads their sizes back from the style
 * attributes, outermost first.
 */
import { render } from 'lit';
import { expect, test } from 'vitest';
import { getProgress } from './progressRing.ts';

test('rings lie around each other, the last width holding for the rest', () => {
  const element = document.createElement('div');
  const rings = [
    [40, 'red', 'pink'],
    [70, 'blue', 'cyan'],
    [10, 'green', 'lime'],
  ] as const;
  render(getProgress(40, '#000', '#fff', 100, [10, 6], '#eee', ...rings), element);
  const sizes = [...element.querySelectorAll<HTMLElement>('.ring')].map(
    (ring) => ring.getAttribute('style')!.match(/\d+px/)![0],
  );
  // From 100, the first ring adds 10 twice (110, 120); the next two add 6 twice each (126, 132,
  // 138, 144).
  expect(sizes).toEqual(['144px', '138px', '132px', '126px', '120px', '110px', '100px']);
  expect(element.textContent).toBe('40%');
});
