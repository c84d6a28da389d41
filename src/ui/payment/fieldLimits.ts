/** How much of the company's money a salesman may carry. What goes beyond it a supervisor has to allow. */
import type { App } from '../../app.ts';
import { messages } from '../../base/translations.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import type { Check } from '../asking/agree.ts';
import { CASH } from './paymentKinds.ts';
import type { Payment } from './paymentOf.ts';

messages({
  CashOverFieldLimit: [
    'You would carry {0} in cash, and may carry {1}',
    'سيصبح لديك {0} نقدًا، والحد المسموح {1}',
    'Vous auriez {0} en espèces, pour {1} autorisés',
  ],
  'CashOverFieldLimit.more': [
    'Hand in money first, or ask for an approval.',
    'سلّم النقد أولًا أو اطلب موافقة.',
    "Remettez d'abord de l'argent, ou demandez une autorisation.",
  ],
});

/** A document that brings money. */
export interface MoneyTaken {
  app: App;
  vou: NumberedVoucher;
  payment: Payment;
  /** What the salesman carries already. */
  cashInHand: number;
}

const NO_LIMIT = -1;

export const isCashWithinLimit: Check<MoneyTaken> = ({ app, cashInHand, payment, vou }) => {
  const { tolka, utils } = app;
  const limit = tolka.getSetting('SalesmanMaxFieldCashVal', NO_LIMIT);
  const taken = payment.totalOf(CASH);
  const balance = utils.toMoney(cashInHand + taken);
  const isFree = limit === NO_LIMIT || tolka.getSetting('AllowExceedSalesmanFieldCashLimit', 0) !== 0;
  if (isFree || taken <= 0 || balance <= limit) return undefined;
  const figures = {
    SalesmanMaxFieldCashVal: limit,
    SalesmanCashOnHand: utils.toMoney(cashInHand),
    VoucherValue: taken,
    ExtraValue: utils.toMoney(balance - limit),
    NewBalance: balance,
    NewExtraPercentage: limit > 0 ? balance / limit : null,
    VouTypeNameLan1: vou.VouTypeNameLan1,
    VouTypeNameLan2: vou.VouTypeNameLan2,
    VouTypeNameLan3: vou.VouTypeNameLan3,
    VouTypeNameLan4: vou.VouTypeNameLan4,
  };
  return {
    message: 'CashOverFieldLimit',
    params: [utils.moneyText(balance), utils.moneyText(limit)],
    approval: 'NEGLECTSETTELE',
    covers: { balance },
    details: { ACCustomField9: JSON.stringify(figures) },
  };
};
