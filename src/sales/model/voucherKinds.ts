/**
 * The kinds of vouchers: sixteen that are made on one screen, and the order of the order screen (`QO`). Which kind it is, is asked
 * here and nowhere else: all other code asks the kind for an ability.
 *
 *   if (voucher.kind.hasHeaderDiscount) …
 *
 * A new ability is a line of its own below.
 */
import { type Text, texts } from '../../base/translations.ts';

export const kindNames = texts({
  invoice: ['Invoice', 'فاتورة', 'Facture'],
  orderDelivery: ['Order delivery', 'تسليم طلبية', 'Livraison'],
  giftDelivery: ['Gift delivery', 'تسليم هدايا', 'Livraison de cadeaux'],
  giftIssue: ['Giveaways', 'صرف هدايا', 'Cadeaux'],
  return: ['Return', 'مرتجع', 'Retour'],
  returnRequest: ['Return request', 'طلب إرجاع', 'Demande de retour'],
  returnFromInvoice: ['Return from an invoice', 'مرتجع من فاتورة', 'Retour sur facture'],
  returnFromInvoices: ['Multi-invoice return', 'مرتجع من عدة فواتير', 'Retour multi-factures'],
  returnAndInvoice: ['Return and invoice', 'مرتجع وفاتورة', 'Retour et facture'],
  replacement: ['Replacement', 'استبدال', 'Remplacement'],
  order: ['Order', 'طلبية', 'Commande'],
  stockRequest: ['Stock request', 'طلب بضاعة', 'Demande de stock'],
  quotation: ['Price quotation', 'عرض سعر', 'Devis'],
  quotationToOrder: ['Order from quotation', 'طلبية من عرض سعر', 'Commande sur devis'],
  distribution: ['Goods in the shop', 'البضاعة في المتجر', 'Produits en magasin'],
  salesOut: ['Sell-out check', 'فحص المبيعات', 'Contrôle des ventes'],
});

/** What can be entered for one item: it is sold, taken back, ordered, or placed in the shop. */
export type Part = 'Invoice' | 'Return' | 'Order' | 'Distribution';
/** The parts that cost something. */
export type PricedPart = Exclude<Part, 'Distribution'>;
export const PRICED_PARTS = ['Invoice', 'Return', 'Order'] as const satisfies PricedPart[];

/** The mark of the items that are offered. */
export type Offer = 'ViewInSales' | 'ViewInReturn' | 'ViewInOrderTaking' | 'ViewIndistribution';

export type FeatureCode = keyof typeof kinds;

/** Each with its parts in the order of entry, and the mark by which items are offered. */
// biome-ignore format: to be read as a table
const kinds = {
  I:    { parts: ['Invoice'],           offers: 'ViewInSales',        name: kindNames.invoice },
  Y:    { parts: ['Invoice'],           offers: 'ViewInSales',        name: kindNames.orderDelivery },
  V:    { parts: ['Invoice'],           offers: 'ViewInSales',        name: kindNames.giftDelivery },
  GT:   { parts: ['Invoice'],           offers: 'ViewInSales',        name: kindNames.giftIssue },
  R:    { parts: ['Return'],            offers: 'ViewInReturn',       name: kindNames.return },
  F:    { parts: ['Return'],            offers: 'ViewInReturn',       name: kindNames.returnFromInvoice },
  IR:   { parts: ['Invoice', 'Return'], offers: 'ViewInSales',        name: kindNames.returnAndInvoice },
  IF:   { parts: ['Invoice', 'Return'], offers: 'ViewInSales',        name: kindNames.replacement },
  MULR: { parts: ['Return'],            offers: 'ViewInReturn',       name: kindNames.returnFromInvoices },
  P:    { parts: ['Return'],            offers: 'ViewInReturn',       name: kindNames.return },
  O:    { parts: ['Order'],             offers: 'ViewInOrderTaking',  name: kindNames.order },
  CO:   { parts: ['Order'],             offers: 'ViewInOrderTaking',  name: kindNames.stockRequest },
  QUO:  { parts: ['Order'],             offers: 'ViewInOrderTaking',  name: kindNames.quotation },
  QTO:  { parts: ['Order'],             offers: 'ViewInOrderTaking',  name: kindNames.quotationToOrder },
  QO:   { parts: ['Order'],             offers: 'ViewInOrderTaking',  name: kindNames.order },
  D:    { parts: ['Distribution'],      offers: 'ViewIndistribution', name: kindNames.distribution },
  SO:   { parts: ['Distribution'],      offers: 'ViewIndistribution', name: kindNames.salesOut },
} as const satisfies Record<string, { parts: readonly Part[]; offers: Offer; name: Text }>;

/** The kinds that have each ability. */
// biome-ignore format: to be read as a table
const abilities = {
  // What it is
  /** It is made on the order screen and on no other. */
  hasOwnScreen:               'QO',
  isInvoice:                  'I IR IF',
  isOrderDelivery:            'Y',
  isGiftDelivery:             'V',
  isGiftIssue:                'GT',
  isReturn:                   'R P IR MULR',
  isReturnFromInvoice:        'F IF',
  isMultiInvoiceReturn:       'MULR',
  isReplacement:              'IF',
  isOrder:                    'O CO QUO QTO QO',
  isCustomerStockRequest:     'CO',
  isPriceQuotation:           'QUO',
  isPriceQuotationProcessing: 'QTO',
  isDistribution:             'D',
  isSalesOut:                 'SO',
  /** It tells what there is in the customer's shop, and costs nothing. */
  isInShop:                   'D SO',

  // Filled from another document, which is chosen first
  isDelivery:                 'Y V',
  hasSourceDocument:          'Y V F IF MULR QTO',
  /** Requests of the customer may be taken in first: for stock, or for the vendor to take goods back. */
  takesStockRequests:         'I',
  takesVendorRequests:        'R',
  /** What the customer has asked to give back may be fetched. */
  fetchesRequests:            'R',

  /** It may begin with what the customer usually needs. */
  suggestsQuantities:         'I',

  // On the way to the summary
  hasPromotions:              'I Y IR IF R F P MULR O QUO QTO QO',
  /** They are judged by their days alone: there are no groups to choose from, and no limits. */
  hasPlainPromotions:         'QO',
  /** What was entered is looked through, before promotions change it. */
  hasBasket:                  'QO',
  hasHeaderDiscount:          'O QUO QTO',
  hasMaxDiscount:             'I',
  /** The customer may pay some of it with his points. */
  takesPoints:                'I',
  asksWarehouseStock:         'O',
  /** Where the company has more items than a device can hold, they are looked for. */
  searchesItems:              'O CO QUO',
  /** What the customer paid before is looked up while a line is filled. */
  hasPriceHistory:            'O',
  /** Returned goods are looked for on earlier invoices, where the company wants it. */
  findsEarlierInvoices:       'R IR',

  /** Where the warehouse is asked online, the customer says first how much he wants. */
  isOrderedFirst:             'I IR IF GT',
  /** The company may want to know first what the customer has left. */
  followsDistribution:        'I GT',

  // In the summary and the save
  /** The day of delivery is proposed, and can be changed. */
  hasDeliveryDate:            'QO',
  /** Neither excise nor taxes on what is free. */
  hasPlainTaxes:              'QO',
  /** The goods of its header are worth their extra charge too. */
  addsChargeToGoods:          'QO',
  /** The log of the day names the prices and rates that were changed. */
  logsChanges:                'QO',
  /** Each quantity lies in a state, a batch or a serial. */
  isAllocated:                'I Y V GT R F IR IF MULR P D SO',
  checksNetReturn:            'R F IR IF P',
  /** Deliveries are as well, but for Jordan. */
  isEInvoiced:                'I R F IR IF MULR P',
  /** Not while the tax authority of Jordan clears the company's invoices. */
  isRefusedInJordan:          'R IR MULR',

  /** Cash, credit or free: the salesman says which. */
  hasSaleTypes:               'I IR IF O',
  mayPayOnDelivery:           'O',
  /** The tax authority may want to know with which invoice the goods were sold. */
  needsReference:             'R P IR',
  /** It may have to be delivered until a certain day. */
  hasClosingDate:             'O',
  /** The company may want to know where the goods go, and turn away who has no address. */
  goesToAddress:              'I IR IF',
  needsAddress:               'I',

  // Its items
  /** Each scan may add a unit. */
  countsScans:                'R P F I GT O CO D SO QO',
  filtersVanStock:            'IR IF',
  isOfOneLineOfBusiness:      'O I R CO',
  keepsCreditItemsApart:      'I Y V GT O CO QUO QTO D SO',
} as const satisfies Record<string, string>;

type Ability = keyof typeof abilities;

export interface VoucherKind extends Readonly<Record<Ability, boolean>> {
  readonly featureCode: FeatureCode;
  /** The customer only asks to give goods back: they stay with him until the company has agreed. */
  readonly isReturnRequest: boolean;
  /** It is made at the counter of a shop. What differs there by the company's settings stands in the voucher's `terms.counter`. */
  readonly isPointOfSale: boolean;
  readonly parts: readonly Part[];
  readonly offers: Offer;
  readonly name: Text;
}

/** What is only asked for needs no proof yet. */
const ofRequest: Partial<Record<Ability, false>> = {
  findsEarlierInvoices: false,
  needsReference: false,
  takesVendorRequests: false,
  fetchesRequests: false,
};

const isMadeOnTheRoad = { isReturnRequest: false, isPointOfSale: false };

/** Screens ask for their kind with every row that they draw. */
const known = new Map<string, VoucherKind>();
function once(name: string, make: () => VoucherKind): VoucherKind {
  const kind = known.get(name) ?? make();
  known.set(name, kind);
  return kind;
}

/** An unknown code makes an invoice, as a missing one does. Each kind that takes goods back can be a request as well. */
export function kindOf(code: string | undefined, isRequest = false): VoucherKind {
  const featureCode = code && Object.hasOwn(kinds, code) ? (code as FeatureCode) : 'I';
  return once(`${featureCode} ${isRequest}`, () => makeKind(featureCode, isRequest));
}

function makeKind(featureCode: FeatureCode, isRequest: boolean): VoucherKind {
  const has = (codes: string): boolean => codes.split(' ').includes(featureCode);
  const able = Object.entries(abilities).map(([ability, codes]) => [ability, has(codes)]);
  const kind = { featureCode, ...kinds[featureCode], ...Object.fromEntries(able), ...isMadeOnTheRoad };
  const [first] = kind.parts;
  if (!isRequest || !(kind.isReturn || kind.isReturnFromInvoice)) return kind;
  return {
    ...kind,
    ...ofRequest,
    isReturnRequest: true,
    name: first === 'Return' ? kindNames.returnRequest : kind.name,
  };
}

/** At a counter people queue: the goods go over it as they are, and nobody is asked what can be asked on a visit. */
const atCounter: Partial<Record<Ability, false>> = {
  takesStockRequests: false,
  takesVendorRequests: false,
  fetchesRequests: false,
  suggestsQuantities: false,
  followsDistribution: false,
  findsEarlierInvoices: false,
  isOrderedFirst: false,
  isOfOneLineOfBusiness: false,
  goesToAddress: false,
  needsAddress: false,
  takesPoints: false,
};

/** A sale (`I`), a return (`R`) or a return from an invoice (`F`) at the counter of a shop; a sale without a code. */
export function kindAtCounter(code: string | undefined): VoucherKind {
  const kind = kindOf(code === 'R' || code === 'F' ? code : 'I');
  return once(`${kind.featureCode} at the counter`, () => ({ ...kind, ...atCounter, isPointOfSale: true }));
}
