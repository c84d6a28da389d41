/** The company's picture of an item, small before its name: whoever stands at a shelf finds the goods by it. A tap shows it large. */
import { html, type TemplateResult } from 'lit';
import type { Item } from '../../data/tables/items.ts';
import { icon } from '../../kit/icon.ts';
import { picture } from '../../kit/picture.ts';
import type { LocationTrackingSmartController as Screen } from './LocationTrackingSmartController.ts';
import texts from './texts.ts';

/** The key of a tap on it. */
export const PICTURE = 'ItemThumbnail';
const OF_ITEM = 1;

export function itemPicture(screen: Screen, item: Item): TemplateResult {
  const image = screen.utils.getImageURL(item, PICTURE, OF_ITEM, item.ItemID);
  return html`<button class="lead" key=${PICTURE} aria-label=${screen.text(texts.picture, screen.lan(item, 'ItemName'))}>
    <img class="photo" alt="" ${picture(image)} />${icon('box')}
  </button>`;
}
