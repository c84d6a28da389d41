/** An order as small as it can be, for tests of the keypad: the items of the van, and what is sold and given of them. */
import { html, type TemplateResult } from 'lit';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { sql } from '../../data/sql.ts';
import type { Item } from '../../data/tables/items.ts';
import { list, type RecordTap } from '../../kit/list.ts';
import { num } from '../../kit/number.ts';
import type { Answer } from './fields.ts';
import { UnitQuantity } from './UnitQuantity.ts';

export interface Line extends Item {
  InvoiceItemQty: number;
  InvoiceBonusQty: number | null;
  price: number;
}

const LINES = sql<Line>`
  SELECT bfrdItem.*, PListSellPrice1 AS price, 0 AS InvoiceItemQty, NULL AS InvoiceBonusQty,
    unit1.ItemUnitShort AS ItemUnit1Short, unit1.ItemUnitDescLan1 AS ItemUnit1DescLan1, unit1.ItemUnitDescLan2 AS ItemUnit1DescLan2,
    unit1.ItemUnitDescLan3 AS ItemUnit1DescLan3, unit2.ItemUnitDescLan1 AS ItemUnit2DescLan1,
    unit2.ItemUnitDescLan2 AS ItemUnit2DescLan2, unit2.ItemUnitDescLan3 AS ItemUnit2DescLan3,
    unit3.ItemUnitDescLan1 AS ItemUnit3DescLan1, unit3.ItemUnitDescLan2 AS ItemUnit3DescLan2,
    unit3.ItemUnitDescLan3 AS ItemUnit3DescLan3
  FROM bfrdItem
  LEFT JOIN bfrdPriceList ON bfrdPriceList.ItemID = bfrdItem.ItemID AND ClassID = 1
  LEFT JOIN bfrdItemUnit unit1 ON unit1.ItemUnitID = ItemUnitID1
  LEFT JOIN bfrdItemUnit unit2 ON unit2.ItemUnitID = ItemUnitID2
  LEFT JOIN bfrdItemUnit unit3 ON unit3.ItemUnitID = ItemUnitID3
  ORDER BY SalesSequence`;

export class TestOrder extends ScreenController {
  readonly itemStore = this.data.createStore<Line>();

  readonly keypad = new UnitQuantity<Line>(this, {
    itemStore: this.itemStore,
    about: (line) => `${line.ItemNumber}`,
    fieldList: [
      {
        fieldName: 'InvoiceItemQty',
        fieldType: 'unitQty',
        title: ['Sold', 'المباع', 'Vendu'],
        focusUnitFieldName: 'DefaultSalesUnit',
        confirm: this.confirmInvoiceItemQty,
        available: ({ VanQty, InvoiceBonusQty }) => VanQty - (InvoiceBonusQty ?? 0),
      },
      {
        fieldName: 'InvoiceBonusQty',
        fieldType: 'unitQty',
        title: ['Bonus', 'المجاني', 'Gratuit'],
        confirm: this.confirmInvoiceBonusQty,
      },
    ],
  });

  async initPanel(): Promise<void> {
    this.itemStore.load(await this.data.transaction((tx) => tx.getData(LINES)));
  }

  confirmInvoiceItemQty(line: Line, quantity: number): Answer {
    if (quantity > line.VanQty) return this.refuse('QtyOverVan');
    line.InvoiceItemQty = quantity;
    return true;
  }

  async confirmInvoiceBonusQty(line: Line, quantity: number): Promise<Answer> {
    if (!(await this.core.showConfirmMessage('workNotInApp'))) return false;
    line.InvoiceBonusQty = quantity;
    return true;
  }

  async onItemListItemTap({ record }: RecordTap<Line>): Promise<void> {
    await this.keypad.show(record);
  }

  /** A scanned box is sold as well, whatever was typed for another item. */
  async readBarcode(scan: string): Promise<void> {
    const line = this.itemStore.find(({ ItemUnitBarcode2 }) => ItemUnitBarcode2 === scan);
    if (line && (await this.keypad.show(line))) line.InvoiceItemQty += line.ItemPackSize12 ?? 1;
  }

  titlebarTotal(): TemplateResult {
    return this.utils.money(
      this.itemStore.allRows.reduce((sum, line) => sum + line.InvoiceItemQty * line.price, 0),
    );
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
  titlebar: { title: 'Order' },
});
