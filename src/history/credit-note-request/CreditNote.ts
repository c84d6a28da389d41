/**
 * What a customer asks back of an invoice: which of its items, and how much of each. It knows no screen. What was entered is kept, and all
 * sums follow from it.
 */
import type { App } from '../../app.ts';
import { grouped, sumOf } from '../../base/arrays.ts';
import type { TaxGroup } from '../../core/product/pricing.ts';
import { exact } from '../../core/utils/numbers.ts';
import type { RequestedBefore } from '../../data/tables/creditNoteRequests.ts';
import type { EarlierInvoice, EarlierLine } from '../../data/tables/earlierInvoices.ts';
import type { Item } from '../../data/tables/items.ts';

/** An item of an invoice, with all its lines there. */
export interface InvoicedItem {
  ItemID: number;
  ItemNumber: string;
  /** Nothing where the company does not sell it any more. */
  item: Item | undefined;
  lines: readonly EarlierLine[];
  InvoiceItemQty: number;
  InvoiceItemPrice: number;
  /** What the customer has paid for it. */
  InvoiceItemTotalVal: number;
  /** How much of that was asked back before, and how much he still can ask for: less, where goods came back. */
  requested: number;
  remaining: number;
}

/** What is on an invoice, as the downloaded data or the company tell it. */
export interface ToldInvoice {
  lines: readonly EarlierLine[];
  history: readonly RequestedBefore[];
}

/** The company's answer. It stays as it is, while goods go on to come back on this device, and money to be asked for. */
export interface AnsweredInvoice extends ToldInvoice {
  /** The numbers of the documents that are off it. */
  counted: ReadonlySet<string>;
}

/** What is left of an invoice, item by item. */
export interface InvoiceLeft {
  items: readonly InvoicedItem[];
  /** Where the device does not know the invoice. */
  answer?: AnsweredInvoice | undefined;
}

/** The items of an invoice, as far as the company says what is left of them. */
export function invoicedItems(
  lines: readonly EarlierLine[],
  history: readonly RequestedBefore[],
  items: ReadonlyMap<number, Item> = new Map(),
): InvoicedItem[] {
  const before = new Map(history.map((row) => [row.ItemID, row]));
  return [...grouped(lines, ({ ItemID }) => ItemID)].flatMap(([ItemID, all]): InvoicedItem[] => {
    const row = before.get(ItemID);
    if (!row) return [];
    const paid = exact(sumOf(all, ({ InvoiceItemTotalVal }) => InvoiceItemTotalVal));
    const remaining = Math.min(paid, Math.max(0, row.ItemCreditNoteRequestRemainVal));
    return [
      {
        ItemID,
        ItemNumber: all[0]!.ItemNumber,
        item: items.get(ItemID),
        lines: all,
        remaining,
        InvoiceItemQty: sumOf(all, ({ InvoiceItemQty }) => InvoiceItemQty),
        // Free goods may have a line of their own.
        InvoiceItemPrice: Math.max(...all.map(({ InvoiceItemPrice }) => InvoiceItemPrice)),
        InvoiceItemTotalVal: paid,
        requested: row.ItemCreditNoteRequestVal,
      },
    ];
  });
}

/** Which items can be asked for again, by the values of `CreditNoteRequestItemValidation`. Others let him choose from all. */
const OFFERED: Readonly<Record<number, (item: InvoicedItem) => boolean>> = {
  1: ({ requested }) => requested === 0,
  2: ({ remaining }) => remaining > 0,
};

type Invoice = Pick<EarlierInvoice, 'InvoiceID' | 'InvoiceNumber' | 'InvoiceTotalVal' | 'InvoiceType'>;

export class CreditNote<Of extends Invoice = Invoice> {
  readonly invoice: Of;
  /** What the company has said of it, where the device does not know it. */
  readonly answer: InvoiceLeft['answer'];
  /** Those that he can choose from. */
  readonly items: readonly InvoicedItem[];
  /** How much of each item, as it was typed: 0.5 is half of it, 0 and 1 all of it. */
  share = 0;
  /** The share that the ticked items have. */
  applied = 0;

  readonly #app: Pick<App, 'tolka' | 'utils'>;
  readonly #all: readonly InvoicedItem[];
  #ticked: ReadonlySet<number> = new Set();

  constructor(app: Pick<App, 'tolka' | 'utils'>, invoice: Of, left: InvoiceLeft, validation = 0) {
    this.#app = app;
    this.invoice = invoice;
    this.answer = left.answer;
    this.#all = left.items;
    this.items = left.items.filter(OFFERED[validation] ?? (() => true));
  }

  // What is entered ---------------------------------------------------------------------------------------------------

  get entered() {
    return { ticked: [...this.#ticked], share: this.share, applied: this.applied };
  }

  restore({ applied, share, ticked }: CreditNote['entered']): void {
    Object.assign(this, { applied, share });
    this.#ticked = new Set(ticked);
  }

  isTicked = ({ ItemID }: InvoicedItem): boolean => this.#ticked.has(ItemID);

  /** The items that he wants something back for. */
  get chosen(): readonly InvoicedItem[] {
    return this.items.filter(this.isTicked);
  }
  get isAllChosen(): boolean {
    return this.items.length > 0 && this.chosen.length === this.items.length;
  }

  /** Whoever ticks an item has all of them at the share that he sees. */
  tick({ ItemID }: InvoicedItem): void {
    const ticked = new Set(this.#ticked);
    if (!ticked.delete(ItemID)) {
      ticked.add(ItemID);
      this.applied = this.share;
    }
    this.#ticked = ticked;
  }

  tickAll(): void {
    this.#ticked = new Set(this.isAllChosen ? [] : this.items.map(({ ItemID }) => ItemID));
    this.applied = this.share;
  }

  /** Until then a new share changes nothing. */
  apply(): void {
    this.applied = this.share;
  }

  reset(): void {
    this.restore({ ticked: [], share: 0, applied: 0 });
  }

  // What it comes to --------------------------------------------------------------------------------------------------

  get #isWhole(): boolean {
    return this.applied === 0 || this.applied === 1;
  }

  valueOf = (item: InvoicedItem): number => {
    if (!this.isTicked(item)) return 0;
    return this.#app.utils.toMoney(this.#isWhole ? item.remaining : item.remaining * this.applied);
  };

  /**
   * On e-invoices the tax is worked out for all goods of a rate together, so whole items are worth what the tax authority makes of them. It never
   * comes to more than what is left of the invoice.
   */
  get total(): number {
    const { chosen, invoice } = this;
    const { tolka, utils } = this.#app;
    const sum = utils.toMoney(sumOf(chosen, this.valueOf));
    if (!tolka.isEInvoicing() || !this.#isWhole || sum === 0) return sum;
    const lines = chosen.flatMap((item) => item.lines);
    const { totalItemTotalVal: paid } = tolka.calculateTaxValue(taxGroups(lines, utils.toMoney.bind(utils)));
    const before = (items: readonly InvoicedItem[]) =>
      sumOf(items, ({ InvoiceItemTotalVal, remaining }) => InvoiceItemTotalVal - remaining);
    const left = Math.min(paid - before(chosen), invoice.InvoiceTotalVal - before(this.#all));
    // The cent by which items may be short of it goes with the last of them: else each request would ask for one.
    const isRest = this.#all.every((item) => item.remaining === 0 || this.isTicked(item));
    return Math.max(0, utils.toMoney(isRest ? left : Math.min(left, sum)));
  }
}

/** What was paid for these lines before tax, by the rate of their tax: less their discounts, and with whatever was charged besides. */
function taxGroups(
  lines: readonly EarlierLine[],
  toMoney: (value: number) => number,
): ReadonlyMap<number, TaxGroup> {
  const groups = grouped(lines, ({ InvoiceItemTaxPer }) => InvoiceItemTaxPer);
  return new Map(
    [...groups].map(([rate, ofRate]) => {
      const total = (value: (line: EarlierLine) => number | null) =>
        sumOf(ofRate, (line) => toMoney(value(line) ?? 0));
      return [
        rate,
        {
          totalItemQtyPriceVal: total(
            ({ InvoiceItemStampVal, InvoiceItemTaxVal, InvoiceItemTotalVal }) =>
              InvoiceItemTotalVal - InvoiceItemTaxVal - (InvoiceItemStampVal ?? 0),
          ),
          totalExtrachargeVal: 0,
          totalItemTotalDiscountVal: 0,
          totalItemTaxExciseTotalVal: 0,
          totalItemTaxBonusVal: total(({ InvoiceItemTaxBonusVal }) => InvoiceItemTaxBonusVal),
          totalItemStampVal: total(({ InvoiceItemStampVal }) => InvoiceItemStampVal),
        },
      ];
    }),
  );
}
