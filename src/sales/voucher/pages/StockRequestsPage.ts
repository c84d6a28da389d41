/** The customer's requests for stock, which an invoice fulfils. */
import type { DocumentSave } from '../../../core/product/saveDocument.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
import { sql } from '../../../data/sql.ts';
import { DeliveryState } from '../../../data/tables/deliveries.ts';
import type { Item } from '../../../data/tables/items.ts';
import {
  fillFromStockRequests,
  readStockRequests,
  type StockRequest,
} from '../../model/sources/customerRequests.ts';
import { closeOrders } from '../../model/sources/ordersInVan.ts';
import { BulkAsker } from '../asking/BulkAsker.ts';
import { type RequestRules, RequestsPage, type ShownRequest } from '../requests/RequestsPage.ts';
import texts from '../requests/texts.ts';

declare global {
  interface VoucherPages {
    stockRequests: StockRequestsPage;
  }
}

/** Items by their ids in a JSON list, with what the van has of them. */
const ITEMS = sql<Item & { VanQty: number | null }, [itemIds: string]>`
  SELECT i.*, (SELECT SUM(OwnerItemQty) FROM bfrdOwnerItemQty q WHERE q.ItemID = i.ItemID) AS VanQty
  FROM bfrdItem i WHERE i.ItemID IN (SELECT value FROM json_each(?))`;

export default class StockRequestsPage extends RequestsPage<StockRequest> {
  readonly title = texts.stockRequests;
  readonly why = texts.whyStock;
  readonly rules: RequestRules = {
    opens: 'openCSRAfterInvoivce',
    without: { setting: 'allowOpenInvoiceWithoutStockRequest', approval: 'CSTMREQINV' },
    reject: {
      setting: 'allowCancelStockRequest',
      approval: 'CSREJECT',
      key: 'deleteInvoiceCustomerStockRequestOrder',
      question: 'CancelCSROrderConfirmation',
      nothingTicked: 'selectOrdersToCancel',
    },
    refreshKey: 'refreshCSR',
  };

  get isTaken(): boolean {
    return this.screen.voucher.kind.takesStockRequests;
  }
  get selected(): readonly string[] {
    return this.screen.voucher.header.SelectedInvoiceCSRArray;
  }

  shown(request: StockRequest): ShownRequest {
    const { OrderDate, OrderNumber, OrderTotalVal } = request;
    const about = this.screen.lan(request, 'OrderOwnerDesc');
    return { number: OrderNumber, date: OrderDate, about, value: OrderTotalVal };
  }

  read = readStockRequests;

  async fill(requests: readonly StockRequest[]): Promise<boolean> {
    const { core } = this.screen;
    const asker = new BulkAsker(this.screen);
    const { isFilled, short } = await fillFromStockRequests(this.screen, requests, asker);
    if (short.length > 0) {
      const items = await this.#read(short);
      await core.showMessage('StkRquestNotAvlble', [items.map((item) => this.#taken(item)).join('\n')]);
      if (!isFilled && items.some(({ VanQty }) => (VanQty ?? 0) > 0))
        await core.showMessage('StatusNotSellable');
    }
    await asker.tell();
    return isFilled;
  }

  #read(itemIds: readonly number[]) {
    return this.screen.data.transaction((tx) => tx.getData(ITEMS, JSON.stringify(itemIds)));
  }

  /** How much of an item the customer gets. */
  #taken(item: Item): string {
    const { utils, voucher } = this.screen;
    const quantity = voucher.line(item.ItemID)?.InvoiceItemQty ?? 0;
    return `${this.screen.lan(item, 'ItemName')}: ${utils.unitText(item, quantity) || '0'}`;
  }

  async reject(
    tx: Transaction,
    save: DocumentSave,
    requests: readonly StockRequest[],
  ): Promise<string | undefined> {
    const gone = await closeOrders(tx, requests, DeliveryState.rejected, save.madeBy.YearID);
    for (const { CustomerID, OrderDate, OrderNumber, OrderType } of requests) {
      const log = this.screen.action.onRejectDelivery(tx, CustomerID, OrderType, OrderNumber, OrderDate);
      await save.demand(log);
    }
    return gone;
  }
}
