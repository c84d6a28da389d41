/** How much of the company's money a salesman may carry. What goes beyond it a supervisor has to allow. */
import type { App } from '../../app.ts';
import { sumOf } from '../../base/arrays.ts';
import { namesFrom } from '../../base/names.ts';
import { messages } from '../../base/translations.ts';
import type { NumberedVoucher } from '../../core/numbering/numbering.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { ApprovalDetails } from '../access-card/Approvals.ts';
import type { Objection, SlowCheck } from '../asking/agree.ts';
import { CASH, CREDIT_CARD, WIRE_TRANSFER } from './paymentKinds.ts';
import type { Payment } from './paymentOf.ts';

// `objectionTo` passes what he would hold as `{0}` and the limit as `{1}`, for each kind alike.
// The `.more` texts add what he can do about it and have no placeholders.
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
  CardsOverFieldLimit: [
    'You would have {0} in card payments, and may have {1}',
    'سيصبح لديك {0} من دفعات البطاقات، والحد المسموح {1}',
    'Vous auriez {0} en paiements par carte, pour {1} autorisés',
  ],
  'CardsOverFieldLimit.more': [
    'Hand them in first, or ask for an approval.',
    'سلّمها أولًا أو اطلب موافقة.',
    "Remettez-les d'abord, ou demandez une autorisation.",
  ],
  TransfersOverFieldLimit: [
    'You would have {0} in bank transfers, and may have {1}',
    'سيصبح لديك {0} من الحوالات البنكية، والحد المسموح {1}',
    'Vous auriez {0} en virements, pour {1} autorisés',
  ],
  'TransfersOverFieldLimit.more': [
    'Hand them in first, or ask for an approval.',
    'سلّمها أولًا أو اطلب موافقة.',
    "Remettez-les d'abord, ou demandez une autorisation.",
  ],
});

/** What a document that brings money will say of it. */
export interface MoneyTaken {
  app: App;
  vou: NumberedVoucher;
  CustomerID: number;
  payment: Pick<Payment, 'totalOf'>;
}

/** How much he has of a kind of payments, and would have. */
interface Held {
  limit: number;
  before: number;
  taken: number;
  /**
   * The sum of the two above, and more than `limit` whenever a `Held` is built.
   */
  balance: number;
}

interface FieldLimit {
  paymentType: number;
  /** The setting that says how much it is; -1 for no limit. */
  setting: string;
  message: string;
  /** The operation with which a supervisor allows more. */
  approval: string;
  /**
   * What he already has without this document, read in the transaction of the check.
   */
  heldBefore(app: App, tx: Transaction): Promise<number>;
  /** What she sees of it. */
  details?(money: MoneyTaken, held: Held, tx: Transaction): Promise<ApprovalDetails>;
}

/**
 * Also what a limit that is not set falls back to. A limit of 0 is a real one: any amount goes
 * beyond it.
 */
const NO_LIMIT = -1;

/**
 * The outer call fixes the kind when the table is built; the inner one reads the vouchers at each
 * check and adds up those of that kind.
 */
const notHandedOver = (paymentType: number) => async (app: App, tx: Transaction) =>
  sumOf(await app.tolka.getSettlementVouchersData(tx), ({ PaymentType, TotalCurrencyValue }) =>
    PaymentType === paymentType ? TotalCurrencyValue : 0,
  );

/** In the order in which they are asked about. */
const limits: readonly FieldLimit[] = [
  {
    paymentType: CREDIT_CARD,
    setting: 'SalesmanMaxCreditcardvaluelimit',
    message: 'CardsOverFieldLimit',
    approval: 'EXDMAXCCLMT',
    heldBefore: notHandedOver(CREDIT_CARD),
    details: async (money, held, tx) => {
      const { app, CustomerID } = money;
      const customer = await app.customer.getCustomer(tx, CustomerID);
      // Without a customer `CustomerNumber` is undefined, and `JSON.stringify` leaves it out.
      return described(money, held, {
        SalesmanMaxCreditcardvaluelimit: held.limit,
        OutstandingValue: held.before,
        CustomerNumber: customer?.CustomerNumber,
        ...namesFrom(customer, 'CustomerDesc'),
      });
    },
  },
  {
    paymentType: WIRE_TRANSFER,
    setting: 'SalesmanMaxBankTransferWTLimit',
    message: 'TransfersOverFieldLimit',
    approval: 'EXDMAXWTLMT',
    heldBefore: notHandedOver(WIRE_TRANSFER),
  },
  {
    paymentType: CASH,
    setting: 'SalesmanMaxFieldCashVal',
    message: 'CashOverFieldLimit',
    approval: 'NEGLECTSETTELE',
    heldBefore: ({ tolka }, tx) => tolka.getCurrentCashSettlement(tx),
    details: async (money, held) =>
      described(money, held, { SalesmanMaxFieldCashVal: held.limit, SalesmanCashOnHand: held.before }),
  },
];

function described(
  { app: { utils }, vou }: MoneyTaken,
  { balance, limit, taken }: Held,
  figures: object,
): ApprovalDetails {
  // With a limit of 1000 and a balance of 1250, `ExtraValue` is 250 and `NewExtraPercentage` is
  // 1.25: the whole balance as a share of the limit. A limit of 0 allows no division and gives
  // null. `figures` come first, so a later field of the same name would replace one of them.
  return {
    reasons: 'ifWanted',
    ACCustomField9: JSON.stringify({
      ...figures,
      VoucherValue: taken,
      ExtraValue: utils.toMoney(balance - limit),
      NewBalance: balance,
      NewExtraPercentage: limit > 0 ? balance / limit : null,
      ...namesFrom(vou, 'VouTypeName'),
    }),
  };
}

/**
 * For the checks of a document that brings money: `...fieldLimits((draft) => ({ … }))`. It answers what the document takes; nothing where it
 * pays the customer.
 */
export const fieldLimits = <Draft>(
  takenBy: (draft: Draft) => MoneyTaken | undefined,
): readonly SlowCheck<Draft>[] =>
  limits.map((limit) => async (draft) => {
    const money = takenBy(draft);
    // An undefined `money` is itself the answer, which raises no objection.
    return money && objectionTo(limit, money);
  });

/**
 * Looks at the settings and the amount first, so that the database is read only where a limit can
 * be broken. Each kind is judged by itself: cash never counts towards the limit of cards.
 */
async function objectionTo(
  { approval, details, heldBefore, message, paymentType, setting }: FieldLimit,
  money: MoneyTaken,
): Promise<Objection | undefined> {
  const { data, tolka, utils } = money.app;
  const limit = tolka.getSetting(setting, NO_LIMIT);
  const taken = money.payment.totalOf(paymentType);
  // Only a 0 in this setting makes the limits count; any other value, undefined included, lifts
  // them for every kind.
  const isFree = limit === NO_LIMIT || tolka.getSetting('AllowExceedSalesmanFieldCashLimit') !== 0;
  // A document without this kind of payment is let through even where he is beyond the limit
  // already.
  if (isFree || taken <= 0) return undefined;
  return data.transaction(async (tx) => {
    const before = utils.toMoney(await heldBefore(money.app, tx));
    // Goes through `toMoney` again since adding may leave a trace: 0.1 + 0.2 is
    // 0.30000000000000004, more than a limit of 0.3.
    const balance = utils.toMoney(before + taken);
    // Exactly at the limit is allowed: 800 held and 200 taken pass a limit of 1000, 201 taken do
    // not.
    if (balance <= limit) return undefined;
    // Transfers have no `details` of their own; spreading undefined adds nothing, so their
    // approval carries the customer alone.
    return {
      message,
      params: [utils.moneyText(balance), utils.moneyText(limit)],
      approval,
      covers: { balance },
      // He may pay outside of a visit.
      details: {
        ACCustomField3: money.CustomerID,
        ...(await details?.(money, { limit, before, taken, balance }, tx)),
      },
    };
  });
}
