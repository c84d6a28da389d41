/** The tax authority limits the decimals of the prices on e-invoices. */
import { round } from '../../../core/utils/numbers.ts';
import { placeOfUnit } from '../../../core/utils/units.ts';
import type { Check } from '../asking.ts';
import type { UnitPrices } from '../unitPrices.ts';
import type { Entry } from './lineChecks.ts';

/** The values of `ZatcaPriceRoundModeID`: prices are not looked at, or those of all units. Else it is the unit that invoices name. */
const Looks = { away: 1, atAllUnits: 2 };
const NO_E_INVOICES = 2;
const NO_LIMIT = -1;
/** What lies behind them is a trace of calculating. */
const DECIMALS = 6;

export const isOnEInvoices: Check<Omit<Entry, 'value'> & { prices: UnitPrices }> = ({
  app,
  line,
  prices,
}) => {
  const {
    ZatcaGenerateModeID,
    ZatcaMaxPriceFraction: most,
    ZatcaPriceRoundModeID,
  } = app.tolka.zatcaSetting ?? {};
  const isLimited =
    app.tolka.isEInvoicing() &&
    ZatcaGenerateModeID !== NO_E_INVOICES &&
    ZatcaPriceRoundModeID !== Looks.away &&
    (most ?? NO_LIMIT) !== NO_LIMIT;
  if (!isLimited) return undefined;

  const all = Object.values(prices);
  const named = all[placeOfUnit(line, line.ItemEInvoicingUnitID)]!;
  const isNamedAlone = line.ItemEInvoicingUnitID && ZatcaPriceRoundModeID !== Looks.atAllUnits;
  const looked = isNamedAlone ? [named, ...all.slice(1).filter((price) => price > named)] : all;
  if (looked.every((price) => round(price, DECIMALS) === round(price, most!))) return undefined;
  const item = `<br>${line.ItemNumber}  ${app.core.lan(line, 'ItemName')}<br>`;
  return { message: 'ExceedZatcaMaxPriceFraction', params: [most, item] };
};
