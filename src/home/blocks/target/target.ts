/** How far her team has come towards its target of the month. */
import { html, nothing } from 'lit';
import { toTolkaDate } from '../../../base/dates.ts';
import { texts } from '../../../base/translations.ts';
import { type SalesTarget, salesTarget } from '../../../core/product/teamFigures.ts';
import { SmartKpiNumber } from '../../../data/tables/dashboard.ts';
import { num } from '../../../kit/number.ts';
import { fact, scale } from '../../../kit/parts.ts';
import { returnRate } from '../../../ui/figures/salesmanTiles.ts';
import { targetGauge, targetPace } from '../../../ui/figures/targetGauge.ts';
import type { HomeController } from '../../HomeController.ts';
import { teamBlock } from '../teamBlock.ts';

/**
 * `ofMonth` takes the name of the month and heads the closed line; `title` is used where no month
 * is named.
 */
const words = texts({
  title: ['Target of the month', 'هدف الشهر', 'Objectif du mois'],
  ofMonth: ['Target of {0}', 'هدف {0}', 'Objectif de {0}'],
  sold: ['Sold', 'المبيعات', 'Vendu'],
  target: ['Target', 'الهدف', 'Objectif'],
  average: ['Salesman a day', 'معدل المندوب يوميًا', 'Par vendeur et par jour'],
  returns: ['Returns', 'المرتجعات', 'Retours'],
});

/**
 * Takes the answer first, because its decimals hold for all the amounts in the block, and returns
 * the function that writes each of them with the currency.
 */
const amountOf =
  ({ core, utils }: HomeController, { decimals }: SalesTarget) =>
  (value: number) =>
    utils.number(value, decimals, core.getSetting('CurrencySymbol'));

/**
 * `salesTarget` is the question, and its answer reaches both `line` and `view` as `month`. Both
 * make the gauge from it anew and must cope without one.
 */
export default teamBlock({
  name: 'target',
  kpi: SmartKpiNumber.SalesTarget,
  question: salesTarget,
  title: (home) => home.text(words.title),
  // The month's name comes from the end of the asked period and not from the clock, so it fits the
  // figures shown. `getMonth` counts from 0, so an end in March passes 2.
  line(home, month, { to }) {
    // Without a gauge the line shows the amount sold in place of a percentage, and nothing of the
    // pace.
    const [amount, gauge] = [amountOf(home, month), targetGauge(month)];
    const { core, utils } = home;
    return {
      lead: 'award',
      name: home.text(
        words.ofMonth,
        utils.getMonthDescriptionTranslations(core.LangTag, toTolkaDate(to)!.getMonth()),
      ),
      value: gauge ? num(String(gauge.percent), '%') : amount(month.reached),
      more: gauge && targetPace(home, gauge, amount),
    };
  },
  // Sold, average and returns are shown in any case. The scale and the target's own row need the
  // gauge.
  view(home, month) {
    const [amount, gauge] = [amountOf(home, month), targetGauge(month)];
    // The rate stands small beside the label, since the row's value is the amount that came back.
    const rate = returnRate(home, month.returnRate, month.returnColour);
    return html`${gauge ? scale(home.text(words.title), gauge.percent, gauge) : nothing}
      <dl class="facts">
        ${fact(home.text(words.sold), amount(month.reached))}
        ${gauge ? fact(home.text(words.target), amount(month.target)) : nothing}
        ${fact(home.text(words.average), amount(month.daily))}
        ${fact(html`${home.text(words.returns)} <small>${rate}</small>`, amount(month.returns))}
      </dl>`;
  },
  details: ['Achievement', 'supervisor-salestargetachievement'],
});
