/** Which lines a voucher offers to its user: those that pass every one of these, whether they are listed or scanned. */
import { isFilled } from '../../model/EnteredLines.ts';
import { isReplaced } from '../../model/entries/soldQuantity.ts';
import type { Line } from '../../model/lines.ts';
import { isSearched } from '../../model/offerItems.ts';
import { sellsOnline } from '../../model/onlineSales.ts';
import { isCreditByItem, type SaleType } from '../../model/saleTypes.ts';
import { isRequested } from '../../model/sources/customerRequests.ts';
import { isAsQuoted } from '../../model/sources/quotedOrder.ts';
import type { VoucherScreen } from '../VoucherScreen.ts';

type Filter = (line: Line) => boolean;
/** Asked once for all lines. Nothing where it does not apply. */
type FilterOf = (screen: VoucherScreen) => Filter | undefined;

const GIFT = 8;
const isGift: Filter = ({ ItemKindID }) => ItemKindID === GIFT;
export const isInVan: Filter = ({ ItemIsService, VanQty }) => VanQty > 0 || Boolean(ItemIsService);

/** Gifts are given away by vouchers of their own, or free of charge where the company wants it. */
export function giftsOf(
  { tolka, voucher: { kind } }: VoucherScreen,
  invoiceType: SaleType,
): Filter | undefined {
  if (kind.isGiftIssue) return isGift;
  if (kind.isDelivery) return undefined;
  const isFree = invoiceType === 'freeInvoice' && tolka.getSetting('ShowGiftItemsInFreeVoucher', 0) !== 0;
  return isFree ? undefined : (line) => !isGift(line) || (kind.isReplacement && line.rfi !== undefined);
}
const gifts: FilterOf = (screen) => giftsOf(screen, screen.voucher.header.invoiceType);

/** Whether there is anything that such a voucher may hold. */
export const hasItemsFor = (screen: VoucherScreen): boolean =>
  screen.itemStore.allRows.some(gifts(screen) ?? (() => true));

/** Where items are looked for, others come by a scan, a document or a promotion. What the search hides cannot be entered so either. */
const found: FilterOf = ({ app, voucher: { kind } }) => {
  const { offers: mark } = kind;
  return isSearched(app, kind) && mark !== 'ViewIndistribution'
    ? (line) => line[mark] === 1 || isFilled(line)
    : undefined;
};

/** What the invoice holds can come back. Who also sells offers what is in the van as well. */
const ofInvoice: FilterOf = ({ voucher: { kind, rfi } }) => {
  if (!rfi) return undefined;
  const wasSold: Filter = ({ rfi: sold }) => {
    const bonus = sold?.isNetPrice ? sold.InvoiceItemBonusCustomQty : sold?.InvoiceItemBonusTotalQty;
    return (sold?.InvoiceItemQty ?? 0) + (bonus ?? 0) > 0;
  };
  // What is only exchanged leaves as far as it comes back.
  return kind.isInvoice ? (line) => wasSold(line) || (isInVan(line) && !isReplaced(kind, line)) : wasSold;
};

/** From all of them comes back what the customer has left of any. */
const ofInvoices: FilterOf = ({ voucher: { kind } }) =>
  kind.isMultiInvoiceReturn ? ({ rfmi = [] }) => rfmi.length > 0 : undefined;

/** A delivery brings what was ordered. */
const delivered: FilterOf = ({ voucher: { delivered, kind } }) =>
  kind.isDelivery ? ({ InvoiceTotalQty, ItemID }) => delivered.has(ItemID) || InvoiceTotalQty > 0 : undefined;

/** The value of `allowEditReturnWithRTV` with which nothing else comes back than what was requested. */
const AS_REQUESTED = 2;
export const isAsRequested = ({ tolka, voucher }: VoucherScreen): boolean =>
  isRequested(voucher) ||
  (voucher.header.SelectedReturnRTVArray.length > 0 &&
    tolka.getSetting('allowEditReturnWithRTV', 1) === AS_REQUESTED);

/** What is settled by another document is all there is. */
const settled: FilterOf = (screen) =>
  isAsRequested(screen) || isAsQuoted(screen.voucher)
    ? ({ InvoiceTotalQty, OrderTotalQty, ReturnTotalQty }) =>
        InvoiceTotalQty + OrderTotalQty + ReturnTotalQty > 0
    : undefined;

/** Where the company parts its vouchers by goods, the first item decides which others go with it. */
const ofOneSplit: FilterOf = ({ config, tolka, voucher: { filled, kind } }) => {
  const [first] = filled;
  const isSplit =
    tolka.getSetting('UseItemVouSplitCategory') === '1' && !kind.isGiftIssue && !config.normalInvoiceScreen;
  return isSplit && first
    ? ({ VoucherSplitCategoryID }) => VoucherSplitCategoryID === first.VoucherSplitCategoryID
    : undefined;
};

const ofOneLineOfBusiness: FilterOf = ({ voucher: { header } }) => {
  const { LOBID } = header;
  return LOBID === null ? undefined : ({ LineOfBusinessID }) => LineOfBusinessID === LOBID;
};

/** What is only sold for cash is not shown on credit invoices, unless the payment decides over it. */
const soldOnCredit: FilterOf = ({ app, voucher: { delivered, header, kind } }) => {
  const isApplied = kind.keepsCreditItemsApart && isCreditByItem(app);
  return isApplied && header.invoiceType === 'creditInvoice'
    ? ({ AllowCreditSales, ItemID }) => AllowCreditSales === 1 || delivered.has(ItemID)
    : undefined;
};

/** The values of `SalesOrderWHStockValidationMode` that leave out what the warehouse has not. */
const ONLY_IN_STOCK = [7, 8];
const inWarehouse: FilterOf = ({ tolka, voucher: { header, kind } }) =>
  kind.asksWarehouseStock &&
  !header.isPreSalesOrder &&
  ONLY_IN_STOCK.includes(tolka.getSetting('SalesOrderWHStockValidationMode', 0))
    ? ({ OrderTotalQty, WHQty }) => WHQty > 0 || OrderTotalQty > 0
    : undefined;

/** The value of `ItemsAppearInTheOnlineInvoiceScreen` that leaves out what the warehouse has not. */
const ONLY_ONLINE = 2;
const online: FilterOf = ({ tolka, voucher }) =>
  sellsOnline(voucher) && tolka.getSetting('ItemsAppearInTheOnlineInvoiceScreen', 0) === ONLY_ONLINE
    ? ({ InvoiceTotalQty, ItemIsService, VanQty }) =>
        VanQty > 0 || Boolean(ItemIsService) || InvoiceTotalQty > 0
    : undefined;

/** What has no price can neither be sold nor come back. In a shop it is counted all the same. */
const priced: FilterOf = ({ tolka, voucher: { kind } }) => {
  const parts = kind.parts.filter((part) => part !== 'Distribution');
  if (parts.length === 0 || tolka.getSetting('ShowItemsWithNoPrice', 0) !== 1) return undefined;
  return (line) => parts.some((part) => line[part].ItemPriceUnit1 >= 0);
};

const all: readonly FilterOf[] = [
  gifts,
  found,
  ofInvoice,
  ofInvoices,
  delivered,
  settled,
  ofOneSplit,
  ofOneLineOfBusiness,
  soldOnCredit,
  inWarehouse,
  online,
  priced,
];

export const offersOf = (screen: VoucherScreen): Filter[] => all.flatMap((filter) => filter(screen) ?? []);

export function offers(screen: VoucherScreen, line: Line): boolean {
  return offersOf(screen).every((offered) => offered(line));
}
