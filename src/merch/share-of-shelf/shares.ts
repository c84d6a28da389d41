/**
 * How much of a shelf is the company's: by the faces of the brands that stand there, or by how much room they take. It knows no screen.
 *
 *   ownShare([{ faces: 5, isOwn: true }, { faces: 3, isOwn: false }]); // 62.5 percent
 *   measuredShare({ LocationSharingActualWidth: 3, … }, []); // 25 percent
 */
import { sumOf } from '../../base/arrays.ts';
import { round } from '../../core/utils/numbers.ts';

export interface Faces {
  faces: number;
  isOwn: boolean;
}

/** In percent. Where nothing stands, nobody has a share. */
export function ownShare(brands: readonly Faces[]): number {
  const all = sumOf(brands, ({ faces }) => faces);
  const own = sumOf(
    brands.filter(({ isOwn }) => isOwn),
    ({ faces }) => faces,
  );
  return all === 0 ? 0 : round((100 * own) / all, 6);
}

/** What was measured, by its name; null until somebody has. */
export type Measures = Record<string, number | null>;

/** The company's part and the whole, each by how wide it is and how many boards it has. */
export const DIMENSIONS = [
  'LocationSharingActualWidth',
  'LocationSharingActualShelves',
  'LocationSharingTotalWidth',
  'LocationSharingTotalShelves',
] as const;
export const unitMeasures = (unitId: number) => [`actual${unitId}`, `total${unitId}`] as const;

/** In whole percent; nothing before all is measured. The units of a location take the place of its dimensions. */
export function measuredShare(measures: Measures, unitIds: readonly number[]): number | undefined {
  const pairs: readonly (readonly [actual: string, total: string])[] =
    unitIds.length > 0
      ? unitIds.map(unitMeasures)
      : [
          [DIMENSIONS[0], DIMENSIONS[2]],
          [DIMENSIONS[1], DIMENSIONS[3]],
        ];
  const of = (side: 0 | 1): number | undefined => {
    const values = pairs.map((pair) => measures[pair[side]] ?? null);
    return values.includes(null) ? undefined : (values as number[]).reduce((all, value) => all * value, 1);
  };
  const [actual, total] = [of(0), of(1)];
  if (actual === undefined || total === undefined) return undefined;
  return total === 0 ? 0 : Math.trunc((100 * actual) / total);
}

/** The average of those that were measured; nothing where none was. */
export function averageShare(shares: readonly (number | null)[]): number | undefined {
  const measured = shares.filter((share) => share !== null);
  return measured.length > 0 ? sumOf(measured, (share) => share) / measured.length : undefined;
}

// What cannot be right ------------------------------------------------------------------------------------------------

const MOST_DIGITS = 8;

/** By the name of a measure: what it belongs to, and what is said where the part is more than the whole. */
const PARTNERS: Readonly<Record<string, readonly [other: string, message: string]>> = {
  LocationSharingActualWidth: ['LocationSharingTotalWidth', 'ActualWidthExceedTotalWidth'],
  LocationSharingActualShelves: ['LocationSharingTotalShelves', 'ActualShelvesExceedTotalShelves'],
  LocationSharingTotalWidth: ['LocationSharingActualWidth', 'TotalWidthShouldExceedActualWidth'],
  LocationSharingTotalShelves: ['LocationSharingActualShelves', 'TotalShelvesExceedActualShelves'],
};

/** Why a typed value is refused; nothing where it may be right. */
export function objectionTo(
  measures: Measures,
  name: string,
  value: number,
  mayBeNothing: boolean,
): string | undefined {
  const isTotal = /total/i.test(name);
  const [other, message] = PARTNERS[name] ?? [
    name.replace(/^(actual|total)/, isTotal ? 'actual' : 'total'),
    'ActualUnitExceedTotalUnit',
  ];
  if (String(value).length > MOST_DIGITS) return 'FieldValueOverAllowed';
  if (isTotal && value === 0 && !mayBeNothing) return 'TotalZeroValuesNotAllowed';
  const partner = measures[other] ?? null;
  const isMore = partner !== null && (isTotal ? value < partner : value > partner);
  return isMore ? message : undefined;
}
