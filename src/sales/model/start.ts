/** How a voucher begins for this customer. Who clears it comes back to this. */
import type { App } from '../../app.ts';
import { addDays, toTolkaString } from '../../base/dates.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { CustomerContext } from './customer/customerContext.ts';
import type { Header } from './header.ts';
import type { VoucherKind } from './kinds.ts';
import { choosesAddress } from './shipping.ts';
import type { Terms } from './terms.ts';

const PAYS_ON_CREDIT = 3;

/**
 * In order of preference: the first type that the customer's sale types allow is taken.
 */
const CASH_FIRST = ['cashInvoice', 'creditInvoice', 'freeInvoice'] as const;
const CREDIT_FIRST = ['creditInvoice', 'cashInvoice', 'freeInvoice'] as const;

/**
 * Gives only the fields that the kind of voucher uses; the others stay absent from the result, so
 * that they overwrite nothing when it is spread into a header.
 */
export function startOf(
  app: App,
  kind: VoucherKind,
  customer: Pick<Customer, 'PaymentMethodID'>,
  { addresses, saleTypes }: CustomerContext,
  terms: Pick<Terms, 'AllowOnlineInvoice'>,
  isPreSalesOrder: 0 | 1 = 0,
): Partial<Header> {
  const usual = customer.PaymentMethodID === PAYS_ON_CREDIT ? CREDIT_FIRST : CASH_FIRST;
  // Without the setting, -1 is looked for.
  const preset = addresses.find(
    ({ ShippingAddressID }) => ShippingAddressID === app.core.getIntSetting('DefaultShippingID', -1),
  );
  const [only, another] = addresses;
  // The preset address wins. Otherwise an address is filled in only if it is the only one and this
  // kind chooses addresses; with several, or none, the field is left out.
  const chosen = preset ?? (!another && choosesAddress(app, kind, terms) ? only : undefined);
  // An order of a customer without normal orders starts as a free one, and is then not paid on
  // delivery.
  const isFreeOnly = kind.hasSaleTypes && kind.isOrder && !saleTypes.includes('normalOrder');
  return {
    // What is given away costs nothing.
    invoiceType: kind.isGiftIssue
      ? 'freeInvoice'
      : (usual.find((type) => saleTypes.includes(type)) ?? usual[0]),
    ...(kind.isOrder && {
      isCashOnDelivery: !isFreeOnly && paysOnDelivery(app, customer, isPreSalesOrder),
      ...(isFreeOnly && { orderType: 'freeOrder' }),
      isPreSalesOrder,
      PODate: toTolkaString(app.core.getDate()),
    }),
    ...(kind.hasDeliveryDate && {
      OrderDeliveryDate: toTolkaString(
        addDays(app.core.getDate(), app.tolka.getSetting('DefaultDeliveryPeriod', 0)),
      ),
    }),
    ...(chosen && { ShippingAddressID: chosen.ShippingAddressID }),
  };
}

/** The values of `ApplyCashOnDelivery`: all orders, or only those of one sort. */
const OnDelivery = { all: 1, usual: 2, preSales: 3 };

/**
 * Customers who pay on credit never pay on delivery, whatever the setting says.
 */
export function paysOnDelivery(
  { tolka }: App,
  { PaymentMethodID }: Pick<Customer, 'PaymentMethodID'>,
  isPreSalesOrder: 0 | 1,
): boolean {
  // A setting of 1 fits both sorts, 2 only orders with isPreSalesOrder 0, and 3 only those with 1.
  // The default 0 fits none.
  const applies = [OnDelivery.all, isPreSalesOrder ? OnDelivery.preSales : OnDelivery.usual];
  return applies.includes(tolka.getSetting('ApplyCashOnDelivery', 0)) && PaymentMethodID !== PAYS_ON_CREDIT;
}
