/** How a day of her salesmen goes, or has gone: each of them, then whom he has visited, then the customer. */
import { html, nothing, type TemplateResult } from 'lit';
import { namesFrom, namesOf } from '../../base/names.ts';
import { type Text, texts } from '../../base/translations.ts';
import type { About } from '../../core/product/askTeam.ts';
import { readDashboard } from '../../core/product/customerDashboard.ts';
import { type DayFigures, type ShownFigures, teamDay, tilesOf } from '../../core/product/teamFigures.ts';
import { screen } from '../../core/screens/screen.ts';
import { cutDecimals } from '../../core/utils/numbers.ts';
import { PictureOf } from '../../core/utils/recordPictures.ts';
import { asJoined } from '../../data/sync/asRows.ts';
import { bfrdCustomer } from '../../data/tables/customers.ts';
import { blank } from '../../kit/parts.ts';
import { searchBy } from '../../kit/search.ts';
import { duration } from '../../ui/figures/duration.ts';
import { returnRate, salesmanTiles, tileNames, tileValue } from '../../ui/figures/salesmanTiles.ts';
import { DashboardController } from './DashboardController.ts';
import { awaited, type Column, dashboard, figureRows, periodText } from './dashboardView.ts';
import { minutesOf, type TeamVisits, teamVisits, type Visit, type VisitingSalesman } from './teamVisits.ts';

/**
 * `{0}` is the place of a value that `visitLine` passes to `screen.text`: the time of arrival for
 * `since`, the returned amount for `returned`.
 */
const words = texts({
  title: ['Day of the team', 'يوم الفريق', "Journée d'équipe"],
  came: ['Came', 'الوصول', 'Arrivée'],
  left: ['Left', 'المغادرة', 'Départ'],
  stayed: ['Stayed', 'المدة', 'Durée'],
  since: ['There since {0}', 'هناك منذ {0}', 'Sur place depuis {0}'],
  returned: ['Returns {0}', 'مرتجعات {0}', 'Retours {0}'],
  noVisits: ['No visit yet', 'لا زيارة بعد', 'Aucune visite'],
  untold: ['His visits are not here yet', 'زياراته ليست هنا بعد', 'Ses visites ne sont pas encore là'],
  untoldHint: [
    'They come when the company answers again.',
    'تصل عندما تجيب الشركة من جديد.',
    "Elles arrivent dès que l'entreprise répond.",
  ],
});

/**
 * An `OwnerID` is also the sign that the screen was opened from home: `isOfHome` and `asksFirst`
 * both go by it. 0 counts as none.
 */
interface Config {
  /** Whose visits are shown at once. */
  OwnerID?: number;
}

/**
 * Two ids lead through this screen: the `OwnerID` of the open row gives the salesman, and the
 * `place` of a visit gives the customer among that salesman's visits. Both are looked up in the
 * told figures at each use, not kept.
 */
class SalesmenStatusController extends DashboardController<TeamVisits, Config> {
  readonly question = teamVisits;
  override readonly days = 'one';
  override readonly narrowsHere = true;
  override readonly tellsMore = true;
  override readonly keys = {
    Visits: (id: string) => this.openVisits(Number(id)),
    Customer: (place: string) => this.openCustomer(Number(place)),
  };

  /**
   * `openVisits` finds the salesman in the figures that have been told, so it has to wait until
   * the base class has done its own start.
   */
  override async initPanel(): Promise<void> {
    await super.initPanel();
    if (this.config.OwnerID) this.openVisits(this.config.OwnerID);
  }

  /** At home she has tapped on his day of today, whichever she had chosen here. */
  override get asksFirst(): About {
    return this.config.OwnerID ? {} : super.asksFirst;
  }

  /** Home asks for another salesman while this is still open. */
  async refreshPanel(config: Config): Promise<void> {
    // The new config is set first, because `asksFirst` reads it. The page of the former salesman
    // is closed before the next one opens, and the question goes out last, so whatever is already
    // here can be seen meanwhile. A config without an `OwnerID` changes nothing.
    const { OwnerID } = config;
    if (!OwnerID) return;
    this.config = config;
    await this.closePage();
    this.openVisits(OwnerID);
    await this.ask(this.asksFirst);
  }

  /**
   * `refreshPanel` leaves out a config without an `OwnerID`, so it cannot turn this back to false.
   */
  override get isOfHome() {
    return Boolean(this.config.OwnerID);
  }

  /**
   * Opens nothing for a salesman who is not in the figures. The title is a function, so his name
   * and the period are read when it is called.
   */
  openVisits(id: number): void {
    const salesman = this.salesman(id);
    if (!salesman) return;
    this.openRow(id, () => ({ title: this.lan(salesman, 'OwnerDesc'), subtitle: periodText(this) }));
  }

  /**
   * Searches all the salesmen told of, also those outside her present choice. Without an id it is
   * the one whose page is open.
   */
  salesman(id = this.rowId): VisitingSalesman | undefined {
    return this.told?.figures?.salesmen.find(({ OwnerID }) => OwnerID === id);
  }

  /** The card that all customers have, with what the company knows of him now. */
  openCustomer(place: number): unknown {
    // By the place of the visit and not by the customer, so that two visits to the same customer
    // remain two rows with their own figures.
    const visit = this.salesman()?.visits.find((one) => one.place === place);
    if (!visit) return undefined;
    // The order of the spreads counts, as later ones win: the names from the visit stand in first,
    // the joined customer record overwrites what it has itself, and the id of the visit comes
    // last. If joining gives no record, the spread of undefined adds nothing and the names remain.
    const { customer, customerID } = visit;
    return this.core.addPanel('tolka-customerinfo', {
      customer: {
        ...namesFrom(visit, 'customerDesc', 'CustomerDesc'),
        ...asJoined([bfrdCustomer], [customer])[0],
        CustomerID: customerID,
      },
      dashboard: readDashboard(customer),
    });
  }
}

// The salesmen ----------------------------------------------------------------------------------------------------------

/** Whoever looks for a customer finds those who were there. */
const salesmanSearch = searchBy<VisitingSalesman>((salesman) => [
  ...namesOf(salesman, 'OwnerDesc'),
  ...salesman.visits.flatMap((visit) => namesOf(visit, 'customerDesc')),
]);

/** The figure of each tile, in the order of `tileNames`. */
const FLAGS = [
  'ShowSales',
  'ShowReturn',
  'ShowReturnRate',
  'ShowPlanned',
  'ShowActualPlanned',
  'ShowProductiveCalls',
] as const satisfies (keyof ShownFigures)[];

/** Of one of them or of all. At a desk the table tells the rest. */
function dayHead(screen: SalesmenStatusController, day: DayFigures, shows: ShownFigures): TemplateResult {
  // `day` may be one salesman or the sum that `teamDay` makes of several; both have the same
  // figures, so one head serves both pages.
  const { core, utils } = screen;
  const { InvoiceTotalVal, NumberOfFractionDigits: decimals } = day;
  const sold = utils.number(
    cutDecimals(InvoiceTotalVal, decimals),
    decimals,
    core.getSetting('CurrencySymbol'),
  );
  // At a desk the columns of the table already tell these figures, so the tiles appear there only
  // on the page of one salesman. `ShowSales` is set to 0 in a copy, because the sales stand above
  // the tiles as the large figure; `shows` itself is still needed unchanged for the columns.
  const hasTiles = core.deviceType !== 'Desktop' || screen.page?.name === 'row';
  return html`${shows.ShowSales ? html`<div class="figure hero"><span>${screen.text(tileNames[0])}</span>${sold}</div>` : nothing}
    ${hasTiles ? salesmanTiles(screen, tilesOf(day, { ...shows, ShowSales: 0 }), decimals) : nothing}`;
}

function salesmenView(screen: SalesmenStatusController, { salesmen, shows }: TeamVisits): TemplateResult {
  // The total is made from these rows, so it follows her choice of salesmen. If nobody is left,
  // the total row is left out.
  const rows = screen.chosenOf(salesmen, ({ OwnerID }) => OwnerID);
  const total = teamDay(rows);
  return figureRows<VisitingSalesman, DayFigures>(screen, {
    total: rows.length > 0 ? total : undefined,
    head: dayHead(screen, total, shows),
    rows,
    id: ({ OwnerID }) => OwnerID,
    named: 'OwnerDesc',
    search: salesmanSearch,
    pictures: PictureOf.salesman,
    opens: 'Visits',
    columns: FLAGS.map((flag, fieldID) => ({
      name: screen.text(tileNames[fieldID]!),
      isShown: shows[flag],
      // The place of a flag in `FLAGS` is at once the index into `tileNames` and the `fieldID` of
      // the tile. The third flag, `ShowReturnRate`, has 2, so it takes `tileNames[2]` and the tile
      // with `fieldID` 2. The tiles come in groups, hence `flat`; without a matching tile the cell
      // stays empty.
      cell(day) {
        const tile = tilesOf(day, shows)
          .flat()
          .find((one) => one.fieldID === fieldID);
        return tile && tileValue(screen, tile, day.NumberOfFractionDigits);
      },
    })),
    below: (day) => salesmanTiles(screen, tilesOf(day, shows), day.NumberOfFractionDigits),
  });
}

// The visits of one -----------------------------------------------------------------------------------------------------

const rateOf = (
  screen: SalesmenStatusController,
  { NumberOfFractionDigits, ReturnColore, ReturnPercent }: Visit,
) => returnRate(screen, cutDecimals(ReturnPercent, NumberOfFractionDigits), ReturnColore);

/**
 * Takes only the flags from the figures; the visits come from the salesman whose page is open.
 */
function visitsView(screen: SalesmenStatusController, { shows }: TeamVisits): TemplateResult {
  const { utils } = screen;
  const salesman = screen.salesman();
  // True also when the salesman himself is not found. A count of 5 with an empty list means that
  // visits exist but have not arrived: she sees the waiting view while the question runs, and the
  // offline hint afterwards. A count of 0 means no visit yet.
  if (!salesman?.visits.length) {
    // At home she was only told how many they are.
    if (salesman?.VisitedCustomerCount && screen.isAsking) return awaited(screen);
    return salesman?.VisitedCustomerCount
      ? blank('offline', screen.text(words.untold), screen.text(words.untoldHint))
      : blank('store', screen.text(words.noVisits));
  }
  const time = (moment: string | null) => (moment ? utils.toLocalizationString(moment, true) : '-');
  const amount = (value: number, { NumberOfFractionDigits: decimals }: Visit) =>
    utils.number(cutDecimals(value, decimals), decimals);
  // Undefined minutes give a dash, while 0 minutes are a real stay and are shown as a duration.
  const stay = (visit: Visit) => {
    const minutes = minutesOf(visit);
    return minutes === undefined ? '-' : duration(screen, minutes);
  };
  // The flags are numbers, and 0 hides the column.
  const column = (name: Text, isShown: number, cell: (visit: Visit) => unknown): Column<Visit> => ({
    name: screen.text(name),
    isShown,
    cell,
  });
  // The id of a row is the `place` of the visit, which is what `openCustomer` expects from the key
  // `Customer`.
  return html`${screen.searchText ? nothing : html`<div class="pack">${dayHead(screen, salesman, shows)}</div>`}
  ${figureRows(screen, {
    rows: salesman.visits,
    id: ({ place }) => place,
    named: 'customerDesc',
    opens: 'Customer',
    columns: [
      column(tileNames[0], shows.ShowSales, (visit) => amount(visit.InvoiceTotalVal, visit)),
      column(tileNames[1], shows.ShowReturn, (visit) => amount(visit.BadReturnTotalVal, visit)),
      column(tileNames[2], shows.ShowReturnRate, (visit) => rateOf(screen, visit)),
      column(words.came, shows.ShowEntry, (visit) => time(visit.customerVisitDate)),
      column(words.left, shows.ShowExit, (visit) => time(visit.customerExitDate)),
      column(words.stayed, shows.ShowDuration, stay),
    ],
    more: (visit) => visitLine(screen, visit, shows),
  })}`;
}

/** Under the customer's name: from when to when he was there, and what came back. */
function visitLine(
  screen: SalesmenStatusController,
  visit: Visit,
  { ShowDuration, ShowEntry, ShowExit, ShowReturn, ShowReturnRate }: ShownFigures,
): TemplateResult {
  const { utils } = screen;
  const { BadReturnTotalVal: back, customerExitDate, customerVisitDate } = visit;
  const { NumberOfFractionDigits: decimals } = visit;
  const time = (moment: string) => utils.toLocalizationString(moment, true);
  // Without the flag the minutes stay undefined, and the stay is then left out below just as it is
  // when it cannot be told.
  const minutes = ShowDuration ? minutesOf(visit) : undefined;
  // A hidden time becomes 0 and a missing one null; `filter(Boolean)` drops both before joining,
  // so neither a stray "0" nor a lone dash is printed. With both times there are two texts around
  // the dash, with one of them just that text.
  const times = [ShowEntry && customerVisitDate, ShowExit && customerExitDate].map((at) => at && time(at));
  // Looks at the exit itself and not at `ShowExit`: if the company hides exits, a visit that has
  // ended must not read as if he were still there.
  const isThere = ShowEntry && customerVisitDate && !customerExitDate;
  const stay = minutes === undefined ? nothing : html` · ${duration(screen, minutes)}`;
  return html`<span>
    ${isThere ? screen.text(words.since, time(customerVisitDate)) : times.filter(Boolean).join(' – ')}${stay}
    ${
      back > 0 && ShowReturn
        ? html`<br />${screen.text(words.returned, utils.numberText(cutDecimals(back, decimals), decimals))}
            ${ShowReturnRate ? rateOf(screen, visit) : nothing}`
        : nothing
    }</span>`;
}

declare global {
  interface Screens {
    'supervisor-salesmenstatusdetails': SalesmenStatusController;
  }
}

export default screen({
  type: 'salesmenstatusdetails',
  controller: SalesmenStatusController,
  // The same figures serve both pages, so opening or closing a row needs no other question here.
  view: (screen) =>
    dashboard(screen, (figures) =>
      screen.page?.name === 'row' ? visitsView(screen, figures) : salesmenView(screen, figures),
    ),
  titlebar: { title: words.title, option2: 'titlebarSearch' },
});
