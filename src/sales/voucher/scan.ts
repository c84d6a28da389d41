/**
 * What a scan means on the item list: an item in one of its units, or serials, of which one label may carry several. Where the
 * company counts by scanning, each scan adds a unit. Else the keypad opens on it.
 */
import { toTolkaString } from '../../base/dates.ts';
import { ReadBarcodeGroup } from '../../core/utils/barcodeGroup.ts';
import { sql } from '../../data/sql.ts';
import type { ItemBarcode } from '../../data/tables/items.ts';
import { isAsOrdered } from '../model/delivery.ts';
import type { Line } from '../model/lines.ts';
import { trackingOf } from '../model/places.ts';
import { isAsQuoted } from '../model/quotations/quotation.ts';
import { ListMode, listModeOf } from '../model/readEarlierInvoice.ts';
import { placesKeypad } from './allocate.ts';
import { isOnlySeen, scannedPlace } from './distribution.ts';
import type { InvoiceController } from './InvoiceController.ts';
import { isRequested } from './requests/openRequestedLine.ts';
import { choosesInvoices } from './returnedSales.ts';

const FURTHER_CODES = sql<ItemBarcode, [code: string]>`SELECT * FROM bfrdItemBarcode WHERE ItemBarcode = ?`;

const NUMBERS = [1, 2, 3, 4] as const;
type UnitNumber = (typeof NUMBERS)[number];

/** The value of `ReplacementInReturnFromInvoiceAndInvoice` with which goods are exchanged by tapping them. */
const BY_HAND = 2;
/** That of `InvoiceRefType` with which the company has listed what comes back. */
const AS_LISTED = 4;

/** Some companies want what comes back from an invoice to be looked for in the list. */
function takesScans({ app, tolka, voucher: { kind } }: InvoiceController): boolean {
  if (!kind.isReturnFromInvoice) return true;
  const isByHand =
    kind.isReplacement &&
    !kind.isReturnRequest &&
    tolka.getSetting('ReplacementInReturnFromInvoiceAndInvoice', 0) === BY_HAND;
  const isListed =
    listModeOf(app, kind) === ListMode.company && tolka.getSetting('InvoiceRefType', 0) === AS_LISTED;
  return !isByHand && !isListed;
}

export async function readScan(screen: InvoiceController, scan: string): Promise<void> {
  if (!takesScans(screen)) return;
  const found = await findItem(screen, scan);
  if (found) await openItem(screen, found.line, found.unit);
  else if (!(await readSerials(screen, scan))) await screen.core.showMessage('InvalidBarcode');
}

// Items ---------------------------------------------------------------------------------------------------------------

/** The first item of the list that has the code, and the unit that it stands on. */
export async function findItem({ data, itemStore }: InvoiceController, scan: string) {
  const further = await data.transaction((tx) => tx.getData(FURTHER_CODES, scan));
  for (const line of itemStore.allRows) {
    const known = further.find(({ ItemID }) => ItemID === line.ItemID);
    if (known) return { line, unit: NUMBERS.find((number) => line[`ItemUnitID${number}`] === known.UnitID) };
    const unit = NUMBERS.find((number) => line[`ItemUnitBarcode${number}`] === scan);
    if (unit) return { line, unit };
  }
  return undefined;
}

const COUNTS = 1;
/** The values of `DefaultReadingBarcodeBehavior` that lead to the states, batches or serials of the item. */
const OPENS_LIST = [2, 3];

const isInShop = ({ voucher }: InvoiceController): boolean => voucher.kind.parts[0] === 'Distribution';

/** The quantity that a scan is about. */
function scannedField(screen: InvoiceController, line: Line) {
  const inShop = isInShop(screen) && `Distribution${scannedPlace(screen.app)}`;
  return screen.keypad.config.fieldList.find(({ fieldName, isOffered }) =>
    inShop ? fieldName === inShop : (isOffered?.(line) ?? true),
  );
}

async function openItem(screen: InvoiceController, line: Line, unit: UnitNumber | undefined): Promise<void> {
  const { app, keypad, pages, tolka, utils, voucher } = screen;
  if (isAsOrdered(app, voucher, line)) {
    pages.items.scanned.add(line);
    keypad.seek = { record: line };
    return;
  }
  // What another document has settled is only shown.
  if (isAsQuoted(voucher) || isRequested(voucher)) {
    keypad.seek = { record: line };
    return;
  }
  if (choosesInvoices(voucher, line)) return pages.selectInvoice.showSelectInvoiceScreen(line);
  if (isOnlySeen(screen)) {
    voucher.enter(line, 'Distribution', { IsExist: 1 });
    keypad.seek = { record: line };
    return;
  }
  const field = scannedField(screen, line);
  const isCounting = tolka.getSetting('BarcodeCounting', 0) === COUNTS && voucher.kind.countsScans;
  // What is told by its dates is counted date by date.
  const isDated = isInShop(screen) && line.DistItemIsBatch === 1;
  if (isCounting && !isDated && field?.fieldType === 'unitQty' && !keypad.place) {
    const pack = unit ? utils.splitUnits(line, 0, field.UseItemCWUnitList)[unit - 1]?.pack : undefined;
    const before = Number(line[field.fieldName as keyof Line] ?? 0);
    await field.confirm.call(screen, line, before + (pack ?? 1));
    keypad.seek = { record: line };
    return;
  }
  const isToList =
    (isCounting && isDated) || OPENS_LIST.includes(tolka.getSetting('DefaultReadingBarcodeBehavior', 1));
  const list = isToList && !keypad.place ? field?.list : undefined;
  await keypad.show(line, keypad.place ? undefined : field?.fieldName, {
    ...(unit && { focusUnitFieldName: `${field?.UseItemCWUnitList ? 'ItemCWUnitID' : 'ItemUnitID'}${unit}` }),
    ...(list && { feature: list.feature }),
  });
}

// Serials -------------------------------------------------------------------------------------------------------------

/** False when nothing is known of them. */
async function readSerials(screen: InvoiceController, scan: string): Promise<boolean> {
  const { itemStore, keypad } = screen;
  const open = keypad.itemRecord;
  // Goods that come back may carry any serial: it belongs to the item that is open.
  if (open && keypad.place?.list?.handlers.add) {
    const codes = ReadBarcodeGroup(scan, open);
    const isElsewhere = !codes.some((code) => isKnown(open, code)) && findSerials(itemStore.allRows, scan);
    if (!isElsewhere) return addSerials(screen, open, codes);
  }
  const found = findSerials(itemStore.allRows, scan);
  if (!found) return false;
  if (open) await keypad.show(found.line);
  return addSerials(screen, found.line, found.codes);
}

const has = (line: Line, part: 'Invoice' | 'Return', code: string): boolean =>
  line[part].places.some(({ ItemBatch }) => ItemBatch === code);
/** On the van, or on the invoice that goods come back from. */
const isBack = (line: Line, code: string): boolean => line.rfi !== undefined && has(line, 'Return', code);
const isKnown = (line: Line, code: string): boolean => has(line, 'Invoice', code) || isBack(line, code);

function findSerials(lines: readonly Line[], scan: string) {
  for (const line of lines) {
    if (trackingOf(line) !== 'Serial') continue;
    const codes = ReadBarcodeGroup(scan, line).filter((code) => isKnown(line, code));
    if (codes.length > 0) return { line, codes };
  }
  return undefined;
}

async function addSerials(screen: InvoiceController, line: Line, codes: readonly string[]): Promise<boolean> {
  const { app, keypad, voucher } = screen;
  const tracking = trackingOf(line);
  // What is delivered as it was ordered only takes so many.
  const used = isAsOrdered(app, voucher, line) ? placesKeypad(screen, line, 'Invoice') : keypad;
  const comesBack = codes.some((code) => isBack(line, code));
  const lists = used.config.fieldList
    .filter(({ list }) => !comesBack || list?.feature === 'return')
    .map(({ list }) => list?.[tracking]);
  const add = (keypad.place?.list?.handlers ?? lists.find((handlers) => handlers?.add))?.add;
  if (!add) return false;
  const today = screen.now();
  for (const ItemBatch of codes) {
    const isTaken = line.Invoice.places.some((place) => place.ItemBatch === ItemBatch && place.TotalQty > 0);
    // One label of many is read again when a piece of it is added.
    if (isTaken && codes.length > 1) continue;
    const date = toTolkaString(today);
    if ((await add.call(screen, line, { ItemBatch, date1: date, date2: date })) !== true) break;
  }
  keypad.resetFieldValue();
  keypad.seek = { record: line };
  return true;
}
