/** What else can be looked at before a voucher is saved. */
import { texts } from '../../base/translations.ts';
import { showCustomerInfo } from '../../ui/payment/customerStanding.ts';
import type { PricedPart } from '../model/kinds.ts';
import type { VoucherAction } from './actions.ts';
import type { InvoiceController } from './InvoiceController.ts';
import { summaryOrders } from './list/orders.ts';
import { batchLines } from './pages/batchDetails.ts';
import { quotationActions } from './quotations/summaryActions.ts';
import names from './texts.ts';

const { customer } = texts({ customer: ['Customer', 'العميل', 'Client'] });

const discountedPart = ({ voucher: { kind, totals } }: InvoiceController): PricedPart | undefined => {
  const [part] = kind.parts;
  return part && part !== 'Distribution' && totals[`${part}TotalDiscountVal`] !== 0 ? part : undefined;
};

/** Who he is and how he stands, also while he pays. */
export const customerInfo: VoucherAction = {
  key: 'CustomerInfo',
  icon: 'info',
  text: customer,
  isOffered: ({ tolka }) => !tolka.isOwnerType(tolka.POS),
  tap: ({ app, customerData }) => showCustomerInfo(app, customerData),
};

const actions: readonly VoucherAction[] = [
  {
    key: 'discountDetails',
    icon: 'price',
    text: names.discount,
    isOffered: (screen) => discountedPart(screen) !== undefined,
    tap: (screen) => {
      const { core, voucher } = screen;
      return core.addPanelModal('sales-discountdetails', { voucher, part: discountedPart(screen)! });
    },
  },
  {
    key: 'batchDetails',
    icon: 'box',
    text: names.batches,
    isOffered: ({ voucher }) => !voucher.kind.isInShop && batchLines(voucher).length > 0,
    tap: (screen) => screen.show('batchDetails'),
  },
  {
    key: 'OrderBy',
    icon: 'sort',
    text: names.sortBy,
    isOffered: ({ voucher }) => voucher.filled.length > 1,
    async tap(screen, anchor) {
      const { core, itemList, pages, voucher } = screen;
      const chosen = await core.showMenuList({
        anchor,
        rows: summaryOrders(voucher.kind).map(({ OrderID, name }) => ({
          OrderID,
          OrderDesc: screen.text(name),
        })),
        value: pages.summary.OrderID,
        valueField: 'OrderID',
        displayField: 'OrderDesc',
        title: screen.text(names.sortBy),
      });
      if (!chosen) return;
      pages.summary.OrderID = chosen.OrderID;
      itemList.orderBy(chosen.OrderID);
    },
  },
  customerInfo,
];

export const summaryActionsOf = (screen: InvoiceController): VoucherAction[] =>
  [...actions, ...quotationActions].filter(({ isOffered }) => isOffered?.(screen) ?? true);
