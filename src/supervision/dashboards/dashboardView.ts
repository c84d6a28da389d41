/** Draws what all dashboards of her team have alike: how old the figures are, whose they are, and rows of them. */
import { html, nothing, type TemplateResult } from 'lit';
import { ref } from 'lit/directives/ref.js';
import { toDMYString, toTolkaDate } from '../../base/dates.ts';
import { type InLanguages, namesOf } from '../../base/names.ts';
import { type Text, texts } from '../../base/translations.ts';
import { icon } from '../../kit/icon.ts';
import { label } from '../../kit/label.ts';
import { type ListSeek, list } from '../../kit/list.ts';
import { blank, fact, ghosts, initials, offlineStrip, scale } from '../../kit/parts.ts';
import { picture } from '../../kit/picture.ts';
import { bringIntoView } from '../../kit/scroll.ts';
import { marked, searchBy } from '../../kit/search.ts';
import { age } from '../../ui/figures/age.ts';
import type { TargetGauge } from '../../ui/figures/targetGauge.ts';
import type { DashboardController } from './DashboardController.ts';

const words = texts({
  loading: ['Asking the company', 'جارٍ سؤال الشركة', "Demande à l'entreprise"],
  unanswered: ['The company does not answer', 'الشركة لا تجيب', "L'entreprise ne répond pas"],
  old: ['Last figures: {0}', 'آخر الأرقام: {0}', 'Derniers chiffres : {0}'],
  nothing: ['Nothing in these days', 'لا شيء في هذه الأيام', 'Rien pour ces jours'],
  nothingHint: [
    'Choose other days or salesmen with the filter.',
    'اختر أيامًا أو مندوبين آخرين من التصفية.',
    "Choisissez d'autres jours ou vendeurs avec le filtre.",
  ],
  noFigures: ['No figures yet', 'لا أرقام بعد', 'Pas encore de chiffres'],
  filter: ['Filter: {0}', 'تصفية: {0}', 'Filtrer : {0}'],
  all: ['All', 'الكل', 'Total'],
  team: ['Whole team', 'الفريق كله', "Toute l'équipe"],
  salesmen: [
    '{0|1 salesman|# salesmen}',
    '{0|مندوب واحد|مندوبان|# مندوبين|# مندوبًا|# مندوب}',
    '{0|1 vendeur|# vendeurs}',
  ],
  categories: [
    '{0|1 category|# categories}',
    '{0|فئة واحدة|فئتان|# فئات|# فئة}',
    '{0|1 catégorie|# catégories}',
  ],
});

type Screen<Figures = unknown> = DashboardController<Figures>;

export function dashboard<Figures>(
  screen: Screen<Figures>,
  draw: (figures: Figures) => TemplateResult,
): TemplateResult {
  const { containerList, core, failure, isAsking, told } = screen;
  return html`${core.searchIsActive || containerList.length > 0 ? nothing : keys(screen)}
    <div class="body" ${label({ tap: screen.onDashboardLabelTap })}>
      ${failure && told && !core.searchIsActive ? offlineStrip(screen.text(words.unanswered), screen.text(words.old, screen.utils.getTimeStamp(told.toldAt))) : nothing}
      ${
        told?.figures !== undefined
          ? draw(told.figures)
          : isAsking
            ? awaited(screen)
            : failure && !told
              ? blank('offline', screen.text(words.unanswered))
              : screen.days
                ? blank('chart', screen.text(words.nothing), screen.text(words.nothingHint))
                : blank('chart', screen.text(words.noFigures))
      }
    </div>`;
}

/** Stands for what the answer will tell that the company is being asked for. */
export const awaited = (screen: Screen): TemplateResult => ghosts(screen.text(words.loading));

function keys(screen: Screen): TemplateResult {
  const { isAsking, isNarrow, told } = screen;
  const about = aboutText(screen);
  return html`<div class="chips" ${label({ tap: screen.onDashboardLabelTap })}>
    ${age(screen, 'Refresh', told?.toldAt, isAsking)}
    <button class="chip whose" key="Filter" aria-pressed=${isNarrow} aria-label=${screen.text(words.filter, about)}>${icon('filter')}${about}</button>
  </div>`;
}

/** The days of the figures that are seen: "Today", "01/03/2026 – Yesterday". */
export function periodText(screen: Screen): string {
  const { told, utils } = screen;
  const [first, last] = [told?.from, told?.to].map((day) => toTolkaDate(day) ?? screen.now());
  return toDMYString(first) === toDMYString(last)
    ? utils.dayText(last!)
    : `${toDMYString(first)} – ${utils.dayText(last!)}`;
}

/** "Today · Whole team", "01/03/2026 – 05/03/2026 · Sami Haddad · 2 categories" */
function aboutText(screen: Screen): string {
  const { categories, owners } = screen.shown;
  const parts = [
    screen.days && periodText(screen),
    owners ? chosenText(screen, 'Owner', owners, screen.team) : screen.text(words.team),
    categories.length > 0 && chosenText(screen, 'Category', categories, screen.categories),
  ];
  return parts.filter(Boolean).join(' · ');
}

/** One of them has a name, several are counted. */
function chosenText(
  screen: Screen,
  kind: 'Owner' | 'Category',
  ids: readonly number[],
  all: readonly object[],
): string {
  const only =
    ids.length === 1 && all.find((one) => (one as Record<string, unknown>)[`${kind}ID`] === ids[0]);
  if (only) return screen.lan(only, `${kind}Desc`);
  return screen.text(kind === 'Owner' ? words.salesmen : words.categories, ids.length);
}

// Rows of figures -------------------------------------------------------------------------------------------------------

export interface Column<Figures> {
  name: Text | string;
  /** In place of the name where that stands beside the figure: "12 invoices". */
  label?: (figures: Figures) => string;
  /** With the unit where it stands alone, such as a currency. */
  cell: (figures: Figures, unit?: string) => unknown;
  /** A number that the label tells elsewhere: only a table has a column for it. */
  isInTable?: true;
  /** The company does not want all figures to be seen. */
  isShown?: unknown;
}

interface FigureRows<Row extends Total & object, Total> {
  /** The figures of all of them together. */
  total?: Total | undefined;
  /** How they stand above the rows, where that is not a line for each. */
  head?: TemplateResult;
  rows: readonly Row[];
  id: (row: Row) => number;
  /** The field of the names, which are searched in all languages: "OwnerDesc". */
  named: string;
  /** What they are found by in place of that, such as those whom a salesman has visited. */
  search?: ReturnType<typeof searchBy<Row>>;
  /** The first one is the figure that counts: on a phone it stands beside the name, and a tap opens the others. */
  columns: readonly Column<Total>[];
  /** Of the figure that counts. */
  unit?: string | undefined;
  /** A second line below the name. */
  more?: (row: Row) => unknown;
  /** All its figures on a phone, where they are seen without a tap. */
  below?: (row: Row) => unknown;
  /** The company's kind of pictures of them, which stand before the names. A tap shows one large. */
  pictures?: number | ((row: Row) => number);
  /** How near his target each of them is. */
  gauge?: (row: Total) => TargetGauge | undefined;
  /** The row that she has chosen elsewhere, such as in a chart. Each new object brings it into view. */
  marked?: ListSeek<Row> | undefined;
  /** The key of a page of its own that a tap opens instead; the row's id goes with it. */
  opens?: string;
}

/** A table draws all its rows at once. More are a list at a desk too. */
const MOST_IN_TABLE = 100;

/** What all of them come to, then a row for each; at a desk they are a table. */
export function figureRows<Row extends Total & object, Total = Row>(
  screen: Screen,
  options: FigureRows<Row, Total>,
): TemplateResult {
  const { core, searchText } = screen;
  const total = searchText ? undefined : options.total;
  const rows = searchText
    ? (options.search ?? searchByName(options.named))(searchText)(options.rows)
    : options.rows;
  const isTable = core.deviceType === 'Desktop' && rows.length <= MOST_IN_TABLE;
  const columns = options.columns.filter(
    ({ isInTable, isShown = true }) => isShown && (isTable || !isInTable),
  );
  const [first, ...others] = columns;
  const canWiden = !searchText && screen.isNarrow && screen.containerList.length === 0;
  return html`${
    total
      ? html`<div class="pack">${
          options.head ??
          html`<div class="figure hero"><span>${screen.text(first!.name)}</span>${first!.cell(total, options.unit)}</div>
            ${isTable ? nothing : facts(screen, others, total)}`
        }</div>`
      : nothing
  }
  ${
    rows.length === 0
      ? blank(
          searchText ? 'search' : 'chart',
          screen.text(searchText ? 'nothingFound' : screen.days ? words.nothing : words.noFigures),
          canWiden ? screen.text(words.nothingHint) : undefined,
        )
      : isTable
        ? table(screen, { ...options, columns, rows, total })
        : rowList(screen, { ...options, columns, rows })
  }`;
}

const facts = <Figures>(
  screen: Screen,
  columns: readonly Column<Figures>[],
  figures: Figures,
): TemplateResult =>
  html`<dl class="facts">${columns.map(({ cell, label, name }) =>
    fact(label?.(figures) ?? screen.text(name), cell(figures)),
  )}</dl>`;

const nameOf = <Row extends object>(screen: Screen, row: Row, named: string) =>
  marked(screen.lan(row, named), screen.searchText);

/** Words and numbers beside it say the same. */
const scaleOf = (gauge: TargetGauge | undefined): unknown =>
  gauge ? scale('', gauge.percent, { ...gauge, isSaid: true }) : nothing;

/** Its initials stand for a picture that the company does not have. */
function face(screen: Screen, name: string, mediaType: number, id: number): TemplateResult {
  const image = screen.utils.getImageURL(undefined, '', mediaType, id);
  return html`<span class="lead thumb" aria-hidden="true"><img class="photo" alt="" key=${`Picture_${mediaType}_${id}`} ${picture(image)} /><b>${initials(name)}</b></span>`;
}

function table<Row extends Total & object, Total>(
  screen: Screen,
  { columns, gauge, id, marked: mark, named, opens, rows, total }: FigureRows<Row, Total>,
): TemplateResult {
  const line = (name: unknown, figures: Total) =>
    html`<tr class=${mark && figures === mark.record ? 'on' : ''} ${ref(mark && figures === mark.record ? bringIntoView : undefined)}><td>${name}</td>${columns.map(
      ({ cell }, index) =>
        html`<td>${index === 0 ? scaleOf(gauge?.(figures)) : nothing}${cell(figures)}</td>`,
    )}</tr>`;
  const nameIn = (row: Row) =>
    opens
      ? html`<button key=${`${opens}_${id(row)}`}>${nameOf(screen, row, named)}</button>`
      : nameOf(screen, row, named);
  return html`<table class="table figures">
    <thead><tr><td></td>${columns.map(({ name }) => html`<th scope="col">${screen.text(name)}</th>`)}</tr></thead>
    <tbody>${rows.map((row) => line(nameIn(row), row))}</tbody>
    ${total ? html`<tfoot>${line(screen.text(words.all), total)}</tfoot>` : nothing}
  </table>`;
}

function rowList<Row extends Total & object, Total>(
  screen: Screen,
  {
    below,
    columns: [first, ...others],
    gauge,
    id,
    marked: mark,
    more,
    named,
    opens,
    pictures,
    rows,
  }: FigureRows<Row, Total>,
): TemplateResult {
  return html`${list({
    rows,
    key: id,
    ...(mark && { seek: mark }),
    row(row) {
      const isOpen = !opens && screen.open.has(String(id(row)));
      return html`<div>
        <button class=${mark?.record === row ? 'row on' : 'row'} key=${`${opens ?? 'Expand'}_${id(row)}`} aria-expanded=${opens ? nothing : isOpen}>
          ${pictures ? face(screen, screen.lan(row, named), typeof pictures === 'number' ? pictures : pictures(row), id(row)) : nothing}
          <span class="name">${nameOf(screen, row, named)}</span>${below ? nothing : html`<b class="end">${first?.cell(row)}</b>`}
          ${scaleOf(gauge?.(row))}
          ${more ? html`<span class="meta">${more(row)}</span>` : nothing}
        </button>
        ${isOpen || below ? html`<div class="pack">${below?.(row) ?? facts(screen, others, row)}</div>` : nothing}
      </div>`;
    },
  })}`;
}

const searchByName = (named: string) => searchBy<object>((row) => namesOf(row as InLanguages<string>, named));
