/** What her team has sold this year: all of it, and month by month. */
import { html, type TemplateResult } from 'lit';
import { sumOf } from '../../base/arrays.ts';
import { texts } from '../../base/translations.ts';
import { type YearSales, yearSales } from '../../core/product/teamFigures.ts';
import { screen } from '../../core/screens/screen.ts';
import { exact } from '../../core/utils/numbers.ts';
import { chart } from '../../kit/chart.ts';
import { DashboardController } from './DashboardController.ts';
import { dashboard } from './dashboardView.ts';

const words = texts({
  title: ['Sales of the year', 'مبيعات السنة', "Ventes de l'année"],
  ofYear: ['Net sales {0}', 'صافي مبيعات {0}', 'Ventes nettes {0}'],
});

class YearController extends DashboardController<YearSales> {
  readonly question = yearSales;
}

function yearView(screen: YearController, { decimals, months, year }: YearSales): TemplateResult {
  const { core, utils } = screen;
  // The total is added up from the same months that the chart draws, so the figure above the bars
  // always agrees with them.
  const sold = exact(sumOf(months, ({ value }) => value));
  // `month` counts from 1 but the names of the months are looked up from 0, so January is asked
  // for as 1 - 1 = 0. A bar gets the bare `value` to be drawn by, and a `text` with the same
  // `decimals` as the total.
  return html`<section class="pack">
    <div class="figure hero"><span>${screen.text(words.ofYear, year)}</span>${utils.number(sold, decimals, core.getSetting('CurrencySymbol'))}</div>
    ${chart({
      type: 'bar2d',
      height: 'auto',
      dataSource: {
        data: months.map(({ month, value }) => ({
          label: utils.getMonthDescriptionTranslations(core.LangTag, month - 1),
          value,
          text: utils.numberText(value, decimals),
        })),
      },
    })}
  </section>`;
}

/**
 * TypeScript merges this into the global `Screens`; nothing of it exists at run time. Its type has
 * to stay the controller given to `screen` below.
 */
declare global {
  interface Screens {
    'supervisor-teamytdsales': YearController;
  }
}

export default screen({
  type: 'teamytdsales',
  controller: YearController,
  view: (screen) => dashboard(screen, (year) => yearView(screen, year)),
  titlebar: { title: words.title },
});
