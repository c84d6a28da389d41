/** A payment while it is being filled in on its page, and the table of the fields that each kind of payment has there. */
import { toDateTolkaString, toDMYString } from '../../base/dates.ts';
import type { Text } from '../../base/translations.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { BankAccount, CreditCardType } from '../../data/tables/payments.ts';
import { toldRate } from './exchangeRates.ts';
import type { PaymentLimits } from './paymentChecks.ts';
import type { PaymentLookups } from './paymentFacts.ts';
import { ATM, CHEQUE, CREDIT_CARD, WIRE_TRANSFER } from './paymentKinds.ts';
import type { PaymentLine } from './paymentOf.ts';
import texts from './texts.ts';

/** A copy, so that leaving the page without confirmation changes nothing. */
export class EditedPayment {
  line: PaymentLine;
  readonly #start: PaymentLine;
  #toMoney: (value: number) => number;
  /** What the app has filled in, as long as nobody types another amount. */
  #filledIn: () => number;
  /** Cash of which the customer gets change: what is typed is what he hands over. */
  #givesChange: boolean;

  constructor(
    line: PaymentLine,
    toMoney: (value: number) => number,
    filledIn = () => 0,
    givesChange = false,
  ) {
    this.line = line;
    this.#start = line;
    this.#toMoney = toMoney;
    this.#filledIn = filledIn;
    this.#givesChange = givesChange;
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
  /** As it is told and typed. */
  get toldRate(): number {
    return toldRate(this.ExchangeRate);
  }

  /** The amount in the company's own currency. It gives that in the payment's currency, and the other way round. */
  get Value(): number {
    return this.line.Value ?? this.#filledIn();
  }
  set Value(Value: number) {
    if (this.#givesChange) {
      this.forgetValue();
      this.change({ Received: Value });
    } else this.change({ Value, ValueInSelected: undefined });
  }
  /** Whether somebody has typed the amount, or the app fills it in. */
  get isTyped(): boolean {
    return (this.line.Value ?? this.line.Received) !== undefined;
  }
  /** Has the app fill in the amount again. */
  forgetValue(): void {
    const { Received: _, Value: __, ValueInSelected: ___, ...line } = this.line;
    this.line = line;
  }

  get ValueInSelected(): number {
    return this.line.ValueInSelected ?? this.#toMoney(this.Value * this.ExchangeRate);
  }
  set ValueInSelected(ValueInSelected: number) {
    this.change({ ValueInSelected, Value: this.#toMoney(ValueInSelected / this.ExchangeRate) });
  }

  /** Takes another rate: what the customer has handed over stays what it is, and is worth something else. */
  exchangeAt(ExchangeRate: number): void {
    const { ValueInSelected } = this;
    this.change({ ExchangeRate });
    if (this.line.Value !== undefined) this.ValueInSelected = ValueInSelected;
  }
}

// The fields -----------------------------------------------------------------------------------------------------------

/** What the fields have to know of their page. */
interface FieldsPage {
  readonly screen: ScreenController;
  readonly lookups: PaymentLookups;
  readonly rules: PaymentLimits;
}

/** Something that is filled in for the kinds of payments that it names. */
export interface PaymentField {
  /** The key of its tap: the column that it fills, or the field of the keypad. */
  key: string;
  name: Text;
  kinds: readonly number[];
  isWide?: true;
  isOffered?: (page: FieldsPage, edited: EditedPayment) => boolean;
  text: (page: FieldsPage, edited: EditedPayment) => string;
  ask: Ask;
}

/** How it is filled in: typed, or chosen. */
type Ask =
  | { by: 'keypad' }
  | { by: 'date' }
  | { by: 'note' }
  | { by: 'text' }
  | {
      by: 'list';
      valueField: string;
      displayField: string;
      rows: (page: FieldsPage, edited: EditedPayment) => readonly object[];
      /** What else changes with the choice. */
      take: (chosen: never, edited: EditedPayment, page: FieldsPage) => Partial<PaymentLine>;
    };

const ALL = [CHEQUE, CREDIT_CARD, ATM, WIRE_TRANSFER];

/** A field with one of several records, which the payment names by its number. */
function choice(
  column: keyof PaymentLine & string,
  name: Text,
  kinds: readonly number[],
  shown: {
    id?: string;
    displayField: string;
    rows: (lookups: PaymentLookups, line: PaymentLine) => readonly object[];
  },
  more: Pick<PaymentField, 'isOffered' | 'isWide'> & {
    take?: (chosen: never, edited: EditedPayment, page: FieldsPage) => Partial<PaymentLine>;
  } = {},
): PaymentField {
  const { displayField, id: valueField = column } = shown;
  const {
    take = (chosen: object) => ({ [column]: (chosen as Record<string, number>)[valueField] }),
    ...offered
  } = more;
  const rows = ({ lookups }: FieldsPage, { line }: EditedPayment) => shown.rows(lookups, line);
  return {
    key: column,
    name,
    kinds,
    ...offered,
    text(page, edited) {
      const id = edited.line[column];
      const chosen = rows(page, edited).find((row) => (row as Record<string, unknown>)[valueField] === id);
      if (!chosen) return '';
      const whole = (chosen as Record<string, unknown>)[displayField];
      return typeof whole === 'string' ? whole : page.screen.lan(chosen as never, displayField as never);
    },
    ask: { by: 'list', valueField, displayField, rows, take },
  };
}

const isForeign = ({ lookups }: FieldsPage, { line }: EditedPayment): boolean =>
  line.CurrencyID !== lookups.currencies[0]?.CurrencyID;

/** The rate as people say it, from the stronger currency: "1 USD = 3.75 SAR". */
export function exchangeText(page: FieldsPage, edited: EditedPayment): string {
  const { screen, lookups } = page;
  const { ExchangeRate: rate, toldRate: worth } = edited;
  if (rate === 0) return '';
  const own = lookups.currencies[0]?.CurrencySymbol;
  const [one, other] = rate < 1 ? [symbolOf(page, edited), own] : [own, symbolOf(page, edited)];
  const decimals = Math.max(2, String(worth).split('.')[1]?.length ?? 0);
  return `1 ${one} = ${screen.utils.numberText(worth, decimals)} ${other}`;
}

const symbolOf = ({ lookups }: FieldsPage, { line }: EditedPayment): string =>
  lookups.currencies.find(({ CurrencyID }) => CurrencyID === line.CurrencyID)?.CurrencySymbol ?? '';

const number = (name: Text, kinds: readonly number[]): PaymentField => ({
  key: 'Number',
  name,
  kinds,
  text: (_, edited) => edited.Number,
  ask: { by: 'keypad' },
});
const date = (name: Text, kinds: readonly number[]): PaymentField => ({
  key: 'CheckDate',
  name,
  kinds,
  text: (_, { line }) => toDMYString(line.CheckDate),
  ask: { by: 'date' },
});

/** Cards and numbers belong to their account: another one forgets them. What was filled in before any was chosen stays. */
const takeAccount = ({ BankAccountID }: BankAccount, { line }: EditedPayment): Partial<PaymentLine> => ({
  BankAccountID,
  ...(line.BankAccountID &&
    line.BankAccountID !== BankAccountID && { CreditCardTypeID: undefined, CommissionRatio: 0, Number: '' }),
});

const takeCard = (chosen: CreditCardType, { line }: EditedPayment): Partial<PaymentLine> => ({
  CreditCardTypeID: chosen.CreditCardTypeID,
  CommissionRatio: chosen.CreditCardCommissionRatio,
  BankAccountID: line.BankAccountID ?? chosen.CreditCardDefBankAccountID,
  // Some cards go by one number for all.
  Number: chosen.MustFillCreditCardNumber === 0 ? (chosen.DefaultCreditCardNumber ?? '') : '',
});

export const paymentFields: readonly PaymentField[] = [
  {
    key: 'Value',
    name: texts.amount,
    kinds: ALL,
    isWide: true,
    text: ({ screen }, { Value }) => (Value > 0 ? screen.utils.moneyText(Value) : ''),
    ask: { by: 'keypad' },
  },
  choice(
    'CurrencyID',
    texts.currency,
    ALL,
    { displayField: 'CurrencyName', rows: ({ currencies }) => currencies },
    {
      isOffered: ({ lookups, screen }) =>
        lookups.currencies.length > 1 && screen.tolka.getSetting('MultiCurrencyMode', 0) === 1,
      take: ({ CurrencyID, CurrencyLastConvRate: ExchangeRate }: PaymentLookups['currencies'][number]) => ({
        CurrencyID,
        ExchangeRate,
        ValueInSelected: undefined,
      }),
    },
  ),
  {
    key: 'ValueInSelected',
    name: texts.amountIn,
    kinds: ALL,
    isOffered: isForeign,
    text: (page, edited) =>
      `${page.screen.utils.moneyText(edited.ValueInSelected)} ${symbolOf(page, edited)}`,
    ask: { by: 'keypad' },
  },
  {
    key: 'ExchangeRate',
    name: texts.rate,
    kinds: ALL,
    isOffered: isForeign,
    text: exchangeText,
    ask: { by: 'keypad' },
  },
  choice(
    'BankAccountID',
    texts.account,
    [CREDIT_CARD, ATM, WIRE_TRANSFER],
    {
      displayField: 'BankAccountDescription',
      rows: ({ accounts }, line) => accounts.get(line.PaymentTypeID) ?? [],
    },
    { take: takeAccount },
  ),
  choice(
    'CreditCardTypeID',
    texts.cardType,
    [CREDIT_CARD],
    {
      displayField: 'CreditCardTypeName',
      rows: ({ cardTypes }, { BankAccountID }) =>
        cardTypes.filter((one) => !BankAccountID || one.CreditCardDefBankAccountID === BankAccountID),
    },
    { take: takeCard },
  ),
  number(texts.chequeNumber, [CHEQUE]),
  number(texts.cardNumber, [CREDIT_CARD]),
  number(texts.paymentNumber, [ATM]),
  number(texts.transferNumber, [WIRE_TRANSFER]),
  date(texts.dueDate, [CHEQUE]),
  date(texts.transferDate, [WIRE_TRANSFER]),
  choice(
    'BankID',
    texts.bank,
    [CHEQUE],
    { displayField: 'Bank', rows: ({ banks }) => banks },
    {
      // Branches belong to their bank.
      take: ({ BankID }: { BankID: number }) => ({ BankID, BankBranchID: undefined }),
    },
  ),
  choice(
    'BankBranchID',
    texts.branch,
    [CHEQUE],
    {
      displayField: 'BankBranch',
      rows: ({ branches }, { BankID }) => branches.filter((one) => !BankID || one.BankID === BankID),
    },
    {
      take: ({ BankBranchID, BankID }: { BankBranchID: number; BankID: number }) => ({
        BankBranchID,
        BankID,
      }),
    },
  ),
  choice(
    'DepositBankID',
    texts.depositBank,
    [CHEQUE],
    {
      id: 'BankID',
      displayField: 'Bank',
      rows: ({ banks }) => banks,
    },
    { isOffered: ({ rules }) => rules.needsDepositBank },
  ),
  choice(
    'DrawerID',
    texts.drawer,
    [CHEQUE],
    { displayField: 'DrawerName', rows: ({ drawers }) => drawers },
    {
      isOffered: ({ lookups, rules }) => rules.needsDrawer || lookups.drawers.length > 0,
    },
  ),
  {
    key: 'ExpiryDate',
    name: texts.cardExpiry,
    kinds: [CREDIT_CARD, ATM],
    isOffered: ({ rules }) => rules.hasCardDetails,
    // As long as nobody says, the day of the payment stands there.
    text: ({ screen }, { line }) =>
      (line.ExpiryDate ?? '').slice(0, 8) > toDateTolkaString(screen.now()).slice(0, 8)
        ? toDMYString(line.ExpiryDate)
        : '',
    ask: { by: 'date' },
  },
  {
    key: 'Authorization',
    name: texts.authorization,
    kinds: [CREDIT_CARD, ATM],
    isOffered: ({ rules }) => rules.hasCardDetails,
    text: (_, { line }) => line.Authorization ?? '',
    ask: { by: 'text' },
  },
  {
    key: 'CheckOwner',
    name: texts.chequeOwner,
    kinds: [CHEQUE],
    isWide: true,
    text: (_, { line }) => line.CheckOwner ?? '',
    ask: { by: 'text' },
  },
  {
    key: 'PaymentNote',
    name: texts.note,
    kinds: ALL,
    isWide: true,
    text: (_, { line }) => line.PaymentNote ?? '',
    ask: { by: 'note' },
  },
];
