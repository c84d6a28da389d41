/** Which vouchers the tax authority hears of, and which prices it takes on them. */
import type { App } from '../../app.ts';
import { fitsEInvoices, tooManyDecimals } from '../../documents/eInvoicePrices.ts';
import type { Check, SlowCheck } from '../../ui/asking/agree.ts';
import type { Entry } from './entries/lineEntry.ts';
import type { UnitPrices } from './unitPrices.ts';
import type { Voucher } from './Voucher.ts';

/** The value of `ZatcaIntegrationModeID` with which the tax authority of Jordan clears. */
const JORDAN = 3;
/** The values of `CustomerSalesDirectionID`. */
export const SalesDirection = { home: 1, abroad: 2, internal: 3 };

/** Whether it is of a kind, and for a buyer, that the tax authority wants to know of, whatever its date. */
function isZatcaApplied(app: App, { kind, terms }: Voucher): boolean {
  const isJordan = app.tolka.zatcaSetting?.ZatcaIntegrationModeID === JORDAN;
  if (terms.CustomerSalesDirectionID === SalesDirection.internal) return false;
  if (kind.isReturnRequest) return kind.isInvoice && !isJordan;
  return kind.isEInvoiced || (kind.isDelivery && !isJordan);
}

export const isEInvoiced = (app: App, voucher: Voucher): boolean =>
  app.tolka.isEInvoicing() && isZatcaApplied(app, voucher);

/** Whether it is an order of which the authority will hear when it is delivered. */
export const isEInvoicedLater = ({ tolka }: App, { kind, terms }: Voucher): boolean =>
  tolka.isEInvoicing() &&
  kind.isOrder &&
  !kind.isCustomerStockRequest &&
  terms.CustomerSalesDirectionID !== SalesDirection.internal;

/** The tax authority limits the decimals of prices. */
export const isOnEInvoices: Check<Omit<Entry, 'value'> & { prices: UnitPrices }> = ({ app, line, prices }) =>
  fitsEInvoices(app, line, prices) ? undefined : tooManyDecimals(app, [line]);

/** What is exempt has no rate of tax: the authority would reject it with one. */
export const mayBeTaxed: SlowCheck<Entry> = async ({ app, line, value, voucher }) => {
  if (value === 0 || !(isEInvoiced(app, voucher) || isEInvoicedLater(app, voucher))) return undefined;
  const { taxes } = voucher.terms;
  const isExempt = await app.data.transaction((tx) => app.einvoice.isUntaxed(tx, line.ItemID, taxes));
  return isExempt ? { message: 'ItemIsExempt', params: [app.core.lan(line, 'ItemName')] } : undefined;
};
