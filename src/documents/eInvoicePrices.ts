/** Which prices the tax authority takes: it limits their decimals. */
import type { App } from '../app.ts';
import { messages } from '../base/translations.ts';
import type { UnitPrices } from '../core/product/customerPrices.ts';
import { round } from '../core/utils/numbers.ts';
import { placeOfUnit, UNITS, type UnitItem } from '../core/utils/units.ts';
import type { Item } from '../data/tables/items.ts';
import type { Objection } from '../ui/asking/agree.ts';

// Tests an item's unit prices against the decimal limit of the e-invoice settings, and words the
// objection that lists items by number and name. The two functions do not call each other, but
// both read the limit from `tolka.zatcaSetting`.
messages({
  ExceedZatcaMaxPriceFraction: [
    'On e-invoices prices have at most {0|# decimal|# decimals}: {1}',
    'للسعر في الفواتير الإلكترونية {0|منزلة عشرية واحدة|منزلتان عشريتان|# منازل عشرية|# منزلة عشرية} على الأكثر: {1}',
    'Sur les factures électroniques, un prix a au plus {0|# décimale|# décimales} : {1}',
  ],
});

/** Values of `ZatcaPriceRoundModeID`: whose prices are limited. With others it is the unit that e-invoices name, and what costs more. */
const Limited = { none: 1, allUnits: 2 };
const NO_E_INVOICES = 2;
const NO_LIMIT = -1;
/** What lies behind so many decimals is a trace of calculating. */
const DECIMALS = 6;

export function fitsEInvoices(
  { tolka }: App,
  item: UnitItem & Pick<Item, 'ItemEInvoicingUnitID'>,
  prices: UnitPrices,
): boolean {
  const {
    ZatcaGenerateModeID,
    ZatcaMaxPriceFraction: most,
    ZatcaPriceRoundModeID,
  } = tolka.zatcaSetting ?? {};
  // Each condition lifts the limit by itself. Without settings `most` is undefined, which counts
  // as -1: every price fits.
  const isLimited =
    tolka.isEInvoicing() &&
    ZatcaGenerateModeID !== NO_E_INVOICES &&
    ZatcaPriceRoundModeID !== Limited.none &&
    (most ?? NO_LIMIT) !== NO_LIMIT;
  if (!isLimited) return true;

  const all = UNITS.map((unit) => prices[`ItemPriceUnit${unit}`]);
  const named = all[placeOfUnit(item, item.ItemEInvoicingUnitID)]!;
  // An item without an e-invoicing unit has all its prices looked at, whatever the mode.
  const isNamedAlone = item.ItemEInvoicingUnitID && ZatcaPriceRoundModeID !== Limited.allUnits;
  // From the second unit on, a price joins the named one only if it is higher.
  const looked = isNamedAlone ? [named, ...all.slice(1).filter((price) => price > named)] : all;
  // With `most` at 2, 1.25 and 1.2500000001 pass, as both sides round to 1.25; 1.255 fails, since
  // six decimals keep its third.
  return looked.every((price) => round(price, DECIMALS) === round(price, most!));
}

export function tooManyDecimals(
  { core, tolka }: App,
  items: readonly Pick<Item, 'ItemNumber' | `ItemNameLan${1 | 2 | 3}`>[],
): Objection {
  const named = items.map((item) => `${item.ItemNumber}  ${core.lan(item, 'ItemName')}<br>`);
  // The limit comes first because {0} also picks the plural form; {1} is the list.
  const params = [tolka.zatcaSetting?.ZatcaMaxPriceFraction, `<br>${named.join('')}`];
  return { message: 'ExceedZatcaMaxPriceFraction', params };
}
