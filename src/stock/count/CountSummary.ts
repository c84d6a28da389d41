/** What a count comes to: the counted goods, or only those that are missing or over, and what the differences are worth. */
import { sumOf } from '../../base/arrays.ts';
import { RecordStore } from '../../data/RecordStore.ts';
import { itemSearch } from '../../documents/ItemList.ts';
import type { KeyTap } from '../../kit/label.ts';
import { words } from '../../kit/search.ts';
import type { Quote } from '../../sales/model/settlement.ts';
import { ListOrder } from '../../ui/pick-list/ListOrder.ts';
import { stockOrders } from '../document/stockOrders.ts';
import type { CountLine } from './Count.ts';
import type { StocktakingController } from './StocktakingController.ts';
import { shortagesOf } from './writeCount.ts';

/**
 * The keys double as the keys of the filter taps, so a new entry here becomes a choice as soon as
 * a label sends its key. Goods by weight count as over when their pieces alone are over, though
 * the quantity itself fits.
 */
const differences = {
  All: () => true,
  Minus: ({ figures }: CountLine) => figures.ShortQty > 0,
  Extra: ({ figures }: CountLine) => figures.ExtraQty > 0 || figures.ExtraCWQty > 0,
} as const;
export type Difference = keyof typeof differences;

export class CountSummary {
  readonly store = new RecordStore<CountLine>();
  shown: Difference = 'All';
  readonly order: ListOrder;
  /** What the salesman pays for the differences; nothing where nobody does. */
  quote: Quote | undefined;
  readonly #screen: StocktakingController;

  constructor(screen: StocktakingController) {
    this.#screen = screen;
    this.order = new ListOrder(
      screen,
      stockOrders.map(({ name }) => name),
    );
  }

  /**
   * Prices are asked for every counted item, not just the short ones, since what is over is valued
   * too. The list is shown last, so its rows find the new prices.
   */
  async load(): Promise<void> {
    const { app, buyerId, core, count, mode } = this.#screen;
    const itemIds = count.entered.map(({ ItemID }) => ItemID);
    // New data may say that nobody pays any more.
    this.quote =
      mode && buyerId
        ? await core.busy('LoadingItem', () =>
            app.vouchers.quoteSettlement({ CustomerID: buyerId, short: shortagesOf(count) }, itemIds),
          )
        : undefined;
    this.show();
  }

  show(typed = ''): void {
    const { core, count } = this.#screen;
    const { order, shown, store } = this;
    // The order matters: the old filter goes first, then all counted lines come in afresh, and the
    // typed words search within the chosen difference.
    store.clearFilter(true);
    store.load(count.entered);
    store.sort(stockOrders[order.OrderID]!.compare(core.LangTag));
    store.filter(differences[shown]);
    if (typed) store.search(itemSearch(core.LangTag)(words(typed)));
  }

  readonly onFilterTap = async ({ element, key }: KeyTap): Promise<void> => {
    if (key === 'OrderBy') await this.order.ask(element);
    else if (key in differences) this.shown = key as Difference;
    this.show();
  };

  /**
   * -1 stands for no price. The screen refuses to confirm a shortage that has it.
   */
  priceOf({ ItemID }: CountLine): number {
    return this.quote?.prices.get(ItemID) ?? -1;
  }
  /** Without taxes. */
  get missing(): number {
    return this.#worth(({ figures }) => figures.ShortQty);
  }
  get over(): number {
    return this.#worth(({ ExtraQty }) => ExtraQty);
  }
  #worth(quantity: (line: CountLine) => number): number {
    const { count, utils } = this.#screen;
    // A line without a price adds nothing: 4 missing at -1 give 4 * 0, not -4. Two missing at 1.00
    // give 2.00.
    return utils.toMoney(sumOf(count.entered, (line) => quantity(line) * Math.max(0, this.priceOf(line))));
  }
}
