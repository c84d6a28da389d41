/** Draws the page with the position of a customer: above, the map; below, the keys that this moment offers. */
import { html, nothing, type TemplateResult } from 'lit';
import { type GeoPoint, getDistance } from '../../base/geoPoint.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { type IconName, icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { type MapOptions, map } from '../../kit/map/map.ts';
import { distance } from '../lists/customerRows.ts';
import { ownPlace, type PlaceChoice } from './PlaceChoice.ts';
import { MapMode, type PositionPage } from './PositionPage.ts';
import texts from './texts.ts';

const CUSTOMER = '3398dc';
const UNTIL_NOW = '959595';
const OWN = 'b03526';

export function positionView(screen: ScreenController, page: PositionPage): TemplateResult {
  const { choice, customer, place, seek, way } = page;
  const name = screen.lan(customer, 'CustomerDesc');
  return html`<div class="body">
      ${
        choice
          ? placeMap(screen, choice, place)
          : placeView(screen, place, name, { key: page.mapMode, seek, route: way?.route })
      }
    </div>
    <footer class="foot" ${label({ tap: page.onCustomerMapLabelTap })}>
      ${page.mapMode === MapMode.View ? viewKeys(screen, page) : nothing}
      ${page.mapMode === MapMode.Edit ? editKeys(screen) : nothing}
      ${page.mapMode === MapMode.Directions ? wayKeys(screen, page) : nothing}
    </footer>`;
}

/** The marker of a place, if there is one. Another key is another marker: the map shows the whole way when it comes. */
const marker = (place: GeoPoint | undefined, color: string, name: string, key = 0) =>
  place ? [{ ...place, record: place, key, color, name }] : [];

interface Shown extends Pick<MapOptions<GeoPoint>, 'seek' | 'route'> {
  key?: number;
}

/** A map with the customer and the user. */
export const placeView = (
  screen: ScreenController,
  place: GeoPoint | undefined,
  name: string,
  { key, ...shown }: Shown = {},
) => map({ ...shown, markers: marker(place, CUSTOMER, name, key), me: ownPlace(screen), ownColor: OWN });

/** A map that is moved below a pin. The position until now stays in sight. */
export const placeMap = (screen: ScreenController, choice: PlaceChoice, stored: GeoPoint | undefined) =>
  map({
    markers: marker(stored, UNTIL_NOW, screen.text(texts.oldPosition)),
    me: ownPlace(screen),
    ownColor: OWN,
    seek: choice.seek,
    pin: { color: CUSTOMER, moved: choice.moved },
  });

const key = (screen: ScreenController, name: keyof typeof texts, sign: IconName): TemplateResult =>
  html`<button class="btn" key=${name}>${icon(sign)}${screen.text(texts[name])}</button>`;

function viewKeys(screen: ScreenController, { isFixed, me, place }: PositionPage): TemplateResult {
  return html`${
    place
      ? me &&
        html`<p class="sum"><span class="quiet">${screen.text(texts.fromHere)}</span>
            ${distance(screen.app, getDistance(me.latitude, me.longitude, place.latitude, place.longitude))}</p>`
      : html`<p>${screen.text(texts.unknown)}</p>`
  }
    <div class="acts">
      ${isFixed ? nothing : key(screen, 'edit', 'edit')} ${place ? key(screen, 'direction', 'route') : nothing}
    </div>
    ${place ? html`<button class="btn main" key="navigate">${screen.text(texts.navigate)}</button>` : nothing}`;
}

/** The keys for a place that is being chosen. */
export const placeKeys = (screen: ScreenController): TemplateResult =>
  html`<p>${screen.text(texts.moveMap)}</p>
    <div class="acts">${key(screen, 'current', 'locate')} ${key(screen, 'reset', 'undo')}</div>`;

const editKeys = (screen: ScreenController): TemplateResult =>
  html`${placeKeys(screen)}
    <div class="acts">
      <button class="btn" key="back">${screen.text(texts.cancel)}</button>
      <button class="btn main" key="save">${screen.text(texts.save)}</button>
    </div>`;

function wayKeys(screen: ScreenController, { way }: PositionPage): TemplateResult {
  const { metres = 0, seconds = 0 } = way ?? {};
  const minutes = screen.utils.number(Math.ceil(seconds / 60), 0, screen.text(texts.minutes));
  return html`<p class="sum"><span class="quiet">${screen.text(texts.byCar)}</span>
      <b>${distance(screen.app, metres)} · ${minutes}</b></p>
    <div class="acts"><button class="btn main" key="back">${screen.text(texts.back)}</button></div>`;
}
