/** What a customer wants to be lent: fridges, stands and the like, so many pieces of each, and a note where the list does not say it all. */
import { sumOf } from '../../base/arrays.ts';
import { byName, byNumber, ItemList, type ListedItem, listKeys } from '../../documents/ItemList.ts';
import type { ScreenAction } from '../../documents/MoreKeys.ts';
import { num } from '../../kit/number.ts';
import type { Answer } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import { noteKey, ShopCheckController } from '../ShopCheckController.ts';
import type { SavedLine } from '../shopChecks.ts';
import { readFixtures, type WantedFixture, writeFixtureRequest } from './savedRequest.ts';
import texts from './texts.ts';

/** Names a saved request. */
export interface FixtureRequestConfig {
  /**
   * Both are left out when a new request is begun.
   */
  FixtureRequestType?: number;
  FixtureRequestNumber?: string;
}

/**
 * Wanted pieces by ItemID, such as { 9001: 1, 9004: 11 }. Fixtures of which none is wanted have no
 * entry.
 */
type Quantities = Readonly<Record<number, number>>;

/** What the list asks of goods that are sold. A fixture has no category, and comes in pieces. */
const ONE_PIECE = {
  CategoryID: 0,
  FavoriteItem: 0,
  FavoriteSequence: 0,
  SalesSequence: 0,
  NumberOfUnits: 1,
  ItemUnitID1: 0,
  ItemUnitID2: null,
  ItemUnitID3: null,
  ItemUnitID4: null,
  ItemPackSize12: null,
  ItemPackSize23: null,
  ItemPackSize34: null,
} as const;

const orders = [
  { OrderID: 0, ...byName },
  { OrderID: 1, ...byNumber },
];

/**
 * The quantities live in the rows of `fixtures` and nowhere else. What is wanted, the total and
 * the state to keep are worked out from them at each reading, so there is no second copy to hold
 * in step.
 */
export class FixtureRequestController extends ShopCheckController<Quantities, FixtureRequestConfig> {
  readonly code = 'FIXTUREREQ';
  fixtures: readonly (WantedFixture & ListedItem)[] = [];
  /** As it was opened. */
  #before = '';

  readonly items: ItemList<WantedFixture & ListedItem, FixtureRequestController> = new ItemList<
    WantedFixture & ListedItem,
    FixtureRequestController
  >(this, {
    // A function, since `offer` puts a new array in place of the empty one that is here when the
    // list is made.
    all: () => this.fixtures,
    isEntered: ({ FixtureRequestQty }) => FixtureRequestQty > 0,
    keypad: {
      fieldList: [
        {
          fieldName: 'FixtureRequestQty',
          fieldType: 'int',
          title: texts.wanted,
          confirm: this.confirmFixtureRequestQty,
        },
      ],
    },
    // `way` is added to the present quantity, so minus on 12 gives 11, and the result takes the
    // same path as one typed on the keypad.
    step: (fixture, way) => this.confirmFixtureRequestQty(fixture, fixture.FixtureRequestQty + way),
    row: ({ FixtureRequestQty, ownQty }) => ({
      quantity: num(FixtureRequestQty),
      stock: ownQty > 0 ? this.text(texts.hasNow, ownQty) : undefined,
    }),
    orders: () => orders,
    figure: () => [this.text(texts.wanted), num(this.pieces)],
    // The second condition lets two requests without pieces through: one that has only a note, and
    // a saved one whose quantities were all taken away.
    mayGoOn: () => this.pieces > 0 || this.isChanged,
    next: () => this.confirmFixtureRequest(),
    nextText: texts.save,
    actions: () => actions,
  });

  /**
   * Fills the list with all fixtures, including the saved quantities where a request is corrected,
   * and then lays over them what was kept from an interrupted entry.
   */
  async offer(kept?: Quantities): Promise<void> {
    const { corrected, CustomerID, data } = this;
    const read = await data.transaction((tx) => readFixtures(tx, CustomerID, corrected));
    this.fixtures = read.map((fixture) => ({ ...ONE_PIECE, ...fixture }));
    // Taken before the kept quantities go in. Later, an entry that survived a restart would count
    // as the original state, and `isChanged` would be false for it.
    this.#before = JSON.stringify([this.kept, corrected?.note ?? '']);
    // A fixture absent from `kept` goes to 0 and does not hold its saved quantity, because the
    // user may have taken it away before the interruption.
    if (kept) for (const fixture of this.fixtures) fixture.FixtureRequestQty = kept[fixture.ItemID] ?? 0;
    await this.items.load();
  }

  /**
   * False for a saved line whose fixture is no longer in the list. The answer depends on
   * `fixtures`, so it is right only after `offer` has read them.
   */
  protected override isShown({ ItemID }: SavedLine): boolean {
    return this.fixtures.some((fixture) => fixture.ItemID === ItemID);
  }

  get wanted(): readonly WantedFixture[] {
    return this.fixtures.filter(({ FixtureRequestQty }) => FixtureRequestQty > 0);
  }
  get pieces(): number {
    return sumOf(this.wanted, ({ FixtureRequestQty }) => FixtureRequestQty);
  }
  get kept(): Quantities {
    return Object.fromEntries(
      this.wanted.map(({ FixtureRequestQty, ItemID }) => [ItemID, FixtureRequestQty]),
    );
  }
  /**
   * Compares contents, not taps: one piece more and then one less is no change. Whole-number keys
   * are written in ascending order, so the order of the fixtures plays no part.
   */
  get isChanged(): boolean {
    return JSON.stringify([this.kept, this.note]) !== this.#before;
  }

  /**
   * The quantity is set first, so that it is already in the row when the entry is kept against a
   * restart.
   */
  confirmFixtureRequestQty(fixture: WantedFixture, quantity: number): Answer {
    fixture.FixtureRequestQty = quantity;
    this.unsaved.keep();
    return true;
  }

  readBarcode = (code: string): Promise<void> => this.items.readBarcode(code);

  async confirmFixtureRequest(): Promise<void> {
    if (!this.isChanged) return this.core.showMessage('FixtureRequestNotChanged');
    const { note, wanted } = this;
    await this.save({
      // Without pieces the question names the note, if there is one. Without either it says 0
      // pieces, as when a correction empties a request.
      total: () => this.text(this.pieces === 0 && note ? texts.onlyNote : texts.pieces, this.pieces),
      write: (_, save, request) => writeFixtureRequest(save, { ...request, note, wanted }),
    });
  }
}

const { entered, orderBy } = listKeys<FixtureRequestController>(({ items }) => items);
const actions: readonly ScreenAction<FixtureRequestController>[] = [noteKey, entered, orderBy];
