/**
 * What the company wants to know of its goods in shops: whether they are there, how many stand on the shelf and in the store room, and how they
 * look.
 */
import type { App } from '../../../app.ts';
import { toTolkaDate } from '../../../base/dates.ts';
import { messages } from '../../../base/translations.ts';
import { PictureKind } from '../../../core/images/album.ts';
import { dropUnusedPictures } from '../../../documents/pictures.ts';
import { isToldOneByOne } from '../../../documents/places.ts';
import pictures from '../../../ui/pictures/texts.ts';
import { HOME, IN_SHOP } from '../../../ui/unit-quantity/KeypadTarget.ts';
import { UnitQuantity } from '../../../ui/unit-quantity/UnitQuantity.ts';
import {
  answerInRun,
  type EntryHandlers,
  type KeypadField,
  type NewEntry,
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

/** Where goods are counted first, by `DefaultDistributionPlace`; else it is enough to tick them. */
const FIRST: Readonly<Record<number, FoundUse>> = { 1: 'ShelfQty', 2: 'StoreQty' };

function firstPlace(app: App): FoundUse | undefined {
  const wanted = FIRST[app.tolka.getSetting('DefaultDistributionPlace', 3)];
  return countedPlaces(app).find((place) => place === wanted);
}

/** Where scanned goods are counted: in the store room, unless the company says another place. */
export const scannedPlace = (app: App): FoundUse | undefined => firstPlace(app) ?? countedPlaces(app).at(-1);

export function isFound({ Distribution: { IsExist, TotalQty } }: Line): boolean {
  return IsExist === 1 || TotalQty > 0;
}

/** The box before an item is ticked: it is there, or it is not after all. */
export const tickFound = (
  screen: VoucherScreen,
  line: Line,
  /** As whoever has tapped it saw it. */
  wasFound = isFound(line),
): Promise<unknown> => (wasFound ? takeOff(screen, line) : mark(screen, line));

/** Where both places are counted, the company may want to know at once how many are in one of them; or their dates. */
async function mark(screen: VoucherScreen, line: Line): Promise<void> {
  const { app, keypad, voucher } = screen;
  voucher.enter(line, 'Distribution', { IsExist: 1 });
  if (countedPlaces(app).length < 2 || keypad.itemRecord === line) return;
  const place = firstPlace(app);
  if (place || voucher.header.DistItemIsBatch) await keypad.show(line, place && fieldNames[place]);
}

/** What was counted does not go by a slip. */
async function takeOff({ core, utils, voucher }: VoucherScreen, line: Line): Promise<void> {
  const counted = utils.unitText(line, line.DistributionTotalQty);
  const params = [core.lan(line, 'ItemName'), counted];
  if (counted && (await core.showConfirmMessage('NotInShop', params)) !== true) return;
  voucher.enter(line, 'Distribution', { ShelfQty: 0, StoreQty: 0, IsExist: 0, counts: undefined });
}

/** Whether the voucher only says that goods are there, without a quantity. */
export function isOnlySeen({ app, voucher }: VoucherScreen): boolean {
  return voucher.kind.isInShop && countedPlaces(app).length === 0;
}

// How many were found ---------------------------------------------------------------------------------------------

/** How goods with numbers of their own are counted, by `DistributionQtyMode`. Else number by number. */
const Counted = { only: 1, first: 2 };
const countedAs = ({ tolka }: App): number => tolka.getSetting('DistributionQtyMode', 0);

/** The keypad of a line. Its keys say that it is there, and take a picture of it. Lists of serials and dates need the room. */
export function foundKeypad(screen: VoucherScreen) {
  return {
    shownFirst: (line: Line) => {
      const isByNumber = isToldOneByOne(line) && !Object.values(Counted).includes(countedAs(screen.app));
      return isByNumber || line.DistItemIsBatch ? IN_SHOP : HOME;
    },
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
    onUnitQuantityTap: (key: string, line: Line, wasPressed: boolean) =>
      key === 'TakePicture' ? takePicture(screen, line) : tickFound(screen, line, wasPressed),
  };
}

const fieldNames = { ShelfQty: 'DistributionShelfQty', StoreQty: 'DistributionStoreQty' } as const;

/** What the list enters for a serial or a date that is taken off. */
const REMOVED = -1;

/** What is typed for the shelf, or for the store room. With `isSettled` the quantity stays as it is, and only its serials are told. */
export function foundField(screen: VoucherScreen, use: FoundUse, isSettled = false): KeypadField<Line> {
  const { app, asker } = screen;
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
  const ofNumbers = {
    ...handlers,
    add: (line: Line, { ItemBatch }: NewEntry) => findShopSerial({ ...of(line), serial: ItemBatch }, asker),
  };
  const hasNumbers = countedAs(app) !== Counted.only;
  return {
    fieldName: fieldNames[use],
    fieldType: 'unitQty',
    title: use === 'ShelfQty' ? texts.onShelf : texts.inStoreRoom,
    focusUnitFieldName: 'ItemDefaultDistUnitID',
    disableNumpad: isSettled,
    confirm: (line, value) => !isSettled && enterFoundQuantity({ ...of(line), value }, asker),
    list: {
      feature: IN_SHOP,
      Serial: hasNumbers ? ofNumbers : undefined,
      Coupone: hasNumbers ? ofNumbers : undefined,
      Batch: {
        ...handlers,
        dates: { date1: texts.date },
        add: (line, { date1 }) => findDate({ ...of(line), date: toTolkaDate(date1)! }, asker),
      },
    },
  };
}

/** Where goods are counted first, their serials are told in the summary. False when the user has left that. */
export async function tellSerials(screen: VoucherScreen): Promise<boolean> {
  const { app, voucher } = screen;
  if (countedAs(app) !== Counted.first || voucher.header.DistItemIsBatch) return true;
  const uses = countedPlaces(app);
  const untold = ({ Distribution }: Line) =>
    uses.find((use) => Distribution[use] !== Distribution[`Selected${use}`]);
  for (;;) {
    const line = voucher.filled.find((one) => isToldOneByOne(one) && untold(one));
    if (!line) return true;
    const { TotalQty, SelectedTotalQty } = line.Distribution;
    const keypad: UnitQuantity<Line> = new UnitQuantity<Line>(screen, {
      fieldList: uses.filter((use) => line.Distribution[use] > 0).map((use) => foundField(screen, use, true)),
      title: () => screen.text(texts.takeFrom, screen.lan(line, 'ItemName')),
      about: () => screen.text(texts.stillToChoose, screen.utils.unitText(line, TotalQty - SelectedTotalQty)),
    });
    await keypad.show(line, fieldNames[untold(line)!], { feature: IN_SHOP });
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

// What the user reads ---------------------------------------------------------------------------------------------

messages({
  NotInShop: ['Is {0} not there?', 'هل {0} غير موجود؟', "{0} n'est pas là ?"],
  'NotInShop.more': ['You have counted {1}.', 'لقد أحصيت {1}.', 'Vous en avez compté {1}.'],
  'NotInShop.yes': ['Not there', 'غير موجود', 'Pas là'],
  'NotInShop.no': ['Keep it', 'إبقاؤه', 'Le garder'],
});
