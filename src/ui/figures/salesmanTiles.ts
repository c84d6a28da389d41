/** The figures of a salesman's day, each under its name: `salesmanTiles(screen, tilesOf(day, shows), day.NumberOfFractionDigits)`. */
import { html, nothing, type TemplateResult } from 'lit';
import { texts } from '../../base/translations.ts';
import type { Tile } from '../../core/product/teamFigures.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { icon } from '../../kit/icon.ts';
import { fact } from '../../kit/parts.ts';
import { rate } from './rate.ts';

const words = texts({
  sales: ['Sales', 'المبيعات', 'Ventes'],
  returns: ['Returns', 'المرتجعات', 'Retours'],
  returnRate: ['Return rate', 'نسبة المرتجعات', 'Taux de retour'],
  planned: ['Planned', 'المخطط', 'Prévus'],
  visited: ['Visited', 'تمت زيارتهم', 'Visités'],
  bought: ['Bought', 'اشتروا', 'Acheteurs'],
});

/** By the `fieldID` of a tile. */
export const tileNames = [
  words.sales,
  words.returns,
  words.returnRate,
  words.planned,
  words.visited,
  words.bought,
] as const;

const ORDINARY = '#3c3e49';

/** The company colours a rate that should worry somebody. It marks the rate, which itself has to be read in the sun. */
export function returnRate(
  screen: ScreenController,
  percent: number,
  colour: string | null | undefined,
): TemplateResult {
  const text = rate(screen, percent);
  const isColour = /^#[0-9a-f]{3,8}$/i.test(colour ?? '') && colour?.toLowerCase() !== ORDINARY;
  return isColour
    ? html`<span class="state" style=${`--mark: ${colour}`}>${icon('warn')}${text}</span>`
    : text;
}

/** One of them, where its name stands elsewhere. */
export function tileValue(
  screen: ScreenController,
  { colour, fieldID, percent, value }: Tile,
  decimals: number,
): TemplateResult {
  if (fieldID === 2) return returnRate(screen, value, colour);
  const isAmount = fieldID < 2;
  return html`${screen.utils.number(value, isAmount ? decimals : 0)}${
    percent === undefined ? nothing : html` <small>${rate(screen, percent)}</small>`
  }`;
}

export function salesmanTiles(
  screen: ScreenController,
  rows: readonly (readonly Tile[])[],
  decimals: number,
): (TemplateResult | typeof nothing)[] {
  return rows.map((row) =>
    row.length === 0
      ? nothing
      : html`<dl class="cells thirds">${row.map((tile) =>
          fact(screen.text(tileNames[tile.fieldID]!), tileValue(screen, tile, decimals)),
        )}</dl>`,
  );
}
