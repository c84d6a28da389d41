/** What waits in the van for a customer: order by order, or all of it item by item. It only shows. */
import { html, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import { texts as textsOf } from '../../base/translations.ts';
import { IS_WAITING, STOCK_REQUEST } from '../../core/product/waitingOrders.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { sql } from '../../data/sql.ts';
import type { DeliveryLine } from '../../data/tables/deliveries.ts';
import type { Item } from '../../data/tables/items.ts';
import { icon } from '../../kit/icon.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { type ListGroup, list } from '../../kit/list.ts';
import { code } from '../../kit/number.ts';
import { blank, fact, initials, tabs } from '../../kit/parts.ts';

declare global {
  interface Screens {
    'sales-orderdeliverydetails': OrderDeliveryDetailsController;
  }
}

const texts = textsOf({
  title: ['Waiting orders', 'طلبيات بانتظار التسليم', 'Commandes en attente'],
  total: ['Total', 'الإجمالي', 'Total'],
  shown: ['Show by', 'عرض حسب', 'Afficher par'],
  byOrder: ['Orders', 'الطلبيات', 'Commandes'],
  byItem: ['Items', 'الأصناف', 'Articles'],
  nothing: ['Nothing is waiting', 'لا شيء بانتظار التسليم', 'Rien en attente'],
});

/** An item of an order that waits. */
type PendingItem = Item &
  Pick<DeliveryLine, 'OrderType' | 'OrderNumber' | 'OrderItemQty' | 'OrderItemCWQty'> & { OrderDate: string };

const orderOf = ({ OrderNumber, OrderType }: PendingItem): string => `${OrderType} ${OrderNumber}`;

/** What waits for a customer, gifts included: the goods that deliveries are filled with. An item may stand on an order several times. */
const PENDING = sql<PendingItem, [customerId: number]>`
  SELECT i.*, h.OrderType, h.OrderNumber, h.OrderDate, SUM(d.OrderItemQty + d.OrderItemBonusTotalQty) AS OrderItemQty,
    SUM(d.OrderItemCWQty + d.OrderItemBonusCustomCWQty) AS OrderItemCWQty
  FROM bfrdDeliveryHeader h
  JOIN bfrdDeliveryDetail d ON d.OrderType = h.OrderType AND d.OrderNumber = h.OrderNumber
  JOIN bfrdItem i ON i.ItemID = d.ItemID
  WHERE h.CustomerID = ? AND ${IS_WAITING}
    AND h.OrderType <> ${String(STOCK_REQUEST)}
  GROUP BY h.OrderType, h.OrderNumber, d.ItemID
  ORDER BY h.OrderDate, h.OrderNumber, MIN(d.Id)`;

interface PendingOrdersConfig {
  /** The visited customer, unless another one is named. */
  CustomerID?: number;
}

class OrderDeliveryDetailsController extends ScreenController<PendingOrdersConfig> {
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

  /** Of another customer. */
  refreshPanel(config: PendingOrdersConfig): Promise<void> {
    this.config = config;
    return this.initPanel(config);
  }

  /** A download may bring further orders. */
  onPanelChange(): Promise<void> {
    return this.initPanel(this.config);
  }

  onOrderDeliveryDetailsHeaderTap = ({ key }: KeyTap): void => {
    if (key === 'byOrder' || key === 'byItem') this.shown = key;
  };

  /** How much of an item waits. Goods by weight are counted. */
  quantityOf({ IsCWItem, OrderItemCWQty, OrderItemQty }: PendingItem): number {
    return IsCWItem ? OrderItemCWQty : OrderItemQty;
  }

  /** Cartons of one item and boxes of another are no common number. */
  unitsIn(items: readonly PendingItem[]): string {
    return this.utils.unitSumText(items, (item) => this.quantityOf(item), true);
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

function orderDeliveryDetailsView(pending: OrderDeliveryDetailsController): TemplateResult {
  const isByOrder = pending.shown === 'byOrder';
  const choices = (['byOrder', 'byItem'] as const).map((key) => ({ key, text: pending.text(texts[key]) }));
  const shared = {
    row: (item: PendingItem) => itemRow(pending, item),
    blank: blank('box', pending.text(texts.nothing)),
  };
  return html`
    <div ${label({ tap: pending.onOrderDeliveryDetailsHeaderTap })}>
      ${tabs(pending.text(texts.shown), pending.shown, choices)}
    </div>
    <div class="body">
      ${
        isByOrder
          ? list({
              ...shared,
              rows: pending.items,
              key: (item) => `${orderOf(item)} ${item.ItemID}`,
              groups: { by: orderOf, head: (group) => orderRow(pending, group) },
            })
          : list({ ...shared, rows: pending.totals, key: ({ ItemID }) => ItemID })
      }
    </div>
    <footer class="foot">
      <dl class="facts">${fact(pending.text(texts.total), html`<bdi>${pending.unitsIn(pending.items) || '0'}</bdi>`)}</dl>
    </footer>`;
}

const orderRow = (
  pending: OrderDeliveryDetailsController,
  { isOpen, rows }: ListGroup<PendingItem>,
): TemplateResult =>
  html`<button class="row" key="order" aria-expanded=${isOpen}>
    <span class="name">${code(rows[0]!.OrderNumber)}</span>${icon('next', 'end')}
    <span class="meta"><span>${toDMYString(rows[0]!.OrderDate)}</span><bdi>${pending.unitsIn(rows)}</bdi></span>
  </button>`;

function itemRow(pending: OrderDeliveryDetailsController, item: PendingItem): TemplateResult {
  const name = pending.lan(item, 'ItemName');
  return html`<div class="row">
    <span class="lead" aria-hidden="true">${initials(name)}</span>
    <span class="name">${name}</span>
    <span class="end">${pending.utils.unitCounts(item, pending.quantityOf(item), Boolean(item.IsCWItem))}</span>
    <span class="meta">${code(item.ItemNumber)}</span>
  </div>`;
}

export default screen({
  type: 'orderdeliverydetails',
  controller: OrderDeliveryDetailsController,
  view: orderDeliveryDetailsView,
  titlebar: { title: texts.title },
});
