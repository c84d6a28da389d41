/** How old the goods on each shelf are: what has expired, what soon will, and what is damaged. */
import { toTolkaString } from '../../base/dates.ts';
import { PictureAction, PictureKind } from '../../core/images/album.ts';
import type { Right } from '../../core/product/privileges.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { bfruLocationTrackPictures } from '../../data/tables/locationTrackings.ts';
import { UnsavedWork } from '../../documents/UnsavedWork.ts';
import type { KeyTap } from '../../kit/label.ts';
import { UserAsker } from '../../ui/asking/UserAsker.ts';
import type { CategoryAnswer } from '../../ui/item-category/core-itemcategory.ts';
import { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import { GroupedList } from '../GroupedList.ts';
import { EXPIRY_FIELDS, hasDates, type ItemEntry, isFresh } from '../tracking/entries.ts';
import { expiryLimit, expiryTexts, isAsked } from '../tracking/expiryTexts.ts';
import type { TrackedItem, TrackedLocation, Tracking } from '../tracking/Tracking.ts';
import { countNoted, readTracking } from '../tracking/trackingDocument.ts';
import { confirmTracking, readNoted, saveTracking } from '../tracking/VisitTracking.ts';
import { expiryHead, expiryRow } from './locationExpiryView.ts';
import texts from './texts.ts';

type TakenPicture = { PictureID: string; PictureTakeTime?: string };

/**
 * Zero is an answer here: an item with 0 entered in one field and null in the others has been
 * looked at. Only null in all the fields means that nobody has.
 */
export const isLookedAt = (item: TrackedItem): boolean => EXPIRY_FIELDS.some((field) => item[field] !== null);

/**
 * Items are read into the tracking by initPanel, changed there by the keypad and the fresh key,
 * and written by #confirm. Pictures go another way: they are saved as soon as the camera panel
 * closes, and #confirm only needs to know that there were some.
 */
export class LocationTrackingExpiryController extends ScreenController {
  readonly asker = new UserAsker(this.app);
  /**
   * Filled by initPanel. The list and the keypad are built before that, so they reach it through
   * functions and must not read it while the fields are being set up.
   */
  tracking!: Tracking;
  /**
   * Undefined until somebody has chosen, and then no item is hidden.
   */
  categories: CategoryAnswer | undefined;
  /** The pictures of an item at a location. */
  readonly pictures = new Map<TrackedItem, readonly TakenPicture[]>();
  /** Pictures that were taken here are saved already, and she can still confirm that she was here. */
  #hasNewPictures = false;
  /**
   * There is nothing to collect when asked, so entered gives an empty object: each change is kept
   * as it is made, through keepPart, which initPanel hands to readTracking. The parts are found by
   * LocationID, and a single one is enough to ask before leaving.
   */
  readonly unsaved = new UnsavedWork(this, {
    entered: () => ({}),
    isMissed: (): boolean => Object.keys(this.unsaved.parts).length > 0,
    question: () => 'cancelChanges',
  });

  readonly keypad: UnitQuantity<TrackedItem> = new UnitQuantity<TrackedItem>(this, {
    fieldList: EXPIRY_FIELDS.map((fieldName) => ({
      fieldName,
      fieldType: 'unitQty',
      title: expiryTexts[fieldName],
      itemData: 'item',
      focusUnitFieldName: 'ItemDefaultLocationTrackingUnitID',
      isOffered: ({ item }: TrackedItem) => isAsked(item, fieldName),
      // The value goes straight into the tracking, so the row shows it and it counts as a change
      // before anything is saved.
      confirm: (item: TrackedItem, value: number) => {
        this.tracking.enter(item, fieldName, value);
        return true;
      },
    })),
    title: ({ item }) => this.lan(item, 'ItemName'),
    about: ({ item }) => expiryLimit(this, item, this.keypad.fieldName),
    showNextRecord: (item, step) => this.shelves.goOn(item, step),
    // An item that has no entry in the map yet shows 0 pictures.
    keys: (item) => [
      {
        key: 'AllFresh',
        text: this.text(texts.allFresh),
        isPressed: isFresh(item),
      },
      { key: 'TakePicture', text: this.text(texts.pictures, this.pictures.get(item)?.length ?? 0) },
    ],
    // The camera key returns early, as pictures leave the entered values alone. The fresh key
    // changes the fields behind the keypad, so the keypad has to take its value anew, or it would
    // go on showing the old one.
    onUnitQuantityTap: async (key, item) => {
      if (key === 'TakePicture') return this.#showPictures(item);
      this.tracking.toggleFresh(item);
      this.keypad.resetFieldValue();
    },
  });

  readonly shelves: GroupedList<TrackedLocation, TrackedItem> = new GroupedList<TrackedLocation, TrackedItem>(
    this,
    {
      groups: () => this.tracking.locations,
      linesOf: ({ items }) => items,
      idOf: ({ LocationID }) => LocationID,
      // Any other mode, null included, keeps the location out of the list.
      isGroupShown: ({ LocationSkipMode }) => LocationSkipMode === 1,
      // Without a choice of categories the whole chain gives undefined, and its negation shows the
      // item.
      isShown: ({ item }) => !this.categories?.unchecked.has(item.CategoryID),
      nameOf: (location) => this.lan(location, 'LocationDesc'),
      hasCode: ({ LocationBarcode }, code) => LocationBarcode === code,
      itemOf: ({ item }) => item,
      head: (location, isOpen) => expiryHead(this, location, isOpen),
      row: (item) => expiryRow(this, item),
      tap: ({ key, line }) => this.#tap(line, key),
      keypad: () => this.keypad,
    },
  );

  right = (): Right => ({ makes: ['LOCATIONTRACK'] });

  /**
   * The order matters: on a holiday nothing is read at all, earlier unsaved work is taken up
   * before the tracking gets keepPart, and it is put back only once there are locations to put it
   * on.
   */
  async initPanel(): Promise<unknown> {
    const { app, core, data, tolka, unsaved } = this;
    if (tolka.isHoliday()) return this.refuse('NoPrivilegeToAccess');
    unsaved.takeUp();
    const rules = { whatCounts: 0, whatIsMarked: 0, hasStates: false };
    this.tracking = await core.busy('loadingLocations', () =>
      data.transaction(async (tx) => {
        const tracking = await readTracking(app, tx, { rules, keep: unsaved.keepPart });
        const taken = await readNoted(app, tx, bfruLocationTrackPictures);
        // An item may stand at several locations, so a picture has to match both item and
        // location. Each item gets an entry, if only an empty list. The key is the item object
        // itself, so lookups must use the objects of this tracking and not copies.
        for (const item of tracking.items)
          this.pictures.set(
            item,
            taken.filter(
              (one) => one.ItemID === item.item.ItemID && one.LocationID === item.location.LocationID,
            ),
          );
        return tracking;
      }),
    );
    if (this.tracking.locations.length === 0) return this.refuse('NoLocations');
    this.tracking.restore(unsaved.parts);
    return undefined;
  }

  async #tap(item: TrackedItem, key: string): Promise<void> {
    if (key === 'AllFresh') this.tracking.toggleFresh(item);
    else await this.keypad.show(item);
  }

  /** They are saved at once: the camera of a phone may end the app. */
  async #showPictures(item: TrackedItem): Promise<void> {
    const { core } = this;
    const { LocationID } = item.location;
    const { ItemID } = item.item;
    const answer = await core.addPanelModal('core-camera', {
      itemPicturesData: this.pictures.get(item) ?? [],
      imageType: PictureKind.location,
      screenTitle: this.lan(item.item, 'ItemName'),
    });
    if (!answer?.changed) return;
    // Pictures that already had a time keep it, and the others get the present one. All of them
    // get the ItemID of the tapped item.
    const pictures = (answer.pictures as readonly TakenPicture[]).map((one) => ({
      PictureID: one.PictureID,
      PictureTakeTime: one.PictureTakeTime ?? toTolkaString(core.getDate()),
      ItemID,
      PictureActionID: PictureAction.other,
      PictureNotes: null,
      PictureRankID: null,
    }));
    // The save is told both the earlier pictures and the new ones, so the map must still hold the
    // earlier ones here.
    const saved = await saveTracking(this.app, undefined, (tracking) =>
      tracking.replacePictures(LocationID, this.pictures.get(item) ?? [], pictures),
    );
    // When the save did not go through, the map stays as it was, and the next attempt again starts
    // from what is stored.
    if (!saved) return;
    this.pictures.set(item, pictures);
    this.#hasNewPictures = true;
  }

  readBarcode(code: string): Promise<void> {
    return this.shelves.scan(code);
  }

  async onLocationTrackingExpiryLabelTap({ key }: KeyTap): Promise<void> {
    if (key === 'barcode') await this.device.showBarcodeScanner();
    else if (key === 'Category') await this.#chooseCategories();
    else if (key === 'Complete') await this.#confirm();
  }
  async #chooseCategories(): Promise<void> {
    // Rows are taken from all items, also those hidden by the present choice, so that a category
    // can be switched on again. If the panel gives no answer, the earlier choice stays.
    const rows = this.tracking.items.map(({ item }) => item);
    const asked = { itemStore: { rows }, CheckedItems: this.categories };
    this.categories = (await this.core.addPanelModal('core-itemcategory', asked)) ?? this.categories;
  }

  async #confirm(): Promise<void> {
    const { asker, tracking } = this;
    // Whatever is entered of an item is kept of its location as well.
    const changed = tracking.locations.filter(({ LocationID }) => LocationID in this.unsaved.parts);
    const isChanged = changed.length > 0 || this.#hasNewPictures;
    // With nothing changed the count is not even asked for. With changes, a count of 0 still ends
    // here with the message.
    if (!isChanged || (await countNoted(this.app, tracking)) === 0)
      return this.core.showMessage('NoChangesToSave');
    // An item with pictures alone counts too: 5 items with values and 2 others with only pictures
    // make a total of 7.
    const looked = tracking.items.filter((item) => isLookedAt(item) || this.pictures.get(item)?.length);
    await confirmTracking(this, {
      asker,
      total: () => this.text('itemCount', looked.length),
      write: async (noted) => {
        // When only pictures were taken this list is empty and no location is noted. The flag is
        // worked out anew from all items of the location, so it falls back to 0 when the last date
        // is removed. A missing start time is left out instead of being written as empty.
        for (const { items, LocationID, LocationTrackStartTime } of changed)
          await noted.note(LocationID, {
            HasExpiryTracking: items.some(hasDates) ? 1 : 0,
            ...(LocationTrackStartTime && { LocationTrackStartTime }),
          });
        // What was taken back is noted as well.
        const items = tracking.items.filter((item) => tracking.isChanged(item));
        // Gives the present entry and the one noted before the same shape. Both lists below come
        // from the same items in the same order, so the lines at one index belong together.
        const lineOf = (item: TrackedItem, entry: ItemEntry) => ({
          LocationID: item.location.LocationID,
          ItemID: item.item.ItemID,
          ...Object.fromEntries(EXPIRY_FIELDS.map((field) => [field, entry[field]])),
        });
        await noted.noteItems(
          items.map((item) => lineOf(item, item)),
          items.map((item) => lineOf(item, tracking.notedOf(item))),
        );
      },
      menuCode: 'merch-locationtrackingexpiry',
    });
  }

  onBackButtonTap = (): Promise<boolean> => this.unsaved.stays();
}
