/** Draws what the two salesmen see. The sum stands in the same place on both phones, and only who has to act has a green key. */
import { html, nothing, type TemplateResult } from 'lit';
import { toDMYString } from '../../base/dates.ts';
import { templates } from '../../core/messages/question.ts';
import { CASH, CHEQUE } from '../../core/product/heldMoney.ts';
import { colleagues, endedBox, roles, talkPage } from '../../documents/handshake/talkParts.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { list } from '../../kit/list.ts';
import { code } from '../../kit/number.ts';
import { blank } from '../../kit/parts.ts';
import { countedMoney, countTotals } from '../money/countView.ts';
import type { CashTransferController as Screen } from './CashTransferController.ts';
import texts from './texts.ts';
import { type HandedPayment, totalOf } from './transfer.ts';

// Both messages, the sender's and the receiver's, are drawn by the same box.
templates({
  CashTransferSenderInformativeMessage: endedBox,
  CashTransferReceiverInformativeMessage: endedBox,
});

/**
 * `page` must be set before this is drawn, as the assertions skip the check. A page that is not
 * named here falls through to the last return, where the colleague and the direction are chosen.
 */
export function cashTransferView(screen: Screen): TemplateResult {
  const { count, firstName, more, page, payments } = screen;
  // The list of payments is passed only once there are some. Until then `lines` stays undefined
  // and the talk page gets just the total.
  if (page!.name === 'talk')
    return talkPage(screen, screen.talk, {
      firstName,
      tap: screen.onTalkTap,
      total: screen.totalText,
      lines: payments.length > 0 ? handedOver(screen) : undefined,
      beforeTaking: more.tiles(),
      moreKey: more.moreKey(),
    });
  // `Send` is also the key of the main button on the payments page. What a tap means depends on
  // the handler bound to the footer, so each page needs its own: here it hands the money over,
  // there it goes on to the next step.
  if (page!.name === 'summary')
    return html`<div class="body">${handedOver(screen)}</div>
      <footer class="foot" ${label({ tap: screen.onPaymentSummaryLabelTap })}>
        ${more.tiles()}
        <div class="acts">${more.moreKey()}
          <button class="btn" key="Back">${screen.text('back')}</button>
          <button class="btn main" key="Send">${screen.text(texts.handOver)}</button>
        </div>
      </footer>`;
  if (page!.name === 'payments')
    return html`<div class="body">${countedMoney(count)}</div>
      <footer class="foot" ${label({ tap: screen.onPaymentListLabelTap })}>
        ${more.tiles()}${countTotals(count)}
        <div class="acts">${more.moreKey()}
          <button class="btn" key="Reset">${screen.text(texts.nothing)}</button>
          <button class="btn main" key="Send">${screen.text(texts.next)}</button>
        </div>
      </footer>`;
  return html`${colleagues(screen)}
    ${roles(screen, firstName, ['TransferOut', 'TransferIn'], screen.onOptionsLabelTap)}`;
}

/**
 * The count and the total come from all `payments`, while the rows come from `shown`, so narrowing
 * the list never changes the sum that is handed over. Rows are keyed by their place in `payments`,
 * found by identity: `shown` must hold the same objects, since copies would all get the key -1.
 */
function handedOver(screen: Screen): TemplateResult {
  const { payments, shown, utils } = screen;
  const amounts = utils.amountsStyle(payments, ({ TransferredPaymentValue }) => TransferredPaymentValue);
  return html`<div class="pack"><div class="figure hero"><span>${screen.text(texts.payments, payments.length)}</span>${utils.money(totalOf(payments))}</div></div>
    ${list({
      rows: shown,
      key: (payment) => payments.indexOf(payment),
      row: (payment) => html`<div class="row" style=${amounts}>${cells(screen, payment)}</div>`,
      blank: blank('search', screen.text('NoResult')),
    })}`;
}

function cells(screen: Screen, payment: HandedPayment): TemplateResult {
  const {
    BankID,
    CheckDueDate,
    CurrencyID,
    PaymentNumber,
    PaymentType,
    TransferredPaymentValue: value,
  } = payment;
  // An unknown type or bank falls back to an empty record, so the row is still drawn.
  const kind = screen.lan(screen.facts.types.get(PaymentType) ?? {}, 'PaymentType');
  const bank = screen.lan(screen.facts.banks.get(BankID) ?? {}, 'Bank');
  const currency = screen.facts.currencies.get(CurrencyID);
  const isForeign = currency !== undefined && currency.CurrencyLastConvRate !== 1;
  // `value` times the rate gives the amount in the payment's own currency: 100 at a rate of 0.25
  // is shown as 25 with that currency's symbol. It is false when the rate is 1 or the currency is
  // unknown, which also makes `currency!` below sound.
  const own = isForeign && screen.utils.moneyText(value * currency.CurrencyLastConvRate);
  const isCash = PaymentType === CASH;
  const picture = isCash ? 'cash' : PaymentType === CHEQUE ? 'invoice' : 'card';
  // Cash shows no payment number. Foreign cash has its currency symbol there instead, and other
  // cash nothing.
  const number = isCash ? (own ? currency.CurrencySymbol : '') : PaymentNumber;
  return html`${icon(picture, 'lead')}
    <span class="name">${kind} ${code(number)}</span>
    <span class="end">${screen.utils.money(value)}</span>
    <span class="meta">
      ${bank ? html`<span>${bank}</span>` : nothing}
      ${CheckDueDate ? html`<span>${screen.text(texts.due, toDMYString(CheckDueDate))}</span>` : nothing}
      ${own ? html`<span>${code(`${own} ${currency!.CurrencySymbol}`)}</span>` : nothing}
    </span>`;
}
