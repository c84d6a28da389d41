/** The page on which the salesman says how much of the money goes to which invoice. */
import { sumOf } from '../../base/arrays.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { RecordTap } from '../../kit/list.ts';
import { settleInvoices } from '../../ui/payment/settleInvoices.ts';
import { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import { nameOf, type OpenInvoice } from './Collection.ts';
import type { CollectionController } from './CollectionController.ts';
import texts from './texts.ts';

/** An invoice with its share of the money. */
interface Share {
  invoice: OpenInvoice;
  /**
   * Read through a getter that looks up the amount at each access, so a row shows a new share
   * without being rebuilt.
   */
  readonly SelectedNewPaymentVal: number;
}

/**
 * Keeps the amounts by invoice name, apart from the rows that show them. The keypad and the
 * automatic allocation both write to that record, the rows and totals read from it, and confirming
 * copies it into the collection. Call open before anything else, since it makes the keypad that
 * update closes.
 */
export class InvoiceShares {
  readonly screen: CollectionController;
  rows: readonly Share[] = [];
  keypad!: UnitQuantity<Share>;
  #values: Record<string, number> = {};

  constructor(screen: CollectionController) {
    this.screen = screen;
  }

  /** Begins with nothing assigned. */
  open(): void {
    // Must come before update: the new rows hold on to the record that is current when they are
    // made, and would otherwise go on reading the old one.
    this.#values = {};
    this.keypad = this.#keypad();
    this.update();
    this.screen.openSearched('shares', texts.shares);
  }

  /** Takes the invoices as they are now. What one had that is gone is to be assigned again. */
  update(): void {
    const values = this.#values;
    // Closed first, because the share it may be editing belongs to the rows about to be replaced.
    this.keypad.close();
    this.rows = this.screen.collection.ticked.map((invoice) => ({
      invoice,
      get SelectedNewPaymentVal() {
        return values[nameOf(invoice)] ?? 0;
      },
    }));
  }

  /**
   * Searches the invoices, then goes back to their shares by object identity, keeping the order of
   * rows.
   */
  get found(): readonly Share[] {
    const { screen } = this;
    const found = new Set(screen.found(this.rows.map(({ invoice }) => invoice)));
    return this.rows.filter(({ invoice }) => found.has(invoice));
  }

  get TotalCollectedInvoice(): number {
    return this.#sum(this.rows);
  }
  /** What no invoice has got yet. */
  get left(): number {
    // With a receipt of 100 and shares of 60 and 25 this is 15. It goes below 0 when more is
    // shared than was received: 60 and 50 give -10.
    const { receipt, toMoney } = this.screen.collection;
    return toMoney(receipt.ReceiptTotalVal - this.TotalCollectedInvoice);
  }
  #sum(rows: readonly Share[]): number {
    return this.screen.collection.toMoney(sumOf(rows, (one) => one.SelectedNewPaymentVal));
  }

  #keypad(): UnitQuantity<Share> {
    const { screen } = this;
    const { utils } = screen;
    return new UnitQuantity<Share>(screen, {
      title: ({ invoice }) => invoice.InvoiceNumber,
      keys: (share) => {
        // The share being edited is left out, so its present amount counts as free again. With a
        // receipt of 100, 70 on the others and 50 remaining on this invoice, the key offers 30. If
        // the others already take everything, no key is offered.
        const others = this.rows.filter((one) => one !== share);
        const left = screen.collection.receipt.ReceiptTotalVal - this.#sum(others);
        const value = utils.toMoney(Math.min(share.invoice.RemainingVal, Math.max(0, left)));
        return value > 0
          ? [{ key: 'rest', text: screen.text(texts.rest, utils.moneyText(value)), value }]
          : [];
      },
      fieldList: [
        {
          fieldName: 'SelectedNewPaymentVal',
          fieldType: 'money',
          title: texts.share,
          // Checks the limit of this one invoice. Whether all shares together match the receipt is
          // left to #confirm, so amounts can be moved about in any order.
          confirm: ({ invoice }, value) => {
            const { RemainingVal } = invoice;
            if (value > RemainingVal)
              return screen.refuse('ExceedInvoiceSelection', utils.moneyText(RemainingVal));
            this.#values[nameOf(invoice)] = utils.toMoney(value);
            return true;
          },
        },
      ],
    });
  }

  onInvoiceSelectionListTap = ({ record }: RecordTap<Share>): unknown =>
    this.keypad.show(record, 'SelectedNewPaymentVal');

  onTap = async ({ key }: KeyTap): Promise<void> => {
    if (key === 'AutoAllocate') this.autoAllocateInvoiceValue();
    if (key === 'ConfirmInvoiceSelected') await this.#confirm();
  };

  /** The oldest first. */
  autoAllocateInvoiceValue(): void {
    const { collection } = this.screen;
    const { toMoney } = collection;
    // The allowance is passed as 0, so what gets divided is the receipt's total alone.
    const money = { paid: collection.receipt.ReceiptTotalVal, InvoiceCustomAllowance: 0, toMoney };
    for (const invoice of settleInvoices(collection.ticked, money).invoices)
      this.#values[nameOf(invoice)] = invoice.InvoiceTotalPaidVal;
  }

  async #confirm(): Promise<void> {
    const { collection, core, utils } = this.screen;
    // Both too much and too little stop here; the shares have to match the receipt exactly.
    if (this.left !== 0) {
      const total = utils.moneyText(collection.receipt.ReceiptTotalVal);
      return core.showMessage('CollectedExceedInvoiceSelection', [total]);
    }
    // Hands over a copy, as the record here can still be written to. The collection must have the
    // shares before the payment is confirmed.
    collection.change({ shares: { ...this.#values } });
    await this.screen.onConfirmPaymentButtonTap();
  }
}
