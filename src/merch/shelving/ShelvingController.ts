/**
 * A merchandiser notes where the company's goods stand in a shop: a tap on an item and its reading, one more key for the next one. The keypad
 * also takes where on the shelf it stands, and a picture of it.
 */
import { html, nothing } from 'lit';
import { PictureKind } from '../../core/images/album.ts';
import { ItemList, type ItemRow, listKeys, ORDER_OF_SALE } from '../../documents/ItemList.ts';
import { ItemTiles, switchTiles } from '../../documents/ItemTiles.ts';
import type { ScreenAction } from '../../documents/MoreKeys.ts';
import { dropUnusedPictures } from '../../documents/pictures.ts';
import { icon } from '../../kit/icon.ts';
import { num } from '../../kit/number.ts';
import { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import type { Answer } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import { noteKey, ShopCheckController } from '../ShopCheckController.ts';
import type { SavedLine } from '../shopChecks.ts';
import { type FoundOnShelf, ShelfCheck, type ShelfRow, type Standing } from './ShelfCheck.ts';
import {
  readLastShelving,
  readShelfTypes,
  readShelving,
  type ShelfType,
  writeShelving,
} from './savedShelving.ts';
import { readingText } from './shelvingLook.ts';
import texts from './texts.ts';

/** Names a saved check that is to be corrected. */
interface ShelvingConfig {
  /**
   * Both keys begin with `Shelving`, the name under which `shopChecks` lists the corrections of
   * this check. Without them the screen starts a new check.
   */
  ShelvingType?: number;
  ShelvingNumber?: string;
}

/** What outlives a killed app. */
interface KeptShelving {
  /**
   * Takes precedence over the rows of the saved check when `offer` builds the check again.
   */
  found: readonly FoundOnShelf[];
  /**
   * Also holds pictures that no row shows any more, so that they can still be dropped after a
   * restart.
   */
  pictures: readonly string[];
}

/**
 * `offer` reads the items and builds `check`; the list, the tiles and the keypad all show its
 * rows. A tap or a reading changes `check` first and then calls `unsaved.keep()`, because `kept`
 * is read from the state as it is at that moment. `confirmShelving` writes the ticked rows, and
 * leaving the screen hands over the pictures that were gathered.
 */
export class ShelvingController extends ShopCheckController<KeptShelving, ShelvingConfig> {
  readonly code = 'SHELVING';
  /**
   * Set by `offer`, not by the constructor. The fields below therefore reach it only inside
   * functions, which must not run before that.
   */
  check!: ShelfCheck;
  shelfTypes: readonly ShelfType[] = [];
  /** All that this check has shown, saved or not. */
  readonly #pictures = new Set<string>();

  readonly items: ItemList<ShelfRow, ShelvingController> = new ItemList<ShelfRow, ShelvingController>(this, {
    all: () => this.check.rows,
    isEntered: ({ Checked }) => Checked,
    tick: { isOn: ({ Checked }) => Checked, tap: (row) => this.onCheckedTap(row), isAlone: true },
    // A function, because `keypad` is a later field and is still undefined while this one is being
    // built.
    keypad: () => this.keypad,
    row: (row) => this.#rowOf(row),
    // With 3 of 40 items ticked the figure reads "3 / 40".
    figure: (entered) => [this.text(texts.items), num(`${entered.length} / ${this.check.rows.length}`)],
    next: () => this.confirmShelving(),
    nextText: texts.save,
    firstOrder: ORDER_OF_SALE,
    actions: () => actions,
  });

  /**
   * Has to stay below `items`, whose store it reads at once while the fields are being set.
   */
  readonly keypad: UnitQuantity<ShelfRow> = new UnitQuantity<ShelfRow>(
    this,
    {
      itemStore: this.items.store,
      fieldList: [
        {
          fieldName: 'ShelfReading',
          fieldType: 'float',
          title: texts.reading,
          confirm: this.confirmShelfReading,
        },
      ],
      // The item number stands in when there is nothing from before to tell, and also once the
      // item is ticked.
      about: (row) => this.#beforeOf(row) || row.ItemNumber,
      keys: (row) => this.#keysOf(row),
      onUnitQuantityTap: (key, row) => this.onShelfKeyTap(key, row),
    },
    'tolka-numberentry',
  );

  readonly tiles: ItemTiles<ShelfRow> = new ItemTiles<ShelfRow>(this, {
    items: () => this.items,
    // An item that was seen but not read has an empty reading text, so the tile shows a tick mark
    // to tell it from one not yet looked at.
    tile: (row) => ({
      quantity: row.Checked ? readingText(this, row) || '✓' : '',
      about: this.#placeOf(row),
    }),
    tap: (row) => this.items.open(row),
  });

  get kept(): KeptShelving {
    return { found: this.check.found, pictures: [...this.#pictures] };
  }

  /**
   * With `kept` the check goes on where it was left; without it, it starts from the saved rows
   * when correcting, or from nothing.
   */
  async offer(kept?: KeptShelving): Promise<unknown> {
    const { corrected, CustomerID, data } = this;
    const items = await this.readItems();
    // A correction doesn't look for the last check at this customer, which could be the very one
    // being corrected. Its own saved rows serve as what was there before.
    const { saved, before, types } = await data.transaction(async (tx) => ({
      saved: corrected ? await readShelving(tx, corrected.type, corrected.number) : [],
      before: corrected ? [] : await readLastShelving(tx, CustomerID),
      types: await readShelfTypes(tx),
    }));
    // What the company has stopped to ask about stays in the check where it was noted.
    const offered = new Set(items.map(({ ItemID }) => ItemID));
    // With items 1, 2 and 3 on offer and 2 and 9 saved, only 9 is added, so item 2 doesn't get a
    // second row.
    const others = saved.filter(({ ItemID }) => !offered.has(ItemID));
    // An empty kept list counts too: if every tick was taken away before the restart, the saved
    // rows don't come back.
    const found = kept?.found ?? saved;
    this.shelfTypes = types;
    this.check = new ShelfCheck([...items, ...others], { before: corrected ? saved : before, found });
    // The set only grows, even through `clearAll`, so a picture that was replaced or cleared is
    // still known when the user leaves.
    for (const { PictureID } of saved) if (PictureID) this.#pictures.add(PictureID);
    for (const picture of kept?.pictures ?? []) this.#pictures.add(picture);
    // `check` must be in place by now, since `items` takes its rows from it.
    if (this.check.rows.length === 0) return this.refuse('NoResult');
    return this.items.load();
  }

  /**
   * A saved line whose item is gone from `bfrdItem` gets no row from `readShelving`, which joins
   * that table, and so isn't shown.
   */
  protected override isShown({ ItemID }: SavedLine): boolean {
    return this.check.rows.some((row) => row.ItemID === ItemID);
  }

  async clearAll(): Promise<void> {
    if ((await this.core.showConfirmMessage('ClearAllShelving')) !== true) return;
    // Closed before `offer` puts a new check in place, or the keypad could go on changing a row of
    // the old one.
    this.keypad.close();
    this.note = this.corrected?.note ?? '';
    await this.offer();
    // Comes after `offer`, so that what is kept is the fresh check and not the one just cleared.
    this.unsaved.keep();
  }

  /** The user has left, saved or not. */
  onRemovePanel(): Promise<void> {
    return dropUnusedPictures(this.app, [...this.#pictures]);
  }

  // What is found ---------------------------------------------------------------------------------------------------

  onCheckedTap(row: ShelfRow): void {
    this.check.tick(row);
    // Looked at after `tick`, so `Checked` is the new state: an item whose tick was taken away
    // doesn't stay open on the keypad.
    if (!row.Checked && this.keypad.itemRecord === row) this.keypad.close();
    this.unsaved.keep();
  }

  /**
   * Answers true for whatever number comes in; no reading is turned down here.
   */
  confirmShelfReading(row: ShelfRow, reading: number): Answer {
    this.check.read(row, reading);
    this.unsaved.keep();
    return true;
  }

  async onShelfKeyTap(key: string, row: ShelfRow): Promise<void> {
    if (key === 'Checked') return this.onCheckedTap(row);
    if (key === 'ShelfImage') return this.showShelfImage(row);
    // What is left is a place: "ShelfType4" gives 4. A new key in `#keysOf` needs its own branch
    // above, or it would be taken for a shelf type.
    this.check.place(row, Number(key.slice('ShelfType'.length)));
    this.unsaved.keep();
  }

  /** Takes the picture of an item, or shows the one that there is: each has one. */
  async showShelfImage(row: ShelfRow): Promise<void> {
    const { core, device, tolka } = this;
    // Comes before the setting is asked, so a picture that is there can be looked at even where no
    // new ones are wanted. An unticked row goes on to the camera, whatever picture it still names.
    if (row.PictureID && row.Checked) return this.#openPicture(row);
    if (tolka.getSetting('ShelfScreenShotMode', 0) !== 1) return core.showMessage('cantTackImg');
    const taken = await device.getCameraPicture({ imageType: PictureKind.shopCheck });
    if (!taken) return;
    if (!taken.ok) return core.showMessage(taken.message);
    this.#pictures.add(taken.pictureId);
    this.check.show(row, taken.pictureId);
    this.unsaved.keep();
  }

  async #openPicture(row: ShelfRow): Promise<void> {
    // Read before the row lets go of it, because the deletion below still needs the old id.
    const { PictureID } = row;
    await this.core.addPanelModal('core-fullimage', {
      PictureList: [{ PictureID }],
      fieldName: 'PictureID',
      mediaType: -1,
      configCallback: async (what) => {
        if (what !== 'delete') return;
        // The row gives up the picture and that is kept before the picture is dropped, so a
        // restart in between doesn't bring back a row that names it.
        this.check.show(row, null);
        this.unsaved.keep();
        await dropUnusedPictures(this.app, [PictureID!]);
      },
    });
  }

  readBarcode(code: string): Promise<void> {
    return this.items.readBarcode(code);
  }

  // How it looks ----------------------------------------------------------------------------------------------------

  #placeOf({ ShelfTypeID }: Standing): string {
    const type = this.shelfTypes.find((one) => one.ShelfTypeID === ShelfTypeID);
    return type ? this.lan(type, 'ShelfTypeDesc') : '';
  }

  /** "Before: 12 · At eye level", until it is looked at. */
  #beforeOf({ before, Checked }: ShelfRow): string {
    // When neither a reading nor a known place is left to tell, the result is empty and not a bare
    // "Before:".
    if (!before || Checked) return '';
    const told = [readingText(this, before), this.#placeOf(before)].filter(Boolean).join(' · ');
    return told && this.text(texts.before, told);
  }

  #rowOf(row: ShelfRow): ItemRow {
    if (!row.Checked) return { quantity: nothing, stock: html`<span>${this.#beforeOf(row)}</span>` };
    return {
      quantity: row.ShelfReading === null ? nothing : num(readingText(this, row)),
      stock: html`<span class="state">${row.PictureID ? icon('camera') : nothing}${this.#placeOf(row)}</span>`,
    };
  }

  /**
   * The shelf type's id is put into the key, and `onShelfKeyTap` takes it out again.
   */
  #keysOf(row: ShelfRow) {
    const { Checked, PictureID } = row;
    const place = this.check.placeOf(row);
    return [
      ...this.shelfTypes.map((type) => ({
        key: `ShelfType${type.ShelfTypeID}`,
        text: this.lan(type, 'ShelfTypeDesc'),
        isPressed: type.ShelfTypeID === place,
      })),
      // Rows of the list have a box for that.
      ...(this.tiles.isOn ? [{ key: 'Checked', text: this.text(texts.checked), isPressed: Checked }] : []),
      { key: 'ShelfImage', text: this.text(texts.picture), isPressed: Checked && PictureID !== null },
    ];
  }

  // The end ---------------------------------------------------------------------------------------------------------

  async confirmShelving({ isForOrder = false } = {}): Promise<void> {
    // `check` and `note` are taken once here, so `write` saves these even if the fields are
    // replaced meanwhile. Only ticked rows are counted and written.
    const { app, check, core, note } = this;
    await this.save({
      total: () => this.text('itemCount', check.checked.length),
      write: (_, save, document) => writeShelving(app, save, { ...document, check, note }),
      follow: isForOrder ? [() => core.addPanel('sales-order')] : [],
    });
  }
}

const keys = listKeys<ShelvingController>(({ items }) => items);
/**
 * A note alone doesn't count as a beginning; at least one item must be ticked.
 */
const isBegun = ({ check }: ShelvingController): boolean => check.checked.length > 0;
const actions: readonly ScreenAction<ShelvingController>[] = [
  noteKey,
  keys.entered,
  switchTiles(({ tiles }) => tiles),
  keys.categories,
  keys.orderBy,
  {
    key: 'clearAllButton',
    icon: 'undo',
    text: texts.clearAll,
    isOffered: isBegun,
    tap: (screen) => screen.clearAll(),
  },
  {
    key: 'confirmShelvingOrderButton',
    icon: 'basket',
    text: texts.saveAndOrder,
    // An order is taken in the shop.
    isOffered: (screen) => isBegun(screen) && screen.isInShop,
    tap: (screen) => screen.confirmShelving({ isForOrder: true }),
  },
];
