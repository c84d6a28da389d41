/**
 * What is fetched for the shelves, and put there. It works on what is missing in a tracking, and knows no screen:
 *
 *   const picking = new Picking(tracking);
 *   picking.pick(picking.linesOf(water), 12); // of 14 missing on the shelf and 5 at the till: 9 and 3
 *   picking.place(line, 6);
 *   picking.fill(picking.marked); // 3 are still in hand for the shelf
 */
import { sumOf } from '../../base/arrays.ts';
import type { TrackedItem, Tracking } from './Tracking.ts';

/** Missing on the shelf, without what was put there since. */
export const openShortage = ({ FilledQty, ShortageQty }: TrackedItem): number =>
  Math.max(0, (ShortageQty ?? 0) - (FilledQty ?? 0));

export const pickedQty = (line: TrackedItem): number => line.PickedQty ?? openShortage(line);
export const placedQty = (line: TrackedItem): number => line.PickedFilledQty ?? pickedQty(line);

/** The totals of several lines: those that are left out count for nothing. */
export function totalsOf(lines: readonly TrackedItem[]) {
  const picked = lines.filter(({ PickedChecked }) => PickedChecked === 1);
  return {
    missing: sumOf(picked, openShortage),
    picked: sumOf(picked, pickedQty),
    placed: sumOf(picked, placedQty),
    lines: picked.length,
    filled: picked.filter(({ FilledChecked }) => FilledChecked === 1).length,
  };
}

export class Picking {
  readonly #tracking: Tracking;
  /** What is missing when the picking begins. What is filled meanwhile stays in sight. */
  readonly lines: readonly TrackedItem[];

  constructor(tracking: Tracking) {
    this.#tracking = tracking;
    this.lines = tracking.items.filter((item) => item.ShortageQty !== null && openShortage(item) > 0);
  }

  linesOf({ item }: Pick<TrackedItem, 'item'>): TrackedItem[] {
    return this.lines.filter((line) => line.item.ItemID === item.ItemID);
  }

  /** Leaves lines out, or takes them in again. */
  choose(lines: readonly TrackedItem[], isPicked: boolean): void {
    for (const line of lines) this.#tracking.change(line, { PickedChecked: isPicked ? 1 : 0 });
  }

  /** Spreads a quantity over lines by what each lacks, in whole numbers. What is left over goes to those with the largest parts of one. */
  pick(lines: readonly TrackedItem[], quantity: number): void {
    const picked = lines.filter(({ PickedChecked }) => PickedChecked === 1);
    const { missing } = totalsOf(picked);
    if (missing <= 0) return;
    const shares = picked.map((line) => {
      const wanted = quantity * openShortage(line);
      return { line, share: Math.floor(wanted / missing), part: wanted % missing };
    });
    let rest = quantity - sumOf(shares, ({ share }) => share);
    for (const one of shares.toSorted((a, b) => b.part - a.part)) {
      if (rest-- <= 0) break;
      one.share++;
    }
    for (const { line, share } of shares) this.pickLine(line, share);
  }

  pickLine(line: TrackedItem, PickedQty: number): void {
    this.#tracking.change(line, { PickedQty, PickedFilledQty: null });
  }

  /** False where more of the item would be placed than is picked, all locations together. */
  place(line: TrackedItem, PickedFilledQty: number): boolean {
    const { picked, placed } = totalsOf(this.linesOf(line));
    if (placed - placedQty(line) + PickedFilledQty > picked) return false;
    this.#tracking.change(line, { PickedFilledQty });
    this.mark([line], true);
    return true;
  }

  /** Says that goods were put on their shelves. What was not picked cannot have been. */
  mark(lines: readonly TrackedItem[], isFilled: boolean): void {
    for (const line of lines) {
      if (isFilled && line.PickedChecked === 0) continue;
      this.#tracking.change(line, { FilledChecked: isFilled ? 1 : 0 });
      const { location } = line;
      const LocationTrackFillingStartTime = location.LocationTrackFillingStartTime ?? this.#tracking.now();
      this.#tracking.changeLocation(location, { LocationTrackFillingStartTime });
    }
  }

  get marked(): TrackedItem[] {
    return this.lines.filter((line) => line.PickedChecked === 1 && line.FilledChecked === 1);
  }

  /** Counts the placed goods as filled. What was picked beyond that is still in hand. */
  fill(lines: readonly TrackedItem[]): void {
    const items = new Set(lines.map(({ item }) => item.ItemID));
    for (const line of lines) {
      this.#tracking.change(line, {
        FilledQty: (line.FilledQty ?? 0) + placedQty(line),
        PickedQty: pickedQty(line) - placedQty(line),
        PickedFilledQty: null,
        FilledChecked: 0,
      });
    }
    for (const id of items) this.#settle(this.lines.filter(({ item }) => item.ItemID === id));
  }

  /** What one location got beyond what was picked for it was meant for others. */
  #settle(lines: readonly TrackedItem[]): void {
    for (const over of lines.filter((line) => (line.PickedQty ?? 0) < 0)) {
      let lacking = -over.PickedQty!;
      this.#tracking.change(over, { PickedQty: 0 });
      for (const line of lines) {
        const given = line.PickedChecked ? Math.min(lacking, Math.max(0, pickedQty(line))) : 0;
        if (given === 0) continue;
        lacking -= given;
        this.#tracking.change(line, { PickedQty: pickedQty(line) - given });
      }
    }
  }
}
