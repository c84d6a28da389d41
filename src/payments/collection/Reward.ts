/** What a customer takes of one promotion that an invoice earns by being paid. */
export interface Reward {
  InvoiceType: number;
  InvoiceNumber: string;
  ProID: number;
  BonusSchemID: number | null;
  /** Money off this invoice; 0 where he takes none. */
  discount: number;
  bonus?: {
    /** The goods come from the van now, as a free invoice (9), or are ordered, as a free order (41). */
    VouTypeID: 9 | 41;
    items: readonly RewardItem[];
  };
}

export interface RewardItem {
  ItemID: number;
  /** In the smallest unit. */
  ItemQty: number;
  BonusSchemOptionID: number;
}
