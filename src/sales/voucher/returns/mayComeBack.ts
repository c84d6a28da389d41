/** What holds for goods that come back, before a voucher goes to its summary. */
import { sumOf } from '../../../base/arrays.ts';
import { messages } from '../../../base/translations.ts';
import type { VanSize } from '../../../core/product/routeAndVan.ts';
import type { Owner } from '../../../data/tables/owner.ts';
import type { Check, Objection } from '../../../ui/asking/agree.ts';
import type { Totals } from '../../model/computeVoucher.ts';
import type { Line } from '../../model/lines.ts';
import { exceededLimit } from '../../model/returns/returnRecord.ts';
import { quantityOf, returnableQty } from '../../model/returns/soldBefore.ts';
import type { Terms } from '../../model/terms.ts';
import { startPrices } from '../../model/unitPrices.ts';
import type { Voucher } from '../../model/Voucher.ts';
import type { VoucherScreen } from '../VoucherScreen.ts';
import { getReturnFromMultiInvoiceOnline } from './companySales.ts';

export const mayComeBack: readonly Check<VoucherScreen>[] = [
  wereSoldBefore,
  isNotOverpaid,
  findsRoomInVan,
  isWithinReturnLimits,
];

// Their invoices --------------------------------------------------------------------------------------------------

/** For which the company was asked already: once for what is on the voucher. */
const asked = new WeakSet<Totals>();

/** How much may still come back. A download may have brought other returns since it was entered. */
function leftOf({ rfi, rfmi }: Line): number | undefined {
  return rfi ? returnableQty(rfi) : rfmi && quantityOf(rfmi);
}

/**
 * The company may want to know with which invoices all returned goods were sold. What the device does not know of them, the company
 * is asked for.
 */
function wereSoldBefore(screen: VoucherScreen): Objection | undefined {
  const { core, utils, voucher } = screen;
  const short = voucher.filled.filter((line) => line.ReturnItemQty > (leftOf(line) ?? line.ReturnItemQty));
  if (short.length === 0) return undefined;
  // Of the one that was picked all is known.
  if (!voucher.rfi && !asked.has(voucher.totals)) {
    const fetch = async () => {
      await getReturnFromMultiInvoiceOnline(screen);
      asked.add(voucher.totals);
      return true;
    };
    return { message: 'Loading', fetch };
  }
  const names = short.map(
    (line) => `${core.lan(line, 'ItemName')}: ${utils.unitText(line, leftOf(line)!) || '0'}`,
  );
  return { message: 'ReturnOverInvoices', params: [names.join('\n')] };
}

/** Whether a line brings the customer more than it would had nobody entered a price. */
function isOverPaid(voucher: Voucher, line: Line): boolean {
  if (line.ReturnItemQty === 0 || !(line.rfi ?? line.rfmi?.length)) return false;
  const prices = Object.keys(startPrices(line, 'Return', voucher.terms));
  const asSold = voucher.totalsWith(
    line,
    'Return',
    Object.fromEntries(prices.map((name) => [name, undefined])),
  );
  return voucher.totals.ReturnItemTotalVal > asSold.ReturnItemTotalVal;
}

/** Whatever is changed about goods that come back from an invoice, nobody gets more for them than he has paid. */
function isNotOverpaid({ core, voucher }: VoucherScreen): Objection | undefined {
  const over = voucher.filled.filter((line) => isOverPaid(voucher, line));
  return over.length > 0
    ? { message: 'ReturnOverPaid', params: [over.map((line) => core.lan(line, 'ItemName')).join('\n')] }
    : undefined;
}

// The van ---------------------------------------------------------------------------------------------------------

/** The values of `AllowExceedMaxStockVal`: the goods beside which those that come back are counted. Other values limit nothing. */
const Beside = { van: 0, requests: 2 };

/** What vans hold. It changes with a download only, and that brings other terms. */
const vans = new WeakMap<Terms, VanSize & { owner: Owner | undefined }>();

/** The company limits what a van may hold, by its value: what comes back has to find room in it. */
function findsRoomInVan(screen: VoucherScreen): Objection | undefined {
  const { tolka, utils, voucher } = screen;
  // What comes back from an invoice has been in the van before.
  const isLimited =
    voucher.kind.findsEarlierInvoices &&
    voucher.filled.every(({ rfmi }) => !rfmi) &&
    tolka.getSetting('ValidateReturnMaxStockVal', 0) === 1;
  const value = sumOf(voucher.filled, ({ Return }) => Return.ItemQty * Math.max(0, Return.ItemPriceUnit1));
  if (!isLimited || value === 0) return undefined;
  const van = vans.get(voucher.terms);
  if (!van) return { message: 'Loading', fetch: () => readVan(screen) };
  const { CurrentVanValue, owner } = van;
  const mode = tolka.getSetting('AllowExceedMaxStockVal', -1);
  const beside = { [Beside.van]: CurrentVanValue, [Beside.requests]: owner?.OwnerPendingSRVal ?? 0 }[mode];
  const all = utils.toMoney(value + (beside ?? 0));
  const most = owner?.OwnerMaxStockVal ?? 0;
  if (beside === undefined || all <= most) return undefined;
  return {
    message: 'EXDMAXSTOCKVAL',
    params: [utils.moneyText(all), utils.moneyText(most)],
    approval: 'EXDMAXSTOCKVAL',
    covers: { value: all },
    document: 'return',
  };
}

async function readVan({ data, tolka, voucher }: VoucherScreen): Promise<boolean> {
  const van = await data.transaction(async (tx) => ({
    ...(await tolka.getCurrentVanSize(tx)),
    owner: await tolka.getOwner(tx),
  }));
  vans.set(voucher.terms, van);
  return true;
}

// The company's limits --------------------------------------------------------------------------------------------

/** Some goods only come back as far as the company's limits allow. */
function isWithinReturnLimits(screen: VoucherScreen): Objection | undefined {
  const { context, utils, voucher } = screen;
  const value = utils.toMoney(
    sumOf(
      voucher.filled.filter(({ IncludedInReturnLimitValidation: isLimited }) => isLimited),
      ({ Return }) => Return.ItemTotalVal,
    ),
  );
  if (value <= 0 || !context.returnRecord) return undefined;
  const exceeded = exceededLimit(context.returnRecord, value, screen.now());
  return (
    exceeded && {
      message: `ReturnLimit${exceeded.period}`,
      params: [exceeded.limit.ItemGroupLimitationDescription, utils.moneyText(exceeded.left)],
    }
  );
}

// What the user reads ---------------------------------------------------------------------------------------------

messages({
  ReturnOverInvoices: [
    "The customer's invoices have less\n{0}",
    'المتوفر في فواتير العميل أقل\n{0}',
    'Les factures du client en comptent moins\n{0}',
  ],
  'ReturnOverInvoices.offline': [
    'The invoices of these goods are not known here\n{0}',
    'فواتير هذه البضاعة غير معروفة هنا\n{0}',
    'Les factures de ces articles ne sont pas connues ici\n{0}',
  ],
  ReturnOverPaid: [
    'That is more than the customer paid\n{0}',
    'هذا أكثر مما دفعه العميل\n{0}',
    "C'est plus que ce que le client a payé\n{0}",
  ],
  'ReturnOverPaid.more': [
    'Correct the price, the discount or the tax of what comes back.',
    'صحح السعر أو الخصم أو الضريبة للأصناف المرتجعة.',
    'Corrigez le prix, la remise ou la taxe de ce qui revient.',
  ],
  ReturnLimitDaily: [
    '{0}: only {1} may still come back today',
    '{0}: المسموح إرجاعه اليوم {1} فقط',
    "{0} : seulement {1} de retours possibles aujourd'hui",
  ],
  ReturnLimitWeekly: [
    '{0}: only {1} may still come back this week',
    '{0}: المسموح إرجاعه هذا الأسبوع {1} فقط',
    '{0} : seulement {1} de retours possibles cette semaine',
  ],
  ReturnLimitMonthly: [
    '{0}: only {1} may still come back this month',
    '{0}: المسموح إرجاعه هذا الشهر {1} فقط',
    '{0} : seulement {1} de retours possibles ce mois-ci',
  ],
});
