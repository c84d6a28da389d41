/** The company's picture of an item, small before its name: whoever stands at a shelf finds the goods by it. A tap shows it large. */
import { html, type TemplateResult } from 'lit';
import { texts } from '../base/translations.ts';
import type { ScreenController } from '../core/screens/ScreenController.ts';
import type { Item } from '../data/tables/items.ts';
import { icon } from '../kit/icon.ts';
import { picture } from '../kit/picture.ts';

const names = texts({ picture: ['Picture of {0}', 'صورة {0}', 'Photo de {0}'] });

/** The key of a tap on it. */
export const PICTURE = 'ItemThumbnail';
const OF_ITEM = 1;

export function itemPicture(screen: ScreenController, item: Item): TemplateResult {
  const image = screen.utils.getImageURL(item, PICTURE, OF_ITEM, item.ItemID);
  return html`<button class="lead" key=${PICTURE} aria-label=${screen.text(names.picture, screen.lan(item, 'ItemName'))}>
    <img class="photo" alt="" ${picture(image)} />${icon('box')}
  </button>`;
}
