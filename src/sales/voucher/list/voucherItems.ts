/** The item list of a voucher: which lines it offers, what it tells of them, and how they are found. */
import { html, nothing } from 'lit';
import { ItemList, ORDER_OF_SALE } from '../../../documents/ItemList.ts';
import { icon } from '../../../kit/icon.ts';
import { isFilled } from '../../model/EnteredLines.ts';
import type { Line } from '../../model/lines.ts';
import { findItems, isSearched, linesOfBarcode } from '../../model/offerItems.ts';
import { returnableQty } from '../../model/returns/soldBefore.ts';
import { foundTick } from '../distribution/foundList.ts';
import { openLine } from '../openLine.ts';
import { showStock } from '../stock/orderable.ts';
import texts from '../texts.ts';
import type { VoucherScreen } from '../VoucherScreen.ts';
import { ordersOf } from './lineOrders.ts';
import {
  isOut,
  lastSalesView,
  orderedView,
  priceView,
  promotedView,
  quantityView,
  sumName,
  totalView,
} from './lineView.ts';
import { offersOf } from './offeredLines.ts';

export type VoucherItems = ItemList<Line, VoucherScreen>;

/**
 * What depends on the voucher is read from `screen` when the list calls for it, so a voucher, kind
 * or keypad that is replaced later is picked up without building the list anew. Copying
 * `screen.voucher` into a constant out here would leave the list on the old one.
 */
export const voucherItems = (screen: VoucherScreen): VoucherItems =>
  new ItemList(screen, {
    all: () => screen.voucher.lines,
    isEntered: isFilled,
    entered: () => screen.voucher.filled,
    keypad: () => screen.keypad,
    search: {
      isOn: () => isSearched(screen.app, screen.voucher.kind),
      // The voucher is taken before the wait: the stock goes to the one the search began with,
      // even if the screen holds another when the answer comes. `showStock` has run before the
      // list gets the lines.
      async find(text) {
        const { voucher } = screen;
        const lines = await findItems(screen, text);
        showStock(voucher, lines);
        return lines;
      },
      withCode: (code) => linesOfBarcode(screen, code),
    },
    filters: () => offersOf(screen),
    orders: () => ordersOf(screen.voucher.kind),
    firstOrder: ORDER_OF_SALE,
    // What the customer has brought stands above what he may take in its place.
    isFirst: ({ rfi }) => rfi !== undefined && returnableQty(rfi) > 0,
    // As a getter this looks at `isInShop` when `tick` is read, not when the list is built.
    // Outside the shop there is no tick.
    get tick() {
      return screen.kind.isInShop ? foundTick(screen) : undefined;
    },
    // Not simply the keypad: by the origin of the voucher, `openLine` may ask to change it first,
    // let places be chosen, or just show a message.
    open: (line) => openLine(screen, line),
    hold: (line) => screen.pages.singleItem.showItem(line),
    row: (line) => ({
      // What is ticked has its sign already.
      quantity:
        screen.kind.isInShop && line.DistributionTotalQty === 0 ? nothing : quantityView(screen, line),
      sign: promotedView(screen, line),
      about: priceView(screen, line),
      stock: screen.pages.items.scanned.has(line)
        ? html`<span class="state">${icon('check')}<span class="spoken">${screen.text(texts.isScanned)}</span></span>`
        : orderedView(screen, line),
      isOut: isOut(screen, line),
      below: lastSalesView(screen, line),
    }),
    figure: () => [sumName(screen), totalView(screen)],
    next: () => screen.pages.items.next(),
    actions: () => screen.pages.items.actions,
    totals: () => {
      // Sold less returned: 10 sold and 3 returned give a `TotalQty` of 7, and returns alone give
      // a negative one.
      const { InvoiceItemQty, NumberOfItems, ReturnItemQty, TotaLValue } = screen.voucher.totals;
      return { TotalQty: InvoiceItemQty - ReturnItemQty, NumberOfItems, TotaLValue };
    },
  });
