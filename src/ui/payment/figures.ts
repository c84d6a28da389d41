/**
 * The amounts in the foot of a payment page. What there is to pay, what is paid and what is left of it reads alike wherever a customer pays; a
 * page adds how its total comes about, and what becomes of the rest.
 */
import { html, nothing, type TemplateResult } from 'lit';
import type { Text } from '../../base/translations.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { icon } from '../../kit/icon.ts';
import type { PaidDocument } from './paymentFacts.ts';
import texts from './texts.ts';

/** `isBad`: nobody should overlook it. */
export type Figure = readonly [name: Text | string, value: number, isShown: boolean, isBad?: boolean];

export function figures(screen: ScreenController, all: readonly Figure[]): TemplateResult | typeof nothing {
  const shown = all.filter(([, , isShown]) => isShown);
  if (shown.length === 0) return nothing;
  return html`<dl class="facts">${shown.map(([name, value, , isBad]) => {
    const amount = screen.utils.money(value);
    return html`<div>
      <dt>${screen.text(name)}</dt>
      <dd>${isBad ? html`<span class="state bad">${icon('warn')}${amount}</span>` : amount}</dd>
    </div>`;
  })}</dl>`;
}

interface PaymentWords {
  toPay: Text;
  paid: Text;
  /** What is still missing. */
  unpaid: Text;
  /** What is paid beyond it. */
  excess: Text;
  /** What he gets back of the cash that he has handed over. */
  change: Text;
}

const received: PaymentWords = {
  toPay: texts.toPay,
  paid: texts.paid,
  unpaid: texts.stillToPay,
  excess: texts.tooMuch,
  change: texts.change,
};
const paidOut: PaymentWords = {
  toPay: texts.toPayOut,
  paid: texts.paidOut,
  unpaid: texts.stillToPayOut,
  excess: texts.tooMuch,
  change: texts.change,
};

export function paymentFigures(
  screen: ScreenController,
  { isPaidOut, payment }: Pick<PaidDocument, 'isPaidOut' | 'payment'>,
  around: { before?: readonly Figure[]; after?: readonly Figure[]; words?: Partial<PaymentWords> } = {},
): TemplateResult {
  const { before = [], after = [] } = around;
  const words = { ...(isPaidOut ? paidOut : received), ...around.words };
  const { change, excess, InvoicePaymentVal: paid, toPay, unpaid } = payment;
  const isOpen = !Number.isFinite(toPay);
  const [name, value] = isOpen ? [words.paid, paid] : [words.toPay, toPay];
  const isDue = !isOpen && (toPay > 0 || paid > 0 || !isPaidOut);
  return html`${figures(screen, before)}
    <div class="figure hero" role="status"><span>${screen.text(name)}</span>${screen.utils.money(value)}</div>
    ${figures(screen, [
      [words.paid, paid, isDue],
      [words.unpaid, unpaid, isDue && excess === 0],
      [words.excess, excess, excess > 0],
      [words.change, change, change > 0],
      ...after,
    ])}`;
}
