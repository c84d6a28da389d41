/**
 * What is ordered for a van, without a screen: the goods that can go, how much of them was entered, what that comes to, and what the company
 * gets of it.
 */
import { sumOf } from '../../base/arrays.ts';
import { SOUND } from '../../data/tables/stock.ts';
import { Goods } from '../../documents/Goods.ts';
import type { StockPlace } from '../../documents/places.ts';
import type { Figures } from '../../ui/access-card/Approvals.ts';
import { statesIn } from '../document/stateChips.ts';
import type { OrderKind } from './orderKinds.ts';
import type { OrderedLine } from './orderRows.ts';
import type { OrderedItem, OrderGoods, OrderLine } from './readOrder.ts';

interface TeamOrderConfig {
  toMoney: (value: number) => number;
  onChange?: () => void;
}

export class TeamOrder {
  readonly goods: Goods<OrderedItem>;
  /** In which the goods of the van are, where some of them leave it. */
  readonly states: readonly StockPlace[];
  readonly #kind: Pick<OrderKind, 'isBack' | 'way'>;
  readonly #before: OrderGoods['before'];
  readonly #toMoney: TeamOrderConfig['toMoney'];

  /** Begins with what was ordered before. */
  constructor(
    kind: Pick<OrderKind, 'isBack' | 'way'>,
    { before, items, places }: OrderGoods,
    { onChange, toMoney }: TeamOrderConfig,
  ) {
    this.#kind = kind;
    this.#before = before;
    this.#toMoney = toMoney;
    this.goods = new Goods(items, {
      placesOf: ({ ItemID }) => places.get(ItemID) ?? [],
      ...(onChange && { onChange }),
    });
    this.states = kind.way === 'out' ? statesIn(this.goods.lines) : [];
    this.startAgain();
  }

  startAgain(): void {
    this.goods.restore(this.#before);
  }

  /** So much of each, as far as the warehouse has it. The others stay as they were. */
  takeOver(
    lines: readonly OrderLine[],
    quantityOf: (line: OrderLine) => number,
  ): Record<'taken' | 'left', number> {
    const wanted = lines.filter((line) => quantityOf(line) > 0);
    const possible = wanted.filter((line) => quantityOf(line) <= line.MostQty);
    this.goods.together(() => {
      for (const line of possible) this.#enterSound(line, quantityOf(line));
    });
    return { taken: possible.length, left: wanted.length - possible.length };
  }

  /** Takes the place of whatever was entered, of sound goods as far as there are enough. */
  #enterSound(line: OrderLine, value: number): void {
    const { goods } = this;
    goods.enter(line, { ItemQty: value });
    const sound = line.places.find(({ ItemStatusID }) => ItemStatusID === SOUND);
    if (line.places.length > 1 && sound && value <= sound.ExistQty)
      goods.enterAt(line, sound, { ItemQty: value }, { keepsTotal: true });
  }

  /** All of these goods leave the van; those in one state only, where it is named. Answers how many items stay as they were, at least in part. */
  unload(
    lines: readonly OrderLine[],
    {
      state,
      goes = () => true,
    }: { state?: number | undefined; goes?: (line: OrderLine, quantity: number) => boolean } = {},
  ): number {
    const { goods } = this;
    let left = 0;
    goods.together(() => {
      for (const line of lines) {
        const wanted = line.places.filter(
          ({ ItemStatusID }) => state === undefined || ItemStatusID === state,
        );
        const going = wanted.filter(({ ExistQty }) => goes(line, ExistQty));
        for (const place of going) goods.enterAt(line, place, { ItemQty: place.ExistQty });
        if (going.length < wanted.length) left++;
      }
    });
    return left;
  }

  get value(): number {
    return this.#toMoney(sumOf(this.goods.entered, ({ ItemPrice, ItemQty }) => ItemPrice * ItemQty));
  }
  /** What the van holds now, */
  get vanValue(): number {
    return this.#toMoney(sumOf(this.goods.lines, ({ ItemPrice, OwnerVanQty }) => ItemPrice * OwnerVanQty));
  }
  /** and with the order. */
  get thenOnVan(): number {
    return this.#toMoney(this.vanValue + (this.#kind.way === 'in' ? this.value : -this.value));
  }
  /** What the van may still take. An order that came back is counted in the company's figure. */
  get availableValue(): number {
    const { lines } = this.goods;
    const own = this.#kind.isBack ? sumOf(lines, ({ ItemPrice, OwnerSRQty }) => ItemPrice * OwnerSRQty) : 0;
    return this.#toMoney((lines[0]?.OwnerAvailableStockVal ?? 0) + own);
  }

  /** Of which the van holds less by now. */
  get missing(): readonly OrderLine[] {
    const isMoreThanHeld = ({ ItemQty, MostQty, places }: OrderLine): boolean =>
      ItemQty > MostQty || places.some((place) => place.ItemQty > place.ExistQty);
    return this.#kind.way === 'out' ? this.goods.entered.filter(isMoreThanHeld) : [];
  }

  /** How much of each item, by their ids. */
  get quantities(): Figures {
    return Object.fromEntries(this.goods.entered.map(({ ItemID, ItemQty }) => [ItemID, ItemQty]));
  }

  /** An entry for each state of an item. */
  get ordered(): OrderedLine[] {
    return this.goods.entered.flatMap(({ ItemID, ItemQty, ItemUnitID1, places }) =>
      (places.length > 0 ? places : [{ ItemQty, ItemStatusID: SOUND }])
        .filter((place) => place.ItemQty > 0)
        .map((place) => ({
          ItemID,
          ItemUnitID: ItemUnitID1,
          ItemQty: place.ItemQty,
          ItemStatusID: place.ItemStatusID,
        })),
    );
  }
}
