/**
 * What a scan means on the item list: an item in one of its units, or serials, of which one label may carry several. Where the
 * company counts by scanning, each scan adds a unit. Else the keypad opens on it.
 */
import { toTolkaString } from '../../../base/dates.ts';
import { ReadBarcodeGroup } from '../../../core/utils/typedTexts.ts';
import type { ScannedItem } from '../../../documents/ItemList.ts';
import { trackingOf } from '../../../documents/places.ts';
import { HOME } from '../../../ui/unit-quantity/KeypadTarget.ts';
import type { UnitQuantity } from '../../../ui/unit-quantity/UnitQuantity.ts';
import type { EntryHandlers, EntryList } from '../../../ui/unit-quantity/UnitQuantityConfig.ts';
import type { Line } from '../../model/lines.ts';
import { ListMode, listModeOf } from '../../model/returns/readSoldBefore.ts';
import { isRequested } from '../../model/sources/customerRequests.ts';
import { isAsOrdered } from '../../model/sources/orderDelivery.ts';
import { isAsQuoted } from '../../model/sources/quotedOrder.ts';
import { isOnlySeen, scannedPlace } from '../distribution/foundGoods.ts';
import { choosesInvoices } from '../openLine.ts';
import { placesKeypad } from '../stock/allocate.ts';
import type { VoucherScreen } from '../VoucherScreen.ts';
import { offers } from './offeredLines.ts';

/** The value of `ReplacementInReturnFromInvoiceAndInvoice` with which goods are exchanged by tapping them. */
const BY_HAND = 2;
/** That of `InvoiceRefType` with which the company has listed what comes back. */
const AS_LISTED = 4;

/** Some companies want what comes back from an invoice to be looked for in the list. */
function takesScans({ app, tolka, voucher: { kind } }: VoucherScreen): boolean {
  if (!kind.isReturnFromInvoice) return true;
  const isByHand =
    kind.isReplacement &&
    !kind.isReturnRequest &&
    tolka.getSetting('ReplacementInReturnFromInvoiceAndInvoice', 0) === BY_HAND;
  const isListed =
    listModeOf(app, kind) === ListMode.company && tolka.getSetting('InvoiceRefType', 0) === AS_LISTED;
  return !isByHand && !isListed;
}

export async function readScan(screen: VoucherScreen, scan: string): Promise<void> {
  const { itemList } = screen;
  if (!takesScans(screen)) return;
  const found = await itemList.scan(scan);
  if (found) await openItem(screen, found);
  else if (!(await readSerials(screen, scan))) await itemList.refuseScan(scan);
}

// Items ---------------------------------------------------------------------------------------------------------------

const COUNTS = 1;
/** The values of `DefaultReadingBarcodeBehavior` that lead to the states, batches or serials of the item. */
const OPENS_LIST = [2, 3];

/** The quantity that a scan is about. */
function scannedField(screen: VoucherScreen, line: Line) {
  const inShop = screen.voucher.kind.isInShop && `Distribution${scannedPlace(screen.app)}`;
  return screen.keypad.config.fieldList.find(({ fieldName, isOffered }) =>
    inShop ? fieldName === inShop : (isOffered?.(line) ?? true),
  );
}

async function openItem(screen: VoucherScreen, { item: line, unit }: ScannedItem<Line>): Promise<void> {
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
  if (voucher.kind.isInShop) {
    // Whoever scans it has it in his hand.
    voucher.enter(line, 'Distribution', { IsExist: 1 });
    keypad.seek = { record: line };
    if (isOnlySeen(screen)) return;
  }
  const field = scannedField(screen, line);
  const isCounting = tolka.getSetting('BarcodeCounting', 0) === COUNTS && voucher.kind.countsScans;
  // What is told by its dates is counted date by date.
  const isDated = screen.voucher.kind.isInShop && line.DistItemIsBatch === 1;
  if (isCounting && !isDated && field?.fieldType === 'unitQty' && !keypad.target) {
    const pack = unit ? utils.splitUnits(line, 0, field.UseItemCWUnitList)[unit - 1]?.pack : undefined;
    const before = Number(line[field.fieldName as keyof Line] ?? 0);
    await field.confirm.call(screen, line, before + (pack ?? 1));
    keypad.seek = { record: line };
    return;
  }
  const isToList =
    (isCounting && isDated) || OPENS_LIST.includes(tolka.getSetting('DefaultReadingBarcodeBehavior', 1));
  // An open keypad goes on with what it is about. Where goods are sold and taken back, what is scanned next is sold again.
  const isAsBefore = keypad.target && voucher.kind.parts.length === 1;
  // In a shop the item says itself what is shown of it.
  const feature = voucher.kind.isInShop ? undefined : (isToList && field?.list?.feature) || HOME;
  await keypad.show(line, isAsBefore ? undefined : field?.fieldName, {
    ...(unit && { focusUnitFieldName: `${field?.UseItemCWUnitList ? 'ItemCWUnitID' : 'ItemUnitID'}${unit}` }),
    ...(!isAsBefore && { feature }),
  });
}

// Serials -------------------------------------------------------------------------------------------------------------

/** False when nothing is known of them. */
export async function readSerials(screen: VoucherScreen, scan: string): Promise<boolean> {
  const { keypad } = screen;
  const open = keypad.itemRecord;
  // Goods that come back may carry any serial: it belongs to the item that is open.
  if (open && keypad.target?.list?.handlers.add) {
    const codes = ReadBarcodeGroup(scan, open);
    const isElsewhere = !codes.some((code) => isKnown(open, code)) && findSerials(screen, scan);
    if (!isElsewhere) return addSerials(screen, open, codes);
  }
  const found = findSerials(screen, scan);
  if (!found) return false;
  await screen.itemList.reveal(found.line);
  if (open) await keypad.show(found.line);
  return addSerials(screen, found.line, found.codes);
}

const has = (line: Line, part: 'Invoice' | 'Return', code: string): boolean =>
  line[part].places.some(({ ItemBatch }) => ItemBatch === code);
/** On the van, or on the invoice that goods come back from. */
const isBack = (line: Line, code: string): boolean => line.rfi !== undefined && has(line, 'Return', code);
const isKnown = (line: Line, code: string): boolean => has(line, 'Invoice', code) || isBack(line, code);

function findSerials(screen: VoucherScreen, scan: string) {
  for (const line of screen.voucher.lines) {
    if (trackingOf(line) !== 'Serial') continue;
    const codes = ReadBarcodeGroup(scan, line).filter((code) => isKnown(line, code));
    if (codes.length > 0 && offers(screen, line)) return { line, codes };
  }
  return undefined;
}

/** The list of serials that a keypad shows, or could show. */
type Serials = Pick<EntryList<Line>, 'feature'> & { handlers: EntryHandlers<Line> };

const openSerials = ({ target }: UnitQuantity<Line>): Serials | undefined =>
  target?.list?.handlers.add && { feature: target.feature, handlers: target.list.handlers };

async function addSerials(screen: VoucherScreen, line: Line, codes: readonly string[]): Promise<boolean> {
  const { app, keypad, voucher } = screen;
  // What is delivered as it was ordered only takes so many.
  const used = isAsOrdered(app, voucher, line) ? placesKeypad(screen, line, 'Invoice') : keypad;
  const comesBack = codes.some((code) => isBack(line, code));
  const lists = used.config.fieldList.flatMap(({ list }): Serials[] => {
    const handlers = list?.[trackingOf(line)];
    return handlers?.add && (!comesBack || list?.feature === 'return')
      ? [{ feature: list!.feature, handlers }]
      : [];
  });
  const serials = openSerials(keypad) ?? lists[0];
  if (!serials) return false;
  await addTo(screen, line, serials, codes);
  keypad.resetFieldValue();
  keypad.seek = { record: line };
  return true;
}

async function addTo(
  screen: VoucherScreen,
  line: Line,
  { feature, handlers }: Serials,
  codes: readonly string[],
): Promise<void> {
  const places = feature === 'return' ? line.Return.places : line.Invoice.places;
  const taken = new Set(places.filter(({ TotalQty }) => TotalQty > 0).map(({ ItemBatch }) => ItemBatch));
  const date = toTolkaString(screen.now());
  for (const ItemBatch of codes) {
    // One label of many is read again when a piece of it is added.
    if (taken.has(ItemBatch) && codes.length > 1) continue;
    if ((await handlers.add!.call(screen, line, { ItemBatch, date1: date, date2: date })) !== true) break;
  }
}

/** On other pages than the list a scan means something while a keypad is open: it may ask which serials were meant. */
export async function readForKeypad(screen: VoucherScreen, scan: string): Promise<void> {
  if (screen.keypad.itemRecord) return readScan(screen, scan);
  const { quantity: keypad } = (screen.dialogInFoot?.config ?? {}) as { quantity?: UnitQuantity<Line> };
  const serials = keypad && openSerials(keypad);
  const line = keypad?.itemRecord;
  if (serials && line) await addTo(screen, line, serials, ReadBarcodeGroup(scan, line));
}
