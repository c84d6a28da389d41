/** What a quantity of an item has to meet, whatever it is entered for. Each list of checks takes those it needs, in its order. */
import type { App } from '../../../app.ts';
import type { QuantityKind } from '../../../core/utils/units.ts';
import type { Check } from '../../../ui/asking/agree.ts';
import type { PricedPart } from '../kinds.ts';
import type { Line } from '../lines.ts';
import { isCreditByItem } from '../saleTypes.ts';
import type { Voucher } from '../Voucher.ts';
import './messages.ts';

/** A value that is about to be entered on a line. */
export interface Entry<Value = number> {
  app: App;
  voucher: Voucher;
  line: Line;
  value: Value;
}

type LineCheck = Check<Entry>;

const PROMOTED = 2;

export const notOnlyPromoted: LineCheck = ({ line }) =>
  line.ItemKindID === PROMOTED ? { message: 'CantSellPromotedItem' } : undefined;

export const isForSale: LineCheck = ({ line }) =>
  line.ViewInSales ? undefined : { message: 'CantSellItem' };

export const isSoldOnCredit: LineCheck = ({ app, voucher, line }) => {
  const isRefused = voucher.header.invoiceType === 'creditInvoice' && !line.AllowCreditSales;
  return isRefused && isCreditByItem(app) ? { message: 'NotAllowCreditSales' } : undefined;
};

/** The customer's price list says what he can buy. */
export const hasPrice =
  (part: PricedPart): LineCheck =>
  ({ app, line }) =>
    line[part].ItemPriceUnit1 < 0
      ? { message: 'ItemIsBlock', params: [line.ItemNumber, app.core.lan(line, 'ItemName')] }
      : undefined;

export const isWhole =
  (kind: QuantityKind): LineCheck =>
  ({ app, line, value }) =>
    app.utils.checkEnforceMinUnitPolicy(line, value, kind)
      ? undefined
      : { message: 'EnforceMinUnit', params: [app.core.lan(line, 'ItemName')] };
export const isWholePack = isWhole('Sell');

export const isNotTooMuch: LineCheck = ({ app, value }) =>
  value > app.tolka.getSetting('MaxQuantity', Number.POSITIVE_INFINITY)
    ? { message: 'MaxQuantity' }
    : undefined;
