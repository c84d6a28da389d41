/** A map on the page. It takes what it shows anew with each drawing of its screen, and changes only what differs. */
import 'leaflet/dist/leaflet.css';
import './map.css';
import {
  type Coords,
  DivIcon,
  type FeatureGroup,
  type FitBoundsOptions,
  GridLayer,
  type LatLngTuple,
  type Layer,
  Map as LeafletMap,
  Marker,
  Polyline,
  TileLayer,
} from 'leaflet';
import { type MarkerCluster, MarkerClusterGroup } from 'leaflet.markercluster';
import { html, nothing, render, type TemplateResult } from 'lit';
import { type GeoPoint, isValidLocation } from '../../base/geoPoint.ts';
import { type IconName, icon } from '../icon.ts';
import { store, truck } from '../icons.ts';
import { label } from '../label.ts';
import type { MapHost, MapMarker, MapOptions, MapTiles } from './map.ts';
import texts from './texts.ts';

type AnyMarker = MapMarker<unknown>;

const OWN_COLOR = '2f22f2';
/** How near the map goes by itself: a street with its shops. */
const STREET = 16;
const CLOSEST = 19;
/** Around all markers, in pixels: a pin is higher than its place, and over the map lie its keys. */
const MARGIN: FitBoundsOptions = { paddingTopLeft: [40, 64], paddingBottomRight: [64, 48] };

const pointOf = ({ latitude, longitude }: GeoPoint): LatLngTuple => [latitude, longitude];

export class DrawnMap {
  #host: MapHost;
  #map: LeafletMap;
  #clusters: Clusters;
  /** The markers by all that is seen of them: one that looks different is another one. */
  #markers = new Map<string, Marker>();
  /** The keys of those whom the map was moved to show. */
  #shown = '';
  #me: Marker | undefined;
  #route = new Polyline([], { className: 'way', interactive: false });
  #order = new Polyline([], { className: 'order', interactive: false });
  #options: MapOptions<unknown> = {};
  /** The marker whose bubble is open. */
  #chosen: AnyMarker['key'] | undefined;
  #sought: GeoPoint | undefined;
  #over = document.createElement('div');
  /** The page gives the map its size, and another one when the phone is turned. */
  #size = new ResizeObserver(() => this.#map.invalidateSize());

  constructor(element: HTMLElement, host: MapHost) {
    this.#host = host;
    const ground = document.createElement('div');
    // West is left, whichever way people read.
    ground.dir = 'ltr';
    ground.role = 'region';
    ground.ariaLabel = host.text(texts.map);
    this.#over.className = 'over-map';
    element.replaceChildren(ground, this.#over);
    this.#map = new LeafletMap(ground, { zoomControl: false, attributionControl: false, maxZoom: CLOSEST });
    // Lines between the places say nothing to those who hear the map.
    this.#map.getPane('overlayPane')!.ariaHidden = 'true';
    this.#map.setView([0, 0], 1);
    for (const layer of groundLayers(host.mapTiles)) layer.addTo(this.#map);
    this.#clusters = markerClusters((count) => host.text(texts.several, count));
    for (const line of [this.#order, this.#route]) line.addTo(this.#map);
    this.#map.addLayer(this.#clusters);
    this.#map.on('click', () => this.#choose(undefined));
    // Of two fingers that spread the map, one may rest on a marker: it has not tapped that.
    let isZooming = false;
    this.#map.on('zoomstart zoomend', ({ type }) => {
      isZooming = type === 'zoomstart';
    });
    ground.addEventListener('click', (event) => isZooming && event.stopPropagation(), { capture: true });
    this.#map.on('moveend', this.#moved);
    this.#size.observe(element);
  }

  remove(): void {
    this.#size.disconnect();
    // One that still glides comes to rest with its end.
    this.#map.off('moveend', this.#moved);
    this.#map.remove();
    render(nothing, this.#over);
  }

  show(options: MapOptions<unknown>): void {
    this.#options = options;
    const { markers = [], me, order, pin, route, seek } = options;
    const valid = markers.filter(({ latitude, longitude }) => isValidLocation(latitude, longitude));
    const shown = valid.map(({ key }) => key).join() || (me ? 'me' : '');
    // Below a pin the map stands at once: while it glided, a tap would take the place that it is leaving.
    this.#map.options.inertia = !pin;
    if (seek && seek !== this.#sought)
      this.#map.setView(pointOf(seek), Math.max(STREET, this.#map.getZoom()), { animate: !pin });
    else if (shown !== this.#shown) this.#showAll(valid, me);
    this.#sought = seek;
    this.#shown = shown;
    // Only then, as they are grouped by how far the map is away.
    this.#showMarkers(valid);
    this.#me = this.#move(this.#me, me);
    this.#route.setLatLngs((route ?? []).map(pointOf));
    this.#order.setLatLngs((order ?? []).map(pointOf));
    this.#drawOver();
  }

  // Markers ---------------------------------------------------------------------------------------------------------

  #showMarkers(markers: readonly AnyMarker[]): void {
    const wanted = new Map(markers.map((one) => [looksOf(one), one]));
    const old = [...this.#markers].filter(([looks]) => !wanted.has(looks));
    for (const [looks] of old) this.#markers.delete(looks);
    const added: Marker[] = [];
    for (const [looks, one] of wanted) {
      if (this.#markers.has(looks)) continue;
      const marker = markerOf(one as GeoPoint, { ...one, kind: 'customer' });
      marker.on('click', () => this.#choose(one.key));
      marker.on('keydown', ({ originalEvent }) => this.#press(originalEvent, one.key));
      setPlace(marker, one.text);
      this.#markers.set(looks, marker);
      added.push(marker);
    }
    if (old.length > 0) this.#clusters.removeLayers(old.map(([, marker]) => marker));
    if (added.length > 0) this.#clusters.addLayers(added);
  }

  /** The user himself stands behind all others and looks out over them: where he is, he wants to tap the customer. */
  #move(marker: Marker | undefined, to: GeoPoint | undefined): Marker | undefined {
    if (!to || !isValidLocation(to.latitude, to.longitude)) {
      marker?.remove();
      return undefined;
    }
    if (marker) return marker.setLatLng(pointOf(to));
    const { ownColor: color = OWN_COLOR } = this.#options;
    const me = markerOf(to, { kind: 'van', color, name: this.#host.text(texts.me) }, false);
    return me.setZIndexOffset(-1000).addTo(this.#map);
  }

  #showAll(markers: readonly AnyMarker[], me: GeoPoint | undefined): void {
    const points = markers.map((one) => pointOf(one as GeoPoint));
    if (me && isValidLocation(me.latitude, me.longitude)) points.push(pointOf(me));
    if (points.length > 0) this.#map.fitBounds(points, { ...MARGIN, maxZoom: STREET, animate: false });
  }

  // What lies over the map ------------------------------------------------------------------------------------------

  #choose(key: AnyMarker['key'] | undefined): void {
    this.#chosen = this.#options.bubble && key;
    this.#drawOver();
  }

  /** The map's markers are no buttons for the browser. Whoever opens a bubble with the keyboard goes on in it. */
  #press(event: KeyboardEvent, key: AnyMarker['key']): void {
    if (event.key !== 'Enter' && event.key !== ' ') return;
    event.preventDefault();
    this.#choose(key);
    this.#over.querySelector<HTMLElement>('.bubble button')?.focus();
  }

  readonly #moved = (): void => {
    const { pin } = this.#options;
    const { lat: latitude, lng: longitude } = this.#map.getCenter();
    if (pin) this.#host.run(() => pin.moved.call(this.#host, { latitude, longitude }));
    this.#drawOver();
  };

  #drawOver(): void {
    const { me, pin } = this.#options;
    const control = (name: IconName, text: keyof typeof texts, act: () => unknown): TemplateResult =>
      html`<button class="tool" type="button" aria-label=${this.#host.text(texts[text])} @click=${act}>${icon(name)}</button>`;
    const content = html`
      ${pin ? html`<img class="middle" alt="" src=${`data:image/svg+xml;charset=UTF-8,${encodeURIComponent(getMapImage('customer', pin.color))}`} />` : nothing}
      <div class="controls">
        ${control('plus', 'closer', () => this.#map.zoomIn())}
        ${control('minus', 'farther', () => this.#map.zoomOut())}
        ${me ? control('locate', 'me', () => this.#map.setView(pointOf(me), Math.max(STREET, this.#map.getZoom()))) : nothing}
      </div>
      ${this.#measure()}
      ${this.#bubble()}`;
    render(content, this.#over, { host: this.#host });
    for (const element of this.#map.getContainer().querySelectorAll<HTMLElement>('[data-of]'))
      element.classList.toggle('on', element.dataset.of === String(this.#chosen));
  }

  #measure(): TemplateResult {
    const { metres, pixels } = scaleOf(this.#map);
    const text = metres < 1000 ? this.#host.text(texts.m, metres) : this.#host.text(texts.km, metres / 1000);
    return html`<div class="measure"><span style=${`inline-size: ${pixels}px`}>${text}</span>
      <small dir="auto">${this.#host.mapTiles?.credits ?? nothing}</small></div>`;
  }

  /** What is told about the chosen marker, at that end of the map where it does not cover it. */
  #bubble(): TemplateResult | typeof nothing {
    const { bubble, markers = [], tap } = this.#options;
    const chosen = markers.find(({ key }) => key === this.#chosen);
    if (!chosen || !bubble) return nothing;
    const { record } = chosen;
    const { y } = this.#map.latLngToContainerPoint(pointOf(chosen as GeoPoint));
    const side = y > this.#map.getSize().y / 2 ? 'above' : '';
    const host = this.#host;
    return html`<section class="bubble ${side}" ${label({ tap: (event) => event.key && tap?.call(host, { ...event, record }) })}>
      ${bubble(record)}
      <button class="tool" type="button" aria-label=${host.text(texts.close)} @click=${() => this.#choose(undefined)}>${icon('close')}</button>
    </section>`;
  }
}

const looksOf = ({ key, latitude, longitude, color, text, name }: AnyMarker): string =>
  [key, latitude, longitude, color, text, name].join('\n');

function markerOf(place: GeoPoint, pin: Pin, isTapped = true): Marker {
  const icon = new DivIcon({
    html: pinElement(pin),
    className: isTapped ? 'pin' : 'pin own',
    iconSize: [44, 48],
    iconAnchor: [22, 46],
  });
  return new Marker(pointOf(place), { icon, title: pin.name, interactive: isTapped, keyboard: isTapped });
}

// Pins of any colour, with a number or a sign on a white disc, which is read in the sun ---------------------------------

type MarkerKind = 'customer' | 'van';

const SIGNS: Record<MarkerKind, string> = { customer: store, van: truck };
const SHAPE = 'M17 1C8 1 1 8 1 16.7 1 28.4 17 43 17 43s16-14.6 16-26.3C33 8 26 1 17 1z';

/** The lines of an icon, without the element around them. */
const linesOf = (icon: string): string =>
  icon.slice(icon.indexOf('>', icon.indexOf('<svg')) + 1, icon.lastIndexOf('</svg>'));

/** A pin as an SVG picture. The colour is six hexadecimal digits; without a kind the disc is empty. */
export function getMapImage(kind: MarkerKind | undefined, color: string): string {
  const sign =
    kind &&
    `<g transform="translate(9.8 9.6) scale(.6)" fill="none" stroke="#10171b" stroke-width="2.4" stroke-linecap="round"
      stroke-linejoin="round">${linesOf(SIGNS[kind])}</g>`;
  const shape = `<path d="${SHAPE}" fill="#${color}" stroke="#fff" stroke-width="2"/><circle cx="17" cy="17" r="11" fill="#fff"/>`;
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 34 44" width="34" height="44" aria-hidden="true">${shape}${sign ?? ''}</svg>`;
}

interface Pin {
  kind: MarkerKind;
  color: string;
  /** What those are told who hear the map. */
  name: string;
  /** Stands on the pin in place of the sign. */
  text?: string | number | undefined;
  /** Tells the pin from others, where it can be tapped. */
  key?: string | number;
}

function pinElement({ kind, color, name, text, key }: Pin): HTMLElement {
  const pin = document.createElement('div');
  pin.innerHTML = getMapImage(text === undefined ? kind : undefined, color);
  const label = document.createElement('b');
  label.textContent = String(text ?? '');
  const spoken = document.createElement('span');
  spoken.textContent = name;
  pin.append(label, spoken);
  if (key !== undefined) {
    pin.setAttribute('key', 'marker');
    pin.dataset.of = String(key);
  }
  return pin;
}

// Markers that lie on each other are drawn as one. On a route it shows who comes first there, and how many more: the order of
// the visits can be read from any distance.

/** The pixels between markers below which they are drawn as one: they could not be told apart, nor tapped. */
const RADIUS = 36;

const places = new WeakMap<Marker, number>();

/** Notes the place of a marker on the route. */
function setPlace(marker: Marker, text: string | number | undefined): void {
  if (typeof text === 'number') places.set(marker, text);
}

/** What is used of the clusters. Their own types speak of a later version of the map. */
type Clusters = FeatureGroup & Pick<MarkerClusterGroup, 'addLayers' | 'removeLayers'>;

/** The layer that groups its markers. `several` says for those who hear the map how many there are. */
const markerClusters = (several: (count: number) => string): Clusters =>
  new MarkerClusterGroup({
    maxClusterRadius: RADIUS,
    showCoverageOnHover: false,
    clusterLabel: (cluster) => `${wordsOf(cluster).join(' ')}: ${several(cluster.getChildCount())}`,
    iconCreateFunction: clusterIcon,
  }) as unknown as Clusters;

/** What is read on a cluster; the first word counts most. */
function wordsOf(cluster: MarkerCluster): string[] {
  const count = cluster.getChildCount();
  const numbers = cluster.getAllChildMarkers().flatMap((marker) => places.get(marker) ?? []);
  return numbers.length > 0 ? [String(Math.min(...numbers)), `+${count - 1}`] : [String(count)];
}

function clusterIcon(cluster: MarkerCluster): DivIcon {
  const [first = '', ...more] = wordsOf(cluster);
  const content = document.createElement('div');
  const number = document.createElement('b');
  number.textContent = first;
  content.append(number, ...more.map((word) => ` ${word}`));
  return new DivIcon({ html: content, className: 'cluster', iconSize: [56, 44] });
}

/** Stands for a picture of streets that cannot be fetched: nothing, through which the lines are seen. */
const NOTHING = 'data:image/gif;base64,R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw==';

class Lines extends GridLayer {
  protected override createTile(_place: Coords): HTMLElement {
    const square = document.createElement('div');
    square.className = 'lines';
    return square;
  }
}

/** What lies below the markers: a net of lines that is there without a network, and on it the pictures of the streets. */
function groundLayers(tiles: MapTiles | undefined): Layer[] {
  const lines = new Lines();
  if (!tiles) return [lines];
  // Asked for as open to all pages: browsers count what they may not look into as megabytes each.
  return [
    lines,
    new TileLayer(tiles.address, { maxZoom: 19, crossOrigin: 'anonymous', errorTileUrl: NOTHING }),
  ];
}

/** The longest line that shows a distance, in pixels. */
const LONGEST = 100;

interface Scale {
  metres: number;
  pixels: number;
}

/** How long a round distance is on the map. */
function scaleOf(map: LeafletMap): Scale {
  const y = map.getSize().y / 2;
  const longest = map.distance(map.containerPointToLatLng([0, y]), map.containerPointToLatLng([LONGEST, y]));
  const metres = roundDown(longest);
  return { metres, pixels: (LONGEST * metres) / longest };
}

/** Rounds to 1, 2 or 5 with zeros. */
function roundDown(metres: number): number {
  const unit = 10 ** Math.floor(Math.log10(metres));
  return unit * ([5, 2].find((step) => step * unit <= metres) ?? 1);
}
