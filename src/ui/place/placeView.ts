/** Draws places: one of them beside the user, or one that is being chosen, with the keys for that. */
import { html, type TemplateResult } from 'lit';
import type { GeoPoint } from '../../base/geoPoint.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { icon } from '../../kit/icon.ts';
import { type MapOptions, map } from '../../kit/map/map.ts';
import { ownPlace, type PlaceChoice } from './PlaceChoice.ts';
import texts from './texts.ts';

const CHOSEN = '3398dc';
const UNTIL_NOW = '959595';
const OWN = 'b03526';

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
) => map({ ...shown, markers: marker(place, CHOSEN, name, key), me: ownPlace(screen), ownColor: OWN });

/** A map that is moved below a pin. The position until now stays in sight. */
export const placeMap = (screen: ScreenController, choice: PlaceChoice, stored: GeoPoint | undefined) =>
  map({
    markers: marker(stored, UNTIL_NOW, screen.text(texts.oldPosition)),
    me: ownPlace(screen),
    ownColor: OWN,
    seek: choice.seek,
    pin: { color: CHOSEN, moved: choice.moved },
  });

/** The keys for a place that is being chosen. */
export const placeKeys = (screen: ScreenController): TemplateResult =>
  html`<p>${screen.text(texts.moveMap)}</p>
    <div class="acts">
      <button class="btn" key="current">${icon('locate')}${screen.text(texts.current)}</button>
      <button class="btn" key="reset">${icon('undo')}${screen.text(texts.reset)}</button>
    </div>`;
