/** What the day tells of a voucher: who allowed what, the steps in its log, and the menu. */
import type { MenuController } from '../../../../core/menu/MenuController.ts';
import { MenuState } from '../../../../core/menu/menuEntries.ts';
import type { Approval } from '../../../../ui/access-card/Approvals.ts';
import { type PartEntries, untouched } from '../../lines.ts';
import { waitingOrders } from '../../sources/ordersInVan.ts';
import { PRICES, startPrices } from '../../unitPrices.ts';
import type { Voucher } from '../../Voucher.ts';
import type { PricedPart } from '../../voucherKinds.ts';
import { settlementOf, voucherPayment } from '../../voucherPayment.ts';
import type { CommitStep, PlainStep } from '../draft.ts';
import { mainOf } from '../voucherDocuments.ts';

/** Who allowed what stands with the document that it was allowed for. */
export const saveApprovals: CommitStep = async (tx, _, { approvals, stamp }) => {
  const [vou] = Object.values(stamp.numbers);
  await approvals.save(tx, vou && { type: vou.VouTypeID, number: vou.VouNumber, date: stamp.date });
};

/** A step of the log, the operation that a supervisor allows it by, and the fields that tell of it. */
type Change = readonly [step: string, operation: string, ...fields: (keyof PartEntries)[]];

const bonus = ['onChangeBonusQty', 'BONUSQTY', 'BonusQty'] as const satisfies Change;
const rates = [
  ['onChangeClassDiscount', 'CHNGITMDISCOUNT', 'ItemDiscountPer'],
  ['onChangeCashDiscount', 'CHNGCSHDISCOUNT', 'CashDiscountPer'],
] as const satisfies Change[];
const tax = ['onChangeTax', 'CHNITMTAX', 'ItemTaxPer'] as const satisfies Change;

/** What the log tells of the lines of a return, and of an order. */
const changes = {
  return: [bonus, ['onChangeReturnItemPrice', 'CHNGITMPRICE', ...PRICES], ...rates, tax],
  order: [
    bonus,
    ['onChangeOrderItemPrice', 'CHNGITMPRICE', ...PRICES],
    ...rates,
    ['onChangeExtraCharge', 'CHNITMCHARGE', 'ExtrachargePer'],
    tax,
  ],
} as const satisfies Record<string, readonly Change[]>;

/** Returns are logged with the card itself, orders with the code that it gave. */
const allowedBy = {
  return: ({ ACRecord }: Approval) => ACRecord.ACBarcode,
  order: ({ ACCode }: Approval) => ACCode,
};

/** The log names what was changed on the lines of a document, and the card of whoever allowed it. */
export const logChanges: CommitStep = async (tx, save, { app, approvals, stamp, voucher }) => {
  const { CustomerID } = voucher.terms;
  for (const [role, part] of [['return', 'Return'] as const, ['order', 'Order'] as const]) {
    const cardOf = (operation: string, items: readonly number[]): string | null => {
      const approval =
        items.map((ItemID) => approvals.get(operation, ItemID)).find(Boolean) ?? approvals.get(operation);
      return approval ? allowedBy[role](approval) : null;
    };
    const vou = stamp.numbers[role];
    if (!vou || (role === 'order' && !voucher.kind.logsChanges)) continue;
    // Of what costs nothing only the quantities are his.
    const isFree = role === 'order' && voucher.header.orderType === 'freeOrder';
    for (const [step, operation, ...fields] of isFree ? [bonus] : changes[role]) {
      const changed = changedLines(voucher, part, fields);
      if (changed.length === 0) continue;
      const card = cardOf(operation, changed);
      await save.demand(app.action[step](tx, card, vou.VouTypeID, vou.VouNumber, stamp.date, CustomerID));
    }
    const ordered = voucher.filled.map(({ ItemID }) => ItemID);
    const card = role === 'order' && cardOf('EXDWHQTY', ordered);
    if (card) await save.demand(app.action.onExeedWHQty(tx, card, vou.VouTypeID, vou.VouNumber, stamp.date));
  }
};

function changedLines(voucher: Voucher, part: PricedPart, fields: readonly (keyof PartEntries)[]): number[] {
  return voucher.filled
    .filter((line) => {
      const start = startPrices(line, part, voucher.terms);
      return (
        line[part].TotalQty > 0 &&
        fields.some((field) => line[part][field] !== (start[field] ?? untouched[field]))
      );
    })
    .map(({ ItemID }) => ItemID);
}

/**
 * The log of the day tells of each document, and names whoever has bought or returned: at a counter that may be another than the one whom the
 * cashier visits.
 */
export const logDocuments: PlainStep = async (tx, save, { app, voucher, stamp }) => {
  const { distribution, invoice, order, receipt, return: returned } = stamp.numbers;
  const { InvoiceItemTotalVal: total, OrderItemTotalVal, ReturnItemTotalVal } = voucher.totals;
  const { date } = stamp;
  const { CustomerID } = voucher.terms;
  const ofCustomer = [undefined, undefined, undefined, undefined, CustomerID] as const;
  if (invoice) {
    const { VouTypeID, VouNumber } = invoice;
    const log = voucher.kind.isGiftIssue ? app.action.onConfirmGiftIssue : app.action.onConfirmInvoice;
    await save.demand(log(tx, total, VouTypeID, VouNumber, date, true, ...ofCustomer));
  }
  if (returned) {
    const { VouTypeID, VouNumber } = returned;
    const { onConfirmReturn, onConfirmReturnRequest } = app.action;
    await save.demand(
      voucher.kind.isReturnRequest
        ? onConfirmReturnRequest(tx, VouTypeID, VouNumber, ReturnItemTotalVal, date, true)
        : onConfirmReturn(tx, ReturnItemTotalVal, VouTypeID, VouNumber, date, true, ...ofCustomer),
    );
  }
  if (order) {
    const { VouTypeID, VouNumber } = order;
    await save.demand(
      app.action.onConfirmOrderTaking(tx, OrderItemTotalVal, VouTypeID, VouNumber, date, !stamp.edited),
    );
  }
  if (distribution) {
    const { VouTypeID, VouNumber } = distribution;
    const log = voucher.kind.isSalesOut
      ? app.action.onConfirmSalesOut
      : app.action.onConfirmMerchDistribution;
    await save.demand(log(tx, VouNumber, VouTypeID, date, !stamp.edited, CustomerID));
  }
  if (receipt) {
    const { InvoicePaymentVal } = voucherPayment(voucher);
    const paid = settlementOf(voucher) ? -InvoicePaymentVal : InvoicePaymentVal;
    const { VouTypeID, VouNumber } = receipt;
    await save.demand(app.action.onConfirmPayment(tx, paid, VouTypeID, VouNumber, date, true, ...ofCustomer));
  }
};

/** The menu shows what is done, and that other orders still wait. Its codes are those of the company's menu, to the blank. */
export const showDone: CommitStep = async (tx, _, { app, stamp, voucher }) => {
  const { core, menu } = app;
  const visited = core.getIntSetting('VisitCustomerID', 0);
  // What is corrected for somebody else is no work done here.
  if (stamp.edited && voucher.terms.CustomerID !== visited) return;
  const others = voucher.kind.isDelivery ? await waitingOrders(app, tx, voucher.kind, visited) : [];
  const state = others.length > 0 ? MenuState.NotCompleted : MenuState.Finished;
  menu.storeOperationState(tx, menuCodeOf(voucher, menu), state, mainOf(stamp));
};

function menuCodeOf({ header, kind }: Voucher, menu: MenuController): string {
  const { featureCode } = kind;
  if (kind.isPointOfSale) return 'sales-posinvoice';
  if (featureCode === 'I') return 'sales-invoice';
  if (kind.hasBasket) return `sales-order${header.orderType === 'freeOrder' ? '.{isFree:true}' : ''}`;
  if (kind.isReturnRequest) return `sales-invoice.{featureCode:'${featureCode}' , isReturnRequest:1}`;
  if (header.isPreSalesOrder) return `sales-invoice.{featureCode:'${featureCode}',isPreSalesOrder: 1}`;
  // Merchandisers may have it under another name.
  if (kind.isDistribution && menu.offers('merch-distribution')) return 'merch-distribution';
  if (kind.isPriceQuotation) return 'sales-pricequotation';
  if (kind.isPriceQuotationProcessing) return 'sales-pricequotationprocessing';
  return `sales-invoice.{featureCode:'${featureCode}'}`;
}
