/**
 * What the tax authority hears of a voucher: a document for what is sold, and one for everything that gives money back. They are
 * made one after the other, since each carries the hash of the one before it, and are saved together with the voucher or not at all.
 */
import type { App } from '../../../app.ts';
import { sumOf } from '../../../base/arrays.ts';
import { namesFrom } from '../../../base/names.ts';
import { spread } from '../../../base/spread.ts';
import { messages } from '../../../base/translations.ts';
import { fitsEInvoices, tooManyDecimals } from '../../../documents/eInvoicePrices.ts';
import type { DocumentFacts, LineFacts } from '../../../einvoice/eInvoiceSet.ts';
import type { Wanted } from '../../../einvoice/makeInvoices.ts';
import type { Check } from '../../../ui/asking/agree.ts';
import type { Line } from '../lines.ts';
import { calculateInvoicePromotion } from '../promotions/netPrices.ts';
import { SalesDirection } from '../taxAuthority.ts';
import type { Voucher } from '../Voucher.ts';
import type { PricedPart } from '../voucherKinds.ts';
import type { Draft } from './draft.ts';
import { type CreditedLine, creditNoteOf } from './rows/creditNote.ts';
import { soldWith } from './rows/returnRows.ts';
import type { Stamp } from './stamp.ts';
import type { DocumentRole } from './voucherDocuments.ts';

type Facts = Pick<Draft, 'app' | 'stamp' | 'voucher'>;

messages({
  TaxedExport: [
    'Customers abroad buy without tax. These items have one: {0}',
    'العملاء خارج البلد يشترون دون ضريبة، وعلى هذه الأصناف ضريبة: {0}',
    "Un client à l'étranger achète hors taxe. Ces articles sont taxés : {0}",
  ],
  TaxedInternally: [
    'Sales within the company are not taxed. These items have a tax: {0}',
    'المبيعات داخل الشركة دون ضريبة، وعلى هذه الأصناف ضريبة: {0}',
    "Une vente interne n'est pas taxée. Ces articles le sont : {0}",
  ],
});

/** The value of `returnFromInvoiceReference` with which returned goods have prices of their own. */
const NEEDS_NO_INVOICE = 1;

/** Prices of an earlier document stay what they were. */
function hasOwnPrices({ app: { tolka }, voucher: { delivery, kind } }: Facts): boolean {
  if (kind.isOrderDelivery) return delivery?.holds === 'changed';
  if (kind.isReturnFromInvoice || kind.isMultiInvoiceReturn || kind.isGiftDelivery) return false;
  const isReturn = kind.isReturn && !kind.isInvoice && !kind.isPointOfSale;
  return !isReturn || tolka.getSetting('returnFromInvoiceReference', NEEDS_NO_INVOICE) === NEEDS_NO_INVOICE;
}

const hasFittingPrices: Check<Facts> = (facts) => {
  const { app, voucher } = facts;
  if (!hasOwnPrices(facts)) return undefined;
  const parts = voucher.kind.parts.filter((part) => part !== 'Distribution');
  const unfit = voucher.filled.filter((line) =>
    parts.some((part) => line[part].TotalQty > 0 && !fitsEInvoices(app, line, line[part])),
  );
  return unfit.length > 0 ? tooManyDecimals(app, unfit) : undefined;
};

/** The category of taxes at a rate of nothing, and the reason by which an export is exempt. */
const ZERO_RATED = 3;
const EXPORTED = 1;

const isUntaxed: Check<Facts> = ({ app, stamp, voucher }) => {
  const { filled, kind, terms } = voucher;
  const direction = terms.CustomerSalesDirectionID;
  const isLooked = app.tolka.isEInvoicing() && (kind.isEInvoiced || kind.isDelivery);
  if (!isLooked || direction === SalesDirection.home) return undefined;
  const isAbroad = direction === SalesDirection.abroad;
  const mayBeFree = ({ ItemID }: Line): boolean => {
    const item = stamp.eInvoice?.taxes.get(ItemID);
    return ([1, 2, 3] as const).every(
      (slot) =>
        !terms.taxes[slot - 1] ||
        !item ||
        item[`Tax${slot}TaxCategoryID`] === ZERO_RATED ||
        item[`Tax${slot}TaxExemptReasonID`] === EXPORTED,
    );
  };
  const taxed = filled.filter(
    (line) =>
      (isAbroad && !mayBeFree(line)) ||
      [line.Invoice, line.Return].some(({ ItemTaxPer, TotalQty }) => TotalQty > 0 && ItemTaxPer > 0),
  );
  const names = taxed.map((line) => app.core.lan(line, 'ItemName'));
  const message = isAbroad ? 'TaxedExport' : 'TaxedInternally';
  return names.length > 0 ? { message, params: [app.utils.series(names)] } : undefined;
};

/** What has to hold of a voucher before its e-invoices are made: its prices, and the taxes of those who buy without. */
export const eInvoiceTerms = [hasFittingPrices, isUntaxed] as const;

/** The documents that the authority gets of a voucher, in their order. */
export function eInvoicesOf(app: App, voucher: Voucher, stamp: Stamp): Wanted[] {
  const { eInvoice: start, numbers } = stamp;
  if (!start) return [];
  const { kind } = voucher;
  const factsOf = (role: DocumentRole, more: Partial<DocumentFacts>): DocumentFacts => {
    const vou = numbers[role]!;
    const isPaid = role === 'invoice' || role === 'order';
    return {
      InvoiceGuid: crypto.randomUUID(),
      InvoiceNumber: vou.VouNumber,
      InvoiceType: vou.VouTypeID,
      InvoiceDate: stamp.date,
      InvoiceTypeCode: isPaid ? '388' : '381',
      InvoiceDocumentReference: null,
      PaymentInstructionNote: isPaid ? null : app.core.lan(vou, 'VouTypeName'),
      ...more,
    };
  };
  const { CustomerSalesDirectionID } = start.buyer;

  const documents: Wanted[] = [];
  if (numbers.invoice) {
    const document = factsOf('invoice', { CustomerSalesDirectionID });
    documents.push({ document, lines: linesOf(app, voucher, 'Invoice') });
  }
  const credit = creditNoteOf(voucher, stamp);
  if (credit) {
    const document = factsOf('discountNote', { InvoiceDocumentReference: credit.invoice.number });
    documents.push({
      document,
      lines: credit.lines.map((line, index) => creditedLine(voucher, line, index, stamp)),
    });
  }
  if (numbers.return) {
    const { ReturnInvoiceGuid, ReturnInvoiceID, ReturnInvoiceNumber, ReturnInvoiceTotalVal } =
      soldWith(voucher);
    const document = factsOf('return', {
      InvoiceDocumentReference: ReturnInvoiceNumber,
      CustomerSalesDirectionID,
      IsReturnRequest: kind.isReturnRequest,
      ReturnInvoiceTotalVal,
      ReturnInvoiceID,
      ReturnInvoiceGuid,
    });
    // What is only asked for is looked at, and nothing more is told.
    const isOnlyChecked = kind.isReturnRequest ? { isOnlyChecked: true as const } : {};
    documents.push({ document, lines: linesOf(app, voucher, 'Return'), ...isOnlyChecked });
  }
  if (numbers.order) {
    const document = factsOf('order', { CustomerSalesDirectionID });
    // It may be one that could never be invoiced.
    documents.push({ document, lines: linesOf(app, voucher, 'Order'), isOnlyChecked: true });
  }
  return documents;
}

/** The value of `ReturnFromInvoicePricingMode` with which free goods and discounts are spread over all prices. */
const AT_NET_PRICES = 2;

function linesOf(app: App, voucher: Voucher, part: PricedPart): LineFacts[] {
  const lines = voucher.filled.filter((line) => line[part].TotalQty > 0);
  const netPriced = part === 'Invoice' ? netPricedOf(app, voucher, lines) : undefined;
  return lines.map((item, index) => ({
    item,
    ItemSequence: index + 1,
    ItemQty: item[part].TotalQty,
    ItemTaxPercent: item[part].ItemTaxPer,
    taxes: voucher.terms.taxes,
    ...(netPriced?.[index] ?? {
      // Free goods may have none.
      price: Math.max(0, item[part].ItemPriceUnit1),
      namedPrice: Math.max(0, app.tolka.getItemEInvoicingUnitPrice(item, `${part}ItemPriceUnit`)),
      ...worthOf(voucher, item[part]),
    }),
  }));
}

/** Excise and extra charges are taxed like the goods: prices hold them. */
const chargesOn = ({ ExtrachargeVal, ItemTaxExciseTotalVal }: Line[PricedPart]): number =>
  ExtrachargeVal + ItemTaxExciseTotalVal;

function worthOf({ terms }: Voucher, line: Line[PricedPart]): Pick<LineFacts, 'value' | 'discount' | 'tax'> {
  const value = line.ItemQtyPriceVal + chargesOn(line) + line.BonusQtyPriceVal;
  // Who pays nothing has a discount of all of it, whatever the company pays for him.
  if (terms.toMoney(line.ItemTotalVal - line.ItemStampVal) === 0) return { value, discount: value, tax: 0 };
  // Free goods are worth their price, and discounted by all of it.
  return { value, discount: line.ItemTotalDiscountVal + line.BonusQtyPriceVal, tax: line.ItemTaxVal };
}

/** Goods that may be returned at what was really paid have no discounts and no free pieces: all cost the same. Together they are what he pays. */
function netPricedOf(
  app: App,
  voucher: Voucher,
  lines: readonly Line[],
): Pick<LineFacts, 'price' | 'value'>[] | undefined {
  const { header, terms } = voucher;
  const isNetPriced =
    app.tolka.getSetting('ReturnFromInvoicePricingMode', 1) === AT_NET_PRICES &&
    header.invoiceType !== 'freeInvoice' &&
    // What is spread over goods at other rates would be taxed otherwise, and the taxes of free goods are in no price.
    lines.every(
      ({ Invoice }) => Invoice.ItemTaxPer === lines[0]?.Invoice.ItemTaxPer && !Invoice.ItemTaxBonusVal,
    );
  if (!isNetPriced) return undefined;
  const netPrices = calculateInvoicePromotion(app, voucher);
  const prices = lines.map((line) => netPrices.get(line)!.returnNetPrice);
  const values = lines.map(({ Invoice }, index) =>
    terms.toMoney(prices[index]! * Invoice.TotalQty + chargesOn(Invoice)),
  );
  const paid = sumOf(
    lines,
    ({ Invoice }) => Invoice.ItemQtyPriceVal - Invoice.ItemTotalDiscountVal + chargesOn(Invoice),
  );
  // What a line cannot bear of its discount and of the free goods, the others do.
  const shares = spread(terms.toMoney(paid), values, terms.toMoney);
  return shares.map((value, index) => ({ price: prices[index]!, value }));
}

/** A line of money that is given back: its price is for the one thing that it counts. */
function creditedLine(voucher: Voucher, line: CreditedLine, index: number, { eInvoice }: Stamp): LineFacts {
  const known = voucher.line(line.ItemID);
  return {
    item: {
      ItemID: line.ItemID,
      ...namesFrom(known ?? eInvoice?.taxes.get(line.ItemID), 'ItemName'),
      ItemUnit1Short: known?.ItemUnit1Short ?? '',
      NumberOfUnits: 1,
    },
    ItemSequence: index + 1,
    ItemQty: line.ItemQty,
    ItemTaxPercent: line.ItemTaxPer,
    price: line.ItemPrice,
    value: line.QtyPriceVal,
    discount: line.DiscountVal,
    tax: line.TaxVal,
    taxes: voucher.terms.taxes,
  };
}
