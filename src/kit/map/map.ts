/**
 * A map, which works without a network too: then it shows the markers, the own position and the distances on plain ground.
 *
 *   html`<div class="body">
 *     ${map({
 *       markers: customers.map((customer) => ({ record: customer, key: customer.CustomerID, … })),
 *       me: screen.currentLocation,
 *       bubble: (customer) => html`<h2>${customer.name}</h2><button class="btn main" key="visit">…</button>`,
 *       tap: screen.onMapTap, // { key: 'visit', record: customer }
 *     })}
 *   </div>`
 *
 * A tap on a marker opens the bubble of its record. Markers that lie on each other are drawn as one, which shows the lowest
 * of their numbers and how many more there are.
 */
import { html, noChange, render, type TemplateResult } from 'lit';
import { AsyncDirective, directive } from 'lit/async-directive.js';
import type { ElementPart } from 'lit/directive.js';
import type { GeoPoint } from '../../base/geoPoint.ts';
import type { Text } from '../../base/translations.ts';
import type { LabelHost } from '../label.ts';
import type { RecordTap } from '../list.ts';
import { blank } from '../parts.ts';
import type { DrawnMap } from './DrawnMap.ts';

export interface MapMarker<Row> {
  record: Row;
  /** Tells it from others. */
  key: string | number;
  latitude: number | null;
  longitude: number | null;
  /** Six hexadecimal digits. */
  color: string;
  /** What those are told who hear the map. */
  name: string;
  /** Stands on the marker, such as the place on the route; without it there is a shop. */
  text?: string | number | undefined;
}

export interface MapOptions<Row> {
  /** Those without a valid place are left out. The map shows all of them whenever others have come. */
  markers?: readonly MapMarker<Row>[];
  /** Where the user is. */
  me?: GeoPoint | undefined;
  /** The colour of his own marker. */
  ownColor?: string;
  /** What is told about a record, and what can be done with it. */
  bubble?: (record: Row) => TemplateResult;
  /** A tap on what carries a key in the bubble. */
  tap?: (event: RecordTap<Row>) => unknown;
  /** A way, drawn as a line. */
  route?: readonly GeoPoint[] | undefined;
  /** A way of which only the order of its places is known, and not the streets between them. */
  order?: readonly GeoPoint[] | undefined;
  /** A pin that stays in the middle while the map is moved below it, for choosing a place; told after each move. */
  pin?: { color: string; moved: (place: GeoPoint) => unknown } | undefined;
  /** What the screen wants in the middle. Each new object is a new wish: it holds although the user moves on. */
  seek?: GeoPoint | undefined;
}

/** What a map asks of the screen that it belongs to. */
export interface MapHost extends LabelHost {
  text(text: Text | string, ...params: unknown[]): string;
  /** Where its background comes from; none where the company has named no address. */
  readonly mapTiles: MapTiles | undefined;
}

export interface MapTiles {
  /** With places for {z}, {x} and {y}. */
  address: string;
  /** Whose map it is, in his own words. */
  credits: string;
}

/** Loads what maps are drawn with, before the first one is shown. False without it; the next call tries again. */
export const loadMap = (): Promise<boolean> =>
  import('./DrawnMap.ts').then(
    () => true,
    () => false,
  );

class MapDirective extends AsyncDirective {
  #element!: HTMLElement;
  #host!: MapHost;
  #options!: MapOptions<unknown>;
  #map: DrawnMap | undefined;

  render(_options: MapOptions<unknown>): unknown {
    return noChange;
  }

  override update({ element, options: { host } = {} }: ElementPart, [options]: [MapOptions<unknown>]) {
    this.#options = options;
    if (this.#map) this.#map.show(options);
    else if (!this.#element) {
      this.#element = element as HTMLElement;
      this.#host = host as MapHost;
      void this.#open();
    }
    return noChange;
  }

  async #open(): Promise<void> {
    const loaded = await import('./DrawnMap.ts').catch(() => undefined);
    if (!this.isConnected || this.#map) return;
    if (!loaded) {
      render(blank('pin', this.#host.text('googleMapNotLoaded')), this.#element);
      return;
    }
    this.#map = new loaded.DrawnMap(this.#element, this.#host);
    this.#map.show(this.#options);
  }

  override disconnected(): void {
    this.#map?.remove();
    this.#map = undefined;
  }

  override reconnected(): void {
    void this.#open();
  }
}

const drawnMap = directive(MapDirective);

export const map = <Row>(options: MapOptions<Row>): TemplateResult =>
  html`<div class="map" ${drawnMap(options as MapOptions<unknown>)}></div>`;
