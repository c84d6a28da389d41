/** Canonical XML: however a document was written, this is the text that everybody takes its hash of. */
import type { Element, Node } from '@xmldom/xmldom';

const ELEMENT = 1;
const TEXTS = [3, 4];

const escaped = (text: string): string =>
  text.replace(/&/g, '&amp;').replace(/</g, '&lt;').replace(/>/g, '&gt;').replace(/\r/g, '&#xD;');
const quoted = (text: string): string =>
  text
    .replace(/&/g, '&amp;')
    .replace(/</g, '&lt;')
    .replace(/"/g, '&quot;')
    .replace(/[\t\n\r]/g, (one) => `&#x${one.charCodeAt(0).toString(16).toUpperCase()};`);

/** No letters of XML: they may come with a name that was pasted. */
// biome-ignore lint/suspicious/noControlCharactersInRegex: they are what is looked for
const FOREIGN = /[\0-\x08\x0b\x0c\x0e-\x1f\ufffe\uffff]/g;

/** A text as documents and their QR codes say it alike: on one line, and without signs that XML does not have. */
export const onOneLine = (text: string | null): string =>
  (text ?? '').toWellFormed().replace(/\s+/g, ' ').replace(FOREIGN, '').trim();

/** A value as the content of an element, whether a template has taken care of its signs or not. */
export const asContent = (value: unknown): string =>
  String(value ?? '')
    .toWellFormed()
    .replace(FOREIGN, '')
    .replace(/&(?!(?:#\d+|#x[\da-f]+|amp|lt|gt|quot|apos);)/gi, '&amp;')
    .replace(/</g, '&lt;')
    .replace(/>/g, '&gt;')
    .replace(/"/g, '&quot;');

export function canonical(node: Node): string {
  if (TEXTS.includes(node.nodeType)) return escaped(node.nodeValue ?? '');
  if (node.nodeType !== ELEMENT) return '';
  const element = node as Element;
  const attributes = Array.from(element.attributes)
    .sort((a, b) => compare(orderOf(a), orderOf(b)))
    .map(({ name, value }) => ` ${name}="${quoted(value)}"`);
  const children = Array.from(element.childNodes, canonical);
  return `<${element.tagName}${attributes.join('')}>${children.join('')}</${element.tagName}>`;
}

/** Namespaces first, by their prefixes; then what belongs to none, then the others by theirs. */
function orderOf({
  name,
  namespaceURI,
  localName,
}: {
  name: string;
  namespaceURI: string | null;
  localName: string | null;
}) {
  if (name === 'xmlns') return ['', ''];
  if (name.startsWith('xmlns:')) return ['0', name];
  return [`1${namespaceURI ?? ''}`, localName ?? name];
}

const compare = (a: readonly string[], b: readonly string[]): number =>
  a.join('\0') < b.join('\0') ? -1 : 1;

/** What says nothing is left out: an element without content, unless it has attributes that count. */
export function prune(element: Element): void {
  for (const child of Array.from(element.childNodes)) {
    if (child.nodeType !== ELEMENT) continue;
    prune(child as Element);
    if (isEmpty(child as Element)) element.removeChild(child);
  }
}

const isEmpty = (element: Element): boolean =>
  element.attributes.length <= 1 &&
  Array.from(element.childNodes).every((child) => child.nodeType !== ELEMENT && !child.nodeValue?.trim());
