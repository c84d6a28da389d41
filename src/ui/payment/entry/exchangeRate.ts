/** Whether the salesman may exchange a currency at another rate. */
import type { App } from '../../../app.ts';
import type { Currency } from '../../../data/tables/settings.ts';
import type { Check, SlowCheck } from '../../asking/agree.ts';
import type { EditedLine } from './EditedLine.ts';
import './messages.ts';

export interface RateChange {
  app: App;
  customer: { CustomerID: number };
  /** What is paid: by the code of its number. */
  document: { code: string; LOBID: number | null };
  payment: EditedLine;
  /** None for the company's own, whose rate changes nothing. */
  currency: Currency | undefined;
  rate: number;
}

/** The values of `ChangeCurrencyRate`. */
const Change = { forbidden: 1, approved: 3 };

const mayChange: Check<RateChange> = ({ app: { tolka } }) =>
  tolka.getSetting('ChangeCurrencyRate', Change.forbidden) === Change.forbidden
    ? { message: 'ChangeCurrencyRate' }
    : undefined;

const isUsual: Check<RateChange> = ({ app: { utils }, currency, rate }) => {
  if (!currency) return undefined;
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

/** The approval of another rate. */
export const OTHER_RATE = 'CHNCRNCYRAT';

const isApproved: SlowCheck<RateChange> = async ({ app, currency, document, payment, rate }) => {
  const { data, tolka } = app;
  if (tolka.getSetting('ChangeCurrencyRate', Change.forbidden) !== Change.approved) return undefined;
  const next = await data.transaction((tx) => tolka.getOwnerVou(tx, document.code, document.LOBID));
  return {
    message: OTHER_RATE,
    approval: OTHER_RATE,
    covers: 'all',
    details: {
      ACCustomField4: next.ok ? next.vou.VouNumber : null,
      ACCustomField5: next.ok ? next.vou.VouTypeID : null,
      ACCustomField6: rate,
      ACCustomField9: JSON.stringify({
        originalRate: currency?.CurrencyLastConvRate ?? payment.ExchangeRate,
        paymentValueInBaseCurrency: payment.Value,
      }),
    },
  };
};

export const rateChecks = [mayChange, isUsual, isApproved] as const;
