/**
 * Draws a paper: the company's layouts, filled with the rows of a document. It changes neither, and needs no screen, so that preview, printer
 * and PDF file show the same.
 */
import { LANGUAGES, namesOf } from '../../base/names.ts';
import { exact, toFloat } from '../../core/utils/numbers.ts';
import type { PrintData, PrintRow } from '../printData.ts';
import { getCalculatedFieldsValus } from './calculatedFields.ts';
import type { Drawing } from './Drawing.ts';
import { type DrawOptions, Paper } from './Paper.ts';
import { type Band, type Label, type PrintLayout, TLK001, TLK002 } from './PrintLayout.ts';

export function draw(layouts: readonly PrintLayout[], data: PrintData, options: DrawOptions): Drawing {
  const paper = new Paper(
    Object.fromEntries(Object.entries(data).map(([name, rows]) => [name, rows.map(withNames)])),
    options,
  );
  for (const layout of layouts) {
    addCalculatedFields(layout, paper.data);
    paper.begin(layout);
    if (layout.LayoutVersion === 'TLK001') drawSections(layout, paper);
    else drawGroups(layout, paper);
  }
  const { y: height, pageStarts, marks } = paper;
  return { width: Math.max(0, ...layouts.map(({ width }) => width)), height, pageStarts, marks };
}

/** Where a name is empty in one language, it is taken from another, as screens do: also for fields that are computed, sorted and grouped by. */
function withNames(row: PrintRow): PrintRow {
  const fields = new Set<string>();
  for (const key in row) if (key.slice(-4, -1) === 'Lan') fields.add(key.slice(0, -4));
  // Who buys at a counter has his phone number and other facts in these places, which are no names of each other.
  if (row.POSCustomerID) fields.delete('CustAddress');
  let named = row;
  for (const field of fields) {
    const known = namesOf(row as Record<string, string | null>, field).find((name) => !isBlank(name));
    if (known === undefined) continue;
    for (const key of [...LANGUAGES.map((n) => `${field}Lan${n}`), ...(field in row ? [field] : [])]) {
      if (!isBlank(row[key])) continue;
      if (named === row) named = { ...row };
      named[key] = known;
    }
  }
  return named;
}

const isBlank = (value: unknown): boolean => value === null || value === undefined || value === '';

/** A field that the rows have already stays as it is. */
function addCalculatedFields({ CalcFields }: PrintLayout, data: PrintData): void {
  for (const { TableName, DataMember, Expression } of CalcFields) {
    const rows = data[TableName];
    if (!rows?.[0] || Object.hasOwn(rows[0], DataMember)) continue;
    const values = getCalculatedFieldsValus(rows, Expression);
    data[TableName] = rows.map((row, index) => ({ ...row, [DataMember]: values[index] }));
  }
}

/** The data set over whose rows a band repeats: of those that stand on it, the longest. */
function masterOf({ Controls }: Band, data: PrintData): string | undefined {
  const tables = Controls.flatMap((control) => ('binding' in control && control.binding?.TableName) || []);
  return longest(
    tables.filter((table) => Object.hasOwn(data, table)),
    data,
  );
}

/** The first of those that are equally long. */
const longest = (tables: readonly string[], data: PrintData): string | undefined =>
  tables.toSorted((one, other) => data[other]!.length - data[one]!.length)[0];

const heightOf = (...bands: readonly (Band | undefined)[]): number =>
  bands.reduce((sum, band) => sum + Math.max(0, band?.Height ?? 0), 0);

// TLK001: lists one below the other --------------------------------------------------------------------------------

interface Section {
  headers: Band[];
  detail?: Band;
  footers: Band[];
}

function drawSections({ Bands }: PrintLayout, paper: Paper): void {
  const { data, options } = paper;
  for (const band of Bands) {
    for (const control of band.Controls) {
      // A list without rows is still drawn once.
      const table = 'binding' in control && control.binding?.TableName;
      if (table && data[table]?.length === 0) data[table] = [{}];
    }
  }
  const ofKind = (kind: number) => Bands.filter(({ BandCategory }) => BandCategory === kind);
  const [headers, footers] = [ofKind(TLK001.reportHeader), ofKind(TLK001.reportFooter)];
  const sections = sectionsOf(Bands);
  const [first] = sections;
  paper.makeRoom(heightOf(...headers, ...first!.headers, first!.detail, ...first!.footers));
  /** How much of the page is used. What ends a list on each page has never counted for the bands behind it. */
  let used = paper.used + heightOf(...headers);
  paper.draw(headers);
  const isTooHigh = (more: number) => options.pageHeight > 0 && used + more > options.pageHeight;

  for (const section of sections) {
    const { detail } = section;
    const master = detail && masterOf(detail, data);
    const count = master === undefined ? 0 : data[master]!.length;
    let row = 0;
    for (;;) {
      paper.draw(section.headers);
      used += heightOf(...section.headers);
      if (detail) {
        do {
          if (master !== undefined) paper.current[master] = row;
          paper.draw([detail]);
          used += heightOf(detail);
          row++;
        } while (row < count && !isTooHigh(heightOf(...section.footers, detail)));
      }
      paper.draw(section.footers);
      if (row >= count) break;
      paper.startPage();
      used = 0;
    }
  }
  if (isTooHigh(heightOf(...footers))) paper.startPage();
  paper.draw(footers);
}

/** A section has one list at most: what may not follow in it begins the next one. */
function sectionsOf(bands: readonly Band[]): Section[] {
  const { reportHeader, pageHeader, detail, pageFooter, reportFooter } = TLK001;
  const sections: Section[] = [{ headers: [], footers: [] }];
  let previous = 0;
  for (const band of bands) {
    const kind = band.BandCategory;
    const isNext =
      (kind === reportHeader && previous >= pageHeader) ||
      ((kind === pageHeader || kind === detail) && previous >= detail) ||
      (kind === pageFooter && previous === reportFooter);
    if (isNext) sections.push({ headers: [], footers: [] });
    const section = sections.at(-1)!;
    if (kind === pageHeader) section.headers.push(band);
    if (kind === detail) section.detail = band;
    if (kind === pageFooter) section.footers.push(band);
    previous = kind;
  }
  return sections;
}

// TLK002: one list in groups, with sums ----------------------------------------------------------------------------

function drawGroups({ Bands }: PrintLayout, paper: Paper): void {
  const { pageHeight } = paper.options;
  const last = (kind: number) => Bands.findLast(({ BandCategory }) => BandCategory === kind);
  const [reportHeader, reportFooter] = [last(TLK002.reportHeader), last(TLK002.reportFooter)];
  const [pageHeader, pageFooter] = [last(TLK002.pageHeader), last(TLK002.pageFooter)];
  const [groupHeader, groupFooter] = [last(TLK002.groupHeader), last(TLK002.groupFooter)];
  const detail = last(TLK002.detail);
  const sums = new Sums([detail, groupFooter, reportFooter], paper);
  const { master, rows } = masterRows(detail, groupHeader, paper.data);

  let isPageBegun = false;
  let isGroupOpen = false;
  const fits = (...bands: (Band | undefined)[]) => paper.used + heightOf(...bands) < pageHeight;
  const isTooHigh = (...bands: (Band | undefined)[]) => paper.used + heightOf(...bands) > pageHeight;
  const endPage = () => {
    paper.draw([pageFooter]);
    paper.startPage();
    isPageBegun = false;
  };

  paper.makeRoom(
    heightOf(reportHeader, ...(rows.length > 0 ? [pageHeader, groupHeader, detail, pageFooter] : [])),
  );
  paper.draw([reportHeader]);
  rows.forEach((row, index) => {
    if (master !== undefined) paper.current[master] = index;
    if (!isPageBegun) {
      sums.reset('Page');
      paper.draw([pageHeader]);
      isPageBegun = true;
    }
    if (!isGroupOpen && heightOf(groupHeader) > 0) {
      sums.reset('Group');
      paper.draw([groupHeader]);
      isGroupOpen = true;
    }
    paper.draw([detail]);
    sums.add(index);

    const next = rows[index + 1];
    const isGroupEnd = isGroupOpen && !(next && isSameGroup(groupHeader, row, next));
    if (pageHeight === 0) {
      if (isGroupEnd) paper.draw([groupFooter]);
      if (!next) paper.draw([reportFooter, pageFooter]);
    } else if (!next) {
      if (fits(groupFooter, reportFooter, pageFooter)) paper.draw([groupFooter]);
      else if (fits(groupFooter, pageFooter)) {
        paper.draw([groupFooter]);
        endPage();
        paper.draw([pageHeader]);
      } else {
        endPage();
        paper.draw([pageHeader, groupFooter]);
      }
      paper.draw([reportFooter, pageFooter]);
    } else if (isGroupEnd) {
      const isBreak = groupFooter !== undefined && groupFooter.PageBreak !== 0;
      const isFull = isTooHigh(groupHeader, groupFooter, pageFooter);
      if ((isBreak || isFull) && !fits(groupFooter, pageFooter)) {
        // Not even the end of the group has room: it goes to the next page.
        endPage();
        paper.draw([pageHeader, groupFooter]);
        isPageBegun = true;
        if (isBreak) endPage();
      } else {
        paper.draw([groupFooter]);
        if (isBreak || isFull) endPage();
      }
    } else if (isTooHigh(pageFooter, detail)) endPage();
    if (isGroupEnd) isGroupOpen = false;
  });
}

/** The rows over which the details repeat, in their order; where nothing is bound there, one row or those of the longest list. */
function masterRows(
  detail: Band | undefined,
  groupHeader: Band | undefined,
  data: PrintData,
): { master: string | undefined; rows: readonly PrintRow[] } {
  const master = detail?.Controls.length ? masterOf(detail, data) : longest(Object.keys(data), data);
  if (master === undefined) return { master, rows: detail?.Controls.length ? [{}] : [] };
  const groups = groupHeader?.GroupFields ?? [];
  const order = [
    ...groups,
    ...(detail?.GroupFields ?? []).filter(
      ({ FieldName }) => !groups.some((group) => group.FieldName === FieldName),
    ),
  ];
  if (order.length > 0) {
    data[master] = data[master]!.toSorted((one, other) => {
      for (const { FieldName, isDescending } of order) {
        const [first, second] = [one[FieldName] as number, other[FieldName] as number];
        if (first < second) return isDescending ? 1 : -1;
        if (first > second) return isDescending ? -1 : 1;
      }
      return 0;
    });
  }
  return { master, rows: data[master]! };
}

const isSameGroup = (header: Band | undefined, row: PrintRow, next: PrintRow): boolean =>
  (header?.GroupFields ?? []).every(({ FieldName }) => {
    const [value, other] = [row[FieldName], next[FieldName]];
    return value === other || (value instanceof Date && other instanceof Date && +value === +other);
  });

/** What labels add up. Only details and the footers of groups and report do. */
class Sums {
  readonly #labels: readonly Label[];
  readonly #counts = new Map<Label, number>();
  readonly #paper: Paper;

  constructor(bands: readonly (Band | undefined)[], paper: Paper) {
    this.#labels = bands
      .flatMap((band) => band?.Controls ?? [])
      .filter((control): control is Label => control.kind === 'label' && control.sumType !== 'None');
    this.#paper = paper;
  }

  reset(type: Label['sumType']): void {
    for (const label of this.#labels) {
      if (label.sumType !== type) continue;
      this.#paper.sums.delete(label);
      this.#counts.delete(label);
    }
  }

  /** Adds the row of this index, of whichever data set the label is bound to. */
  add(index: number): void {
    const { data, sums } = this.#paper;
    for (const label of this.#labels) {
      const row = label.binding && data[label.binding.TableName]?.[index];
      if (!row) continue;
      const count = (this.#counts.get(label) ?? 0) + 1;
      this.#counts.set(label, count);
      const add = FUNCTIONS[label.SumFunction];
      if (add) sums.set(label, add(row[label.binding!.DataMember], sums.get(label), count));
    }
  }
}

type SumFunction = (value: unknown, before: unknown, count: number) => unknown;

const total: SumFunction = (value, before) =>
  exact(((before as number) ?? 0) + toFloat(value as number | string));

const FUNCTIONS: Record<string, SumFunction | undefined> = {
  Sum: total,
  /** Papers have always shown the total under this name. */
  Avg: total,
  Max: (value, before) => (before === undefined || (value as number) > (before as number) ? value : before),
  Min: (value, before) => (before === undefined || (value as number) < (before as number) ? value : before),
  Count: (_value, _before, count) => count,
};
