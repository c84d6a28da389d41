/**
 * The way from the item list to the summary. Each step lets the voucher pass, refuses it, asks something, or wants another page to be
 * passed first. That page goes on with `goOn` when it is done, which begins again with the first step.
 */
import { sumOf } from '../../base/arrays.ts';
import { messages } from '../../base/translations.ts';
import { exact } from '../../core/utils/numbers.ts';
import { type AnyCheck, agree, type Check, type Objection } from '../../ui/asking/agree.ts';
import '../../ui/payment/texts.ts';
import { getSpendablePoints } from '../../ui/payment/customerStanding.ts';
import { creditChecks, mustHaveAddress } from '../model/customerContext.ts';
import {
  bears,
  type DiscountedInvoice,
  discountedPart,
  discountOf,
  isBelowMaxPer,
  isBelowMaxVal,
  isInBalance,
  takenOfBalance,
  voucherDiscount,
} from '../model/entries/discountRules.ts';
import type { Line } from '../model/lines.ts';
import { NO_LIMIT } from '../model/terms.ts';
import type { Voucher } from '../model/Voucher.ts';
import { isOverVan, keepsToVan, thereOf } from '../model/vanLimits.ts';
import { paymentTerms } from '../model/voucherPayment.ts';
import { askOptions } from './askOptions.ts';
import { arePromotionsSettled } from './promotions/earnPromotions.ts';
import { mayComeBack } from './returns/mayComeBack.ts';
import { isChecked, isStrict, overStock, updateOrderWhItemQty } from './stock/orderable.ts';
import type { VoucherScreen } from './VoucherScreen.ts';

const steps: readonly AnyCheck<VoucherScreen>[] = [
  hasSeenBasket,
  ...creditChecks.map(whereOnCredit),
  knowsWhyItIsFree,
  knowsAddress,
  knowsClosingDate,
  knowsReferenceInvoice,
  hasAskedWarehouse,
  hasPassedOrderDiscount,
  canBearWholeDiscount,
  isBelowMostPercent,
  isBelowMostValue,
  isInDiscountBalance,
  ...mayComeBack,
  arePromotionsSettled,
  isInVan,
  hasPassedLoyaltyDiscount,
  hasEnoughPoints,
];

export async function goOn(screen: VoucherScreen): Promise<void> {
  if (await mayGoOn(screen)) await screen.arrive();
}

/** Whether all steps let the voucher pass. */
export async function mayGoOn(screen: VoucherScreen): Promise<boolean> {
  const { voucher } = screen;
  const isAgreed = await agree(steps, screen, screen.asker);
  if (isAgreed) voucher.isRenewed = false;
  return isAgreed;
}

// Pages on the way ------------------------------------------------------------------------------------------------

/** What was chosen is looked through before promotions change it. */
function hasSeenBasket(screen: VoucherScreen): Objection | undefined {
  return screen.voucher.kind.hasBasket && !screen.isOnWay('basket')
    ? {
        message: 'Loading',
        fetch: async () => {
          await screen.lead('basket');
          return false;
        },
      }
    : undefined;
}

/** The discount on a whole order has a page of its own, which is passed once. */
function hasPassedOrderDiscount(screen: VoucherScreen): Objection | undefined {
  const { app, voucher } = screen;
  if (discountedPart(app, voucher) !== 'Order' || voucher.header.orderDiscountFilled) return undefined;
  return {
    message: 'Loading',
    fetch: async () => {
      screen.show('orderDiscount');
      return false;
    },
  };
}

/** The value of `InvoiceClassDiscountMode` with which points take something off an invoice. */
const BY_POINTS = 6;

/** Where the company lets customers turn points into a discount, a page asks for it, last of all. */
function hasPassedLoyaltyDiscount(screen: VoucherScreen): Objection | undefined {
  const { customerData, pages, tolka, voucher } = screen;
  const { header, kind, totals } = voucher;
  const mode = tolka.getCustomerSetting('InvoiceClassDiscountMode', customerData.CustomerID, 1);
  const isOffered =
    kind.takesPoints && header.invoiceType !== 'freeInvoice' && totals.InvoiceItemQtyPriceVal > 0;
  if (mode !== BY_POINTS || !isOffered || pages.loyaltyDiscount.isPassed) return undefined;
  return { message: 'Loading', fetch: () => pages.loyaltyDiscount.offer() };
}

/** Gifts may cost points, and so does a discount for them. Others may have spent some meanwhile. */
async function hasEnoughPoints({ app, data, utils, voucher }: VoucherScreen): Promise<Objection | undefined> {
  const { pointsSpent } = paymentTerms(voucher);
  if (pointsSpent <= 0) return undefined;
  const points = await data.transaction((tx) => getSpendablePoints(app, tx, voucher.terms.CustomerID));
  const worth = utils.toMoney(sumOf(points, ({ ValueLeft }) => ValueLeft));
  return worth < pointsSpent
    ? { message: 'PaymentExceedsCustomerPointBalance', params: [utils.moneyText(worth)] }
    : undefined;
}

// How it is paid --------------------------------------------------------------------------------------------------

/** The checks of a credit sale, for a voucher that may have begun on credit. */
function whereOnCredit(check: (typeof creditChecks)[number]): Check<VoucherScreen> {
  return (screen) =>
    screen.voucher.header.invoiceType === 'creditInvoice' && screen.voucher.totals.InvoiceTotalQty > 0
      ? check(screen)
      : undefined;
}

/** The value of `MustSelectFreeInvoiceReason` with which what is free needs a reason. */
const MUST_TELL_WHY = 1;

function knowsWhyItIsFree({ core, tolka, voucher }: VoucherScreen): Objection | undefined {
  const { header, kind, terms } = voucher;
  const mode = tolka.getCustomerSetting('MustSelectFreeInvoiceReason', terms.CustomerID, MUST_TELL_WHY);
  if (!kind.hasSaleTypes || header.invoiceType !== 'freeInvoice' || mode !== MUST_TELL_WHY || header.Notes)
    return undefined;
  return {
    message: 'FreeInvoiceReason',
    fetch: async () => {
      const Notes = await core.showInput('FreeInvoiceReason', {
        inputLabelText: core.getText('FreeInvoiceReason'),
        inputMinLength: 2,
        inputMaxLength: 200,
      });
      if (Notes) voucher.change({ Notes });
      return Boolean(Notes);
    },
  };
}

// What the company wants to know of it ----------------------------------------------------------------------------

/** What is missing is asked with the other details of the voucher. */
const askDetails = (screen: VoucherScreen, message: string): Objection => ({
  message,
  fetch: async () => (await screen.core.showConfirmMessage(message)) === true && askOptions(screen),
});

function knowsAddress(screen: VoucherScreen): Objection | undefined {
  const { app, context, voucher } = screen;
  const { header, kind, terms } = voucher;
  const isKnown = context.addresses.some((one) => one.ShippingAddressID === header.ShippingAddressID);
  const isMissing = context.addresses.length > 0 && !isKnown && mustHaveAddress(app, kind, terms);
  return isMissing ? askDetails(screen, 'SelectShippingAddressContinue') : undefined;
}

function knowsClosingDate(screen: VoucherScreen): Objection | undefined {
  const { tolka, voucher } = screen;
  const isMissing =
    voucher.kind.hasClosingDate &&
    !voucher.header.OrderClosingDate &&
    tolka.getSetting('ClosingDateInOrderTaking', 0) === 1;
  return isMissing ? askDetails(screen, 'OrderClosingDateNotSet') : undefined;
}

/** The value of `returnFromInvoiceReference` with which a return needs no invoice. */
const NEEDS_NO_REFERENCE = 2;

/** The tax authority wants to know with which invoice returned goods were sold. */
function knowsReferenceInvoice(screen: VoucherScreen): Objection | undefined {
  const { tolka, voucher } = screen;
  const { filled, header, kind, rfi } = voucher;
  const reference = header.ReferenceInvoice ?? '';
  const isMissing =
    kind.needsReference &&
    !rfi &&
    (kind.isPointOfSale ? !/^\S+$/.test(reference) : !reference) &&
    filled.some(({ ReturnTotalQty, rfmi }) => ReturnTotalQty > 0 && !rfmi) &&
    tolka.isEInvoicing() &&
    tolka.getSetting('returnFromInvoiceReference', 0) !== NEEDS_NO_REFERENCE;
  return isMissing ? askDetails(screen, 'FillReferenceInvoice') : undefined;
}

// Whether the goods are there -------------------------------------------------------------------------------------

/** Before an order goes on, the warehouse is asked whether it has the goods: once for each way to the summary. */
function hasAskedWarehouse(screen: VoucherScreen): Objection | undefined {
  return isChecked(screen) && screen.pages.items.warehouse === 'unasked'
    ? { message: 'OutdatedQtys', fetch: () => askWarehouse(screen) }
    : undefined;
}

async function askWarehouse(screen: VoucherScreen): Promise<boolean> {
  const { core, itemList, itemStore, keypad, pages, utils, voucher } = screen;
  const stocked = await core.busy('Loading', () => updateOrderWhItemQty(screen));
  pages.items.warehouse = stocked.ok ? 'known' : 'unreachable';
  if (!stocked.ok) {
    await core.showMessage(stocked.message, stocked.params);
    return !isStrict(screen);
  }
  const short = overStock(voucher);
  const [first] = short;
  if (!first) return true;
  const names = short
    .map((line) => `${core.lan(line, 'ItemName')}: ${utils.unitText(line, Math.max(0, line.WHQty))}`)
    .join('\n');
  if (!isStrict(screen))
    return (await core.showConfirmMessage('orderItemsExceedWHqtyMessage', [names])) === true;
  await core.showMessage('orderItemsExceedWHqty', [names]);
  // The first of them is where he goes on.
  if (!itemStore.rows.includes(first)) itemList.showAll();
  keypad.seek = { record: first };
  return false;
}

/** The item's name, and how much of it there is. */
function vanFigures({ core, utils }: VoucherScreen, line: Line): [name: string, there: string] {
  return [core.lan(line, 'ItemName'), utils.unitText(line, thereOf(line)) || '0'];
}

export function vanText(screen: VoucherScreen, line: Line): string {
  return screen.text('ItemOverVan', ...vanFigures(screen, line));
}

/** The van may hold less than when a quantity was entered: after a download, or a restart. */
function isInVan(screen: VoucherScreen): Objection | undefined {
  // The warehouse is asked before the voucher leaves its summary.
  if (!keepsToVan(screen.voucher)) return undefined;
  const line = screen.voucher.filled.find(isOverVan);
  return line && { message: 'ItemOverVan', params: vanFigures(screen, line) };
}

// Discounts -------------------------------------------------------------------------------------------------------

/** A discount on the whole also holds for lines that came after it: they have to bear it as well. */
function canBearWholeDiscount({ app, voucher }: VoucherScreen): Objection | undefined {
  const part = discountedPart(app, voucher);
  const { rate } = part ? voucherDiscount(voucher, part) : { rate: 0 };
  return part && rate > 0 ? bears(app, voucher, part, rate) : undefined;
}

/** All discounts of an invoice together have a ceiling in percent. */
function isBelowMostPercent(screen: VoucherScreen): Objection | undefined {
  const { utils, voucher } = screen;
  const { MaxClassDiscountPer } = voucher.terms;
  const { InvoiceItemQtyPriceVal: value } = voucher.totals;
  const share = utils.toMoneyPercent(value ? limitedDiscount(voucher) / value : 0);
  const most = utils.toMoneyPercent(MaxClassDiscountPer);
  if (MaxClassDiscountPer === NO_LIMIT || share <= most) return undefined;
  const refusal = { message: 'ExceedMaxDiscountPer', params: [share, most] };
  return unlessAllowed(screen, 'BREAKPERDESCMAX', isBelowMaxPer, refusal);
}

/** All discounts of an invoice together have another ceiling in money. */
function isBelowMostValue(screen: VoucherScreen): Objection | undefined {
  const { utils, voucher } = screen;
  const { MaxClassDiscountVal: most } = voucher.terms;
  const discount = limitedDiscount(voucher);
  if (most === NO_LIMIT || discount <= most) return undefined;
  const params = [discount, most].map((amount) => utils.moneyText(amount));
  return unlessAllowed(screen, 'BREAKVALDESCMAX', isBelowMaxVal, { message: 'ExceedMaxDiscountVal', params });
}

function limitedDiscount({ kind, header, totals }: Voucher): number {
  const isLimited = kind.hasMaxDiscount && header.invoiceType !== 'freeInvoice';
  // What the customer's own points pay for is no gift of the salesman.
  return isLimited ? exact(totals.InvoiceTotalDiscountVal - totals.InvoiceLoyaltyDiscountVal) : 0;
}

/**
 * A supervisor may have allowed more when the discount was typed. That was a discount of so much: when it has grown with the goods, she is
 * asked again.
 */
function unlessAllowed(
  { app, asker, voucher }: VoucherScreen,
  operation: string,
  allowed: Check<DiscountedInvoice>,
  refusal: Objection,
): Objection | undefined {
  if (!asker.approvals.get(operation)) return refusal;
  const gross = voucher.totals.InvoiceItemQtyPriceVal;
  return allowed({ app, voucher, gross, discount: discountOf(voucher) });
}

/** Where the company gives the salesman a sum for discounts, it has to last: what he gives grows with the goods. */
function isInDiscountBalance({ app, voucher }: VoucherScreen): Objection | undefined {
  return isInBalance({
    app,
    voucher,
    discount: takenOfBalance(voucher),
    gross: voucher.totals.InvoiceItemQtyPriceVal,
  });
}

// What the user reads ---------------------------------------------------------------------------------------------

messages({
  FreeInvoiceReason: ['Why is it free?', 'ما سبب المجانية؟', 'Pourquoi est-ce gratuit ?'],
  SelectShippingAddressContinue: [
    'Where are the goods to be delivered?',
    'إلى أين تُسلَّم البضاعة؟',
    'Où livrer les marchandises ?',
  ],
  'SelectShippingAddressContinue.yes': ['Choose the address', 'اختيار العنوان', "Choisir l'adresse"],
  OrderClosingDateNotSet: [
    'Until when is the order to be delivered?',
    'حتى أي تاريخ يجب تسليم الطلبية؟',
    "Jusqu'à quand livrer la commande ?",
  ],
  'OrderClosingDateNotSet.yes': ['Set the date', 'تحديد التاريخ', 'Fixer la date'],
  FillReferenceInvoice: [
    'With which invoice were the goods sold?',
    'بأي فاتورة بيعت البضاعة؟',
    'Avec quelle facture les marchandises ont-elles été vendues ?',
  ],
  'FillReferenceInvoice.yes': ['Enter its number', 'إدخال الرقم', 'Saisir son numéro'],
  orderItemsExceedWHqty: [
    'The warehouse has less:\n{0}',
    'المتوفر في المستودع أقل:\n{0}',
    "L'entrepôt en a moins :\n{0}",
  ],
  orderItemsExceedWHqtyMessage: [
    'The warehouse has less. Order it all the same?\n{0}',
    'المتوفر في المستودع أقل. هل تريد الطلب رغم ذلك؟\n{0}',
    "L'entrepôt en a moins. Commander quand même ?\n{0}",
  ],
  'orderItemsExceedWHqtyMessage.yes': ['Order it', 'طلب', 'Commander'],
  ItemOverVan: [
    '{0}: the van holds only {1}',
    '{0}: في الشاحنة {1} فقط',
    '{0} : seulement {1} dans le véhicule',
  ],
  ExceedMaxDiscountPer: [
    'The discounts come to {0}%, and {1}% are allowed',
    'مجموع الخصومات {0}% والمسموح {1}%',
    'Les remises atteignent {0}% : {1}% sont permis',
  ],
  ExceedMaxDiscountVal: [
    'The discounts come to {0}, and {1} are allowed',
    'مجموع الخصومات {0} والمسموح {1}',
    'Les remises atteignent {0} : {1} sont permis',
  ],
});
