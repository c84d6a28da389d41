/** What the page of an item tells of it in a shop, besides its counts: whether it is there, and how it looks. */
import { html, nothing, type TemplateResult } from 'lit';
import { PICTURE, showItemPicture } from '../../../documents/itemPicture.ts';
import { icon } from '../../../kit/icon.ts';
import { tick } from '../../../kit/parts.ts';
import { picture } from '../../../kit/picture.ts';
import pictures from '../../../ui/pictures/texts.ts';
import type { Line } from '../../model/lines.ts';
import words from '../texts.ts';
import type { VoucherScreen } from '../VoucherScreen.ts';
import { isFound, takePicture, tickFound } from './foundGoods.ts';

/**
 * Draws two rows, a checkbox and a picture button, whose `key` values are the names under which
 * `foundItemKeys` holds their handlers, so both must change together. A null `PictureID` leaves
 * out the photo and offers a first picture; otherwise the photo is shown and a new one is offered.
 */
export function foundItemView(screen: VoucherScreen, line: Line): TemplateResult {
  const { PictureID } = line.Distribution;
  const isThere = isFound(line);
  return html`<button class="row" key="CheckBox" role="checkbox" aria-checked=${isThere}>
      <span class="name">${screen.text(words.isThere)}</span><span class="end">${tick(isThere)}</span>
    </button>
    <button class="row" key="TakePicture">
      ${PictureID === null ? nothing : html`<img class="lead photo" alt="" ${picture(`images/${PictureID}`)} />`}
      <span class="name">${screen.text(PictureID === null ? pictures.take : words.newPicture)}</span>
      ${icon('camera', 'end')}
    </button>`;
}

/** The taps on it. */
export const foundItemKeys: Readonly<Record<string, (screen: VoucherScreen, line: Line) => unknown>> = {
  // Without a third argument `tickFound` judges by the line as it is at the tap: a found item is
  // taken off, after a question if something was counted, any other is marked.
  CheckBox: (screen, line) => tickFound(screen, line),
  TakePicture: takePicture,
  [PICTURE]: ({ app }, line) => showItemPicture(app, line),
};
