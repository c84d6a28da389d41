import type { App } from '../../../app.ts';
import { exact } from '../../../core/utils/numbers.ts';
import { type Pieces, placeKey, type StockPlace, type Use } from '../../../documents/places.ts';
import type { Objection } from '../../../ui/asking/agree.ts';
import type { Line } from '../lines.ts';

interface Weighed {
  /** Of one piece, in the smallest unit of weight. */
  ItemCWNominalQty: number | null;
  /** As a share of it. */
  ItemCWTolerance: number | null;
}

/** A weight, or a count of pieces, that is about to be entered on a line. */
interface Entry {
  app: App;
  line: Line;
  value: number;
}

/** The pieces that each weight has beside it. */
export const piecesOf = {
  ItemQty: 'ItemCWQty',
  BonusQty: 'ItemBonusCWQty',
  ProQty: 'ItemProCWQty',
} as const satisfies Record<Use, keyof Pieces>;

const Policy = {
  /** Other pieces are weighed anew. */
  weighAnew: 1,
  approvedOnce: 2,
  approved: 3,
  /** The weight stays as it is. */
  keep: 4,
  /** The weight follows the pieces, however much it was. */
  follow: [5, 6],
};

const policyOf = ({ app }: Pick<Entry, 'app'>): number =>
  app.tolka.getSetting('AllowChangeCWQty', Policy.weighAnew);
export const followsPieces = (entry: Pick<Entry, 'app'>): boolean => Policy.follow.includes(policyOf(entry));

/** The pieces of a weight are not a matter of opinion. */
export const keepsPieces = (app: Entry['app']): boolean => policyOf({ app }) >= Policy.keep;

const usualWeight = ({ ItemCWNominalQty }: Weighed, pieces: number): number =>
  exact(pieces * (ItemCWNominalQty ?? 0));

const nearestPieces = ({ ItemCWNominalQty }: Weighed, weight: number): number =>
  ItemCWNominalQty ? Math.round(exact(weight / ItemCWNominalQty)) : 0;

/** The pieces that a weight is taken for where nobody has counted them. */
export const guessedPieces = (item: Weighed, weight: number): number =>
  weight > 0 ? Math.max(1, nearestPieces(item, weight)) : 0;

function isAbout(value: number, of: number, { ItemCWTolerance }: Weighed): boolean {
  const off = of * (ItemCWTolerance ?? 0);
  return value >= exact(of - off) && value <= exact(of + off);
}

const piecesAgree = (item: Weighed, pieces: number, weight: number): boolean =>
  isAbout(usualWeight(item, pieces), weight, item);
const weightAgrees = (item: Weighed, weight: number, pieces: number): boolean =>
  !item.ItemCWNominalQty || isAbout(nearestPieces(item, weight), pieces, item);

/** What the weight becomes with another count of pieces. */
export function weightWith(entry: Entry, weight: number): number {
  const { line, value: pieces } = entry;
  const isKept =
    weight > 0 &&
    !followsPieces(entry) &&
    (policyOf(entry) !== Policy.weighAnew || piecesAgree(line, pieces, weight));
  // An item without a usual weight is on the voucher all the same.
  return isKept ? weight : Math.max(usualWeight(line, pieces), pieces > 0 ? 1 : 0);
}

type PlacedEntry = Entry & { place?: StockPlace | undefined };

/** Pieces that do not go with their weight, where somebody has to approve that. */
export const notByPieces = (entry: PlacedEntry, weight: number): Objection | undefined =>
  weight > 0 && isApproved(entry) && !piecesAgree(entry.line, entry.value, weight)
    ? approvalOf(entry, weight, rangeOf(entry.line, weight), weight - usualWeight(entry.line, entry.value))
    : undefined;

/** A weight that does not go with its pieces. */
export function notByWeight(entry: PlacedEntry, pieces: number): Objection | undefined {
  const { app, line, value: weight } = entry;
  if (weight === 0 || pieces === 0 || followsPieces(entry) || weightAgrees(line, weight, pieces))
    return undefined;
  const range = weightsOf(line, pieces);
  const usual = usualWeight(line, pieces);
  if (isApproved(entry)) return approvalOf(entry, usual, range, weight - usual);
  return { message: 'WeightOutOfTolerance', params: range.map((limit) => app.utils.unitText(line, limit)) };
}

type Range = [lowest: number, highest: number];

/** The weights that are taken for so many pieces. A weight counts as the number of pieces that it is nearest to. */
function weightsOf(item: Weighed, pieces: number): Range {
  const off = pieces * (item.ItemCWTolerance ?? 0);
  const fewest = Math.ceil(exact(pieces - off));
  const most = Math.floor(exact(pieces + off));
  const lowest = Math.ceil(usualWeight(item, fewest - 0.5));
  return [Math.max(lowest, 1), Math.ceil(usualWeight(item, most + 0.5)) - 1];
}

const isApproved = (entry: Entry): boolean =>
  [Policy.approvedOnce, Policy.approved].includes(policyOf(entry));

const rangeOf = ({ ItemCWTolerance }: Weighed, weight: number): Range => {
  const off = weight * (ItemCWTolerance ?? 0);
  return [exact(weight - off), exact(weight + off)];
};

/** The goods are so much heavier than their pieces usually are. */
const approvalOf = (entry: PlacedEntry, weight: number, range: Range, heavier: number): Objection => ({
  message: 'BRKITMTOL',
  approval: 'BRKITMTOL',
  covers:
    policyOf(entry) === Policy.approvedOnce
      ? 'all'
      : { [`${heavier > 0} ${entry.place && placeKey(entry.place)}`]: Math.abs(heavier) },
  details: {
    ACCustomField5: exact(weight * (entry.line.ItemCWTolerance ?? 0)),
    ACCustomField6: entry.line.ItemCWTolerance,
    ACCustomField8: range.join('-'),
  },
});
