/*
 * Draws a map with lit, reads what it has put into the page, and follows one tap from a marker to
 * the handler. The draws share one element, so the first opens the map and the later ones update
 * it. The host names no tiles, so the markers stand on plain ground.
 */
import { html, render } from 'lit';
import { expect, test, vi } from 'vitest';
import type { RecordTap } from '../list.ts';
import { type MapHost, type MapOptions, map } from './map.ts';

interface Shop {
  id: number;
  name: string;
}

const host: MapHost = {
  now: () => new Date(),
  guardTap: async () => true,
  run: (handler) => void handler(),
  setAutoHide: () => {},
  text: (text, ...params) => `${typeof text === 'string' ? text : text[0 as never]} ${params}`.trim(),
  mapTiles: undefined,
};

const marker = (id: number, latitude: number, color = 'FB5240') => ({
  record: { id, name: `Shop ${id}` },
  key: id,
  latitude,
  longitude: 46.7,
  color,
  name: `Shop ${id}`,
  text: id,
});

test('markers come, go and change; a key in a bubble tells its record', async () => {
  const place = document.createElement('div');
  document.body.append(place);
  const tap = vi.fn((_event: RecordTap<Shop>) => {});
  const draw = async (options: MapOptions<Shop>) => {
    const bubble = ({ name }: Shop) => html`<h2>${name}</h2><button key="visit">Visit</button>`;
    render(map({ bubble, tap, ...options }), place, { host });
    // The drawing code comes by a dynamic import; read before that, the page would have no
    // markers.
    await vi.dynamicImportSettled();
  };
  const shown = () =>
    [...place.querySelectorAll('.pin, .cluster')].map((one) => one.textContent.replace(/\s+/g, ' ').trim());
  const key = (name: string) => place.querySelector<HTMLElement>(`[key=${name}]`)!;

  // The third lies on the second, the fourth nowhere.
  await draw({ markers: [marker(1, 24.6), marker(3, 24.8), marker(2, 24.8), marker(4, 999)] });
  // Shops 3 and 2 share a place: the lowest number is 2, and 2 - 1 = 1 more. Latitude 999 is left
  // out.
  expect(shown()).toEqual(['1Shop 1', '2 +1']);

  key('marker').click();
  key('visit').click();
  await vi.waitFor(() => expect(tap).toHaveBeenCalledOnce(), 60_000);
  expect(tap.mock.lastCall![0]).toMatchObject({ key: 'visit', record: { id: 1 } });

  await draw({ markers: [marker(1, 24.6, '8bc34a')], me: { latitude: 24.7, longitude: 46.7 } });
  expect(shown()).toEqual(['1Shop 1', 'My position']);
  expect(place.innerHTML).toContain('#8bc34a');
  expect(place.querySelector('.bubble')).not.toBeNull();
  await draw({ markers: [] });
  expect(place.querySelector('.bubble')).toBeNull();
  // Taking the template away disconnects the directive, which removes the map.
  render('', place);
});
