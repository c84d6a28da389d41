/** What all her salesmen have sold, taken back and collected. */
import { html, nothing } from 'lit';
import { texts } from '../../../base/translations.ts';
import { type WorkSummary, workSummary } from '../../../core/product/teamFigures.ts';
import { SmartKpiNumber } from '../../../data/tables/dashboard.ts';
import { fact } from '../../../kit/parts.ts';
import { documentCounts } from '../../../ui/figures/documentCounts.ts';
import { rate } from '../../../ui/figures/rate.ts';
import type { HomeController } from '../../HomeController.ts';
import { ofDay, teamBlock } from '../teamBlock.ts';

const words = texts({
  title: ['Net sales', 'صافي المبيعات', 'Ventes nettes'],
  invoiced: ['Invoiced', 'الفواتير', 'Facturé'],
  returnRate: ['Return rate', 'نسبة المرتجعات', 'Taux de retour'],
  perBuyer: ['Sold to a customer', 'مبيعات العميل الواحد', 'Vendu par client'],
  perReturner: ['Returned by a customer', 'مرتجعات العميل الواحد', 'Rendu par client'],
});

/**
 * Takes home and the day's figures first and returns a formatter, so that the amounts of one line
 * or view share decimals and currency. The currency told with the figures wins; the setting stands
 * in only where that is null or undefined.
 */
const amountOf =
  ({ core, utils }: HomeController, day: WorkSummary) =>
  (value: number) =>
    utils.number(value, day.NumberOfFractionDigits, day.CurrencySymbol ?? core.getSetting('CurrencySymbol'));

export default teamBlock({
  name: 'work',
  kpi: SmartKpiNumber.WorkSummary,
  question: workSummary,
  title: (home) => home.text(words.title),
  // ShowNetSales switches the name and the value together, and the two must not drift apart:
  // without it the line says Invoiced and shows InvoiceValueWithoutTax. The title of the block
  // does not change with it.
  line(home, day, told) {
    const amount = amountOf(home, day);
    return {
      name: ofDay(home, home.text(day.ShowNetSales ? words.title : words.invoiced), told),
      value: amount(day.ShowNetSales ? day.NetSalesValueWithoutTax : day.InvoiceValueWithoutTax),
      closed: home.text(documentCounts.invoices, day.InvoiceCount),
    };
  },
  // Invoices and returns stand here whatever the flags say; the other four facts each need their
  // own flag. The value of returns is negated, so 250 is told as -250 beside what was invoiced.
  view(home, day) {
    const amount = amountOf(home, day);
    return html`<dl class="facts">
      ${fact(home.text(documentCounts.invoices, day.InvoiceCount), amount(day.InvoiceValueWithoutTax))}
      ${fact(home.text(documentCounts.returns, day.ReturnCount), amount(-day.ReturnValueWithoutTax))}
      ${day.ShowReturnRate ? fact(home.text(words.returnRate), rate(home, day.ReturnRate)) : nothing}
      ${day.ShowReceiptPart ? fact(home.text(documentCounts.receipts, day.ReceiptCount), amount(day.ReceiptValue)) : nothing}
      ${day.ShowSalesDropSize ? fact(home.text(words.perBuyer), amount(day.SalesDropSizeValue)) : nothing}
      ${day.ShowReturnDropSize ? fact(home.text(words.perReturner), amount(day.ReturnDropSizeValue)) : nothing}
    </dl>`;
  },
  details: ['WorkSummaryDetails', 'supervisor-worksummarydetails'],
});
