/** What her team has sold this year, month by month. She may look at some of her salesmen alone. */
import { html, nothing } from 'lit';
import { sumOf } from '../../../base/arrays.ts';
import { texts } from '../../../base/translations.ts';
import { askTeam, readTeam } from '../../../core/product/askTeam.ts';
import { yearSales } from '../../../core/product/teamFigures.ts';
import { SmartKpiNumber } from '../../../data/tables/dashboard.ts';
import { icon } from '../../../kit/icon.ts';
import { askWhose } from '../../../ui/dynamic-filter/askWhose.ts';
import { monthBars } from '../../../ui/figures/monthBars.ts';
import type { HomeController } from '../../HomeController.ts';
import { type Told, teamBlock } from '../teamBlock.ts';

const words = texts({
  title: ['Sales of the year', 'مبيعات السنة', "Ventes de l'année"],
  ofYear: ['Sales {0}', 'مبيعات {0}', 'Ventes {0}'],
  chosen: [
    '{0|1 salesman|# salesmen}',
    '{0|مندوب واحد|مندوبان|# مندوبين|# مندوبًا|# مندوب}',
    '{0|1 vendeur|# vendeurs}',
  ],
  months: ['Month by month', 'شهرًا بشهر', 'Mois par mois'],
  salesmen: ['Salesmen', 'المندوبون', 'Vendeurs'],
  exactly: ['Exact amounts', 'المبالغ كاملة', 'Montants exacts'],
});

/** The choice of seeing each month's amount, in place of bars in thousands. */
const CHOICE = 'teamyear';

export default teamBlock({
  name: 'teamyear',
  kpi: SmartKpiNumber.SalesYTD,
  question: yearSales,
  title: (home) => home.text(words.title),
  // teamBlock lays this over its defaults, so "Sales 2026" takes the place of the general title as
  // soon as there are figures. No owners means that nobody was singled out, and then no number of
  // salesmen is told.
  line(home, { decimals, months, year }, { owners }) {
    const sold = sumOf(months, ({ value }) => value);
    return {
      name: home.text(words.ofYear, year),
      value: home.utils.number(sold, decimals, home.core.getSetting('CurrencySymbol')),
      more: owners.length > 0 ? home.text(words.chosen, owners.length) : nothing,
    };
  },
  view(home, { decimals, months }) {
    // A single month would repeat the sum that the line tells already. The chips leave out the key
    // for exact amounts in the same case.
    if (months.length === 1) return html``;
    if (!home.choices.has(CHOICE)) return monthBars(home, home.text(words.months), months);
    const { core, utils } = home;
    // Months count from 1 in the figures but from 0 in the function that names them: January is 1
    // here and 0 there.
    return html`<dl class="facts">${months.map(
      ({ month, value }) => html`<div>
        <dt>${utils.getMonthDescriptionTranslations(core.LangTag, month - 1)}</dt>
        <dd>${utils.number(value, decimals, core.getSetting('CurrencySymbol'))}</dd>
      </div>`,
    )}</dl>`;
  },
  chips: (home, { figures, owners }) => html`
    <button class="chip" key="FilterYTD" aria-pressed=${owners.length > 0}>${icon('filter')}${home.text(words.salesmen)}</button>
    ${
      figures.months.length > 1
        ? html`<button class="chip" key="NetSales" aria-pressed=${home.choices.has(CHOICE)}>${home.text(words.exactly)}</button>`
        : nothing
    }`,
  details: ['YTDDetails', 'supervisor-teamytdsales'],
  keys: {
    FilterYTD: (home, { told }) => chooseSalesmen(home, told),
    NetSales(home) {
      // delete tells whether the choice was there, so one line switches both ways. What counts is
      // that the choice exists; its value is not looked at.
      if (!home.choices.delete(CHOICE)) home.choices.set(CHOICE, 'exactly');
      return home.refreshHome();
    },
  },
});

async function chooseSalesmen(home: HomeController, told: Told<unknown>): Promise<void> {
  const { app } = home;
  // An empty list stands for the whole team. It is passed on as undefined, so that it isn't taken
  // for a choice of nobody.
  const before = told?.owners.length ? told.owners : undefined;
  const whose = await askWhose(app, { salesmen: await readTeam(app) }, { owners: before });
  // Without a choice nothing is asked, and the present answer stays.
  if (!whose) return;
  // An earlier question may be on its way, for others.
  await home.blocks.ask(home.blocks.asking.has('teamyear') ? 'FilterYTD' : 'teamyear', () =>
    askTeam(app, yearSales, { owners: whose.owners ?? [] }, { silent: true }),
  );
}
