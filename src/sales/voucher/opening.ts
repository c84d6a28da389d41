/** What has to be in order before the screen of a voucher shows, from top to bottom. Its lines are there by then. */
import { messages, texts } from '../../base/translations.ts';
import { asRows } from '../../data/sync/asRows.ts';
import { decimal, int } from '../../data/tables/table.ts';
import { type HeldBack, isOutOfRoute, objectionTo } from '../../documents/heldBack.ts';
import { askLineOfBusiness, hasOneLineOfBusiness } from '../../documents/lineOfBusiness.ts';
import type { Check, Objection } from '../../ui/asking/agree.ts';
import { needsAddress } from '../model/customerContext.ts';
import { GiftMode } from '../model/header.ts';
import type { Line } from '../model/lines.ts';
import { quantitiesOf, suggests } from '../model/openVoucher.ts';
import type { Terms } from '../model/terms.ts';
import type { Part } from '../model/voucherKinds.ts';
import { hasItemsFor } from './list/offeredLines.ts';
import { getAvailableItemForReturn } from './returns/companySales.ts';
import { isChecked, updateOrderWhItemQty } from './stock/orderable.ts';
import type { VoucherScreen } from './VoucherScreen.ts';

/** The checks of the customer hold until the voucher is saved: it is left for the payment only when they pass once more. */
export const lastingChecks: readonly Check<VoucherScreen>[] = [
  isNotBlocked('Invoice'),
  isNotBlocked('Return'),
  isNotBlocked('Order'),
  isNotBlocked('Distribution'),
  hasPaidInTime,
];

export const opening: readonly Check<VoucherScreen>[] = [
  mayUseSaleType,
  mayReturnWithoutInvoice,
  mayLookAtShop,
  ...lastingChecks,
  hasAddress,
  hasItems,
  knowsGiftMode,
  knowsLineOfBusiness,
  hasItemsOfLineOfBusiness,
  knowsWarehouseStock,
  knowsSuggestions,
  knowsEarlierSales,
];

// Whether the customer may have it --------------------------------------------------------------------------------

/** The order that is delivered says how it is paid, and the salesman may have no right to sell in that way. */
function mayUseSaleType({ context, voucher: { header, kind } }: VoucherScreen): Objection | undefined {
  return kind.parts[0] === 'Invoice' && !context.saleTypes.includes(header.invoiceType)
    ? { message: 'NoPrivilegeToAccess' }
    : undefined;
}

/** The value of `ZatcaIntegrationModeID` with which the tax authority of Jordan clears the invoices. */
const JORDAN = 3;

/** Electronic invoicing in Jordan takes no returns without their invoice. */
function mayReturnWithoutInvoice({ tolka, voucher }: VoucherScreen): Objection | undefined {
  return voucher.kind.isRefusedInJordan &&
    tolka.isEInvoicing() &&
    tolka.zatcaSetting?.ZatcaIntegrationModeID === JORDAN
    ? { message: 'NotAllowForJordanFotara' }
    : undefined;
}

/** A shop is looked at on working days, by whoever is sent there. Where the company wants it before a sale, the sale decides. */
function mayLookAtShop(screen: VoucherScreen): Objection | undefined {
  const { customerData, follower, isBegun, tolka, voucher } = screen;
  if (!voucher.kind.isDistribution || follower || isBegun) return undefined;
  if (tolka.isHoliday()) return { message: 'NoPrivilegeToAccess' };
  return voucher.header.edited ? undefined : isOutOfRoute(tolka, customerData, 1);
}

/** What holds back each part of a voucher. */
const restrictions: Readonly<Record<Part, HeldBack>> = {
  Invoice: { by: ['RestrictionSales'], approval: 'ALLOWSALES' },
  Return: { by: ['RestrictionReturns'], approval: 'ALLOWRETURN' },
  Order: { by: ['RestrictionOrderTaking'], approval: 'ALLOWORDER' },
  Distribution: {
    by: ['RestrictionDistribution'],
    approval: 'ALLOWDIST',
    messages: { note: 'RestrictionDistribution', company: 'ALLOWDIST', customer: 'ALLOWDIST' },
  },
};
/** Some companies have shops looked at with an approval only. */
const shopCheck: HeldBack = { ...restrictions.Distribution, everywhere: 'ActivateDistribution' };

/** The customer's record, or a note about him, may hold back the work until a supervisor allows it. */
function isNotBlocked(part: Part): Check<VoucherScreen> {
  return ({ tolka, voucher: { header, kind, terms } }) => {
    // Who has allowed a check has allowed its correction.
    if (!kind.parts.includes(part) || (kind.isInShop && header.edited)) return undefined;
    const heldBack = kind.isDistribution ? shopCheck : restrictions[part];
    const by = kind.isOrderDelivery ? [...heldBack.by, 'RestrictionOrderDelivery' as const] : heldBack.by;
    return objectionTo({ ...heldBack, by }, terms.restrictions, tolka);
  };
}

/** The values of `CustomerOverDueInvoicesMode` that hold the salesman up. */
const Overdue = { refuses: 2, asks: 3 };

/** Who has not paid what was due gets no more, or only with an approval: as the company wants it. */
function hasPaidInTime(screen: VoucherScreen): Objection | undefined {
  const { overdue } = screen.context;
  const mode = screen.tolka.getSetting('CustomerOverDueInvoicesMode', 0);
  if (overdue.length === 0) return undefined;
  if (mode === Overdue.refuses) {
    return { message: 'OwnerExceedOverDueInvoiceDateMessage', params: [overdue.length] };
  }
  if (mode !== Overdue.asks) return undefined;
  return {
    message: 'LISTCUSTOVERDUE',
    approval: 'LISTCUSTOVERDUE',
    covers: Object.fromEntries(overdue.map((one) => [one.InvoiceNumber, one.RemainingVal])),
    readDetails: async () => ({ ACCustomField9: JSON.stringify(await describeOverdue(screen)) }),
  };
}

/** What the supervisor sees of it. */
async function describeOverdue({ context, customerData, data, tolka }: VoucherScreen): Promise<object> {
  const user = await data.transaction((tx) => tolka.getHHUser(tx));
  const { CustomerDescLan1, CustomerDescLan2, CustomerDescLan3, CustomerDescLan4, CustomerNumber } =
    customerData;
  return {
    CustomerDescLan1,
    CustomerDescLan2,
    CustomerDescLan3,
    CustomerDescLan4,
    CustomerNumber,
    HHUserID: user?.HHUserID,
    HHUserName: user?.HHUserName,
    OverDueInvoicesRecords: context.overdue,
    totalOverDueRecord: context.overdue.length,
  };
}

function hasAddress({ app, context, voucher: { kind, terms } }: VoucherScreen): Objection | undefined {
  return context.addresses.length === 0 && needsAddress(app, kind, terms)
    ? { message: 'NoDefinedShippingAddress' }
    : undefined;
}

// What he can have ------------------------------------------------------------------------------------------------

function hasItems(screen: VoucherScreen): Objection | undefined {
  return hasItemsFor(screen) ? undefined : { message: 'NoLoadedItems' };
}

/** The value of `GiftIssueScreenMode` with which the salesman chooses. */
const GIFT_MODE_IS_CHOSEN = 3;

/** Where the company leaves it to the salesman, he says first whether the customer gives points for his gifts. */
function knowsGiftMode(screen: VoucherScreen): Objection | undefined {
  const { core, tolka, voucher } = screen;
  const isOpen = voucher.kind.isGiftIssue && voucher.header.SelectedGiftModeID === null;
  if (!isOpen || tolka.getSetting('GiftIssueScreenMode', 0) !== GIFT_MODE_IS_CHOSEN) return undefined;
  return {
    message: 'Loading',
    fetch: async () => {
      const chosen = await core.showMenuList({
        rows: [
          { SelectedGiftModeID: GiftMode.free, name: screen.text(giftTexts.nothing) },
          { SelectedGiftModeID: GiftMode.forPoints, name: screen.text(giftTexts.points) },
        ],
        valueField: 'SelectedGiftModeID',
        displayField: 'name',
        title: screen.text(giftTexts.which),
      });
      if (chosen) voucher.change({ SelectedGiftModeID: chosen.SelectedGiftModeID });
      return chosen !== undefined;
    },
  };
}

/** Where a voucher holds goods of one line of business, it has to be known which. */
function knowsLineOfBusiness(screen: VoucherScreen): Objection | undefined {
  const { context, tolka, voucher } = screen;
  const { linesOfBusiness } = context;
  const isParted = voucher.kind.isOfOneLineOfBusiness && hasOneLineOfBusiness(tolka);
  if (!isParted || linesOfBusiness.length === 0 || voucher.header.LOBID !== null) return undefined;
  return {
    message: 'NoLOBItems',
    fetch: async () => {
      const chosen = await askLineOfBusiness(screen, linesOfBusiness);
      if (!chosen) return false;
      voucher.change({ LOBID: chosen.LOBID });
      screen.itemList.filter();
      return true;
    },
  };
}

function hasItemsOfLineOfBusiness({ itemStore, voucher }: VoucherScreen): Objection | undefined {
  return voucher.header.LOBID !== null && itemStore.rows.length === 0 ? { message: 'NoLOBItems' } : undefined;
}

// What the company is asked first ---------------------------------------------------------------------------------

/** Orders that are checked against the warehouse begin with what it holds now. Without a network the last known stock is shown. */
export function knowsWarehouseStock(screen: VoucherScreen): Objection | undefined {
  const { itemList, pages } = screen;
  const { items } = pages;
  if (!isChecked(screen) || items.warehouse !== 'unasked') return undefined;
  return {
    message: 'OutdatedQtys',
    fetch: async () => {
      const stocked = await screen.core.busy('Loading', () => updateOrderWhItemQty(screen));
      items.warehouse = stocked.ok ? 'known' : 'unreachable';
      if (!stocked.ok) await screen.core.showMessage(stocked.message, stocked.params);
      itemList.filter();
      return true;
    },
  };
}

const suggested = { columns: { ItemID: int, SuggestedQty: decimal } };

const askedForSuggestions = new WeakSet<VoucherScreen>();

/** The company may work out anew what a customer needs, each time that he is invoiced. */
function knowsSuggestions(screen: VoucherScreen): Objection | undefined {
  const { app, tolka, voucher } = screen;
  const mode = tolka.getSetting('InvoiceSuggestedQty', 0);
  if (mode === 0 || !suggests(app, voucher.kind) || askedForSuggestions.has(screen)) return undefined;
  askedForSuggestions.add(screen);
  return { message: 'Loading', fetch: () => getInvoiceItemsSuggestedQuantity(screen, mode) };
}

/** Without an answer from the company, the suggestions on the device hold. */
async function getInvoiceItemsSuggestedQuantity(screen: VoucherScreen, mode: number): Promise<true> {
  const { core, sync, tolka, voucher } = screen;
  const fields = {
    CustomerID: voucher.terms.CustomerID,
    InvoiceSuggestedQty: mode,
    InvoiceSuggestedQtyPeriod: tolka.getSetting('InvoiceSuggestedQtyPeriod', 0),
  };
  for (;;) {
    const told = await core.busy('Loading', () =>
      sync.request<{ data: unknown }>('GetInvoiceItemSuggestedQty', fields, {
        standard: ['dbVersion', 'CompanyID'],
      }),
    );
    if (told.ok) {
      const rows = asRows(suggested, told.reply.data, ['ItemID', 'SuggestedQty']).map(
        ({ ItemID, SuggestedQty }) => ({ ItemID, SuggestedQuantity: SuggestedQty }),
      );
      voucher.told.InvocieItemSuggestedQty = quantitiesOf(rows);
    }
    if (told.ok || (await core.showConfirmMessage('InvoiceItemSuggestedQtyMessage')) !== true) return true;
  }
}

/** For which the company was asked already: once, and again after each download. */
const askedForSales = new WeakSet<Terms>();

/** Where goods come back from the customer's invoices and the device knows none but its own, the company does. */
export function knowsEarlierSales(screen: VoucherScreen): Objection | undefined {
  const { itemList, voucher } = screen;
  const isTold = ({ rfmi }: Line): boolean => rfmi?.some(({ InvoiceID }) => InvoiceID > 0) ?? false;
  const isKnown = !voucher.kind.isMultiInvoiceReturn || [...voucher.lines].some(isTold);
  if (isKnown || askedForSales.has(voucher.terms)) return undefined;
  askedForSales.add(voucher.terms);
  const fetch = async () => {
    // Without an answer the list says that there is nothing.
    await getAvailableItemForReturn(screen);
    itemList.filter();
    return true;
  };
  return { message: 'Loading', fetch };
}

// What the user reads ---------------------------------------------------------------------------------------------

const giftTexts = texts({
  which: ['What does the customer give for it?', 'ما مقابل الهدايا؟', 'Que donne le client en échange ?'],
  nothing: ['Nothing: it is a gift', 'بدون مقابل', "Rien : c'est un cadeau"],
  points: ['Loyalty points', 'نقاط الولاء', 'Des points de fidélité'],
});

messages({
  NotAllowForJordanFotara: [
    'Electronic invoicing does not allow returns without their invoice',
    'نظام الفوترة لا يسمح بمرتجع دون فاتورته',
    'La facturation électronique exige la facture de chaque retour',
  ],
  'NotAllowForJordanFotara.more': [
    'Take the goods back against the invoice that they were sold with.',
    'أرجع البضاعة على الفاتورة التي بيعت بها.',
    "Reprenez les marchandises à partir de la facture d'origine.",
  ],
  ALLOWSALES: [
    'Sales to this customer are blocked',
    'البيع لهذا العميل موقوف',
    'Les ventes à ce client sont bloquées',
  ],
  ALLOWRETURN: [
    'Returns from this customer are blocked',
    'المرتجعات من هذا العميل موقوفة',
    'Les retours de ce client sont bloqués',
  ],
  ALLOWORDER: [
    'Orders from this customer are blocked',
    'الطلبيات من هذا العميل موقوفة',
    'Les commandes de ce client sont bloquées',
  ],
  ALLOWDIST: [
    'Checks of the goods in this shop are blocked',
    'فحص البضاعة في هذا المتجر موقوف',
    'Les relevés de produits dans ce magasin sont bloqués',
  ],
  RestrictionDistribution: [
    'A note about this customer blocks checks of his goods',
    'فحص بضاعة هذا العميل موقوف حسب ملاحظة عنه',
    'Une note sur ce client bloque les relevés de ses produits',
  ],
  OwnerExceedOverDueInvoiceDateMessage: [
    'Overdue invoices: {0}',
    'فواتير متأخرة السداد: {0}',
    'Factures en retard : {0}',
  ],
  'OwnerExceedOverDueInvoiceDateMessage.more': [
    'Collect what is due first. Then the customer can buy again.',
    'حصّل المبالغ المستحقة أولًا، ثم يمكن للعميل الشراء من جديد.',
    "Encaissez d'abord ce qui est dû. Le client pourra alors acheter de nouveau.",
  ],
  LISTCUSTOVERDUE: [
    'The customer has overdue invoices',
    'لدى العميل فواتير متأخرة السداد',
    'Le client a des factures en retard',
  ],
  NoDefinedShippingAddress: [
    'The customer has no shipping address',
    'لا يوجد عنوان تسليم لهذا العميل',
    "Le client n'a pas d'adresse de livraison",
  ],
  'NoDefinedShippingAddress.more': [
    'The company has to add one before you can invoice him.',
    'يجب أن تضيفه الشركة قبل أن تصدر له فاتورة.',
    "L'entreprise doit en ajouter une avant que vous puissiez le facturer.",
  ],
  NoLoadedItems: [
    'There are no items for this document',
    'لا توجد أصناف لهذا المستند',
    "Il n'y a pas d'articles pour ce document",
  ],
  CustomerIsInactive: [
    '{0} is inactive: no documents can be made for him',
    '{0} من العملاء المتوقفين، ولا يمكن إنشاء مستندات له',
    '{0} fait partie des clients inactifs : aucun document possible',
  ],
  'CustomerIsInactive.more': [
    'Ask your company to make him active again, then synchronise.',
    'اطلب من شركتك إعادة تفعيله ثم قم بالمزامنة.',
    "Demandez à l'entreprise de le réactiver, puis synchronisez.",
  ],
  InvoiceItemSuggestedQtyMessage: [
    'The company has not said what the customer needs',
    'لم تحدد الشركة الكميات المقترحة لهذا العميل',
    "L'entreprise n'a pas indiqué les quantités conseillées",
  ],
  'InvoiceItemSuggestedQtyMessage.yes': ['Try again', 'إعادة المحاولة', 'Réessayer'],
  'InvoiceItemSuggestedQtyMessage.no': ['Go on without', 'المتابعة بدونها', 'Continuer sans'],
});
