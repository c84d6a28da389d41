/**
 * The document that a voucher takes the place of: a saved one that is changed, the quotation that an order comes from, or the order
 * that is delivered. What the customer had with it counts towards the limits of promotions, but not against this voucher.
 */
import type { SaveObject } from '../../../data/database/Transaction.ts';
import type { Replaced } from '../../promotions/PromotionController.ts';
import type { OrderDelivery } from '../delivery/delivery.ts';
import type { Voucher } from '../Voucher.ts';

export function replacedBy({ delivery, header, quotation }: Voucher): Replaced | undefined {
  if (header.edited) return header.edited;
  const { order } = delivery ?? {};
  if (order) return { VouTypeID: order.OrderType, VouNumber: order.OrderNumber, given: givenBy(delivery!) };
  const quoted = quotation?.quotation;
  return quoted && { VouTypeID: quoted.OrderType, VouNumber: quoted.OrderNumber };
}

function givenBy({ lines, order, promised }: OrderDelivery): SaveObject {
  const document = {
    DocumentTypeID: order.OrderType,
    DocumentNumber: order.OrderNumber,
    DocumentStatusID: 'A',
    CustomerID: order.CustomerID,
    IsIssued: 1,
  };
  const guids = new Map(promised.definitions.map(({ ProGuid, ProID }) => [ProID, ProGuid]));
  const ofPromotion = (ProID: number) => ({ ...document, ProID, ProGuid: guids.get(ProID) ?? '' });
  return {
    bfruProOutput: promised.outputs.map(({ BatchID, ItemID, ProID, TotalBonusQty, TotalDiscountVal }) => ({
      ...ofPromotion(ProID),
      ...{ DocumentDate: order.OrderDate, RouteID: 0, TodayRouteID: 0 },
      ...{ ItemID, BatchID: BatchID ?? 0, TotalBonusQty, TotalDiscountVal },
      ItemPrice: lines.find((line) => line.ItemID === ItemID)?.OrderItemPrice ?? 0,
    })),
    bfruPromotionLoyaltyProgramPointOutput: (promised.points ?? []).map(
      ({ LoyaltyProgramID, PointQty, ProID }) => ({
        ...ofPromotion(ProID),
        ...{ LoyaltyProgramID, PointQty, AccumulatedPeriodID: null },
      }),
    ),
  };
}
