/** Orders, also of goods that cost nothing. As long as the company does not have one, it is changed where it was made. */
import { type SavedDocument, type SavedKind, savedKind } from '../../documents/saved/savedKind.ts';
import { orderLook } from '../orderLook.ts';
import { voucherRows } from '../voucherRows.ts';

const order = {
  lists: ['sales'],
  rows: voucherRows('bfruOrderHeader', 'Order', 'DocumentNumber'),
  tells: ['VoucherValue', 'LineOfBusinessID', 'DocumentNumber'],
  party: 'customer',
  look: orderLook,
  view: ({ core }, { VoucherNumber, VoucherType }) =>
    core.addPanel('sales-vieworder', { OrderType: VoucherType, OrderNumber: VoucherNumber }),
} as const satisfies Omit<SavedKind, 'codes'>;

export const orders = savedKind({
  ...order,
  codes: ['ORDER', 'FREEORDER'],
  edit: ({ core }, { CustomerID, VoucherNumber, VoucherType }) =>
    core.addPanel('sales-invoice', {
      ...{ OrderType: VoucherType, OrderNumber: VoucherNumber, featureCode: 'O' },
      ...(CustomerID !== null && { CustomerID }),
    }),
  cancel: { operation: ({ VoucherCode }: SavedDocument) => `X${VoucherCode}`, isApproved: true },
});

/** One goes with the payment that has earned it. */
const gifts = savedKind({ ...order, codes: ['GIFTORDER'] });

/** All that are opened in one viewer: also what customers ask for, which this list does not have. */
export const anyOrder = savedKind({ ...orders, codes: [...orders.codes, ...gifts.codes, 'CUSSTOCKREQ'] });

export default [orders, gifts];
