/**
 * The money that a salesman holds, as he counts it: what there should be, what he has entered, and the difference. Only cash is typed; any other
 * payment is there or not.
 *
 *   readonly count = new MoneyCount(this, 'deposit');
 *   await this.count.read(); // in `initPanel`
 *
 *   html`<div class="body">${countedMoney(this.count)}</div>
 *     <footer class="foot" …>${countTotals(this.count)} <div class="acts">…</div></footer>`
 *
 * What it comes to is in `totals`, what he hands on in `entered`, and what outlives a killed app in `kept`.
 */
import { sumOf } from '../../base/arrays.ts';
import {
  CASH,
  type HandedOn,
  type HeldLine,
  heldLineKey,
  heldLines,
  paymentNumber,
} from '../../core/product/heldMoney.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { RecordStore } from '../../data/RecordStore.ts';
import type { RecordTap } from '../../kit/list.ts';
import { searchBy } from '../../kit/search.ts';
import { UnitQuantity } from '../../ui/unit-quantity/UnitQuantity.ts';
import type { Answer } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import { type CountKind, type CountReason, countKinds } from './countKinds.ts';
import { typedDifference } from './countView.ts';
import texts from './texts.ts';

/** A payment with what was entered for it, in the base currency. */
export interface CountedPayment extends HeldLine {
  TotalPaymentCountedValue: number;
}

/** What was entered for payments that are not as they were at first, by the keys of their lines, and how much there was of each. */
export type KeptCount = Readonly<
  Record<string, Pick<CountedPayment, 'TotalCurrencyValue' | 'TotalPaymentCountedValue'>>
>;

const byNumber = searchBy<CountedPayment>(({ PaymentNumber }) => [PaymentNumber]);

export class MoneyCount {
  readonly screen: ScreenController;
  readonly reason: CountReason;
  readonly store = new RecordStore<CountedPayment>();
  readonly keypad: UnitQuantity<CountedPayment>;
  /** Told of each change. */
  onChange?: () => void;
  #restored: KeptCount = {};

  constructor(screen: ScreenController, reason: CountReason) {
    this.screen = screen;
    this.reason = reason;
    const { utils } = screen;
    this.keypad = new UnitQuantity<CountedPayment>(screen, {
      title: (line) => this.nameOf(line),
      about: ({ TotalCurrencyValue }) => screen.text(texts.of, utils.moneyText(TotalCurrencyValue)),
      difference: (line, typed) => typedDifference(this, line, typed),
      // Where no box takes all of it.
      keys: ({ TotalCurrencyValue: value, TotalPaymentCountedValue: typed }) =>
        this.kind.canLeaveOut || typed === value
          ? []
          : [{ key: this.kind.keys[1], text: screen.text(texts.all, utils.moneyText(value)), value }],
      fieldList: [
        {
          fieldName: 'TotalPaymentCountedValue',
          fieldType: 'money',
          title: reason === 'closing' ? texts.counted : texts.handedOver,
          confirm: this.confirmTotalPaymentCountedValue,
        },
      ],
    });
  }

  get kind(): CountKind {
    return countKinds[this.reason];
  }

  /** Takes what he holds now. What he has entered stays, as far as that is still there. */
  async read(): Promise<void> {
    const { data, tolka } = this.screen;
    const before = { ...this.#restored, ...byKey(this.store.allRows) };
    this.#restored = {};
    const payments = await data.transaction((tx) => tolka.getSettlementVouchersData(tx));
    this.keypad.close();
    this.store.load(
      heldLines(payments)
        .filter(this.kind.isListed)
        .map((line) => ({
          ...line,
          TotalPaymentCountedValue: this.#enteredFor(line, before[heldLineKey(line)]),
        })),
    );
  }

  #enteredFor({ TotalCurrencyValue }: HeldLine, before?: KeptCount[string]): number {
    const { isFullAtFirst, tooMuch } = this.kind;
    const isUntouched = !before || before.TotalPaymentCountedValue === before.TotalCurrencyValue;
    if (isFullAtFirst && isUntouched) return TotalCurrencyValue;
    const entered = before?.TotalPaymentCountedValue ?? 0;
    return tooMuch === 'counted' ? entered : Math.min(entered, TotalCurrencyValue);
  }

  get kept(): KeptCount {
    return byKey(
      this.store.allRows.filter((line) => line.TotalPaymentCountedValue !== this.#enteredFor(line)),
    );
  }
  /** Takes up again what was kept: the next `read` finds it. */
  restore(kept: KeptCount): void {
    this.#restored = kept;
  }

  get totals() {
    const { utils } = this.screen;
    const { allRows } = this.store;
    const TotalPaymentValue = utils.toMoney(sumOf(allRows, ({ TotalCurrencyValue }) => TotalCurrencyValue));
    const counted = utils.toMoney(sumOf(allRows, (line) => line.TotalPaymentCountedValue));
    return {
      /** What there should be. */
      TotalPaymentValue,
      TotalPaymentCountedValue: counted,
      /** What is missing; below 0, what is too much. */
      TotalPaymentVariencesValue: utils.toMoney(TotalPaymentValue - counted),
    };
  }

  /** What he hands on. */
  get entered(): HandedOn[] {
    return this.store.allRows
      .filter(({ TotalPaymentCountedValue }) => TotalPaymentCountedValue > 0)
      .map((line) => ({ line, value: line.TotalPaymentCountedValue }));
  }

  /** Cash by its currency, where he holds several; others by their kind. */
  nameOf(line: CountedPayment): string {
    const name = this.screen.lan(line, 'PaymentType');
    const isForeign = line.TotalPaymentValue !== line.TotalCurrencyValue;
    return line.PaymentType === CASH && isForeign ? `${name} ${line.CurrencySymbol ?? ''}`.trim() : name;
  }
  numberOf = ({ PaymentNumber }: CountedPayment): string => paymentNumber(PaymentNumber);

  // Entering ----------------------------------------------------------------------------------------------------------

  onListTap = async ({ key, record }: RecordTap<CountedPayment>): Promise<void> => {
    const [typed, whole] = this.kind.keys;
    if (key === typed) await this.keypad.show(record, 'TotalPaymentCountedValue');
    if (key !== whole) return;
    if (this.keypad.itemRecord === record) this.keypad.close();
    const isWhole = record.TotalPaymentCountedValue === record.TotalCurrencyValue;
    this.#enter(record, isWhole ? 0 : record.TotalCurrencyValue);
  };

  confirmTotalPaymentCountedValue = (line: CountedPayment, value: number): Answer => {
    const { tooMuch } = this.kind;
    if (value > line.TotalCurrencyValue && tooMuch !== 'counted') {
      if (tooMuch === 'forgotten') return true;
      return this.screen.refuse(tooMuch, this.screen.utils.moneyText(line.TotalCurrencyValue));
    }
    this.#enter(line, this.screen.utils.toMoney(value));
    return true;
  };

  #enter(line: CountedPayment, value: number): void {
    line.TotalPaymentCountedValue = value;
    this.#changed();
  }

  /** Closing a day begins with everything again; who hands money on, with nothing. */
  reset(): void {
    this.keypad.close();
    for (const line of this.store.allRows)
      line.TotalPaymentCountedValue = this.reason === 'closing' ? line.TotalCurrencyValue : 0;
    this.#changed();
  }
  #changed(): void {
    this.store.refresh();
    this.onChange?.();
  }

  /** For the search of the title bar. */
  search(text: string): void {
    this.store.clearFilter();
    if (text) this.store.search(byNumber(text));
  }
}

const byKey = (lines: readonly CountedPayment[]): KeptCount =>
  Object.fromEntries(
    lines.map((line) => {
      const { TotalCurrencyValue, TotalPaymentCountedValue } = line;
      return [heldLineKey(line), { TotalCurrencyValue, TotalPaymentCountedValue }];
    }),
  );
