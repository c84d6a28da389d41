/** Whether the salesman may exchange a currency at another rate. */
import type { App } from '../../../app.ts';
import type { Currency } from '../../../data/tables/settings.ts';
import type { Check } from '../../model/asking.ts';
import { codeOf } from '../../model/save/documents.ts';
import type { Voucher } from '../../model/Voucher.ts';
import type { EditedLine } from './EditedLine.ts';
import './messages.ts';

export interface RateChange {
  app: App;
  voucher: Voucher;
  payment: EditedLine;
  /** None for the company's own, whose rate changes nothing. */
  currency: Currency | undefined;
  /**
   * The rate as entered, compared with `CurrencyLastConvRate` of the currency.
   */
  rate: number;
}

/** The values of `ChangeCurrencyRate`. */
const Change = { forbidden: 1, approved: 3 };

/**
 * A missing setting counts as forbidden. The objection names no approval, so it is a plain
 * refusal.
 */
const mayChange: Check<RateChange> = ({ app: { tolka } }) =>
  tolka.getSetting('ChangeCurrencyRate', Change.forbidden) === Change.forbidden
    ? { message: 'ChangeCurrencyRate' }
    : undefined;

/**
 * Both bounds are themselves allowed: a usual rate of 4 with a decrease of 0.5 and an increase of
 * 0.25 takes 3.5 to 4.25. A missing allowance counts as 0, which leaves no room on that side.
 */
const isUsual: Check<RateChange> = ({ app: { utils }, currency, rate }) => {
  if (!currency) return undefined;
  // Comes before the bounds, since a decrease as large as the usual rate would let 0 through.
  if (rate === 0) return { message: 'ZeroExchangeRate' };
  const { CurrencyLastConvRate: usual, MaximumAllowedDecrease, MaximumAllowedIncrease } = currency;
  const least = usual - (MaximumAllowedDecrease ?? 0);
  const most = usual + (MaximumAllowedIncrease ?? 0);
  const text = (bound: number) => utils.numberText(bound, RATE_DECIMALS);
  return rate < least || rate > most
    ? { message: 'OverMaximumIncreaseDecrease', params: [text(least), text(most)] }
    : undefined;
};

/** The rate of a strong currency begins with zeros: two decimals would not tell the bounds apart. */
const RATE_DECIMALS = 4;

/**
 * Asks even when the rate is within its bounds.
 */
const isApproved: Check<RateChange> = ({ app, currency, payment, rate, voucher }) =>
  app.tolka.getSetting('ChangeCurrencyRate', Change.forbidden) === Change.approved
    ? {
        message: 'CHNCRNCYRAT',
        approval: 'CHNCRNCYRAT',
        countsFor: 'entry',
        async readDetails() {
          const { data, tolka } = app;
          const code = codeOf(voucher, 'invoice');
          // If this fails, the number and type are sent as null and the request still carries the
          // rates.
          const next = await data.transaction((tx) => tolka.getOwnerVou(tx, code, voucher.header.LOBID));
          return {
            ACCustomField4: next.ok ? next.vou.VouNumber : null,
            ACCustomField5: next.ok ? next.vou.VouTypeID : null,
            ACCustomField6: rate,
            ACCustomField9: JSON.stringify({
              originalRate: currency?.CurrencyLastConvRate ?? payment.ExchangeRate,
              paymentValueInBaseCurrency: payment.Value,
            }),
          };
        },
      }
    : undefined;

/**
 * The refusals come first, so that no approval is sought for a rate that is out of the question.
 */
export const rateChecks = [mayChange, isUsual, isApproved] as const;
