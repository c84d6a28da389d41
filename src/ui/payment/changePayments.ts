/** What becomes of the payments when one kind of them is entered anew. */
import type { PaymentLine } from './payment.ts';
import { CASH } from './paymentKinds.ts';

interface Change {
  type: number;
  lines: readonly PaymentLine[];
  /** Cash that the app fills in; none where cash is not taken. */
  cash: PaymentLine | undefined;
  /** Kinds that nothing else may be paid beside. */
  isAlone: (type: number) => boolean;
}

export const isFilledIn = ({ PaymentTypeID, Value }: PaymentLine): boolean =>
  PaymentTypeID === CASH && Value === undefined;

/** Cash takes the rest. It is not there only where it may not be, or where the salesman has typed it. */
export function changePayments(
  payments: readonly PaymentLine[],
  { cash, isAlone, lines, type }: Change,
): PaymentLine[] {
  const others = payments.filter(({ PaymentTypeID }) => PaymentTypeID !== type);
  const entered = [...others, ...lines].filter((line) => !isFilledIn(line));
  const filled = [...lines, ...others].filter(isFilledIn);
  if (entered.some(({ PaymentTypeID }) => PaymentTypeID !== CASH && isAlone(PaymentTypeID))) return entered;
  const hasCash = entered.some((line) => line.PaymentTypeID === CASH && line.CurrencyID === cash?.CurrencyID);
  if (filled.length === 0 && cash && !hasCash) filled.push(cash);
  return [...filled, ...entered];
}
