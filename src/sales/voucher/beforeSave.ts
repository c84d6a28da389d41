/** What stands between the summary of a voucher and its save: whether it is in order, and whether the customer pays first. */
import { toTolkaString } from '../../base/dates.ts';
import { messages, texts } from '../../base/translations.ts';
import { agree, type Objection } from '../../ui/asking/agree.ts';
import { isFilledIn } from '../../ui/payment/paymentOf.ts';
import { hasPaperReceipt } from '../../ui/payment/paymentRules.ts';
import { sellsOnline } from '../model/onlineSales.ts';
import { allowanceOf, dueOf, isPaidLater, settlementOf, voucherPayment } from '../model/voucherPayment.ts';
import { tellSerials } from './distribution/foundGoods.ts';
import { lastingChecks } from './opening.ts';
import { allocate } from './stock/allocate.ts';
import { isStillThere } from './stock/onlineStock.ts';
import type { VoucherScreen } from './VoucherScreen.ts';
import { mayGoOn } from './wayToSummary.ts';

/**
 * Whether the voucher is as the user has seen it, its goods are there, and nothing is left to tell of them, such as serials. What is missing is
 * asked.
 */
export async function mayBeSaved(screen: VoucherScreen): Promise<boolean> {
  const { asker, voucher } = screen;
  // A quantity that was corrected here may earn something else, and a download may have come.
  const isOpen = voucher.isRenewed || (voucher.kind.hasPromotions && !voucher.promotions);
  if (isOpen && !(await mayGoOn(screen))) return false;
  const isPlaced = (await allocate(screen)) && (await tellSerials(screen));
  if (!isPlaced || !(await agree([...lastingChecks, hasReturnValue, knowsDates], screen, asker)))
    return false;
  return !sellsOnline(voucher) || voucher.totals.InvoiceTotalQty === 0 || isStillThere(screen);
}

/** The values of `ValidateNetReturnValue`: each line has to be worth something, or all of them together. */
const Worth = { each: 2, all: 3 };

function hasReturnValue({ tolka, voucher }: VoucherScreen): Objection | undefined {
  const returned = voucher.filled.filter(({ Return }) => Return.ItemQty > 0);
  if (!voucher.kind.checksNetReturn || returned.length === 0) return undefined;
  const mode = tolka.getSetting('ValidateNetReturnValue', 0);
  const isWorthless =
    (mode === Worth.each && returned.some(({ Return }) => Return.ItemTotalVal <= 0)) ||
    (mode === Worth.all && voucher.totals.ReturnItemTotalVal <= 0);
  return isWorthless ? { message: 'InvalidReturnValue' } : undefined;
}

/** The value of `ReturnDateEntryModeID` with which goods in this state tell when they were made. */
const DATED = 3;

function knowsDates(screen: VoucherScreen): Objection | undefined {
  const { core, tolka, voucher } = screen;
  for (const line of voucher.filled) {
    const place = line.Return.places.find(
      (one) => one.ItemQty > 0 && one.ReturnDateEntryModeID === DATED && !one.ProductionDate,
    );
    if (!place) continue;
    const title = screen.text(producedOn, core.lan(line, 'ItemName'), core.lan(place, 'ItemStatusDesc'));
    const fetch = async () => {
      const date = await tolka.showDatePicker({ title, max: screen.now() });
      if (date) voucher.take(line, 'Return', place, { ProductionDate: toTolkaString(date) });
      return date !== undefined;
    };
    return { message: 'Loading', fetch };
  }
  return undefined;
}

// Whether the customer pays first ---------------------------------------------------------------------------------

/** Whether the salesman says how the customer pays before the voucher is saved. Else that goes without saying. */
export function isPaidFirst(screen: VoucherScreen): boolean {
  const { voucher } = screen;
  const { header, terms } = voucher;
  if (settlementOf(voucher)) return true;
  if (!isPayable(screen)) return false;
  const { isFilled } = terms.cashRuleOf(header);
  // Who has looked at the ways to pay, and pays nothing now, owes it as before.
  if (header.invoiceType === 'creditInvoice')
    return isFilled || voucherPayment(voucher).InvoicePaymentVal > 0;
  return !isFilled || hasPaperReceipt(screen.app, screen.customerData) || isTold(voucher);
}

/** Whether the customer can pay now. What he has paid for goods that were taken off again is put right there too. */
export function isPayable({ voucher }: VoucherScreen): boolean {
  const { invoiceType } = voucher.header;
  const { change, InvoicePaymentVal } = voucherPayment(voucher);
  return (
    invoiceType !== 'freeInvoice' &&
    !isPaidLater(voucher) &&
    dueOf(voucher) + InvoicePaymentVal + change + allowanceOf(voucher) > 0
  );
}

/** The app proposes a payment for some of what is sold on credit: then the customer may also pay nothing now. */
export function mayOweAll(screen: VoucherScreen): boolean {
  return screen.voucher.header.invoiceType === 'creditInvoice' && isPayable(screen) && isPaidFirst(screen);
}

/** Whether the salesman has said how the customer pays, and not only looked at what the app has filled in. */
function isTold({ header, terms }: VoucherScreen['voucher']): boolean {
  const [first, ...others] = header.payments ?? [];
  const isUntouched =
    first?.Checked === 1 && isFilledIn(first) && first.CurrencyID === terms.CurrencyID && others.length === 0;
  return header.payments !== null && !isUntouched;
}

// What the user reads ---------------------------------------------------------------------------------------------

const { producedOn } = texts({
  producedOn: ['{0} ({1}): produced on', '{0} ({1}): تاريخ الإنتاج', '{0} ({1}) : produit le'],
});

messages({
  InvalidReturnValue: [
    'What comes back is worth nothing',
    'البضاعة المرتجعة بلا قيمة',
    'Les articles retournés ne valent rien',
  ],
  'InvalidReturnValue.more': [
    'Correct its price or its discount first.',
    'صحح السعر أو الخصم أولًا.',
    "Corrigez d'abord le prix ou la remise.",
  ],
});
