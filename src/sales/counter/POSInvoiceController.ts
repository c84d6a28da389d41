/**
 * The counter of a shop: goods are tapped, scanned or typed while people queue. It is the voucher screen with pages of its own. What is entered
 * is an invoice on hold from its first goods on (`HeldSales.ts`), so that another customer can be served at any time.
 */

import { getCountedDay } from '../../core/product/workingDay.ts';
import type { ScreenConfig } from '../../core/screens/screen.ts';
import type { UnitNumber } from '../../core/utils/units.ts';
import type { Held } from '../../ui/access-card/Approvals.ts';
import { agree } from '../../ui/asking/agree.ts';
import { addUnit } from '../model/entries/addUnit.ts';
import type { Line } from '../model/lines.ts';
import { isPaidBackOnce } from '../model/returns/isPaidBackOnce.ts';
import { invoiceKeyOf, type ReferencedInvoice } from '../model/returns/soldBefore.ts';
import { areStatesApproved } from '../model/save/checks/supervisorChecks.ts';
import { kindAtCounter, type VoucherKind } from '../model/voucherKinds.ts';
import { isPayable, mayBeSaved } from '../voucher/beforeSave.ts';
import { InvoiceController } from '../voucher/InvoiceController.ts';
import { offers } from '../voucher/list/offeredLines.ts';
import { readSerials } from '../voucher/list/readScan.ts';
import { opening } from '../voucher/opening.ts';
import { save } from '../voucher/save.ts';
import type { InvoiceConfig } from '../voucher/VoucherScreen.ts';
import { following } from './afterSale.ts';
import { CounterPage } from './CounterPage.ts';
import { counterKeypad } from './counterKeypad.ts';
import { Goods } from './Goods.ts';
import { GoodsPage } from './GoodsPage.ts';
import { type HeldSale, HeldSales } from './HeldSales.ts';
import { CounterAsker, Refusals } from './Refusals.ts';
import { EarlierInvoicesPage } from './returns/EarlierInvoicesPage.ts';
import { takeBack, WITHOUT_INVOICE } from './returns/otherReturns.ts';
import { Scans } from './Scans.ts';
import { TillPage } from './TillPage.ts';

export interface CounterConfig extends InvoiceConfig {
  /** It is there for one invoice, and holds no others: it follows a sale, or the closing of the day has opened it. */
  isHoldingVoucher?: boolean;
  /** The invoice on hold to go on with. */
  InvoiceData?: { CustomerID: number; InvoiceID: number };
  /** Hears when the counter is left, and whether the invoice was sold or given up. */
  CloseWorkingDayCallback?: (isClosed: boolean, isGone: boolean) => void;
}

type CounterPages = Omit<VoucherPages, 'items' | 'invoicePicker' | 'payment'> & {
  items: CounterPage;
  invoicePicker: EarlierInvoicesPage;
  payment: TillPage;
};

export class POSInvoiceController extends InvoiceController {
  declare config: CounterConfig & ScreenConfig;
  declare readonly pages: CounterPages;
  override readonly asker = new CounterAsker(this);
  readonly held = new HeldSales(this);
  readonly refusals = new Refusals(() => this.keep());
  readonly scans = new Scans(this);
  readonly goods = new Goods(this);
  readonly following = following;
  /** Paid in cash, without a look at the other ways. */
  DirectPayment = false;
  /** Another invoice takes the place of the one on the screen: what changes now is no entry. */
  #isTurning = false;

  override get kind(): VoucherKind {
    return kindAtCounter(this.config.featureCode);
  }
  protected override createPages(): CounterPages {
    return {
      ...super.createPages(),
      items: new CounterPage(this),
      goods: new GoodsPage(this),
      invoicePicker: new EarlierInvoicesPage(this),
      payment: new TillPage(this),
    };
  }

  // Opening ---------------------------------------------------------------------------------------------------------

  override async initPanel({ CustomerID, InvoiceData }: CounterConfig): Promise<unknown> {
    this.keypad = counterKeypad(this);
    this.asker.approvals.onChange = () => this.keep();
    await this.data.transaction(async (tx) => {
      await this.held.read(tx);
      await this.goods.read(tx);
    });
    // Money that was taken for invoices which are nowhere any more, also not on hold.
    this.core.run(() => this.app.sales.settlePayments(0));
    const held = this.held.find(InvoiceData?.InvoiceID);
    if (!(await this.begin(held, InvoiceData?.CustomerID ?? CustomerID))) return this.refuseUnknownCustomer();
    const isMeant = (await agree(opening, this, this.asker)) && (await this.goesOn());
    if (!isMeant) return this.refuse();
    await this.#showFirst();
    this.#replaceOther();
    return true;
  }

  /** Whether the cashier sells although the day is closed: what he takes then is in no count. Asked once for each closing. */
  async goesOn(): Promise<boolean> {
    const { core, data } = this;
    const day = await data.transaction((tx) => getCountedDay(tx, core.getDate()));
    if (!day || core.getSetting(GOES_ON) === day.WorkingDayID) return true;
    if ((await core.showConfirmMessage('GoOnAfterClosing')) !== true) return false;
    core.setSetting(GOES_ON, day.WorkingDayID);
    return true;
  }

  /** One counter at a time: what is on two of them could be sold twice. What the other one had is on hold. */
  #replaceOther(): void {
    const { core } = this;
    for (const other of core.panels) {
      // After a sale it closes by itself, when all is done.
      if (!(other instanceof POSInvoiceController) || other.saving) continue;
      other.config.CloseWorkingDayCallback?.(true, other.held.isGone);
      core.removePanel(other);
    }
  }

  /** The closing of the day may have given up what is still on the screen below it. */
  override async onPanelChange(): Promise<void> {
    const { InvoiceID } = this.held;
    const isGivenUp = InvoiceID !== undefined && !this.held.find(InvoiceID);
    if (isGivenUp) await this.begin();
    else await super.onPanelChange();
  }

  /** It lies open below the closing of the day, which has an invoice for it. */
  override async refreshPanel(config: CounterConfig): Promise<void> {
    const { core, panelCode } = this;
    if (!config.InvoiceData) return;
    core.removePanel(this);
    await core.addPanel(panelCode, config);
  }

  /** Where goods come back from an invoice, that has to be found first. */
  async #showFirst(): Promise<void> {
    const { kind, pages, voucher } = this;
    if (kind.isReturnFromInvoice && !this.isOnWay('invoicePicker')) this.show('invoicePicker');
    const isFound = !kind.isReturnFromInvoice || voucher.rfi !== undefined;
    if (kind.isReturnFromInvoice) await pages.invoicePicker.refreshInvoicePickerList();
    await this.lead(isFound ? 'items' : 'invoicePicker');
  }

  /** Begins a new invoice, or goes on with one that was held. False when its customer is not known any more: then all is as before. */
  begin(held?: HeldSale, CustomerID = held?.CustomerID): Promise<boolean> {
    return this.scans.between(async () => {
      // As it is by then: it may have been on the screen, or sold, while this waited for its turn.
      const waiting = held && this.held.find(held.InvoiceID);
      return held && !waiting ? true : this.#begin(waiting, CustomerID);
    });
  }
  async #begin(held: HeldSale | undefined, CustomerID: number | undefined): Promise<boolean> {
    const { config } = this;
    const { CustomerID: _, ...others } = config;
    this.config = CustomerID === undefined ? others : { ...others, CustomerID };
    this.#isTurning = true;
    try {
      if (!(await this.load(held?.kept.voucher))) {
        this.config = config;
        return false;
      }
      this.held.InvoiceID = held?.InvoiceID;
      this.refusals.all = held?.kept.refused ?? [];
      this.asker.approvals.restore(held?.kept.approvals ?? this.#lasting);
      this.goods.latest = this.voucher.filled.at(-1);
    } finally {
      this.#isTurning = false;
    }
    this.tellSince(held?.kept.seen);
    // He has seen it as it is now, and is not told again.
    if (held) this.keep();
    if (!this.page) return true;
    await this.#showFirst();
    this.nameVoucher();
    return true;
  }

  /** What was allowed for more than one voucher. */
  get #lasting(): Held {
    return this.asker.approvals.held.filter(([operation]) => operation === WITHOUT_INVOICE);
  }

  /** Who picks the same invoice again goes on with what he has entered. From another one a return of its own begins, and the first waits. */
  override async returnFrom(rfi: ReferencedInvoice): Promise<boolean> {
    const { asker, held, pages, voucher } = this;
    const { InvoiceID } = held;
    const before = voucher.rfi && invoiceKeyOf(voucher.rfi.InvoiceHeader);
    const picked = invoiceKeyOf(rfi.InvoiceHeader);
    if (voucher.filled.length > 0 && before === picked) return true;
    held.InvoiceID = undefined;
    const isBegun = await super.returnFrom(rfi);
    if (this.voucher === voucher) {
      held.InvoiceID = InvoiceID;
      return isBegun;
    }
    this.refusals.all = [];
    // What was allowed for the return before does not count for this one.
    if (before) asker.approvals.restore(this.#lasting);
    const late = pages.invoicePicker.lateApproval(picked);
    if (late) asker.approvals.add(late, picked);
    return isBegun;
  }

  protected override keep(): void {
    if (!this.#isTurning) this.held.keep();
  }

  // Goods -----------------------------------------------------------------------------------------------------------

  /** A tap waits for its turn as a scan does: another invoice may be on its way to the screen. */
  tap({ ItemID }: Line): Promise<void> {
    return this.scans.between(async () => {
      const line = this.voucher.line(ItemID);
      if (line) await this.add(line);
    });
  }

  /** A tap, a scan and Enter are the same: one unit more. */
  async add(line: Line, unit?: UnitNumber): Promise<void> {
    const { app, asker, goods, keypad, refusals, voucher } = this;
    const added = await asker.noting(() => addUnit({ app, voucher, line, unit }, asker));
    if (added !== 'refused') void goods.seek(line);
    if (added === 'added') refusals.settle(line);
    if (added !== 'asks') return;
    // The next scan may come before it is told.
    refusals.add({ ItemID: line.ItemID, why: 'TellWhichGoods', params: [], isOpen: true });
    const list = keypad.config.fieldList[0]?.list;
    await keypad.show(line, undefined, { ...(list && { feature: list.feature }) });
  }

  sellsCode(code: string): boolean {
    const { page, voucher } = this;
    return page !== undefined && page.name !== 'invoicePicker' && voucher.linesWithCode(code).length > 0;
  }

  override readBarcode(code: string): Promise<void> {
    const { invoicePicker } = this.pages;
    return this.current === invoicePicker ? invoicePicker.readBarcode(code) : this.scans.take(code);
  }

  /** Counts what was scanned, wherever the cashier is: one thing more on the invoice, which has to be seen and paid anew. */
  async count(code: string): Promise<void> {
    const { asker, keypad, refusals, voucher } = this;
    const known = voucher.linesWithCode(code);
    const found = known.find(({ line }) => offers(this, line));
    // A keypad that waits for serials stays open for them: what comes back may carry any.
    const isSerial = !found && keypad.target?.list?.handlers.add !== undefined;
    if (keypad.target && !isSerial) {
      await asker.noting(() => keypad.leave());
      keypad.close();
    }
    if (this.page?.name !== 'goods') await this.lead('items');
    if (found) await this.add(found.line, found.unit);
    else if (!(await this.#countSerial(code))) refusals.add(this.#whyNot(code, known[0]?.line));
  }

  #whyNot(code: string, line: Line | undefined) {
    const { header, rfi } = this.voucher;
    // Of an invoice only its own goods are known.
    if (!line) return { code, why: rfi ? 'GoodsNotSold' : 'UnknownGoods', params: [] };
    const isForCash = header.invoiceType === 'creditInvoice' && !line.AllowCreditSales;
    return { ItemID: line.ItemID, why: isForCash ? 'NotAllowCreditSales' : 'GoodsLeftOut', params: [] };
  }

  /** False where nobody knows it. */
  async #countSerial(code: string): Promise<boolean> {
    const { asker, keypad, refusals, voucher } = this;
    const count = () => voucher.totals.InvoiceTotalQty + voucher.totals.ReturnTotalQty;
    const before = count();
    const isKnown = await asker.noting(() => readSerials(this, code));
    const line = keypad.seek.record;
    if (line && count() > before) refusals.settle(line);
    return isKnown;
  }

  /** Keys of a keyboard outside of all fields. */
  accessNumpadByKeyboard(keyCode: number, typed: string): unknown {
    const code = typed.trim();
    if (keyCode === Keys.f4) return takeBack(this);
    if (this.page?.name === 'payment') return this.pages.payment.press(keyCode);
    if (keyCode === Keys.enter && code) return this.readBarcode(code);
    return keyCode === Keys.point ? this.openQuantity() : undefined;
  }

  openQuantity(): unknown {
    const { goods, keypad, voucher } = this;
    return goods.latest && voucher.filled.includes(goods.latest) ? keypad.show(goods.latest) : undefined;
  }

  // Leaving ---------------------------------------------------------------------------------------------------------

  /** What is being counted belongs to the invoice that is saved. */
  settled(): Promise<unknown> {
    return this.scans.counting;
  }

  /** Straight to the money: the invoice is in sight all the time. */
  override async arrive(): Promise<void> {
    const { header } = this.voucher;
    const isOwed = this.DirectPayment && header.invoiceType === 'creditInvoice';
    // Before money changes hands: the warehouse may have less by now, and goods that come back may be paid for already, or need a supervisor.
    if (!(await mayBeSaved(this)) || !(await agree([isPaidBackOnce, areStatesApproved], this, this.asker)))
      return undefined;
    if (!(await this.goesOn())) return undefined;
    if (isPayable(this) && !isOwed) return this.pages.payment.showPayment(this.DirectPayment);
    if (isOwed) this.voucher.change({ payments: [], InvoiceCustomAllowance: 0 });
    await save(this);
  }

  /** Whoever leaves the counter leaves his invoice on hold. */
  override async onBackButtonTap(): Promise<boolean> {
    const before = this.containerList.at(-1);
    // Promotions are calculated anew on the next way to the payment.
    if (before?.name === 'items') this.voucher.earn(undefined);
    if (before) return false;
    const { CloseWorkingDayCallback, isHoldingVoucher } = this.config;
    if (!isHoldingVoucher) this.held.dropWorthless();
    CloseWorkingDayCallback?.(true, this.held.isGone);
    return false;
  }
}

/** The day after whose closing he has gone on. */
const GOES_ON = 'GoesOnAfterClosing';

const Keys = { enter: 13, f4: 115, point: 190 };
