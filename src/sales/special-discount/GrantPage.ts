/** A page of the special discounts. Each grants one kind of them. */
import type { Grant } from './rows.ts';
import type { SpecialDiscountController } from './SpecialDiscountController.ts';

/** For a keypad, which goes from row to row: what is listed now. */
export const listed = <Row>(rows: () => readonly Row[]): { readonly rows: readonly Row[] } => ({
  get rows() {
    return rows();
  },
});

export type Refused = readonly [message: string, ...params: string[]];

export abstract class GrantPage {
  readonly screen: SpecialDiscountController;

  constructor(screen: SpecialDiscountController) {
    this.screen = screen;
  }

  /** Something was entered that would be lost. */
  abstract get isModified(): boolean;
  abstract reset(): void;
  /** What is to be saved, or why it cannot be. */
  abstract grant(): Grant | Refused;
  /** The same in a few words. */
  abstract nameOf(): string;

  protected money(value: number): string {
    const { core, utils } = this.screen;
    return `${utils.moneyText(value)}\u00a0${core.getSetting('CurrencySymbol', '')}`;
  }
}
