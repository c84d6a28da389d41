/** What else can be done on the item list of a voucher. */
import { messages } from '../../base/translations.ts';
import { listKeys } from '../../documents/ItemList.ts';
import { agree } from '../../ui/asking/agree.ts';
import { discountedPart } from '../model/entries/discountRules.ts';
import { returnWholeInvoice } from '../model/entries/returnedQuantity.ts';
import { fillInvoiceItemsSuggestedQty } from '../model/entries/soldQuantity.ts';
import type { Line } from '../model/lines.ts';
import { isRequested } from '../model/sources/customerRequests.ts';
import { canBeChanged, isLocked } from '../model/sources/orderDelivery.ts';
import { isAsQuoted } from '../model/sources/quotedOrder.ts';
import { fillFromQuotation } from '../model/sources/readQuotations.ts';
import { BulkAsker } from './asking/BulkAsker.ts';
import { askOptions, detailTexts } from './askOptions.ts';
import { cashOnDelivery, payLater, saleType } from './changeSaleType.ts';
import deliveryTexts from './delivery/texts.ts';
import { asTiles, byDate, lastFound, note } from './distribution/foundActions.ts';
import { dropVoucherPictures } from './distribution/foundGoods.ts';
import { scanDocument } from './documents/scanDocument.ts';
import { spokenOrder } from './documents/spokenOrder.ts';
import buyerTexts from './endCustomers/texts.ts';
import { isAsRequested, isInVan, offers } from './list/offeredLines.ts';
import { knowsWarehouseStock } from './opening.ts';
import { changeDelivery, editQuotation } from './openLine.ts';
import { isPOSCustomer } from './pages/EndCustomersPage.ts';
import texts from './texts.ts';
import type { VoucherAction } from './VoucherPage.ts';
import type { VoucherScreen } from './VoucherScreen.ts';

/** In the order of their keys. */
export const itemActions = (): readonly VoucherAction[] => [
  endCustomer,
  saleType,
  cashOnDelivery,
  returnAll,
  referenceInvoice,
  changeDelivered,
  changeQuoted,
  discount,
  payLater,
  suggestedQuantities,
  enteredLines,
  categories,
  vanStock,
  earlierOnes,
  orderBy,
  asTiles,
  note,
  byDate,
  lastFound,
  details,
  spokenOrder,
  scanDocument,
  clearAll,
];

// Which items are listed ------------------------------------------------------------------------------------------

const { categories, entered, orderBy } = listKeys<VoucherScreen>(({ itemList }) => itemList);

/** Where few of many are entered, those can be seen as they are. */
const enteredLines: VoucherAction = {
  ...entered,
  isOffered: ({ itemList, voucher: { filled, kind } }) =>
    itemList.isSearched || itemList.isEnteredOnly || (kind.isInShop && filled.length > 0),
};

/** Who takes goods back and gives others for them may want to see only what he has with him. */
const vanStock: VoucherAction = {
  key: 'VanStock',
  icon: 'truck',
  text: texts.onlyOnVan,
  isOn: ({ itemList }) => itemList.showsOnly(isInVan),
  isOffered: ({ voucher: { kind } }) => kind.filtersVanStock,
  tap: ({ itemList }) => itemList.showOnly(isInVan),
};

// About the whole voucher -----------------------------------------------------------------------------------------

/** Asks who buys, at a counter where one account stands for all customers. */
const endCustomer: VoucherAction = {
  key: 'POSCustomer',
  icon: 'user',
  text: buyerTexts.buyer,
  isOn: ({ voucher }) => voucher.header.selectedPOSCustomerDetail !== null,
  isOffered: isPOSCustomer,
  tap: (screen) => screen.show('endCustomers'),
};

/** The invoice that the tax authority wants to know of is looked up, not typed. */
export const referenceInvoice: VoucherAction = {
  key: 'ReferenceInvoice',
  icon: 'invoice',
  text: ['Sold with', 'فاتورة البيع', 'Facture de vente'],
  isOn: ({ voucher }) => Boolean(voucher.header.ReferenceInvoice),
  isOffered: ({ tolka, voucher: { kind, rfi } }) => kind.needsReference && !rfi && tolka.isEInvoicing(),
  async tap({ core, customerData, voucher }) {
    const invoice = await core.addPanelModal('sales-invoicepicking', { customerData });
    if (invoice) voucher.change({ ReferenceInvoice: invoice.InvoiceHeader.InvoiceNumber });
  },
};

/** A discount on the whole invoice. Orders have a page for it. */
const discount: VoucherAction = {
  key: 'Discount',
  icon: 'discount',
  text: ['Discount', 'خصم', 'Remise'],
  isOffered: ({ app, voucher }) =>
    voucher.totals.InvoiceItemQtyPriceVal > 0 &&
    discountedPart(app, voucher) === 'Invoice' &&
    !isLocked(voucher),
  tap: ({ wholeDiscount }) => wholeDiscount.ask('Invoice'),
};

/** A note, numbers on the customer's papers, where the goods go, and pictures. */
const details: VoucherAction = {
  key: 'MoreInfo',
  icon: 'edit',
  text: detailTexts.details,
  isOffered: ({ voucher: { kind } }) => !kind.isDistribution && !kind.isSalesOut,
  tap: askOptions,
};

// What fills it at once, and empties it ---------------------------------------------------------------------------

/** The customer gives back everything that he had with the invoice. */
export const returnAll: VoucherAction = {
  key: 'FullReturn',
  icon: 'goodsBack',
  text: ['Whole invoice', 'الفاتورة كاملة', 'Facture entière'],
  isOffered: ({ voucher }) => voucher.rfi !== undefined && !isRequested(voucher),
  async tap(screen) {
    const { app, core, voucher } = screen;
    const asker = new BulkAsker(screen);
    await returnWholeInvoice({ app, voucher }, asker);
    if (await asker.tell()) await core.showMessage('QuantitiesToReturnWereFilled');
  },
};

/** Fills the invoice with what the customer usually needs. */
const suggestedQuantities: VoucherAction = {
  key: 'SuggestedQty',
  icon: 'list',
  text: ['Suggested', 'المقترح', 'Conseillé'],
  isOffered: ({ voucher }) => (voucher.told.InvocieItemSuggestedQty?.size ?? 0) > 0 && !isRequested(voucher),
  async tap(screen) {
    const { core, itemList, voucher } = screen;
    const because = 'suggestedInstead';
    const isBegun = voucher.filled.length > 0;
    if (isBegun && !(await core.showConfirmMessage('ConfirmResetItem', [], { because }))) return;
    const asker = new BulkAsker(screen);
    const isOffered = (line: Line) => offers(screen, line);
    await core.busy('Loading', () => fillInvoiceItemsSuggestedQty(screen, isOffered, asker));
    if (voucher.filled.length > 0) itemList.showEntered();
    await asker.tell();
  },
};

const clearAll: VoucherAction = {
  key: 'Reset',
  icon: 'eraser',
  text: texts.startAgain,
  isOffered: (screen) =>
    screen.voucher.filled.length > 0 &&
    !isLocked(screen.voucher) &&
    !isAsRequested(screen) &&
    !isAsQuoted(screen.voucher),
  async tap(screen) {
    const { asker, core, itemList, pages, voucher } = screen;
    if (!(await core.showConfirmMessage('ConfirmResetItem'))) return;
    await dropVoucherPictures(screen.app, voucher);
    const { edited } = voucher.header;
    // What was ordered is there again, and so is what was offered.
    if (edited && voucher.kind.isOrder) {
      const isOpen = await screen.editOrder(edited.VouTypeID, edited.VouNumber);
      return isOpen ? undefined : core.showMessage('VoucherNotEditable');
    }
    voucher.clear();
    if (voucher.quotation) fillFromQuotation(screen.app, voucher);
    pages.items.warehouse = 'unasked';
    await agree([knowsWarehouseStock], screen, asker);
    await itemList.startAgain();
  },
};

// What was there before is changed --------------------------------------------------------------------------------

/** An order is delivered as it was taken until the salesman wants to change it. */
const changeDelivered: VoucherAction = {
  key: 'EditOrderDelivery',
  icon: 'lock',
  text: deliveryTexts.change,
  isOffered: ({ app, voucher }) => canBeChanged(app, voucher),
  tap: changeDelivery,
};

/** An order from a quotation stays as it was offered until the salesman wants to change it. */
const changeQuoted: VoucherAction = {
  key: 'isPriceQuotationEditable',
  icon: 'edit',
  text: ['Change', 'تغيير', 'Modifier'],
  isOffered: ({ voucher }) => isAsQuoted(voucher),
  tap: editQuotation,
};

/** Orders that the company has not got yet can still be changed. */
const earlierOnes: VoucherAction = {
  key: 'EarlierOnes',
  icon: 'edit',
  text: ['Saved ones', 'المحفوظة', 'Enregistrées'],
  isOffered: ({ earlierOnes, voucher }) => earlierOnes.length > 0 && !voucher.header.edited,
  async tap(screen, anchor) {
    const { core, utils, voucher } = screen;
    const chosen = await core.showMenuList({
      anchor,
      rows: screen.earlierOnes,
      valueField: 'number',
      displayField: 'number',
      more: ({ date, total }) => `${utils.getTimeStamp(date)} · ${utils.moneyText(total)}`,
      title: screen.text(earlierOnes.text),
    });
    if (!chosen) return;
    if (voucher.filled.length > 0 && (await core.showConfirmMessage('ChangeEarlierOne')) !== true) return;
    if (!(await screen.editOrder(chosen.type, chosen.number))) {
      await core.showMessage('VoucherNotEditable');
      return;
    }
    screen.nameVoucher();
  },
};

// What the user reads ---------------------------------------------------------------------------------------------

messages({
  QuantitiesToReturnWereFilled: [
    'The whole invoice comes back',
    'تم إدخال الفاتورة كاملة للإرجاع',
    'Toute la facture est retournée',
  ],
  ConfirmResetItem: [
    'Clear everything that you have entered?',
    'هل تريد مسح كل ما أدخلته؟',
    'Effacer tout ce que vous avez saisi ?',
  ],
  'ConfirmResetItem.yes': ['Clear all', 'مسح الكل', 'Tout effacer'],
  suggestedInstead: [
    'The suggested quantities take its place',
    'ستحل الكميات المقترحة محله',
    'Les quantités conseillées le remplaceront',
  ],
  ChangeEarlierOne: [
    'What you have entered here will be lost',
    'ما أدخلته هنا لم يُحفظ',
    'Ce que vous avez saisi ici sera perdu',
  ],
  'ChangeEarlierOne.yes': ['Leave it', 'تركه', "L'abandonner"],
  'ChangeEarlierOne.no': ['Back', 'رجوع', 'Retour'],
});
