/** The company's picture of an item, small before its name: whoever stands at a shelf finds the goods by it. A tap shows it large. */
import { html, type TemplateResult } from 'lit';
import type { App } from '../app.ts';
import type { InLanguages } from '../base/names.ts';
import { texts } from '../base/translations.ts';
import type { ScreenController } from '../core/screens/ScreenController.ts';
import { PictureOf } from '../core/utils/recordPictures.ts';
import { icon } from '../kit/icon.ts';
import { picture } from '../kit/picture.ts';

const names = texts({ picture: ['Picture of {0}', 'صورة {0}', 'Photo de {0}'] });

/** The key of a tap on it. */
export const PICTURE = 'ItemThumbnail';

/** The file that shows an item, for `picture()`. */
export const itemImage = ({ utils }: Pick<App, 'utils'>, item: { ItemID: number }): string =>
  utils.getImageURL(item, PICTURE, PictureOf.item, item.ItemID);

type PicturedItem = { ItemID: number } & Partial<InLanguages<'ItemName'>>;

export function itemPicture(screen: ScreenController, item: PicturedItem): TemplateResult {
  return html`<button class="lead" key=${PICTURE} aria-label=${screen.text(names.picture, screen.lan(item, 'ItemName'))}>
    <img class="photo" alt="" ${picture(itemImage(screen, item))} />${icon('box')}
  </button>`;
}

/** Shows what it looks like. Where there is no picture, nothing opens. */
export async function showItemPicture({ core }: Pick<App, 'core'>, item: { ItemID: number }): Promise<void> {
  const named = { fieldName: PICTURE, mediaType: PictureOf.item, mediaId: item.ItemID };
  await core.addPanelModal('core-fullimage', { RecordData: item, ...named });
}
