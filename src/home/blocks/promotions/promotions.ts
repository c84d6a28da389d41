/** How much of her team's sales was sold in promotions, and to whom. */
import { html, nothing } from 'lit';
import { texts } from '../../../base/translations.ts';
import { promotionsActivity } from '../../../core/product/teamFigures.ts';
import { SmartKpiNumber } from '../../../data/tables/dashboard.ts';
import { num } from '../../../kit/number.ts';
import { fact } from '../../../kit/parts.ts';
import { ofDay, teamBlock } from '../teamBlock.ts';

const words = texts({
  title: ['Sold in promotions', 'المبيعات ضمن العروض', 'Vendu en promotion'],
  promoted: ['Customers with a promotion', 'عملاء استفادوا من عرض', 'Clients avec une promotion'],
  visited: ['Visited customers', 'العملاء الذين تمت زيارتهم', 'Clients visités'],
  sold: ['Sold in promotions', 'المبيعات ضمن العروض', 'Vendu en promotion'],
  all: ['All sales', 'كل المبيعات', 'Toutes les ventes'],
  of: ['of {0}', 'من {0}', 'sur {0}'],
});

/**
 * `line` gives one percentage for the day, and `view` the sums and counts of customers.
 */
export default teamBlock({
  name: 'promotions',
  kpi: SmartKpiNumber.Promotions,
  question: promotionsActivity,
  title: (home) => home.text(words.title),
  // The percentage comes with the figures and is not worked out from the two totals in `view`. It
  // is shown without decimals.
  line: (home, day, told) => ({
    lead: 'discount',
    name: ofDay(home, home.text(words.title), told),
    value: num(home.utils.numberText(day.SoldPromotionsPercentage, 0), '%'),
  }),
  view(home, day) {
    // The number of decimals comes with the day's figures, but the currency symbol from the
    // settings.
    const money = (value: number) =>
      home.utils.number(value, day.NumberOfFractionDigits, home.core.getSetting('CurrencySymbol'));
    // Nothing is divided here, so a whole of 0 does no harm: the part is the number, and the whole
    // goes into the text after it.
    const share = (part: number, whole: number) =>
      home.utils.number(part, 0, home.text(words.of, home.utils.numberText(whole, 0)));
    // Visited customers are first the whole and then the part: with 12 promoted, 40 visited and 55
    // in all, it reads 12 of 40, then 40 of 55. The row of promoted customers depends on a flag in
    // the figures.
    return html`<dl class="facts">
      ${fact(home.text(words.sold), money(day.TodayPromotionsTotalSales))}
      ${fact(home.text(words.all), money(day.TodayTotalSales))}
      ${day.ShowCustomerBasePromoContribution ? fact(home.text(words.promoted), share(day.PromotedCustomersCount, day.VisitedCustomersCount)) : nothing}
      ${fact(home.text(words.visited), share(day.VisitedCustomersCount, day.AllCustomersCount))}
    </dl>`;
  },
  details: ['PromotionsDetails', 'supervisor-promotionactivitydetails'],
});
