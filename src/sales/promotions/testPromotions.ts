/** Promotions that a voucher has earned, for tests of what follows from them. */
import {
  EarnedPromotion,
  isChoice,
  type OutputItem,
  PromotionOutput,
  ProType,
} from './engine/EarnedPromotion.ts';
import type { OutputEntry } from './engine/evaluate.ts';
import type { Promotion } from './engine/promotion.ts';
import { NO_ENTRY } from './promised.ts';

const promotion: Promotion = {
  ProID: 1,
  ProGuid: '00000000-0000-0000-0000-000000000001',
  ProTemplateID: 1,
  ProJsonData: '{}',
  ProDescLan1: 'Summer offer',
  ProDescLan2: null,
  ProDescLan3: null,
  ProDescLan4: null,
};

/** One output for each of these entries. Of several items the salesman has to choose. */
export function earned(entries: Partial<OutputEntry>[], proData: Partial<Promotion> = {}): EarnedPromotion {
  const outputs = entries.map((fields) => {
    const entry = { ...NO_ENTRY, ...fields };
    const type = entry.Items.length > 1 ? ProType.ItemChoice : ProType.Items;
    const share = { ItemQty: entry.Quantity, ItemDiscount: entry.Discount };
    const items = entry.Items.map(
      (ItemID): OutputItem => ({
        ...none,
        ...(isChoice(type) ? {} : share),
        ItemID,
        BatchID: entry.Batchs[0] ?? 0,
      }),
    );
    return new PromotionOutput(type, [entry], items, { input: [], ratio: 1 });
  });
  return new EarnedPromotion({ ...promotion, ...proData }, outputs);
}

const none = { LoyaltyProgramID: 0, ItemQty: 0, ItemDiscount: 0 };
