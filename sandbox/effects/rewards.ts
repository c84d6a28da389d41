/** What technicians have got in cash is gone from the box, and their gifts from the van. Each request counts once, whichever phone tells of it. */
import type {
  CashPayout,
  GiftPayout,
  GiftPayoutLine,
  GiveawayStock,
} from '../../src/data/tables/giveaways.ts';
import { tableOf } from '../data.ts';
import { effect } from '../effect.ts';

const once = <Payout extends { RequestID: string }>(payouts: readonly Payout[]): Payout[] => [
  ...new Map(payouts.map((payout) => [payout.RequestID, payout])).values(),
];

export default effect((data, { uploaded }) => {
  const [box] = tableOf<{ FoilCashBoxValue: number }>(data, 'bfrdOwnerFoilCashBox');
  for (const { FoilCashBoxValue } of once(uploaded<CashPayout>('bfruOwnerFoilCashBox')))
    if (box) box.FoilCashBoxValue += FoilCashBoxValue;
  const given = new Set(
    once(uploaded<GiftPayout>('bfruOwnerFoilStockHeader')).map(({ VouNumber }) => VouNumber),
  );
  for (const { ItemID, ItemStockQty, VouNumber } of uploaded<GiftPayoutLine>('bfruOwnerFoilStockDetail'))
    if (given.has(VouNumber))
      tableOf<Partial<GiveawayStock>>(data, 'bfrdOwnerFoilItemStockQty').push({ ItemID, ItemStockQty });
});
