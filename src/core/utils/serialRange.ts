/** Serials that were written as a range. */

/** The letters of a serial. */
const LONGEST = 30;
/** How far apart the first and the last may be. */
const WIDEST = 10_000n;

/**
 * The serials from one to another: SN0009 to SN0011 are three. What stands around the number that counts up stays as it is.
 * Two texts that are no range stand for the first alone. None where nothing was typed; undefined for a range that goes back or is too long.
 */
export function serialRange(from: string, to: string): string[] | undefined {
  if (from === '' || from.length > LONGEST || to.length > LONGEST) return [];
  const [first, last] = [split(from, to), split(to, from)];
  if (from.length !== to.length || !first || !last || first.ending !== last.ending) return [from];

  const begin = BigInt(first.digits);
  const distance = BigInt(last.digits) - begin;
  if (distance < 0n || distance > WIDEST) return undefined;
  return Array.from({ length: Number(distance) + 1 }, (_, index) => {
    const number = String(begin + BigInt(index)).padStart(first.digits.length, '0');
    return first.beginning + number + first.ending;
  });
}

/** The text cut where it begins to differ from the other, and the number that begins there. */
function split(text: string, other: string) {
  const same = [...text].findIndex((character, index) => character !== other[index]);
  const [, digits, ending = ''] = (same >= 0 && /^(\d+)(.*)$/.exec(text.slice(same))) || [];
  return digits ? { beginning: text.slice(0, same), digits, ending } : undefined;
}
