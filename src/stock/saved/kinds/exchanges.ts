/** Goods that he has given to a colleague, or got from one. They are on the other van, so nothing is cancelled here. */
import { type Text, texts } from '../../../base/translations.ts';
import type { LangTag } from '../../../core/locale/Locale.ts';
import type { Compare } from '../../../data/RecordStore.ts';
import { byName, byNumber } from '../../../documents/ItemList.ts';
import { savedKind } from '../../../documents/saved/savedKind.ts';
import { orderNames } from '../../../ui/pick-list/orderNames.ts';
import { type StockLine, stockLook } from '../stockLook.ts';

/**
 * Each entry holds its English, Arabic and French text in this order.
 */
const names = texts({
  waits: ['waits for an answer', 'بانتظار الرد', 'attend une réponse'],
  givenBy: ['Given by', 'من', 'Donné par'],
  takenBy: ['Taken by', 'إلى', 'Pris par'],
  reference: ['Reference', 'المرجع', 'Référence'],
  note: ['Note', 'ملاحظة', 'Note'],
  stateUp: ['State, A to Z', 'الحالة، من الألف إلى الياء', 'État, de A à Z'],
  stateDown: ['State, Z to A', 'الحالة، من الياء إلى الألف', 'État, de Z à A'],
});

/** The states of an item as they are told beside it. */
const stateOf = ({ places }: StockLine, tag: LangTag): string =>
  places.map((place) => place[`ItemStatusDesc${tag}`] ?? '').join();

/**
 * The language comes first because names and states are compared as they read in it; the function
 * that results compares two lines.
 */
type Ordering = (tag: LangTag) => Compare<StockLine>;

/**
 * The way down swaps the two lines instead of having a comparison of its own, so both ways agree
 * on which lines are equal.
 */
const bothWays = (compare: Ordering, up: Text, down: Text): { name: Text; compare: Ordering }[] => [
  { name: up, compare },
  { name: down, compare: (tag) => (a, b) => compare(tag)(b, a) },
];

/**
 * For the order by state, the states of all places are joined with commas: an item with 'Good' and
 * 'Short-dated' is compared as 'Good,Short-dated' and so comes after one that has just 'Good'.
 * Quantities are compared as numbers and need no language.
 */
const orders = [
  ...bothWays(byName.compare, orderNames.nameUp, orderNames.nameDown),
  ...bothWays(byNumber.compare, orderNames.numberUp, orderNames.numberDown),
  ...bothWays(() => (a, b) => a.ItemQty - b.ItemQty, orderNames.quantityUp, orderNames.quantityDown),
  ...bothWays(
    (tag) => (a, b) => stateOf(a, tag).localeCompare(stateOf(b, tag)),
    names.stateUp,
    names.stateDown,
  ),
];

/**
 * Only the states A and N are passed on as they are; any other, and also a missing one, becomes C,
 * the state of cancelled documents. Code that reads StatusID from here thus meets three values at
 * most.
 */
export default savedKind({
  lists: ['stock', 'sales'],
  codes: ['ITEMEXCHANGE'],
  rows: `
    SELECT h.ItemExchangeType AS VoucherType, h.ItemExchangeNumber AS VoucherNumber, h.ItemExchangeSerial AS VoucherSerial,
      h.ItemExchangeBarcode AS VoucherBarcode, h.ItemExchangeDate AS VoucherDate,
      iif(h.ItemExchangeStatusID IN ('A', 'N'), h.ItemExchangeStatusID, 'C') AS StatusID, h._IsUploaded, NULL AS PartyID,
      (SELECT count(DISTINCT ItemID) FROM bfruItemExchangeDetail
        WHERE ItemExchangeType = h.ItemExchangeType AND ItemExchangeNumber = h.ItemExchangeNumber) AS ItemCount
    FROM bfruItemExchangeHeader h`,
  state: ({ StatusID }) => (StatusID === 'N' ? names.waits : undefined),
  look: stockLook('ItemExchangeHeader', 'ItemExchangeDetail', {
    orders,
    // Both sides are named, whichever of them the salesman was, so the facts need no case for
    // goods given or got.
    facts: (screen, header) => [
      [screen.text(names.givenBy), screen.lan(header, 'SenderName')],
      [screen.text(names.takenBy), screen.lan(header, 'RecipientName')],
      [screen.text(names.reference), header.ItemExchangeRefNo as string | null],
      [screen.text(names.note), header.ItemExchangeNote as string | null],
    ],
  }),
  view: (screen, { VoucherNumber, VoucherType }): unknown =>
    screen.core.addPanel('store-viewitemexchange', {
      ItemExchangeType: VoucherType,
      ItemExchangeNumber: VoucherNumber,
    }),
});
