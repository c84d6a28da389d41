/** How a voucher begins for this customer. Who clears it comes back to this. */
import type { App } from '../../app.ts';
import { toTolkaString } from '../../base/dates.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { CustomerContext } from './customerContext.ts';
import type { Header } from './header.ts';
import type { VoucherKind } from './kinds.ts';
import { choosesAddress } from './shipping.ts';
import type { Terms } from './terms.ts';

const PAYS_ON_CREDIT = 3;

const CASH_FIRST = ['cashInvoice', 'creditInvoice', 'freeInvoice'] as const;
const CREDIT_FIRST = ['creditInvoice', 'cashInvoice', 'freeInvoice'] as const;

export function startOf(
  app: App,
  kind: VoucherKind,
  customer: Pick<Customer, 'PaymentMethodID'>,
  { addresses, saleTypes }: CustomerContext,
  terms: Pick<Terms, 'AllowOnlineInvoice'>,
): Partial<Header> {
  const usual = customer.PaymentMethodID === PAYS_ON_CREDIT ? CREDIT_FIRST : CASH_FIRST;
  const preset = addresses.find(
    ({ ShippingAddressID }) => ShippingAddressID === app.core.getIntSetting('DefaultShippingID', -1),
  );
  const [only, another] = addresses;
  const chosen = preset ?? (!another && choosesAddress(app, kind, terms) ? only : undefined);
  return {
    // What is given away costs nothing.
    invoiceType: kind.isGiftIssue
      ? 'freeInvoice'
      : (usual.find((type) => saleTypes.includes(type)) ?? usual[0]),
    ...(kind.isOrder && {
      isCashOnDelivery: paysOnDelivery(app, customer),
      PODate: toTolkaString(app.core.getDate()),
    }),
    ...(chosen && { ShippingAddressID: chosen.ShippingAddressID }),
  };
}

/** The value of `ApplyCashOnDelivery` for orders that are not made ahead of a visit. */
const ALL_ORDERS = 1;
const USUAL_ORDERS = 2;

export function paysOnDelivery(
  { tolka }: App,
  { PaymentMethodID }: Pick<Customer, 'PaymentMethodID'>,
): boolean {
  const applies = [ALL_ORDERS, USUAL_ORDERS].includes(tolka.getSetting('ApplyCashOnDelivery', 0));
  return applies && PaymentMethodID !== PAYS_ON_CREDIT;
}
