/**
 * What the company wants to know of its goods in shops: whether they are there, how many stand on the shelf and in the store room, and how they
 * look.
 */
import type { App } from '../../../app.ts';
import { toTolkaDate } from '../../../base/dates.ts';
import { PictureKind } from '../../../core/images/album.ts';
import { dropUnusedPictures } from '../../../documents/pictures.ts';
import { trackingOf } from '../../../documents/places.ts';
import pictures from '../../../ui/pictures/texts.ts';
import { HOME } from '../../../ui/unit-quantity/KeypadTarget.ts';
import { UnitQuantity } from '../../../ui/unit-quantity/UnitQuantity.ts';
import {
  answerInRun,
  type EntryHandlers,
  type KeypadField,
} from '../../../ui/unit-quantity/UnitQuantityConfig.ts';
import {
  enterFoundQuantity,
  type FoundUse,
  findDate,
  findShopSerial,
  removeFound,
} from '../../model/entries/foundQuantity.ts';
import type { Line } from '../../model/lines.ts';
import type { Voucher } from '../../model/Voucher.ts';
import texts from '../texts.ts';
import type { VoucherScreen } from '../VoucherScreen.ts';

/** Where goods are counted, by `DefaultDistributionType`. */
const WANTED: Readonly<Record<number, readonly FoundUse[]>> = {
  2: ['ShelfQty'],
  3: ['StoreQty'],
  4: ['ShelfQty', 'StoreQty'],
};

/** The places where goods are counted. None where it is enough to know that they are there. */
export function countedPlaces({ tolka }: App): readonly FoundUse[] {
  return WANTED[tolka.getSetting('DefaultDistributionType', 1)] ?? [];
}

/** Where scanned goods are counted, by `DefaultDistributionPlace`; else in the store room, if that is wanted. */
const SCANNED: Readonly<Record<number, FoundUse>> = { 1: 'ShelfQty', 2: 'StoreQty' };

export function scannedPlace(app: App): FoundUse | undefined {
  const places = countedPlaces(app);
  const wanted = SCANNED[app.tolka.getSetting('DefaultDistributionPlace', 3)];
  return places.find((place) => place === wanted) ?? places.at(-1);
}

export function isFound({ Distribution: { IsExist, TotalQty } }: Line): boolean {
  return IsExist === 1 || TotalQty > 0;
}

/** An item is there after all, or it is not, whatever was counted. */
export function toggleFound(voucher: Voucher, line: Line): void {
  const nothing = { ShelfQty: 0, StoreQty: 0, counts: [] };
  voucher.enter(line, 'Distribution', isFound(line) ? { ...nothing, IsExist: 0 } : { IsExist: 1 });
}

/** Whether the voucher only says that goods are there, without a quantity. */
export function isOnlySeen({ app, voucher }: VoucherScreen): boolean {
  return voucher.kind.isInShop && countedPlaces(app).length === 0;
}

// How many were found ---------------------------------------------------------------------------------------------

/** The keys of the keypad of a line: that it is there, and a picture of it. Lists of serials and dates need the room. */
export function foundKeys(screen: VoucherScreen) {
  return {
    keys: (line: Line) =>
      screen.keypad.feature === HOME
        ? [
            { key: 'IsExist', text: screen.text(texts.isThere), isPressed: isFound(line) },
            {
              key: 'TakePicture',
              text: screen.text(line.Distribution.PictureID === null ? pictures.take : texts.newPicture),
            },
          ]
        : [],
    onUnitQuantityTap: (key: string, line: Line) =>
      key === 'TakePicture' ? takePicture(screen, line) : toggleFound(screen.voucher, line),
  };
}

const fieldNames = { ShelfQty: 'DistributionShelfQty', StoreQty: 'DistributionStoreQty' } as const;

/** What the list enters for a serial or a date that is taken off. */
const REMOVED = -1;

/** What is typed for the shelf, or for the store room. With `isSettled` the quantity stays as it is, and only its serials are told. */
export function foundField(screen: VoucherScreen, use: FoundUse, isSettled = false): KeypadField<Line> {
  const { asker } = screen;
  const of = (line: Line) => ({ ...screen.entry(line, 0), use, isSettled });
  const enter = (line: Line, index: number, value: number) =>
    enterFoundQuantity({ ...of(line), value, count: line.Distribution.counts[index]! }, asker);
  const handlers: EntryHandlers<Line> = {
    canRemove: true,
    confirm: async (line, index, value, isRun) => {
      if (value !== REMOVED) return answerInRun(await enter(line, index, value), isRun);
      removeFound({ ...of(line), count: line.Distribution.counts[index]! });
      return true;
    },
  };
  return {
    fieldName: fieldNames[use],
    fieldType: 'unitQty',
    title: use === 'ShelfQty' ? texts.onShelf : texts.inStoreRoom,
    focusUnitFieldName: 'ItemDefaultDistUnitID',
    disableNumpad: isSettled,
    confirm: (line, value) => !isSettled && enterFoundQuantity({ ...of(line), value }, asker),
    list: {
      feature: 'distribution',
      Serial: {
        ...handlers,
        add: (line, { ItemBatch }) => findShopSerial({ ...of(line), serial: ItemBatch }, asker),
      },
      Batch: {
        ...handlers,
        dates: { date1: texts.date },
        add: (line, { date1 }) => findDate({ ...of(line), date: toTolkaDate(date1)! }, asker),
      },
    },
  };
}

/** The value of `DistributionQtyMode` with which the goods are counted first. */
const COUNTED_FIRST = 2;

/** Where goods are counted first, their serials are told in the summary. False when the user has left that. */
export async function tellSerials(screen: VoucherScreen): Promise<boolean> {
  const { app, tolka, voucher } = screen;
  const isAsked = tolka.getSetting('DistributionQtyMode', 1) === COUNTED_FIRST;
  if (!isAsked || voucher.header.DistItemIsBatch) return true;
  const uses = countedPlaces(app);
  const untold = ({ Distribution }: Line) =>
    uses.find((use) => Distribution[use] !== Distribution[`Selected${use}`]);
  for (;;) {
    const line = voucher.filled.find((one) => trackingOf(one) === 'Serial' && untold(one));
    if (!line) return true;
    const { TotalQty, SelectedTotalQty } = line.Distribution;
    const keypad: UnitQuantity<Line> = new UnitQuantity<Line>(screen, {
      fieldList: uses.filter((use) => line.Distribution[use] > 0).map((use) => foundField(screen, use, true)),
      title: () => screen.text(texts.takeFrom, screen.lan(line, 'ItemName')),
      about: () => screen.text(texts.stillToChoose, screen.utils.unitText(line, TotalQty - SelectedTotalQty)),
    });
    await keypad.show(line, fieldNames[untold(line)!], { feature: 'distribution' });
    if (!(await keypad.closed)) return false;
  }
}

// Their pictures --------------------------------------------------------------------------------------------------

/** Takes a picture of an item in the shop: so it is there. Each has one picture, and a new one takes the place of the last. */
export async function takePicture({ core, device, voucher }: VoucherScreen, line: Line): Promise<void> {
  const taken = await device.getCameraPicture({ imageType: PictureKind.document });
  if (!taken) return;
  if (!taken.ok) return core.showMessage(taken.message);
  const pictures = [...picturesOf(voucher, line.ItemID), taken.pictureId];
  voucher.enter(line, 'Distribution', { IsExist: 1, pictures });
}

/** The pictures of one item, or of all. */
function picturesOf({ kept }: Voucher, itemId?: number): string[] {
  return kept.lines.flatMap(([ItemID, { Distribution }]) =>
    itemId === undefined || ItemID === itemId ? (Distribution?.pictures ?? []) : [],
  );
}

/** The user has left the voucher, saved or not: pictures that no saved one shows are not needed. */
export async function dropVoucherPictures(app: App, voucher: Voucher): Promise<void> {
  const attached = voucher.header.pictures.map(({ PictureID }) => PictureID);
  await dropUnusedPictures(app, [...picturesOf(voucher), ...attached]);
}
