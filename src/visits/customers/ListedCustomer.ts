/**
 * A customer as lists show him. This folder holds what every list of customers can do with such rows: narrow, order and
 * search them, find the one whose barcode was scanned, and tell how far away they are.
 */
import type { Customer, Geo, PaymentMethod } from '../../data/tables/customers.ts';
import type { VisitedCustomer } from '../customer/CustomerController.ts';

type InLanguages<Prefix extends string> = { [Name in `${Prefix}Lan${1 | 2 | 3 | 4}`]: string | null };

export type ListedCustomer = Customer &
  VisitedCustomer &
  Pick<Geo, 'GeoDescLan1' | 'GeoDescLan2' | 'GeoDescLan3' | 'GeoDescLan4'> &
  InLanguages<'ParentGeoDesc'> &
  Omit<PaymentMethod, 'PaymentMethodID'> & {
    /** Metres from the salesman; nothing where either position is unknown. */
    Distance: number | null;
  };
