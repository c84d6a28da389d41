/**
 * What did not get onto the invoice. Nobody looks at the screen while he scans, and the next scan closes any message: so this stays in sight
 * until somebody has seen to it.
 */
import type { Objection } from '../../ui/asking/agree.ts';
import type { Line } from '../model/lines.ts';
import { VoucherAsker } from '../voucher/asking/VoucherAsker.ts';
import type { POSInvoiceController } from './POSInvoiceController.ts';

export interface Refusal {
  /** The item, or a code that nobody knows. */
  ItemID?: number;
  code?: string;
  /** A message with its parameters. */
  why: string;
  params: readonly unknown[];
  /** How often it was scanned in vain. */
  count: number;
  /** Something has to be told of the item first, such as its batch. That settles it. */
  isOpen?: boolean;
}

export class Refusals {
  #all: readonly Refusal[] = [];
  readonly #onChange: () => void;

  /** They wait with their invoice, so whoever keeps it hears of each change. */
  constructor(onChange: () => void) {
    this.#onChange = onChange;
  }

  get all(): readonly Refusal[] {
    return this.#all;
  }
  set all(all) {
    const isSame = all.length === this.#all.length && all.every((one, index) => one === this.#all[index]);
    this.#all = all;
    // Most scans settle nothing.
    if (!isSame) this.#onChange();
  }

  add(refused: Omit<Refusal, 'count'>): void {
    const keyOf = ({ code, ItemID, params, why }: Omit<Refusal, 'count'>) =>
      JSON.stringify([code, ItemID, why, params]);
    const same = this.all.find((one) => keyOf(one) === keyOf(refused));
    const others = this.all.filter((one) => one !== same);
    this.all = [{ ...refused, count: (same?.count ?? 0) + 1 }, ...others];
  }
  drop(refusal: Refusal): void {
    this.all = this.all.filter((one) => one !== refusal);
  }
  /** It is on the invoice after all. */
  settle({ ItemID }: Pick<Line, 'ItemID'>): void {
    this.all = this.all.filter((one) => one.ItemID !== ItemID);
  }
}

/** Asks as on every voucher. What is refused while goods go over the counter it writes down, and holds nobody up. */
export class CounterAsker extends VoucherAsker {
  #counter: POSInvoiceController;
  #isNoting = false;

  constructor(screen: POSInvoiceController) {
    super(screen);
    this.#counter = screen;
  }

  protected override async tell(objection: Objection, facts: object): Promise<void> {
    const { message: why, params = [] } = objection;
    const { line } = facts as { line?: Line };
    if (!this.#isNoting || !line) return super.tell(objection, facts);
    this.#counter.refusals.add({ ItemID: line.ItemID, why, params });
  }

  async noting<Result>(work: () => Promise<Result>): Promise<Result> {
    this.#isNoting = true;
    try {
      return await work();
    } finally {
      this.#isNoting = false;
    }
  }
}
