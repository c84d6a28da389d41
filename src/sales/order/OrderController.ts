/**
 * The order screen: a list or pictures of what the customer can order, a basket, and the way over his promotions to the summary. It is
 * the voucher screen with pages of its own, and with simpler rules for what is entered (`orderFields.ts`).
 */
import type { Right } from '../../core/product/privileges.ts';
import type { ScreenConfig, Titlebar } from '../../core/screens/screen.ts';
import { agree, type Check } from '../../ui/asking/agree.ts';
import type { Line } from '../model/lines.ts';
import { orderCodes } from '../model/saleTypes.ts';
import { HELD_BACK } from '../model/terms.ts';
import type { KeptVoucher } from '../model/Voucher.ts';
import { kindOf, type VoucherKind } from '../model/voucherKinds.ts';
import {
  FREE_ORDER,
  fillFrom,
  readEarlierOnes,
  readStoredOrder,
  type StoredOrder,
} from '../voucher/documents/storedOrder.ts';
import { type InvoiceConfig, InvoiceController, type Unsaved } from '../voucher/InvoiceController.ts';
import { lineKeypad } from '../voucher/lineKeypad.ts';
import { BasketPage } from './BasketPage.ts';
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

  get isFree(): boolean {
    return this.voucher.header.orderType === 'freeOrder';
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
    if (await this.forgetsSaved()) return this.refuse();
    const unsaved = this.runtime?.d.unsaved as Unsaved | undefined;
    const isEdit = OrderType !== undefined;
    const stored = isEdit && !unsaved ? await readStoredOrder(this.app, OrderType, OrderNumber) : undefined;
    if (isEdit && !unsaved && !stored) return this.refuse('VoucherNotEditable');

    this.keypad = lineKeypad(this, this.kind, {
      fieldList: orderFields(this),
      keys: () => (this.page?.name === 'item' ? [] : [{ key: 'ItemPage', text: this.text(texts.details) }]),
      onUnitQuantityTap: (_, line) => this.showItem(line),
    });
    if (unsaved) this.asker.restore(unsaved.approvals);
    const begun = unsaved?.voucher ?? stored?.kept ?? { header: { orderType: this.#orderType }, lines: [] };
    if (!(await this.load(begun))) return this.refuseUnknownCustomer();
    if (this.itemStore.totalCount === 0) return this.refuse('NoLoadedItems');
    const { CustomerID } = this.customerData;
    this.earlierOnes = await readEarlierOnes(this.app, this.kind, CustomerID);
    if (stored) await fillFrom(this, stored);
    else if (!this.voucher.header.edited && !(await agree([mayOrder, owesFewInvoices], this, this.asker))) {
      return this.refuse();
    }
    this.tellSince(unsaved);
    this.show('items');
    return true;
  }

  override async load(entered?: KeptVoucher): Promise<boolean> {
    if (!(await super.load(entered))) return false;
    const { onChange } = this.voucher;
    this.voucher.onChange = () => {
      onChange();
      this.#showCount();
    };
    return true;
  }

  /** Takes up an order that the company has not got yet, in place of what is on the screen. */
  override async edit(order: StoredOrder): Promise<void> {
    await super.edit(order);
    this.titlebar = { ...this.titlebar, ...this.pages.items.titlebar() };
  }

  // The title bar counts the lines of the basket --------------------------------------------------------------------

  get basketTitlebar(): Titlebar {
    return {
      option2: 'basket',
      icons: { basket: 'basket' },
      badges: { basket: this.voucher.totals.OrderCount || undefined },
    };
  }
  #showCount(): void {
    if (this.titlebar?.option2 === 'basket') this.titlebar = { ...this.titlebar, ...this.basketTitlebar };
  }

  override onTitlebarButtonTap(key: string): unknown {
    return key === 'basket' ? this.showBasket() : super.onTitlebarButtonTap(key);
  }

  // Pages -----------------------------------------------------------------------------------------------------------

  /** Opens the page about one item, or has it show another one. */
  showItem(line: Line): void {
    this.keypad.close();
    this.pages.item.line = line;
    if (this.page?.name !== 'item') this.show('item');
  }

  showProDetails(line: Line): void {
    this.pages.proDetails.line = line;
    this.show('proDetails');
  }

  /** Goes on to the basket, once what is being typed has been accepted: it belongs into it. */
  async showBasket(): Promise<void> {
    if (!(await this.keypad.leave())) return;
    this.keypad.close();
    await this.lead('basket');
  }

  /** On the way back from the promotions they are taken off the order: the next step calculates them anew. */
  override async onBackButtonTap(): Promise<boolean> {
    if (this.page?.name === 'orderPromotion') this.voucher.earn(undefined);
    const isLeaving = this.containerList.length === 0 && this.voucher.filled.length > 0;
    return isLeaving && (await this.core.showConfirmMessage('cancelOrder')) !== true;
  }

  /** A scan on the quantity of an item goes to its unit; where one item is shown, it shows another. */
  async readUnit(line: Line, unit: 1 | 2 | 3 | 4): Promise<void> {
    if (this.page?.name === 'item' && !this.keypad.target) this.showItem(line);
    else await this.keypad.showItemRecord(line, unit);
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
