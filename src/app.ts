/**
 * The App: one property for each app-wide controller. They are created once and live until the app ends; screens and
 * controllers reach each other through them.
 */
import { ConversationsController } from './conversations/ConversationsController.ts';
import { CoreController } from './core/CoreController.ts';
import { MenuController } from './core/menu/MenuController.ts';
import { TolkaController } from './core/product/TolkaController.ts';
import { UtilsController } from './core/utils/UtilsController.ts';
import { DataController } from './data/DataController.ts';
import { DeviceController } from './data/device/DeviceController.ts';
import type { AppType } from './data/sync/deployment.ts';
import { SyncController } from './data/sync/SyncController.ts';
import { EInvoiceController } from './einvoice/EInvoiceController.ts';
import { SalesController } from './payments/SalesController.ts';
import type { Platform } from './platform/platform.ts';
import { PrintingController } from './printing/PrintingController.ts';
import { PromotionController } from './sales/promotions/PromotionController.ts';
import { VoucherController } from './sales/VoucherController.ts';
import { SurveyController } from './surveys/SurveyController.ts';
import { ActionController } from './visits/action/ActionController.ts';
import { CustomerController } from './visits/customer/CustomerController.ts';

export class App {
  readonly platform: Platform;

  /** The databases, and the device settings that are stored with them. */
  readonly data: DataController;
  /** The shell: screens, messages, texts, clock. */
  readonly core: CoreController;
  /** Business rules that all features share: the company's settings, the numbers of vouchers, the salesman's data. */
  readonly tolka: TolkaController;
  /** Formats that follow the company's settings. */
  readonly utils: UtilsController;
  readonly device: DeviceController;
  /** The company service. */
  readonly sync: SyncController;
  readonly menu: MenuController;
  /** The activity log. */
  readonly action: ActionController;
  /** Customers and their visits. */
  readonly customer: CustomerController;
  /** What sales ask of the company service: sessions, payments, e-invoices. */
  readonly sales: SalesController;
  /** Invoices for the tax authority. */
  readonly einvoice: EInvoiceController;
  /** Papers of all documents. */
  readonly printing: PrintingController;
  readonly promotion: PromotionController;
  /** Documents of sales that come along with others. */
  readonly vouchers: VoucherController;
  readonly survey: SurveyController;
  /** What people of the company write to each other. */
  readonly conversations: ConversationsController;

  constructor(platform: Platform, hhType: AppType = 'Tolka') {
    this.platform = platform;
    this.data = new DataController(this);
    this.core = new CoreController(this, hhType);
    this.tolka = new TolkaController(this);
    this.utils = new UtilsController(this);
    this.device = new DeviceController(this);
    this.sync = new SyncController(this);
    this.menu = new MenuController(this);
    this.action = new ActionController(this);
    this.customer = new CustomerController(this);
    this.sales = new SalesController(this);
    this.einvoice = new EInvoiceController(this);
    this.printing = new PrintingController(this);
    this.promotion = new PromotionController(this);
    this.vouchers = new VoucherController(this);
    this.survey = new SurveyController(this);
    this.conversations = new ConversationsController(this);
  }
}

/** The deployment says which of them this is. */
export type { AppType };
