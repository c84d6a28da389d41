/** Which vouchers the tax authority hears of, and which prices it takes on them. */
import type { App } from '../../app.ts';
import { round } from '../../core/utils/numbers.ts';
import { placeOfUnit } from '../../core/utils/units.ts';
import type { Check, Objection } from '../../ui/asking/agree.ts';
import type { Entry } from './entries/lineEntry.ts';
import type { Line } from './lines.ts';
import { UNITS, type UnitPrices } from './unitPrices.ts';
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

// Prices on e-invoices ------------------------------------------------------------------------------------------------

/** The values of `ZatcaPriceRoundModeID`: prices are not looked at, or those of all units. Else it is the unit that invoices name. */
const Looks = { away: 1, atAllUnits: 2 };
const NO_E_INVOICES = 2;
const NO_LIMIT = -1;
/** What lies behind so many decimals is a trace of calculating. */
const DECIMALS = 6;

/** The tax authority limits the decimals of prices. */
export const isOnEInvoices: Check<Omit<Entry, 'value'> & { prices: UnitPrices }> = ({ app, line, prices }) =>
  fitsEInvoices(app, line, prices) ? undefined : tooManyDecimals(app, [line]);

export function fitsEInvoices({ tolka }: App, line: Line, prices: UnitPrices): boolean {
  const {
    ZatcaGenerateModeID,
    ZatcaMaxPriceFraction: most,
    ZatcaPriceRoundModeID,
  } = tolka.zatcaSetting ?? {};
  const isLimited =
    tolka.isEInvoicing() &&
    ZatcaGenerateModeID !== NO_E_INVOICES &&
    ZatcaPriceRoundModeID !== Looks.away &&
    (most ?? NO_LIMIT) !== NO_LIMIT;
  if (!isLimited) return true;

  const all = UNITS.map((unit) => prices[`ItemPriceUnit${unit}`]);
  const named = all[placeOfUnit(line, line.ItemEInvoicingUnitID)]!;
  const isNamedAlone = line.ItemEInvoicingUnitID && ZatcaPriceRoundModeID !== Looks.atAllUnits;
  const looked = isNamedAlone ? [named, ...all.slice(1).filter((price) => price > named)] : all;
  return looked.every((price) => round(price, DECIMALS) === round(price, most!));
}

export function tooManyDecimals({ core, tolka }: App, lines: readonly Line[]): Objection {
  const items = lines.map((line) => `${line.ItemNumber}  ${core.lan(line, 'ItemName')}<br>`);
  const params = [tolka.zatcaSetting?.ZatcaMaxPriceFraction, `<br>${items.join('')}`];
  return { message: 'ExceedZatcaMaxPriceFraction', params };
}
