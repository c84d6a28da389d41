/**
 * What a voucher has earned: promotions, what each of them grants, and how much of that goes to which item. This tree is the
 * only place that holds it. Sums, and what the lines of the voucher get by promotions, are added up from it when they are read.
 */
import { sumOf } from '../../../base/arrays.ts';
import { exact } from '../../../core/utils/numbers.ts';
import type { ItemBatch } from '../../../data/tables/stock.ts';
import type { InputEntry, OutputEntry, Result } from './evaluate.ts';
import type { Promotion } from './promotion.ts';

export const ProType = { Items: 1, ItemChoice: 2, Points: 3, Batches: 4, BatchChoice: 5 } as const;
export type ProType = (typeof ProType)[keyof typeof ProType];

/** Whether the salesman chooses the items of an output. */
export const isChoice = (type: ProType): boolean =>
  type === ProType.ItemChoice || type === ProType.BatchChoice;

/** What an output gives on one item, or in one loyalty programme. */
export interface OutputItem {
  /** 0 for points. */
  readonly ItemID: number;
  /** 0 unless a batch is named. */
  readonly BatchID: number;
  readonly batchData?: ItemBatch;
  /** 0 unless these are points. */
  readonly LoyaltyProgramID: number;
  /** The full share of the item. There is none where the salesman chooses among several. */
  readonly ProQty?: number;
  readonly ProDiscount?: number;
  /** What the item gets now. */
  readonly ItemQty: number;
  readonly ItemDiscount: number;
  /** The item that its discount comes off, where the customer keeps this one. */
  readonly PaidByItemID?: number;
  /** Pieces of what is sold by weight, where somebody has counted them. */
  readonly ItemCWProQty?: number;
}

/** What the salesman decides about an output. */
export interface OutputChoice {
  ProChecked: boolean;
  /** What has to be given out, where less may be given than was earned. */
  RequiredProQty: number;
  RequiredProDiscount: number;
  promotionItemList: readonly OutputItem[];
}

/** What a promotion grants: fixed goods and discounts, a quantity to choose among several items, or points. */
export class PromotionOutput implements OutputChoice {
  readonly ProType: ProType;
  /** What was earned, however much of its discount fits in beside the others. */
  readonly earned: { readonly output: readonly OutputEntry[]; readonly items: readonly OutputItem[] };
  output: readonly OutputEntry[];
  /** What it was earned by, and how many times. */
  readonly input: readonly InputEntry[];
  readonly ratio: number;
  parentData!: EarnedPromotion;

  ProChecked = true;
  RequiredProQty: number;
  RequiredProDiscount: number;
  promotionItemList: readonly OutputItem[];

  constructor(
    type: ProType,
    output: readonly OutputEntry[],
    items: readonly OutputItem[],
    earned: { input: readonly InputEntry[]; ratio: number },
  ) {
    this.ProType = type;
    this.earned = { output, items };
    this.output = output;
    this.promotionItemList = items;
    this.input = earned.input;
    this.ratio = earned.ratio;
    this.RequiredProQty = this.ProQty;
    this.RequiredProDiscount = this.ProDiscount;
  }

  #fitted: string | undefined;
  /** Cuts the discount down to what can be given of it. What the salesman has decided holds as long as that stays the same. */
  fit(discount: number, items: readonly OutputItem[]): void {
    const fitted = JSON.stringify([discount, this.isChoice || items]);
    if (fitted === this.#fitted) return;
    this.#fitted = fitted;
    this.output = this.earned.output.map((entry, index) => ({
      ...entry,
      Discount: index === 0 ? discount : 0,
    }));
    this.promotionItemList = items;
    this.RequiredProQty = this.ProQty;
    this.RequiredProDiscount = this.ProDiscount;
  }

  get isChoice(): boolean {
    return isChoice(this.ProType);
  }
  get earnedDiscount(): number {
    return sum(this.earned.output, ({ Discount }) => Discount);
  }
  get ProQty(): number {
    return sum(this.output, ({ Quantity }) => Quantity);
  }
  get ProDiscount(): number {
    return sum(this.output, ({ Discount }) => Discount);
  }
  get EnteredProQty(): number {
    return sum(this.promotionItemList, ({ ItemQty }) => ItemQty);
  }
  get EnteredProDiscount(): number {
    return sum(this.promotionItemList, ({ ItemDiscount }) => ItemDiscount);
  }
  /** What has still to be given out; below 0 when it is too much. */
  get leftQty(): number {
    return exact(this.RequiredProQty - this.EnteredProQty);
  }
  get leftDiscount(): number {
    return exact(this.RequiredProDiscount - this.EnteredProDiscount);
  }
  get isFilled(): boolean {
    return this.leftQty === 0 && this.leftDiscount === 0;
  }
}

export class EarnedPromotion {
  readonly proData: Promotion;
  readonly ProOutputList: readonly PromotionOutput[];

  constructor(proData: Promotion, outputs: readonly PromotionOutput[]) {
    this.proData = proData;
    this.ProOutputList = outputs;
    for (const output of outputs) output.parentData = this;
  }

  get ProChecked(): boolean {
    return this.ProOutputList.every(({ ProChecked }) => ProChecked);
  }
  get ProQty(): number {
    return sum(this.ProOutputList, ({ ProQty }) => ProQty);
  }
  get ProDiscount(): number {
    return sum(this.ProOutputList, ({ ProDiscount }) => ProDiscount);
  }
  get RequiredProQty(): number {
    return sum(this.ProOutputList, ({ RequiredProQty }) => RequiredProQty);
  }
  get RequiredProDiscount(): number {
    return sum(this.ProOutputList, ({ RequiredProDiscount }) => RequiredProDiscount);
  }
  get EnteredProQty(): number {
    return sum(this.ProOutputList, ({ EnteredProQty }) => EnteredProQty);
  }
  get EnteredProDiscount(): number {
    return sum(this.ProOutputList, ({ EnteredProDiscount }) => EnteredProDiscount);
  }
}

const sum = <Of>(list: readonly Of[], amount: (one: Of) => number): number => exact(sumOf(list, amount));

/** The outputs that count: those that nobody has switched off. */
export const outputsOf = (promotions: readonly EarnedPromotion[]): PromotionOutput[] =>
  promotions.flatMap(({ ProOutputList }) => ProOutputList).filter(({ ProChecked }) => ProChecked);

interface Completion {
  /** The first promotion of which something is not given out as required. */
  unfilled: EarnedPromotion | undefined;
  /** All that was earned is given. */
  isComplete: boolean;
}

export function completionOf(promotions: readonly EarnedPromotion[]): Completion {
  const outputs = outputsOf(promotions);
  const unfilled = outputs.find(({ isFilled }) => !isFilled);
  const isComplete = outputs.every(
    (output) => output.EnteredProQty === output.ProQty && output.EnteredProDiscount === output.ProDiscount,
  );
  return { unfilled: unfilled?.parentData, isComplete };
}

// From what a program has answered to the outputs that the salesman sees --------------------------------------------

type Batches = ReadonlyMap<number, ItemBatch>;

/** The outputs of a result. What can only be given in one way stands together; each choice is an output of its own. */
export function earnedBy(
  result: Result,
  batches: Batches,
  toMoney: (value: number) => number,
): EarnedPromotion {
  const { promotion, proInput: input, proRatio: ratio } = result;
  const groups: [ProType, OutputEntry[]][] = [];
  for (const answered of result.proOutput.flatMap(apart)) {
    const entry = { ...answered, Discount: toMoney(answered.Discount) };
    const type = typeOf(entry);
    const together = isChoice(type) ? undefined : groups.find(([known]) => known === type);
    if (together) together[1].push(entry);
    else groups.push([type, [entry]]);
  }
  const outputs = groups.map(([type, entries]) => {
    const items = entries.flatMap((entry) => itemsOf(type, entry, batches));
    return new PromotionOutput(type, entries, items, { input, ratio });
  });
  // It begins switched off only where the salesman can switch it on.
  const isOffered = promotion.ProIsApplicableByDefault === 0 && promotion.ProAllowDisablePromotion;
  for (const output of outputs) output.ProChecked = !isOffered;
  return new EarnedPromotion(promotion, outputs);
}

/** The choices of an entry: which items are free and which are cheaper are two. */
function apart(entry: OutputEntry): OutputEntry[] {
  const isBoth = isChoice(typeOf(entry)) && entry.Quantity > 0 && entry.Discount > 0;
  return isBoth
    ? [
        { ...entry, Discount: 0 },
        { ...entry, Quantity: 0 },
      ]
    : [entry];
}

function typeOf({ Items, Batchs, LoyaltyProgramID }: OutputEntry): ProType {
  if (LoyaltyProgramID) return ProType.Points;
  if (Batchs.length > 0) return Batchs.length === 1 ? ProType.Batches : ProType.BatchChoice;
  return Items.length > 1 ? ProType.ItemChoice : ProType.Items;
}

const NOTHING: OutputItem = { ItemID: 0, BatchID: 0, LoyaltyProgramID: 0, ItemQty: 0, ItemDiscount: 0 };

/** What each item gets at first: of a fixed output its full share, of a choice nothing yet. */
function itemsOf(type: ProType, entry: OutputEntry, batches: Batches): OutputItem[] {
  const { Items, Batchs, LoyaltyProgramID, Quantity, Discount } = entry;
  const full = { ProQty: Quantity, ProDiscount: Discount, ItemQty: Quantity, ItemDiscount: Discount };
  const ofBatch = (BatchID: number) => {
    const batchData = batches.get(BatchID);
    return { ...NOTHING, ItemID: batchData?.ItemID ?? 0, BatchID, ...(batchData && { batchData }) };
  };
  if (type === ProType.ItemChoice) return Items.map((ItemID) => ({ ...NOTHING, ItemID }));
  if (type === ProType.BatchChoice) return Batchs.map(ofBatch);
  if (type === ProType.Batches) return [{ ...ofBatch(Batchs[0]!), ...full }];
  if (type === ProType.Points) return [{ ...NOTHING, LoyaltyProgramID, ...full }];
  return [{ ...NOTHING, ItemID: Items[0] ?? 0, ...full }];
}
