/** The pages on which a customer takes what promotions offer him for paying: all of them, the goods of one, and what has earned it. */
import { sumOf } from '../../../base/arrays.ts';
import { namesOf } from '../../../base/names.ts';
import type { Text } from '../../../base/translations.ts';
import { exact } from '../../../core/utils/numbers.ts';
import { normalPack, type UnitItem } from '../../../core/utils/units.ts';
import type { KeyTap } from '../../../kit/label.ts';
import type { RecordTap } from '../../../kit/list.ts';
import { searchBy, words } from '../../../kit/search.ts';
import { agree } from '../../../ui/asking/agree.ts';
import { UnitQuantity } from '../../../ui/unit-quantity/UnitQuantity.ts';
import type { Answer } from '../../../ui/unit-quantity/UnitQuantityConfig.ts';
import type { CollectionController } from '../CollectionController.ts';
import { isDiscountSmall } from '../collectionChecks.ts';
import {
  type BonusItem,
  type BonusOption,
  type BonusType,
  entryOf,
  isFilled,
  isFixed,
  leftOf,
  type Offer,
  quantityOf,
  type SoldLine,
  shortItems,
  type Taken,
  typeOf,
} from './offers.ts';
import texts from './texts.ts';

/** An item of an option, as the list and the keypad have it. */
export class GivenItem {
  readonly #pages: PromotionPages;
  readonly option: BonusOption;
  readonly item: BonusItem;
  /** In the smallest unit, so that everybody sees how they add up. */
  readonly units: UnitItem;

  constructor(pages: PromotionPages, option: BonusOption, item: BonusItem) {
    this.#pages = pages;
    this.option = option;
    this.item = item;
    this.units = { NumberOfUnits: 1, ItemUnitID1: item.ItemUnitID1 };
  }
  /**
   * Read anew from the choice of the shown offer each time, so a row that is kept still gives the
   * present quantity. With a single item in the option, `quantityOf` answers `OptionQty` although
   * nothing is stored.
   */
  get ItemQty(): number {
    const { shown } = this.#pages;
    return shown ? quantityOf(shown.choice, this.option, this.item) : 0;
  }
}

/** The kinds of goods, and below the chosen one what it consists of. */
export type GoodsRow = BonusType | BonusOption | GivenItem;

const offerSearch = searchBy<Offer>((offer) => [...namesOf(offer, 'ProDesc'), offer.InvoiceNumber]);
const itemTexts = (item: BonusItem | SoldLine) => [...namesOf(item, 'ItemName'), item.ItemNumber];
const itemSearch = searchBy<BonusItem | SoldLine>(itemTexts);

/**
 * Choices are not kept here. Taps hand them to `collection.choose`, and the getters read them back
 * from `collection.taken`. What the pages keep is the search text, the name of the offer that is
 * open, and the rows made for it.
 */
export class PromotionPages {
  readonly screen: CollectionController;
  readonly keypad: UnitQuantity<GivenItem>;
  /** What is searched for on the page that is open. */
  #typed = '';
  /** The name of the offer with a page of its own. */
  #shown = '';
  /**
   * The rows of one offer, so that reading `goods` again gives the same objects. `#givenOf`
   * replaces them when it is asked for another offer object.
   */
  #given: { offer: Offer; items: readonly GivenItem[] } | undefined;

  constructor(screen: CollectionController) {
    this.screen = screen;
    this.keypad = new UnitQuantity<GivenItem>(screen, {
      title: ({ item }) => screen.lan(item, 'ItemName'),
      // The key sets the item's whole quantity and does not add to it. Of 12 wanted, with 5 of
      // this item and 4 of another, the room is 3 and the key enters 8. Without room there is no
      // key.
      keys: (given) => {
        const value = exact(given.ItemQty + this.roomFor(given));
        const text = screen.text(texts.allOfIt, screen.utils.unitText(given.units, value));
        return this.roomFor(given) > 0 ? [{ key: 'rest', text, value }] : [];
      },
      fieldList: [
        {
          fieldName: 'ItemQty',
          fieldType: 'unitQty',
          itemData: 'item',
          title: texts.free,
          // A service is not held to a stock, just as `shortItems` leaves services out.
          available: ({ item }) => (item.ItemIsService ? null : item.VanQty),
          confirm: (given, value) => this.confirmItemQty(given, value),
        },
      ],
    });
  }

  search(text: string): void {
    this.#typed = text;
  }

  #open(name: string, title: Text, subtitle: string, confirmContainer?: () => Promise<boolean>): void {
    // The pages share one search text. What was typed on the page before would otherwise filter
    // the one that opens.
    this.#typed = '';
    this.screen.openPage({
      name,
      titlebar: { title, subtitle, option2: 'titlebarSearch' },
      ...(confirmContainer && { confirmContainer }),
    });
  }

  // All of them -----------------------------------------------------------------------------------------------------

  open(): void {
    const { collection } = this.screen;
    this.#open('promotions', texts.title, this.screen.lan(collection.customer, 'CustomerDesc'));
  }

  get offers(): readonly Taken[] {
    const { taken } = this.screen.collection;
    // The search knows offers alone, so its result is a set by which the pairs of offer and choice
    // are filtered. They stay in the order of the collection.
    const found = new Set(offerSearch(words(this.#typed))(taken.map(({ offer }) => offer)));
    return taken.filter(({ offer }) => found.has(offer));
  }

  /**
   * The two ticks are switched independently of each other. `Details` does more than open a page,
   * since `#chooseGoods` ticks the goods as well; `NetSalesDetails` changes no choice.
   */
  onPromotionListTap = ({ key, record }: RecordTap<Taken>): void => {
    const { choice, offer } = record;
    const { collection } = this.screen;
    if (key === 'CheckedDiscount') collection.choose(offer, { CheckedDiscount: !choice.CheckedDiscount });
    if (key === 'CheckedBonus') collection.choose(offer, { CheckedBonus: !choice.CheckedBonus });
    if (key === 'Details') this.#chooseGoods(offer);
    if (key === 'NetSalesDetails') {
      this.#shown = offer.name;
      this.#open('earnedBy', texts.earnedBy, this.screen.lan(offer, 'ProDesc'));
    }
  };

  /**
   * The steps go from what he can still correct to the final question, and each of them ends the
   * tap when it is not met: every offer settled, discounts within the invoices, goods in the van,
   * his confirmation, then the payment.
   */
  onPromotionBottomLabelTap = async ({ key }: KeyTap): Promise<void> => {
    const { asker, collection, core } = this.screen;
    if (key !== 'Next') return;
    const open = collection.taken.find((taken) => !this.#isSettled(taken));
    if (open) {
      await core.showMessage('SelectPromotion', [this.screen.lan(open.offer, 'ProDesc')]);
      if (open.choice.CheckedBonus) this.#chooseGoods(open.offer);
      return;
    }
    if (!(await agree([isDiscountSmall], { collection }, asker))) return;
    // One after the other, because a yes in `#isInVan` turns an offer into an order, and its goods
    // then no longer burden the van for the next. With 10 in the van and two offers of 8, the
    // first is short (16); once it is ordered, the second fits.
    for (const { offer } of collection.taken) if (!(await this.#isInVan(offer))) return;
    if ((await core.showConfirmMessage('ConfirmCollectionPro')) !== true) return;
    await this.screen.showPayment();
  };

  /** He takes something of each. Only money that is more than what is left of the invoice can be left out. */
  #isSettled(taken: Taken): boolean {
    const { choice, offer } = taken;
    if (choice.CheckedBonus) return isFilled(taken);
    if (choice.CheckedDiscount) return true;
    const invoice = this.screen.collection.ticked.find(
      ({ InvoiceNumber, InvoiceType }) =>
        InvoiceNumber === offer.InvoiceNumber && InvoiceType === offer.InvoiceType,
    );
    // What the chosen promotions leave of the invoice. With 100 remaining and 30 taken off, 70 are
    // left: an unticked discount of 80 may stay out, one of 60 may not. An invoice that is not
    // found counts as 0.
    const left = (invoice?.RemainingVal ?? 0) - (invoice?.promotionDiscount ?? 0);
    return offer.bonusTypes.length === 0 && offer.discount > left;
  }

  // The goods of one ------------------------------------------------------------------------------------------------

  /** The offer with a page of its own; nothing where new data have taken it away. */
  get shown(): Taken | undefined {
    return this.#takenOf(this.#shown);
  }
  /**
   * Looked up by name at each call, so the answer has the choice as the collection holds it now,
   * not as it was when a page was opened.
   */
  #takenOf(name: string): Taken | undefined {
    return this.screen.collection.taken.find(({ offer }) => offer.name === name);
  }

  #chooseGoods(offer: Offer): void {
    // Set before the page opens, because `goods`, `left` and the rows all find their offer through
    // this name.
    this.#shown = offer.name;
    this.screen.collection.choose(offer, { CheckedBonus: true });
    this.#open('bonus', texts.goods, this.screen.lan(offer, 'ProDesc'), () => this.#mayLeaveGoods());
  }

  /**
   * Kinds are listed when there are several, and options when the chosen kind has several and the
   * option leaves a choice. The search narrows the items; kinds and options stay in the list.
   */
  get goods(): readonly GoodsRow[] {
    const { shown } = this;
    if (!shown) return [];
    const { bonusTypes } = shown.offer;
    const chosen = typeOf(shown);
    const find = itemSearch(words(this.#typed));
    return bonusTypes.flatMap((type) => [
      ...(bonusTypes.length > 1 ? [type] : []),
      ...(type === chosen ? type.options : []).flatMap((option) => {
        const found = new Set(find(option.items));
        const items = this.#givenOf(shown.offer).filter(
          (given) => given.option === option && found.has(given.item),
        );
        // Options are walked for the chosen kind alone, so `chosen` is defined here.
        return [...(chosen!.options.length > 1 && !isFixed(option) ? [option] : []), ...items];
      }),
    ]);
  }

  #givenOf(offer: Offer): readonly GivenItem[] {
    // Compared as an object and not by name: an offer built from new data gets new rows, whose
    // items carry the new stock and blocking.
    if (this.#given?.offer !== offer) {
      const options = offer.bonusTypes.flatMap((type) => type.options);
      const items = options.flatMap((option) =>
        option.items.map((item) => new GivenItem(this, option, item)),
      );
      this.#given = { offer, items };
    }
    return this.#given.items;
  }

  /** How much of the chosen goods still has no item; below 0 when it is too much. */
  get left(): number {
    const { shown } = this;
    // A sum over all options, in which too much of one and too little of another cancel out.
    // Whether each option is met is decided by `isFilled` and `#isChosen`.
    return exact(sumOf((shown && typeOf(shown)?.options) ?? [], (option) => leftOf(shown!.choice, option)));
  }
  roomFor({ option }: GivenItem): number {
    // The room belongs to the option and is shared by its items. It stops at 0 where `leftOf` goes
    // below.
    return this.shown ? Math.max(0, leftOf(this.shown.choice, option)) : 0;
  }

  onBonusOptionItemsListTap = async ({ key, record }: RecordTap<GoodsRow>): Promise<void> => {
    if ('BonusSchemOptionGroup' in record && key === 'Select') return this.#changeType(record as BonusType);
    // A tap on the row of an option ends here; it is just a heading.
    if (!(record instanceof GivenItem)) return;
    const { ItemQty, item, option } = record;
    // Plus and minus go by the pack of the default sales unit, cut to what fits. With a pack of 12
    // and 5 of 12 chosen, plus adds 7; minus never goes below 0.
    const step = normalPack(item, item.DefaultSalesUnit);
    if (key === 'ItemQty') await this.keypad.show(record, 'ItemQty', { focusUnitFieldName: 'ItemUnitID1' });
    if (key === 'Minus') this.confirmItemQty(record, exact(ItemQty - Math.min(step, ItemQty)));
    if (key === 'Plus') this.confirmItemQty(record, exact(ItemQty + Math.min(step, this.roomFor(record))));
    if (key === 'ChooseItem') this.confirmItemQty(record, option.OptionQty);
  };

  /** Of goods that cannot be mixed, one item takes the place of another. */
  confirmItemQty({ item, option }: GivenItem, value: number): Answer {
    const { collection } = this.screen;
    const { shown } = this;
    if (!shown) return false;
    // Refused before anything is stored, so the former choice stays.
    if (item.isBlocked)
      return this.screen.refuse('ItemIsBlock', item.ItemNumber, this.screen.lan(item, 'ItemName'));
    // Every item of the option is set to 0, this one too. That is why its new value has to come
    // last in `quantities`.
    const others = option.CanMixItems ? [] : option.items.map((other) => [entryOf(option, other), 0]);
    const quantities = {
      ...shown.choice.quantities,
      ...Object.fromEntries(others),
      [entryOf(option, item)]: value,
    };
    collection.choose(shown.offer, { quantities });
    return true;
  }

  /** What was chosen of another kind of goods is gone then. */
  async #changeType(type: BonusType): Promise<void> {
    const { collection, core } = this.screen;
    const { BonusSchemOptionGroup } = type;
    // The tapped row came from `goods`, which is empty without a shown offer.
    const { choice, offer } = this.shown!;
    const { isBegun } = this;
    const names = [choice.BonusSchemOptionGroup, BonusSchemOptionGroup];
    // With nothing chosen yet nothing is lost, and he is not asked.
    if (isBegun && (await core.showConfirmMessage('ChangeBonusType', names)) !== true) return;
    // The keypad may still be open for an item of the former kind.
    this.keypad.close();
    // Old quantities belong to options of the former kind; left in place, they would still count
    // in `isBegun`.
    collection.choose(offer, { BonusSchemOptionGroup, quantities: {} });
  }

  /** The value of `AllowChangePaymentTermFreeVoucher` with which the company says where free goods come from. */
  get maySayWhence(): boolean {
    return this.screen.tolka.getSetting('AllowChangePaymentTermFreeVoucher', 1) !== 0;
  }

  onBonusOptionDetailsLabelTap = async ({ key }: KeyTap): Promise<void> => {
    const { shown } = this;
    const { collection, core } = this.screen;
    if (!shown) return;
    const { offer } = shown;
    if (key === 'Reset') {
      this.keypad.close();
      collection.choose(offer, { quantities: {} });
    }
    if (key === 'GiftVouChecked') collection.choose(offer, { isOrdered: true });
    if (key === 'FreeVouChecked') {
      // Counted as if this offer came from the van, even while it is ordered.
      const short = shortItems(collection.taken, shown);
      if (short.length > 0) await core.showMessage('AllowChangeVoucherToFreeOrder', [this.#namesOf(short)]);
      else collection.choose(offer, { isOrdered: false });
    }
    // This looks at the quantities alone; the van is looked at in `#mayLeaveGoods`.
    if (key === 'Ok' && (await this.#isChosen(shown))) await this.screen.closePage();
  };

  /** Some of the goods are chosen. */
  get isBegun(): boolean {
    // Items without an alternative have no entry here, so an offer made up of them never counts as
    // begun.
    return Object.values(this.shown?.choice.quantities ?? {}).some((quantity) => quantity > 0);
  }
  /** Whoever has begun to choose comes to an end with it; he may also leave it for later. */
  async #mayLeaveGoods(): Promise<boolean> {
    const { isBegun, shown } = this;
    // Goods that are complete without any choosing are not begun, yet they go on to the check of
    // the van.
    if (!shown || (!isBegun && !isFilled(shown))) return true;
    return (await this.#isChosen(shown)) && this.#isInVan(shown.offer);
  }

  async #isChosen(taken: Taken): Promise<boolean> {
    const { core, utils } = this.screen;
    const type = typeOf(taken);
    if (!type) {
      await core.showMessage('SelectPromotion', [this.screen.lan(taken.offer, 'ProDesc')]);
      return false;
    }
    // Any difference counts, too much as well as too little.
    const open = type.options.find((option) => leftOf(taken.choice, option) !== 0);
    if (!open) return true;
    const { ItemUnitID1 } = open.items[0]!;
    const wanted = utils.unitText({ NumberOfUnits: 1, ItemUnitID1 }, open.OptionQty);
    // Of 12 wanted, 5 chosen leave 7 and ask for the correct quantity; nothing chosen leaves all
    // 12 and asks for a quantity at all.
    const isBegun = leftOf(taken.choice, open) !== open.OptionQty;
    await core.showMessage(isBegun ? 'InsertCorrectQty' : 'InsertOptionQuantity', [wanted]);
    return false;
  }

  /** What the van has too little of can be ordered instead. */
  async #isInVan({ name }: Offer): Promise<boolean> {
    const { collection, core } = this.screen;
    const taken = this.#takenOf(name);
    if (!taken?.choice.CheckedBonus || taken.choice.isOrdered) return true;
    const short = shortItems(collection.taken, taken);
    if (short.length === 0) return true;
    if ((await core.showConfirmMessage('ChangeVoucherToFreeOrder', [this.#namesOf(short)])) !== true)
      return false;
    // The whole offer becomes an order, including the items that the van does have.
    collection.choose(taken.offer, { isOrdered: true });
    return true;
  }

  #namesOf(items: readonly BonusItem[]): string {
    return items.map((item) => this.screen.lan(item, 'ItemName')).join(', ');
  }

  // What has earned it ----------------------------------------------------------------------------------------------

  get earnedBy(): readonly SoldLine[] {
    return itemSearch(words(this.#typed))(this.shown?.offer.sold ?? []);
  }
}
