/*
 * Checks that `groupChoices` offers a choice only among promotions earned by the same part of the
 * voucher.
 */
import { expect, test } from 'vitest';
import type { PromotionGroupRow } from '../../../data/tables/promotions.ts';
import type { Voucher } from '../../model/Voucher.ts';
import { earned } from '../../promotions/testPromotions.ts';
import { groupChoices } from './promotionPicks.ts';

const group = [1, 2].map((ProID) => ({ GroupID: 5, ProID, PromotionGroupModeID: 2 }) as PromotionGroupRow);
const [first, second] = [1, 2].map((ProID) => earned([{ Items: [1], Quantity: 1 }], { ProID }));

// Two ids of the group under Invoice make one choice. One under Invoice and one under Return leave
// each part below two, so there is none.
test.each([
  ['two that are earned by what is sold', { Invoice: [first!, second!] }, 1],
  ['one that is earned, and one that goes back', { Invoice: [first!], Return: [second!] }, 0],
])('a choice between %s', (_, promotions, choices) => {
  expect(groupChoices({} as Voucher, group, promotions, {})).toHaveLength(choices);
});
