/** Whom a salesman has visited today and what came of it, on paper. */
import type { App } from '../app.ts';
import { toDateTolkaString } from '../base/dates.ts';
import { readVisits, type Visits } from '../core/product/dayVisits.ts';
import { cutDecimals } from '../core/utils/numbers.ts';
import { namesAs, sql } from '../data/sql.ts';
import { isOwn } from '../data/sync/upload/queries.ts';
import { people } from './goods.ts';
import { printPaper } from './print.ts';
import type { PrintRow } from './printData.ts';

/** The company's print layout for it. */
const LAYOUT = 7;

/** A share is a number from 0 to 1, and never rounded up: 2 of 3 are 0.66. */
const share = (part: number, whole: number): number => (whole === 0 ? 0 : cutDecimals(part / whole, 2));

export function coverageFigures({ inRoute, outRoute, planned, soldInRoute, soldOutRoute }: Visits) {
  const [Achieved, Productive] = [inRoute + outRoute, soldInRoute + soldOutRoute];
  return {
    TargetVisit: planned,
    InRoute: inRoute,
    OutRoute: outRoute,
    Achieved,
    Productive,
    InRoutePro: soldInRoute,
    OutRoutePro: soldOutRoute,
    Remaining: planned - inRoute,
    Coverage: share(inRoute, planned),
    ProductivityPer: share(Productive, Achieved),
    InRouteProPer: share(soldInRoute, inRoute),
    OutRouteProPer: share(soldOutRoute, outRoute),
  };
}

const of = (kind: 'Invoice' | 'Return' | 'Order' | 'Receipt'): string => `
  SELECT CustomerID, ${kind}Type AS VouTypeID, ${kind}Date AS Date, ${kind}TotalVal AS VoucherValue FROM bfru${kind}Header
  WHERE ${kind}FiscDate LIKE ?1 || '%' AND ${kind}StatusID <> 'C' AND ${isOwn()}`;
const VOUCHERS = sql<PrintRow, [day: string]>`
  SELECT ${namesAs('c.CustomerDesc', 'CustomerName')}, ${namesAs('v.VouTypeName', 'VoucherType')}, VoucherValue
  FROM (${of('Invoice')} UNION ALL ${of('Return')} UNION ALL ${of('Order')} UNION ALL ${of('Receipt')}) d
  JOIN bfrdOwnerVou v ON v.VouTypeID = d.VouTypeID LEFT JOIN bfrdCustomer c ON c.CustomerID = d.CustomerID
  ORDER BY d.Date`;

export const printCoverage = (app: App): Promise<void> =>
  printPaper(app, {
    layout: LAYOUT,
    needs: ['CoverageSummaryHeader'],
    log: { saved: 'coverageSummary' },
    async read({ tx }) {
      const { core, utils } = app;
      const day = toDateTolkaString(utils.toFiscDate(core.getDate()));
      const vouchers = await tx.getData(VOUCHERS, day);
      const visits = coverageFigures(await readVisits(app, tx));
      return {
        CoverageSummaryHeader: [
          { ...(await people(app, tx, 'OwnerName')), PrintDate: core.getDate(), ...visits },
        ],
        CoverageSummaryDetail: vouchers.map((voucher) => ({
          ...voucher,
          CustomerName: core.lan(voucher, 'CustomerName'),
          VoucherType: core.lan(voucher, 'VoucherType'),
        })),
      };
    },
  });
