import type { LangTag } from '../../core/locale/Locale.ts';
import type { ListedCustomer } from './queries.ts';

/** A customer with his name; the areas that a list reads as well can be asked for too. */
export type NamedCustomer = Pick<ListedCustomer, `CustomerDesc${LangTag}`> &
  Partial<Pick<ListedCustomer, `GeoDesc${LangTag}` | `ParentGeoDesc${LangTag}`>>;

/**
 * Reads a text in the user's language from thousands of customers: the same as `lan`, but the column is looked up once
 * and not for each of them.
 */
export function inLanguage(
  field: 'CustomerDesc' | 'GeoDesc' | 'ParentGeoDesc',
  langTag: LangTag,
): (customer: NamedCustomer) => string {
  const own = `${field}${langTag}` as const;
  const first = `${field}Lan1` as const;
  return (customer) => customer[own] || customer[first] || '';
}
