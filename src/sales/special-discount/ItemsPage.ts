/** Discounts on items, each at the rate that the customer may get. */
import { sumOf } from '../../base/arrays.ts';
import { exact } from '../../core/utils/numbers.ts';
import type { CountedItem } from './CountedItem.ts';
import { GrantPage, type Refused } from './GrantPage.ts';
import { ItemQuantities } from './ItemQuantities.ts';
import type { Grant } from './rows.ts';

export class ItemsPage extends GrantPage {
  items: readonly CountedItem[] = [];
  readonly quantities = new ItemQuantities(this.screen, () => this.items);

  get ItemDiscTotal(): number {
    return exact(sumOf(this.items, ({ rateValue }) => rateValue));
  }
  get ItemMinInvVal(): number {
    return exact(sumOf(this.items, (item) => this.#minInvoiceOf(item)));
  }

  /** On an invoice of this value the discount stays within the share that the customer may get. */
  #minInvoiceOf = ({ rateValue }: CountedItem): number => {
    const { SpecialDiscountItemDiscountPer: share } = this.screen.customerSpecialDiscInfo;
    return share ? this.screen.utils.toMoney(rateValue / share) : 0;
  };

  get isModified(): boolean {
    return this.items.some(({ ItemQty }) => ItemQty > 0);
  }
  reset(): void {
    for (const item of this.items) item.ItemQty = 0;
  }
  nameOf(): string {
    return this.money(this.ItemDiscTotal);
  }
  grant(): Grant | Refused {
    return this.items.length === 0
      ? ['invalidConfirm']
      : { type: 3, items: this.items, minInvoiceOf: this.#minInvoiceOf };
  }
}
