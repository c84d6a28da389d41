/** What waits in the van for a customer: order by order, or all of it item by item. It only shows. */
import { sumOf } from '../../base/arrays.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { totalLoadQtyCalculation, totalSellQtyCalculation } from '../../core/utils/units.ts';
import type { KeyTap } from '../../kit/label.ts';
import { PENDING, type PendingItem } from './queries.ts';

export interface PendingOrdersConfig {
  /** The visited customer, unless another one is named. */
  CustomerID?: number;
}

/** The value of `ItemUnitUsedInTotalQTYCalculation` that counts the units in which vans are loaded. */
const LOADED = 1;

export class OrderDeliveryDetailsController extends ScreenController<PendingOrdersConfig> {
  items: readonly PendingItem[] = [];
  shown: 'byOrder' | 'byItem' = 'byOrder';

  async initPanel({ CustomerID }: PendingOrdersConfig): Promise<void> {
    const id = CustomerID ?? this.core.getIntSetting('VisitCustomerID', 0);
    await this.data.transaction(async (tx) => {
      const customer = await this.customer.getCustomer(tx, id);
      if (customer) {
        this.titlebar = { ...this.titlebar, subtitle: this.lan(customer, 'CustomerDesc') };
      }
      this.items = await tx.getData(PENDING, id);
    });
  }

  onOrderDeliveryDetailsHeaderTap = ({ key }: KeyTap): void => {
    if (key === 'byOrder' || key === 'byItem') this.shown = key;
  };

  /** Goods by weight are counted. */
  quantityOf({ IsCWItem, OrderItemCWQty, OrderItemQty }: PendingItem): number {
    return IsCWItem ? OrderItemCWQty : OrderItemQty;
  }

  /** In whole units: 2 cartons of one item and 3 boxes of another are 5. */
  unitsIn(items: readonly PendingItem[]): number {
    const isLoaded = this.tolka.getSetting('ItemUnitUsedInTotalQTYCalculation', LOADED) === LOADED;
    const count = isLoaded ? totalLoadQtyCalculation : totalSellQtyCalculation;
    return sumOf(items, (item) => count(item, this.quantityOf(item)));
  }

  /** One row for each item, with all that is ordered of it. */
  get totals(): PendingItem[] {
    const totals = new Map<number, PendingItem>();
    for (const item of this.items) {
      const known = totals.get(item.ItemID);
      totals.set(item.ItemID, {
        ...item,
        OrderItemQty: item.OrderItemQty + (known?.OrderItemQty ?? 0),
        OrderItemCWQty: item.OrderItemCWQty + (known?.OrderItemCWQty ?? 0),
      });
    }
    return [...totals.values()];
  }
}
