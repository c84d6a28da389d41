/**
 * Asks where the goods of a document lie: in which state, in which batch, or which pieces they are. The keypad of an item offers it, and what
 * nobody has said is asked before the document goes on:
 *
 *   readonly places = new GoodsPlaces(this, this.goods, { asker, quantity: texts.unloaded, operation: operation('Manual unload', '…') });
 *   keypad: { fieldList: [this.places.field({ focusUnitFieldName: 'DefaultUnloadUnitID', confirm: this.confirmItemQty })] }
 *   if (!(await this.places.askAll())) return; // he has left it
 */
import { toTolkaString } from '../base/dates.ts';
import { type Text, texts } from '../base/translations.ts';
import type { ScreenController } from '../core/screens/ScreenController.ts';
import { ReadBarcodeGroup } from '../core/utils/typedTexts.ts';
import type { UnitItem } from '../core/utils/units.ts';
import type { Item } from '../data/tables/items.ts';
import { SOUND } from '../data/tables/stock.ts';
import { agree, type Check } from '../ui/asking/agree.ts';
import type { UserAsker } from '../ui/asking/UserAsker.ts';
import { UnitQuantity } from '../ui/unit-quantity/UnitQuantity.ts';
import {
  answerInRun,
  type EntryHandlers,
  type EntryList,
  type FieldOf,
  type KeypadField,
} from '../ui/unit-quantity/UnitQuantityConfig.ts';
import { askPlace, placeQuestion } from './askPlace.ts';
import type { Goods, GoodsItem, GoodsLine } from './Goods.ts';
import { isToldOneByOne, placeIn, placeKey, type StockPlace, trackingOf } from './places.ts';
import { isPickApproved, isSeen, mayPick, mayType, type PickedSerial } from './serials.ts';

const names = texts({
  stillToPlace: ['{0} still to choose', 'بقي اختيار {0}', 'Encore {0} à choisir'],
});

/** What has to be known of an item to ask where it lies. */
export type PlaceableItem = GoodsItem &
  UnitItem &
  PickedSerial['line'] &
  Pick<Item, 'EnableGroupBarcode' | 'GroupBarcodeSplitter' | 'GroupBarcodeStartIndex'>;

interface PlacesConfig<Of extends PlaceableItem> {
  asker: UserAsker;
  /** What a quantity at one place has to meet; no more than lies there unless said otherwise. */
  checks?: readonly Check<PlacedQuantity<Of>>[];
  /** What the quantity of an item is called. */
  quantity: Text;
  /** How a supervisor reads of the document. */
  operation: object;
  /** Of goods that come into the van: the pieces that are there already, by their items. Without it they lie on the van, and are found there. */
  onVan?: ReadonlyMap<number, ReadonlySet<string>>;
  /** What is said of a piece that is not there; that the van does not have it, unless said otherwise. */
  unknown?: string;
  /** Goods that come into the van are told by their states as well. */
  comesInStates?: true;
}

type QuantityField<Line> = Pick<FieldOf<Line, 'unitQty'>, 'confirm'> & Partial<FieldOf<Line, 'unitQty'>>;

export class GoodsPlaces<Of extends PlaceableItem> {
  readonly #screen: ScreenController;
  readonly #goods: Goods<Of>;
  readonly #config: PlacesConfig<Of>;
  /** It asks for missing places: what is scanned meanwhile says them. */
  #asking: UnitQuantity<GoodsLine<Of>> | undefined;

  constructor(screen: ScreenController, goods: Goods<Of>, config: PlacesConfig<Of>) {
    this.#screen = screen;
    this.#goods = goods;
    this.#config = config;
  }

  get isAsking(): boolean {
    return this.#asking !== undefined;
  }

  /** How much of an item there is, and where: what its keypad asks for. */
  field(of: QuantityField<GoodsLine<Of>>): KeypadField<GoodsLine<Of>> {
    const { quantity } = this.#config;
    return { fieldName: 'ItemQty' as never, fieldType: 'unitQty', title: quantity, list: this.list(), ...of };
  }

  /** What the keypad of an item shows. With `keepsTotal` the quantity is settled, and only its places are asked for. */
  list(keepsTotal = false): EntryList<GoodsLine<Of>> {
    const handlers = this.#handlers(keepsTotal);
    const { comesInStates, onVan } = this.#config;
    return {
      feature: 'goods',
      Serial: handlers,
      Coupone: handlers,
      ...((!onVan || comesInStates) && {
        Status: { confirm: handlers.confirm },
        Batch: { confirm: handlers.confirm },
      }),
    };
  }

  /** Of goods by weight: how many pieces lie where. */
  piecesList(): EntryList<GoodsLine<Of>> {
    const confirm: EntryHandlers<GoodsLine<Of>>['confirm'] = (line, index, value) => {
      const place = line.places[index]!;
      if (value > place.ExistCWQty) return this.#screen.refuse('CwQtyOverCWVan', place.ExistCWQty);
      const weight = Math.min(place.ExistQty, Math.round(value * (line.ItemCWNominalQty ?? 0)));
      this.#goods.enterAt(line, place, { ItemQty: place.ItemQty || weight, ItemCWQty: value });
      return true;
    };
    return { feature: 'goods', Status: { confirm } };
  }

  /** A quantity at one place, as if it had been typed there. */
  enter(line: GoodsLine<Of>, place: StockPlace, value: number): Promise<boolean> {
    return this.#enter({ line, place, value, keepsTotal: false });
  }

  #handlers(keepsTotal: boolean): EntryHandlers<GoodsLine<Of>> {
    const { asker, onVan } = this.#config;
    const { app } = this.#screen;
    return {
      canRemove: onVan !== undefined,
      confirm: async (line, index, value, isRun) => {
        const place = line.places[index]!;
        if (value < 0) {
          this.#goods.forgetPlace(line, place);
          return true;
        }
        return answerInRun(await this.#enter({ line, place, value, keepsTotal, isByHand: !isRun }), isRun);
      },
      add: async (line, { ItemBatch, isTyped = false }) => {
        const place =
          (await agree([mayType], { app, isTyped }, asker)) && (await this.#find(line, ItemBatch.trim()));
        return place ? this.#enter({ line, place, value: 1, keepsTotal, isByHand: isTyped, isTyped }) : false;
      },
    };
  }

  /**
   * Takes the pieces that a label names: of the item whose keypad is open, else of whichever has them on the van. One label may carry several.
   * False when nobody knows them.
   */
  async readSerials(scan: string, shown?: UnitQuantity<GoodsLine<Of>>): Promise<boolean> {
    const keypad = this.#asking ?? shown;
    const open = keypad?.itemRecord;
    const comesIn = this.#config.onVan !== undefined;
    const line = comesIn || this.isAsking ? open && isToldOneByOne(open) && open : this.lineWith(scan);
    if (!line) return false;
    await this.addPieces(line, scan);
    if (this.isAsking || !keypad) return true;
    if (open) await keypad.show(line);
    keypad.resetFieldValue();
    keypad.seek = { record: line };
    return true;
  }

  /** The item that has the pieces on the van which a label names. */
  lineWith(scan: string): GoodsLine<Of> | undefined {
    return this.#goods.lines.find((one) => isToldOneByOne(one) && this.#named(one, scan).length > 0);
  }

  /** Takes all pieces of an item that a label names. */
  async addPieces(line: GoodsLine<Of>, scan: string): Promise<void> {
    const comesIn = this.#config.onVan !== undefined;
    const { add } = this.#handlers(this.isAsking);
    const date = toTolkaString(this.#screen.core.getDate());
    const named = comesIn ? ReadBarcodeGroup(scan, line) : this.#named(line, scan);
    const isNew = (code: string) => !line.places.some((one) => one.ItemBatch === code && one.ItemQty > 0);
    const left = named.filter(isNew);
    // Of several pieces some may be taken already. If all of them are, he is told.
    for (const ItemBatch of left.length > 0 ? left : named.slice(0, 1))
      if ((await add!(line, { ItemBatch, date1: date, date2: date })) !== true) break;
  }

  #named(line: GoodsLine<Of>, scan: string): string[] {
    const codes = ReadBarcodeGroup(scan, line);
    return codes.filter((code) => line.places.some(({ ItemBatch }) => ItemBatch === code));
  }

  async #enter(placed: Omit<PlacedQuantity<Of>, 'app'>): Promise<boolean> {
    const { app } = this.#screen;
    const { asker, checks: own = [hasRoom], operation } = this.#config;
    const { keepsTotal, line, place, value } = placed;
    const isPicked = trackingOf(line) === 'Serial';
    const picked: Check<PlacedQuantity<Of>>[] = [mayPick, isSeen, isPickApproved(() => operation)];
    const checks = [...own, ...(keepsTotal ? [isWanted] : []), ...(isPicked ? picked : [])];
    if (!(await agree(checks, { app, ...placed }, asker))) return false;
    const none = line.IsCWItem && value === 0 && { ItemCWQty: 0 };
    this.#goods.enterAt(line, place, { ItemQty: value, ...none }, { keepsTotal });
    return true;
  }

  /** The place of a piece by its number. None is taken twice, and one that comes into the van cannot be there already. */
  async #find(line: GoodsLine<Of>, serial: string): Promise<StockPlace | undefined> {
    const { core } = this.#screen;
    const known = line.places.find(({ ItemBatch }) => ItemBatch === serial);
    const { onVan, unknown = 'SerialNotOnVan' } = this.#config;
    if (!serial) await core.showMessage('PleaseEnterItemSerialFirst');
    else if (!onVan && !known) await core.showMessage(unknown, [serial]);
    else if (onVan ? known || onVan.get(line.ItemID)?.has(serial) : known?.ItemQty)
      await core.showMessage('ItemBatchExists', [serial]);
    else return known ?? placeIn({ ItemStatusID: SOUND }, { ItemBatch: serial, ExistQty: 1 });
    return undefined;
  }

  /** Goes on until all that is entered has its place. False when the user has left it. */
  async askAll(): Promise<boolean> {
    for (;;) {
      const line = this.#goods.firstUnplaced;
      if (!line) return true;
      if (!(await this.#ask(line))) return false;
    }
  }

  /** Mostly one place has room for all that is left: a tap says so. Else the keypad asks how much lies where. */
  async #ask(line: GoodsLine<Of>): Promise<boolean> {
    const { utils } = this.#screen;
    const left = () => line.ItemQty - line.SelectedItemQty;
    const places = isToldOneByOne(line) ? [] : line.places.filter((one) => one.ItemQty < one.ExistQty);
    const isOneEnough = left() > 0 && places.some((one) => one.ItemQty + left() <= one.ExistQty);
    const chosen = isOneEnough
      ? await askPlace(this.#screen, { item: line, places, quantity: left() })
      : 'several';
    if (!chosen) return false;
    if (chosen !== 'several') {
      const value = Math.min(chosen.ExistQty, chosen.ItemQty + left());
      return this.#enter({ line, place: chosen, value, keepsTotal: true });
    }
    const keypad = new UnitQuantity<GoodsLine<Of>>(this.#screen, {
      title: () => placeQuestion(this.#screen, line),
      about: () => (left() > 0 ? this.#screen.text(names.stillToPlace, utils.unitText(line, left())) : ''),
      fieldList: [this.field({ disableNumpad: true, confirm: () => false, list: this.list(true) })],
    });
    this.#asking = keypad;
    try {
      return await keypad.ask(line, 'ItemQty' as never, { feature: 'goods' });
    } finally {
      this.#asking = undefined;
    }
  }
}

/** A quantity that is about to be entered at a place. With `keepsTotal` that of its item is settled. */
export interface PlacedQuantity<Of extends PlaceableItem = PlaceableItem> extends PickedSerial {
  line: GoodsLine<Of>;
  place: StockPlace;
  keepsTotal: boolean;
}

export const hasRoom: Check<PlacedQuantity> = ({ app, line, place, value }) =>
  value > place.ExistQty
    ? { message: 'QtyOverVan', params: [app.utils.unitText(line, place.ExistQty)] }
    : undefined;

const isWanted: Check<PlacedQuantity> = ({ keepsTotal, line, place, value }) => {
  const there = line.places.find((one) => placeKey(one) === placeKey(place))?.ItemQty ?? 0;
  return keepsTotal && value > there && line.SelectedItemQty - there + value > line.ItemQty
    ? { message: 'SelectedQtyExceedRequired' }
    : undefined;
};
