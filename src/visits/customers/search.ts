/** Typed text finds customers by number, name and area. Upper and lower case are one, and a part of a word is enough. */
import { html, type TemplateResult } from 'lit';
import type { ListedCustomer } from './ListedCustomer.ts';

/** `lan` gives a customer's texts in the user's language. With the last parameter the reference number counts too. */
export function customerSearch(
  text: string,
  lan: (customer: ListedCustomer, field: string) => string,
  withRefNo = false,
): (customer: ListedCustomer) => boolean {
  const wanted = text.toLowerCase();
  const holds = (value: string | null): boolean => !!value && value.toLowerCase().includes(wanted);
  return (customer) =>
    holds(customer.CustomerNumber) ||
    holds(lan(customer, 'CustomerDesc')) ||
    holds(lan(customer, 'GeoDesc')) ||
    holds(lan(customer, 'ParentGeoDesc')) ||
    (withRefNo && holds(customer.CustomerRefNo));
}

/** A text with the searched part marked. */
export function marked(text: string, wanted: string): TemplateResult | string {
  const at = wanted ? text.toLowerCase().indexOf(wanted.toLowerCase()) : -1;
  if (at < 0) return text;
  const end = at + wanted.length;
  return html`${text.slice(0, at)}<mark>${text.slice(at, end)}</mark>${text.slice(end)}`;
}
