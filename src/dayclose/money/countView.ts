/** Draws money that is counted: the payments above, what they come to below. */
import { html, nothing, type TemplateResult } from 'lit';
import { sumOf } from '../../base/arrays.ts';
import { toDMYString } from '../../base/dates.ts';
import { CASH } from '../../core/product/heldMoney.ts';
import { icon } from '../../kit/icon.ts';
import { list } from '../../kit/list.ts';
import { code } from '../../kit/number.ts';
import { blank, tick } from '../../kit/parts.ts';
import { figures } from '../../ui/payment/figures.ts';
import type { CountedPayment, MoneyCount } from './MoneyCount.ts';
import texts from './texts.ts';

/** The list; the screen puts it into its body. `none` says why it is empty. */
export function countedMoney(count: MoneyCount, none = blank('cash', count.screen.text(texts.nothing))) {
  const { screen, store } = count;
  const isSearched = store.count < store.totalCount;
  return list({
    store,
    row: (line, index) => html`<div>${head(count, line, index)}${row(count, line)}</div>`,
    key: ({ CurrencyID, PaymentNumber, PaymentType, VoucherNumber, VoucherType }) =>
      [PaymentType, CurrencyID, VoucherType, VoucherNumber, PaymentNumber].join(' '),
    seek: count.keypad.seek,
    tap: count.onListTap,
    blank: isSearched ? blank('search', screen.text(texts.nothingFound)) : none,
  });
}

/** Cash is a line of its own; of the others there can be many of a kind. */
function head({ screen, store }: MoneyCount, line: CountedPayment, index: number) {
  if (line.PaymentType === CASH || store.getAt(index - 1)?.PaymentType === line.PaymentType) return nothing;
  const ofKind = store.rows.filter(({ PaymentType }) => PaymentType === line.PaymentType);
  const value = screen.utils.toMoney(sumOf(ofKind, ({ TotalCurrencyValue }) => TotalCurrencyValue));
  return html`<h2 class="head"><span>${screen.lan(line, 'PaymentType')}</span>${screen.utils.money(value)}</h2>`;
}

const row = (count: MoneyCount, line: CountedPayment): TemplateResult =>
  line.PaymentType === CASH ? cashRow(count, line) : otherRow(count, line);

function cashRow(count: MoneyCount, line: CountedPayment): TemplateResult {
  const { keypad, kind, screen } = count;
  const { TotalCurrencyValue, TotalPaymentCountedValue: value } = line;
  return html`<button class="row ${line === keypad.itemRecord ? 'on' : ''}" key=${kind.keys[0]}>
    <span class="name">${count.nameOf(line)}</span>
    <span class="end ${value === 0 ? '' : 'entered'}">${screen.utils.money(value)}</span>
    <span class="meta"><span>${screen.text(texts.of, screen.utils.moneyText(TotalCurrencyValue))}</span>${own(count, line)}</span>
  </button>`;
}

/** What it says on the notes, where these are of another currency. */
function own({ screen }: MoneyCount, line: CountedPayment) {
  const { CurrencySymbol, TotalCurrencyValue, TotalPaymentValue } = line;
  if (TotalPaymentValue === TotalCurrencyValue) return nothing;
  return html`<span>${code(`${screen.utils.moneyText(TotalPaymentValue)} ${CurrencySymbol ?? ''}`)}</span>`;
}

function otherRow(count: MoneyCount, line: CountedPayment): TemplateResult {
  const { kind, screen } = count;
  const { CheckDueDate, TotalCurrencyValue, TotalPaymentCountedValue, VoucherNumber } = line;
  const bank = screen.lan(line, 'Bank');
  const isGone = TotalCurrencyValue === 0;
  const cells = html`<span class="name">${code(count.numberOf(line) || VoucherNumber)}</span>
    <span class="end">${screen.utils.money(TotalCurrencyValue)}</span>
    <span class="meta">
      ${bank ? html`<span>${bank}</span>` : nothing}
      ${CheckDueDate ? html`<span>${screen.text(texts.due, toDMYString(CheckDueDate))}</span>` : nothing}
      ${own(count, line)}
      ${isGone ? html`<span class="state">${screen.text(texts.isGone)}</span>` : nothing}
    </span>`;
  if (!kind.canLeaveOut) return html`<div class="row past">${cells}</div>`;
  const isOn = TotalPaymentCountedValue > 0;
  return html`<button class="row check" role="checkbox" aria-checked=${isOn} key=${kind.keys[1]}>${tick(isOn)}${cells}</button>`;
}

// What it comes to ------------------------------------------------------------------------------------------------------

/** For the foot of the screen. */
export function countTotals({ reason, screen, totals }: MoneyCount): TemplateResult {
  const {
    TotalPaymentCountedValue: entered,
    TotalPaymentValue: all,
    TotalPaymentVariencesValue: rest,
  } = totals;
  if (reason === 'closing')
    return html`${figures(screen, [
      [texts.expected, all, true],
      [texts.counted, entered, true],
    ])}${difference(screen, rest)}`;
  return html`${figures(screen, [
    [texts.held, all, true],
    [texts.kept, rest, true],
  ])}
    <div class="figure hero" role="status"><span>${screen.text(texts.handedOver)}</span>${screen.utils.money(entered)}</div>`;
}

/** Nobody should overlook it, whichever way it goes. */
export function difference(screen: MoneyCount['screen'], value: number): TemplateResult {
  if (value === 0)
    return html`<div class="figure" role="status"><span class="state">${icon('check')}${screen.text(texts.isRight)}</span></div>`;
  const word = screen.text(value > 0 ? texts.missing : texts.tooMuch);
  return html`<div class="figure hero" role="status">
    <span class="state warn">${icon('warn')}${word}</span>${screen.utils.money(Math.abs(value))}
  </div>`;
}
