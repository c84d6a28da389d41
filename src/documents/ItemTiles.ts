/**
 * The items of a list as pictures, for those who know goods by their looks. The device remembers which form its user prefers:
 *
 *   readonly tiles = new ItemTiles(this, {
 *     items: () => this.items,
 *     tile: (item) => ({ quantity: this.utils.unitText(item, item.ItemQty) }),
 *     tap: (item) => this.items.open(item),
 *   });
 *
 * Its view takes the place of that of the list, and `switchTiles` is the key between both.
 */
import { html, nothing, type TemplateResult } from 'lit';
import { texts } from '../base/translations.ts';
import type { ScreenController } from '../core/screens/ScreenController.ts';
import { icon } from '../kit/icon.ts';
import { list, type RecordTap } from '../kit/list.ts';
import { picture } from '../kit/picture.ts';
import type { ItemList, ListedItem } from './ItemList.ts';
import { itemImage } from './itemPicture.ts';

const names = texts({ asTiles: ['Pictures', 'صور', 'Images'] });

/** The two forms, with the numbers by which the device remembers them in `ItemListType`. */
const forms = { list: 1, tiles: 2 };

/** How many pictures stand side by side. */
const TILES = { Phone: 2, Tablet: 4, Desktop: 5 };

/** What a tile tells of its item, beside its name. */
interface ItemTile {
  quantity: string;
  /** Such as a price. */
  about?: unknown;
  isOut?: boolean;
}

interface ItemTilesConfig<Item extends ListedItem> {
  items: () => Pick<ItemList<Item>, 'keypad' | 'nothingFound' | 'store' | 'view'>;
  tile: (item: Item) => ItemTile;
  tap: (item: Item) => unknown;
}

export class ItemTiles<Item extends ListedItem> {
  readonly #screen: ScreenController;
  readonly #config: ItemTilesConfig<Item>;

  constructor(screen: ScreenController, config: ItemTilesConfig<Item>) {
    this.#screen = screen;
    this.#config = config;
  }

  get isOn(): boolean {
    return this.#screen.core.getIntSetting('ItemListType', forms.list) === forms.tiles;
  }
  switch(): void {
    this.#screen.core.setSetting('ItemListType', this.isOn ? forms.list : forms.tiles);
  }

  /** The list in the form that the user has chosen. */
  view(): TemplateResult {
    const items = this.#config.items();
    return this.isOn ? items.view({ rows: this.#rows() }) : items.view();
  }

  #rows(): unknown {
    const { keypad, nothingFound, store } = this.#config.items();
    const perRow = TILES[this.#screen.core.deviceType];
    const rows = Array.from({ length: Math.ceil(store.rows.length / perRow) }, (_, row) =>
      store.rows.slice(row * perRow, (row + 1) * perRow),
    );
    return list({
      rows,
      row: (items) => html`<div class="tiles shop" style=${`--across: ${perRow}`}>
        ${items.map((item) => this.#tile(item, item === keypad.itemRecord))}
      </div>`,
      key: ([item]) => item!.ItemID,
      seek: this.#seekIn(rows, keypad.seek.record),
      tap: this.onItemTileTap,
      blank: nothingFound,
    });
  }

  onItemTileTap = ({ key, record }: RecordTap<Item[]>): unknown => {
    const item = record.find(({ ItemID }) => key === `item${ItemID}`);
    return item && this.#config.tap(item);
  };

  #sought: { item?: Item | undefined; seek: { record?: Item[] | undefined } } = { seek: {} };
  /** Where the list scrolls to. It is the same object until another item is sought, else the list would scroll there again. */
  #seekIn(rows: readonly Item[][], item: Item | undefined): { record?: Item[] | undefined } {
    if (item !== this.#sought.item)
      this.#sought = { item, seek: { record: item && rows.find((row) => row.includes(item)) } };
    return this.#sought.seek;
  }

  #tile(item: Item, isCurrent: boolean): TemplateResult {
    const { about, isOut, quantity } = this.#config.tile(item);
    return html`<button class="key ${isCurrent ? 'on' : ''} ${isOut ? 'past' : ''}" key=${`item${item.ItemID}`}>
      <img class="photo" alt="" ${picture(itemImage(this.#screen, item))} />${icon('box')}
      <span>${this.#screen.lan(item, 'ItemName')}</span>
      ${about === undefined ? nothing : html`<span class="quiet">${about}</span>`}
      ${quantity ? html`<span class="badge">${quantity}</span>` : nothing}
    </button>`;
  }
}

/** The key that leads from the list to the pictures, and back. */
export const switchTiles = <Screen>(
  tilesOf: (screen: Screen) => Pick<ItemTiles<ListedItem>, 'isOn' | 'switch'>,
) => ({
  key: 'ItemListType',
  icon: 'goods' as const,
  text: names.asTiles,
  isOn: (screen: Screen) => tilesOf(screen).isOn,
  tap: (screen: Screen) => tilesOf(screen).switch(),
});
