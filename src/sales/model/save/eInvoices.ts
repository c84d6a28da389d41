/**
 * What the tax authority hears of a voucher: a document for what is sold, and one for everything that gives money back. They are
 * made one after the other, since each carries the hash of the one before it, and are saved together with the voucher or not at all.
 */
import type { App } from '../../../app.ts';
import { toTolkaString } from '../../../base/dates.ts';
import { messages } from '../../../base/translations.ts';
import { toFloatZatca, toZatcaPricing } from '../../../core/utils/numbers.ts';
import type { DocumentFacts, EInvoiceLine, TaxEntry } from '../../../einvoice/eInvoiceSet.ts';
import type { SealedInvoice } from '../../../einvoice/taxDocument.ts';
import type { Check } from '../../../ui/asking/agree.ts';
import { fitsEInvoices, SalesDirection, tooManyDecimals } from '../taxAuthority.ts';
import '../entries/messages.ts';
import type { Line } from '../lines.ts';
import { calculateInvoicePromotion } from '../promotions/netPrices.ts';
import type { Voucher } from '../Voucher.ts';
import type { Draft } from './draft.ts';
import { type CreditedLine, creditNoteOf } from './rows/creditNote.ts';
import { invoicesOfReturn } from './rows/returnRows.ts';
import type { EInvoiceBasis, Stamp } from './stamp.ts';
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
  const isReturn = kind.isReturn && !kind.isInvoice;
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

export type Made =
  { ok: true; eInvoices: SealedInvoice[] } | { ok: false; message?: string; params?: unknown[] };

export async function makeEInvoices(app: App, voucher: Voucher, stamp: Stamp): Promise<Made> {
  const { eInvoice: basis } = stamp;
  const eInvoices: SealedInvoice[] = [];
  if (!basis) return { ok: true, eInvoices };
  let { link } = basis;
  for (const { document, lines } of documentsOf(app, voucher, stamp, basis)) {
    const made = await app.einvoice.seal(document, lines, basis, link);
    if (!made.ok) return made;
    // What is only asked for is looked at, and nothing more is told.
    if (document.IsReturnRequest) break;
    eInvoices.push(made.sealed);
    link = { InvoiceCounter: link.InvoiceCounter + 1, InvoiceHash: made.sealed.invoiceHash };
  }
  return { ok: true, eInvoices };
}

interface TaxedDocument {
  document: DocumentFacts;
  lines: EInvoiceLine[];
}

function documentsOf(app: App, voucher: Voucher, stamp: Stamp, basis: EInvoiceBasis): TaxedDocument[] {
  const factsOf = (role: DocumentRole, reference: string | null): DocumentFacts | undefined => {
    const vou = stamp.numbers[role];
    return (
      vou && {
        InvoiceGuid: crypto.randomUUID(),
        InvoiceNumber: vou.VouNumber,
        InvoiceType: vou.VouTypeID,
        InvoiceDate: stamp.date,
        InvoiceTypeCode: role === 'invoice' ? '388' : '381',
        InvoiceDocumentReference: reference,
        PaymentInstructionNote: role === 'invoice' ? null : app.core.lan(vou, 'VouTypeName'),
        LOBID: voucher.header.LOBID,
      }
    );
  };
  const sold = factsOf('invoice', null);
  const credit = creditNoteOf(voucher, stamp);
  const credited = factsOf('discountNote', credit?.invoice.number ?? null);
  const returned = factsOf('return', invoicesOfReturn(voucher));
  const isNetPriced = app.tolka.getSetting('ReturnFromInvoicePricingMode', 1) === AT_NET_PRICES;
  const netPrices = isNetPriced ? calculateInvoicePromotion(app, voucher) : undefined;
  const linesOf = (part: 'Invoice' | 'Return') =>
    voucher.filled
      .filter((line) => line[part].TotalQty > 0)
      .map((line, index) => {
        const told = lineOf(app, voucher, part, line, index + 1, taxesOf(voucher, line.ItemID, basis));
        const price = part === 'Invoice' ? netPrices?.get(line)?.returnNetPrice : undefined;
        return price === undefined ? told : { ...told, ...atNetPrice(app, line, price) };
      });
  return [
    ...(sold ? [{ document: sold, lines: linesOf('Invoice') }] : []),
    ...(credit && credited
      ? [
          {
            document: credited,
            lines: credit.lines.map((line, index) => creditedLine(voucher, line, index, basis)),
          },
        ]
      : []),
    ...(returned
      ? [
          {
            document: { ...returned, IsReturnRequest: voucher.kind.isReturnRequest },
            lines: linesOf('Return'),
          },
        ]
      : []),
  ];
}

/** What two taxes of one category come to is one entry. */
function taxesOf({ terms }: Voucher, itemId: number, { taxes }: EInvoiceBasis): TaxEntry[] {
  const item = taxes.get(itemId);
  const entries = new Map<number | null, TaxEntry>();
  for (const slot of [1, 2, 3] as const) {
    if (!terms.taxes[slot - 1] || !item) continue;
    const TaxCategoryID = item[`Tax${slot}TaxCategoryID`];
    const known = entries.get(TaxCategoryID);
    entries.set(TaxCategoryID, {
      TaxCategoryID,
      ItemTax: (known?.ItemTax ?? 0) + item[`ItemTax${slot}`],
      TaxExemptReason: known?.TaxExemptReason ?? item[`Tax${slot}TaxExemptReason`],
      TaxExemptReasonCode: known?.TaxExemptReasonCode ?? item[`Tax${slot}TaxExemptReasonCode`],
      TaxCategoryCode: known?.TaxCategoryCode ?? item[`Tax${slot}CategoryCode`],
    });
  }
  return [...entries.values()];
}

/** The value of `ReturnFromInvoicePricingMode` with which free goods and discounts are spread over all prices. */
const AT_NET_PRICES = 2;
/** The value of `ZatcaPriceRoundModeID` with which prices are those of the unit that invoices name. */
const BY_NAMED_UNIT = 3;

function lineOf(
  { tolka }: App,
  { terms }: Voucher,
  part: 'Invoice' | 'Return',
  line: Line,
  ItemSequence: number,
  ItemTaxes: TaxEntry[],
): EInvoiceLine {
  const { ItemQty, ItemQtyPriceVal, ItemTotalDiscountVal, TotalQty, ...values } = line[part];
  const isByNamedUnit = tolka.zatcaSetting?.ZatcaPriceRoundModeID === BY_NAMED_UNIT;
  const ofPiece = ItemQty ? ItemQtyPriceVal / ItemQty : values.ItemPriceUnit1;
  const price = isByNamedUnit ? tolka.getItemEInvoicingUnitPrice(line, `${part}ItemPriceUnit`) : ofPiece;
  const unit = line.ItemUnit1Short ?? '';
  const free = values.BonusQtyPriceVal;
  return {
    ItemSequence,
    ItemUnit1Short: unit,
    ItemNameLan1: line.ItemNameLan1,
    ItemQty: TotalQty,
    ItemTaxPercent: toFloatZatca(values.ItemTaxPer),
    ItemPrice: toZatcaPricing(price),
    // Free goods are worth their price, and discounted by all of it.
    ItemBeforeDiscountAmount: toFloatZatca(ItemQtyPriceVal + free),
    ItemTotalDiscountAmount: toFloatZatca(ItemTotalDiscountVal + free),
    ItemBeforeTaxAmount: toFloatZatca(ItemQtyPriceVal - ItemTotalDiscountVal),
    ItemTaxAmount: toFloatZatca(values.ItemTaxVal),
    ItemTotalAmount: toFloatZatca(terms.toMoney(values.ItemTotalVal)),
    ItemTaxes,
    BaseItemQuantity: isByNamedUnit ? tolka.getItemEInvoicingUnitQty(line) : 1,
    BaseUnitCode: isByNamedUnit ? tolka.getItemEInvoicingUnitCode(line) : unit,
    ItemID: line.ItemID,
  };
}

/** Goods that may be returned at what was really paid have no discounts and no free pieces: all cost the same. */
function atNetPrice({ tolka }: App, line: Line, price: number): Partial<EInvoiceLine> {
  const isByNamedUnit = tolka.zatcaSetting?.ZatcaPriceRoundModeID === BY_NAMED_UNIT;
  const value = toFloatZatca(price * line.InvoiceTotalQty);
  const tax = toFloatZatca(value * line.InvoiceItemTaxPer);
  return {
    ItemPrice: toZatcaPricing(isByNamedUnit ? tolka.calculateItemEInvoicingUnitPrice(line, price) : price),
    ItemBeforeDiscountAmount: value,
    ItemTotalDiscountAmount: 0,
    ItemBeforeTaxAmount: value,
    ItemTaxAmount: tax,
    ItemTotalAmount: toFloatZatca(value + tax),
  };
}

function creditedLine(
  voucher: Voucher,
  line: CreditedLine,
  index: number,
  basis: EInvoiceBasis,
): EInvoiceLine {
  const item = voucher.line(line.ItemID) ?? basis.taxes.get(line.ItemID);
  const unit = voucher.line(line.ItemID)?.ItemUnit1Short ?? '';
  return {
    ItemSequence: index + 1,
    ItemUnit1Short: unit,
    ItemNameLan1: item?.ItemNameLan1 ?? null,
    ItemQty: line.ItemQty,
    ItemTaxPercent: line.ItemTaxPer,
    ItemPrice: toZatcaPricing(line.ItemPrice),
    ItemBeforeDiscountAmount: toFloatZatca(line.QtyPriceVal),
    ItemTotalDiscountAmount: toFloatZatca(line.DiscountVal),
    ItemBeforeTaxAmount: toFloatZatca(line.QtyPriceVal - line.DiscountVal),
    ItemTaxAmount: toFloatZatca(line.TaxVal),
    ItemTotalAmount: toFloatZatca(line.TotalVal),
    ItemTaxes: taxesOf(voucher, line.ItemID, basis),
    BaseItemQuantity: 1,
    BaseUnitCode: unit,
    ItemID: line.ItemID,
  };
}

/** The records of the e-invoices, which wait to be sent. */
export async function eInvoiceRows(
  app: App,
  { header, terms }: Voucher,
  stamp: Stamp,
  eInvoices: readonly SealedInvoice[],
): Promise<object[]> {
  const now = toTolkaString(app.core.getDate());
  return Promise.all(
    eInvoices.map(async ({ set, ...made }) => {
      const [{ InvoiceCounter, InvoiceGuid, InvoiceNumber, InvoiceType }] = set.InvoiceHeader;
      return {
        VoucherGuid: InvoiceGuid,
        VoucherNumber: InvoiceNumber,
        VoucherType: InvoiceType,
        CustomerID: terms.CustomerID,
        CertificateID: stamp.eInvoice?.CertificateID ?? null,
        VoucherDate: stamp.date,
        VoucherCounter: InvoiceCounter,
        VoucherHash: made.invoiceHash,
        VoucherXml: made.invoiceXmlCompress,
        PreVoucherXml: made.invoiceXmlCompress,
        VoucherQrCode: made.invoiceQrCode,
        ZatcaStatusID: 1,
        ZatcaVoucherTypeID: made.ZatcaInvoiceTypeID,
        IsCompleted: 0,
        VoucherPrintData: await app.einvoice.pack({ ...set, EInvoiceQRCode: [printOf({ set, ...made })] }),
        VoucherLineOfBusinessID: header.LOBID === -1 ? null : header.LOBID,
        CreationDate: now,
        ZatcaLastUpdateDate: now,
      };
    }),
  );
}

const printOf = ({ invoiceHash, invoiceQrCode, invoiceXml, set }: SealedInvoice) => ({
  ...set.EInvoiceQRCode[0],
  QRCodeData: invoiceQrCode,
  InvoiceHash: invoiceHash,
  InvoiceXml: invoiceXml,
});
