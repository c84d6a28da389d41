/** Charts and rings of progress. Charts are drawn in ink: colours stay with what the user entered. */
import { html, nothing, svg, type TemplateResult } from 'lit';
import { sumOf } from '../base/arrays.ts';

type Numeric = number | string;

export interface ChartPoint {
  label?: string;
  value?: Numeric;
  /** The value as people read it, where it is written beside a bar. */
  text?: string;
}

export interface ChartConfig {
  type: 'angulargauge' | 'doughnut2d' | 'scrollline2d' | 'bar2d';
  width?: string;
  height?: string;
  dataFormat?: 'json';
  dataSource: {
    chart?: Record<string, Numeric>;
    /** Where the bands of a gauge begin and end. */
    colorRange?: { color: { minvalue?: Numeric; maxvalue?: Numeric; code?: string }[] };
    dials?: { dial: { value?: Numeric }[] };
    data?: ChartPoint[];
    /** Several lines over the same labels. */
    categories?: { category: { label?: string }[] }[];
    dataset?: { seriesname?: string; data: ChartPoint[] }[];
  };
}

type Source = ChartConfig['dataSource'];

const draw: Record<ChartConfig['type'], (source: Source) => TemplateResult> = {
  angulargauge: gauge,
  doughnut2d: doughnut,
  scrollline2d: lines,
  bar2d: bars,
};

export function chart({ type, width = '100%', height = '100%', dataSource }: ChartConfig): TemplateResult {
  const size = `inline-size: ${width}; block-size: ${height}`;
  return html`<figure class="drawn ${type}" style=${size}>${draw[type](dataSource)}</figure>`;
}

const toNumber = (value: Numeric | undefined): number => Number(value) || 0;
const showsValues = ({ chart }: Source): boolean =>
  String(chart?.showValues ?? chart?.showValue ?? 1) !== '0';
const shown = ({ chart }: Source, value: Numeric | undefined): string =>
  `${chart?.numberPrefix ?? ''}${value ?? 0}${chart?.numberSuffix ?? ''}`;

/** A part of a circle around 0,0, from and to as shares of a full turn that begins at the top. */
function arc(radius: number, from: number, to: number): string {
  const point = (turn: number): string =>
    `${(radius * Math.sin(turn * 2 * Math.PI)).toFixed(2)} ${(-radius * Math.cos(turn * 2 * Math.PI)).toFixed(2)}`;
  // A whole circle has no beginning and no end to draw between.
  const end = Math.min(to, from + 0.9999);
  return `M${point(from)}A${radius} ${radius} 0 ${end - from > 0.5 ? 1 : 0} 1 ${point(end)}`;
}

/** Half a turn from the lower to the upper limit, thick up to the value, with a mark where a band begins. */
function gauge(source: Source): TemplateResult {
  const lower = toNumber(source.chart?.lowerLimit);
  const upper = toNumber(source.chart?.upperLimit) || 100;
  const value = source.dials?.dial[0]?.value;
  const turn = (at: number): number => Math.min(1, Math.max(0, (at - lower) / (upper - lower))) / 2 - 0.25;
  const marks = new Set(
    (source.colorRange?.color ?? [])
      .flatMap(({ minvalue, maxvalue }) => [minvalue, maxvalue])
      .filter((at) => at !== undefined && at !== '')
      .map(Number)
      .filter((at) => at > lower && at < upper),
  );
  return html`<svg viewBox="-54 -54 108 62" role="img" aria-label=${shown(source, value)}>
    <path class="rest" d=${arc(45, -0.25, 0.25)} />
    <path class="now" d=${arc(45, -0.25, turn(toNumber(value)))} />
    ${[...marks].map(
      (at) =>
        svg`<g transform=${`rotate(${turn(at) * 360})`}><path class="gap" d="M0-38V-53" /><path class="tick" d="M0-38V-53" /></g>`,
    )}
    ${showsValues(source) ? svg`<text y="-6" class="value">${shown(source, value)}</text>` : nothing}
    <text x="-45" y="7">${lower}</text><text x="45" y="7">${upper}</text>
  </svg>`;
}

function doughnut(source: Source): TemplateResult {
  const points = source.data ?? [];
  const total = sumOf(points, ({ value }) => toNumber(value));
  let end = 0;
  const parts = points.map(({ value }, index) => {
    const start = end;
    end += total ? toNumber(value) / total : 0;
    return svg`<path class=${`shade${index % 4}`} d=${arc(40, start, Math.max(start, end - 0.005))} />`;
  });
  return html`<svg viewBox="-50 -50 100 100" aria-hidden="true">${parts}</svg>
    <dl class="facts">${points.map(
      ({ label, value }, index) =>
        html`<div><dt class=${`shade${index % 4}`}>${label}</dt><dd class="num"><b>${shown(source, value)}</b></dd></div>`,
    )}</dl>`;
}

/** Lines over labels. Each point has the room that its label needs; what does not fit is reached by scrolling. */
function lines(source: Source): TemplateResult {
  const sets = source.dataset ?? [{ data: source.data ?? [] }];
  const labels = source.categories?.[0]?.category ?? source.data ?? [];
  const all = sets.flatMap(({ data }) => data.map(({ value }) => toNumber(value)));
  const most = Math.max(...all, 0);
  const least = Math.min(...all, 0);
  const x = (index: number): number => 28 + index * 56;
  const y = (value: Numeric | undefined): number =>
    108 - (90 * (toNumber(value) - least)) / (most - least || 1);
  const width = labels.length * 56;
  return html`<div class="scroller" tabindex="0" role="group"><svg width=${width} height="132" viewBox=${`0 0 ${width} 132`}>
    ${sets.map(
      ({ data, seriesname }, set) => svg`<g class=${`shade${set % 4}`}>
        <title>${seriesname}</title>
        <polyline points=${data.map(({ value }, index) => `${x(index)},${y(value)}`).join(' ')} />
        ${
          showsValues(source) && set === 0
            ? data.map(
                ({ value }, index) =>
                  svg`<text x=${x(index)} y=${y(value) - 6}>${shown(source, value)}</text>`,
              )
            : nothing
        }
      </g>`,
    )}
    ${labels.map(({ label }, index) => svg`<text x=${x(index)} y="128">${label}</text>`)}
  </svg></div>`;
}

function bars(source: Source): TemplateResult {
  const points = source.data ?? [];
  const most = Math.max(...points.map(({ value }) => toNumber(value)), 0) || 1;
  return html`<table>${points.map(
    ({ label, text, value }) => html`<tr>
      <th scope="row">${label}</th>
      <td><span style=${`--at: ${Math.max(0, (100 * toNumber(value)) / most)}%`}></span></td>
      ${showsValues(source) ? html`<td class="num"><b>${text ?? shown(source, value)}</b></td>` : nothing}
    </tr>`,
  )}</table>`;
}

export type Ring = readonly [percent: number, color: string, background: string];

/**
 * Draws percentages as rings around a number. Sizes are in pixels; the last of `widths` holds for all further rings. The innermost
 * ring comes first.
 */
export function getProgress(
  value: number | string,
  textColor: string,
  centerColor: string,
  size: number,
  widths: number | readonly number[],
  gapColor: string,
  ...rings: readonly Ring[]
): TemplateResult {
  const circle = (diameter: number, background: string, content: unknown): TemplateResult =>
    html`<div class="ring" style=${`inline-size: ${diameter}px; background: ${background}`}>${content}</div>`;

  const list = typeof widths === 'number' ? [widths] : widths;
  let outer = size;
  let content = circle(
    size,
    centerColor,
    html`<bdi dir="ltr" style=${`color: ${textColor}; font-size: ${0.3 * size}px`}>${value}%</bdi>`,
  );
  rings.forEach(([percent, color, background], index) => {
    const width = list[Math.min(index, list.length - 1)] ?? 0;
    const inner = circle(outer + width, gapColor, content);
    outer += 2 * width;
    content = circle(outer, `conic-gradient(${color} ${percent}%, ${background} 0)`, inner);
  });
  return content;
}
