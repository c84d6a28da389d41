/** What is done with an order that waits in the van: it is delivered, goes back to the warehouse, or the customer does not take it. */
import type { Text } from '../../../base/translations.ts';
import { JourneyLevel } from '../../../core/menu/menuEntries.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
import { tellWhy } from '../../../data/outcomes.ts';
import { DeliveryState } from '../../../data/tables/deliveries.ts';
import { Approvals, type Held } from '../../../ui/access-card/Approvals.ts';
import { agree } from '../../../ui/asking/agree.ts';
import type { Line } from '../../model/lines.ts';
import { sellsOnline } from '../../model/onlineSales.ts';
import { fillDelivery, shortOf } from '../../model/sources/fillDelivery.ts';
import {
  giftInvoiceOf,
  giftInvoiceVal,
  goodsForGifts,
  takeConversion,
} from '../../model/sources/giftDelivery.ts';
import { hasPolicy, isPromotedAsWhole } from '../../model/sources/orderDelivery.ts';
import {
  closeOrders,
  mappingsFor,
  readDelivery,
  type WaitingOrder,
} from '../../model/sources/ordersInVan.ts';
import { kindOf } from '../../model/voucherKinds.ts';
import { opening } from '../opening.ts';
import type { VoucherScreen } from '../VoucherScreen.ts';
import texts from './texts.ts';

/** The order becomes a voucher, filled with its goods at its prices. Without them the salesman stays with the list of orders. */
export async function deliverOrder(screen: VoucherScreen, order: WaitingOrder): Promise<void> {
  const { asker, core, data, itemList, pages } = screen;
  // What a customer owes is the same for all his orders.
  const isHis = screen.voucher?.terms.CustomerID === order.CustomerID;
  asker.approvals.restore(lastingApprovals(screen, ...(isHis ? ['LISTCUSTOVERDUE'] : [])));
  const isFilled = await core.busy('retrieveInvoice', async () => {
    const delivery = await data.transaction((tx) => readDelivery(tx, order));
    if (!(await screen.load({ header: {}, lines: [], delivery }))) {
      await screen.refuseUnknownCustomer(order.CustomerID);
      return false;
    }
    return (
      screen.isStockKnown &&
      (await agree(opening, screen, asker)) &&
      (await makeGifts(screen)) &&
      (await fillDelivery(screen, asker)) &&
      (await arePaidFor(screen))
    );
  });
  if (!isFilled) return screen.voucher?.clear();
  pages.items.noteFilled();
  itemList.showAll();
  screen.show('items');
  const { delivery, kind } = screen.voucher;
  if (kind.isOrderDelivery && delivery && isPromotedAsWhole(delivery)) {
    await core.showMessage('ConvertOrderWithPromotionPartially');
  }
}

// Whether it may be delivered here --------------------------------------------------------------------------------

/** The values of `DeliveryRestriction`, for orders that are delivered outside of a visit. */
const Restriction = { none: 1, refused: 2, approved: 3 };

/** The operation with which a supervisor allows deliveries outside of a visit. */
const OUTSIDE_VISIT = 'ALLOWDELIVERY';

/** Deliveries outside of a visit are allowed for all orders of the list. Whatever else was allowed, was for one of them. */
function lastingApprovals({ asker }: VoucherScreen, ...others: string[]): Held {
  return asker.approvals.held.filter(([operation]) => [OUTSIDE_VISIT, ...others].includes(operation));
}

/** The company may want orders to be delivered during a visit only, or a supervisor to allow anything else. */
export async function mayDeliverHere(screen: VoucherScreen, { CustomerID }: WaitingOrder): Promise<boolean> {
  const { asker, core, featureCode, menu, tolka } = screen;
  const isVisiting = menu.menuLevel === JourneyLevel.Customer;
  if (!kindOf(featureCode).isOrderDelivery || isVisiting) return true;
  const restriction = tolka.getCustomerSetting('DeliveryRestriction', CustomerID, Restriction.none);
  if (restriction === Restriction.refused) {
    await core.showMessage('DeliveryNotAllowed');
    return false;
  }
  if (restriction !== Restriction.approved) return true;
  const details = { covers: 'all', messageCode: 'DeliveryNotAllowed', ACCustomField3: CustomerID } as const;
  return (await asker.approvals.ask(OUTSIDE_VISIT, details)) !== undefined;
}

// Gifts -----------------------------------------------------------------------------------------------------------

/** The values of `AllowConvertSalesToGiftItem` with which goods for sale may be given away. */
const CONVERTS = [2, 3];

/**
 * The van may have to make gifts of goods for sale. False when he has chosen nothing, or it does not come out even. What cannot be made at all,
 * the filling tells.
 */
async function makeGifts(screen: VoucherScreen): Promise<boolean> {
  const { core, tolka, voucher } = screen;
  const { delivery, kind, terms } = voucher;
  const mode = tolka.getCustomerSetting('AllowConvertSalesToGiftItem', terms.CustomerID, 1);
  if (!kind.isGiftDelivery || sellsOnline(voucher) || !CONVERTS.includes(mode)) return true;
  for (const ordered of delivery?.lines ?? []) {
    const line = voucher.line(ordered.ItemID);
    const missing = line ? shortOf(line, ordered) : 0;
    if (!line || missing === 0) continue;
    const rows = await sourcesOf(screen, line, missing);
    if (rows.length === 0) continue;
    const chosen = await core.showMenuList({
      rows,
      valueField: 'ItemID',
      displayField: 'name',
      more: ({ more }) => more,
      title: screen.text(texts.makeOf, screen.lan(line, 'ItemName'), screen.utils.unitText(line, missing)),
    });
    if (!chosen) return false;
    const conversion = goodsForGifts(
      voucher,
      chosen.mapping,
      missing,
      tolka.getSetting('ItemBatchStaticValue', ''),
    );
    if (!conversion) {
      await core.showMessage('PleaseFixMapping');
      return false;
    }
    takeConversion(voucher, conversion);
    const { conversions } = voucher.delivery!;
    voucher.deliver({ ...voucher.delivery!, conversions: [...conversions, conversion] });
  }
  return true;
}

/** The goods for sale that the van has enough of. */
async function sourcesOf(screen: VoucherScreen, gift: Line, missing: number) {
  const { data, utils, voucher } = screen;
  const mappings = await data.transaction((tx) => mappingsFor(tx, gift.ItemID));
  return mappings.flatMap((mapping) => {
    const line = voucher.line(mapping.SellingItemID);
    const makes = ((line?.VanQty ?? 0) * mapping.GiftItemQty) / mapping.SellingItemQty;
    if (!line || makes < missing) return [];
    return {
      ItemID: line.ItemID,
      mapping,
      name: screen.lan(line, 'ItemName'),
      more: screen.text(
        texts.worth,
        utils.unitText(line, mapping.SellingItemQty),
        utils.unitText(gift, mapping.GiftItemQty),
      ),
    };
  });
}

/** The value of `ZatcaStatusID` of an invoice that the tax authority has cleared. */
const CLEARED = 2;

/** The invoice that gifts came with pays for them: the company is asked what is left of it. */
async function arePaidFor({ core, sync, tolka, voucher }: VoucherScreen): Promise<boolean> {
  const { delivery, kind, terms, totals } = voucher;
  if (!kind.isGiftDelivery || !delivery) return true;
  const asked = await sync.request<{ data: unknown }>(
    'GetInvoiceDetailsForGiftDelivery',
    { orderId: delivery.order.OrderID },
    { standard: ['dbVersion', 'companyId', 'ownerId'] },
  );
  if (!asked.ok) {
    await tellWhy(core, asked);
    return false;
  }
  const invoice = giftInvoiceOf(asked.reply.data);
  const worth = giftInvoiceVal(invoice, terms.toMoney);
  const status = invoice.at(-1)?.ZatcaStatusID;
  const refusal =
    worth === 0
      ? 'invoiceFullyReturned'
      : tolka.isEInvoicing() && status && status !== CLEARED
        ? 'InvoiceNotCleared'
        : worth < totals.InvoiceItemTotalVal
          ? 'invoiceValueCannotBeLessThanGiftValue'
          : undefined;
  if (refusal) await core.showMessage(refusal, [invoice.at(-1)?.InvoiceNumber]);
  else voucher.deliver({ ...delivery, invoice });
  return !refusal;
}

// It is not delivered ---------------------------------------------------------------------------------------------

type Log = (tx: Transaction) => Promise<{ ok: true } | { ok: false; message: string }>;

/** The key that goes on says what it does, as the one that was tapped. */
function isSure(screen: VoucherScreen, { OrderNumber }: WaitingOrder, deed: Text, outcome: Text) {
  const yesText = screen.text(deed);
  const params = [OrderNumber, yesText, screen.text(outcome)];
  return screen.core.showConfirmMessage('CancelGiftDeliveryOrderConfirmation', params, { yesText });
}

export async function sendBackOrder(screen: VoucherScreen, order: WaitingOrder): Promise<void> {
  const { action, app, core } = screen;
  if ((await isSure(screen, order, texts.sendBack, texts.toWarehouse)) !== true) return;
  const { CustomerID, OrderDate, OrderNumber, OrderType } = order;
  const log: Log = (tx) => action.onSendBackDelivery(tx, CustomerID, OrderType, OrderNumber, OrderDate);
  await core.busy('SendBackVoucher', () =>
    closeOrder(screen, order, 'sentBack', log, new Approvals(app, lastingApprovals(screen))),
  );
}

export async function rejectOrder(screen: VoucherScreen, order: WaitingOrder): Promise<void> {
  const { app, action, core, featureCode } = screen;
  const { CustomerID, OrderDate, OrderNumber, OrderType } = order;
  const { isGiftDelivery } = kindOf(featureCode);
  const approvals = new Approvals(app, lastingApprovals(screen));
  let approved: string | null = null;
  if (!isGiftDelivery && hasPolicy(app, CustomerID, 'rejectedWithApproval')) {
    const details = { messageCode: 'REJCTORDERDELV', ACCustomField3: CustomerID };
    const approval = await approvals.ask('REJCTORDERDELV', details);
    if (!approval) return;
    approved = approval.ACCode;
  }
  const isRejected = isGiftDelivery
    ? isSure(screen, order, texts.reject, texts.noGifts)
    : core.showConfirmMessage('CancelOrderDeliveryConfirmation', [OrderNumber]);
  if ((await isRejected) !== true) return;
  const log: Log = (tx) =>
    action.onRejectGift(tx, CustomerID, OrderType, OrderNumber, OrderDate, approved ?? 0);
  const mask = isGiftDelivery ? 'ConfirmGiftDeliveryOrder' : 'RejectVoucher';
  await core.busy(mask, () => closeOrder(screen, order, 'rejected', log, approvals));
}

/** The order is closed at once, and the company hears of it. */
async function closeOrder(
  { core, pages, tolka }: VoucherScreen,
  order: WaitingOrder,
  state: 'sentBack' | 'rejected',
  log: Log,
  approvals: Approvals,
): Promise<void> {
  const { OrderNumber: number, OrderType: type } = order;
  const closed = await tolka.saveDocument(async (tx, save) => {
    const { YearID } = save.madeBy;
    const gone = await closeOrders(tx, [order], DeliveryState[state], YearID);
    if (gone) save.refuse('OrderIsClosed', gone);
    await approvals.save(tx, { type, number, date: save.date });
    await save.demand(log(tx));
    return true;
  });
  await pages.deliveries.reload();
  if (closed) core.tell(state === 'sentBack' ? 'orderSentBack' : 'orderRejected', [number]);
}
