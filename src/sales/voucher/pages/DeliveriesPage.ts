/** Where deliveries begin: the orders that wait in the van, for the visited customer or, on the road, for all. */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString } from '../../../base/dates.ts';
import type { Text } from '../../../base/translations.ts';
import type { Titlebar } from '../../../core/screens/screen.ts';
import type { Customer } from '../../../data/tables/customers.ts';
import { icon } from '../../../kit/icon.ts';
import { type KeyTap, label } from '../../../kit/label.ts';
import { list, type RecordTap } from '../../../kit/list.ts';
import { code } from '../../../kit/number.ts';
import { blank } from '../../../kit/parts.ts';
import { codesOfKind } from '../../model/save/voucherDocuments.ts';
import { type WaitingOrder, waitingOrders } from '../../model/sources/ordersInVan.ts';
import { type FeatureCode, kindOf } from '../../model/voucherKinds.ts';
import { deliverOrder, mayDeliverHere, rejectOrder, sendBackOrder } from '../delivery/deliverOrder.ts';
import texts from '../delivery/texts.ts';
import { VoucherPage } from '../VoucherPage.ts';

declare global {
  interface VoucherPages {
    deliveries: DeliveriesPage;
  }
}

/**
 * The list, the title and the buttons are all drawn from what reload last stored, so whatever
 * changes the waiting orders has to be followed by a reload.
 */
export default class DeliveriesPage extends VoucherPage {
  orders: readonly WaitingOrder[] = [];
  /** Whether there are gifts where orders are listed, and orders where gifts are. */
  hasOthers = false;
  /** The visited customer; on the road there is none. */
  #customer: Customer | undefined;

  /**
   * Answers whether the voucher is a delivery, and for a delivery loads the orders before
   * answering, so that the page has its rows when it is first drawn.
   */
  async comesFirst(): Promise<boolean> {
    const { isDelivery } = this.#kind;
    if (isDelivery) await this.reload();
    return isDelivery;
  }

  async reload(): Promise<void> {
    const { app, core, customer, data, tolka } = this.screen;
    // With no visit under way this is 0, which waitingOrders gets as it is, and no customer is
    // looked up.
    const visited = core.getIntSetting('VisitCustomerID', 0);
    const others = kindOf(this.#others);
    // Everything is read in one transaction, so the list, the hint about the others and the
    // customer belong to the same state of the data.
    await data.transaction(async (tx) => {
      this.orders = await waitingOrders(app, tx, this.#kind, visited);
      // The others count only if at least one waits and the salesman has the right to make their
      // documents. The right is not looked up when none waits.
      this.hasOthers =
        (await waitingOrders(app, tx, others, visited)).length > 0 &&
        (await tolka.hasRight(tx, { makes: codesOfKind(others) }));
      // Cleared when there is no visit, because the rows and the subtitle take an undefined
      // customer to mean the road.
      this.#customer = visited ? await customer.getCustomer(tx, visited) : undefined;
    });
  }

  get #kind() {
    return kindOf(this.screen.featureCode);
  }

  /**
   * Swaps the two sides: from gifts it leads to 'Y', from orders to 'V'.
   */
  get #others(): FeatureCode {
    return this.#kind.isGiftDelivery ? 'Y' : 'V';
  }

  titlebar(): Titlebar {
    return {
      title: this.#kind.name,
      subtitle: this.#customer ? this.screen.lan(this.#customer, 'CustomerDesc') : '',
    };
  }

  // Handlers --------------------------------------------------------------------------------------------------------

  onGiftDeliveryLabelTap = async ({ key }: KeyTap): Promise<void> => {
    if (key === 'others') await this.#showOthers();
    // The list is read again only if fetchDocuments reports success. Otherwise the orders already
    // shown stay.
    if (key === 'Sync' && (await this.fetchDocuments(this.#customer))) await this.reload();
  };

  /** They are delivered on a screen of their own, which takes the place of this one. */
  async #showOthers(): Promise<void> {
    const { core } = this.screen;
    const code = `sales-invoice.{featureCode:'${this.#others}'}` as const;
    // The old panel has to be gone before the new one is added. The code above was made
    // beforehand, while this screen was still open.
    await core.removePanel(this.screen);
    await core.addPanel(code);
  }

  onGiftDeliveryListItemTap = async ({ key, record }: RecordTap<WaitingOrder>): Promise<void> => {
    const { screen } = this;
    // Stands before all three actions, so sending back and rejecting are refused under the same
    // conditions as delivering.
    if (!(await mayDeliverHere(screen, record))) return;
    // Any key but the two named ones delivers. The row itself and its deliver chip share the key
    // OrderGiftDeliveryItem and so do the same.
    if (key === 'sendBackOrder') await sendBackOrder(screen, record);
    else if (key === 'deleteGiftDeliveryOrder') await rejectOrder(screen, record);
    else await deliverOrder(screen, record);
  };

  // View ------------------------------------------------------------------------------------------------------------

  view(): TemplateResult {
    // Decides which button stands out. With no orders here but others waiting, it is the one that
    // leads to them; with none at all, it is Sync; with 3 orders listed, neither, and the others
    // are not offered.
    const leadsOn = this.orders.length === 0 && this.hasOthers;
    const hint = leadsOn ? texts.othersWaiting : texts.noneWaitingHint;
    return html`
      <div class="body">
        ${list({
          rows: this.orders,
          row: (order) => this.#row(order),
          key: ({ OrderID }) => OrderID,
          tap: this.onGiftDeliveryListItemTap,
          blank: blank('box', this.text(texts.noneWaiting), this.text(hint)),
        })}
      </div>
      <footer class="foot" ${label({ tap: this.onGiftDeliveryLabelTap })}>
        <div class="acts">
          ${leadsOn ? nothing : html`<div class="figure"><span>${this.text(texts.orders)}</span><b>${this.orders.length}</b></div>`}
          <button class="btn ${this.orders.length > 0 || leadsOn ? '' : 'main'}" key="Sync">${icon('sync')}${this.text(texts.fetch)}</button>
          ${leadsOn ? html`<button class="btn main" key="others">${this.text(texts.others)}</button>` : nothing}
        </div>
      </footer>`;
  }

  #row(order: WaitingOrder): TemplateResult {
    const { utils } = this.screen;
    const { IsCashOnDelivery, ItemCount, OrderDate, OrderNumber, OrderTotalVal } = order;
    // During a visit the title already names the customer, so a row leads with the order number
    // and shows the date below. On the road it leads with the customer and puts the number below.
    const isVisiting = this.#customer !== undefined;
    const number = code(OrderNumber);
    const payment = this.text(IsCashOnDelivery ? texts.inCash : texts.onCredit);
    // The spoken label adds the order number, since the same three texts are repeated in every
    // row.
    const chip = (key: string, text: Text, look = '') =>
      html`<button class="chip ${look}" key=${key} aria-label=${`${this.text(text)}: ${OrderNumber}`}>${this.text(text)}</button>`;
    return html`<div>
      <button class="row" key="OrderGiftDeliveryItem">
        <span class="name">${isVisiting ? number : this.screen.lan(order, 'CustomerDesc')}</span>
        <span class="end">${utils.money(OrderTotalVal)}</span>
        <span class="meta">
          <span>${isVisiting ? toDMYString(OrderDate) : number}</span>
          <span>${this.text('itemCount', ItemCount)}${this.#kind.isGiftDelivery ? nothing : ` · ${payment}`}</span>
        </span>
      </button>
      <div class="chips">
        ${chip('deleteGiftDeliveryOrder', texts.reject, 'apart')}
        ${chip('sendBackOrder', texts.sendBack)}
        ${chip('OrderGiftDeliveryItem', texts.deliver, 'main')}
      </div>
    </div>`;
  }
}
