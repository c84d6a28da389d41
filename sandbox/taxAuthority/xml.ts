/**
 * XML as the tax authority reads and writes it: strictly, and in its canonical form, which is the text that hashes are taken of. What is not
 * well-formed is an error. It shares nothing with the app, so that neither hides a fault of the other.
 */

export interface XmlElement {
  name: string;
  attributes: Map<string, string>;
  children: (XmlElement | string)[];
}

const PREDEFINED: Record<string, string> = { amp: '&', lt: '<', gt: '>', quot: '"', apos: "'" };
/** An opening or closing tag, a comment, a section of plain characters, or an instruction. */
const MARKUP =
  /<(?:!--(?:(?!--)[\s\S])*-->|!\[CDATA\[([\s\S]*?)\]\]>|\?[\s\S]*?\?>|(\/)?([\w:.-]+)((?:\s+[\w:.-]+\s*=\s*(?:"[^"<]*"|'[^'<]*'))*)\s*(\/)?>)/y;
const ATTRIBUTE = /([\w:.-]+)\s*=\s*(?:"([^"]*)"|'([^']*)')/g;
// biome-ignore lint/suspicious/noControlCharactersInRegex: they are what is looked for
const FOREIGN = /[\0-\x08\x0b\x0c\x0e-\x1f\ufffe\uffff]/;

const resolved = (text: string): string =>
  text.replace(/&([^;]*);?/g, (entity, name: string) => {
    const code = /^#(?:x([\da-f]+)|(\d+))$/i.exec(name);
    const sign = code
      ? String.fromCodePoint(code[1] ? Number.parseInt(code[1], 16) : Number(code[2]))
      : PREDEFINED[name];
    if (sign === undefined || !entity.endsWith(';')) throw new SyntaxError(`${entity} means nothing`);
    return sign;
  });

/** The root element of a document. */
export function readXml(document: string): XmlElement {
  const text = document.replace(/\r\n?/g, '\n');
  if (FOREIGN.test(text)) throw new SyntaxError('There are signs that XML does not have');
  const outside: XmlElement = { name: '', attributes: new Map(), children: [] };
  const open = [outside];
  for (let at = 0; at < text.length; ) {
    const inside = open.at(-1)!;
    const end = text.indexOf('<', at);
    const between = text.slice(at, end < 0 ? undefined : end);
    if (inside !== outside) inside.children.push(resolved(between));
    else if (between.trim()) throw new SyntaxError('There is text outside of the document');
    if (end < 0) break;
    MARKUP.lastIndex = end;
    const found = MARKUP.exec(text);
    if (!found) throw new SyntaxError(`No tag: ${text.slice(end, end + 40)}`);
    at = MARKUP.lastIndex;
    const [, characters, closes, name, given = '', isEmpty] = found;
    if (characters !== undefined) inside.children.push(characters);
    else if (closes) {
      if (inside.name !== name) throw new SyntaxError(`</${name}> closes <${inside.name}>`);
      open.pop();
    } else if (name) {
      const element: XmlElement = { name, attributes: attributesIn(given), children: [] };
      inside.children.push(element);
      if (!isEmpty) open.push(element);
    }
  }
  const [root, ...others] = outside.children;
  if (open.length > 1) throw new SyntaxError(`<${open.at(-1)!.name}> is not closed`);
  if (!root || typeof root === 'string' || others.length > 0) throw new SyntaxError('It has no single root');
  return root;
}

function attributesIn(given: string): Map<string, string> {
  const attributes = new Map<string, string>();
  for (const [, name, double, single] of given.matchAll(ATTRIBUTE)) {
    if (attributes.has(name!)) throw new SyntaxError(`${name} is there twice`);
    attributes.set(name!, resolved((double ?? single ?? '').replace(/\s/g, ' ')));
  }
  return attributes;
}

// What it says ---------------------------------------------------------------------------------------------------------

const isElement = (node: XmlElement | string): node is XmlElement => typeof node !== 'string';

/** The elements at the end of a path of names, such as `cac:TaxTotal/cbc:TaxAmount`. */
export function all(element: XmlElement, path: string): XmlElement[] {
  return path
    .split('/')
    .reduce(
      (found, name) =>
        found.flatMap((one) => one.children.filter(isElement).filter((child) => child.name === name)),
      [element],
    );
}

/** The text that stands in an element itself. */
export const textOf = ({ children }: XmlElement): string =>
  children
    .filter((child) => !isElement(child))
    .join('')
    .trim();

/** The text of the first element at the end of a path; empty when there is none. */
export function textAt(element: XmlElement, path: string): string {
  const [found] = all(element, path);
  return found ? textOf(found) : '';
}

/** An element and all that lie in it, however deep. */
export function* elementsIn(element: XmlElement): Generator<XmlElement> {
  yield element;
  for (const child of element.children) if (isElement(child)) yield* elementsIn(child);
}

// The canonical form ---------------------------------------------------------------------------------------------------

type Namespaces = Readonly<Record<string, string>>;
const isNamespace = (name: string): boolean => name === 'xmlns' || name.startsWith('xmlns:');
const prefixOf = (name: string): string => (name.includes(':') ? name.slice(0, name.indexOf(':')) : '');
const declarationOf = (prefix: string): string => (prefix ? `xmlns:${prefix}` : 'xmlns');

const CODES: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  '\t': '&#x9;',
  '\n': '&#xA;',
  '\r': '&#xD;',
};
const contentOf = (text: string): string => text.replace(/[&<>\r]/g, (sign) => CODES[sign]!);
const quoted = (text: string): string => text.replace(/[&<"\t\n\r]/g, (sign) => CODES[sign]!);

/** The text of an element and all that it holds, but for what is left out. */
export const canonicalText = (root: XmlElement, isLeftOut: (element: XmlElement) => boolean = () => false) =>
  written(root, {}, {}, { isLeftOut, isAlone: false });

/** The text of a part of a document as it would be on its own: each name space is told where it is first used. */
export const canonicalPart = (document: XmlElement, part: XmlElement): string =>
  written(part, namespacesAt(document, part) ?? {}, {}, { isLeftOut: () => false, isAlone: true });

function namespacesAt(
  element: XmlElement,
  part: XmlElement,
  around: Namespaces = {},
): Namespaces | undefined {
  if (element === part) return around;
  const known = { ...around, ...declaredIn(element) };
  for (const child of element.children.filter(isElement)) {
    const found = namespacesAt(child, part, known);
    if (found) return found;
  }
  return undefined;
}

const declaredIn = ({ attributes }: XmlElement): Namespaces =>
  Object.fromEntries([...attributes].filter(([name]) => isNamespace(name)));

interface Way {
  isLeftOut: (element: XmlElement) => boolean;
  isAlone: boolean;
}

/** `known` are the name spaces in force, `told` those that the text has named already. */
function written(element: XmlElement, known: Namespaces, told: Namespaces, way: Way): string {
  const inForce = { ...known, ...declaredIn(element) };
  const others = [...element.attributes].filter(([name]) => !isNamespace(name));
  const used = [element.name, ...others.map(([name]) => name).filter(prefixOf)].map((name) =>
    declarationOf(prefixOf(name)),
  );
  const unknown = used.find((name) => name !== 'xmlns' && !inForce[name]);
  if (unknown) throw new SyntaxError(`${unknown} is not declared for <${element.name}>`);
  const named = (way.isAlone ? [...new Set(used)] : Object.keys(declaredIn(element)))
    .filter((name) => (told[name] ?? '') !== (inForce[name] ?? ''))
    .sort();
  const orderOf = ([name]: [string, string]) =>
    `${prefixOf(name) && inForce[declarationOf(prefixOf(name))]}\0${name.slice(name.indexOf(':') + 1)}`;
  const attributes = [
    ...named.map((name): [string, string] => [name, inForce[name]!]),
    ...others.sort((a, b) => (orderOf(a) < orderOf(b) ? -1 : 1)),
  ].map(([name, value]) => ` ${name}="${quoted(value)}"`);
  const nowTold = { ...told, ...Object.fromEntries(named.map((name) => [name, inForce[name]!])) };
  const content = element.children.map((child) =>
    typeof child === 'string'
      ? contentOf(child)
      : way.isLeftOut(child)
        ? ''
        : written(child, inForce, nowTold, way),
  );
  return `<${element.name}${attributes.join('')}>${content.join('')}</${element.name}>`;
}
