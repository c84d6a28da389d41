/** Icons, drawn in the colour of the text around them: `icon('search')`, or `icon('check', 'lead')` in a row. */
import { html, type TemplateResult } from 'lit';
import * as icons from './icons.ts';

export type IconName = keyof typeof icons;

/** The icons that point along the line of reading and turn with it. */
const turning: ReadonlySet<IconName> = new Set<IconName>([
  'back',
  'previous',
  'next',
  'send',
  'signOut',
  'goodsBack',
  'truck',
]);

/** The template of each icon, so that a list parses it once. */
const templates = new Map<IconName, TemplateStringsArray>();

/** What an icon shows is said by a word beside it or by the `aria-label` of its button. */
export function icon(name: IconName, className = ''): TemplateResult {
  let strings = templates.get(name);
  if (!strings) {
    // biome-ignore lint/performance/noDynamicNamespaceImportAccess: the company's menu may name any of them
    const source = icons[name];
    const drawing = source.slice(source.indexOf('>', source.indexOf('<svg')) + 1);
    const parts = ['<svg class="i ', `" viewBox="0 0 24 24" aria-hidden="true">${drawing}`];
    strings = Object.assign(parts, { raw: parts });
    templates.set(name, strings);
  }
  return html(strings, turning.has(name) ? `turn ${className}` : className);
}
