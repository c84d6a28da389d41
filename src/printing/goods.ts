/** What the papers of the van's stock have in common: who carries the goods in which van, and how many there are of each item. */
import type { App } from '../app.ts';
import { toTolkaDate } from '../base/dates.ts';
import { addItemUnitQty, type UnitTotals } from '../core/utils/units.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import { namesAs, sql } from '../data/sql.ts';
import { inAll, typeNames } from './headers.ts';
import { type NamedItem, namesOf, unitText } from './lines.ts';
import type { PrintRow } from './printData.ts';
import type { PaperReader } from './printedDocument.ts';

const VAN = sql<PrintRow & { VanNumber: string | null }, [vanId: number]>`
  SELECT VanNumber, ${namesAs('VanDesc', 'VanDesc')} FROM bfrdOwnerVan WHERE VanID = ?`;

/** The van that the device is in, or that a document names. */
export const vanOf = ({ core }: App, tx: Transaction, vanId = core.getIntSetting('VanID', 0)) =>
  tx.getRecord(VAN, vanId);

/** Salesman and supervisor. Some layouts know him as `SalesmanName`, others as `OwnerName`. */
export async function people({ tolka }: App, tx: Transaction, salesman: string): Promise<PrintRow> {
  const owner = await tolka.getOwner(tx);
  return {
    [salesman]: owner?.OwnerDescLan1,
    ...inAll(salesman, (n) => owner?.[`OwnerDescLan${n}`]),
    SupervisorName: owner?.SupervisorNameLan1,
    ...inAll('SupervisorName', (n) => owner?.[`SupervisorNameLan${n}`]),
  };
}

/** Goods at one place, in the smallest unit. */
export interface PrintedGoods extends NamedItem {
  ItemQtyInt: number;
  /** The pieces of what is sold by weight. */
  ItemCWQtyInt?: number;
}

/** `ItemQty` says the quantity unit by unit. */
export const goodsLine = (app: App, line: PrintedGoods) => ({
  ...line,
  ...namesOf(app, line),
  ItemQty: unitText(app, line, line.ItemQtyInt),
});

export const unitSeparator = ({ tolka }: App): string => tolka.getSetting('UnitSeparator', '/');

/** The same from the smallest unit up, as the layouts of loads want it: 5/3/0/1 for 1 carton, 3 boxes and 5 pieces. */
export function smallestFirst(app: App, lines: readonly PrintedGoods[]): string {
  const totals: UnitTotals = [0, 0, 0, 0];
  for (const line of lines) addItemUnitQty(line, totals, 'ItemQtyInt');
  return totals.join(unitSeparator(app));
}

export interface LoadHeader extends PrintRow {
  LoadDate: string;
  LoadNumber: string;
  VanID: number;
}

/** Who loads or unloads which van, and when. */
export async function loadHeader(reader: PaperReader, header: LoadHeader): Promise<PrintRow> {
  const { app, isDraft, tx, VoucherType } = reader;
  const van = await vanOf(app, tx, header.VanID);
  return {
    ...header,
    ...(await typeNames(reader, 'LoadType', VoucherType)),
    ...(await people(app, tx, 'SalesmanName')),
    VanNumber: van?.VanNumber,
    ...inAll('VanNumber', (n) => van?.[`VanDescLan${n}`]),
    LoadDate: toTolkaDate(header.LoadDate),
    LoadNumber: isDraft ? '' : header.LoadNumber,
  };
}
