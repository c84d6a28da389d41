/** The app's main colour, and the colours that the company's data names by codes. */
import type { App } from '../../app.ts';

/** Screens give these to the entries of a list; notes store them by their place, from 1. */
// biome-ignore format: a row for each dozen or so
export const backgroundColorList: readonly string[] = [
  '0084ff', '44bec7', 'fbaf5d', 'f68e56', 'fa3c4c', '6699cc', '3cb878', 'f26c4f', 'a864a8',
  '605ca8', '00bff3', '7cc576', 'd4a88c', 'f26d7d', 'a695c7', 'FFA07A', 'FA8072', 'E9967A',
  'F08080', 'CD5C5C', 'DC143C', 'B22222', '008080', '8B0000', '0000FF', '000080', '800080',
];

/** The colour of a code: a place in the list above, or the colour's own digits. Nothing else gets into a style. */
export function getHexColor(code: string | number | null | undefined): string {
  const text = String(code ?? '').replace('#', '');
  if (/^(?:[\da-f]{3}|[\da-f]{6})$/i.test(text)) return `#${text}`;
  const color = backgroundColorList[Number(text) - 1];
  return color ? `#${color}` : '';
}

/** Holds until the company sends colours of its own. */
export function mainColorOf({ core }: App): string {
  switch (core.hhType) {
    case 'KyMerchandising':
      return '#689f39';
    case 'KySupervisor':
    case 'KyAC':
      return '#20272B';
    case 'TolkaPlus':
    case 'KyStore':
      return '#475993';
    default:
      return core.deviceType === 'Desktop' ? '#009688' : '#3498DB';
  }
}
