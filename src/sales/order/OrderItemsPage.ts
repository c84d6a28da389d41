/** What the customer can order, as a list or as pictures. */
import type { TemplateResult } from 'lit';
import type { Titlebar } from '../../core/screens/screen.ts';
import { ItemTiles, switchTiles } from '../../documents/ItemTiles.ts';
import type { Line } from '../model/lines.ts';
import { itemActions } from '../voucher/itemActions.ts';
import { isOut, unitPrice } from '../voucher/list/lineView.ts';
import VoucherItemsPage from '../voucher/pages/ItemsPage.ts';
import type { VoucherAction } from '../voucher/VoucherPage.ts';
import { basketTitlebar } from './BasketPage.ts';
import { isFreeOrder } from './orderFields.ts';
import texts from './texts.ts';

/** The actions of the voucher screen that are about the items. */
const SHARED = ['Category', 'OrderBy', 'EarlierOnes', 'Reset'];

const showsTiles: VoucherAction = switchTiles(({ pages }) => (pages.items as OrderItemsPage).tiles);

export class OrderItemsPage extends VoucherItemsPage {
  readonly tiles = new ItemTiles<Line>(this.screen, {
    items: () => this.screen.itemList,
    tile: (line) => ({
      quantity: this.screen.utils.unitText(line, line.OrderTotalQty),
      about: unitPrice(this.screen, line),
      isOut: isOut(this.screen, line),
    }),
    tap: (line) => this.screen.keypad.show(line),
  });

  override titlebar(): Titlebar {
    const { voucher } = this.screen;
    const title = voucher.header.edited?.VouNumber ?? (isFreeOrder(voucher) ? texts.freeOrder : texts.order);
    return { title, ...basketTitlebar(this.screen) };
  }

  override get actions(): readonly VoucherAction[] {
    const shared = itemActions().filter(({ key }) => SHARED.includes(key));
    return [showsTiles, ...shared];
  }

  /** A scan on the quantity of an item goes to its unit; on the page of an item it shows another one there. */
  override async readBarcode(scan: string): Promise<void> {
    const { itemList, keypad, page, pages } = this.screen;
    const found = await itemList.scan(scan);
    if (!found) await itemList.refuseScan(scan);
    else if (page?.name === 'item' && !keypad.target) pages.item.showItem(found.item);
    else await keypad.showItemRecord(found.item, found.unit ?? 1);
  }

  override view(): TemplateResult {
    return this.tiles.view();
  }
}
