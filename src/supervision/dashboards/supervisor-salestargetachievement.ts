/** How far her team has come towards its target of the month: all of it, then each category of goods or each salesman. */
import { html, nothing, type TemplateResult } from 'lit';
import { toTolkaDate } from '../../base/dates.ts';
import { texts } from '../../base/translations.ts';
import type { Salesman } from '../../core/product/askTeam.ts';
import {
  type Goods,
  type SalesTarget,
  salesTarget,
  type TargetSales,
} from '../../core/product/teamFigures.ts';
import { screen } from '../../core/screens/screen.ts';
import { cutDecimals } from '../../core/utils/numbers.ts';
import { categoryPictures, PictureOf } from '../../core/utils/recordPictures.ts';
import { num } from '../../kit/number.ts';
import { fact, tabs } from '../../kit/parts.ts';
import { returnRate } from '../../ui/figures/salesmanTiles.ts';
import { targetGauge, targetPace, targetScale } from '../../ui/figures/targetGauge.ts';
import { DashboardController } from './DashboardController.ts';
import { type Column, dashboard, figureRows } from './dashboardView.ts';

/**
 * `categories` and `salesmen` must keep the names of the two lists, since `targetView` reads
 * `words[key]` with them.
 */
const words = texts({
  title: ['Monthly target', 'هدف الشهر', 'Objectif du mois'],
  ofMonth: ['Target of {0}', 'هدف {0}', 'Objectif de {0}'],
  soldIn: ['Sold in {0}', 'مبيعات {0}', 'Vendu en {0}'],
  target: ['Target', 'الهدف', 'Objectif'],
  reached: ['Reached', 'المحقق', 'Atteint'],
  sold: ['Sold', 'المبيعات', 'Vendu'],
  due: ['Due by today', 'المستحق حتى اليوم', 'Prévu à ce jour'],
  monthGone: ['Month gone', 'ما مضى من الشهر', 'Mois écoulé'],
  daily: ['Salesman a day', 'معدل المندوب يوميًا', 'Par vendeur et par jour'],
  returns: ['Returns', 'المرتجعات', 'Retours'],
  returnRate: ['Return rate', 'نسبة المرتجعات', 'Taux de retour'],
  noTarget: ['No target', 'لا يوجد هدف', "Pas d'objectif"],
  listed: ['Shown', 'المعروض', 'Affichage'],
  categories: ['Categories', 'الفئات', 'Catégories'],
  salesmen: ['Salesmen', 'المندوبون', 'Vendeurs'],
});

/**
 * Unlike a screen with pages, this one has a single view: `listed` says which of the two lists
 * stands under the figures of the month.
 */
class TargetController extends DashboardController<SalesTarget> {
  readonly question = salesTarget;
  override readonly remembersOwners = true;
  listed: 'categories' | 'salesmen' = 'categories';
  /**
   * These names are the keys of the tabs in `targetView`, so a tap on a tab arrives here under the
   * name of its list.
   */
  override readonly keys = {
    categories: () => this.#list('categories'),
    salesmen: () => this.#list('salesmen'),
  };

  /**
   * What was open belongs to the list that is left, and an id of a category could equal that of a
   * salesman. A tap on the tab already on clears it as well.
   */
  #list(listed: this['listed']): void {
    this.listed = listed;
    this.open.clear();
  }

  /**
   * From `allCategories` and not from the `categories` that are listed, and an empty list as long
   * as there are no figures.
   */
  override get categories() {
    return this.told?.figures?.allCategories ?? [];
  }
}

type Screen = TargetController;

/**
 * Called in two steps: first with the screen, the month and perhaps a unit, then with each value.
 * `monthView` passes the currency, while `partsOf` leaves it out, so the amounts in the rows stand
 * without it.
 */
const amountOf =
  ({ utils }: Screen, { decimals }: SalesTarget, unit?: string) =>
  (value: number) =>
    utils.number(value, decimals, unit);

/** How much of a target it is, here with the decimals that the company wants. */
const reachedOf = ({ utils }: Screen, { decimals }: SalesTarget, { percent }: TargetSales): TemplateResult =>
  utils.number(cutDecimals(percent, decimals), decimals, '%');

function targetView(screen: Screen, month: SalesTarget): TemplateResult {
  const { listed, searchText } = screen;
  // `as const` keeps the two keys as exact names, without which `words[key]` would not pass the
  // type check.
  const choices = (['categories', 'salesmen'] as const).map((key) => ({
    key,
    text: screen.text(words[key]),
  }));
  // During a search the figures of the month make room, but the tabs stay, so she can search the
  // other list too. Both lists take their columns from `partsOf` and differ in rows, id, name and
  // pictures.
  return html`${searchText ? nothing : monthView(screen, month)}
    ${tabs(screen.text(words.listed), listed, choices)}
    ${
      listed === 'categories'
        ? figureRows<Goods & TargetSales, TargetSales>(screen, {
            ...partsOf(screen, month),
            rows: month.categories,
            id: ({ CategoryID }) => CategoryID,
            named: 'CategoryDesc',
            pictures: categoryPictures(screen),
          })
        : figureRows<Salesman & TargetSales, TargetSales>(screen, {
            ...partsOf(screen, month),
            rows: month.salesmen,
            id: ({ OwnerID }) => OwnerID,
            named: 'OwnerDesc',
            pictures: PictureOf.salesman,
          })
    }`;
}

function monthView(screen: Screen, month: SalesTarget): TemplateResult {
  const { core, told, utils } = screen;
  const amount = amountOf(screen, month, core.getSetting('CurrencySymbol'));
  // No gauge means that there is no target to measure against. The large figure is then the amount
  // sold instead of a percentage, and the amount due is left out.
  const gauge = targetGauge(month);
  // The month is read from `told.to` and not from the clock of the device, so the name fits the
  // figures shown. The `!` relies on a date being there. `getMonth` counts from 0, so March is 2.
  const name = utils.getMonthDescriptionTranslations(core.LangTag, toTolkaDate(told?.to)!.getMonth());
  const rate = returnRate(screen, month.returnRate, month.returnColour);
  return html`<section class="pack">
    ${
      gauge
        ? html`<div class="figure hero"><span>${screen.text(words.ofMonth, name)}</span>${reachedOf(screen, month, month)}</div>
          ${targetScale(screen, screen.text(words.sold), gauge, amount)}`
        : html`<div class="figure hero"><span>${screen.text(words.soldIn, name)}</span>${amount(month.reached)}</div>`
    }
    <dl class="facts">
      ${gauge ? fact(screen.text(words.due), amount(month.due)) : nothing}
      ${fact(screen.text(words.monthGone), num(month.monthGone, '%'))}
      ${fact(screen.text(words.daily), amount(month.daily))}
      ${fact(html`${screen.text(words.returns)} <small>${rate}</small>`, amount(month.returns))}
    </dl>
  </section>`;
}

/** What is told of each category and of each salesman. */
function partsOf(screen: Screen, month: SalesTarget) {
  // One set of columns for categories and salesmen alike, possible because it reads nothing but
  // the fields of `TargetSales`.
  const amount = amountOf(screen, month);
  const columns: Column<TargetSales>[] = [
    {
      name: words.reached,
      // A percentage if there is a target, otherwise the amount sold, so this column can hold both
      // kinds of figure.
      cell(sales) {
        return targetGauge(sales) ? reachedOf(screen, month, sales) : amount(sales.reached);
      },
    },
    { name: words.sold, cell: ({ reached }) => amount(reached) },
    { name: words.target, cell: ({ target }) => amount(target) },
    { name: words.due, cell: ({ due }) => amount(due) },
    { name: words.daily, cell: ({ daily }) => amount(daily) },
    { name: words.returns, cell: ({ returns }) => amount(returns) },
    { name: words.returnRate, cell: (sales) => returnRate(screen, sales.returnRate, sales.returnColour) },
  ];
  return {
    columns,
    gauge: targetGauge,
    // Under the name goes the pace towards the target, or the words for no target, by the same
    // test as in the column `reached`.
    more(sales: TargetSales) {
      const gauge = targetGauge(sales);
      return gauge ? targetPace(screen, gauge, amount) : screen.text(words.noTarget);
    },
  };
}

declare global {
  interface Screens {
    'supervisor-salestargetachievement': TargetController;
  }
}

export default screen({
  type: 'salestargetachievement',
  controller: TargetController,
  // The month is handed on whole, as the head and the rows both take their decimals from it.
  view: (screen) => dashboard(screen, (month) => targetView(screen, month)),
  titlebar: { title: words.title, option2: 'titlebarSearch' },
});
