/** The blocks of home, in the order in which they are seen. */
import account from './account/account.ts';
import aging from './aging/aging.ts';
import credit from './credit/credit.ts';
import day from './day/day.ts';
import type { HomeBlock } from './HomeBlock.ts';
import loyalty from './loyalty/loyalty.ts';

export const homeBlocks: readonly HomeBlock[] = [day, credit, aging, account, loyalty];
