/**
 * Everything that the activity log can tell of (`this.action`). A step is logged in the transaction of its work:
 *
 *   await tx.insertData({ bfruPricingHeader: [header] });
 *   await action.onConfirmPricing(tx, PricingType, PricingNumber, now);
 *
 * The kinds of steps are in `steps/`, see `LogSteps`. Here are those that also change what the device remembers of the
 * day: who signs in, and which journey and visit are open.
 */
import type { App } from '../../app.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { VisitedCustomer } from '../customer/queries.ts';
import { ActivityLog, type Logged, START_JOURNEY, VISIT_CUSTOMER } from './ActivityLog.ts';
import {
  type LogDocument,
  type LogFlag,
  type LogSteps,
  type StepContext,
  StepFields,
  type steps,
} from './LogSteps.ts';

const subjects = import.meta.glob<{ default: ReturnType<typeof steps> }>('./steps/*.ts', { eager: true });

export interface ActionController extends LogSteps {}

// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the constructor assigns every one of them
export class ActionController extends ActivityLog {
  #fields = new StepFields(this.app);

  constructor(app: App) {
    super(app);
    const numbers = new Set<number>();
    const context: StepContext = {
      step: (number, fieldsOf) => {
        if (numbers.has(number)) throw new Error(`Two kinds of steps are numbered ${number}`);
        numbers.add(number);
        return this.step(number, fieldsOf);
      },
      fields: this.#fields,
      app,
    };
    for (const { default: kinds } of Object.values(subjects)) Object.assign(this, kinds(context));
  }

  /** The user becomes that of the device, together with the row that says so. */
  async onLogin(tx: Transaction, userId: number): Promise<Logged> {
    const logged = await this.insertUserLog(tx, { HHActionID: 310, HHUserID: userId });
    if (logged.ok) tx.setSetting('HHUserID', userId);
    return logged;
  }

  /** The journey runs from the commit of this row on. */
  onStartJourney = this.step(
    START_JOURNEY,
    (startCode: string, isBarcode: LogFlag, routeId: number, value: number) => ({
      HHLogCustomCharField1: startCode,
      HHLogCustomCharField2: this.app.core.hhVersion,
      HHLogCustomCharField3: String(routeId),
      HHLogCustomIntField1: value,
      HHLogCustomIntField2: isBarcode ? 2 : 1,
      HHLogCustomNumField: this.#fields.battery,
    }),
  );
  async onEndJourney(
    tx: Transaction,
    endCode: string,
    isBarcode: LogFlag,
    isReplenishment: LogFlag,
  ): Promise<Logged> {
    const logged = await this.insertUserLog(tx, {
      HHActionID: 33,
      ...this.#fields.allowedByCode(endCode, isBarcode),
      HHLogCustomIntField1: isReplenishment ? 1 : 0,
      HHLogCustomNumField: this.#fields.battery,
    });
    if (logged.ok) this.setLogState(tx, { LogJourneyID: 0 });
    return logged;
  }

  /** The visit is open from the commit of this row on. */
  async onVisitCustomer(tx: Transaction, customer: VisitedCustomer): Promise<Logged> {
    const { CustomerID, Longitude, Latitude } = customer;
    const gpsErrorMargin = this.app.tolka.getCustomerSetting('GpsErrorMargin', CustomerID, 0);
    const logged = await this.insertUserLog(tx, {
      HHActionID: VISIT_CUSTOMER,
      HHLogCustomCharField1: String(CustomerID),
      HHLogCustomIntField1: customer.IsStandby ? 3 : customer.isNew ? 2 : customer.InTodayRoute,
      HHLogCustomIntField2: customer.isBarcode ? 1 : 2,
      HHLogCustomNumField: this.#fields.battery,
      HHLogACCode: customer.acCode,
      HHLogTransNumber: [Longitude, Latitude, gpsErrorMargin].join('_'),
    });
    if (logged.ok) {
      this.setLogState(tx, { VisitCustomerID: CustomerID });
      tx.setSetting('VisitCustomerIsCompleted', customer.IsConfirmed);
    }
    return logged;
  }

  /** The kinds of prints, by name. */
  readonly prints = PRINTS;

  /** A print, also one that failed: `action.PrintAction(tx, action.prints.receipt, 1, isPrinted, value, …)`. */
  PrintAction(
    tx: Transaction,
    actionId: PrintActionID,
    count: number,
    isPrinted: boolean,
    value: number,
    ...document: LogDocument
  ): Promise<Logged> {
    return this.insertUserLog(tx, {
      HHActionID: actionId,
      ...this.#fields.visitDocument(...document),
      HHLogCustomCharField2: isPrinted ? String(count) : '0',
      HHLogCustomCharField3: this.app.core.getSetting('VanID'),
      HHLogCustomIntField1: isPrinted ? 1 : 0,
      HHLogCustomIntField2: this.#fields.journeyState,
      HHLogCustomNumField: value,
    });
  }
}

/** The numbers under which prints are logged, one for each kind of paper. */
const PRINTS = {
  todaysRoute: 7,
  coverageSummary: 37,

  orderDraft: 17,
  order: 19,
  priceQuotationDraft: 201,
  priceQuotation: 202,
  invoiceDraft: 300,
  invoice: 301,
  invoiceDeliveryNote: 302,
  freeInvoiceDraft: 54,
  freeInvoice: 56,
  freeInvoiceDeliveryNoteDraft: 227,
  freeInvoiceDeliveryNote: 228,
  returnRequestDraft: 57,
  returnDraft: 303,
  /** Also a return request. */
  return: 59,
  returnDeliveryNote: 230,
  proofOfDelivery: 208,
  returnToVendor: 205,
  distributionDraft: 236,
  distribution: 237,

  receiptDraft: 20,
  receipt: 22,
  advanceNoteDraft: 198,
  advanceNote: 199,
  creditNote: 223,
  discountCreditNote: 242,
  electronicPayments: 240,
  technicianRedemption: 224,

  manualLoadDraft: 50,
  loadOrder: 48,
  /** Also the draft of an unload request. */
  manualUnloadDraft: 53,
  unloadOrder: 52,
  /** Also a request to unload. */
  stockRequestDraft: 73,
  stockRequest: 74,
  stocktaking: 80,
  vanStock: 81,
  warehouseQuantities: 82,
  stockAdjustmentDraft: 221,
  stockAdjustment: 220,
  itemExchangeDraft: 209,
  itemExchange: 210,
  cashTransferDraft: 209,
  cashTransfer: 214,
  closeWorkingDay: 222,
} as const;

type PrintActionID = (typeof PRINTS)[keyof typeof PRINTS];
