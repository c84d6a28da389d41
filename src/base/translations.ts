/**
 * Texts stand in three languages side by side, beside the screen that shows them:
 *
 *   export default texts({
 *     sortBy: ['Sort by', 'ترتيب حسب', 'Trier par'],
 *     title: { main: ['Order', 'طلب', 'Commande'], QUO: ['Quotation', 'عرض سعر', 'Devis'] },
 *   });
 *
 * A text may have variants: by feature code, by app type, and inside those by customer company (`c0` for all, `c7` for
 * company 7). Message keys, which the whole app and the company service know by name, are declared with `messages`.
 */

/** English, Arabic, French. `{0}`, `{1}` … stand for the parameters, `{0|1 item|# items}` for a count of them. */
export type Translations = readonly [en: string, ar: string, fr: string];

/** An entry of the text tables: the translations, or variants that lead to them. */
export type Text = Translations | { readonly [variant: string]: Text };

export const texts = <Table extends Record<string, Text>>(table: Table): Table => table;

const shared = new Map<string, Text>();

/** Makes texts known to the whole app by their keys: messages, titles and templates that are named elsewhere. */
export function messages(table: Record<string, Text>): void {
  for (const [key, text] of Object.entries(table)) shared.set(key, text);
}

export const sharedText = (key: string): Text | undefined => shared.get(key);

export interface Variant {
  featureCode?: string | undefined;
  hhType: string;
  customerId: number;
}

const isLeaf = (entry: unknown): boolean =>
  typeof entry !== 'object' || entry === null || Array.isArray(entry);

/**
 * The part of an entry that holds for this feature, app type and customer company. Serves texts as well as settings of
 * a screen's elements: whatever has the variants' names as its keys.
 */
export function resolveVariant<Leaf>(
  entry: unknown,
  { featureCode, hhType, customerId }: Variant,
): Leaf | undefined {
  if (isLeaf(entry)) return entry as Leaf | undefined;
  const of = (from: unknown, key: string | undefined): unknown =>
    key === undefined || isLeaf(from) ? undefined : (from as Record<string, unknown>)[key];
  const look = (appType: string): unknown =>
    of(of(entry, featureCode), appType) ??
    of(entry, featureCode) ??
    of(of(entry, 'main'), appType) ??
    of(entry, 'main') ??
    of(entry, appType) ??
    (of(entry, 'Tolka') === undefined ? entry : undefined);
  const found = look(hhType) ?? look('Tolka');
  return (of(found, `c${customerId}`) ?? of(found, 'c0') ?? found) as Leaf | undefined;
}
