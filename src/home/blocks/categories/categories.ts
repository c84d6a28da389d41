/** What her team sells most. */
import { html } from 'lit';
import { texts } from '../../../base/translations.ts';
import { salesByCategory } from '../../../core/product/teamFigures.ts';
import { SmartKpiNumber } from '../../../data/tables/dashboard.ts';
import { chart } from '../../../kit/chart.ts';
import { num } from '../../../kit/number.ts';
import { ofDay, teamBlock } from '../teamBlock.ts';

const words = texts({
  title: ['Sales by category', 'المبيعات حسب الفئة', 'Ventes par catégorie'],
  most: ['{0}, most sold', '{0}، الأكثر مبيعًا', '{0}, la plus vendue'],
});

/**
 * The team block asks the question and hands the categories to both `line` and `view`. The line
 * names the strongest category, the view compares those that have sold something.
 */
export default teamBlock({
  name: 'categories',
  kpi: SmartKpiNumber.SalesByCategory,
  question: salesByCategory,
  title: (home) => home.text(words.title),
  line(home, categories, told) {
    // Needs at least one category, since `reduce` without a starting value throws on an empty
    // list. On a tie the earlier one stays: of 40, 40 and 20 the first 40 is named.
    const most = categories.reduce((one, other) =>
      other.ValuePercentage > one.ValuePercentage ? other : one,
    );
    return {
      lead: 'box',
      name: ofDay(home, home.text(words.most, home.lan(most, 'ItemCategoryDesc')), told),
      value: num(home.utils.numberText(most.ValuePercentage, 0), '%'),
    };
  },
  // Categories whose sales are zero or below, such as after returns, get no bar. `percentText` is
  // given a fraction, so a share of 25 goes in as 0.25.
  view: (home, categories) =>
    html`${chart({
      type: 'bar2d',
      height: 'auto',
      dataSource: {
        data: categories
          .filter(({ InvoiceValWithoutTax }) => InvoiceValWithoutTax > 0)
          .map((category) => ({
            label: home.lan(category, 'ItemCategoryDesc'),
            value: category.ValuePercentage,
            text: home.utils.percentText(category.ValuePercentage / 100),
          })),
      },
    })}`,
  details: ['SalesByCategoryDetails', 'supervisor-salesbycategorydetails'],
});
