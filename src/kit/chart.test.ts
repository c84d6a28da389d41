/*
 * Renders the charts and the progress rings into elements outside the page, then reads back their
 * words and sizes.
 */
import { render } from 'lit';
import { expect, test } from 'vitest';
import { type ChartConfig, chart, getProgress } from './chart.ts';

/**
 * One value is a string and one a number, as the charts have to take both.
 */
const data = [
  { label: 'Tea', value: '30' },
  { label: 'Coffee', value: 10 },
];

// The gauge is given no limits, yet must show 0 and 100. For the line only the labels are
// expected.
test.each<[ChartConfig['type'], ChartConfig['dataSource'], string[]]>([
  ['angulargauge', { chart: { numberSuffix: '%' }, dials: { dial: [{ value: 40 }] } }, ['40%', '0', '100']],
  ['doughnut2d', { data }, ['Tea', '30', 'Coffee', '10']],
  ['scrollline2d', { data }, ['Tea', 'Coffee']],
  ['bar2d', { data }, ['Tea', '30', 'Coffee', '10']],
])('%s says what it shows', (type, dataSource, words) => {
  const place = document.createElement('div');
  render(chart({ type, dataSource }), place);
  for (const word of words) expect(place.textContent).toContain(word);
  // The markup is searched, not just the text, because a failed calculation would end up in
  // attributes.
  expect(place.innerHTML).not.toMatch(/NaN|undefined|Infinity/);
});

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
  // From the inside out: 100 grows by 10 twice, to 120, then by 6 four times, to 144.
  expect(sizes).toEqual(['144px', '138px', '132px', '126px', '120px', '110px', '100px']);
  expect(element.textContent).toBe('40%');
});
