/** The three editors are one. This table is all in which they differ. */
import type { Check } from '../../ui/asking/agree.ts';
import { ProType } from '../promotions/engine/EarnedPromotion.ts';
import {
  type GivenEntry,
  hasStock,
  isInShare,
  isLeftToChoose,
  isOnInvoice,
  isPriced,
  isWholeUnit,
} from './checks.ts';

export interface Editor {
  code: 'sales-promotionoptional' | 'sales-promotionnormal' | 'sales-promotionloyaltypoint';
  /** What a quantity has to meet. */
  checks: readonly Check<GivenEntry>[];
  /** Goods are counted in their units, points one by one. */
  counts: 'unitQty' | 'int';
  /** Each item has its own share, which can only be changed once less is asked of the output. */
  hasShares: boolean;
}

const choice: Editor = {
  code: 'sales-promotionoptional',
  checks: [isPriced, isLeftToChoose, isOnInvoice, hasStock, isWholeUnit],
  counts: 'unitQty',
  hasShares: false,
};
const shares: Editor = {
  code: 'sales-promotionnormal',
  checks: [isInShare, hasStock, isWholeUnit],
  counts: 'unitQty',
  hasShares: true,
};
const points: Editor = {
  code: 'sales-promotionloyaltypoint',
  checks: [isInShare],
  counts: 'int',
  hasShares: true,
};

export const editors: Record<ProType, Editor> = {
  [ProType.Items]: shares,
  [ProType.ItemChoice]: choice,
  [ProType.Points]: points,
  [ProType.Batches]: shares,
  [ProType.BatchChoice]: choice,
};
