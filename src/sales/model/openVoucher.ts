/** Reads what a new voucher for a customer is made of. Everything after that happens in memory. */
import type { App } from '../../app.ts';
import { addDays, toTolkaString } from '../../base/dates.ts';
import { readPrices } from '../../core/product/customerPrices.ts';
import { giftsLeft } from '../../core/product/gifts.ts';
import { RESTRICTIONS } from '../../core/product/restrictions.ts';
import { discountBalance, readOrderedGoods } from '../../core/product/uncountedWork.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import type { SuggestedOrder } from '../../data/tables/customerItems.ts';
import type { Customer } from '../../data/tables/customers.ts';
import { ITEM_CODES } from '../../documents/queries.ts';
import { readVanPlaces, readVanSerials } from '../../documents/vanPlaces.ts';
import { earlyDiscountOn, getTermDiscounts } from '../../ui/payment/customerStanding.ts';
import { paidWithoutCash } from '../../ui/payment/paymentFacts.ts';
import { counterTermsOf } from './counterTerms.ts';
import { type CustomerContext, choosesAddress, readContext } from './customerContext.ts';
import type { Header } from './header.ts';
import { itemCodes } from './itemCodes.ts';
import { isSearched, offerItems, readOffered } from './offerItems.ts';
import { GIFT_LIMITS, ITEM_STATUSES, NAMED_ITEMS, SERIAL_FORMATS, VOUCHER_CUSTOMER } from './queries.ts';
import { ListMode, listModeOf, readEarlierInvoice } from './returns/readSoldBefore.ts';
import type { ReferencedInvoice } from './returns/soldBefore.ts';
import { invoiceCodes } from './saleTypes.ts';
import { readFoundBefore, serialFormats } from './sources/foundBefore.ts';
import { type Terms, termsOf } from './terms.ts';
import { type KeptVoucher, Voucher } from './Voucher.ts';
import type { VoucherKind } from './voucherKinds.ts';

const invoiceTypes = Object.keys(invoiceCodes) as (keyof typeof invoiceCodes)[];

export interface OpenedVoucher {
  voucher: Voucher;
  customer: Customer;
  context: CustomerContext;
}

/** Opens a voucher for a customer; nothing when he is not known. */
export function openVoucher(
  app: App,
  kind: VoucherKind,
  customerId: number,
  /** The invoice that goods come back from. */
  picked?: ReferencedInvoice,
  isPreSalesOrder: 0 | 1 = 0,
  /** What is taken up again: it needs its items, also of a catalogue that is searched before anybody has looked for them. */
  entered?: KeptVoucher,
): Promise<OpenedVoucher | undefined> {
  // What is made of a saved document begins with it; what has an id was begun before.
  const isBegun = entered?.id !== undefined;
  return app.data.transaction(async (tx) => {
    const customer = await tx.getRecord(VOUCHER_CUSTOMER, customerId);
    if (!customer) return undefined;
    const rfi = picked && (await asItIsNow(app, tx, kind, customerId, picked));
    const ids = isSearched(app, kind) ? (entered?.lines ?? []).map(([ItemID]) => ItemID) : undefined;
    const [rows, prices, places] = await Promise.all([
      readItems(tx, customerId, kind, rfi?.InvoiceDetail ?? entered?.delivery?.lines, ids),
      readPrices(app, tx, customer, ids),
      readVanPlaces(tx, customerId),
    ]);
    const createReturnPriv = await app.tolka.hasRight(tx, { makes: ['RETURN'] }, isBegun);
    const AllowOnlineInvoice = (await app.tolka.getOwner(tx))?.AllowOnlineInvoice === 1;
    const restrictions = await tx.getData(RESTRICTIONS, customerId, toTolkaString(app.core.getDate()));
    const withoutCash = await paidWithoutCash(tx, customerId);
    const rights = {
      createReturnPriv,
      AllowOnlineInvoice,
      restrictions,
      DiscountBalance: await discountBalance(app, tx, customerId),
      paidWithoutCash: invoiceTypes.filter((type) => withoutCash.includes(invoiceCodes[type])),
    };
    const counter = kind.isPointOfSale ? counterTermsOf(app, await tx.getData(ITEM_STATUSES)) : undefined;
    const terms = { ...termsOf(app, customer, rights), counter };
    const voucher = new Voucher(kind, terms, app.tolka.itemUnits);
    voucher.places.Invoice = places;
    const context = await readContext(app, tx, customer, kind, isBegun);
    voucher.start = startOf(app, kind, customer, context, terms, isPreSalesOrder);
    if (kind.parts.includes('Invoice')) {
      voucher.gifts = giftsLeft(await tx.getData(GIFT_LIMITS, customerId), app.core.getDate());
    }
    if (kind.isOrder)
      voucher.orderedBefore = await readOrderedGoods(tx, entered?.header.edited?.VouNumber ?? null);
    if (suggests(app, kind)) voucher.told.InvocieItemSuggestedQty = await readSuggestions(tx, customerId);
    voucher.rfi = rfi;
    if (kind.parts.some((part) => part === 'Return' || part === 'Distribution')) {
      voucher.vanSerials = await readVanSerials(tx);
    }
    if (kind.parts.includes('Return')) voucher.settlesBy = await settlementTerms(app, tx, customer, context);
    if (kind.parts.includes('Distribution')) {
      voucher.foundBefore = await readFoundBefore(app, tx, customerId);
      voucher.serialFormats = serialFormats(await tx.getData(SERIAL_FORMATS));
    }
    const lines = await offerItems(app, tx, voucher, rows, prices);
    if (kind.isPointOfSale) voucher.codes = itemCodes(lines, await tx.getKept(ITEM_CODES));
    return { voucher, customer, context };
  });
}

/** More may have come back from the invoice since it was picked. What was asked for in a request stays as it is. */
async function asItIsNow(
  app: App,
  tx: Transaction,
  kind: VoucherKind,
  customerId: number,
  picked: ReferencedInvoice,
): Promise<ReferencedInvoice> {
  const { InvoiceHeader } = picked;
  const mode = listModeOf(app, kind);
  if (InvoiceHeader.ReturnRequestID !== undefined || mode === ListMode.company) return picked;
  return (await readEarlierInvoice(app, tx, customerId, mode, InvoiceHeader, kind.isReturnRequest)) ?? picked;
}

/** What comes back from an invoice was sold with it, and what is delivered was ordered, though nobody may sell it any more. */
async function readItems(
  tx: Transaction,
  customerId: number,
  kind: VoucherKind,
  /** The lines of that invoice or order. */
  source: readonly { ItemID: number }[] | undefined,
  wanted: readonly number[] | undefined,
) {
  if (wanted) return tx.getData(NAMED_ITEMS, customerId, JSON.stringify(wanted));
  if (!source) return readOffered(tx, customerId, kind.offers);
  const ids = JSON.stringify([...new Set(source.map(({ ItemID }) => ItemID))]);
  const named = await tx.getData(NAMED_ITEMS, customerId, ids);
  if (!kind.parts.includes('Invoice')) return named;
  const offered = await readOffered(tx, customerId, kind.offers);
  const known = new Set(offered.map(({ ItemID }) => ItemID));
  return [...offered, ...named.filter(({ ItemID }) => !known.has(ItemID))];
}

// How it begins -------------------------------------------------------------------------------------------------------

const PAYS_ON_CREDIT = 3;

const CASH_FIRST = ['cashInvoice', 'creditInvoice', 'freeInvoice'] as const;
const CREDIT_FIRST = ['creditInvoice', 'cashInvoice', 'freeInvoice'] as const;

/** The header of a new voucher for this customer. Who clears it comes back to this. */
function startOf(
  app: App,
  kind: VoucherKind,
  customer: Pick<Customer, 'PaymentMethodID'>,
  { addresses, saleTypes }: CustomerContext,
  terms: Pick<Terms, 'AllowOnlineInvoice'>,
  isPreSalesOrder: 0 | 1 = 0,
): Partial<Header> {
  const usual = customer.PaymentMethodID === PAYS_ON_CREDIT ? CREDIT_FIRST : CASH_FIRST;
  const preset = addresses.find(
    ({ ShippingAddressID }) => ShippingAddressID === app.core.getIntSetting('DefaultShippingID', -1),
  );
  const [only, another] = addresses;
  const chosen = preset ?? (!another && choosesAddress(app, kind, terms) ? only : undefined);
  const isFreeOnly = kind.hasSaleTypes && kind.isOrder && !saleTypes.includes('normalOrder');
  return {
    // What is given away costs nothing.
    invoiceType: kind.isGiftIssue
      ? 'freeInvoice'
      : (usual.find((type) => saleTypes.includes(type)) ?? usual[0]),
    ...(kind.isOrder && {
      isCashOnDelivery: !isFreeOnly && paysOnDelivery(app, customer, isPreSalesOrder),
      ...(isFreeOnly && { orderType: 'freeOrder' }),
      isPreSalesOrder,
      PODate: toTolkaString(app.core.getDate()),
    }),
    ...(kind.hasDeliveryDate && {
      OrderDeliveryDate: toTolkaString(
        addDays(app.core.getDate(), app.tolka.getSetting('DefaultDeliveryPeriod', 0)),
      ),
    }),
    ...(chosen && { ShippingAddressID: chosen.ShippingAddressID }),
  };
}

/** The values of `ApplyCashOnDelivery`: all orders, or only those of one sort. */
const OnDelivery = { all: 1, usual: 2, preSales: 3 };

/** Whether an order is paid for when it is delivered, unless the salesman says otherwise. */
export function paysOnDelivery(
  { tolka }: App,
  { PaymentMethodID }: Pick<Customer, 'PaymentMethodID'>,
  isPreSalesOrder: 0 | 1,
): boolean {
  const applies = [OnDelivery.all, isPreSalesOrder ? OnDelivery.preSales : OnDelivery.usual];
  return applies.includes(tolka.getSetting('ApplyCashOnDelivery', 0)) && PaymentMethodID !== PAYS_ON_CREDIT;
}

/** How the value of returned goods is settled with a customer, and what he owes. */
async function settlementTerms(
  app: App,
  tx: Transaction,
  { CustomerID, PaymentMethodID, PaymentTermID }: Customer,
  { open }: CustomerContext,
): Promise<Voucher['settlesBy']> {
  const mode = app.tolka.getCustomerSetting('ReturnSettlementMode', CustomerID, 0);
  if (mode === 0) return undefined;
  const discounts = await getTermDiscounts(tx, PaymentTermID);
  const isOpen = ({ InvoiceNumber: VouNumber, InvoiceType: VouTypeID }: (typeof open)[number]) =>
    !app.sales.isBeingCancelled(tx, { VouTypeID, VouNumber });
  const invoices = open.filter(isOpen).map((invoice) => ({
    InvoiceType: invoice.InvoiceType,
    InvoiceNumber: invoice.InvoiceNumber,
    InvoiceDate: invoice.InvoiceDate,
    InvoiceDueDate: invoice.InvoiceDueDate,
    InvoiceTotalVal: invoice.InvoiceTotalVal,
    InvoiceRemainingVal: invoice.RemainingVal,
    InvoiceDueDiscount: earlyDiscountOn(app, discounts, invoice),
  }));
  return { mode, PaymentMethodID, open: invoices };
}

// What the customer usually needs -------------------------------------------------------------------------------------

type Suggestion = Pick<SuggestedOrder, 'ItemID' | 'SuggestedQuantity'>;

const SUGGESTIONS = sql<Suggestion, [customerId: number]>`
  SELECT ItemID, SuggestedQuantity FROM bfrdCustomerSuggestedOrder WHERE CustomerID = ? AND SuggestedQuantity > 0`;

/** The value of `InvoiceClassDiscountMode` with which nothing is suggested. */
const SUGGESTS_NOTHING = 5;

/** Whether an invoice can begin with how much of each item its customer should need by now. */
export const suggests = ({ tolka }: App, kind: VoucherKind): boolean =>
  kind.suggestsQuantities && tolka.getSetting('InvoiceClassDiscountMode', 0) !== SUGGESTS_NOTHING;

const readSuggestions = async (tx: Transaction, customerId: number): Promise<ReadonlyMap<number, number>> =>
  quantitiesOf(await tx.getData(SUGGESTIONS, customerId));

export const quantitiesOf = (suggestions: readonly Suggestion[]): ReadonlyMap<number, number> =>
  new Map(
    suggestions
      .filter(({ SuggestedQuantity }) => SuggestedQuantity > 0)
      .map(({ ItemID, SuggestedQuantity }) => [ItemID, SuggestedQuantity]),
  );
