/**
 * The business rules that all features share (`this.tolka`): the company's settings, the numbers of vouchers, and who
 * and where the salesman is. One line for each thing it offers; the modules beside this file hold how it is done.
 */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { zatcaSetting } from '../../data/sync/queries.ts';
import type { SmartKpi } from '../../data/tables/dashboard.ts';
import type { ZatcaSetting } from '../../data/tables/einvoice.ts';
import type { ItemUnit } from '../../data/tables/items.ts';
import type { Setting, SystemColor } from '../../data/tables/settings.ts';
import type { DatePickerConfig } from '../../ui/date-picker/DatePickerController.ts';
import type { OptionsConfig } from '../../ui/options/OptionsController.ts';
import type { Messages } from '../messages/Messages.ts';
import * as numbering from '../numbering/numbering.ts';
import type { DialogConfig } from '../screens/ScreenStack.ts';
import { toInt } from '../utils/numbers.ts';
import {
  backgroundColorList,
  getHexColor,
  inFormOf,
  mainColorOf,
  type ServerValue,
  typedValue,
} from './companySettings.ts';
import { DateGuard } from './DateGuard.ts';
import * as daysOff from './daysOff.ts';
import { type HeldInvoice, readHeldInvoices } from './heldInvoices.ts';
import { getSettlementVouchersData } from './heldMoney.ts';
import type { DocumentName } from './posting.ts';
import type { PricedItem, PricePrefix, TaxGroup } from './pricing.ts';
import * as pricing from './pricing.ts';
import { dueAtOnce, hasRight, havePrivilegeVou, type Right, type VoucherPlace } from './privileges.ts';
import {
  CASH_ON_HAND,
  COMPANY,
  CURRENCY,
  CUSTOMER_SETTINGS,
  HH_USER,
  HOLIDAYS,
  ITEM_UNITS,
  LOB_COMPANY,
  OPEN_WORKING_DAY,
  OWNER,
  OWNER_LOB_ZATCA,
  OWNER_PRINTER,
  SETTINGS,
  SMART_KPIS,
  SYSTEM_COLORS,
} from './queries.ts';
import * as routeAndVan from './routeAndVan.ts';
import { type DocumentSave, saveDocument } from './saveDocument.ts';
import { moveVanStock, type StockMove } from './vanStock.ts';
import { countWaitingWork } from './waitingWork.ts';
import * as workingDay from './workingDay.ts';

// biome-ignore format: one line for each thing that the rules offer
export class TolkaController {
  // What a user may do with a kind of voucher; a privilege is the sum of these.
  readonly VouPrivilegNew = 1;
  readonly VouPrivilegView = 2;
  readonly VouPrivilegEdit = 4;
  readonly VouPrivilegCancel = 8;
  readonly VouPrivilegPrint = 16;
  readonly VouPrivilegPrintDraft = 32;

  readonly AlertLoggingLevel = 1;
  readonly CriticalLoggingLevel = 2;
  readonly ErrorLoggingLevel = 4;
  readonly WarningLoggingLevel = 8;
  readonly InformationLoggingLevel = 16;
  readonly DebugLoggingLevel = 32;

  // Owner types, for `isOwnerType`: van salesman, order taker, warehouse keeper, supervisor, merchandiser, store
  // supervisor, store warehouse keeper, point-of-sale cashier, surveyor, access-card administrator.
  readonly VS = 1;
  readonly OT = 2;
  readonly WM = 3;
  readonly SV = 4;
  readonly MERCH = 5;
  readonly KyStoreSP = 6;
  readonly KyStoreWHS = 7;
  readonly POS = 8;
  readonly SV_SERVAY = 9;
  readonly AC_Admin = 10;
  /** The codes of the owner types by their numbers. */
  readonly ownerTypeCode: Readonly<Record<number, string>> = {
    1: 'VS', 2: 'OT', 3: 'WM', 4: 'SV', 5: 'MERCH',
    6: 'KyStoreSP', 7: 'KyStoreWHS', 8: 'POS', 9: 'VS_SERVAY', 10: 'AC_Admin',
  };

  readonly backgroundColorList = backgroundColorList;

  /** The company's settings by their codes, as they are stored; none before the first download. */
  setting: ReadonlyMap<string, Setting> = new Map();
  /** Days off, as numbers yyyyMMdd. */
  holidays: readonly { HolidayDate: number }[] = [];
  /** The units of all goods by their ids. `utils.splitUnits` has those of an item. */
  itemUnits: ReadonlyMap<number, ItemUnit> = new Map();
  /** None while the company has no e-invoicing. */
  zatcaSetting: ZatcaSetting | undefined;
  /** The parameters of the payment terminals. */
  geideaSetting: Record<string, unknown> | undefined;
  geideaNearpaySetting: Record<string, unknown> | undefined;
  /** Held point-of-sale invoices. */
  readonly inProcessInvoices: { Invoices: HeldInvoice[]; isRead: boolean } = { Invoices: [], isRead: false };
  /** 1 when the salesman must end his journey and close the day before he goes on. */
  MustEndJourney: 0 | 1 = 0;
  /** The kinds of vouchers whose privileges were asked for, in the order in which papers list them. */
  VoucherSequence: readonly VoucherPlace[] = [];
  /** The working day that is open now, with its dates as 17-digit texts. */
  workingDay: { WorkingDayDate: string; WorkingDayOpenDate: string } | undefined;
  MainColor: string;

  #app: App;
  #dateGuard: DateGuard;
  #customerSetting: ReadonlyMap<string, Setting> = new Map();
  #smartKpis: readonly SmartKpi[] = [];
  #ownerTypeId: number | undefined;

  constructor(app: App) {
    this.#app = app;
    this.#dateGuard = new DateGuard(app);
    this.MainColor = mainColorOf(app);
  }

  /** Loads what the rules read from memory: at the start and after every download. */
  async initTolka(tx: Transaction): Promise<void> {
    const [settings, customerSettings, kpis, holidays, units, workingDay, owner, eInvoicing] = await Promise.all([
      tx.getData(SETTINGS),
      tx.getData(CUSTOMER_SETTINGS),
      tx.getData(SMART_KPIS),
      tx.getData(HOLIDAYS),
      tx.getData(ITEM_UNITS),
      tx.getRecord(OPEN_WORKING_DAY),
      this.getOwner(tx),
      zatcaSetting(tx),
    ]);
    this.setting = new Map(settings.map((setting) => [setting.SettingCode, setting]));
    // Of several rows the first one holds.
    this.#customerSetting = new Map(
      customerSettings.reverse().map((setting) => [`${setting.CustomerID} ${setting.SettingCode}`, setting]),
    );
    this.#smartKpis = kpis;
    this.holidays = holidays.map(({ HolidayDate }) => ({ HolidayDate: toInt(HolidayDate.slice(0, 8)) }));
    this.itemUnits = new Map(units.map((unit) => [unit.ItemUnitID, unit]));
    this.workingDay = workingDay;
    this.zatcaSetting = eInvoicing;
    this.#ownerTypeId = owner?.OwnerTypeID;
  }

  // The company's settings --------------------------------------------------------------------------------------

  /** The default holds for a setting that the company has not sent; without one, that is no value rather than 0. */
  getSetting(code: string, otherwise: number): number;
  getSetting(code: string, otherwise: string): string;
  getSetting<Value extends ServerValue>(code: string): Value | undefined;
  getSetting(code: string, otherwise?: ServerValue): ServerValue {
    const setting = this.setting.get(code);
    if (!setting) return otherwise;
    return setting.ValueType === 'datetime' ? undefined : inFormOf(typedValue(setting), otherwise);
  }

  /** The value that holds for one customer, else the company's. */
  getCustomerSetting(code: string, customerId: number, otherwise: number): number;
  getCustomerSetting(code: string, customerId: number, otherwise: string): string;
  getCustomerSetting<Value extends ServerValue>(code: string, customerId: number): Value | undefined;
  getCustomerSetting(code: string, customerId: number, otherwise?: ServerValue): ServerValue {
    const setting = this.#customerSetting.get(`${customerId} ${code}`);
    return setting ? inFormOf(typedValue(setting), otherwise) : this.getSetting(code, otherwise as string);
  }

  /** How the company wants blocks of home and forms to be: for the signed-in user, and for all who work with this salesman's device. */
  getSmartKpiGroupUser() { const user = this.#app.core.getIntSetting('HHUserID', 0); return this.#smartKpis.filter(({ HHUserID }) => HHUserID === user); }
  getSmartKpiGroupOwner() { return this.#smartKpis.filter(({ HHUserID }) => !HHUserID); }
  /** One of them by its `SmartKpiNumber`; the user's own holds before that of all. */
  getSmartKpiDetails(number: number) { return [...this.getSmartKpiGroupUser(), ...this.getSmartKpiGroupOwner()].find(({ SmartKpiID }) => SmartKpiID === number); }

  // Documents ---------------------------------------------------------------------------------------------------

  /** The next number of a kind of voucher. It stays free until `incOwnerVou` takes it, in the same transaction. */
  getOwnerVou(tx: Transaction, code: string, lineOfBusiness?: number | null) {
    return numbering.getOwnerVou(this.#app, tx, code, lineOfBusiness);
  }
  /** The number after the given one, for a second document in the same transaction. */
  getNextOwnerVou(vou: numbering.NumberedVoucher) { return numbering.getNextOwnerVou(this.#app, vou); }
  /** Takes a number; with a bare code, the next one of that kind. */
  incOwnerVou(tx: Transaction, vouOrCode: numbering.NumberedVoucher | string, lineOfBusiness?: number | null) {
    return numbering.incOwnerVou(this.#app, tx, vouOrCode, lineOfBusiness);
  }
  /** Gives back the number that was taken last, when nothing was made with it. */
  freeOwnerVou(tx: Transaction, vou: Parameters<typeof numbering.freeOwnerVou>[2]) {
    return numbering.freeOwnerVou(this.#app, tx, vou);
  }
  /**
   * Writes a document with its number and everything that belongs to it, or nothing at all. It is made now, or at the moment that was signed
   * with it.
   */
  saveDocument<Saved extends object | string | number | true>(
    write: (tx: Transaction, save: DocumentSave) => Promise<Saved>,
    at?: Date,
  ): Promise<Saved | undefined> {
    return saveDocument(this.#app, write, at);
  }

  /** Takes goods out of the van or brings them in, in the transaction of the document that says so. */
  moveVanStock(tx: Transaction, document: DocumentName, moves: readonly StockMove[]) { return moveVanStock(this.#app, tx, document, moves); }
  /** How much room its goods take, and what they are worth. */
  getCurrentVanSize(tx: Transaction) { return routeAndVan.getCurrentVanSize(this.#app, tx); }

  // Master data -------------------------------------------------------------------------------------------------

  /** The salesman to whom the device belongs. */
  getOwner(tx: Transaction) { return tx.getRecord(OWNER, this.#app.core.getIntSetting('ownerId', 0)); }
  isOwnerType(ownerType: number) { return this.#ownerTypeId === ownerType; }
  getCompany(tx: Transaction) { return tx.getRecord(COMPANY); }
  /** What a line of business calls itself on its invoices; none where it goes by the company's name. */
  getLOBCompany(tx: Transaction, lineOfBusiness: number | null) { return tx.getRecord(LOB_COMPANY, lineOfBusiness); }
  /** The certificate with which the salesman signs e-invoices of a line of business. */
  getOwnerLOBZatca(tx: Transaction, lineOfBusiness: number | null) { return tx.getRecord(OWNER_LOB_ZATCA, lineOfBusiness); }
  getCustomer(tx: Transaction, customerId: number) { return this.#app.customer.getCustomer(tx, customerId); }
  /** Sales that wait at the counter, at the start of the app. */
  readHeldInvoices() { return readHeldInvoices(this.#app); }
  /** The signed-in user. */
  getHHUser(tx: Transaction) { return tx.getRecord(HH_USER, this.#app.core.getIntSetting('HHUserID', 0)); }
  getBaseCurrencyData(tx: Transaction) { return tx.getRecord(CURRENCY, this.getSetting('BaseCurrencyID', 0)); }
  /** Cash and cheques that the salesman has not handed over. */
  async getCurrentCashSettlement(tx: Transaction) { return (await tx.getRecord(CASH_ON_HAND))?.CurrentCashSettlement ?? 0; }
  /** The payments that he has not handed over, cards and transfers among them. */
  getSettlementVouchersData(tx: Transaction) { return getSettlementVouchersData(this.#app, tx); }
  getOwnerPrinter(tx: Transaction) { return tx.getRecord(OWNER_PRINTER, this.#app.core.getIntSetting('PrinterID', 0)); }
  /** The routes of today: the salesman's, and the one that the customer lies in. */
  getRoute(tx: Transaction, customerId: number) { return routeAndVan.getRoute(this.#app, tx, customerId); }
  /** The colour text for a colour code of the company's data, such as that of a note. */
  getHexColor(code: string | number | null | undefined) { return getHexColor(code); }

  // Prices and taxes --------------------------------------------------------------------------------------------

  /** What a quantity in smallest units costs. The prefix names the prices of a screen: "InvoiceItemPriceUnit". */
  getItemPriceQty<Item extends PricedItem>(item: Item, quantity: number, prefix?: PricePrefix<Item>, mode?: number | null) {
    return this.#app.utils.toMoney(this.getItemPriceQtyForSave(item, quantity, prefix, mode));
  }
  /** What a quantity costs before it is rounded as money, for what lines store. */
  getItemPriceQtyForSave<Item extends PricedItem>(item: Item, quantity: number, prefix?: PricePrefix<Item>, mode?: number | null) {
    return pricing.getItemPriceQtyForSave(this.#app, item, quantity, prefix, mode);
  }
  /** What the rate of an extra charge is taken of: the price of what makes no whole pack. */
  getChargePrice<Item extends PricedItem>(item: Item, quantity: number, prefix?: PricePrefix<Item>) {
    return this.getItemPriceQty(item, pricing.chargedQuantity(this.#app, item, quantity), prefix);
  }
  /** The company's invoices go to the tax authority by now. */
  isEInvoicing() { return pricing.isEInvoicing(this.#app); }
  /** The price, the smallest units and the code of the unit that e-invoices name. */
  readonly getItemEInvoicingUnitPrice = pricing.getItemEInvoicingUnitPrice;
  readonly getItemEInvoicingUnitQty = pricing.getItemEInvoicingUnitQty;
  readonly getItemEInvoicingUnitCode = pricing.getItemEInvoicingUnitCode;
  /** The price of that unit by that of the smallest one. */
  readonly calculateItemEInvoicingUnitPrice = pricing.calculateItemEInvoicingUnitPrice;
  /** The tax and the total of a document, by its tax rates. */
  calculateTaxValue(groups: ReadonlyMap<number, TaxGroup>) { return pricing.calculateTaxValue(groups, (value) => this.#app.utils.toMoney(value)); }

  // What the user may do ----------------------------------------------------------------------------------------

  /** Whether he may use a privilege, such as `VouPrivilegPrint`, on a kind of voucher now. Where not, say "NoPrivilegeToAccess". */
  havePrivilegeVou(tx: Transaction, code: string, privilege: number, isBegun = false) { return havePrivilegeVou(this.#app, tx, code, privilege, isBegun); }
  /** Asks for a privilege in a transaction of its own. */
  getVouPri(code: string, privilege: number) { return this.#app.data.transaction((tx) => this.havePrivilegeVou(tx, code, privilege)); }
  /** Whether he has the right that a document needs. What he has begun in time he may finish at any hour. */
  hasRight(tx: Transaction, right: Right, isBegun = false) { return hasRight(this.#app, tx, right, isBegun); }
  /** The places on today's route between the next customer and this one; -1 for a customer who is not on it. */
  getCustomerToleranceGap(tx: Transaction, customerId: number) { return this.#app.customer.getCustomerToleranceGap(tx, customerId); }
  /** 0 when no invoice holds him up, 1 for one that is overdue, 2 for one that is due today. */
  IsValidDueTodayInvoices(tx: Transaction) { return dueAtOnce(this.#app, tx); }

  // The working day ---------------------------------------------------------------------------------------------

  /** The salesman's day of this date that is open, or that he has closed; those of earlier dates that are open still, the oldest first. */
  readonly getOpenWorkingDay = workingDay.getOpenWorkingDay;
  readonly getCloseWorkingDay = workingDay.getCloseWorkingDay;
  readonly getNonClosedWorkingDays = workingDay.getNonClosedWorkingDays;
  /** Asked before work that wants an open day. Where there is none, he is told why, and led to an earlier one that he has to close first. */
  isInWorkingDay() { return workingDay.isInWorkingDay(this.#app); }

  // Days off ----------------------------------------------------------------------------------------------------

  /** Nobody works on that day, today unless said otherwise. */
  isHoliday(date = this.#app.core.getDate()) { return daysOff.isHoliday(this.#app, date); }
  /** The calendar has that day off, even where it is worked. */
  isHolidayForSkipDays(date = this.#app.core.getDate()) { return daysOff.isHolidayForSkipDays(this.#app, date); }
  /** Months count from 1. */
  GetDaysInMonth(month: number, year: number) { return daysOff.getDaysInMonth(month, year); }
  /** The working days of the current month. */
  GetWorkingDaysInMonth() { return daysOff.getWorkingDaysInMonth(this.#app); }
  /** The working days of the current month up to today. */
  GetWorkingDaysTillToday() { return daysOff.getWorkingDaysTillToday(this.#app); }
  /** The next business day after today. */
  GetNextBusinessDay() { return daysOff.getNextBusinessDay(this.#app); }
  /** How many days off lie between two days, both included. */
  GetNonWorkingDaysInPeriod(from: Date, to: Date) { return daysOff.getNonWorkingDays(this.#app, from, to).length; }
  /** The days off from a day to today, and on to the next business day when today is one of them. */
  GetNonWorkingDaysInPeriodData(from: Date) { return daysOff.getNonWorkingDaysTillBusiness(this.#app, from); }

  // After a download --------------------------------------------------------------------------------------------

  /** Writes the routes of the day into the device's settings. */
  setRoute(tx: Transaction) { return routeAndVan.setRoute(this.#app, tx); }
  /** Tells the customers whether and when they are to be visited today. */
  updateCustomerRouteAfterSync(tx: Transaction) { return routeAndVan.updateCustomerRouteAfterSync(this.#app, tx); }
  /** Plans the route and its customers when a day of work begins without a synchronisation. */
  planToday(tx: Transaction) { return routeAndVan.planToday(this.#app, tx); }
  /** Customers whose visit the company did not know of yet do not count as unvisited. */
  updateUnvisitedCustomers(tx: Transaction) { return routeAndVan.updateUnvisitedCustomers(this.#app, tx); }
  /** Adds to new data of the company what the work has changed that it has not received; after a part of them to these tables. */
  countWaitingWork(tx: Transaction, replaced?: readonly string[]) { return countWaitingWork(this.#app, tx, replaced); }
  /** Chooses the current van. */
  setVanSetting(tx: Transaction) { return routeAndVan.setVanSetting(this.#app, tx); }
  /** Notes the van's last odometer reading, below which no new one is accepted. */
  setPreviousSpeedMeter(tx: Transaction, vanId = this.#app.core.getIntSetting('VanID', -1)) {
    return routeAndVan.setPreviousSpeedMeter(tx, vanId);
  }
  /** The colours that the company sends; the first becomes the main colour. */
  async updateSystemColors(tx: Transaction): Promise<SystemColor[]> {
    const colors = await tx.getData(SYSTEM_COLORS);
    this.MainColor = getHexColor(colors[0]?.ColorValue) || mainColorOf(this.#app);
    return colors;
  }

  // Dialogs -----------------------------------------------------------------------------------------------------

  /** The day that the user chose, with the time of day of the given one. Beside the element `dom` on a wide screen. */
  async showDatePicker(options: DatePickerConfig & DialogConfig = {}) { return (await this.#app.core.addPanelModal('tolka-datepicker', { hideOnMaskTap: true, ...options }))?.date; }
  /** Asks for what the options bring a value for, such as a note; or shows it. */
  showMoreInfo(options: OptionsConfig) { return this.#app.core.addPanelModal('tolka-moreinfo', options); }
  /** Asks for the options of a whole document, with a list to choose from and pictures. */
  showOptions(options: OptionsConfig) { return this.#app.core.addPanelModal('tolka-options', options); }
  /** Shows the payments that the salesman has not handed over, kind by kind. Nothing opens where he holds none. */
  showCashInHandDetails() { return this.#app.core.addPanelModal('tolka-cashinhand'); }
  /** Asks the user for a new password, which the caller stores. */
  showChangePassword() {
    const { core } = this.#app;
    return core.addPanelModal('tolka-changepassword', core.deviceType === 'Desktop' ? { right: 0 } : { width: '100%', height: '100%' });
  }
  /** The pick list: answers the chosen record, or with `isMultiSelection` the list of chosen values. */
  get showSearchableMenuList(): Messages['showMenuList'] { const { messages } = this.#app.core; return messages.showMenuList.bind(messages); }

  // The device's date -------------------------------------------------------------------------------------------

  /** Asked before every tap: false while the device's clock lies before work already done. */
  checkChangeDate(): Promise<boolean> { return this.#dateGuard.check(); }
}
