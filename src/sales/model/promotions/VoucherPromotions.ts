/** What a voucher has earned by promotions, what the salesman has chosen of it, and what that gives on each line. */
import { sumOf } from '../../../base/arrays.ts';
import { exact } from '../../../core/utils/numbers.ts';
import {
  EarnedPromotion,
  type OutputChoice,
  type OutputItem,
  outputsOf,
  type PromotionOutput,
} from '../../promotions/engine/EarnedPromotion.ts';
import { guessedPieces } from '../entries/catchWeight.ts';
import type { Line, Promoted } from '../lines.ts';
import type { Terms } from '../terms.ts';
import type { PricedPart } from '../voucherKinds.ts';

/** The promotions that each part has earned. */
export type Promotions = Readonly<Partial<Record<PricedPart, readonly EarnedPromotion[]>>>;

/** What is earned now, with what was chosen. */
export class VoucherPromotions {
  #promotions: Promotions | undefined;
  /** What was chosen before a restart. */
  #choices: KeptChoices | undefined;
  /** Stands for all that promotions depend on: another one as soon as something of it is entered. */
  basis = {};

  get promotions(): Promotions | undefined {
    return this.#promotions;
  }

  /** Answers whether the customer gets what he had chosen before. What is switched off leaves room for others. */
  take(promotions: Promotions | undefined, fitIn: () => void): boolean {
    this.#promotions = promotions;
    if (!this.#choices || !promotions) return this.#choices !== undefined;
    switchAsBefore(promotions, this.#choices);
    fitIn();
    return takeUp(promotions, this.#choices);
  }
  /** Does some work as if nothing were earned. */
  setAside(work: (promotions: Promotions) => void): void {
    const promotions = this.#promotions;
    if (!promotions) return;
    this.#promotions = undefined;
    work(promotions);
    this.#promotions = promotions;
  }
  choose(output: PromotionOutput, choice: Partial<OutputChoice>): void {
    Object.assign(output, choice);
    this.#choices = undefined;
  }

  /** Forgets what is earned: it has to be calculated anew. */
  outdate(): void {
    this.#promotions = undefined;
    this.basis = {};
  }
  /** Forgets what was chosen as well: the customer buys something else. */
  forget(): void {
    this.restore(undefined);
  }

  get kept(): KeptChoices | undefined {
    return this.#promotions ? choicesOf(this.#promotions) : this.#choices;
  }
  restore(choices: KeptChoices | undefined): void {
    this.outdate();
    this.#choices = choices;
  }
}

// What was chosen -----------------------------------------------------------------------------------------------------

type KeptOutput = Pick<OutputChoice, 'ProChecked' | 'RequiredProQty' | 'RequiredProDiscount'> & {
  /** As much of the discount as had room. */
  ProDiscount?: number;
  items: readonly Pick<
    PromotionOutput['promotionItemList'][number],
    'ItemID' | 'BatchID' | 'ItemQty' | 'ItemDiscount' | 'ItemCWProQty'
  >[];
};
/** What was chosen, by the names of what was earned. */
export type KeptChoices = Readonly<Record<string, KeptOutput>>;

/** An output is the same when the same promotion gives as much of the same items. */
function outputs(promotions: Promotions): [name: string, output: PromotionOutput][] {
  return Object.entries(promotions).flatMap(([part, earned]) =>
    earned.flatMap(({ proData, ProOutputList }) =>
      ProOutputList.map((output, index): [string, PromotionOutput] => {
        const items = output.earned.items.map(({ BatchID, ItemID }) => `${ItemID}/${BatchID}`);
        const { earnedDiscount, ProQty } = output;
        return [
          [part as PricedPart, proData.ProID, index, ProQty, earnedDiscount, ...items].join(' '),
          output,
        ];
      }),
    ),
  );
}

/**
 * What the salesman has chosen. After a restart promotions are calculated anew; what is earned as before is then given as he had decided.
 */
const choicesOf = (promotions: Promotions): KeptChoices =>
  Object.fromEntries(
    outputs(promotions).map(([name, output]) => {
      const { ProChecked, ProDiscount, promotionItemList, RequiredProDiscount, RequiredProQty } = output;
      const items = promotionItemList.map(({ BatchID, ItemCWProQty, ItemDiscount, ItemID, ItemQty }) => ({
        ItemID,
        BatchID,
        ItemQty,
        ItemDiscount,
        ...(ItemCWProQty !== undefined && { ItemCWProQty }),
      }));
      return [name, { ProChecked, ProDiscount, RequiredProQty, RequiredProDiscount, items }];
    }),
  );

/** Switches each output on or off as it was. It comes first, since the discounts that fit in depend on it. */
function switchAsBefore(promotions: Promotions, choices: KeptChoices): void {
  for (const [name, output] of outputs(promotions)) {
    output.ProChecked = choices[name]?.ProChecked ?? output.ProChecked;
  }
}

/** Gives what is earned as before as it was chosen. Answers whether all was earned before. */
function takeUp(promotions: Promotions, choices: KeptChoices): boolean {
  let isAsBefore = true;
  for (const [name, output] of outputs(promotions)) {
    const { items, ProDiscount = output.ProDiscount, ...choice } = choices[name] ?? {};
    if (!items || ProDiscount !== output.ProDiscount) isAsBefore = false;
    else {
      const promotionItemList = output.promotionItemList.map((item, index) => ({ ...item, ...items[index] }));
      Object.assign(output, { ...choice, promotionItemList });
    }
  }
  return isAsBefore;
}

// What it gives on each line ------------------------------------------------------------------------------------------

/** What a line gets by all promotions together. */
interface PromotedLine extends Omit<Promoted, 'CNDiscountTax'> {
  /** How much of it comes from certain batches, by their ids. */
  batches: ReadonlyMap<number, number>;
}

export type PromotedLines = Readonly<Record<PricedPart, ReadonlyMap<Line, PromotedLine>>>;

/** One item of an output, and whether its discount comes as a credit note. */
type Grant = OutputItem & { isCredited: boolean };

/** What the voucher gets on each line by its promotions: added up from what they grant, never stored. */
export function promotedLines(
  promotions: Promotions,
  lineOf: (ItemID: number) => Line | undefined,
): PromotedLines {
  const of = (part: PricedPart) => linesOf(part, promotions[part] ?? [], lineOf);
  return { Invoice: of('Invoice'), Return: of('Return'), Order: of('Order') };
}

function linesOf(
  part: PricedPart,
  promotions: readonly EarnedPromotion[],
  lineOf: (ItemID: number) => Line | undefined,
): Map<Line, PromotedLine> {
  const grants = new Map<Line, Grant[]>();
  for (const { promotionItemList, parentData } of outputsOf(promotions)) {
    const isCredited = part === 'Invoice' && Boolean(parentData.proData.ProApplyDiscountAsCreditNote);
    for (const item of promotionItemList) {
      const line = item.ItemQty || item.ItemDiscount ? lineOf(item.PaidByItemID ?? item.ItemID) : undefined;
      if (line) grants.set(line, [...(grants.get(line) ?? []), { ...item, isCredited }]);
    }
  }
  return new Map([...grants].map(([line, ofLine]) => [line, addedUp(line, ofLine)]));
}

function addedUp(line: Line, grants: readonly Grant[]): PromotedLine {
  const sum = (amount: (grant: Grant) => number): number => exact(sumOf(grants, amount));
  const batches = new Map<number, number>();
  for (const { BatchID, ItemQty } of grants) {
    if (BatchID) batches.set(BatchID, (batches.get(BatchID) ?? 0) + ItemQty);
  }
  return {
    ProQty: sum(({ ItemQty }) => ItemQty),
    ItemProCWQty: sum(
      ({ ItemQty, ItemCWProQty }) => ItemCWProQty ?? (line.IsCWItem ? guessedPieces(line, ItemQty) : 0),
    ),
    ProDiscount: sum(({ ItemDiscount, isCredited }) => (isCredited ? 0 : ItemDiscount)),
    CNDiscount: sum(({ ItemDiscount, isCredited }) => (isCredited ? ItemDiscount : 0)),
    batches,
  };
}

// Within the prices ---------------------------------------------------------------------------------------------------

/** What these rules look at of a voucher. */
interface Voucher {
  readonly filled: readonly Line[];
  readonly terms: Terms;
  line(ItemID: number): Line | undefined;
}

/**
 * Discounts take off no more than there is to be paid. What comes back has to bear those of its promotions that are
 * lost: where the customer keeps an item with its discount, that comes off the others. The rest is taken back with his next return.
 * Goods from any of his invoices cost what was paid for them, so that promotions take nothing more off.
 *
 * This is asked before any promotion is on the voucher. What has no room stays only where another one may be switched off for it.
 */
export function withinPrices(
  promotions: readonly EarnedPromotion[],
  part: PricedPart,
  voucher: Voucher,
): EarnedPromotion[] {
  fitIn(promotions, part, voucher);
  const mayMakeRoom = promotions.some(
    ({ proData, ProDiscount }) => ProDiscount > 0 && proData.ProAllowDisablePromotion,
  );
  return promotions.flatMap((promotion) => {
    const left = promotion.ProOutputList.filter(
      ({ earnedDiscount, ProDiscount, ProQty }) =>
        ProDiscount > 0 || ProQty > 0 || (mayMakeRoom && earnedDiscount > 0),
    );
    return left.length > 0 ? new EarnedPromotion(promotion.proData, left) : [];
  });
}

/** Gives each as much as the others leave. Again when one is switched on or off: without any of them on the voucher. */
export function fitIn(promotions: readonly EarnedPromotion[], part: PricedPart, voucher: Voucher): void {
  let taken = new Map<Line, number>();
  const leftOf = (line: Line): number => {
    const { ItemQtyPriceVal, ItemTotalDiscountVal, sales } = line[part];
    if (sales.length > 0) return 0;
    return Math.max(0, exact(ItemQtyPriceVal - ItemTotalDiscountVal - (taken.get(line) ?? 0)));
  };

  const take = (line: Line, value: number) => taken.set(line, exact((taken.get(line) ?? 0) + value));

  function borne(item: OutputItem): OutputItem[] {
    const own = voucher.line(item.ItemID);
    if (item.ItemDiscount === 0 || !own) return [item];
    const others = part === 'Return' ? voucher.filled.filter((line) => line !== own) : [];
    let rest = item.ItemDiscount;
    const taxed = (line: Line): number => 1 + line[part].ItemTaxPer;
    const shares = [own, ...others].map((line): OutputItem => {
      // The customer had saved the tax on it as well: off goods with another tax it is another amount.
      const factor = taxed(own) / taxed(line);
      const wanted = factor === 1 ? rest : voucher.terms.toMoney(rest * factor);
      const ItemDiscount = Math.min(wanted, leftOf(line));
      rest = ItemDiscount === wanted ? 0 : exact(rest - ItemDiscount / factor);
      take(line, ItemDiscount);
      const share = { ...item, ItemDiscount, ProDiscount: ItemDiscount };
      return line === own ? share : { ...share, ItemQty: 0, ProQty: 0, PaidByItemID: line.ItemID };
    });
    return shares.filter(({ ItemDiscount, ItemQty }) => ItemDiscount > 0 || ItemQty > 0);
  }

  function limit(output: PromotionOutput): void {
    const { earned, earnedDiscount, isChoice, promotionItemList } = output;
    if (earnedDiscount === 0) return;
    if (!isChoice) {
      const items = earned.items.flatMap(borne);
      // Without any room it is still about its goods.
      const without = () => earned.items.map((item) => ({ ...item, ItemDiscount: 0, ProDiscount: 0 }));
      output.fit(
        exact(sumOf(items, ({ ItemDiscount }) => ItemDiscount)),
        items.length > 0 ? items : without(),
      );
      return;
    }
    const lines = promotionItemList.flatMap(({ ItemID }) => voucher.line(ItemID) ?? []);
    const discount = Math.min(earnedDiscount, exact(sumOf(lines, leftOf)));
    let rest = discount;
    for (const line of lines) {
      const share = Math.min(rest, leftOf(line));
      rest = exact(rest - share);
      take(line, share);
    }
    output.fit(discount, promotionItemList);
  }

  // What is given anyhow comes first; what is shared out has to fit in beside it. What is switched off takes nothing from others.
  const byChance = ({ isChoice, ProChecked }: PromotionOutput) => (ProChecked ? 0 : 2) + (isChoice ? 1 : 0);
  const all = promotions.flatMap(({ ProOutputList }) => ProOutputList);
  for (const output of all.sort((a, b) => byChance(a) - byChance(b))) {
    const before = new Map(taken);
    limit(output);
    if (!output.ProChecked) taken = before;
  }
}
