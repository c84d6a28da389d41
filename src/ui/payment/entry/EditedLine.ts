/** A payment on its page, while it is being filled in: a copy, so that leaving the page without confirmation changes nothing. */
import type { PaymentLine } from '../payment.ts';

export class EditedLine {
  line: PaymentLine;
  readonly #start: PaymentLine;
  #toMoney: (value: number) => number;
  /** What the app has filled in, as long as nobody types another amount. */
  #filledIn: () => number;

  constructor(line: PaymentLine, toMoney: (value: number) => number, filledIn = () => 0) {
    this.line = line;
    this.#start = line;
    this.#toMoney = toMoney;
    this.#filledIn = filledIn;
  }

  change(values: Partial<PaymentLine>): void {
    this.line = { ...this.line, ...values };
  }

  /** Something was filled in, or taken back. */
  get isTouched(): boolean {
    return this.line !== this.#start;
  }

  get Number(): string {
    return this.line.Number ?? '';
  }
  get ExchangeRate(): number {
    return this.line.ExchangeRate ?? 1;
  }

  /** In the company's own currency. Each of the two amounts gives the other. */
  get Value(): number {
    return this.line.Value ?? this.#filledIn();
  }
  set Value(Value: number) {
    this.change({ Value, ValueInSelected: undefined });
  }
  /** The app fills it in again. */
  forgetValue(): void {
    const { Value: _, ValueInSelected: __, ...line } = this.line;
    this.line = line;
  }

  get ValueInSelected(): number {
    return this.line.ValueInSelected ?? this.#toMoney(this.Value * this.ExchangeRate);
  }
  set ValueInSelected(ValueInSelected: number) {
    this.change({ ValueInSelected, Value: this.#toMoney(ValueInSelected / this.ExchangeRate) });
  }

  /** What the customer has handed over stays what it is, and is worth something else. */
  exchangeAt(ExchangeRate: number): void {
    const { ValueInSelected } = this;
    this.change({ ExchangeRate });
    if (this.line.Value !== undefined) this.ValueInSelected = ValueInSelected;
  }
}
