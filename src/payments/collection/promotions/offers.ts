/**
 * What promotions offer a customer who pays his invoices, and what he takes of it. Only what he has chosen is kept; quantities, amounts
 * and what is still missing are computed here from that.
 */
import { sumOf } from '../../../base/arrays.ts';
import { exact } from '../../../core/utils/numbers.ts';
import type { BonusSchemeOption, InvoicePromotion } from '../../../data/tables/invoicePromotions.ts';
import type { Item } from '../../../data/tables/items.ts';
import type { Reward, RewardItem } from '../../../sales/model/rewards.ts';

/** Goods that can be given. */
export interface BonusItem extends Item {
  /** What the van holds of it. */
  VanQty: number;
  /** It has no price for this customer, without which nobody can give it to him. */
  isBlocked: boolean;
}

/** So much of an item, or of several of which he chooses. */
export interface BonusOption
  extends Pick<BonusSchemeOption, 'BonusSchemOptionID' | 'BonusSchemOptionLabel' | 'CanMixItems'> {
  OptionQty: number;
  items: readonly BonusItem[];
}

/** A kind of free goods: all of its options together. */
export interface BonusType {
  BonusSchemOptionGroup: string;
  options: readonly BonusOption[];
}

/** A line of the invoice that has earned a promotion. */
export interface SoldLine extends Item {
  InvoiceType: number;
  InvoiceNumber: string;
  InvoiceQty: number;
  ReturnQty: number;
}

export interface Offer
  extends Pick<
    InvoicePromotion,
    | `ProDescLan${1 | 2 | 3 | 4}`
    | 'InvoiceType'
    | 'InvoiceNumber'
    | 'ProID'
    | 'BonusSchemID'
    | 'PayPeriod'
    | 'CheckedBonus'
    | 'CheckedDiscount'
  > {
  /** Tells it from the others, also in unsaved work. */
  name: string;
  /** Money off the invoice; 0 where there is none. */
  discount: number;
  /** Of these kinds of goods he gets one; none where there are no free goods. */
  bonusTypes: readonly BonusType[];
  sold: readonly SoldLine[];
}

export interface Choice {
  CheckedDiscount: boolean;
  CheckedBonus: boolean;
  /** The kind of goods that he wants. */
  BonusSchemOptionGroup: string | undefined;
  /** The goods are ordered, and do not come from the van. */
  isOrdered: boolean;
  /** How much of each item, by `entryOf`. What comes in one way only need not be chosen. */
  quantities: Readonly<Record<string, number>>;
}

/** An offer with what he takes of it. */
export interface Taken {
  offer: Offer;
  choice: Choice;
}

/** As the company proposes it. What offers one thing gives that, and of a single kind of goods there is nothing to choose. */
export const proposalOf = ({ bonusTypes, CheckedBonus, CheckedDiscount, discount }: Offer): Choice => ({
  CheckedDiscount: discount > 0 && (CheckedDiscount === 1 || bonusTypes.length === 0),
  CheckedBonus: bonusTypes.length > 0 && (CheckedBonus === 1 || discount === 0),
  BonusSchemOptionGroup: bonusTypes.length === 1 ? bonusTypes[0]!.BonusSchemOptionGroup : undefined,
  isOrdered: false,
  quantities: {},
});

// The free goods ------------------------------------------------------------------------------------------------------

export const typeOf = ({ choice, offer }: Taken): BonusType | undefined =>
  offer.bonusTypes.find((type) => type.BonusSchemOptionGroup === choice.BonusSchemOptionGroup);

export const entryOf = (
  { BonusSchemOptionID }: Pick<BonusOption, 'BonusSchemOptionID'>,
  { ItemID }: Pick<Item, 'ItemID'>,
): string => `${BonusSchemOptionID} ${ItemID}`;

/** There is one item that it can be. */
export const isFixed = ({ items }: BonusOption): boolean => items.length === 1;

export const quantityOf = ({ quantities }: Choice, option: BonusOption, item: BonusItem): number =>
  isFixed(option) ? option.OptionQty : (quantities[entryOf(option, item)] ?? 0);

/** What is still to be chosen; below 0 when it is too much. */
export const leftOf = (choice: Choice, option: BonusOption): number =>
  exact(option.OptionQty - sumOf(option.items, (item) => quantityOf(choice, option, item)));

export const goodsOf = (taken: Taken): (RewardItem & { item: BonusItem })[] =>
  (typeOf(taken)?.options ?? []).flatMap((option) =>
    option.items
      .map((item) => ({
        item,
        ItemID: item.ItemID,
        ItemQty: quantityOf(taken.choice, option, item),
        BonusSchemOptionID: option.BonusSchemOptionID,
      }))
      .filter(({ ItemQty }) => ItemQty > 0),
  );

/** Everything of the goods is chosen. */
export const isFilled = (taken: Taken): boolean =>
  typeOf(taken)?.options.every((option) => leftOf(taken.choice, option) === 0) ?? false;

/** The items that the van has too little of when all of this comes from it. */
export function shortItems(all: readonly Taken[], one: Taken): BonusItem[] {
  const isFromVan = ({ choice }: Taken) => choice.CheckedBonus && !choice.isOrdered;
  const others = all.filter((taken) => taken.offer !== one.offer && isFromVan(taken)).flatMap(goodsOf);
  const goods = goodsOf(one);
  const short = goods.filter(({ item }) => {
    const used = sumOf([...others, ...goods], ({ ItemID, ItemQty }) =>
      ItemID === item.ItemID ? ItemQty : 0,
    );
    return !item.ItemIsService && used > item.VanQty;
  });
  return [...new Set(short.map(({ item }) => item))];
}

// What he takes -------------------------------------------------------------------------------------------------------

export const rewardOf = (taken: Taken): Reward => {
  const { choice, offer } = taken;
  const { BonusSchemID, InvoiceNumber, InvoiceType, ProID } = offer;
  const items = goodsOf(taken).map(({ item: _, ...given }) => given);
  return {
    InvoiceType,
    InvoiceNumber,
    ProID,
    BonusSchemID,
    discount: choice.CheckedDiscount ? offer.discount : 0,
    ...(choice.CheckedBonus &&
      items.length > 0 && { bonus: { VouTypeID: choice.isOrdered ? 41 : 9, items } }),
  };
};
