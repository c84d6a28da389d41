/** What her team has sold of each category, or each of her salesmen: side by side, then one by one with its items. */
import { html, nothing, type TemplateResult } from 'lit';
import { namesOf } from '../../base/names.ts';
import { type Text, texts } from '../../base/translations.ts';
import { screen } from '../../core/screens/screen.ts';
import { code } from '../../kit/number.ts';
import { blank, initials, tabs } from '../../kit/parts.ts';
import { isRightToLeft } from '../../kit/scroll.ts';
import { searchAhead, searchBy } from '../../kit/search.ts';
import { rate } from '../../ui/figures/rate.ts';
import { ListOrder } from '../../ui/pick-list/ListOrder.ts';
import { orderNames } from '../../ui/pick-list/orderNames.ts';
import {
  type CategorySales,
  categorySales,
  type Sales,
  type SalesRow,
  type SoldItem,
  totalOf,
  VIEWS,
  type View,
} from './categorySales.ts';
import { DashboardController } from './DashboardController.ts';
import { awaited, type Column, dashboard, figureRows, periodText } from './dashboardView.ts';

/**
 * Each entry holds the same text three times, in English, Arabic and French, in that order. The
 * entries `category` and `salesman` are named exactly as the views are, because `salesView` reads
 * `words[view]` for the tabs: a new view needs an entry of its own name here.
 */
const words = texts({
  title: ['Sales by category', 'المبيعات حسب الفئة', 'Ventes par catégorie'],
  net: ['Net sales', 'صافي المبيعات', 'Ventes nettes'],
  sales: ['Sales', 'المبيعات', 'Ventes'],
  returned: ['Return rate', 'نسبة المرتجعات', 'Taux de retour'],
  share: ['Share', 'الحصة', 'Part'],
  by: ['Sales by', 'المبيعات حسب', 'Ventes par'],
  category: ['Categories', 'الفئات', 'Catégories'],
  salesman: ['Salesmen', 'المندوبون', 'Vendeurs'],
  chart: ['Compared', 'مقارنة', 'Comparaison'],
  untold: ['Not told yet', 'لم يصل بعد', 'Pas encore reçu'],
  untoldHint: [
    'It comes when the company answers again.',
    'يصل عندما تجيب الشركة من جديد.',
    "Cela arrive dès que l'entreprise répond.",
  ],
});

/** The keys that turn to each view. */
const TURNS = { category: 'CategoryFilter', salesman: 'salesFilter' } as const;

/**
 * Numbers inside a text are compared as numbers, so "Item 2" comes before "Item 10", and case and
 * accents make no difference. Taking `compare` out on its own works because the getter of a
 * collator gives a bound function.
 */
const { compare } = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' });

/**
 * One search for two places: `#readItems` hands it the sorted items ahead of time, and `itemsView`
 * gives the same one to its rows. With a search of its own in either place, that work ahead would
 * be of no use.
 */
const itemSearch = searchBy<SoldItem>((item) => namesOf(item, 'Name'));

/**
 * Holds what the two views share: which of them is seen, the marked bar, the order of the items
 * and the sorted items themselves. A row's id means something only together with `by`, since
 * categories and salesmen are two lists.
 */
class CategorySalesController extends DashboardController<CategorySales> {
  readonly question = categorySales;
  override readonly days = 'period';
  override readonly narrowsHere = true;
  override readonly tellsMore = true;
  /**
   * A key such as `Bar_12`, which `bars` puts on its buttons, arrives here as its name and the
   * text "12", hence `Number`. `OrderBy` sorts again only if `ask` answers with something truthy;
   * otherwise the items stay as they are.
   */
  override readonly keys = {
    [TURNS.category]: () => this.turn('category'),
    [TURNS.salesman]: () => this.turn('salesman'),
    Bar: (id: string) => this.mark(Number(id)),
    Items: (id: string) => this.openItems(Number(id)),
    OrderBy: async (_: string, element?: HTMLElement) => {
      if (await this.order.ask(element)) this.#readItems();
    },
  };

  /**
   * Also the name of the property of the figures in which `row` looks, and the key into `TURNS`
   * and `words`.
   */
  by: View = 'category';
  /** The row of the bar that she has chosen. */
  marked: { record: SalesRow } | undefined;
  /**
   * The places in this list matter: `#readItems` reads `OrderID` as 0 for names upwards, 1 for
   * names downwards, 2 for numbers downwards and 3 for numbers upwards. Whoever moves an entry
   * must change the tests there too.
   */
  readonly order = new ListOrder(this, [
    orderNames.nameUp,
    orderNames.nameDown,
    orderNames.numberDown,
    orderNames.numberUp,
  ]);
  /** Of the row whose page is open. */
  items: readonly SoldItem[] = [];

  /** Of a category all of them have sold, whomever she has chosen. */
  override get shown() {
    return this.by === 'category' ? { ...super.shown, owners: undefined } : super.shown;
  }

  /** She wants to see those whom she has chosen. */
  override narrow(owners: readonly number[] | undefined): void {
    // Without owners the view stays as it is. An empty list is not the same as none: it is truthy
    // and turns to the salesmen as well.
    super.narrow(owners);
    if (owners) this.turn('salesman');
  }

  /**
   * The mark goes only when the view really changes, because its record belongs to the list that
   * is left. A tap on the tab that is already on keeps it.
   */
  turn(by: View): void {
    if (this.by !== by) this.marked = undefined;
    this.by = by;
  }

  /** What is seen now. */
  rowsOf({ category, salesman }: CategorySales): readonly SalesRow[] {
    // The figures of a category are those of the whole team and cannot be narrowed to some
    // salesmen, so the choice of owners applies to the salesmen alone.
    return this.by === 'category' ? category : this.chosenOf(salesman, ({ id }) => id);
  }

  /** The one whose items are seen, or another. */
  row(rowId = this.rowId): SalesRow | undefined {
    // Looks in the whole list of the present view, not just in the chosen rows, and gives
    // undefined as long as no figures have been told or the id is not among them.
    return this.told?.figures?.[this.by].find(({ id }) => id === rowId);
  }

  /**
   * An id that is not found takes the mark away. The record itself is kept, and `bars` compares it
   * by identity and not by its id, so a new object for the same category or salesman no longer
   * counts as marked there.
   */
  mark(id: number): void {
    const record = this.row(id);
    this.marked = record && { record };
  }

  /**
   * An id without a row opens nothing. The title is given as a function, so name and period are
   * read when it is called and can follow a change of language.
   */
  openItems(id: number): void {
    const row = this.row(id);
    if (!row) return;
    // Goes before `openRow`, since the items are sorted once the page is open and `#readItems`
    // takes the order from here. Each page thus starts with names upwards, whatever was chosen on
    // the last one.
    this.order.OrderID = 0;
    this.openRow(id, () => ({ title: this.lan(row, 'Name'), subtitle: periodText(this) }));
  }

  /** The page has been opened, or there are newer figures or names in another language. */
  override changeLanguage(): void {
    // The items are kept sorted by their names in one language, so another language may need
    // another order and not just other texts.
    super.changeLanguage();
    if (this.page?.name === 'row') this.#readItems();
  }

  /**
   * Fills `items` for the open row, or empties it if there are no figures. `map` makes a new array
   * before the sorting, so the list that `itemsOf` gives is not reordered. With `OrderID` 2 the
   * item numbers are compared and `way` is -1: 9 and 10 come out as 10, 9.
   */
  #readItems(): void {
    const { OrderID } = this.order;
    const items = this.told?.figures?.itemsOf(this.by, this.rowId) ?? [];
    const way = OrderID === 1 || OrderID === 2 ? -1 : 1;
    // Each name is looked up once, and not with each comparison.
    this.items = items
      .map((item) => ({ item, text: OrderID < 2 ? this.lan(item, 'Name') : item.ItemNumber }))
      .sort((one, other) => way * compare(one.text, other.text))
      .map(({ item }) => item);
    // Its result is not waited for: the sorted items are already in place.
    void searchAhead(itemSearch, this.items);
  }
}

// What is seen ----------------------------------------------------------------------------------------------------------

type Screen = CategorySalesController;

/**
 * The first column must stay the net one and must stay shown, because `salesView` takes the first
 * shown column for its large figure and the others for the small line. Figures of home have no
 * return rate, so that column is hidden for them.
 */
const columnsOf = (screen: Screen, { decimals, isOfHome }: CategorySales): Column<Sales>[] => {
  const { utils } = screen;
  const column = (name: Text, cell: Column<Sales>['cell'], isShown = true) => ({
    name: screen.text(name),
    cell,
    isShown,
  });
  // Undefined is a rate that is not known and becomes a dash; a rate of 0 is a real figure and is
  // shown as such.
  const part = (percent: number | undefined) => (percent === undefined ? '–' : rate(screen, percent));
  return [
    column(isOfHome ? words.sales : words.net, ({ net }, unit) => utils.number(net, decimals, unit)),
    column(words.returned, ({ returned }) => part(returned), !isOfHome),
    column(words.share, ({ share }) => part(share)),
  ];
};

function salesView(screen: Screen, sales: CategorySales): TemplateResult {
  const rows = screen.rowsOf(sales);
  // Compares lengths to see whether anyone is left out. With 8 salesmen of whom 3 are chosen, the
  // total is added up from those 3 rows by `totalOf`; with all 8, or for categories, the total
  // that came with the figures is used.
  const isWhole = screen.by === 'category' || rows.length === sales.salesman.length;
  const columns = columnsOf(screen, sales);
  const total = isWhole ? sales.total : totalOf(rows);
  const unit = screen.core.getSetting('CurrencySymbol');
  const [net, ...others] = columns.filter(({ isShown }) => isShown);
  const isUntold = sales.isOfHome && screen.by === 'salesman';
  return html`${
    screen.searchText
      ? nothing
      : html`<div class="pack">
            <div class="figure hero"><span>${net!.name}</span>${net!.cell(total, unit)}</div>
            ${sales.isOfHome ? nothing : html`<p class="quiet">${others.map(({ cell, name }, index) => html`${index > 0 ? ' · ' : ''}${name} ${cell(total)}`)}</p>`}
          </div>
          ${tabs(
            screen.text(words.by),
            TURNS[screen.by],
            VIEWS.map((view) => ({ key: TURNS[view], text: screen.text(words[view]) })),
          )}
          ${rows.length > 1 ? bars(screen, rows) : nothing}`
  }
  ${
    isUntold
      ? untold(screen)
      : figureRows<SalesRow, Sales>(screen, {
          rows,
          id: ({ id }) => id,
          named: 'Name',
          columns,
          pictures: ({ mediaType }) => mediaType,
          opens: 'Items',
          more: (row) => others.map(({ cell, name }) => html`<span>${name} ${cell(row)}</span>`),
          marked: screen.marked,
        })
  }`;
}

/**
 * While an answer is awaited she sees that it is coming, and the hint about the company only once
 * nothing is being asked.
 */
const untold = (screen: Screen): TemplateResult =>
  screen.isAsking
    ? awaited(screen)
    : blank('offline', screen.text(words.untold), screen.text(words.untoldHint));

/**
 * One beside the other. The chosen one is marked among the rows, and comes into view there. For the Tab key all of them are one stop, as those rows are:
 * a team may have hundreds.
 */
function bars(screen: Screen, rows: readonly SalesRow[]): TemplateResult {
  const { marked, utils } = screen;
  // At least 1, so that no bar is divided by zero when there are no sales or only negative ones.
  // Nets of 200, 50 and -10 give bars of 100%, 25% and 0%, the last one held at 0 by the
  // `Math.max` in the style.
  const most = Math.max(...rows.map(({ net }) => net), 1);
  // If the marked record is not among these rows, the first bar takes its place, so that the Tab
  // key can still reach the chart.
  const stop = rows.find((row) => row === marked?.record) ?? rows[0];
  /** Three digits at most: 962, 1.2K, 108M. */
  const decimals = (net: number) => (net < 1_000 || Math.log10(net) % 3 >= 2 ? 0 : 1);
  // 1,234 has a logarithm of about 3.09, which leaves 0.09 and so one decimal: 1.2K. 123,456 has
  // about 5.09, which leaves 2.09 and so none: 123K. Zero and negative nets are below 1,000 and do
  // not get as far as the logarithm.
  const values = rows.map(({ net }) => utils.shortNumberText(net, decimals(net)));
  // The length of the longest value, handed to the style sheet as `--letters`, so it has to be
  // taken from the finished texts and not from the numbers.
  const letters = Math.max(...values.map(({ length }) => length));
  return html`<div class="chart bars" role="toolbar" aria-label=${screen.text(words.chart)} style=${`--letters: ${letters}`} @keydown=${leadAlong}>${rows.map(
    (row, index) => {
      const name = screen.lan(row, 'Name');
      const [value, below] = [values[index], initials(name)];
      const isOn = marked?.record === row;
      return html`<button key=${`Bar_${row.id}`} class=${isOn ? 'on' : ''} tabindex=${row === stop ? 0 : -1} aria-pressed=${isOn} aria-label=${`${value} ${below} ${name}`}>
        <span style=${`--at: ${Math.max(0, (100 * row.net) / most)}%`}><b>${value}</b></span> ${below}
      </button>`;
    },
  )}</div>`;
}

/** Arrows lead from one to the next, as they are seen. */
function leadAlong(event: KeyboardEvent): void {
  const bar = event.target as HTMLElement;
  // Where the text runs from right to left, the next bar stands to the left, so the two arrows
  // change places.
  const isForward = event.key === (isRightToLeft(bar) ? 'ArrowLeft' : 'ArrowRight');
  // Other keys are left alone before `preventDefault`, otherwise Tab, Enter and Space would no
  // longer work on the bars.
  if (!isForward && !['ArrowLeft', 'ArrowRight'].includes(event.key)) return;
  event.preventDefault();
  // At either end there is no sibling, and the focus stays where it is.
  const next = isForward ? bar.nextElementSibling : bar.previousElementSibling;
  (next as HTMLElement | null)?.focus();
}

/**
 * The rows come from the controller, which has sorted them, and not from `sales`. The total is the
 * open row itself, so it agrees with the line she tapped. Figures of home have no items to show,
 * hence the early return.
 */
function itemsView(screen: Screen, sales: CategorySales): TemplateResult {
  const { items, searchText } = screen;
  if (sales.isOfHome) return untold(screen);
  const columns = columnsOf(screen, sales);
  return html`${searchText ? nothing : html`<div class="chips">${screen.order.chip()}</div>`}
    ${figureRows<SoldItem, Sales>(screen, {
      total: screen.row(),
      unit: screen.core.getSetting('CurrencySymbol'),
      rows: items,
      id: ({ id }) => id,
      named: 'Name',
      search: itemSearch,
      columns,
      pictures: ({ mediaType }) => mediaType,
      more: ({ ItemNumber }) => code(ItemNumber),
    })}`;
}

declare global {
  interface Screens {
    'supervisor-salesbycategorydetails': CategorySalesController;
  }
}

export default screen({
  type: 'salesbycategorydetails',
  controller: CategorySalesController,
  // `dashboard` hands over the figures; the open page alone decides between the items of one row
  // and the list of rows.
  view: (screen) =>
    dashboard(screen, (sales) =>
      screen.page?.name === 'row' ? itemsView(screen, sales) : salesView(screen, sales),
    ),
  titlebar: { title: words.title, option2: 'titlebarSearch' },
});
