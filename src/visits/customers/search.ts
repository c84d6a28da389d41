/** Customers are found by name, number, area and the number that they have elsewhere. */
import type { LangTag } from '../../core/locale/Locale.ts';
import type { SearchHit } from '../../core/screens/TitlebarState.ts';
import { searchBy } from '../../kit/search.ts';
import { inLanguage, type NamedCustomer } from './inLanguage.ts';
import type { ListedCustomer } from './queries.ts';

/** Any list of customers can be searched; what one lacks of the searched columns is not found there. */
type Searched = NamedCustomer &
  Pick<ListedCustomer, 'CustomerNumber'> &
  Partial<Pick<ListedCustomer, 'CustomerRefNo'>>;

function searchIn(langTag: LangTag) {
  const name = inLanguage('CustomerDesc', langTag);
  const area = inLanguage('GeoDesc', langTag);
  const parentArea = inLanguage('ParentGeoDesc', langTag);
  return searchBy<Searched>((customer) => [
    name(customer),
    customer.CustomerNumber,
    area(customer),
    parentArea(customer),
    customer.CustomerRefNo,
  ]);
}

export const customerSearch: Record<LangTag, ReturnType<typeof searchIn>> = {
  Lan1: searchIn('Lan1'),
  Lan2: searchIn('Lan2'),
  Lan3: searchIn('Lan3'),
};

/** The customers found, as the search panel of the title bar shows them. Their keys are their ids. */
export function customerHits(
  customers: readonly (Searched & { CustomerID: number })[],
  text: string,
  langTag: LangTag,
): SearchHit[] {
  const nameOf = inLanguage('CustomerDesc', langTag);
  return customerSearch[langTag](text)(customers).map((customer) => ({
    key: String(customer.CustomerID),
    name: nameOf(customer),
    meta: customer.CustomerNumber,
  }));
}
