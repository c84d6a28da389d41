/** The money that a salesman holds, one kind of payment at a time. What he has handed on stands among his cash, below 0. */
import { html, nothing, type TemplateResult } from 'lit';
import { grouped, sumOf } from '../../base/arrays.ts';
import { toDMYString } from '../../base/dates.ts';
import { readObject } from '../../base/encodings.ts';
import type { Text } from '../../base/translations.ts';
import { heldLineKey, paymentNumber, type SettlementVoucher } from '../../core/product/heldMoney.ts';
import { REFUSED, ScreenController } from '../../core/screens/ScreenController.ts';
import { screen } from '../../core/screens/screen.ts';
import { round } from '../../core/utils/numbers.ts';
import { HandInKind } from '../../data/tables/cashTransfers.ts';
import { type KeyTap, label } from '../../kit/label.ts';
import { list, type RecordTap } from '../../kit/list.ts';
import { code } from '../../kit/number.ts';
import { fact } from '../../kit/parts.ts';
import { CASH, GEIDEA, GEIDEA_NEARPAY, HALA, LOYALTY_POINTS } from '../../ui/payment/paymentKinds.ts';
import texts from './texts.ts';

/** Small payments, of which there are many: they are shown day by day. */
const BY_DAY: readonly number[] = [HALA, LOYALTY_POINTS, GEIDEA, GEIDEA_NEARPAY];

/** Payments together: those of a kind, or of a day. Their sum is in the company's currency, whatever they were paid in. */
export interface HeldTogether {
  key: string;
  payments: readonly SettlementVoucher[];
  value: number;
}

const together = (groups: ReadonlyMap<string, readonly SettlementVoucher[]>): HeldTogether[] =>
  [...groups].map(([key, payments]) => ({
    key,
    payments,
    value: round(
      sumOf(payments, ({ TotalCurrencyValue }) => TotalCurrencyValue),
      6,
    ),
  }));

/** By the numbers of their kinds, and of each kind the newest first. Of a cheque that was handed on nothing is left. */
export function heldKinds(payments: readonly SettlementVoucher[]): HeldTogether[] {
  const held = payments
    .filter(({ TotalCurrencyValue }) => TotalCurrencyValue !== 0)
    .sort((a, b) => a.PaymentType - b.PaymentType || b.PaymentDate.localeCompare(a.PaymentDate));
  return together(grouped(held, ({ PaymentType }) => String(PaymentType)));
}

export const heldDays = (payments: readonly SettlementVoucher[]): HeldTogether[] =>
  together(grouped(payments, ({ PaymentDate }) => PaymentDate.slice(0, 8)));

export class CashInHandController extends ScreenController {
  kinds: readonly HeldTogether[] = [];
  selected!: HeldTogether;
  /** The days of the selected kind. It begins with single payments, until he chooses a kind himself. */
  days: readonly HeldTogether[] | undefined;
  /** The payments and days whose details are seen. */
  readonly open = new Set<string>();

  async initPanel(): Promise<unknown> {
    this.kinds = heldKinds(await this.data.transaction((tx) => this.tolka.getSettlementVouchersData(tx)));
    const [first] = this.kinds;
    if (!first) return REFUSED;
    this.selected = first;
    return true;
  }

  onPaymentTypesLabelTap({ key }: KeyTap): void {
    const kind = this.kinds.find((one) => one.key === key);
    if (!kind) return;
    this.selected = kind;
    this.days = BY_DAY.includes(Number(key)) ? heldDays(kind.payments) : undefined;
    for (const day of this.days ?? []) this.open.delete(day.key);
  }

  onDetailsListLabelTap({ record }: RecordTap<SettlementVoucher | HeldTogether>): void {
    const key = keyOf(record);
    if (!this.open.delete(key)) this.open.add(key);
  }

  onConfirmLabelTap({ key }: KeyTap): void {
    if (key === 'ok') this.close();
  }
}

const keyOf = (record: SettlementVoucher | HeldTogether): string =>
  'key' in record ? record.key : heldLineKey(record);

// How it is seen --------------------------------------------------------------------------------------------------------

type Screen = CashInHandController;

function cashInHandView(screen: Screen): TemplateResult {
  const { days, kinds, selected, utils } = screen;
  const { payments, value } = selected;
  const rows: readonly (SettlementVoucher | HeldTogether)[] = days ?? payments;
  const amountOf = (row: SettlementVoucher | HeldTogether) =>
    'key' in row ? row.value : row.TotalCurrencyValue;
  return html`<div class="chips" role="group" aria-label=${screen.text(texts.kinds)} ${label({ tap: screen.onPaymentTypesLabelTap })}>
      ${kinds.map((kind) => html`<button class="chip" key=${kind.key} aria-pressed=${kind === selected}>${nameOf(screen, kind)}</button>`)}
    </div>
    <div class="figure hero"><span>${screen.text(texts.payments, payments.length)}</span>${utils.money(value)}</div>
    <div class="picks long" style=${utils.amountsStyle(rows, amountOf)}>${list({
      rows,
      key: keyOf,
      row: (row) => ('key' in row ? dayRow(screen, row) : paymentRow(screen, row)),
      tap: screen.onDetailsListLabelTap,
    })}</div>
    <div class="acts" ${label({ tap: screen.onConfirmLabelTap })}>
      <button class="btn main" key="ok">${screen.text('close')}</button>
    </div>`;
}

const nameOf = (screen: Screen, { payments }: HeldTogether): string =>
  screen.lan(payments[0]!, 'PaymentType');

function dayRow(screen: Screen, day: HeldTogether): TemplateResult {
  const { key, payments, value } = day;
  const isOpen = screen.open.has(key);
  return html`<button class="row" key="day" aria-expanded=${isOpen}>
      <span class="name">${screen.utils.dayText(payments[0]!.PaymentDate)}</span>
      <span class="end">${screen.utils.money(value)}</span>
      <span class="meta"><span>${screen.text(texts.payments, payments.length)}</span></span>
    </button>
    ${isOpen ? payments.map((payment) => html`<div class="pack">${details(screen, payment, true)}</div>`) : nothing}`;
}

/** What has left his hand without a voucher, by the type in place of that. It has no number that people know either. */
const leftWithout: Readonly<Record<number, Text>> = {
  /** A colleague has not answered yet. */
  0: texts.setAside,
  [HandInKind.bank]: texts.deposited,
  [HandInKind.company]: texts.handedIn,
};
const documentOf = (screen: Screen, payment: SettlementVoucher): string =>
  screen.lan(payment, 'VouTypeName') || screen.text(leftWithout[payment.VoucherType] ?? '');
const numberOf = ({ VoucherNumber, VoucherType }: SettlementVoucher) =>
  leftWithout[VoucherType] ? '' : code(VoucherNumber);

/** A cheque is known by its number, cash by the document that it came with. */
function paymentRow(screen: Screen, payment: SettlementVoucher): TemplateResult {
  const number = payment.PaymentType === CASH ? '' : paymentNumber(payment.PaymentNumber);
  const isOpen = screen.open.has(heldLineKey(payment));
  const due = toDMYString(payment.CheckDueDate);
  return html`<button class="row" key="payment" aria-expanded=${isOpen}>
      <span class="name">${number ? code(number) : documentOf(screen, payment)}</span>
      <span class="end">${screen.utils.money(payment.TotalCurrencyValue)}</span>
      <span class="meta"><span>${screen.utils.getTimeStamp(payment.PaymentDate)}</span><span>${due ? screen.text(texts.dueOn, due) : numberOf(payment)}</span></span>
    </button>
    ${isOpen ? html`<div class="pack">${details(screen, payment)}</div>` : nothing}`;
}

/** What is known of a payment besides. Of a day's payments each has its amount here. */
function details(screen: Screen, payment: SettlementVoucher, isOfDay = false): TemplateResult {
  const { utils } = screen;
  const { CheckDueDate, CurrencySymbol, TotalCurrencyValue, TotalPaymentValue } = payment;
  const reply = readObject(payment.PaymentInfo);
  const told = (...names: string[]) => {
    const name = names.find((one) => reply[one]);
    return name && code(String(reply[name]));
  };
  const isForeign = TotalPaymentValue !== TotalCurrencyValue;
  const all: [name: Text | string, value: unknown][] = [
    [utils.toLocalizationString(payment.PaymentDate, true), isOfDay && utils.money(TotalCurrencyValue)],
    [texts.paidIn, isForeign && code(`${utils.moneyText(TotalPaymentValue)} ${CurrencySymbol ?? ''}`)],
    [documentOf(screen, payment), numberOf(payment)],
    [texts.bank, screen.lan(payment, 'Bank')],
    [texts.due, toDMYString(CheckDueDate)],
    [texts.reference, told('rrn', 'retrieval_reference_number')],
    [texts.terminal, told('terminal_id', 'tid')],
    [texts.cashier, told('cashierMobileNumber')],
  ];
  return html`<dl class="facts">${all.map(([name, value]) => fact(screen.text(name), value))}</dl>`;
}

declare global {
  interface Screens {
    'tolka-cashinhand': CashInHandController;
  }
}

export default screen({
  type: 'cashinhand',
  controller: CashInHandController,
  view: cashInHandView,
  titlebar: { title: texts.title },
});
