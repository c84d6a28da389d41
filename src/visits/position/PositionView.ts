/** Draws the page with the position of a customer: above, the map; below, the keys that this moment offers. */
import { html, nothing, type TemplateResult } from 'lit';
import { getDistance } from '../../base/geoPoint.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { type IconName, icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { placeKeys, placeMap, placeView } from '../../ui/place/placeView.ts';
import { distance } from '../lists/customerRows.ts';
import { MapMode, type PositionPage } from './PositionPage.ts';
import texts from './texts.ts';

/**
 * The page has a choice only in edit mode, so its presence decides between the map on which a
 * place is picked and the one that just shows places. At most one of the three sets of keys is
 * drawn, by the same mode. The footer has a single tap handler: the key of the tapped button is
 * looked up in the page's own table, and a key that is missing there does nothing.
 */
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

/**
 * The name serves twice, as the text on the button and as the key that the page looks up. Buttons
 * whose text and action have different names, such as cancel with the key back, are therefore
 * written out.
 */
const key = (screen: ScreenController, name: keyof typeof texts, sign: IconName): TemplateResult =>
  html`<button class="btn" key=${name}>${icon(sign)}${screen.text(texts[name])}</button>`;

/**
 * The distance needs both places. If only the user's own is missing, the expression gives
 * undefined, which lit draws as nothing; if the customer's is missing, a sentence says so and the
 * keys for directions and navigation are left out.
 */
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

/**
 * Cancel sends back, so the page first asks whether a moved position may be given up.
 */
const editKeys = (screen: ScreenController): TemplateResult =>
  html`${placeKeys(screen)}
    <div class="acts">
      <button class="btn" key="back">${screen.text(texts.cancel)}</button>
      <button class="btn main" key="save">${screen.text(texts.save)}</button>
    </div>`;

function wayKeys(screen: ScreenController, { way }: PositionPage): TemplateResult {
  const { metres = 0, seconds = 0 } = way ?? {};
  // Minutes are rounded up and not split into hours: 61 seconds give 2, and 5400 give 90. Without
  // a way both figures are 0.
  const minutes = screen.utils.number(Math.ceil(seconds / 60), 0, screen.text(texts.minutes));
  return html`<p class="sum"><span class="quiet">${screen.text(texts.byCar)}</span>
      <b>${distance(screen.app, metres)} · ${minutes}</b></p>
    <div class="acts"><button class="btn main" key="back">${screen.text(texts.back)}</button></div>`;
}
