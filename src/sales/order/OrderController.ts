/**
 * The order screen: a list or pictures of what the customer can order, a basket, and the way over his promotions to the summary. It is
 * the voucher screen with pages of its own, and with simpler rules for what is entered (`orderFields.ts`).
 */
import type { Right } from '../../core/product/privileges.ts';
import { HELD_BACK } from '../../core/product/restrictions.ts';
import type { ScreenConfig } from '../../core/screens/screen.ts';
import { agree, type Check } from '../../ui/asking/agree.ts';
import { orderCodes } from '../model/saleTypes.ts';
import type { KeptVoucher } from '../model/Voucher.ts';
import { kindOf, type VoucherKind } from '../model/voucherKinds.ts';
import {
  FREE_ORDER,
  fillFrom,
  readEarlierOnes,
  readStoredOrder,
  type StoredOrder,
} from '../voucher/documents/storedOrder.ts';
import { InvoiceController } from '../voucher/InvoiceController.ts';
import { lineKeypad } from '../voucher/lineKeypad.ts';
import type { InvoiceConfig } from '../voucher/VoucherScreen.ts';
import { BasketPage, basketTitlebar } from './BasketPage.ts';
import { OrderItemPage, ProDetailsPage } from './OrderItemPage.ts';
import { OrderItemsPage } from './OrderItemsPage.ts';
import { OrderPromotionPage } from './OrderPromotionPage.ts';
import { OrderSummaryPage } from './OrderSummaryPage.ts';
import { orderFields } from './orderFields.ts';
import texts from './texts.ts';

interface OrderConfig extends InvoiceConfig {
  isFree?: boolean;
  /** An order that is to be changed. */
  OrderType?: number;
  OrderNumber?: string;
}

type OrderPages = Omit<VoucherPages, 'items'> & { items: OrderItemsPage };

export class OrderController extends InvoiceController {
  declare config: OrderConfig & ScreenConfig;
  declare readonly pages: OrderPages;

  override get kind(): VoucherKind {
    return kindOf('QO');
  }
  protected override createPages(): OrderPages {
    return {
      ...super.createPages(),
      items: new OrderItemsPage(this),
      item: new OrderItemPage(this),
      proDetails: new ProDetailsPage(this),
      basket: new BasketPage(this),
      orderPromotion: new OrderPromotionPage(this, 'Order'),
      summary: new OrderSummaryPage(this),
    };
  }

  // Opening ---------------------------------------------------------------------------------------------------------

  get #orderType(): 'freeOrder' | 'normalOrder' {
    const { isFree, OrderType } = this.config;
    return isFree || OrderType === FREE_ORDER ? 'freeOrder' : 'normalOrder';
  }

  override right(): Right {
    const codes = [orderCodes[this.#orderType]];
    return this.config.OrderType === undefined ? { makes: codes } : { changes: codes };
  }

  override async initPanel({ OrderNumber = '', OrderType }: OrderConfig): Promise<unknown> {
    const unsaved = this.unsaved.takeUp();
    if (await this.forgetsSaved(unsaved?.voucher)) return this.refuse();
    const isEdit = OrderType !== undefined;
    const stored = isEdit && !unsaved ? await readStoredOrder(this.app, OrderType, OrderNumber) : undefined;
    if (isEdit && !unsaved && !stored) return this.refuse('VoucherNotEditable');

    this.keypad = lineKeypad(this, this.kind, {
      fieldList: orderFields(this),
      keys: () => (this.page?.name === 'item' ? [] : [{ key: 'ItemPage', text: this.text(texts.details) }]),
      onUnitQuantityTap: (_, line) => this.pages.item.showItem(line),
    });
    const begun = unsaved?.voucher ?? stored?.kept ?? { header: { orderType: this.#orderType }, lines: [] };
    if (!(await this.load(begun))) return this.refuseUnknownCustomer();
    if (this.itemStore.totalCount === 0) return this.refuse('NoLoadedItems');
    const { CustomerID } = this.customerData;
    this.earlierOnes = await readEarlierOnes(this.app, this.kind, CustomerID);
    if (stored) await fillFrom(this, stored);
    else if (!this.voucher.header.edited && !(await agree([mayOrder, owesFewInvoices], this, this.asker))) {
      return this.refuse();
    }
    this.tellSince(unsaved?.seen);
    this.show('items');
    return true;
  }

  override async load(entered?: KeptVoucher): Promise<boolean> {
    if (!(await super.load(entered))) return false;
    const { onChange } = this.voucher;
    this.voucher.onChange = () => {
      onChange();
      // The title bar counts the lines of the basket.
      if (this.titlebar?.option2 === 'basket') this.titlebar = { ...this.titlebar, ...basketTitlebar(this) };
    };
    return true;
  }

  /** Takes up an order that the company has not got yet, in place of what is on the screen. */
  override async edit(order: StoredOrder): Promise<void> {
    await super.edit(order);
    this.titlebar = { ...this.titlebar, ...this.pages.items.titlebar() };
  }

  override onTitlebarButtonTap(key: string): unknown {
    return key === 'basket' ? this.pages.basket.showBasket() : super.onTitlebarButtonTap(key);
  }

  /** On the way back from the promotions they are taken off the order: the next step calculates them anew. */
  override async onBackButtonTap(): Promise<boolean> {
    if (this.page?.name === 'orderPromotion') this.voucher.earn(undefined);
    return super.onBackButtonTap();
  }
}

/** Customers who may not order at present need a word from the supervisor before a new order begins. */
const mayOrder: Check<OrderController> = ({ voucher }) =>
  voucher.terms.restrictions.some((one) => one.RestrictionOrderTaking === HELD_BACK)
    ? { message: 'CustomerRestrictionOrder', approval: 'ALLOWORDER', covers: 'all' }
    : undefined;

/** From this value of `AllowExceedOutStandingCountLimit` on, open invoices hold nobody up. */
const ALLOWED = 2;

/** Customers who have too many open invoices need one too. */
const owesFewInvoices: Check<OrderController> = ({ context, tolka }) => {
  const { mostOpen, open } = context;
  const isChecked = tolka.getSetting('AllowExceedOutStandingCountLimit', ALLOWED) < ALLOWED;
  return isChecked && mostOpen !== null && open.length >= mostOpen
    ? {
        message: 'EXDOUTSTANDINVOrder',
        params: [open.length],
        approval: 'EXDOUTSTANDINV',
        covers: 'all',
      }
    : undefined;
};
