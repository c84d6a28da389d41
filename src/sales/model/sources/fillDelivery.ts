/**
 * Fills a voucher with the goods of the order that it delivers. What is missing is left out, where the company allows that and
 * the salesman agrees. Nothing is entered before all lines have been looked at.
 */
import type { App } from '../../../app.ts';
import { messages, texts } from '../../../base/translations.ts';
import { trackingOf } from '../../../documents/places.ts';
import { type Asker, agree, type Check } from '../../../ui/asking/agree.ts';
import { takeInOrder } from '../entries/placedQuantity.ts';
import type { SoldEntry } from '../entries/soldQuantity.ts';
import { enterSoldQuantity } from '../entries/soldQuantity.ts';
import type { Line } from '../lines.ts';
import type { Voucher } from '../Voucher.ts';
import { mayBeInPart, type OrderDelivery, type OrderedLine } from './orderDelivery.ts';

messages({
  ItemNotAssignOrNoQtyAvailable: [
    'Item {0} of this order is not offered to the customer',
    'الصنف {0} من هذه الطلبية غير متاح للعميل',
    "L'article {0} de cette commande n'est pas proposé au client",
  ],
  OrderDeliveryQtyNotAvailable: [
    'There is too little of it: {0}',
    'الكمية المتوفرة لا تكفي: {0}',
    "Il n'y en a pas assez : {0}",
  ],
  OrderDeliveryQtyAvailabily: [
    'Not everything can be delivered\n{0}',
    'لا يمكن تسليم كل شيء\n{0}',
    'Tout ne peut pas être livré\n{0}',
  ],
  'OrderDeliveryQtyAvailabily.more': [
    'The order is done with what you deliver now.',
    'تُقفل الطلبية بما تسلّمه الآن.',
    'La commande sera close avec ce que vous livrez maintenant.',
  ],
  'OrderDeliveryQtyAvailabily.yes': ['Deliver what there is', 'تسليم المتوفر', 'Livrer le disponible'],
  'OrderDeliveryQtyAvailabily.no': ['Not now', 'ليس الآن', 'Pas maintenant'],
});

const words = texts({
  missing: ['{0}: {1} missing', '{0}: ينقص {1}', '{0} : il manque {1}'],
});

interface Filling {
  app: App;
  voucher: Voucher;
  delivery: OrderDelivery;
}

const areOffered: Check<Filling> = ({ voucher, delivery }) => {
  const missing = delivery.lines.find(({ ItemID }) => !voucher.line(ItemID));
  return missing && { message: 'ItemNotAssignOrNoQtyAvailable', params: [missing.ItemID] };
};

/** How much less there is of an item than the order says, with all that is free. Goods by weight are counted. */
export function shortOf(line: Line, ordered: OrderedLine): number {
  if (line.ItemIsService) return 0;
  const { OrderItemBonusCustomCWQty, OrderItemBonusTotalQty, OrderItemCWQty, OrderItemQty } = ordered;
  const [wanted, there] =
    line.IsCWItem && OrderItemCWQty > 0
      ? [OrderItemCWQty + OrderItemBonusCustomCWQty, line.VanCWQty]
      : [OrderItemQty + OrderItemBonusTotalQty, line.VanQty];
  return Math.max(0, wanted - there);
}

const shortLines = ({ voucher, delivery }: Filling) =>
  delivery.lines.flatMap((ordered) => {
    const line = voucher.line(ordered.ItemID);
    const missing = line ? shortOf(line, ordered) : 0;
    return line && missing > 0 ? { line, missing, ordered } : [];
  });

/** Where only goods are missing that promotions give, the order is sold as a whole: less of them is given. */
const isSoldInPart = ({ voucher, delivery }: Filling): boolean =>
  delivery.lines.some((ordered) => {
    const line = voucher.line(ordered.ItemID);
    const OrderItemBonusTotalQty = ordered.OrderItemBonusCustomQty;
    return line && shortOf(line, { ...ordered, OrderItemBonusTotalQty }) > 0;
  });

const isThere: Check<Filling> = (filling) => {
  const { app, delivery, voucher } = filling;
  const short = shortLines(filling);
  if (short.length === 0) return undefined;
  const names = short.map(({ line, missing, ordered }) =>
    app.core.getText(words.missing, [
      app.core.lan(line, 'ItemName'),
      app.utils.unitText(line, missing, line.IsCWItem === 1 && ordered.OrderItemCWQty > 0),
    ]),
  );
  return voucher.kind.isOrderDelivery && mayBeInPart(app, delivery.order)
    ? { message: 'OrderDeliveryQtyAvailabily', params: [names.join('\n')], isQuestion: true }
    : { message: 'OrderDeliveryQtyNotAvailable', params: [app.utils.series(names)] };
};

/** False when it cannot be delivered, or not in part: he knows why. */
export async function fillDelivery(
  { app, voucher }: Pick<Filling, 'app' | 'voucher'>,
  asker: Asker<Filling> & Asker<SoldEntry>,
): Promise<boolean> {
  const delivery = voucher.delivery!;
  const filling = { app, voucher, delivery };
  if (!(await agree([areOffered, isThere], filling, asker))) return false;
  if (isSoldInPart(filling)) voucher.deliver({ ...delivery, holds: 'part' });
  for (const ordered of delivery.lines) {
    const line = voucher.line(ordered.ItemID)!;
    const { ItemQty, ...more } = deliveredOf(app, line, ordered);
    if (!(await enterSoldQuantity({ app, voucher, line, use: 'ItemQty', value: ItemQty }, asker)))
      return false;
    // What is free was agreed with the order: nobody has to allow it.
    voucher.enter(line, 'Invoice', more);
    if (trackingOf(line) === 'Status') takeInOrder(voucher, line, 'Invoice');
  }
  return true;
}

/** What is entered of an ordered line: as much of it as the van has, in packs that may be sold. */
function deliveredOf({ utils }: App, line: Line, ordered: OrderedLine) {
  const { OrderItemBonusCustomCWQty, OrderItemBonusCustomQty, OrderItemCWQty, OrderItemQty } = ordered;
  const upTo = (wanted: number, there: number): number =>
    line.ItemIsService || wanted <= there
      ? wanted
      : utils.getEnforceMinUnitPolicy(line, Math.max(0, there), 'Sell', true);
  const ItemQty = upTo(OrderItemQty, line.VanQty);
  const BonusQty = upTo(OrderItemBonusCustomQty, line.VanQty - ItemQty);
  if (!line.IsCWItem) return { ItemQty, BonusQty };
  const ItemCWQty = Math.min(OrderItemCWQty, line.VanCWQty);
  const ItemBonusCWQty = Math.min(OrderItemBonusCustomCWQty, line.VanCWQty - ItemCWQty);
  return { ItemQty, BonusQty, ItemCWQty, ItemBonusCWQty };
}
