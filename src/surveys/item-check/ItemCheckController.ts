/**
 * A supervisor looks for the company's items in a shop: a tick says that an item is there, a second tick that it is not, and a tap on its
 * row asks how much there is. Pictures belong to the check as a whole. Screens add what else they ask.
 */
import { toTolkaString } from '../../base/dates.ts';
import { type Gallery, PictureKind, showAlbum } from '../../core/images/album.ts';
import { ItemList, type ItemListConfig, listKeys, ORDER_OF_SALE } from '../../documents/ItemList.ts';
import { isNotTooMuch } from '../../documents/itemChecks.ts';
import type { ScreenAction } from '../../documents/MoreKeys.ts';
import { dropUnusedPictures } from '../../documents/pictures.ts';
import { num } from '../../kit/number.ts';
import { agree } from '../../ui/asking/agree.ts';
import type { Answered } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import { CheckController } from '../checks/CheckController.ts';
import type { NewResult } from '../checks/results.ts';
import { type AskedItem, Found, type FoundItem, ItemCheck, type KeptItem } from './ItemCheck.ts';
import texts from './texts.ts';

/**
 * Opens a check of a shop's items, records what is found and saves it; subclasses supply the
 * items, the words and the look of the rows. The offer method builds the ItemCheck, which holds
 * the findings, and then an ItemList whose callbacks read and change it. Ticks, typed quantities,
 * misses and pictures each end in unsaved.keep(). Items and pictures are handed out together as
 * one kept state, and offer accepts the same shape to resume from. Confirming sends only the
 * changed items and the pictures still in the gallery.
 */
interface Kept {
  items: readonly KeptItem[];
  /**
   * Wherever PictureIDs are read the first element is skipped, so an empty list and one with that
   * element alone both give no pictures.
   */
  pictures: Gallery | [];
}

type ItemsConfig = ItemListConfig<FoundItem, ItemCheckController>;
/** How the rows of a check look, and what else can be tapped. */
export type ItemLook = Pick<ItemsConfig, 'row'> & Partial<ItemsConfig>;

export abstract class ItemCheckController extends CheckController<Kept> {
  /**
   * Set by offer, and before the list, whose callbacks read it. It stays undefined when there is
   * nothing to look for.
   */
  shop!: ItemCheck;
  items!: ItemList<FoundItem, ItemCheckController>;
  #pictures: Gallery | [] = [];
  /** All that were taken, dropped or not. */
  readonly #taken = new Set<string>();

  /** What is looked for; nothing where it refuses to open. */
  abstract readItems(): Promise<readonly AskedItem[]>;
  /**
   * Spread over the list's options last, so whatever it holds replaces the default, such as the
   * actions. It must be set before offer builds the list.
   */
  abstract readonly look: ItemLook;
  /** What is said where there is nothing to look for. */
  abstract readonly nothing: string;
  /** Whether items stay as they were saved today. */
  get isFinal(): boolean {
    // Handed to ItemCheck once, while offer runs; a later change has no effect on an open check.
    return false;
  }
  /** What the company gets of an item besides. */
  detailsOf(_item: FoundItem): Partial<NewResult> {
    // Spread last into the result of an item, so a field returned here wins over the one that was
    // filled from the item.
    return {};
  }

  get kept(): Kept {
    return { items: this.shop.kept, pictures: this.#pictures };
  }

  async offer(kept?: Kept): Promise<unknown> {
    const items = await this.core.busy('LoadingItem', () => this.readItems());
    // Leaves shop and items unset, so nothing that reads them may run after a refusal.
    if (items.length === 0) return this.refuse(this.nothing);
    const options = { now: () => toTolkaString(this.core.getDate()), isFinal: this.isFinal };
    // Takes both what was already saved today for this record and, when resuming, the items that
    // were kept unsaved.
    this.shop = new ItemCheck(items, options, await this.foundToday(this.record), kept?.items);
    // Has to follow the creation of the shop: #put calls unsaved.keep(), and the kept state is
    // read from the shop.
    if (kept) this.#put(kept.pictures);
    this.items = this.#list();
    await this.items.load();
    return this.openPage({ name: 'items' });
  }

  /**
   * The callbacks hold on to the shop of this moment, so a new ItemCheck needs a new list as well.
   */
  #list(): ItemList<FoundItem, ItemCheckController> {
    const { shop } = this;
    return new ItemList<FoundItem, ItemCheckController>(this, {
      all: () => shop.items,
      isEntered: ({ found }) => found !== Found.nothing,
      tick: {
        // Three states in one box: absent is mixed, present is true, and an item not looked at yet
        // is false.
        isOn: ({ found }) => (found === Found.absent ? 'mixed' : found === Found.present),
        tap: (item) => this.onCheckedTap(item),
        isAlone: true,
      },
      keypad: {
        fieldList: [
          { fieldName: 'ItemQty', fieldType: 'unitQty', title: texts.quantity, confirm: this.confirmItemQty },
        ],
        showNextRecord: (item, step) => this.showNextQty(item, step),
        keys: () => [{ key: 'absent', text: this.text(texts.absent) }],
        onUnitQuantityTap: (_key, item) => this.miss(item),
      },
      open: (item) => this.showItemQty(item),
      figure: () => [this.text(texts.looked), num(`${shop.looked.length} / ${shop.items.length}`)],
      next: () => this.onConfirmButtonTap(),
      nextText: texts.save,
      // A complete check can be confirmed even with no change and no picture: it then sends no
      // results but still names the record as finished.
      mayGoOn: () => shop.changed.length > 0 || this.#pictures.length > 0 || shop.isComplete,
      firstOrder: ORDER_OF_SALE,
      isFirst: ({ isMust }) => isMust,
      actions: () => itemActions,
      ...this.look,
    });
  }

  onCheckedTap(item: FoundItem): void {
    this.shop.tick(item);
    this.unsaved.keep();
  }

  /** Categories whose items have no unit in common are only ticked. */
  async showItemQty(item: FoundItem): Promise<void> {
    // A locked item gets neither the keypad nor the tick that stands in for it.
    if (item.isLocked) return;
    if (item.NumberOfUnits > 0) await this.items.keypad.show(item, 'ItemQty');
    else this.onCheckedTap(item);
  }

  /**
   * Steps through the rows as they are listed now, passing over locked items and those without
   * units. With A, B and C listed and B locked, step 1 from A opens C, and step 1 from C finds
   * nothing. The result is undefined at either end, and also when the keypad does not open.
   */
  async showNextQty(item: FoundItem, step: 1 | -1): Promise<FoundItem | undefined> {
    const open = this.items.store.rows.filter((one) => !one.isLocked && one.NumberOfUnits > 0);
    const next = open[open.indexOf(item) + step];
    return next && (await this.items.keypad.show(next, 'ItemQty')) ? next : undefined;
  }

  async confirmItemQty(item: FoundItem, value: number): Promise<Awaited<Answered>> {
    const { app, asker } = this;
    // Must be settled before anything is entered: a refusal returns false and leaves the item as
    // it was.
    if (!(await agree([isNotTooMuch], { app, value }, asker))) return false;
    this.enter(item, { ItemQty: value });
    return true;
  }

  enter(item: FoundItem, details: Parameters<ItemCheck['enter']>[1]): void {
    this.shop.enter(item, details);
    this.unsaved.keep();
  }

  /**
   * Serves the keypad's key with one item and missRest with many. The keypad closes first, because
   * a quantity for an item now noted as absent has no meaning, and the state is kept once after
   * all of them.
   */
  miss(...items: readonly FoundItem[]): void {
    this.items.keypad.close();
    this.shop.miss(...items);
    this.unsaved.keep();
  }

  /** She has ticked what is there, and knows that this is all. */
  async missRest(): Promise<void> {
    // Read once, so that the number in the question and the items noted afterwards come from the
    // same list.
    const { open } = this.shop;
    const yesText = this.text(texts.absent);
    if (
      (await this.core.showConfirmMessage('MissRest', [this.text('itemCount', open.length)], { yesText })) ===
      true
    )
      this.miss(...open);
  }

  readBarcode(code: string): Promise<void> {
    return this.items.readBarcode(code);
  }

  // Pictures --------------------------------------------------------------------------------------------------------

  async onCameraButtonTap(): Promise<void> {
    const taken = await showAlbum(this.app, {
      kind: PictureKind.supervisor,
      pictures: this.#pictures,
      CustomerID: this.core.getIntSetting('VisitCustomerID', 0),
      // Changes arrive while the album is open and perhaps once more as its result. Both may go
      // through #put, since the set ignores an id it already has.
      onChange: (pictures) => this.#put(pictures),
    });
    if (taken) this.#put(taken);
  }

  /**
   * Replaces the gallery but only adds to the taken ids. If a and b were taken and a is dropped,
   * the gallery holds b while #taken still holds both, so that onRemovePanel can hand over a too.
   */
  #put(pictures: Gallery | []): void {
    this.#pictures = pictures;
    const [, ...taken] = pictures;
    for (const { PictureID } of taken) this.#taken.add(PictureID);
    this.unsaved.keep();
  }

  /**
   * Passes on saved and dropped pictures alike; which of them are still in use is left to
   * dropUnusedPictures.
   */
  onRemovePanel(): Promise<void> {
    return dropUnusedPictures(this.app, [...this.#taken]);
  }

  // The end ---------------------------------------------------------------------------------------------------------

  async onConfirmButtonTap(): Promise<void> {
    const { record, shop } = this;
    const [, ...pictures] = this.#pictures;
    // An item that is changed but not present goes out with CustomBit1 as 0. With 3 of 10 items
    // looked at, finished stays empty and the total is made from 3 and 10; the record is named as
    // finished only when the check is complete.
    await this.save({
      results: [
        ...shop.changed.map((item) => ({
          record,
          MainEntityValue: item.ItemID,
          CustomBit1: item.found === Found.present ? (1 as const) : (0 as const),
          CustomInt1: item.ItemQty,
          SurveyBatchDate: item.changedAt!,
          ...this.detailsOf(item),
        })),
        ...pictures.map(({ PictureID }) => ({ record: 'FieldItemExistImage' as const, PictureID })),
      ],
      finished: shop.isComplete ? [record] : [],
      total: this.text('checkedOf', shop.looked.length, shop.items.length),
    });
  }
}

const cameraKey: ScreenAction<ItemCheckController> = {
  key: 'cameraButton',
  icon: 'camera',
  text: texts.pictures,
  tap: (screen) => screen.onCameraButtonTap(),
};
const restKey: ScreenAction<ItemCheckController> = {
  key: 'missRest',
  icon: 'minus',
  text: texts.missRest,
  // Hidden until something was looked at, so that a whole untouched shop cannot be noted as
  // missing, and hidden again once nothing is left to do.
  isOffered: ({ shop }) => shop.looked.length > 0 && !shop.isComplete,
  tap: (screen) => screen.missRest(),
};
/**
 * The list keys get the list through a function, because a screen has no items until offer has
 * built them.
 */
export const itemActions: readonly ScreenAction<ItemCheckController>[] = [
  cameraKey,
  restKey,
  ...Object.values(listKeys<ItemCheckController>(({ items }) => items)),
];
