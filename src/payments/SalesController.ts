/** What the company is told and asked about sales and payments, for the whole app (`app.sales`). */
import type { App } from '../app.ts';
import { queue } from '../base/async.ts';
import type { DocumentName } from '../core/product/posting.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import type { Done, Outcome } from '../data/outcomes.ts';
import { sql } from '../data/sql.ts';
import type { Department } from '../data/tables/booklets.ts';
import type { CancelOptions } from './cancelVoucher.ts';
import { keepDefaultMachine } from './card-machines/machines.ts';
import { type ClosedSession, closeCustomerSession, sendWaitingClosings } from './closedSessions.ts';
import type { DailySales, DisplayMode } from './dailySales.ts';
import { settleAttempt } from './online/attempts.ts';
import { type Charge, readReply, services } from './online/services.ts';
import type { findPayment, PaymentEnd } from './online/takePayment.ts';
import { allowedFor, isBeingCancelled, refuseCancelled } from './openCancellations.ts';
import { checkVoucherStatus, type RejectedVoucher, rejectedVouchers } from './rejectedVouchers.ts';

/** What the warehouse holds now, in smallest units. Serial items have a row for each `ItemBatch`. */
export interface OnlineStock {
  data: { ItemID: number; ItemStatusID: number; ItemBatch?: string; StockQty: number }[];
  /** A row for each batch of the items that are tracked by it. */
  data1: { ItemID: number; ItemStatusID: number; BatchID: number; StockQty: number }[];
}

/** What a customer bought of an item last, and what was left in his shop before its shelves were filled again. */
export interface LastSale {
  ItemID: number;
  CustomerID: number;
  SalesVouDate: string | null;
  SalesItemQty: number;
  BeforeFillingVouDate: string | null;
  BeforeFillingItemQty: number;
}

/** A step of a payment at a terminal: what was asked, and what came back. */
export interface PaymentStep {
  /** 13 Geidea, 34 Nearpay. */
  paymentType: number;
  paymentRequestHeader: string;
  paymentRequestJson: string;
  paymentResponseStatus?: string | undefined;
  paymentResponseJson?: string | undefined;
  voucherPaymentTransactionID?: string | undefined;
}

const DEPARTMENT = sql<Department>`SELECT * FROM bfrdDepartment ORDER BY Id LIMIT 1`;

export class SalesController {
  #app: App;
  #settling = queue();
  #closings = queue();

  constructor(app: App) {
    this.#app = app;
  }

  /** The customer's e-invoices that the tax authority has not taken, without those that are cancelled; with 0, everybody's. */
  getPendingZatcaRejectedVouchers(tx: Transaction, customerId: number): Promise<RejectedVoucher[]> {
    return rejectedVouchers(tx, customerId);
  }
  /** Asks the company which of them it has cancelled, and cancels them here too. */
  checkVoucherStatus(vouchers: readonly RejectedVoucher[]): Promise<void> {
    return this.#app.sync.betweenRuns(() => checkVoucherStatus(this.#app, vouchers));
  }
  /**
   * Whether a saved voucher can be cancelled: its money and goods are still there, nothing was built on it, and its customer stays within his
   * limits. If not, the user knows why. Asked before he has to give reasons.
   */
  async mayCancel(voucher: DocumentName): Promise<boolean> {
    const { mayCancel } = await import('./cancelVoucher.ts');
    return this.#app.core.busy('Loading', () => mayCancel(this.#app, voucher));
  }
  /** The numbers of what was saved with a voucher, and goes when that is cancelled. */
  async cancelledAlong({ VouNumber, VouTypeID }: DocumentName): Promise<string[]> {
    const { CANCELLED, readSale } = await import('./savedSale.ts');
    const sale = await this.#app.data.transaction((tx) => readSale(tx, { VouNumber, VouTypeID }));
    const others = sale?.documents.filter((one) => one !== sale.voucher && one.StatusID !== CANCELLED);
    return (others ?? []).map((one) => one.VouNumber);
  }
  /**
   * Cancels a saved voucher with all that was saved with it, at the company first where that has it. Answers whether it is cancelled; if not, the
   * user knows why. It waits for a synchronisation that runs, and so must not be waited for by one.
   */
  cancelVoucher(voucher: DocumentName, options?: CancelOptions): Promise<boolean> {
    const { core, sync } = this.#app;
    return sync.betweenRuns(async () => {
      const { cancelVoucher } = await import('./cancelVoucher.ts');
      return core.busy('CancelVoucher', () => cancelVoucher(this.#app, voucher, options));
    });
  }
  /** For what is made of earlier vouchers: refused where one of them is cancelled by now, or nobody knows whether it is. */
  readonly refuseCancelled = refuseCancelled;
  /** Whether the company was asked to cancel it and has not answered: nobody pays for it until then. */
  readonly isBeingCancelled = isBeingCancelled;
  /** What a supervisor has allowed for a cancellation that the company has not answered. */
  readonly allowedForCancelling = allowedFor;
  /** Before new data come, they may lack no voucher that still counts here: the company says what it has cancelled. */
  async settleCancellations(): Promise<Done> {
    const { finishCancellations } = await import('./cancelVoucher.ts');
    const finished = await finishCancellations(this.#app);
    if (!finished.ok) return finished;
    const rejected = await this.#app.data.transaction((tx) => rejectedVouchers(tx, 0));
    await checkVoucherStatus(this.#app, rejected);
    return finished;
  }

  /** Asks what the warehouse holds, for those who invoice against it. */
  getOnlineInvoiceStockQty(): Promise<Outcome<OnlineStock>> {
    const standard = ['dbVersion', 'companyId', 'ownerId'] as const;
    return this.#app.sync.request<OnlineStock>('GetOnlineInvoiceStockQty', {}, { standard });
  }

  /** The department that documents are stamped with; nothing where the company has none. */
  getDepartment(tx: Transaction): Promise<Department | undefined> {
    return tx.getRecord(DEPARTMENT);
  }

  /** After a download: the card machine that was made the default on this device stays it. */
  keepDefaultMachine(tx: Transaction): Promise<number> {
    return keepDefaultMachine(tx);
  }

  // Terminals and gateways ----------------------------------------------------------------------------------------

  /**
   * Terminals take their time to answer, and do not always say of which payment they speak: whoever has to do with one is alone with it.
   */
  readonly atTerminal = queue();

  /** Has the customer pay on a terminal or a gateway, once: an attempt that was interrupted is asked about, not repeated. */
  async takePayment(charge: Charge): Promise<PaymentEnd | 'otherAmount'> {
    const { takePayment } = await import('./online/takePayment.ts');
    return takePayment(this.#app, charge);
  }
  /** Whether a card machine stands on this counter. If not, the user knows. */
  async hasCardMachine(): Promise<boolean> {
    const { findCardMachines } = await import('./online/cardMachine.ts');
    return (await findCardMachines(this.#app)).length > 0;
  }
  /** Money that was taken for a document which has lost sight of it: the app was killed over it. */
  async findPayment(charge: Parameters<typeof findPayment>[1]) {
    const { findPayment } = await import('./online/takePayment.ts');
    return findPayment(this.#app, charge);
  }
  /** Saves with a document that it tells of this money. False where another one does already. */
  spendPayment(tx: Transaction, id: string, document: { VouTypeID: number; VouNumber: string }) {
    return settleAttempt(tx, id, document);
  }
  /**
   * Money of which no document will tell becomes an advance payment of its customer; with 0, that of all customers. Terminals take
   * their time to answer: no screen waits for it.
   */
  settlePayments(customerId: number): Promise<void> {
    return this.#settling(async () => {
      const { settlePayments } = await import('./online/takePayment.ts');
      return settlePayments(this.#app, customerId);
    });
  }
  /** Does so with money that an open document was paid with, and is no more. */
  async giveUpPayment(id: string): Promise<void> {
    const { giveUpPayment } = await import('./online/takePayment.ts');
    return giveUpPayment(this.#app, id);
  }
  /** Has a gateway give such money back. False where it keeps it, which the user knows. */
  async refundPayment(id: string): Promise<boolean> {
    const { refundPayment } = await import('./online/refundPayment.ts');
    return refundPayment(this.#app, id);
  }
  /** How much was paid, and under which number, as the terminal has told it. */
  readPaymentReply(paymentType: number, reply: string | null | undefined) {
    const service = services[paymentType];
    return service && readReply(service, reply);
  }

  /** Asks what the van of another salesman has left for a customer. */
  getOnlineAccompanyingOwnerStockQty(
    ownerId: number,
    customerId: number,
  ): Promise<Outcome<{ data: { ItemID: number; ItemQty: number }[] }>> {
    const standard = ['dbVersion', 'companyId', 'ownerId'] as const;
    const fields = { ownerId, customerId };
    return this.#app.sync.request('GetOnlineAccompanyingOwnerAvailableQty', fields, {
      silent: true,
      standard,
    });
  }

  /** Asks what the salesman's customers bought last. */
  getCustomerLastSalesInfoOnSalesOrder(): Promise<Outcome<{ data: LastSale[] }>> {
    const standard = ['dbVersion', 'companyId', 'ownerId'] as const;
    return this.#app.sync.request('GetCustomerLastSalesInfoOnSalesOrder', {}, { silent: true, standard });
  }

  /** What the salesman has sold on a day (yyyyMMdd), by items and by their categories, as the vouchers on this device tell it. */
  async getDailySalesData(day: string, displayMode: DisplayMode): Promise<DailySales> {
    const { getDailySalesData } = await import('./dailySales.ts');
    return this.#app.data.transaction((tx) => getDailySalesData(tx, day, displayMode));
  }

  /** Tells the company how a payment at a terminal goes on. No payment waits for it, and what is lost is lost. */
  async paymentTypeLogInsert(step: PaymentStep): Promise<void> {
    const fields = {
      paymentType: step.paymentType,
      paymentRequestHeader: step.paymentRequestHeader,
      paymentRequestJson: step.paymentRequestJson,
      paymentResponseStatus: step.paymentResponseStatus ?? null,
      paymentResponseJson: step.paymentResponseJson ?? null,
      voucherPaymentTransactionID: step.voucherPaymentTransactionID ?? null,
    };
    const standard = ['dbVersion', 'companyId', 'ownerId'] as const;
    await this.#app.sync.request('PaymentTypeLogInsert', fields, { silent: true, standard });
  }

  /** Ends an online session, where the company keeps any. If it cannot be reached, it learns of it later. */
  closeCustomerSession(session: ClosedSession): Promise<void> {
    return closeCustomerSession(this.#app, session);
  }
  /** Tells the company of the sessions that it takes for open. One told late would end the next one of its customer. */
  sendWaitingClosings(): Promise<void> {
    return this.#closings(() => sendWaitingClosings(this.#app));
  }
}
