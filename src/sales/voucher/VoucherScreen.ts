/**
 * The screen of a voucher, as its pages and all steps see it: the open voucher, and what leads from one page to the next.
 * `InvoiceController` is that screen.
 */
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { ItemList } from '../../documents/ItemList.ts';
import type { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import type { CustomerContext } from '../model/customerContext.ts';
import type { Entry } from '../model/entries/lineEntry.ts';
import type { DiscountedPart, Header } from '../model/header.ts';
import type { Line } from '../model/lines.ts';
import type { ReferencedInvoice } from '../model/returns/soldBefore.ts';
import type { Stamp } from '../model/save/stamp.ts';
import type { KeptVoucher, Voucher } from '../model/Voucher.ts';
import type { FeatureCode, VoucherKind } from '../model/voucherKinds.ts';
import type { VoucherAsker } from './asking/VoucherAsker.ts';

declare global {
  /** Each page of the screen adds itself. */
  interface VoucherPages {}
}
export type PageName = keyof VoucherPages;

/** What the screen is opened with. */
export interface InvoiceConfig {
  featureCode?: string;
  /** 1 for an order that is taken ahead of the visit that brings it to an end. */
  isPreSalesOrder?: 0 | 1;
  /** 1: the customer asks to give goods back, and nothing comes back yet. */
  isReturnRequest?: 0 | 1;
  /** Whose voucher it is, where another customer is meant than the visited one. */
  CustomerID?: number;
  /** The saved order that is changed. */
  OrderType?: number;
  OrderNumber?: string;
  /** The invoice that goods come back from. */
  rfi?: ReferencedInvoice;
  /** 1 for a stock request outside a visit; the second one from the route list. */
  isOffSite?: 0 | 1;
  isOffSiteFlag?: 0 | 1;
  /** The customer's shop has just been looked at. With the latter the invoice holds goods of all sorts. */
  invoiceScreenShownAfterDist?: boolean;
  ignoreDistScreen?: boolean;
  normalInvoiceScreen?: boolean;
  /** What was found in the shop, or sold out, and is to be corrected. */
  DistributionNumber?: string;
  SalesOutNumber?: string;
}

/** A saved order that can still be changed. */
export interface EarlierOne {
  type: number;
  number: string;
  date: string;
  total: number;
}

/** A step that follows the save. It may answer what the user is told when all others have run. */
export type Follow = (screen: VoucherScreen, stamp: Stamp) => unknown;

export interface VoucherScreen extends ScreenController<InvoiceConfig> {
  /** The kind of voucher that it makes. */
  readonly kind: VoucherKind;
  voucher: Voucher;
  customerData: Customer;
  /** What is known of the customer besides his record. */
  context: CustomerContext;
  /** What was saved before for the customer, and can still be changed. */
  earlierOnes: readonly EarlierOne[];
  /** What is made after this distribution. */
  follower: FeatureCode | undefined;

  readonly itemList: ItemList<Line, VoucherScreen>;
  /** All lines, as the item list shows them. */
  readonly itemStore: VoucherScreen['itemList']['store'];
  keypad: UnitQuantity<Line>;
  readonly wholeDiscount: {
    /** Answers when the keypad is closed: whether the user has confirmed. */
    ask(part: DiscountedPart, field?: 'rate' | 'amount'): Promise<boolean>;
    /** What is being typed, as it would be entered. */
    readonly typed: Partial<Header> | undefined;
  };
  readonly asker: VoucherAsker;
  /** A value that was typed on a line, for the checks of its entry. */
  entry<Value>(line: Line, value: Value): Entry<Value>;

  readonly pages: VoucherPages;
  show(name: PageName): void;
  /** Shows a page: goes back to it where it is on the way already. */
  lead(name: PageName): Promise<void>;
  /** All steps of Next have passed. */
  arrive(): Promise<void>;
  /** Whether the way has led over this page, or stands there. */
  isOnWay(name: PageName): boolean;
  /** The voucher has become one of another kind: all pages on the way say so. */
  nameVoucher(): void;

  /** The save that is on its way; it ends whether the voucher is saved or not. */
  saving: Promise<void> | undefined;
  /** Ends when what is being entered just now is on the voucher: a save waits for it. */
  settled?(): Promise<unknown>;
  /** What follows the save, where this screen has steps of its own. */
  readonly following?: readonly Follow[];

  /** Begins with a voucher of its own, and takes up again what was entered before. */
  load(entered?: KeptVoucher): Promise<boolean>;
  /** False where he sells from the warehouse, and it has not answered. */
  readonly isStockKnown: boolean;
  /** An order that the company has not got yet takes the place of what is on the screen. False when the company has it. */
  editOrder(type: number, number: string): Promise<boolean>;
  /** Begins anew with the goods of this invoice. False when there are none. */
  returnFrom(rfi: ReferencedInvoice): Promise<boolean>;
  /** Reads anew what the voucher relies on. Answers what has changed for whoever has entered it. */
  renew(): Promise<string[] | undefined>;
  /** The customer is not in the data: the company has taken him out of use, or new data came without him. */
  refuseUnknownCustomer(customerId?: number): Promise<unknown>;
}
