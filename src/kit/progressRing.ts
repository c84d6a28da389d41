/** Percentages as rings around a number. */
import { html, type TemplateResult } from 'lit';

export type Ring = readonly [percent: number, color: string, background: string];

/** Sizes are in pixels; the last of `widths` holds for all further rings. The innermost ring comes first. */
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
