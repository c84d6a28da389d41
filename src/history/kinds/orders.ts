/** Orders, also of goods that cost nothing, and what customers ask for. As long as the company does not have one, it is changed where it was made. */
import { messages } from '../../base/translations.ts';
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

const edit: SavedKind['edit'] = (
  { core },
  { CustomerID, DocumentNumber, VoucherCode, VoucherNumber, VoucherType },
) => {
  // Those of the order screen name themselves.
  if (DocumentNumber !== null && DocumentNumber !== VoucherNumber) return core.showMessage('OrderAsOffered');
  return core.addPanel('sales-invoice', {
    OrderType: VoucherType,
    OrderNumber: VoucherNumber,
    featureCode: VoucherCode === 'CUSSTOCKREQ' ? 'CO' : 'O',
    ...(CustomerID !== null && { CustomerID }),
  });
};

const orders = savedKind({
  ...order,
  codes: ['ORDER', 'FREEORDER'],
  edit,
  cancel: {
    operation: ({ VoucherCode }: SavedDocument) => `X${VoucherCode}`,
    isApproved: true,
    isAfterUpload: true,
  },
});

/** One goes with the payment that has earned it. */
const gifts = savedKind({ ...order, codes: ['GIFTORDER'] });

/** Goods that customers ask for, from a merchandiser or ahead of a delivery. */
const requests = savedKind({ ...order, lists: ['merch'], codes: ['CUSSTOCKREQ'], edit, cancel: {} });

export default [orders, gifts, requests];

messages({
  OrderAsOffered: [
    'This order stays as it was offered',
    'تبقى هذه الطلبية كما عُرضت على العميل',
    'Cette commande reste telle que proposée',
  ],
  'OrderAsOffered.more': [
    'It comes from a quotation. Cancel it, and the quotation is open again.',
    'أصلها عرض سعر. إذا ألغيتها عاد العرض متاحًا.',
    "Elle vient d'un devis. Annulez-la, et le devis est de nouveau ouvert.",
  ],
});
