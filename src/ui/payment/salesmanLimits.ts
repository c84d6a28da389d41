/** For how much a salesman may answer: for what his customers owe, and for that together with his goods and his money. More a supervisor can allow. */
import type { App } from '../../app.ts';
import { messages } from '../../base/translations.ts';
import type { OwnerVou } from '../../data/tables/vouchers.ts';
import type { Objection } from '../asking/agree.ts';

/** The values of `AllowExceedSalesmanCreditLimit` with which he may take nothing more while he is beyond it. */
const CREDIT_IS_LIMITED = [2, 5];

interface Credit {
  /** What he may still sell on credit. */
  left: number;
  limit: number | null | undefined;
  /** What the supervisor sees of it besides. */
  figures?: object;
}

export function creditObjection({ tolka, utils }: App, credit: Credit): Objection | undefined {
  const { figures, left, limit = null } = credit;
  const mode = tolka.getSetting('AllowExceedSalesmanCreditLimit', 0);
  if (!CREDIT_IS_LIMITED.includes(mode) || left >= 0) return undefined;
  return {
    message: 'EXDSALESMANCRD',
    params: [utils.moneyText(-left)],
    approval: 'EXDSALESMANCRD',
    covers: { over: -left },
    details: { ACCustomField4: limit, ...(figures && { ACCustomField9: JSON.stringify(figures) }) },
  };
}

interface Comprehensive {
  /** What counts as his. */
  value: number;
  /** As the supervisor reads it; the same unless said otherwise. */
  outstanding?: number;
  limit: number | null | undefined;
  /** What he is about to take, and what that is worth. */
  names: Pick<OwnerVou, `VouTypeNameLan${1 | 2 | 3 | 4}`>;
  VoucherValue: number;
}

export function comprehensiveObjection({ utils }: App, all: Comprehensive): Objection | undefined {
  const { limit, names, VoucherValue } = all;
  const value = utils.toMoney(all.value);
  if (limit === null || limit === undefined || value <= limit) return undefined;
  const OutstandingValue = utils.toMoney(all.outstanding ?? value);
  return {
    message: 'EXDSALESMANCCRD',
    params: [utils.moneyText(value), utils.moneyText(limit)],
    approval: 'EXDSALESMANCCRD',
    covers: { value },
    details: {
      ACCustomField4: limit,
      ACCustomField9: JSON.stringify({
        ...namesOf(names),
        OutstandingValue,
        VoucherValue,
        ...beyond(utils, limit, OutstandingValue + VoucherValue),
      }),
    },
  };
}

export const namesOf = ({
  VouTypeNameLan1,
  VouTypeNameLan2,
  VouTypeNameLan3,
  VouTypeNameLan4,
}: Comprehensive['names']) => ({ VouTypeNameLan1, VouTypeNameLan2, VouTypeNameLan3, VouTypeNameLan4 });

/** How far he would be from a limit. */
export function beyond(utils: App['utils'], limit: number, balance: number) {
  const NewBalance = utils.toMoney(balance);
  return {
    ExtraValue: utils.toMoney(Math.abs(limit - NewBalance)),
    NewBalance,
    NewExtraBalance: '',
    NewExtraPercentage: limit > 0 ? NewBalance / limit : null,
  };
}

messages({
  EXDSALESMANCRD: [
    'You are {0} beyond your credit limit',
    'تجاوزت حد ائتمانك بمقدار {0}',
    'Vous dépassez votre limite de crédit de {0}',
  ],
  EXDSALESMANCCRD: [
    'Goods, money and debts come to {0}; you may answer for {1}',
    'البضاعة والنقد والذمم {0}، والحد المسموح لك {1}',
    'Marchandises, argent et créances font {0}, pour {1} autorisés',
  ],
});
