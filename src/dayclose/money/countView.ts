/** Draws money that is counted: the payments above, what they come to below. */
import { html, nothing, type TemplateResult } from 'lit';
import { sumOf } from '../../base/arrays.ts';
import { toDMYString } from '../../base/dates.ts';
import { CASH, heldLineKey, ownValue } from '../../core/product/heldMoney.ts';
import { icon } from '../../kit/icon.ts';
import { list } from '../../kit/list.ts';
import { code } from '../../kit/number.ts';
import { blank, tick, tickKey } from '../../kit/parts.ts';
import { figures } from '../../ui/payment/figures.ts';
import type { CountedPayment, MoneyCount } from './MoneyCount.ts';
import texts from './texts.ts';

/** The list; the screen puts it into its body. `none` says why it is empty. */
export function countedMoney(count: MoneyCount, none = blank('cash', count.screen.text(texts.nothing))) {
  const { screen, store } = count;
  // Fewer rows than there are in total means that a search is on. An empty list then says that
  // nothing was found, not that he holds nothing.
  const isSearched = store.count < store.totalCount;
  const amounts = screen.utils.amountsStyle(store.rows, ({ TotalCurrencyValue }) => TotalCurrencyValue);
  return list({
    store,
    // The heading shares the element of the first payment of its kind, so the list still has one
    // item for each payment and `index` agrees with the store.
    row: (line, index) =>
      html`<div style=${amounts}>${head(count, line, index)}${line.PaymentType === CASH ? cashRow(count, line) : otherRow(count, line)}</div>`,
    key: heldLineKey,
    seek: count.keypad.seek,
    tap: count.onListTap,
    blank: isSearched ? blank('search', screen.text(texts.nothingFound)) : none,
  });
}

/** Cash is a line of its own; of the others there can be many of a kind. */
function head({ screen, store }: MoneyCount, line: CountedPayment, index: number) {
  // A heading appears where the type differs from the row before, so payments of a kind have to
  // stand together: types 2, 2, 3 give headings at 0 and 2. The first row has none before it and
  // gets one.
  if (line.PaymentType === CASH || store.getAt(index - 1)?.PaymentType === line.PaymentType) return nothing;
  // Sums the rows that are shown, so during a search the heading tells what the found payments
  // come to.
  const ofKind = store.rows.filter(({ PaymentType }) => PaymentType === line.PaymentType);
  const value = screen.utils.toMoney(sumOf(ofKind, ({ TotalCurrencyValue }) => TotalCurrencyValue));
  return html`<h2 class="head"><span>${screen.lan(line, 'PaymentType')}</span>${screen.utils.money(value)}</h2>`;
}

/** Its amount is typed; where it need not go as a whole, the box before it takes all of it. */
function cashRow(count: MoneyCount, line: CountedPayment): TemplateResult {
  const { keypad, kind, screen } = count;
  const { TotalCurrencyValue: all, TotalPaymentCountedValue: value } = line;
  const name = count.nameOf(line);
  // Compared by identity. This works because `MoneyCount` changes the amount in the record itself
  // and does not replace it.
  const isOn = line === keypad.itemRecord;
  // This key makes `onListTap` open the keypad for the amount.
  const row = html`<button class="row ${isOn ? 'on' : ''}" key=${kind.keys[0]}>
    ${kind.canLeaveOut ? nothing : icon('cash', 'lead')}
    <span class="name">${name}<small>${screen.text(texts.of, screen.utils.moneyText(all))}</small>${isForeign(line) ? html`<small>${own(count, line, all)}</small>` : nothing}</span>
    <span class="end entry amount ${isOn ? 'on' : ''} ${value === 0 ? 'none' : ''}">${screen.utils.money(value)}</span>
  </button>`;
  // Without a box, the keypad itself offers a key that fills in the whole amount.
  if (!kind.canLeaveOut) return row;
  // Of 100, an entry of 40 shows the box as mixed, 0 as empty and 100 as ticked. A tap on a mixed
  // box takes the whole, as `onListTap` clears only what is already full.
  const isPart = value > 0 && value < all;
  return html`<div class="branch" style="--depth: 0">
    ${tickKey(kind.keys[1], isPart ? 'mixed' : value > 0, screen.text(texts.all, name))}
    ${row}
  </div>`;
}

/**
 * Told by the amounts, not by a currency id: the line's own amount and its base value differ.
 */
const isForeign = (line: CountedPayment): boolean => line.TotalPaymentValue !== line.TotalCurrencyValue;

/** What it says on the notes, where these are of another currency. */
function own({ screen }: MoneyCount, line: CountedPayment, value: number) {
  if (!isForeign(line)) return nothing;
  // `value` is in the base currency and can be all of the line or just what is typed; `ownValue`
  // gives the amount in the line's own currency.
  const text = screen.utils.moneyText(ownValue({ line, value }));
  return html`<span>${code(`${text} ${line.CurrencySymbol ?? ''}`)}</span>`;
}

/**
 * A payment that is no cash goes as a whole or not at all, so it shows its full amount and has no
 * key for typing.
 */
function otherRow(count: MoneyCount, line: CountedPayment): TemplateResult {
  const { kind, screen } = count;
  const { CheckDueDate, TotalCurrencyValue, TotalPaymentCountedValue, VoucherNumber } = line;
  const bank = screen.lan(line, 'Bank');
  // A payment without a number of its own goes by the number of its voucher; `||` also passes over
  // an empty string.
  const cells = html`<span class="name">${code(count.numberOf(line) || VoucherNumber)}</span>
    <span class="end">${screen.utils.money(TotalCurrencyValue)}</span>
    <span class="meta">
      ${bank ? html`<span>${bank}</span>` : nothing}
      ${CheckDueDate ? html`<span>${screen.text(texts.due, toDMYString(CheckDueDate))}</span>` : nothing}
      ${own(count, line, TotalCurrencyValue)}
      ${TotalCurrencyValue === 0 ? html`<span class="state">${screen.text(texts.isGone)}</span>` : nothing}
    </span>`;
  // A plain element without a key: there is nothing to tap, so the payment stays counted in full.
  if (!kind.canLeaveOut) return html`<div class="row past">${icon('check', 'lead')}${cells}</div>`;
  const isOn = TotalPaymentCountedValue > 0;
  // Written as a plain attribute, the boolean comes out as the text true or false, and
  // `aria-checked` needs both. A `?` binding would drop the attribute when it is false.
  return html`<button class="row" role="checkbox" aria-checked=${isOn} key=${kind.keys[1]}>${tick(isOn)}${cells}</button>`;
}

/** What is typed leaves so much, or lacks it. */
export function typedDifference(count: MoneyCount, line: CountedPayment, typed: number): TemplateResult {
  const { reason, screen } = count;
  // Below 0 when more is typed than there is: 120 typed of 100 gives -20, which is shown as 20
  // with the word for too much.
  const rest = screen.utils.toMoney(line.TotalCurrencyValue - typed);
  const isClosing = reason === 'closing';
  const word = rest < 0 ? texts.tooMuchValue : isClosing ? texts.missingValue : texts.left;
  const text = screen.text(word, screen.utils.moneyText(Math.abs(rest)));
  // Only a closing has a right amount to hit. Elsewhere a rest of 0 just means that nothing is
  // left with him.
  if (rest === 0 && isClosing)
    return html`<span class="state">${icon('check')}${screen.text(texts.isRight)}</span>`;
  // At a closing each difference is marked, but as a warning, since it may be counted. When money
  // is handed on a rest is ordinary, and only too much is marked, as bad.
  const isOdd = isClosing || rest < 0;
  return html`${isForeign(line) ? html`${own(count, line, typed)} · ` : nothing}${isOdd ? html`<span class="state ${isClosing ? 'warn' : 'bad'}">${icon('warn')}${text}</span>` : text}`;
}

// What it comes to ------------------------------------------------------------------------------------------------------

/** For the foot of the screen. */
export function countTotals({ reason, screen, totals }: MoneyCount): TemplateResult {
  const {
    TotalPaymentCountedValue: entered,
    TotalPaymentValue: all,
    TotalPaymentVariencesValue: rest,
  } = totals;
  // At a closing the rest is a difference to explain. In the other cases the same figure is simply
  // the money he keeps, so it stands as a plain figure and what he hands over is the large one.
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

/** For a question: "5.00 missing". Nothing when all is there. */
export function differenceText({ screen, totals }: MoneyCount): string[] {
  // Expected less counted: 95 counted of 100 gives 5, which is missing; 105 gives -5, which is too
  // much and is shown without its sign. The result is an array, so that no difference adds no
  // text.
  const { TotalPaymentVariencesValue: value } = totals;
  const word = value > 0 ? texts.missingValue : texts.tooMuchValue;
  return value === 0 ? [] : [screen.text(word, screen.utils.moneyText(Math.abs(value)))];
}

/** Nobody should overlook it, whichever way it goes. */
export function difference(screen: MoneyCount['screen'], value: number): TemplateResult {
  if (value === 0)
    return html`<div class="figure" role="status"><span class="state">${icon('check')}${screen.text(texts.isRight)}</span></div>`;
  // Above 0 money is missing, below 0 there is too much. The word carries the direction, so the
  // amount is drawn without a sign.
  const word = screen.text(value > 0 ? texts.missing : texts.tooMuch);
  return html`<div class="figure hero" role="status">
    <span class="state warn">${icon('warn')}${word}</span>${screen.utils.money(Math.abs(value))}
  </div>`;
}
