/** What else can be done on the summary of a voucher, before it is saved. */
import { showCustomerInfo } from '../../ui/payment/customerStanding.ts';
import type { PricedPart } from '../model/voucherKinds.ts';
import { mayBeSaved } from './beforeSave.ts';
import { summaryOrders } from './list/lineOrders.ts';
import { batchLines } from './pages/BatchDetailsPage.ts';
import { printDraft } from './papers.ts';
import { cancelQuotation } from './quotations/openQuotation.ts';
import { save } from './save.ts';
import texts from './texts.ts';
import type { VoucherAction } from './VoucherPage.ts';
import type { VoucherScreen } from './VoucherScreen.ts';

/** In the order of their keys. */
export const summaryActions = (): readonly VoucherAction[] => [
  discountDetails,
  batchDetails,
  printDraft,
  orderBy,
  customerInfo,
  keepQuotation,
  rejectQuotation,
];

/** Who he is and how he stands, also while he pays. */
export const customerInfo: VoucherAction = {
  key: 'CustomerInfo',
  icon: 'info',
  text: ['Customer', 'العميل', 'Client'],
  isOffered: ({ tolka }) => !tolka.isOwnerType(tolka.POS),
  tap: ({ app, customerData }) => showCustomerInfo(app, customerData),
};

function discountedPart({ voucher: { kind, totals } }: VoucherScreen): PricedPart | undefined {
  const [part] = kind.parts;
  return part && part !== 'Distribution' && totals[`${part}TotalDiscountVal`] !== 0 ? part : undefined;
}

const discountDetails: VoucherAction = {
  key: 'discountDetails',
  icon: 'price',
  text: texts.discount,
  isOffered: (screen) => discountedPart(screen) !== undefined,
  tap: (screen) => {
    const { core, voucher } = screen;
    return core.addPanelModal('sales-discountdetails', { voucher, part: discountedPart(screen)! });
  },
};

const batchDetails: VoucherAction = {
  key: 'batchDetails',
  icon: 'box',
  text: texts.batches,
  isOffered: ({ voucher }) => !voucher.kind.isInShop && batchLines(voucher).length > 0,
  tap: (screen) => screen.show('batchDetails'),
};

/** How the lines are listed, here and on the item list. */
const orderBy: VoucherAction = {
  key: 'OrderBy',
  icon: 'sort',
  text: texts.sortBy,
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
      title: screen.text(texts.sortBy),
    });
    if (!chosen) return;
    pages.summary.OrderID = chosen.OrderID;
    itemList.orderBy(chosen.OrderID);
  },
};

/** An order comes from the quotation, which stays open for others. */
const keepQuotation: VoucherAction = {
  key: 'savePriceQuotation',
  icon: 'copy',
  text: ['Save, keep offer', 'حفظ مع إبقاء العرض', 'Garder le devis'],
  isOffered: ({ voucher }) => voucher.quotation !== undefined,
  async tap(screen) {
    if (!(await mayBeSaved(screen))) return;
    const { voucher } = screen;
    voucher.change({ savePriceQuotation: true });
    await save(screen);
    // He has not saved after all.
    if (screen.core.activePanel === screen) voucher.change({ savePriceQuotation: false });
  },
};

/** The customer does not want what he was offered. */
const rejectQuotation: VoucherAction = {
  key: 'cancelPriceQuotation',
  icon: 'ban',
  text: ['Reject', 'رفض العرض', 'Refuser'],
  isOffered: ({ voucher }) => voucher.quotation !== undefined,
  async tap(screen) {
    const { quotation } = screen.voucher.quotation!;
    if (await cancelQuotation(screen, quotation)) await screen.core.removePanel(screen);
  },
};
