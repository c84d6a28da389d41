/** Her salesmen, one line each, so that who lags and who waits is seen without a tap. At a desk they are a table. */
import { html, nothing, type TemplateResult } from 'lit';
import { texts } from '../../../base/translations.ts';
import {
  type SalesmanDay,
  type SalesmenStatus,
  salesmenStatus,
  tilesOf,
} from '../../../core/product/teamFigures.ts';
import { SmartKpiNumber } from '../../../data/tables/dashboard.ts';
import { icon } from '../../../kit/icon.ts';
import { list } from '../../../kit/list.ts';
import { num } from '../../../kit/number.ts';
import { scale } from '../../../kit/parts.ts';
import { age } from '../../../ui/figures/age.ts';
import { returnRate, salesmanTiles, tileNames } from '../../../ui/figures/salesmanTiles.ts';
import type { HomeController } from '../../HomeController.ts';
import { homeBlock } from '../HomeBlock.ts';
import { isKnown, ofDay, type Told, toSupervisor, whyNothing } from '../teamBlock.ts';

const words = texts({
  sales: ['Team sales', 'مبيعات الفريق', "Ventes de l'équipe"],
  returns: ['Returns', 'المرتجعات', 'Retours'],
  visited: ['Visited', 'تمت زيارتهم', 'Visités'],
  of: ['of {0}', 'من {0}', 'sur {0}'],
  visitedOf: ['{0} of {1} visited', 'تمت زيارة {0} من {1}', '{0} sur {1} visités'],
  /** Of his visits, beside their number. */
  last: ['Last {0}', 'آخرها {0}', 'Dernière {0}'],
  notYet: ['No visit yet', 'لا زيارة بعد', 'Aucune visite'],
  requests: [
    '{0|1 request|# requests}',
    '{0|طلب واحد|طلبان|# طلبات|# طلبًا|# طلب}',
    '{0|1 demande|# demandes}',
  ],
  salesman: ['Salesman', 'المندوب', 'Vendeur'],
  lastColumn: ['Last visit', 'آخر زيارة', 'Dernière visite'],
  waits: ['Waits for you', 'بانتظارك', 'Vous attend'],
  hide: ['Hide salesmen', 'إخفاء المندوبين', 'Replier'],
  show: ['Show salesmen', 'إظهار المندوبين', 'Vendeurs'],
  details: ['Details', 'التفاصيل', 'Détails'],
  visits: ['Visits', 'الزيارات', 'Visites'],
});

/** What she has chosen: the salesman whose figures are open, or that she sees none. */
const CHOICE = 'team';
/**
 * It shares one place with the OwnerID of the open salesman, so the two exclude each other: hiding
 * the list also forgets who was open. An OwnerID is a number, so its text can't be taken for this
 * word.
 */
const HIDDEN = 'hidden';

/**
 * Both kinds of request count alike: 1 for a card and 2 for a load make "3 requests". At 0 the row
 * tells of his last visit instead, and the table leaves the cell empty.
 */
const asksOf = (day: SalesmanDay): number => day.AccessCardRequestCount + day.AutoLoadRequestCount;

const asks = (home: HomeController, day: SalesmanDay): TemplateResult =>
  html`<span class="state warn">${icon('key')}${home.text(words.requests, asksOf(day))}</span>`;

const timeOf = ({ utils }: HomeController, moment: string | null) => utils.toLocalizationString(moment, true);

const currency = ({ core }: HomeController) => core.getSetting('CurrencySymbol');

/**
 * One button with his day in short, and under it his tiles while he is the chosen one. What the
 * company doesn't want shown is left out by the flags in shows, here as well as in the tiles.
 */
function salesmanRow(home: HomeController, day: SalesmanDay, { shows }: SalesmenStatus): TemplateResult {
  const { ActualPlannedCustomersCount: visited, NumberOfFractionDigits: decimals } = day;
  const { LastVisitDate, PlannedCustomerCount: planned } = day;
  // The choice is cut from the key of a button and is therefore text. Compared with the bare
  // number, '106' would never equal 106 and no row would open.
  const isOpen = home.choices.get(CHOICE) === String(day.OwnerID);
  const name = home.lan(day, 'OwnerDesc');
  const visits = home.text(words.visitedOf, visited, planned);
  return html`
    <button class="row" key=${`Salesman_${day.OwnerID}`} aria-expanded=${isOpen}>
      <span class="name">${name}</span>
      ${shows.ShowSales ? html`<b class="end">${home.utils.number(day.InvoiceTotalVal, decimals, currency(home))}</b>` : nothing}
      <span class="meta">
        ${shows.ShowActualPlanned ? html`${scale(visits, day.CoveragePercent, { isSaid: true })}<span>${visits}</span>` : nothing}
        ${
          asksOf(day) > 0
            ? asks(home, day)
            : html`<span>${LastVisitDate ? home.text(words.last, timeOf(home, LastVisitDate)) : home.text(words.notYet)}</span>`
        }
      </span>
    </button>
    ${
      isOpen
        ? html`<div class="pack">
            ${salesmanTiles(home, tilesOf(day, shows), decimals)}
            <div class="chips"><button class="chip" key=${`Visits_${day.OwnerID}`}>${home.text(words.visits)}</button></div>
          </div>`
        : nothing
    }`;
}

/** As many columns as the company wants to be seen. */
function salesmenTable(home: HomeController, { salesmen, shows }: SalesmenStatus): TemplateResult {
  // The table has no keys of its own. A salesman opened in the list changes nothing here; of the
  // choices, HIDDEN alone matters, and the view heeds it before it gets this far.
  const { utils } = home;
  const amount = (value: number, day: SalesmanDay) => utils.number(value, day.NumberOfFractionDigits);
  // The currency stands in the heading, which is why amount leaves it out of the cells. The field
  // is an index into tileNames, so a change of order there would put wrong headings over these
  // columns.
  const inCurrency = (field: number) => html`${home.text(tileNames[field]!)} ${currency(home)}`;
  // Flag, heading and cell of a column stay together, so that a column comes or goes as a whole.
  // Name, last visit and waiting requests are always there. The number of planned customers has a
  // column of its own only while the one of visited customers is off, since that one tells it too:
  // "5 of 8".
  const columns: [isShown: unknown, name: unknown, cell: (day: SalesmanDay) => unknown][] = [
    [true, home.text(words.salesman), (day) => home.lan(day, 'OwnerDesc')],
    [shows.ShowSales, inCurrency(0), (day) => html`<b>${amount(day.InvoiceTotalVal, day)}</b>`],
    [shows.ShowReturn, inCurrency(1), (day) => amount(day.ReturnTotalVal, day)],
    [
      shows.ShowReturnRate,
      home.text(tileNames[2]),
      (day) => returnRate(home, day.ReturnPercent, day.ReturnColore),
    ],
    [
      shows.ShowPlanned && !shows.ShowActualPlanned,
      home.text(tileNames[3]),
      (day) => day.PlannedCustomerCount,
    ],
    [
      shows.ShowActualPlanned,
      home.text(tileNames[4]),
      (day) =>
        html`${scale(home.text(tileNames[4]), day.CoveragePercent)}${day.ActualPlannedCustomersCount} ${home.text(words.of, day.PlannedCustomerCount)}`,
    ],
    [shows.ShowProductiveCalls, home.text(tileNames[5]), (day) => day.NumberOfProductiveCustomer],
    [true, home.text(words.lastColumn), (day) => timeOf(home, day.LastVisitDate)],
    [true, home.text(words.waits), (day) => (asksOf(day) > 0 ? asks(home, day) : nothing)],
  ];
  // Head and body both go through this filtered list, which keeps each cell under its own heading.
  const shown = columns.filter(([isShown]) => isShown);
  return html`<table class="table">
    <thead><tr>${shown.map(([, name]) => html`<th scope="col">${name}</th>`)}</tr></thead>
    <tbody>${salesmen.map((day) => html`<tr>${shown.map(([, , cell]) => html`<td>${cell(day)}</td>`)}</tr>`)}</tbody>
  </table>`;
}

/** A company may want hundreds of them to be seen. */
const salesmenOf = (home: HomeController, status: SalesmenStatus): unknown =>
  home.core.deviceType === 'Desktop'
    ? salesmenTable(home, status)
    : list({
        rows: status.salesmen,
        key: ({ OwnerID }) => OwnerID,
        row: (day) => salesmanRow(home, day, status),
      });

/** The figures of all of them, of which only a desk has room for more than the first. */
function heads(home: HomeController, { shows, team }: SalesmenStatus, name: string): TemplateResult {
  // The totals come ready in team, which has the same fields as the day of a salesman. They are
  // not added up from the rows here.
  const { ActualPlannedCustomersCount: visited, NumberOfFractionDigits: decimals } = team;
  const { utils } = home;
  const figure = (title: string, value: unknown, isFirst = false) =>
    html`<div class="figure ${isFirst ? 'hero' : ''}"><span>${title}</span>${value}</div>`;
  return html`${figure(name, utils.number(team.InvoiceTotalVal, decimals, currency(home)), true)}
    ${
      home.core.deviceType !== 'Desktop'
        ? nothing
        : html`${shows.ShowReturnRate ? figure(home.text(words.returns), num(utils.numberText(team.ReturnPercent, 1), '%')) : nothing}
          ${shows.ShowActualPlanned ? figure(home.text(words.visited), utils.number(visited, 0, home.text(words.of, utils.numberText(team.PlannedCustomerCount, 0)))) : nothing}`
    }`;
}

/**
 * The told answer goes through read into the view unchanged, while toSupervisor adds for whom the
 * block is, when its answer is old and how to ask again. The name has to be the one that the view
 * looks up in home.blocks.asking, or the key of its age would not know that a question is on its
 * way.
 */
export default homeBlock<{ told: Told<SalesmenStatus> }, Told<SalesmenStatus>>({
  name: 'team',
  kpi: SmartKpiNumber.SalesmenStatus,
  isWide: true,
  ...toSupervisor(salesmenStatus),
  read: (_, __, told) => ({ told }),
  // There are three cases. Never told: she is asked to refresh. Told without figures: "Nothing
  // yet". With figures: the totals, the keys and, unless hidden, the salesmen.
  view(home, { told }) {
    const isHidden = home.choices.get(CHOICE) === HIDDEN;
    const name = home.text(words.sales);
    const keys = html`
      <button class="chip" key="showSalesmenDetails">${home.text(words.details)}</button>
      <button class="chip" key="ListExpand" aria-expanded=${!isHidden}>${home.text(isHidden ? words.show : words.hide)}</button>`;
    // The key that asks again is there in all cases, because without an answer it is her way to
    // get one. The other keys need figures.
    return html`<section class="pack"><div class="sum">
        ${
          isKnown(told)
            ? heads(home, told.figures, ofDay(home, name, told))
            : html`<div class="figure"><span>${name}</span><b>${whyNothing(home, told)}</b></div>`
        }
        <div class="chips">
          ${age(home, 'Refresh', told?.toldAt, home.blocks.asking.has('team'))}${isKnown(told) ? keys : nothing}
        </div>
      </div></section>
      ${isKnown(told) && !isHidden ? salesmenOf(home, told.figures) : nothing}`;
  },
  keys: {
    // All rows share this handler, and the salesman is what follows the prefix: 'Salesman_106'
    // gives '106'. It stays text, as the row expects it.
    Salesman: (home, _, { key }) => choose(home, key.slice('Salesman_'.length)),
    // Here the screen gets a number: 'Visits_106' becomes 106.
    Visits: ({ core }, _, { key }) =>
      core.addPanel('supervisor-salesmenstatusdetails', { OwnerID: Number(key.slice('Visits_'.length)) }),
    // From an open salesman the first tap hides the list, and the second shows it again with
    // nobody open.
    ListExpand: (home) => choose(home, HIDDEN),
    showSalesmenDetails: ({ core }) => core.addPanel('supervisor-salesmenstatusdetails'),
  },
});

/** The same choice again takes it back. */
function choose(home: HomeController, choice: string): Promise<void> {
  // With 106 open, a tap on 107 replaces him, so two are never open at once; a second tap on 107
  // deletes the choice. Either way home is refreshed afterwards to show it.
  if (home.choices.get(CHOICE) === choice) home.choices.delete(CHOICE);
  else home.choices.set(CHOICE, choice);
  return home.refreshHome();
}
