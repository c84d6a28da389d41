/**
 * The invoices of the counter: the one on its screen, and those that wait. Each has a number, and stands in the list of the app
 * (`core/product/heldInvoices.ts`) from its first goods on, as it is after every change. So it is there after a killed app, a
 * download, or a colleague's turn, and leaves the list only when it is sold or given up.
 */
import { toTolkaString } from '../../base/dates.ts';
import { namesFrom } from '../../base/names.ts';
import type { Translations } from '../../base/translations.ts';
import { type HeldInvoice, type HeldItem, storeHeldInvoices } from '../../core/product/heldInvoices.ts';
import { packingOf } from '../../core/utils/units.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { HHUser } from '../../data/tables/users.ts';
import type { OwnerVou } from '../../data/tables/vouchers.ts';
import type { Held } from '../../ui/access-card/Approvals.ts';
import type { Line } from '../model/lines.ts';
import { invoiceCodes } from '../model/saleTypes.ts';
import type { KeptVoucher } from '../model/Voucher.ts';
import { kindNames } from '../model/voucherKinds.ts';
import { type SeenLines, seenLines } from '../voucher/changesSince.ts';
import type { POSInvoiceController } from './POSInvoiceController.ts';
import type { Refusal } from './Refusals.ts';

/** What the counter goes on with. */
export interface KeptSale {
  voucher: KeptVoucher;
  approvals: Held;
  /** The lines as they were shown. */
  seen: SeenLines;
  refused: readonly Refusal[];
}

export interface HeldSale extends HeldInvoice {
  kept: KeptSale;
}

type NamedVou = Pick<OwnerVou, 'VouTypeCode' | 'VouTypeID' | `VouTypeNameLan${1 | 2 | 3 | 4}`>;

const VOUCHERS = sql<NamedVou>`
  SELECT VouTypeCode, VouTypeID, VouTypeNameLan1, VouTypeNameLan2, VouTypeNameLan3, VouTypeNameLan4 FROM bfrdOwnerVou
  WHERE VouTypeCode IN ('CASHINV', 'CREDITINV', 'FREEINV', 'RETURN')`;

const inSlots = ([en, ar, fr]: Translations) => ({
  InvoiceDescLan1: en,
  InvoiceDescLan2: ar,
  InvoiceDescLan3: fr,
  InvoiceDescLan4: en,
});

export class HeldSales {
  /** The number of the invoice on the screen. It gets one with its first goods. */
  InvoiceID: number | undefined;
  #screen: POSInvoiceController;
  #vouchers: readonly NamedVou[] = [];
  #user: HHUser | undefined;

  constructor(screen: POSInvoiceController) {
    this.#screen = screen;
  }

  async read(tx: Transaction): Promise<void> {
    this.#vouchers = await tx.getData(VOUCHERS);
    this.#user = await this.#screen.tolka.getHHUser(tx);
  }

  get #list() {
    return this.#screen.tolka.inProcessInvoices;
  }
  /** Those that wait besides the one on the screen: sales where something is sold, returns where something comes back. */
  get waiting(): HeldSale[] {
    const isSale = this.#screen.kind.isInvoice;
    return this.#list.Invoices.filter(
      (one): one is HeldSale =>
        one.IsInvoice === isSale && one.InvoiceID !== this.InvoiceID && one.kept !== undefined,
    );
  }
  find(id: number | undefined): HeldSale | undefined {
    return this.#list.Invoices.find((one): one is HeldSale => one.InvoiceID === id && one.kept !== undefined);
  }

  /** The invoice that the counter was opened for is sold or given up. Another one may have been taken up in between. */
  get isGone(): boolean {
    return this.find(this.#screen.config.InvoiceData?.InvoiceID) === undefined;
  }

  /** Writes down what is on the screen. Without goods there is nothing to hold. */
  keep(): void {
    const { voucher } = this.#screen;
    if (voucher.filled.length === 0) {
      this.drop();
      return;
    }
    const others = this.#list.Invoices.map(({ InvoiceID }) => InvoiceID);
    this.InvoiceID ??= Math.max(0, ...others) + 1;
    const held = this.#describe(this.InvoiceID);
    const index = others.indexOf(this.InvoiceID);
    this.#store(index < 0 ? [...this.#list.Invoices, held] : this.#list.Invoices.with(index, held));
  }

  /** It is sold, or given up. */
  drop(): void {
    if (this.InvoiceID === undefined) return;
    this.giveUp(this.InvoiceID);
    this.InvoiceID = undefined;
  }
  giveUp(id: number | undefined): void {
    const others = this.#list.Invoices.filter(({ InvoiceID }) => InvoiceID !== id);
    if (others.length < this.#list.Invoices.length) this.#store(others);
  }

  /** Nobody looks for what is worth nothing. */
  dropWorthless(): void {
    const worth = this.#list.Invoices.filter(({ InvoiceTotalVal }) => InvoiceTotalVal !== 0);
    if (worth.length < this.#list.Invoices.length) this.#store(worth);
  }

  #store(invoices: HeldInvoice[]): void {
    this.#list.Invoices = invoices;
    const { app, core } = this.#screen;
    // It is in memory all the same, and the next change writes it.
    storeHeldInvoices(app).catch((error) => core.messages.logDefect(error));
  }

  #describe(InvoiceID: number): HeldSale {
    const { asker, core, customerData, kind, refusals, voucher } = this.#screen;
    const { header, terms, totals } = voucher;
    const code = kind.isInvoice ? invoiceCodes[header.invoiceType] : 'RETURN';
    const vou = this.#vouchers.find(({ VouTypeCode }) => VouTypeCode === code);
    return {
      InvoiceID,
      InvoiceType: vou?.VouTypeID ?? 0,
      IsInvoice: kind.isInvoice,
      featureCode: kind.featureCode,
      CustomerID: terms.CustomerID,
      ...inSlots(kind.isInvoice ? kindNames.invoice : kindNames.return),
      ...namesFrom(customerData, 'CustomerDesc'),
      ...(vou && namesFrom(vou, 'VouTypeName')),
      HHUserID: this.#user?.HHUserID ?? 0,
      ...(this.#user && namesFrom(this.#user, 'HHUserDesc')),
      InvoiceDate: toTolkaString(core.getDate()),
      InvoiceTotalVal: kind.isInvoice ? totals.InvoiceItemTotalVal : totals.ReturnItemTotalVal,
      InvoiceDetail: voucher.filled.map(describeLine),
      kept: {
        voucher: voucher.kept,
        approvals: asker.approvals.held,
        seen: seenLines({ core, voucher }),
        refused: refusals.all,
      },
    };
  }
}

const describeLine = (line: Line): HeldItem => ({
  ItemID: line.ItemID,
  ItemNumber: line.ItemNumber,
  ...namesFrom(line, 'ItemName'),
  InvoiceItemQty: line.InvoiceItemQty,
  InvoiceItemTotalVal: line.InvoiceItemTotalVal,
  ReturnItemQty: line.ReturnItemQty,
  ReturnItemTotalVal: line.ReturnItemTotalVal,
  ...packingOf(line),
});
