/** An order as small as it can be, for tests of the keypad: the items of the van, and what is sold and given of them. */
import { html, type TemplateResult } from 'lit';
import { sumOf } from '../../base/arrays.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { sql } from '../../data/sql.ts';
import type { Item } from '../../data/tables/items.ts';
import { list, type RecordTap } from '../../kit/list.ts';
import { num } from '../../kit/number.ts';
import { UnitQuantity } from './UnitQuantity.ts';
import type { Answer, QuantityEntry } from './UnitQuantityConfig.ts';

export interface TestLine extends Item {
  VanQty: number;
  price: number;
  InvoiceItemQty: number;
  /** None as long as nobody has thought of one. */
  InvoiceBonusQty: number | null;
  InvoiceItemPriceUnit1: number | null;
  InvoiceItemPriceUnit2: number | null;
  invoiceItemSerial: QuantityEntry[];
  invoiceItemBatch: QuantityEntry[];
}

const LINES = sql<TestLine>`
  SELECT bfrdItem.*, PListSellPrice1 AS price, PListSellPrice1 AS InvoiceItemPriceUnit1,
    PListSellPrice2 AS InvoiceItemPriceUnit2, PListSellPrice3 AS InvoiceItemPriceUnit3, PLModeID,
    0 AS InvoiceItemQty, NULL AS InvoiceBonusQty,
    (SELECT SUM(OwnerItemQty) FROM bfrdOwnerItemQty WHERE ItemID = bfrdItem.ItemID) AS VanQty
  FROM bfrdItem
  LEFT JOIN bfrdPriceList ON bfrdPriceList.ItemID = bfrdItem.ItemID AND ClassID = 1
  ORDER BY SalesSequence`;
const SERIALS = sql<QuantityEntry, [item: number]>`
  SELECT ItemBatch, OwnerItemQty, 0 AS InvoiceItemQty FROM bfrdOwnerItemQty WHERE ItemID = ?`;
const BATCHES = sql<QuantityEntry, [item: number]>`
  SELECT BatchNumber, ExpiryDate, 0 AS InvoiceItemQty FROM bfrdItemBatch WHERE ItemID = ?`;

export class TestOrder extends ScreenController {
  readonly itemStore = this.data.createStore<TestLine>();

  readonly keypad = new UnitQuantity<TestLine>(this, {
    itemStore: this.itemStore,
    about: (line) => line.ItemNumber,
    fieldList: [
      {
        fieldName: 'InvoiceItemQty',
        fieldType: 'unitQty',
        title: ['Sold', 'المباع', 'Vendu'],
        focusUnitFieldName: 'DefaultSalesUnit',
        available: ({ VanQty, InvoiceBonusQty }) => VanQty - (InvoiceBonusQty ?? 0),
        confirm: this.confirmInvoiceItemQty,
        list: {
          feature: 'invoice',
          Serial: { get: this.loadSerials, confirm: this.confirmInvoiceItemQtySerial },
          Batch: { get: this.loadBatches, confirm: this.confirmInvoiceItemQtyBatch },
        },
      },
      {
        fieldName: 'InvoiceBonusQty',
        fieldType: 'unitQty',
        title: ['Bonus', 'المجاني', 'Gratuit'],
        confirm: this.confirmInvoiceBonusQty,
      },
      {
        fieldName: 'InvoiceItemPriceUnit',
        fieldType: 'unitPrice',
        title: ['Price', 'السعر', 'Prix'],
        confirm: this.confirmPrices,
      },
    ],
  });

  async initPanel(): Promise<void> {
    this.itemStore.load(await this.data.transaction((tx) => tx.getData(LINES)));
  }

  confirmInvoiceItemQty(line: TestLine, quantity: number): Answer {
    if (quantity > line.VanQty) return this.refuse('QtyOverVan', this.utils.unitText(line, line.VanQty));
    line.InvoiceItemQty = quantity;
    return true;
  }

  async confirmInvoiceBonusQty(line: TestLine, quantity: number): Promise<Answer> {
    if (!(await this.core.showConfirmMessage('workNotInApp'))) return false;
    line.InvoiceBonusQty = quantity;
    return true;
  }

  confirmPrices(line: TestLine, prices: (number | null)[]): Answer {
    for (const [unit, price] of prices.entries())
      Object.assign(line, { [`InvoiceItemPriceUnit${unit + 1}`]: price });
    return true;
  }

  async loadSerials(line: TestLine): Promise<void> {
    line.invoiceItemSerial ??= await this.data.transaction((tx) => tx.getData(SERIALS, line.ItemID));
  }

  async loadBatches(line: TestLine): Promise<void> {
    line.invoiceItemBatch ??= await this.data.transaction((tx) => tx.getData(BATCHES, line.ItemID));
  }

  confirmInvoiceItemQtySerial(line: TestLine, index: number, value: number): Answer {
    const { invoiceItemSerial: serials } = line;
    serials[index]!.InvoiceItemQty = value;
    line.InvoiceItemQty = serials.filter(({ InvoiceItemQty }) => InvoiceItemQty === 1).length;
    return true;
  }

  confirmInvoiceItemQtyBatch(line: TestLine, index: number, value: number): Answer {
    const { invoiceItemBatch: batches } = line;
    batches[index]!.InvoiceItemQty = value;
    line.InvoiceItemQty = sumOf(batches, ({ InvoiceItemQty }) => Number(InvoiceItemQty));
    return true;
  }

  async onItemListItemTap({ record }: RecordTap<TestLine>): Promise<void> {
    await this.keypad.show(record);
  }

  /** A scanned box is sold as well, whatever was typed for another item. */
  async readBarcode(scan: string): Promise<void> {
    const line = this.itemStore.find(({ ItemUnitBarcode2 }) => ItemUnitBarcode2 === scan);
    if (line && (await this.keypad.show(line))) line.InvoiceItemQty += line.ItemPackSize12 ?? 1;
  }

  titlebarTotal(): TemplateResult {
    const { allRows } = this.itemStore;
    return this.utils.money(sumOf(allRows, (line) => line.InvoiceItemQty * line.price));
  }
}

const testOrderView = (order: TestOrder): TemplateResult => html`
  <div class="body">
    ${list({
      store: order.itemStore,
      seek: order.keypad.seek,
      tap: order.onItemListItemTap,
      row: (line) => html`<button class="row ${line === order.keypad.itemRecord ? 'on' : ''}" key="item">
        <span class="name">${order.lan(line, 'ItemName')}</span>
        <span class="end">${num(order.utils.toUnitQty(line, line.InvoiceItemQty))}</span>
      </button>`,
    })}
  </div>
  <footer class="foot"><button class="btn main" key="next">${order.text('OK')}</button></footer>`;

export default screen({
  type: 'testorder',
  controller: TestOrder,
  view: testOrderView,
  titlebar: { title: ['Order', 'طلب', 'Commande'] },
});
