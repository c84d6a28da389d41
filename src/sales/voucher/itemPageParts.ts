/** What all pages about a single item share: its head, and the way to the items beside it. */
import { html, type TemplateResult } from 'lit';
import { texts } from '../../base/translations.ts';
import { icon } from '../../kit/icon.ts';
import { picture } from '../../kit/picture.ts';
import type { Line } from '../model/lines.ts';
import type { InvoiceController } from './InvoiceController.ts';
import { stockView } from './list/lineView.ts';

const names = texts({
  previous: ['Previous item', 'الصنف السابق', 'Article précédent'],
  next: ['Next item', 'الصنف التالي', 'Article suivant'],
});

const ITEM_PICTURE = 1;

export function itemHead(screen: InvoiceController, line: Line): TemplateResult {
  const image = screen.utils.getImageURL(line, 'ItemThumbnail', ITEM_PICTURE, line.ItemID);
  return html`<div class="row">
    <img class="lead photo" alt="" ${picture(image)} />${icon('box', 'lead')}
    <h2 class="name">${screen.lan(line, 'ItemName')}</h2>
    <span class="meta"><span>${line.ItemNumber}</span>${stockView(screen, line)}</span>
  </div>`;
}

/** The keys `previous` and `next`. */
export const stepKeys = (screen: InvoiceController): TemplateResult[] =>
  (['previous', 'next'] as const).map(
    (key) => html`<button class="btn" key=${key} aria-label=${screen.text(names[key])}>${icon(key)}</button>`,
  );

/** After the last item comes the first. */
export function itemBeside({ itemStore: { rows } }: InvoiceController, line: Line, by: 1 | -1): Line {
  return rows.at((rows.indexOf(line) + by) % rows.length) ?? line;
}
