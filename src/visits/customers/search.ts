/** Typed text finds customers by number, name and area. Upper and lower case are one, and a part of a word is enough. */
import { html, type TemplateResult } from 'lit';
import type { LangTag } from '../../core/locale/Locale.ts';
import { inLanguage } from './inLanguage.ts';
import type { ListedCustomer } from './queries.ts';

/** With the last parameter the reference number counts too. */
export function customerSearch(
  text: string,
  langTag: LangTag,
  withRefNo = false,
): (customer: ListedCustomer) => boolean {
  const wanted = text.toLowerCase();
  const texts = [
    ({ CustomerNumber }: ListedCustomer) => CustomerNumber,
    inLanguage('CustomerDesc', langTag),
    inLanguage('GeoDesc', langTag),
    inLanguage('ParentGeoDesc', langTag),
    ...(withRefNo ? [({ CustomerRefNo }: ListedCustomer) => CustomerRefNo ?? ''] : []),
  ];
  return (customer) => texts.some((textOf) => textOf(customer).toLowerCase().includes(wanted));
}

/** A text with the searched part marked. */
export function marked(text: string, wanted: string): TemplateResult | string {
  const at = wanted ? text.toLowerCase().indexOf(wanted.toLowerCase()) : -1;
  if (at < 0) return text;
  const end = at + wanted.length;
  return html`${text.slice(0, at)}<mark>${text.slice(at, end)}</mark>${text.slice(end)}`;
}
