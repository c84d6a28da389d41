/** Promotions that a customer earns by paying an open invoice, and the free goods that he can choose. */
import { bit, decimal, index, inLanguages, int, type Row, table, text, withDefault } from './table.ts';

/** One row for each promotion of an invoice; several where it gives the goods of several schemes. */
export const bfrdOutstandingInvPromotions = table('bfrdOutstandingInvPromotions', {
  InvoiceType: int,
  InvoiceNumber: text,
  ProID: int,
  ...inLanguages('ProDesc'),
  /** Within so many days of the invoice it has to be paid; nothing where that does not matter. */
  PayPeriod: int.null,

  GiveBonus: bit,
  BonusSchemID: int.null,
  /** How many free goods; -2 where that depends on which ones he takes. */
  BonusQty: decimal.null,

  /** Money off the invoice: so much for each unit, or a share of its price. He gets the larger amount. */
  GiveUnitDiscount: bit,
  UnitDiscountVal: decimal.null,
  GivePercentDiscount: bit,
  PercentDiscountVal: decimal.null,

  /** What the company proposes to take. */
  CheckedBonus: bit,
  CheckedDiscount: bit,

  /** A receipt of this device has it: above 0 he cannot have it again. */
  Taken: withDefault(int, '0'),
});
export type InvoicePromotion = Row<typeof bfrdOutstandingInvPromotions>;

/** The free goods of a scheme. He chooses one group, and gets all of its options. */
export const bfrdProBonusSchemOption = table('bfrdProBonusSchemOption', {
  BonusSchemID: int,
  BonusSchemOptionID: int,
  BonusSchemOptionLabel: text.null,
  BonusSchemOptionGroup: text,
  /** For each time that the promotion was earned. */
  BonusSchemOptionQuantity: decimal,
  /** It may be made up of several items. */
  CanMixItems: bit,
});
export type BonusSchemeOption = Row<typeof bfrdProBonusSchemOption>;

/** The items that an option can be made up of. */
export const bfrdProBonusSchemOptionItem = table('bfrdProBonusSchemOptionItem', {
  BonusSchemID: int,
  BonusSchemOptionID: int,
  ItemID: int,
});

export const indexes = [index(bfrdOutstandingInvPromotions, 'InvoiceNumber')];
