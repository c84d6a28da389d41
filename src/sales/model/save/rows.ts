/**
 * The rows of a voucher: a pure function of what was entered and of the stamp. Each kind of document has a file in `rows/`, which
 * answers nothing where the voucher has no such document.
 */
import type { SaveObject } from '../../../data/database/types.ts';
import type { Voucher } from '../Voucher.ts';
import type { Stamp } from './stamp.ts';

export type RowsOf = (voucher: Voucher, stamp: Stamp) => SaveObject | undefined;

const documents = import.meta.glob<{ default: RowsOf }>('./rows/*.ts', { eager: true });

export function rowsOf(voucher: Voucher, stamp: Stamp): SaveObject {
  const all: SaveObject = {};
  for (const { default: rows } of Object.values(documents)) {
    for (const [table, own] of Object.entries(rows(voucher, stamp) ?? {}))
      all[table] = [...(all[table] ?? []), ...own];
  }
  return all;
}
