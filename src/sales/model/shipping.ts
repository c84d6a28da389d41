/** Which vouchers need an address of the customer that the goods go to. */
import type { App } from '../../app.ts';
import type { VoucherKind } from './kinds.ts';
import type { Terms } from './terms.ts';

/**
 * The values of `mustFillShippingAddressInInvoice`, for invoices from the van and for those from the warehouse. The odd ones also
 * turn away a customer who has no address.
 */
const VAN = { needed: [3, 7], chosen: [3, 4, 7, 8] };
const ONLINE = { needed: [5, 7], chosen: [5, 6, 7, 8] };
/** The values of `MustFillShippingAddress`, for orders. */
const Order = { needed: [1, 4], hidden: 2, onlyOne: 4 };

type Sale = Pick<Terms, 'AllowOnlineInvoice'>;
const modeOf = ({ tolka }: App): number => tolka.getSetting('mustFillShippingAddressInInvoice', 0);

export const needsAddress = (app: App, kind: VoucherKind, { AllowOnlineInvoice }: Sale): boolean =>
  kind.needsAddress && (AllowOnlineInvoice ? ONLINE : VAN).needed.includes(modeOf(app));

/** Where there is only one, nobody has to choose. */
export const choosesAddress = (app: App, kind: VoucherKind, { AllowOnlineInvoice }: Sale): boolean =>
  (kind.isInvoice && (AllowOnlineInvoice ? ONLINE : VAN).chosen.includes(modeOf(app))) ||
  (kind.isOrder && app.tolka.getSetting('MustFillShippingAddress', 0) === Order.onlyOne);

/** Whether somebody has to choose one, where there are any. */
export const mustHaveAddress = (app: App, kind: VoucherKind, { AllowOnlineInvoice }: Sale): boolean =>
  (kind.isInvoice && (AllowOnlineInvoice ? ONLINE : VAN).chosen.includes(modeOf(app))) ||
  (kind.isOrder && Order.needed.includes(app.tolka.getSetting('MustFillShippingAddress', 0)));

/** Returns go to the van. */
export const showsAddress = (app: App, kind: VoucherKind, addresses: readonly unknown[]): boolean =>
  addresses.length > 0 &&
  kind.parts[0] !== 'Return' &&
  !(kind.isOrder && app.tolka.getSetting('MustFillShippingAddress', 0) === Order.hidden);
