/** The points that a voucher takes from its customer or gives back to him, each with the transaction in which they were earned. */
import type { App } from '../../../app.ts';
import { sumOf } from '../../../base/arrays.ts';
import type { DocumentName } from '../../../core/product/posting.ts';
import { round } from '../../../core/utils/numbers.ts';
import type { Transaction } from '../../../data/database/Transaction.ts';
import type { PointOutput } from '../../../data/tables/promotions.ts';
import '../../../ui/payment/texts.ts';
import { customerLoyaltyProgramTierUpgrade } from '../../../documents/loyaltyTiers.ts';
import {
  type PointDocument,
  type PointMove,
  pointsTold,
  postPoints,
  sharePoints,
  spendPoints,
} from '../../../documents/pointMoves.ts';
import { getCustomerloyaltyPointTransactionBalance } from '../../promotions/pointBalance.ts';
import { pointsOn } from '../returns/soldBefore.ts';
import type { Voucher } from '../Voucher.ts';
import { voucherPayment } from '../voucherPayment.ts';
import type { CommitStep, Draft } from './draft.ts';

/** Points that were paid with are used up. Those that have paid for returned goods come back with them. */
export const movePoints: CommitStep = async (tx, save, draft) => {
  const { app, rows, voucher } = draft;
  const { moves, worth } = await spentPoints(tx, draft);
  if (worth !== undefined) save.refuse('PaymentExceedsCustomerPointBalance', app.utils.moneyText(worth));
  const returned = await returnedPoints(tx, draft);
  await postPoints(save, [...moves, ...returned]);
  const earned = rows.bfruPromotionLoyaltyProgramPointOutput ?? [];
  if (moves.length + returned.length + earned.length > 0)
    await customerLoyaltyProgramTierUpgrade(app, tx, save, voucher.terms.CustomerID);
};

type Facts = Pick<Draft, 'app' | 'stamp' | 'voucher'>;

const moving = ({ stamp, voucher: { terms } }: Facts, document: DocumentName): PointDocument => ({
  document,
  CustomerID: terms.CustomerID,
  date: stamp.date,
  fiscDate: stamp.fiscDate,
  toMoney: terms.toMoney,
});

/** What is paid with points. `worth` is all that he has, where that is too little. */
async function spentPoints(tx: Transaction, facts: Facts): Promise<{ moves: PointMove[]; worth?: number }> {
  const { app, stamp, voucher } = facts;
  const { invoice } = stamp.numbers;
  const value = voucherPayment(voucher).customerLoyaltyRemainingBalance;
  if (!invoice || value <= 0) return { moves: [] };
  return spendPoints(app, tx, { ...moving(facts, invoice), value });
}

/** Goods that points have paid for in part bring these points back. */
async function returnedPoints(tx: Transaction, facts: Facts): Promise<PointMove[]> {
  const { app, stamp, voucher } = facts;
  const { return: document } = stamp.numbers;
  const { CustomerID } = voucher.terms;
  const moves: PointMove[] = [];
  for (const [invoice, value] of document ? paidWithPoints(voucher) : []) {
    const used = await getCustomerloyaltyPointTransactionBalance(app, tx, CustomerID, invoice);
    const earned = used.TransactionRefRecord;
    moves.push(
      ...sharePoints(moving(facts, document!), value, earned, ({ RemPointValue }) => -RemPointValue).moves,
    );
  }
  return moves;
}

/** By the numbers of the invoices that the goods come back from. */
function paidWithPoints({ filled, kind, rfi, terms, totals }: Voucher): [invoice: string, value: number][] {
  // What he only asks to give back he still has.
  if (kind.isReturnRequest) return [];
  const sales = filled.flatMap((line) => line.Return.sales);
  const numbers = [...new Set(sales.map(({ InvoiceNumber }) => InvoiceNumber))];
  const paid = numbers.map((invoice): [string, number] => [
    invoice,
    terms.toMoney(pointsOn(sales.filter(({ InvoiceNumber }) => InvoiceNumber === invoice))),
  ]);
  const whole: [string, number][] = rfi
    ? [[rfi.InvoiceHeader.InvoiceNumber, totals.ReturnLoyaltyDiscountVal]]
    : paid;
  return whole.filter(([, value]) => value > 0);
}

const movesPoints = (voucher: Voucher): boolean =>
  voucherPayment(voucher).customerLoyaltyRemainingBalance > 0 || paidWithPoints(voucher).length > 0;

/** The value of `InvoiceClassDiscountMode` with which nobody loses points. */
const KEEPS_POINTS = 6;

/** Points that are paid with or come back, by voucher as it is saved; they are read before they are told. */
const moved = new WeakMap<Draft, number[]>();

export const arePointsKnown = (draft: Draft): boolean => moved.has(draft) || !movesPoints(draft.voucher);

/** Whoever has too few of them hears it before he is asked for anything else. */
export async function readPoints(draft: Draft): Promise<boolean> {
  const { core, data, utils } = draft.app;
  const [spent, returned] = await data.transaction(
    async (tx) => [await spentPoints(tx, draft), await returnedPoints(tx, draft)] as const,
  );
  if (spent.worth !== undefined) {
    await core.showMessage('PaymentExceedsCustomerPointBalance', [utils.moneyText(spent.worth)]);
    return false;
  }
  const moves = [...spent.moves, ...returned];
  moved.set(
    draft,
    moves.map(({ PointQty }) => PointQty),
  );
  return true;
}

/** What he is told of it before it is saved. */
export function voucherPointsTold(app: App, draft: Draft): string {
  const { rows, stamp } = draft;
  const keeps = app.tolka.getSetting('InvoiceClassDiscountMode', 0) === KEEPS_POINTS;
  const earned = (rows.bfruPromotionLoyaltyProgramPointOutput ?? []) as PointOutput[];
  const isReturned = ({ DocumentTypeID }: PointOutput) => DocumentTypeID === stamp.numbers.return?.VouTypeID;
  const gained = earned.filter((one) => !isReturned(one)).map(({ PointQty }) => PointQty);
  const lost = keeps
    ? 0
    : round(
        sumOf(earned.filter(isReturned), ({ PointQty }) => PointQty),
        6,
      );
  return pointsTold(app, [...gained, ...(moved.get(draft) ?? [])], lost);
}
