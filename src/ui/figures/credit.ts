/**
 * How much may be owed, how much is, and what of it should have been paid by now: of one customer, of many, or of all that a salesman sells to.
 *
 *   const credit = creditOf({ limit: 100_000, owed: 67_717.5, overdue: 4_202.5 });
 *   html`<section class="pack">${creditUsed(screen, credit)}</section>`
 */
import { html, nothing, type TemplateResult } from 'lit';
import type { App } from '../../app.ts';
import { texts } from '../../base/translations.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { cutDecimals, exact, round } from '../../core/utils/numbers.ts';
import type { Customer } from '../../data/tables/customers.ts';
import { icon } from '../../kit/icon.ts';
import { fact, scale } from '../../kit/parts.ts';
import { rate } from './rate.ts';

export interface Owed {
  limit: number;
  owed: number;
  overdue: number;
}

export interface Credit extends Owed {
  /** What may still be sold on credit; below 0 where too much was. */
  left: number;
  /** Of the limit, in percent. */
  owedPercent: number;
  overduePercent: number;
  /** With which its amounts are shown, where the company wants others than its money has. */
  decimals: number | undefined;
}

const FINE = 6;

/** Amounts have no more than these decimals. Who has no limit has used nothing of it. */
export function creditOf({ limit, overdue, owed }: Owed, decimals?: number): Credit {
  const percent = (value: number) => (limit === 0 ? 0 : exact((100 * value) / limit));
  // A difference that is a trace too small must not lose a whole cent.
  const cut = (value: number) => cutDecimals(round(value, FINE), decimals ?? FINE);
  return {
    limit: cut(limit),
    owed: cut(owed),
    overdue: cut(overdue),
    left: cut(limit - owed),
    owedPercent: percent(owed),
    overduePercent: percent(overdue),
    decimals,
  };
}

/** One of its amounts. */
export const creditAmount = (
  { core, utils }: Pick<App, 'core' | 'utils'>,
  { decimals = utils.moneyRound }: Credit,
  value: number,
): TemplateResult => utils.number(value, decimals, core.getSetting('CurrencySymbol'));

/** The values of `CreditLimitCalculation` with which open orders count against the credit of a customer: all of them, or those of today. */
const ALL_ORDERS = 1;
const ORDERS_OF_TODAY = 2;

/** What his open orders take of his credit. */
export function ordersOnCredit(
  { tolka }: Pick<App, 'tolka'>,
  customer: Partial<Pick<Customer, 'OutstandingOrdersValue' | 'TodayOutstandingOrdersValue'>>,
  unlessSet = ALL_ORDERS,
): number {
  const counted = tolka.getSetting('CreditLimitCalculation', unlessSet);
  if (counted === ALL_ORDERS) return customer.OutstandingOrdersValue ?? 0;
  return counted === ORDERS_OF_TODAY ? (customer.TodayOutstandingOrdersValue ?? 0) : 0;
}

const words = texts({
  used: ['Credit used', 'الائتمان المستخدم', 'Crédit utilisé'],
  owed: ['Owed', 'الديون', 'Dû'],
  limit: ['Limit', 'الحد', 'Plafond'],
  overdue: ['Overdue', 'متأخرة', 'En retard'],
});

/** How much of the limit is used, and what should have been paid by now. What is left stands above it, as the figure that counts. */
export function creditUsed(screen: ScreenController, credit: Credit): TemplateResult {
  const { limit, overdue, overduePercent, owed, owedPercent } = credit;
  // 99.99 % is not yet all of it.
  const share = (percent: number) =>
    limit > 0 ? html` <small>${rate(screen, cutDecimals(percent, 1))}</small>` : nothing;
  const amount = (value: number) => creditAmount(screen, credit, value);
  return html`${limit > 0 ? scale(screen.text(words.used), owedPercent) : nothing}
    <dl class="facts">
      ${fact(html`${screen.text(words.owed)}${share(owedPercent)}`, amount(owed))}
      ${
        overdue > 0
          ? fact(
              html`<span class="state warn">${icon('warn')}${screen.text(words.overdue)}${share(overduePercent)}</span>`,
              amount(overdue),
            )
          : nothing
      }
      ${limit > 0 ? fact(screen.text(words.limit), amount(limit)) : nothing}
    </dl>`;
}
