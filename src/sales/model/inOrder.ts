/**
 * Lists that are made of files: what stands where is written down once, as a list of names, and each entry is a file of that
 * name. An entry whose file is still to come is passed over. So several people add to a list without meeting in it.
 *
 *   const steps = inOrder(['earlierInvoices', 'promotions'], import.meta.glob('./steps/*.ts', { eager: true }));
 */
export function inOrder<Entry>(
  names: readonly string[],
  modules: Readonly<Record<string, { default: Entry }>>,
): Entry[] {
  const entries = new Map(Object.entries(modules).map(([path, module]) => [nameOf(path), module.default]));
  const unknown = [...entries.keys()].filter((name) => !names.includes(name));
  if (unknown.length > 0) throw new Error(`No place is known for ${unknown.join(', ')}`);
  return names.flatMap((name) => entries.get(name) ?? []);
}

const nameOf = (path: string): string => path.slice(path.lastIndexOf('/') + 1, path.lastIndexOf('.'));
