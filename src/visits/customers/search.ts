/** Typed text finds customers by number, name and area. Upper and lower case are one, and a part of a word is enough. */
import { html, type TemplateResult } from 'lit';
import type { LangTag } from '../../core/locale/Locale.ts';
import type { SearchHit } from '../../core/screens/TitlebarState.ts';
import { inLanguage, type NamedCustomer } from './inLanguage.ts';
import type { ListedCustomer } from './queries.ts';

/** Any list of customers can be searched; what one lacks of the searched columns is not found there. */
type Searched = NamedCustomer &
  Pick<ListedCustomer, 'CustomerNumber'> &
  Partial<Pick<ListedCustomer, 'CustomerRefNo'>>;

export function customerSearch(
  text: string,
  langTag: LangTag,
  { withRefNo = false } = {},
): (customer: Searched) => boolean {
  const wanted = text.toLowerCase();
  const textOf = searchedText(langTag);
  return (customer) =>
    textOf(customer).includes(wanted) ||
    (withRefNo && !!customer.CustomerRefNo?.toLowerCase().includes(wanted));
}

/** The customers found, as the search panel of the title bar shows them. Their keys are their ids. */
export function customerHits(
  customers: readonly (Searched & { CustomerID: number })[],
  text: string,
  langTag: LangTag,
): SearchHit[] {
  const nameOf = inLanguage('CustomerDesc', langTag);
  return customers.filter(customerSearch(text, langTag)).map((customer) => ({
    key: String(customer.CustomerID),
    name: nameOf(customer),
    meta: customer.CustomerNumber,
  }));
}

/** Every letter typed looks through thousands of customers, so what is looked at is put together once for each of them. */
const known: Record<LangTag, WeakMap<Searched, string>> = {
  Lan1: new WeakMap(),
  Lan2: new WeakMap(),
  Lan3: new WeakMap(),
};

function searchedText(langTag: LangTag): (customer: Searched) => string {
  const texts = known[langTag];
  const name = inLanguage('CustomerDesc', langTag);
  const area = inLanguage('GeoDesc', langTag);
  const parentArea = inLanguage('ParentGeoDesc', langTag);
  return (customer) => {
    let text = texts.get(customer);
    if (text === undefined) {
      // Nobody types the line breaks that keep the parts apart.
      text = [customer.CustomerNumber, name(customer), area(customer), parentArea(customer)]
        .join('\n')
        .toLowerCase();
      texts.set(customer, text);
    }
    return text;
  };
}

/** A text with the searched part marked. */
export function marked(text: string, wanted: string): TemplateResult | string {
  const at = wanted ? text.toLowerCase().indexOf(wanted.toLowerCase()) : -1;
  if (at < 0) return text;
  const end = at + wanted.length;
  return html`${text.slice(0, at)}<mark>${text.slice(at, end)}</mark>${text.slice(end)}`;
}
