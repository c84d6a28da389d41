/** Which vouchers the tax authority hears of, and for which buyers it clears them before they count. */
import type { App } from '../../app.ts';
import type { Voucher } from './Voucher.ts';

/** The values of `ZatcaIntegrationModeID`: the device signs, a gateway does, or the tax authority of Jordan clears. */
export const Integration = { own: 1, gateway: 2, jordan: 3 };
/** The values of `CustomerSalesDirectionID`. */
export const Direction = { home: 1, abroad: 2, internal: 3 };

/** Whatever its date. */
export function isZatcaApplied(app: App, { kind, terms }: Voucher): boolean {
  const isJordan = app.tolka.zatcaSetting?.ZatcaIntegrationModeID === Integration.jordan;
  if (terms.CustomerSalesDirectionID === Direction.internal) return false;
  if (kind.isReturnRequest) return kind.isInvoice && !isJordan;
  return kind.isEInvoiced || (kind.isDelivery && !isJordan);
}

export const isEInvoiced = (app: App, voucher: Voucher): boolean =>
  app.tolka.isEInvoicing() && isZatcaApplied(app, voucher);
