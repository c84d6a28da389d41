/** The orders in which lists show customers. Each list offers some of them, under numbers of its own. */
import type { LangTag } from '../../core/locale/Locale.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { Compare, RecordStore } from '../../data/RecordStore.ts';
import { inLanguage, type NamedCustomer } from './inLanguage.ts';
import type { ListedCustomer } from './queries.ts';
import { listTexts, orderTexts } from './texts.ts';

export type CustomerOrder = keyof typeof orderTexts;

/** An entry of the pick list. */
export interface OrderOption {
  /** Its place in the list, from 0 on. */
  OrderID: number;
  order: CustomerOrder;
  OrderDescLan1: string;
  OrderDescLan2: string;
  OrderDescLan3: string;
  OrderDescLan4: string;
}

export const orderOptions = (...orders: CustomerOrder[]): OrderOption[] =>
  orders.map((order, OrderID) => {
    const [en, ar, fr] = orderTexts[order];
    return { OrderID, order, OrderDescLan1: en, OrderDescLan2: ar, OrderDescLan3: fr, OrderDescLan4: en };
  });

interface Orderable extends ScreenController {
  readonly orders: readonly OrderOption[];
  OrderID: number | undefined;
}

/** Lets the user choose one, on a wide screen beside the element. Nothing when he keeps the order that there is. */
export const askOrder = (screen: Orderable, anchor: Element | undefined): Promise<OrderOption | undefined> =>
  screen.core.showMenuList({
    anchor,
    rows: screen.orders,
    value: screen.OrderID,
    valueField: 'OrderID',
    displayField: 'OrderDesc',
    title: screen.text(listTexts.sortBy),
  });

/** What customers are ordered by. A list without one of these columns does not offer its order. */
type Ordered = NamedCustomer &
  Pick<ListedCustomer, 'CustomerNumber'> &
  Partial<Pick<ListedCustomer, 'CustomerNumberInt' | 'Distance' | 'CustomerSequence'>> & {
    /** The day of the route on which he was not visited. */
    RouteDate?: number;
  };

export function sortCustomers<Customer extends Ordered>(
  store: RecordStore<Customer>,
  order: CustomerOrder,
  langTag: LangTag,
): void {
  const nameOf = inLanguage('CustomerDesc', langTag);
  store.sort(order === 'customerName' ? (a, b) => names.compare(nameOf(a), nameOf(b)) : comparisons[order]);
}

const names = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' });
/** Who is on no route or has no position follows those who are wanted first. */
const LAST = Number.MAX_SAFE_INTEGER;

export const comparisons: Record<Exclude<CustomerOrder, 'customerName'>, Compare<Ordered>> = {
  distance: (a, b) => (a.Distance ?? LAST) - (b.Distance ?? LAST),
  visitSequence: (a, b) => (a.CustomerSequence || LAST) - (b.CustomerSequence || LAST),
  unvisitDate: (a, b) => (a.RouteDate ?? LAST) - (b.RouteDate ?? LAST),
  // As texts: "100" comes before "20".
  customerNumber: (a, b) =>
    a.CustomerNumber < b.CustomerNumber ? -1 : Number(a.CustomerNumber > b.CustomerNumber),
  customerNumber2: (a, b) => (a.CustomerNumberInt ?? 0) - (b.CustomerNumberInt ?? 0),
};
