/** What a voucher does to the customer's points, a line for each sum: he may ask before it is saved. */
import type { App } from '../../../app.ts';
import { sumOf } from '../../../base/arrays.ts';
import { texts } from '../../../base/translations.ts';
import { pointText } from '../../../core/product/loyaltyPoints.ts';
import { round } from '../../../core/utils/numbers.ts';
import type { PointOutput } from '../../../data/tables/promotions.ts';
import { movesPoints, returnedPoints, spentPoints } from './pointTransactions.ts';
import type { Draft } from './saveVoucher.ts';

const names = texts({
  lost: ['Points taken back', 'النقاط المستردة', 'Points repris'],
  gained: ['Points earned', 'النقاط المكتسبة', 'Points gagnés'],
  redeemed: ['Points spent', 'النقاط المستخدمة', 'Points dépensés'],
  more: ['More points than before', 'صافي النقاط المضافة', 'Points en plus'],
  fewer: ['Fewer points than before', 'صافي النقاط المخصومة', 'Points en moins'],
});

/** The value of `InvoiceClassDiscountMode` with which nobody loses points. */
const KEEPS_POINTS = 6;

/** Points that are paid with or come back, by voucher as it is saved; they are read before they are told. */
const moved = new WeakMap<Draft, number[]>();

export const arePointsKnown = (draft: Draft): boolean => moved.has(draft) || !movesPoints(draft.voucher);

export async function readPoints(draft: Draft): Promise<true> {
  const moves = await draft.app.data.transaction(async (tx) => [
    ...(await spentPoints(tx, draft)).moves,
    ...(await returnedPoints(tx, draft)),
  ]);
  moved.set(
    draft,
    moves.map(({ PointQty }) => PointQty),
  );
  return true;
}

/** Nothing where no points move. */
export function pointsTold({ core, tolka, utils }: App, draft: Draft): string {
  const { rows, stamp } = draft;
  const keeps = tolka.getSetting('InvoiceClassDiscountMode', 0) === KEEPS_POINTS;
  const earned = (rows.bfruPromotionLoyaltyProgramPointOutput ?? []) as PointOutput[];
  const isReturned = ({ DocumentTypeID }: PointOutput) => DocumentTypeID === stamp.numbers.return?.VouTypeID;
  const paid = moved.get(draft) ?? [];
  const sum = (quantities: readonly number[]) =>
    round(
      sumOf(quantities, (quantity) => quantity),
      6,
    );
  const quantities = (some: readonly PointOutput[]) => some.map(({ PointQty }) => PointQty);
  const lost = keeps ? 0 : sum(quantities(earned.filter(isReturned)));
  const gained = sum([
    ...quantities(earned.filter((one) => !isReturned(one))),
    ...paid.filter((quantity) => quantity > 0),
  ]);
  const redeemed = -sum(paid.filter((quantity) => quantity < 0));
  const net = round(gained - redeemed, 6);
  const lines = [
    [names.lost, lost, lost > 0],
    [names.gained, gained, gained > 0],
    [names.redeemed, redeemed, redeemed > 0],
    [net > 0 ? names.more : names.fewer, Math.abs(net), gained > 0 && redeemed > 0],
  ] as const;
  return lines
    .filter(([, , isTold]) => isTold)
    .map(([name, quantity]) => `${core.getText(name)}: ${pointText(utils, quantity)}<br>`)
    .join('');
}
