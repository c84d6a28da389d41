/** What her salesmen have sold, taken back and collected in some days: all of them, then each. */
import type { TemplateResult } from 'lit';
import { type Text, texts } from '../../base/translations.ts';
import { type Salesman, salesman, type TeamQuestion } from '../../core/product/askTeam.ts';
import { summary, type WorkSummary, workSummary } from '../../core/product/teamFigures.ts';
import { screen } from '../../core/screens/screen.ts';
import { PictureOf } from '../../core/utils/recordPictures.ts';
import { asRows } from '../../data/sync/asRows.ts';
import { documentCounts } from '../../ui/figures/documentCounts.ts';
import { rate } from '../../ui/figures/rate.ts';
import { DashboardController } from './DashboardController.ts';
import { type Column, dashboard, figureRows } from './dashboardView.ts';

/**
 * The languages are English, Arabic and French, in this order. In `documents` the number chooses
 * the form: English has one for 1 and one for the rest, while Arabic has further ones for two, for
 * a few and for many.
 */
const words = texts({
  title: ['Work of the team', 'عمل الفريق', "Travail de l'équipe"],
  net: ['Net sales', 'صافي المبيعات', 'Ventes nettes'],
  invoices: ['Invoices', 'عدد الفواتير', 'Factures'],
  invoiced: ['Invoiced', 'الفواتير', 'Facturé'],
  returns: ['Returns', 'عدد المرتجعات', 'Retours'],
  returned: ['Returned', 'المرتجعات', 'Retourné'],
  receipts: ['Receipts', 'عدد سندات القبض', 'Reçus'],
  collected: ['Collected', 'التحصيل', 'Encaissé'],
  returnRate: ['Return rate', 'نسبة المرتجعات', 'Taux de retour'],
  perBuyer: ['Sold to a customer', 'مبيعات العميل الواحد', 'Vendu par client'],
  perReturner: ['Returned by a customer', 'مرتجعات العميل الواحد', 'Rendu par client'],
  documents: [
    '{0|1 document|# documents}',
    '{0|مستند واحد|مستندان|# مستندات|# مستندًا|# مستند}',
    '{0|1 document|# documents}',
  ],
});

type SalesmanWork = Salesman & WorkSummary;

interface TeamWork {
  total: WorkSummary;
  /** Those who have done anything. */
  salesmen: SalesmanWork[];
}

/**
 * Asks the same as `workSummary` and replaces only how the answer is read. `ownFigures` and
 * `hasWorked` are constants declared further down, which works because `read` runs only once the
 * module has loaded.
 */
const teamWork: TeamQuestion<TeamWork> = {
  ...workSummary,
  read(answer) {
    const total = workSummary.read(answer);
    // `ownFigures` takes the prefix off first, so that `SalesmanReceiptValue` arrives as
    // `ReceiptValue` and the columns of the team's `summary` fit a salesman too. Names without the
    // prefix, such as `OwnerID`, stay as they are.
    const salesmen = asRows({ columns: { ...summary, ...salesman } }, ownFigures(answer.data1), ['OwnerID']);
    // Without a total the whole answer counts as none, even if it has rows of salesmen. The total
    // is not added up again after the filter. A salesman with three invoices worth 0 and nothing
    // else is left out; one with only a return of 50 stays, although his net sales are not above
    // 0.
    return total && { total, salesmen: salesmen.filter(hasWorked) };
  },
};

/** A salesman's figures are those of the team, with a word before their names: `SalesmanReceiptValue`. */
const ownFigures = (rows: unknown): object[] =>
  (Array.isArray(rows) ? rows : []).map((row: object | null) =>
    Object.fromEntries(
      Object.entries(row ?? {}).map(([name, value]) => [name.replace(/^Salesman/, ''), value]),
    ),
  );

/** Documents without a value are no work. */
const hasWorked = (one: SalesmanWork): boolean =>
  [
    one.InvoiceValueWithoutTax,
    one.ReturnValueWithoutTax,
    one.ReceiptValue,
    one.NetSalesValueWithoutTax,
    one.SalesDropSizeValue,
    one.ReturnDropSizeValue,
  ].some((value) => value > 0);

class WorkController extends DashboardController<TeamWork> {
  readonly question = teamWork;
  /**
   * `override` makes the compiler check that the base class still has these two members, so
   * renaming one there cannot silently leave this screen with the default.
   */
  override readonly days = 'period';
  override readonly remembersOwners = true;
}

function workView(screen: WorkController, { salesmen, total }: TeamWork): TemplateResult {
  const { core, utils } = screen;
  // Rows of salesmen are written with the decimals of the total as well, so the amounts of a
  // column have the same precision.
  const amount = (value: number, unit?: string) => utils.number(value, total.NumberOfFractionDigits, unit);
  // Shown unless told otherwise: invoices and returns leave `isShown` at 1, receipts pass the
  // switch of the company. The matching amounts further down repeat the count in their `label`.
  const count = (
    name: Text,
    of: 'InvoiceCount' | 'ReturnCount' | 'ReceiptCount',
    isShown = 1,
  ): Column<WorkSummary> => ({ name, cell: (work) => utils.number(work[of], 0), isShown, isInTable: true });
  // Columns are typed for `WorkSummary`, the part that the total and a salesman share, so a cell
  // that reads `OwnerDesc` would not compile. The `Show…` switches are read from the total: a
  // column is there for everybody or for nobody. The currency setting steps in only where
  // `CurrencySymbol` is null or undefined, not where it is an empty text.
  return figureRows<SalesmanWork, WorkSummary>(screen, {
    total,
    unit: total.CurrencySymbol ?? core.getSetting('CurrencySymbol'),
    rows: salesmen,
    id: ({ OwnerID }) => OwnerID,
    named: 'OwnerDesc',
    pictures: PictureOf.salesman,
    columns: [
      {
        name: words.net,
        cell: (work, unit) => amount(work.NetSalesValueWithoutTax, unit),
        isShown: total.ShowNetSales,
      },
      count(words.invoices, 'InvoiceCount'),
      {
        name: words.invoiced,
        label: (work) => screen.text(documentCounts.invoices, work.InvoiceCount),
        cell: (work, unit) => amount(work.InvoiceValueWithoutTax, unit),
      },
      count(words.returns, 'ReturnCount'),
      {
        name: words.returned,
        label: (work) => screen.text(documentCounts.returns, work.ReturnCount),
        // Takes no `unit`, unlike net sales and invoiced, so the amount is written without the
        // currency.
        cell: (work) => amount(work.ReturnValueWithoutTax),
      },
      {
        name: words.returnRate,
        cell: (work) => rate(screen, work.ReturnRate),
        isShown: total.ShowReturnRate,
      },
      count(words.receipts, 'ReceiptCount', total.ShowReceiptPart),
      {
        name: words.collected,
        label: (work) => screen.text(documentCounts.receipts, work.ReceiptCount),
        cell: (work) => amount(work.ReceiptValue),
        isShown: total.ShowReceiptPart,
      },
      {
        name: words.perBuyer,
        cell: (work) => amount(work.SalesDropSizeValue),
        isShown: total.ShowSalesDropSize,
      },
      {
        name: words.perReturner,
        cell: (work) => amount(work.ReturnDropSizeValue),
        isShown: total.ShowReturnDropSize,
      },
    ],
    // With how many documents it was done: the value alone does not tell how busy he was.
    more: (work) => screen.text(words.documents, work.NetSalesVoucherCount + work.ReceiptCount),
  });
}

declare global {
  interface Screens {
    'supervisor-worksummarydetails': WorkController;
  }
}

export default screen({
  type: 'worksummarydetails',
  controller: WorkController,
  view: (screen) => dashboard(screen, (work) => workView(screen, work)),
  titlebar: { title: words.title, option2: 'titlebarSearch' },
});
