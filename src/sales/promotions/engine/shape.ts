/** From what a program has answered to the outputs that the salesman sees. */
import type { ItemBatch } from '../../../data/tables/stock.ts';
import { EarnedPromotion, isChoice, type OutputItem, PromotionOutput, ProType } from './earned.ts';
import type { Result } from './evaluate.ts';
import type { OutputEntry } from './result.ts';

type Batches = ReadonlyMap<number, ItemBatch>;

/** What can only be given in one way stands together; each choice is an output of its own. */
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
  // What he cannot switch on by himself has to be there.
  const isOffered = promotion.ProIsApplicableByDefault === 0 && promotion.ProAllowDisablePromotion;
  for (const output of outputs) output.ProChecked = !isOffered;
  return new EarnedPromotion(promotion, outputs);
}

/** Who gets the goods and who the discount are two choices. */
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

/** Fixed outputs are given in full at once. Of a choice nothing is given yet. */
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
