/** The orders in which lines are listed, by the numbers that the company knows them by. */
import { type Text, texts } from '../../../base/translations.ts';
import type { LangTag } from '../../../core/locale/Locale.ts';
import type { Compare } from '../../../data/RecordStore.ts';
import type { Line } from '../../model/lines.ts';
import type { Part, VoucherKind } from '../../model/voucherKinds.ts';

const names = texts({
  name: ['Name', 'الاسم', 'Nom'],
  number: ['Number', 'الرقم', 'Numéro'],
  favourites: ['Favourites', 'المفضلة', 'Favoris'],
  sales: ['Order of sale', 'ترتيب البيع', 'Ordre de vente'],
  stock: ['Most on the van', 'الأكثر في الشاحنة', 'Le plus dans le véhicule'],
  shelves: ['Order on the shelves', 'ترتيب الرفوف', 'Ordre des rayons'],
  bringer: ["Most on the colleague's van", 'الأكثر في شاحنة الزميل', 'Le plus chez le collègue'],
  warehouse: ['Most in the warehouse', 'الأكثر في المستودع', "Le plus dans l'entrepôt"],
});

/**
 * Numbers within a text count as numbers, so 9 comes before 10, and neither case nor accents
 * matter. Made once, since a sort calls it many times.
 */
const compareTexts = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' }).compare;

interface LineOrder {
  /**
   * Identifies the order and is not its position in the menu, which depends on the kind of
   * voucher. `LAST` refers to these numbers.
   */
  OrderID: number;
  name: Text;
  compare: (tag: LangTag) => Compare<Line>;
  /** Only for vouchers that begin with this part. */
  part?: Part;
  isOffered?: (kind: VoucherKind) => boolean;
  /** Leaves out the others. */
  shows?: (line: Line) => boolean;
}

/**
 * The menu keeps this sequence. The comparisons with `b` first put the largest quantity on top.
 */
export const orders: readonly LineOrder[] = [
  {
    OrderID: 0,
    name: names.name,
    // A missing name counts as empty and comes first.
    compare: (tag) => (a, b) => compareTexts(a[`ItemName${tag}`] ?? '', b[`ItemName${tag}`] ?? ''),
  },
  { OrderID: 1, name: names.number, compare: () => (a, b) => compareTexts(a.ItemNumber, b.ItemNumber) },
  {
    OrderID: 2,
    name: names.favourites,
    compare: () => (a, b) => a.FavoriteSequence - b.FavoriteSequence,
    // In the list the others are left out; in the summary they merely follow the favourites.
    shows: ({ FavoriteItem }) => FavoriteItem === 1,
  },
  { OrderID: 3, name: names.sales, compare: () => (a, b) => a.SalesSequence - b.SalesSequence },
  { OrderID: 4, name: names.stock, part: 'Invoice', compare: () => (a, b) => b.VanQty - a.VanQty },
  {
    OrderID: 5,
    name: names.shelves,
    part: 'Distribution',
    compare: () => (a, b) => b.DistributionSequence - a.DistributionSequence,
  },
  {
    OrderID: 6,
    name: names.bringer,
    isOffered: ({ isCustomerStockRequest }) => isCustomerStockRequest,
    compare: () => (a, b) => b.OrderItemVanQty - a.OrderItemVanQty,
  },
  { OrderID: 7, name: names.warehouse, part: 'Order', compare: () => (a, b) => b.WHQty - a.WHQty },
];

/** In the summary, where nothing is left out: what is most on the van or the shelves comes last. */
const LAST = [4, 5];

/**
 * Wraps the comparisons in new objects, so the shared `orders` stay as they are.
 */
export const summaryOrders = (kind: VoucherKind): LineOrder[] =>
  ordersOf(kind).map((order) => {
    const { OrderID, compare, shows } = order;
    return {
      ...order,
      compare: (tag) => (a, b) => {
        // If `shows` holds for b and not for a, this is 1 - 0 = 1 and b goes first. If it holds
        // for both or neither, it is 0 and the order itself decides.
        const shown = shows ? Number(shows(b)) - Number(shows(a)) : 0;
        // Swapping the arguments turns the order round. With 5 and 20 on the van the list begins
        // with 20, the summary with 5.
        return shown || (LAST.includes(OrderID) ? compare(tag)(b, a) : compare(tag)(a, b));
      },
    };
  });

/**
 * An order without a part or condition fits any voucher. The part is compared with the first one
 * alone, so a voucher that begins with sales and also takes goods back is offered the van's stock.
 */
export const ordersOf = (kind: VoucherKind): LineOrder[] =>
  orders.filter(
    ({ isOffered, part }) => (part === undefined || part === kind.parts[0]) && (isOffered?.(kind) ?? true),
  );
