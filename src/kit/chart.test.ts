import { render } from 'lit';
import { expect, test } from 'vitest';
import { type ChartConfig, chart } from './chart.ts';

const data = [
  { label: 'Tea', value: '30' },
  { label: 'Coffee', value: 10 },
];

test.each<[ChartConfig['type'], ChartConfig['dataSource'], string[]]>([
  ['angulargauge', { chart: { numberSuffix: '%' }, dials: { dial: [{ value: 40 }] } }, ['40%', '0', '100']],
  ['doughnut2d', { data }, ['Tea', '30', 'Coffee', '10']],
  ['scrollline2d', { data }, ['Tea', 'Coffee']],
  ['bar2d', { data }, ['Tea', '30', 'Coffee', '10']],
])('%s says what it shows', (type, dataSource, words) => {
  const place = document.createElement('div');
  render(chart({ type, dataSource }), place);
  for (const word of words) expect(place.textContent).toContain(word);
  expect(place.innerHTML).not.toMatch(/NaN|undefined|Infinity/);
});
