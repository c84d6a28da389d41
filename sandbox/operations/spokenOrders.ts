/** Understands a spoken order: numbers, and after each the name of an item, or the beginning of it. */
import type { Item } from '../../src/data/tables/items.ts';
import { tableOf } from '../data.ts';
import { operations } from '../operation.ts';

/**
 * The place in the list gives the number, so the order matters: "three" has index 2 and means 3.
 */
const NUMBERS = ['one', 'two', 'three', 'four', 'five', 'six', 'seven', 'eight', 'nine', 'ten'];
/**
 * Digits are tried first. An unknown word has index -1 and gives 0, which means that it is no
 * number.
 */
const numberOf = (word: string): number => Number(word) || NUMBERS.indexOf(word) + 1;

export default operations(({ masterData }) => ({
  GetRecordingDetails: async ({ speechtext = '' }) => {
    const items = tableOf<Item>(await masterData({ id: 0, role: 'salesman' }), 'bfrdItem');
    const data: { ItemID: number; OrderItemQty: number }[] = [];
    const words = speechtext.toLowerCase().split(/[\s,]+/);
    for (const [index, word] of words.entries()) {
      const rest = words.slice(index + 1).join(' ');
      // A name is cut before its first number, so "Cola 330 ml" is found by "cola". The first item
      // that fits wins.
      const said = items.find(({ ItemNameLan1 }) =>
        rest.startsWith((ItemNameLan1 ?? '').toLowerCase().replace(/ \d.*/, '')),
      );
      if (numberOf(word) > 0 && said) data.push({ ItemID: said.ItemID, OrderItemQty: numberOf(word) });
    }
    return { success: true, data };
  },
}));
