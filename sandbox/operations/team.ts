/** What a supervisor asks about her team: how its day goes, its month and its year. */
import { sumOf } from '../../src/base/arrays.ts';
import { getDateMonth, getDateYear, toTolkaString } from '../../src/base/dates.ts';
import { getDaysInMonth } from '../../src/core/product/daysOff.ts';
import { round } from '../../src/core/utils/numbers.ts';
import type { SmartKpi } from '../../src/data/tables/dashboard.ts';
import type { PromotionRow } from '../../src/data/tables/promotions.ts';
import { inLan, tableOf } from '../data.ts';
import { categories, categoryOf } from '../demo/catalogue.ts';
import { owners, type Person, salesmen } from '../demo/owners.ts';
import { plannedShare, type SalesDay, VOUCHER, type Voucher } from '../demo/salesDays.ts';
import { yearOf } from '../demo/yearlyTargets.ts';
import { ownersToApprove } from '../loadOrders.ts';
import { operations } from '../operation.ts';
import { chosenIn, type Period, periodIn, salesOf } from '../salesBook.ts';
import {
  categoryDetails,
  customersOf,
  linesOf,
  MONEY,
  ofType,
  percent,
  returnColour,
  visitsIn,
  type Work,
  worthOf,
} from '../teamFigures.ts';
import { waitingOwners } from './approvals.ts';

/** He knows all customers. */
const SAMI = { id: owners.salesman.OwnerID, role: 'salesman' } as const;

/** From how much on it is a matter of worry that goods come back. */
const RETURN_COLOURS = [0, 5, 10].map((FromRate, index, all) => ({
  FromRate,
  ToRate: all[index + 1] ?? null,
  Color: returnColour(FromRate + 1),
}));

/**
 * Divides by the number of customers, not of vouchers. The floor of 1 keeps an empty list from
 * dividing by zero. Invoices worth 900 among 4 customers give 225.
 */
const perCustomer = (vouchers: readonly Voucher[]): number =>
  round(worthOf(vouchers) / Math.max(1, customersOf(vouchers)), 2);

/** What was sold, came back and was collected, by one or by all. */
function summaryOf(work: Pick<SalesDay, 'vouchers'>) {
  // Splits the vouchers by type once. The counts, values and rates below all come from these three
  // lists, so they always speak of the same vouchers.
  const invoices = ofType(work, VOUCHER.invoice);
  const returns = ofType(work, VOUCHER.return);
  const receipts = ofType(work, VOUCHER.receipt);
  const [sold, back] = [worthOf(invoices), worthOf(returns)];
  // The figures stay in an object of their own because the work summary repeats them for each
  // salesman under longer names, while the rates and switches keep theirs. In the net figures the
  // value of returns is taken off, but their number is added: 5 invoices and 2 returns make a net
  // value of sold less back, and a voucher count of 7.
  return {
    figures: {
      InvoiceValueWithoutTax: sold,
      InvoiceCount: invoices.length,
      ReturnValueWithoutTax: back,
      ReturnCount: returns.length,
      ReceiptValue: worthOf(receipts),
      ReceiptCount: receipts.length,
      NetSalesValueWithoutTax: round(sold - back, 2),
      NetSalesVoucherCount: invoices.length + returns.length,
    },
    ReturnRate: percent(back, sold),
    SalesDropSizeValue: perCustomer(invoices),
    ReturnDropSizeValue: perCustomer(returns),
    NoCustomersHaveInvoices: customersOf(invoices),
    NoCustomersHaveReturns: customersOf(returns),
    ShowSalesDropSize: 1,
    ShowReturnDropSize: 1,
    ShowReturnRate: 1,
    ShowReceiptPart: 1,
    ShowNetSales: 1,
    StatusID: 1,
    AlwaysExpand: 0,
    ...MONEY,
  };
}

/** How the day of a salesman goes, with what he has asked her. */
function statusOf(work: Work, waiting: readonly number[], loads: readonly number[]) {
  const { planned, salesman, visits } = work;
  const { figures, ReturnRate } = summaryOf(work);
  // Only planned visits count here, since the result is measured against the planned customers.
  // The visits outside the plan still show in VisitedCustomerCount.
  const visited = customersOf(visits.filter(({ isPlanned }) => isPlanned));
  const buyers = customersOf(ofType(work, VOUCHER.invoice));
  // Sorted, so that the first and the last entry are the earliest and the latest visit, whatever
  // order the visits come in. Without a parameter sort() compares as text, which is right only
  // while dates are written with the year first. On a day without visits both fields are left out
  // of the row.
  const times = visits.map(({ date }) => date).sort();
  // Both lists hold one OwnerID for each thing that waits, so a salesman's number of matches is
  // his number of requests.
  const isHis = (OwnerID: number): boolean => OwnerID === salesman.OwnerID;
  // Takes OwnerID out of what is spread into the row; the other fields of the salesman go out as
  // they are.
  const { OwnerID: _, ...named } = salesman;
  return {
    ...named,
    NoOfAppearedSalesman: salesmen.length,
    InvoiceTotalVal: figures.InvoiceValueWithoutTax,
    ReturnTotalVal: figures.ReturnValueWithoutTax,
    ReturnPercent: ReturnRate,
    ReturnColore: returnColour(ReturnRate),
    PlannedCustomerCount: planned,
    ActualPlannedCustomersCount: visited,
    CoveragePercent: percent(visited, planned),
    NumberOfProductiveCustomer: buyers,
    Productivity: percent(buyers, planned),
    VisitedCustomerCount: customersOf(visits),
    AccessCardRequestCount: waiting.filter(isHis).length,
    AutoLoadRequestCount: loads.filter(isHis).length,
    ...(times.length > 0 && { FirstVisitDate: times[0], LastVisitDate: times.at(-1) }),
    ...MONEY,
  };
}

/**
 * The requests here mostly go the same way: they settle a period and the salesmen, let workIn
 * fetch what those did, and shape that into the tables data, data1 and so on. Nothing is written
 * to the records, and nothing is kept between requests.
 */
export default operations((company) => {
  const { masterData, now, records } = company;
  // Gives one entry for each chosen salesman, in the order of the choice and also when he has done
  // nothing. Callers rely on the person standing beside his own work.
  const workIn = async (chosen: readonly Person[], period: Period): Promise<Work[]> => {
    const known = await records;
    return chosen.map((salesman) => ({ salesman, ...salesOf(known, salesman.OwnerID, period, now()) }));
  };

  return {
    /** The day of each, with his visits where she wants them, or how many wait for her. */
    GetSupervisorDashboadData: async ({ dashboardtype, statusdate }, owner) => {
      const asked = waitingOwners(company);
      const loads = await ownersToApprove(company, owner);
      // Type 1 asks for the counts alone, so it is answered before any sales are read. Any other
      // value, also a missing one, goes on to the full table.
      if (Number(dashboardtype) === 1) {
        const data = [
          {
            AccessCardRequestCount: asked.length,
            AutoLoadRequestCount: loads.length,
            CurrentTimestamp: toTolkaString(now()),
          },
        ];
        return { success: true, data };
      }
      // Type 2 gets the visits in data1; the other types get the plain list of salesmen there.
      const isInDepth = Number(dashboardtype) === 2;
      // The same date at both ends makes the period that one day.
      const work = await workIn(salesmen, periodIn(statusdate, statusdate, now()));
      return {
        success: true,
        data: work.map((one) => statusOf(one, asked, loads)),
        data1: isInDepth ? visitsIn(work, await masterData(SAMI)) : salesmen,
        data2: [
          {
            ShowSales: 1,
            ShowReturn: 1,
            ShowReturnRate: 1,
            ShowPlanned: 1,
            ShowActualPlanned: 1,
            ShowProductiveCalls: 1,
            ShowEntry: 1,
            ShowExit: 1,
            ShowDuration: 1,
          },
        ],
      };
    },

    GetSupervisorDashboadWorkSummary: async (fields) => {
      const period = periodIn(fields.salesfromdate, fields.salestodate, now());
      const work = await workIn(chosenIn(fields), period);
      // Puts the vouchers of all into one heap before reckoning, as averages of averages would be
      // wrong. If one sells 900 to 3 customers and another 100 to a fourth, the drop size is 1000
      // / 4 = 250, not the 200 between 300 and 100.
      const { figures, ...others } = summaryOf({ vouchers: work.flatMap(({ vouchers }) => vouchers) });
      return {
        success: true,
        data: [{ ...figures, ...others }],
        data1: work.map((one) => {
          const own = summaryOf(one);
          // InvoiceCount becomes SalesmanInvoiceCount, and so on. In the row below, figures must
          // be set to undefined after own is spread, since own brings it along; JSON then leaves
          // the key out.
          const named = Object.entries(own.figures).map(([name, value]) => [`Salesman${name}`, value]);
          return { ...one.salesman, ...Object.fromEntries(named), ...own, figures: undefined };
        }),
        data2: salesmen,
      };
    },

    GetSupervisorDashboadYTD: async (fields) => {
      const work = await workIn(chosenIn(fields), { from: getDateYear(now()), to: now() });
      const vouchers = work.flatMap((one) => one.vouchers);
      // getMonth() counts from 0, so in March this makes three rows, January to March. A month
      // without sales keeps its row, with zero.
      const data = Array.from({ length: now().getMonth() + 1 }, (_, month) => {
        // Year and month as one number: 2030 * 100 + 2 + 1 = 203003 for March. The filter below
        // uses the same digits as a prefix, which needs voucher dates that begin with year and
        // month without a separator.
        const SalesDate = now().getFullYear() * 100 + month + 1;
        const own = summaryOf({
          vouchers: vouchers.filter(({ date }) => date.startsWith(String(SalesDate))),
        });
        return { SalesDate, NetSalesVal: own.figures.NetSalesValueWithoutTax, ...MONEY };
      });
      return { success: true, data, data1: salesmen };
    },

    GetSupervisorDashboadSalesByCategory: async (fields) => {
      const period = periodIn(fields.categoryfromdate, fields.categorytodate, now());
      const work = await workIn(salesmen, period);
      // Value 2 asks for the details, which have a shape of their own; the shares below are not
      // reckoned then.
      if (Number(fields.salesbycategorypar) === 2) return { success: true, ...categoryDetails(work) };
      const sold = linesOf(work, VOUCHER.invoice);
      // The whole is left unrounded, so that the percentages do not inherit a rounding error.
      const whole = sumOf(sold, ({ value }) => value);
      const data = categories
        .map(({ id, name }) => {
          // A line belongs to a category through its item. Returns play no part, as sold holds
          // invoice lines only. Categories whose rounded value is 0 fall out afterwards, and the
          // best seller comes first.
          const value = sumOf(
            sold.filter(({ ItemID }) => categoryOf(ItemID) === id),
            (line) => line.value,
          );
          return {
            ItemCategoryID: id,
            ...inLan('ItemCategoryDesc', name),
            InvoiceValWithoutTax: round(value, 2),
            ValuePercentage: percent(value, whole),
            ...MONEY,
          };
        })
        .filter(({ InvoiceValWithoutTax }) => InvoiceValWithoutTax > 0)
        .sort((one, other) => other.InvoiceValWithoutTax - one.InvoiceValWithoutTax);
      return { success: true, data, data1: salesmen };
    },

    GetSupervisorPromotionsActivity: async (fields, owner) => {
      const period = periodIn(fields.promotionfromdate, fields.promotiontodate, now());
      const work = await workIn(chosenIn(fields), period);
      const invoices = work.flatMap((one) => ofType(one, VOUCHER.invoice));
      const all = sumOf(work, ({ planned }) => planned);
      const visited = customersOf(work.flatMap(({ visits }) => visits));
      /** The sales with these promotions, and who bought. */
      const promoted = (isMeant: (ProID: number) => boolean) => {
        // A line without a promotion has no ProID. That test must stay beside isMeant, because the
        // total passes a function that accepts everything.
        const buyers = invoices.filter(({ lines }) => lines.some(({ ProID }) => ProID && isMeant(ProID)));
        // Only the promoted lines count, not the whole invoice: one with a promoted line of 60 and
        // a plain one of 40 adds 60.
        const lines = buyers.flatMap((one) => one.lines.filter(({ ProID }) => ProID && isMeant(ProID)));
        return {
          customers: customersOf(buyers),
          value: round(
            sumOf(lines, (line) => line.value),
            2,
          ),
        };
      };
      const sold = worthOf(invoices);
      // Reckoned anew and not summed from the rows: an invoice with two promotions stands in both
      // of their rows, but only once here.
      const total = promoted(() => true);
      const data = tableOf<PromotionRow>(await masterData(owner), 'bfrdPromotion');
      return {
        success: true,
        data: salesmen,
        data1: data.map((promotion) => {
          const { customers, value } = promoted((ProID) => ProID === promotion.ProID);
          const { ProDescLan1, ProDescLan2, ProDescLan3, ProID } = promotion;
          const { ProFullDescLan1, ProFullDescLan2, ProFullDescLan3 } = promotion;
          return {
            ProID,
            ProDescLan1,
            ProDescLan2,
            ProDescLan3,
            ProFullDescLan1,
            ProFullDescLan2,
            ProFullDescLan3,
            TodayPromotedCustomersCount: customers,
            TodayPromotionsTotalSalesValue: value,
            VisitedCustomersPercentage: percent(visited, all),
            PromotedCustomersPercentage: percent(customers, visited),
            SoldPromotionsPercentage: percent(value, sold),
          };
        }),
        data2: [
          {
            AllCustomersCount: all,
            VisitedCustomersCount: visited,
            PromotedCustomersCount: total.customers,
            TodayPromotionsTotalSales: total.value,
            TodayTotalSales: sold,
            VisitedCustomersPercentage: percent(visited, all),
            PromotedCustomersPercentage: percent(total.customers, visited),
            ShowCustomerBasePromoContribution: 1,
            AlwaysExpand: 0,
            ...MONEY,
          },
        ],
      };
    },

    /** Of the month so far. Every day of it is worked. */
    GetSupervisorSalesTargetAchievment: async (fields) => {
      const [today, chosen] = [now(), chosenIn(fields)];
      // Splitting an empty text gives one empty piece, which Number would turn into 0. The filter
      // removes it, so no choice leaves an empty list, and that means all categories.
      const wanted = (fields.selectedcategories ?? '').split(',').filter(Boolean).map(Number);
      const shown = categories.filter(({ id }) => wanted.length === 0 || wanted.includes(id));
      const isShown = (id: number): boolean => shown.some((one) => one.id === id);
      const work = await workIn(chosen, { from: getDateMonth(today), to: today });
      // The part of the month that has gone, today included: on the 15th of a month of 30 days it
      // is 0.5.
      const TimeGone = today.getDate() / getDaysInMonth(today.getMonth() + 1, today.getFullYear());
      // The year's targets are indexed by month from 0; without an entry the target is 0.
      const targetOf = ({ OwnerID }: Person): number => yearOf(OwnerID, today)[today.getMonth()]?.target ?? 0;
      const figuresOf = (of: readonly Work[], ids: (id: number) => boolean) => {
        const worth = (type: Voucher['type']): number =>
          sumOf(
            linesOf(of, type).filter(({ ItemID }) => ids(categoryOf(ItemID))),
            ({ value }) => value,
          );
        const [sold, back] = [worth(VOUCHER.invoice), worth(VOUCHER.return)];
        // The same test picks the lines and the shares of the target, so sales and target cover
        // the same categories. With shares of 0.2 and 0.3 and targets of 1000 and 3000, the target
        // is 0.5 * 4000 = 2000.
        const share = sumOf(categories.map(({ id }) => id).filter(ids), plannedShare);
        const target = share * sumOf(of, ({ salesman }) => targetOf(salesman));
        // Measured against what should be reached by today. With a target of 2000 at half the
        // month, 900 sold and 100 back leave 1000 - 800 = 200 missing; 1300 sold would give -200,
        // a surplus.
        return { sold, back, target, missing: target * TimeGone - (sold - back) };
      };
      // Rounding waits until here. The shortfall goes out without its sign, and ShorOrSur tells
      // which it is: 0 when something is missing, 1 when the goal is met or passed.
      const rowOf = (figures: ReturnType<typeof figuresOf>) => ({
        TargetValue: round(figures.target, 2),
        MTDAch: round(figures.sold - figures.back, 2),
        MTDTarget: round(figures.target * TimeGone, 2),
        ShortfallValue: round(Math.abs(figures.missing), 2),
        ShorOrSur: figures.missing > 0 ? 0 : 1,
        ReturnRate: percent(figures.back, figures.sold),
        grossReturn: round(figures.back, 2),
        AlwaysExpand: 0,
      });
      // Worked out over all chosen salesmen and shown categories at once, so rounded rows are not
      // added up. Achievement further down is a fraction, not a percentage, and is 0 where there
      // is no target to divide by.
      const all = rowOf(figuresOf(work, isShown));
      return {
        success: true,
        data: salesmen,
        data1: categories.map(({ id, name }) => ({ CategoryID: id, ...inLan('CategoryDesc', name) })),
        data2: shown
          .map(({ id, name }) => ({
            CategoryID: id,
            CategoryLevel: 2,
            ...inLan('CategoryDesc', name),
            ...rowOf(figuresOf(work, (one) => one === id)),
          }))
          .filter(({ MTDAch, TargetValue }) => MTDAch !== 0 || TargetValue > 0),
        data3: [
          {
            MTDAch: all.MTDAch,
            Target: all.TargetValue,
            MTDTarget: all.MTDTarget,
            Achievement: all.TargetValue === 0 ? 0 : all.MTDAch / all.TargetValue,
            ShortfallValue: all.ShortfallValue,
            ShortfallOrSurplus: all.ShorOrSur,
            TotalReturnRate: all.ReturnRate,
            TotalGrossReturn: all.grossReturn,
            MonthCurrentlyWorkingDays: today.getDate(),
            TimeGone,
            NumberOfFractionDigits: 0,
          },
        ],
        data4: work.map((one) => ({ ...one.salesman, ...rowOf(figuresOf([one], isShown)) })),
        data5: RETURN_COLOURS,
      };
    },

    /** Which figures she wants to see at home, and when. */
    GetSmartKPIViewDetails: async (_, owner) => ({
      success: true,
      data: tableOf<SmartKpi>(await masterData(owner), 'bfrdSmartKpi').map(({ IsHidden, ...kpi }) => ({
        SmartKpiID: kpi.SmartKpiID,
        IsShow: IsHidden ? 0 : 1,
        IsCompanyLevel: kpi.IsCompanyLevel,
        IsTravelingLevel: kpi.IsTravelingLevel,
        IsCustomerLevel: kpi.IsCustomerLevel,
      })),
    }),
  };
});
