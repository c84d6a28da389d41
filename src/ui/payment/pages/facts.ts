/** What the pages on which payments are entered have to know, read before the first of them opens. */
import type { App } from '../../../app.ts';
import { sumOf } from '../../../base/arrays.ts';
import { round } from '../../../core/utils/numbers.ts';
import type { AdvanceNote } from '../../../data/tables/payments.ts';
import type { CustomerCard } from '../../options/customerCard.ts';
import { getCustomerBalanceData } from '../balances.ts';
import { readCustomerCard, salesmanCredit } from '../customerStanding.ts';
import { type Lookups, readLookups } from '../lookups.ts';
import { CASH, WIRE_TRANSFER } from '../paymentKinds.ts';
import { getPaymentTypes, type OfferedPaymentType } from '../paymentTypes.ts';
import { getSpendablePoints, type SpendablePoints } from '../points.ts';
import type { PaidDocument } from './PaidDocument.ts';

export interface PaymentFacts {
  /** All that this document may be paid with. */
  types: readonly OfferedPaymentType[];
  lookups: Lookups;
  card: CustomerCard;
  salesmanCredit: number;
  /** What he has paid in advance, the oldest first. */
  notes: readonly AdvanceNote[];
  /** What his points are worth. */
  points: number;
  cashInHand: number;
}

/** Ways in which a salesman can pay a customer. */
const PAYS_OUT: readonly number[] = [CASH, WIRE_TRANSFER];

const worthOf = (points: readonly SpendablePoints[]): number =>
  round(
    sumOf(points, ({ ValueLeft }) => ValueLeft),
    6,
  );

/** In which a terminal or a wallet has taken money already. It stays in sight, whatever becomes of the document. */
export const takenTypes = ({ payments }: PaidDocument): number[] =>
  (payments ?? []).filter(({ attempt }) => attempt).map(({ PaymentTypeID }) => PaymentTypeID);

export function readPaymentFacts(app: App, document: PaidDocument): Promise<PaymentFacts> {
  const { code, customer, isPaidOut } = document;
  const { CustomerID } = customer;
  const isOffered = (type: OfferedPaymentType): boolean =>
    isPaidOut
      ? type.PaymentTypeInIssue === 1 && PAYS_OUT.includes(type.PaymentType)
      : type.PaymentTypeInReceive === 1;
  const taken = takenTypes(document);
  return app.data.transaction(async (tx) => {
    const types = await getPaymentTypes(app, tx, CustomerID);
    return {
      types: types.filter(
        (type) => taken.includes(type.PaymentType) || (isOffered(type) && !type.VouTypeCodes.includes(code)),
      ),
      lookups: await readLookups(app, tx, CustomerID),
      card: await readCustomerCard(app, tx, customer),
      salesmanCredit: await salesmanCredit(app, tx),
      notes: await getCustomerBalanceData(tx, CustomerID),
      points: worthOf(await getSpendablePoints(app, tx, CustomerID)),
      cashInHand: await app.tolka.getCurrentCashSettlement(tx),
    };
  });
}
