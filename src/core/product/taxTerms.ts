/** Which taxes a customer pays: the company has decided it for all of them, or leaves it to what it says of each. */
import type { App } from '../../app.ts';
import type { Customer } from '../../data/tables/customers.ts';

export interface TaxTerms {
  /** 1 for each of an item's three taxes that the customer pays. */
  taxes: readonly [number, number, number];
  isTaxExciseApplicable: boolean;
  isTaxExciseBonusPaidByCustomer: boolean;
  isTaxBonusApplicable: boolean;
  isTaxFreeInvoiceApplicable: boolean;
  isTaxFreeInvoicePaidByCustomer: boolean;
  /** For the whole voucher, spread over its lines. */
  stampTaxValue: number;
}

export type TaxedCustomer = Pick<
  Customer,
  | 'Tax1Applicable'
  | 'Tax2Applicable'
  | 'Tax3Applicable'
  | 'TaxExciseApplicable'
  | 'TaxExciseBonusPaidByCustomer'
  | 'TaxBonusApplicable'
  | 'TaxFreeInvoiceApplicable'
  | 'TaxFreeInvoicePaidByCustomer'
  | 'StampTaxApplicable'
  | 'StampTaxVal'
>;

const BY_CUSTOMER = 3;
/** The value of the settings that tell who pays: the customer. In those that tell whether a tax applies, 1 says yes. */
const CUSTOMER_PAYS = 2;
const APPLIES = 1;
const COMPANY_PAYS_STAMP = 1;

export function taxTermsOf({ tolka }: App, customer: TaxedCustomer): TaxTerms {
  const holds = (code: string, always: number, forCustomer: unknown): boolean => {
    const mode = tolka.getSetting(code, 2);
    return mode === always || (mode === BY_CUSTOMER && Boolean(forCustomer));
  };
  const paysStamp = tolka.getSetting('InvoiceStampPaidBy', COMPANY_PAYS_STAMP) !== COMPANY_PAYS_STAMP;
  return {
    taxes: [customer.Tax1Applicable, customer.Tax2Applicable, customer.Tax3Applicable],
    isTaxExciseApplicable: customer.TaxExciseApplicable !== 0,
    isTaxExciseBonusPaidByCustomer: holds(
      'TaxExciseBonusPaidBy',
      CUSTOMER_PAYS,
      customer.TaxExciseBonusPaidByCustomer,
    ),
    isTaxBonusApplicable: holds('TaxBonusApplicable', APPLIES, customer.TaxBonusApplicable),
    isTaxFreeInvoiceApplicable: holds('TaxFreeInvoiceApplicable', APPLIES, customer.TaxFreeInvoiceApplicable),
    isTaxFreeInvoicePaidByCustomer: holds(
      'TaxFreeInvoicePaidBy',
      CUSTOMER_PAYS,
      customer.TaxFreeInvoicePaidByCustomer,
    ),
    stampTaxValue: paysStamp && customer.StampTaxApplicable ? customer.StampTaxVal : 0,
  };
}
