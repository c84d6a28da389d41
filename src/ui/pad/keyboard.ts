/** Keypads on a keyboard: its digits, and the keys beside them that mean the same. */
import type { PadKey } from './pad.ts';

export type MoveKey = 'ok' | 'up' | 'down' | 'left' | 'right';

const KEYS: Record<number, PadKey | MoveKey> = {
  8: 'delete',
  13: 'ok',
  37: 'left',
  38: 'up',
  39: 'right',
  40: 'down',
  107: 'plus',
  109: 'minus',
  190: 'dot',
};
/** Empties the field at once, as a finger does that rests on the key. */
const DELETE = 46;

/** The key of the keypad that a key code stands for, and whether it is held. */
export function typedKey(keyCode: number, direction: string): [PadKey | MoveKey, boolean] | undefined {
  if (keyCode === DELETE) return ['delete', true];
  if (keyCode >= 48 && keyCode <= 57) return [String(keyCode - 48) as PadKey, false];
  const key = KEYS[keyCode];
  if (!key) return undefined;
  // "right" goes on, and reading goes on to the left in Arabic.
  const turned = { left: 'right', right: 'left' } as const;
  return [direction === 'RTL' && key in turned ? turned[key as 'left'] : key, false];
}
