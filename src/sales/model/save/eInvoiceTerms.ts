/** What has to hold of a voucher before its e-invoices are made: its prices, and the taxes of those who buy without. */
import { messages } from '../../../base/translations.ts';
import { fitsEInvoices, tooManyDecimals } from '../entries/eInvoicePrices.ts';
import '../entries/priceMessages.ts';
import type { Check } from '../../../ui/asking/agree.ts';
import { Direction } from '../eInvoicing.ts';
import type { Line } from '../lines.ts';
import type { Draft } from './saveVoucher.ts';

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

/** Those of an earlier document stay what they were. */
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
  if (!isLooked || direction === Direction.home) return undefined;
  const isAbroad = direction === Direction.abroad;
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

export const eInvoiceTerms = [hasFittingPrices, isUntaxed] as const;
