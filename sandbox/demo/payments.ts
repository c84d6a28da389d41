/** Ways to pay, the banks and cards behind them, and what a few customers have paid in advance. */
import { bfrdCashSettlementVouchers, bfrdRemainingCashSettlement } from '../../src/data/tables/journey.ts';
import {
  bfrdAdvanceNote,
  bfrdBank,
  bfrdBankBranch,
  bfrdCreditCardType,
  bfrdCustomerPaymentVouMatrix,
  bfrdDrawer,
  bfrdOwnerPaymentVouMatrix,
  bfrdPaymentTermDiscount,
  bfrdPaymentType,
  bfrdPaymentTypeConfig,
  bfrdTransBankAccount,
} from '../../src/data/tables/payments.ts';
import { bfrdSetting } from '../../src/data/tables/settings.ts';
import { inLan, type Names, rows, setting } from '../data.ts';
import { everyCustomer } from './customers.ts';
import { demo } from './demo.ts';

/**
 * The payment type's own row and the rows that hide or show it have to carry the same number, so
 * they take it from here.
 */
const CHEQUE = 2;
/**
 * Used twice below: for the payment type itself, the one way here that is not direct, and for the
 * row that hides it for cash invoices.
 */
const WIRE = 5;

/**
 * The options may be left out as a whole: the empty object at the end is what keeps the
 * destructuring from failing on undefined. Left out, they make a direct way without cash discount.
 * So cash, with discounts set, gets ApplyCashDiscount 1 and IsDirect 1, while the bank transfer
 * gets 0 and 0. Both the receiving and the issuing side are open for whatever is built here.
 */
const way = (PaymentType: number, names: Names, { isDirect = true, discounts = false } = {}) => ({
  PaymentType,
  ...inLan('PaymentType', names),
  PaymentTypeInReceive: 1 as const,
  PaymentTypeInIssue: 1 as const,
  ApplyCashDiscount: discounts ? (1 as const) : (0 as const),
  IsDirect: isDirect ? (1 as const) : (0 as const),
});

/**
 * Each payment type needs fields of its own, so they travel as one JSON text in a single column.
 * The compiler checks neither their names nor their types: a misspelt key goes through unnoticed.
 * The two terminals spread the shared waiting rules first, so that a key written after them would
 * win.
 */
const parameters = (PaymentType: number, values: object) => ({
  PaymentType,
  PaymentTypeParamJsonValue: JSON.stringify(values),
});
/** A terminal that falls silent is asked three times. Then nobody goes on as if it had taken the money. */
const waiting = {
  IsActive: 1,
  NumberOfAttempts: 3,
  AttemptIdleTimeInSecond: 20,
  ConfirmVoucherAfterTrials: 0,
};

/**
 * Hides a way to pay for one type of voucher. To make an exception, a customer's row spreads the
 * same object and sets IsShow to 1 after it. That order matters: with the spread last, the 0 would
 * win and the way would stay hidden. Sharing the object also keeps the payment type and the
 * voucher type of the exception equal to those of the rule.
 */
const hidden = (PaymentType: number, VouTypeID: number, VouTypeCode: string) => ({
  PaymentType,
  VouTypeID,
  VouTypeCode,
  IsShow: 0 as const,
});

/** Cash invoices are paid on the spot, but by the few who may still write cheques for them. */
export const chequesForCash = hidden(CHEQUE, 4, 'CASHINV');

/**
 * The id of a bank is also the base for those of its branches: id * 10 + index gives 10 and 11 for
 * the first bank, 20 for the second and 30 for the third. That leaves room for ten branches in a
 * bank. An eleventh in bank 1 would get 20, which belongs to bank 2.
 */
const banks: { id: number; name: Names; branches: Names[] }[] = [
  {
    id: 1,
    name: ['Desert Bank', 'بنك الصحراء', 'Banque du Désert'],
    branches: [
      ['Olaya', 'العليا', 'Olaya'],
      ['Malaz', 'الملز', 'Malaz'],
    ],
  },
  {
    id: 2,
    name: ['Palm Bank', 'بنك النخيل', 'Banque des Palmiers'],
    branches: [['King Fahd Road', 'طريق الملك فهد', 'Route du Roi Fahd']],
  },
  {
    id: 3,
    name: ['Gulf Trade Bank', 'بنك تجارة الخليج', 'Banque du Golfe'],
    branches: [['Main office', 'المركز الرئيسي', 'Siège']],
  },
];

/**
 * Some rows lean on others. Advance notes are of type 69, which has to be among the payment types,
 * and both cards point to bank account 2. The notes go to the customers at index 2, 12, 22 and so
 * on. The second index counts only those that the filter has kept, so the numbers run ADV90000,
 * ADV90001 without gaps. The discount periods meet without overlapping: day 7 still gives 2 %, day
 * 8 gives 1 %.
 */
export default demo(({ days }) => [
  rows(bfrdPaymentType, [
    way(1, ['Cash', 'نقدًا', 'Espèces'], { discounts: true }),
    way(35, ['Card machine', 'جهاز بطاقات الصندوق', 'Terminal de la caisse']),
    way(CHEQUE, ['Cheque', 'شيك', 'Chèque']),
    way(3, ['Credit card', 'بطاقة ائتمان', 'Carte de crédit']),
    way(4, ['Bank card', 'بطاقة بنكية', 'Carte bancaire']),
    way(WIRE, ['Bank transfer', 'تحويل بنكي', 'Virement'], { isDirect: false }),
    way(11, ['Loyalty points', 'نقاط الولاء', 'Points de fidélité']),
    way(8, ['Wallet', 'محفظة', 'Portefeuille']),
    way(9, ['Hala', 'هلا', 'Hala']),
    way(12, ['Tamara', 'تمارا', 'Tamara']),
    way(13, ['Card terminal', 'جهاز البطاقات', 'Terminal de cartes']),
    way(34, ['Card on this phone', 'البطاقة على هذا الهاتف', 'Carte sur ce téléphone']),
    way(31, ['Customer balance', 'رصيد العميل', 'Solde du client']),
    way(69, ['Advance payment', 'دفعة مقدمة', 'Acompte']),
  ]),
  rows(bfrdOwnerPaymentVouMatrix, [chequesForCash, hidden(WIRE, 4, 'CASHINV')]),
  rows(bfrdCustomerPaymentVouMatrix, [{ CustomerID: everyCustomer[0]!, ...chequesForCash, IsShow: 1 }]),
  rows(bfrdPaymentTypeConfig, [
    parameters(9, { URL: 'https://hala.example', Token: 'practice', PaymentGatewayID: 1 }),
    parameters(12, { URL: 'https://tamara.example', Token: 'practice', PaymentGatewayID: 3 }),
    parameters(13, { ...waiting, TID: 'T0417', ReconciliationMethod: 3 }),
    parameters(34, { ...waiting, TID: 'T0425', ReconciliationMethod: 3, PackageName: 'io.practice.pay' }),
  ]),
  rows(
    bfrdBank,
    banks.map(({ id, name }) => ({ BankID: id, ...inLan('Bank', name) })),
  ),
  rows(
    bfrdBankBranch,
    banks.flatMap(({ id, branches }) =>
      branches.map((name, index) => ({
        BankBranchID: id * 10 + index,
        BankID: id,
        ...inLan('BankBranch', name),
      })),
    ),
  ),
  rows(bfrdTransBankAccount, [
    { BankAccountID: 1, BankAccountDescription: 'Desert Bank 0417', BankTransTypeID: 1 },
    { BankAccountID: 2, BankAccountDescription: 'Desert Bank 0425', BankTransTypeID: 2 },
    { BankAccountID: 3, BankAccountDescription: 'Palm Bank 8830', BankTransTypeID: 3 },
  ]),
  rows(bfrdCreditCardType, [
    {
      CreditCardTypeID: 1,
      ...inLan('CreditCardTypeName', ['Gold card', 'البطاقة الذهبية', 'Carte Or']),
      MustFillCreditCardNumber: 1,
      CreditCardDefBankAccountID: 2,
      CreditCardCommissionRatio: 0.015,
    },
    {
      CreditCardTypeID: 2,
      ...inLan('CreditCardTypeName', ['Shop card', 'بطاقة المتاجر', 'Carte Commerce']),
      MustFillCreditCardNumber: 0,
      DefaultCreditCardNumber: '0000',
      CreditCardDefBankAccountID: 2,
      CreditCardCommissionRatio: 0,
    },
  ]),
  rows(
    bfrdDrawer,
    everyCustomer.map((CustomerID) => ({
      DrawerID: CustomerID,
      CustomerID,
      ...inLan('DrawerName', ['The owner', 'صاحب المتجر', 'Le propriétaire']),
    })),
  ),
  rows(
    bfrdAdvanceNote,
    everyCustomer
      .filter((_, index) => index % 10 === 2)
      .map((CustomerID, index) => ({
        AdvanceNoteType: 69,
        AdvanceNoteNumber: `ADV9${String(index).padStart(4, '0')}`,
        CustomerID,
        AdvanceNotePaymentVal: 500,
        AdvanceNoteRemainingVal: 180.5,
        AdvanceNoteDate: days.at(-12, 11),
        WithPendingPayment: 0,
      })),
  ),
  // What he had received before he has handed over.
  rows(bfrdRemainingCashSettlement, []),
  rows(bfrdCashSettlementVouchers, []),
  rows(bfrdPaymentTermDiscount, [
    { PaymentTermID: 2, PaymentTermFromDay: 0, PaymentTermToDay: 7, PaymentTermDiscount: 0.02 },
    { PaymentTermID: 2, PaymentTermFromDay: 8, PaymentTermToDay: 14, PaymentTermDiscount: 0.01 },
  ]),
  rows(bfrdSetting, [
    setting('MobileOperationsOTPMessageFormat', 'Green Valley Foods: confirm {Value} SAR'),
    setting('MinCheckAmount', 20),
    setting('MaxCheckAmount', 20_000),
    setting('MaxCheckPeriod', 60),
    setting('MaxChecksPerReceipt', 5),
    setting('CheckAffectCredit', 2),
    setting('ChangeCurrencyRate', 2),
    setting('MultiCurrencyMode', 1),
    setting('CashDefaultPayment', 2),
    setting('SupportCustomAllowance', 2),
    // So much a salesman may carry by himself.
    setting('AllowExceedSalesmanFieldCashLimit', 0),
    setting('SalesmanMaxFieldCashVal', 15_000),
    setting('SalesmanMaxCreditcardvaluelimit', 5_000),
    setting('SalesmanMaxBankTransferWTLimit', 20_000),
    setting('MomkinAccessKey', 'practice'),
    setting('MomkinInitializeValue', 'greenvalley'),
  ]),
]);
