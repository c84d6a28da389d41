/** What the customer can order, as a list or as pictures. */
import { html, nothing, type TemplateResult } from 'lit';
import type { Titlebar } from '../../core/screens/screen.ts';
import { icon } from '../../kit/icon.ts';
import { list, type RecordTap } from '../../kit/list.ts';
import { picture } from '../../kit/picture.ts';
import type { Line } from '../model/lines.ts';
import { itemActions } from '../voucher/itemActions.ts';
import { isOut, unitPrice } from '../voucher/list/lineView.ts';
import VoucherItemsPage from '../voucher/pages/ItemsPage.ts';
import type { VoucherAction } from '../voucher/VoucherPage.ts';
import { basketTitlebar } from './BasketPage.ts';
import { isFreeOrder } from './orderFields.ts';
import texts from './texts.ts';

/** The two forms of the page, with the numbers by which the device remembers them in `ItemListType`. */
const forms = { list: 1, tiles: 2 };
type Form = keyof typeof forms;

/** The actions of the voucher screen that are about the items. */
const SHARED = ['Category', 'OrderBy', 'EarlierOnes', 'Reset'];
/** How many pictures stand side by side. */
const TILES = { Phone: 2, Tablet: 4, Desktop: 5 };
/** The number of the picture by which items are known. */
const ITEM_PICTURE = 1;

const showsTiles: VoucherAction = {
  key: 'ItemListType',
  icon: 'box',
  text: texts.asTiles,
  isOn: ({ pages }) => (pages.items as OrderItemsPage).form === 'tiles',
  tap({ pages }) {
    const items = pages.items as OrderItemsPage;
    items.showAs(items.form === 'tiles' ? 'list' : 'tiles');
  },
};

export class OrderItemsPage extends VoucherItemsPage {
  get form(): Form {
    return this.screen.core.getIntSetting('ItemListType', forms.list) === forms.tiles ? 'tiles' : 'list';
  }
  showAs(form: Form): void {
    this.screen.core.setSetting('ItemListType', forms[form]);
  }

  override titlebar(): Titlebar {
    const { voucher } = this.screen;
    const title = voucher.header.edited?.VouNumber ?? (isFreeOrder(voucher) ? texts.freeOrder : texts.order);
    return { title, ...basketTitlebar(this.screen) };
  }

  override get actions(): readonly VoucherAction[] {
    const shared = itemActions().filter(({ key }) => SHARED.includes(key));
    return [showsTiles, ...shared];
  }

  /** A scan on the quantity of an item goes to its unit; on the page of an item it shows another one there. */
  override async readBarcode(scan: string): Promise<void> {
    const { itemList, keypad, page, pages } = this.screen;
    const found = await itemList.scan(scan);
    if (!found) await itemList.refuseScan(scan);
    else if (page?.name === 'item' && !keypad.target) pages.item.showItem(found.item);
    else await keypad.showItemRecord(found.item, found.unit ?? 1);
  }

  // Pictures --------------------------------------------------------------------------------------------------------

  override view(): TemplateResult {
    return this.form === 'list' ? super.view() : this.screen.itemList.view({ rows: this.#tiles() });
  }

  #tiles(): unknown {
    const { core, itemStore, keypad } = this.screen;
    const perRow = TILES[core.deviceType];
    const rows = Array.from({ length: Math.ceil(itemStore.rows.length / perRow) }, (_, row) =>
      itemStore.rows.slice(row * perRow, (row + 1) * perRow),
    );
    return list({
      rows,
      row: (lines) => html`<div class="tiles shop" style=${`--across: ${perRow}`}>
        ${lines.map((line) => this.#tile(line))}
      </div>`,
      key: ([line]) => line!.ItemID,
      seek: this.#seekIn(rows, keypad.seek.record),
      tap: this.onItemTileTap,
      blank: this.screen.itemList.nothingFound,
    });
  }

  onItemTileTap = ({ key, record }: RecordTap<Line[]>): unknown => {
    const line = record.find(({ ItemID }) => key === `item${ItemID}`);
    return line && this.screen.keypad.show(line);
  };

  #sought: { line?: Line | undefined; seek: { record?: Line[] | undefined } } = { seek: {} };
  /** Where the list scrolls to. It is the same object until another item is sought, else the list would scroll there again. */
  #seekIn(rows: readonly Line[][], line: Line | undefined): { record?: Line[] | undefined } {
    if (line !== this.#sought.line) {
      this.#sought = { line, seek: { record: line && rows.find((row) => row.includes(line)) } };
    }
    return this.#sought.seek;
  }

  #tile(line: Line): TemplateResult {
    const { screen } = this;
    const image = screen.utils.getImageURL(line, 'ItemThumbnail', ITEM_PICTURE, line.ItemID);
    const look = `${line === screen.keypad.itemRecord ? 'on' : ''} ${isOut(screen, line) ? 'past' : ''}`;
    return html`<button class="key ${look}" key=${`item${line.ItemID}`}>
      <img class="photo" alt="" ${picture(image)} />${icon('box')}
      <span>${screen.lan(line, 'ItemName')}</span>
      <span class="quiet">${unitPrice(screen, line)}</span>
      ${line.OrderTotalQty > 0 ? html`<span class="badge">${screen.utils.unitText(line, line.OrderTotalQty)}</span>` : nothing}
    </button>`;
  }
}
