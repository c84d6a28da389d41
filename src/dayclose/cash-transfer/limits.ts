/** How much money a salesman may take from a colleague. What goes beyond it a supervisor can allow. */
import type { App } from '../../app.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import { CASH, CHEQUE } from '../../core/product/heldMoney.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { LEFT_TO_PAY } from '../../data/tables/customers.ts';
import type { ApprovalDetails } from '../../ui/access-card/Approvals.ts';
import type { Check, Objection } from '../../ui/asking/agree.ts';
import { salesmanCredit } from '../../ui/payment/customerStanding.ts';
import { beyond, comprehensiveObjection, creditObjection, namesOf } from '../../ui/payment/salesmanLimits.ts';
import { cashObjection } from '../../ui/payment/unsettled.ts';
import { type HandedPayment, totalOf } from './transfer.ts';

const OUTSTANDING = sql<{ Value: number }>`SELECT total(${LEFT_TO_PAY}) AS Value FROM bfrdInvoiceAging`;

/** How he stands before he takes it. */
export async function readStanding(app: App, tx: Transaction) {
  const { tolka } = app;
  const [owner, van, outstanding, cashInHand, credit] = await Promise.all([
    tolka.getOwner(tx),
    tolka.getCurrentVanSize(tx),
    tx.getRecord(OUTSTANDING),
    tolka.getCurrentCashSettlement(tx),
    salesmanCredit(app, tx),
  ]);
  return {
    owner,
    cashInHand,
    vanValue: van.CurrentVanValue,
    outstanding: outstanding!.Value,
    /** What he may still sell on credit. */
    credit,
  };
}

export interface TakenMoney {
  app: App;
  vou: NumberedVoucher;
  payments: readonly HandedPayment[];
  standing: Awaited<ReturnType<typeof readStanding>>;
}

/** Cheques count as cash. */
const cashIn = (payments: readonly HandedPayment[]): number =>
  totalOf(payments.filter(({ PaymentType }) => PaymentType === CASH || PaymentType === CHEQUE));

const asked = (objection: Objection | undefined, details: ApprovalDetails = {}): Objection | undefined =>
  objection && { ...objection, details: { ...objection.details, reasons: 'ifWanted', ...details } };

const isWithinCredit: Check<TakenMoney> = ({ app, payments, standing, vou }) => {
  const limit = standing.owner?.OwnerCreditLimitValue ?? 0;
  const OutstandingValue = app.utils.toMoney(limit - standing.credit);
  const VoucherValue = totalOf(payments);
  const { NewExtraPercentage, ...figures } = beyond(app.utils, limit, OutstandingValue + VoucherValue);
  return asked(
    creditObjection(app, {
      left: standing.credit,
      limit,
      figures: { ...namesOf(vou), VoucherValue, ...figures, OutstandingValue, NewExtraPercentage },
    }),
  );
};

/** What counts as his, by the values of `AllowExceedSalesmanComprehensiveCreditLimit`. Others limit nothing. */
const HIS: Readonly<Record<number, (standing: TakenMoney['standing'], cash: number) => number>> = {
  1: ({ vanValue }) => vanValue,
  // Goods that are paid for are settled.
  2: ({ vanValue }, cash) => vanValue - cash,
  3: ({ outstanding, vanValue }, cash) => outstanding + cash + vanValue,
};

const isWithinComprehensiveCredit: Check<TakenMoney> = ({ app, payments, standing, vou }) => {
  const his = HIS[app.tolka.getSetting('AllowExceedSalesmanComprehensiveCreditLimit', 0)];
  if (!his) return undefined;
  const { cashInHand, owner } = standing;
  return asked(
    comprehensiveObjection(app, {
      value: his(standing, cashInHand + cashIn(payments)),
      outstanding: his(standing, cashInHand),
      limit: owner?.OwnerComprehensiveCreditLimitValue,
      names: vou,
      VoucherValue: totalOf(payments),
    }),
  );
};

/** The value of `AllowExceedSalesmanFieldCashLimit` with which his cash is limited. */
const HOLDS = 0;
const NO_LIMIT = -1;

const isWithinCash: Check<TakenMoney> = ({ app, payments, standing, vou }) => {
  const { tolka, utils } = app;
  if (tolka.getSetting('AllowExceedSalesmanFieldCashLimit', NO_LIMIT) !== HOLDS) return undefined;
  const limit = tolka.getSetting('SalesmanMaxFieldCashVal', NO_LIMIT);
  const SalesmanCashOnHand = utils.toMoney(standing.cashInHand);
  const VoucherValue = totalOf(payments);
  const { NewExtraBalance, ...figures } = beyond(utils, limit, SalesmanCashOnHand + VoucherValue);
  const cashInHand = SalesmanCashOnHand + cashIn(payments);
  const ACCustomField9 = JSON.stringify({
    SalesmanMaxFieldCashVal: limit,
    SalesmanCashOnHand,
    ...figures,
    OperationLan1: '',
    OperationLan2: '',
    OperationLan3: '',
    OperationLan4: '',
    VoucherValue,
    ...namesOf(vou),
  });
  return asked(cashObjection(app, { cashInHand, limit, names: vou }), {
    ACCustomField3: null,
    ACCustomField4: null,
    ACCustomField9,
  });
};

/** In the order in which they are asked about. */
export const takenLimits: readonly Check<TakenMoney>[] = [
  isWithinCredit,
  isWithinComprehensiveCredit,
  isWithinCash,
];
