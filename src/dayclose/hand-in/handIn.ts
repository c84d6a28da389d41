/** Money that a salesman pays into a bank or hands in at the company: what differs between the two, what must hold, and the save. */
import type { App } from '../../app.ts';
import type { Text } from '../../base/translations.ts';
import type { HandedOn } from '../../core/product/heldMoney.ts';
import { ownValue } from '../../core/product/heldMoney.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { bfruCashHandInDetail, bfruCashHandInHeader, HandInKind } from '../../data/tables/cashTransfers.ts';
import { followUp } from '../../documents/confirmDocument.ts';
import { agree, type Check } from '../../ui/asking/agree.ts';
import { handOn } from '../money/handOn.ts';
import type { HandInController } from './HandInController.ts';
import texts from './texts.ts';

/** What is said of the whole of it. */
export interface HandInHeader {
  /**
   * Null until a bank is chosen. Only a kind with `needsBank` insists on one; otherwise the null
   * goes into the header row as it is.
   */
  DepositBankID: number | null;
  BankBranchID: number | null;
  /**
   * The day that is stated for the hand-in. It is stored unchanged as `CashHandInDate`, apart from
   * the moment of saving, which becomes `CashHandInEntryDate`.
   */
  DateValue: string;
  Note: string | null;
}

interface Kind {
  id: number;
  /**
   * Also the name of a row in `countKinds`, which settles what payments are listed and how too
   * high an amount is met.
   */
  count: 'deposit' | 'collection';
  needsBank: boolean;
  /** Whether he may begin. */
  checks: readonly Check<{ app: App }>[];
  /**
   * The key of the main button that `handInView` draws.
   */
  key: string;
  save: Text;
  /**
   * The key of a message in `texts.ts`, which has its `.more`, `.yes` and `.no` beside it.
   * `isConfirmed` fills in the total as {0} and the place as {1}.
   */
  question: string;
  /**
   * Also a message key, but its {1} is the money he keeps, not the place.
   */
  told: string;
}

/** The values of `CashCollectionRestriction`. Whatever else it says, nobody has allowed it. */
const Restriction = { free: 1, approved: 3 };

/**
 * The setting has three outcomes: 1 lets him begin, 3 asks for an approval, and any other number,
 * such as 2, ends with a message and offers no approval. The comparison is strict, so the value
 * has to be a number.
 */
const mayHandIn: Check<{ app: App }> = ({ app: { tolka } }) => {
  const restriction = tolka.getSetting('CashCollectionRestriction', Restriction.approved);
  if (restriction === Restriction.free) return undefined;
  if (restriction !== Restriction.approved) return { message: 'cashCollectionRestrictionMessage' };
  return {
    message: 'AllowCashCollection',
    approval: 'ALLWCASHCOL',
    details: { reasons: 'ifWanted' },
  };
};

/**
 * `satisfies` checks each row against `Kind`, while `as const` keeps the literal values, so that
 * `count` stays 'deposit' or 'collection' in the types and not just a string.
 */
export const handInKinds = {
  bank: {
    id: HandInKind.bank,
    count: 'deposit',
    needsBank: true,
    checks: [],
    key: 'Save',
    save: texts.depositSave,
    question: 'ConfirmDeposit',
    told: 'MoneyDeposited',
  },
  company: {
    id: HandInKind.company,
    count: 'collection',
    needsBank: false,
    checks: [mayHandIn],
    key: 'Collection',
    save: texts.collectionSave,
    question: 'ConfirmCollection',
    told: 'MoneyHandedIn',
  },
} as const satisfies Record<string, Kind>;

// Saving --------------------------------------------------------------------------------------------------------------

const isBankChosen: Check<HandInController> = ({ form, kind }) =>
  kind.needsBank && !form.values.DepositBankID ? { message: 'PleaseChooseBank' } : undefined;
/**
 * Handing in at the company passes, since `needsBank` is false there. An id of 0 counts as not
 * chosen, just as null does.
 */
const isBranchChosen: Check<HandInController> = ({ form, kind }) =>
  kind.needsBank && !form.values.BankBranchID ? { message: 'PleaseChooseBranch' } : undefined;
/**
 * `entered` holds only payments with more than 0 entered, so a list where nothing is ticked or
 * typed stops here and no document over 0 is written.
 */
const isMoneyChosen: Check<HandInController> = ({ count }) =>
  count.entered.length === 0 ? { message: 'PleaseChooseMoney' } : undefined;
const isConfirmed: Check<HandInController> = ({ kind, place, total }) => ({
  message: kind.question,
  params: [total, place],
  isQuestion: true,
});

/**
 * The question stands last because it names the total and the place, which the checks before it
 * make sure of.
 */
const checks = [isMoneyChosen, isBankChosen, isBranchChosen, isConfirmed];

/** It counts when it is saved, and the screen closes after that. */
export async function confirmHandIn(screen: HandInController): Promise<void> {
  const { app, asker, core, count, form, kind, tolka, total, utils } = screen;
  if (!(await agree(checks, screen, asker))) return;
  // What he holds less what he hands over: with 500.00 held and 300.00 entered he keeps 200.00. It
  // is worked out before the save and goes into the closing message.
  const kept = utils.moneyText(count.totals.TotalPaymentVariencesValue);
  // The work ends with true, so a falsy result is taken as a document that was not saved: the
  // screen then stays open and the money is read again.
  const saved = await core.busy('ConfirmInvoice', () =>
    tolka.saveDocument(async (tx, save) => {
      // One id ties the header, its details, the posting and the approval together. It is made
      // inside the save, so another try gets a new one.
      const CashHandInID = crypto.randomUUID();
      await writeHandIn(app, tx, save, {
        CashHandInID,
        kind: kind.id,
        header: form.values,
        handed: count.entered,
      });
      // It has no type of voucher: a kind of its own would be taken for an order's.
      await asker.approvals.save(tx, { type: 0, number: CashHandInID, date: save.date });
      // It gets the same transaction as the document, so that the two are kept or undone together.
      core.screens.runtime.saved(tx, screen, [screen.text(kind.save), total, screen.place]);
      return true;
    }),
  );
  // He may hold less than he has counted.
  if (!saved) return count.read();
  await followUp(core, total, [() => core.removePanel(screen), () => core.tell(kind.told, [total, kept])]);
}

/**
 * What `writeHandIn` needs besides the transaction, without reference to a screen.
 */
interface HandIn {
  CashHandInID: string;
  /** A value of `HandInKind`. */
  kind: number;
  header: HandInHeader;
  /**
   * Each value is in the base currency and can be less than the whole line where cash is handed
   * over in part.
   */
  handed: readonly HandedOn[];
}

/**
 * Writes the header, then a row for each payment, and lets `handOn` take the money from him.
 * `handOn` compares with what he holds only after the rows are inserted, so all of it has to run
 * in one transaction that a refusal can undo.
 */
export async function writeHandIn(
  app: App,
  tx: Transaction,
  save: DocumentSave,
  { CashHandInID, handed, header, kind }: HandIn,
): Promise<void> {
  const { HHUserID, RouteID, VanID } = save.madeBy;
  // Spread into the header and into each detail row, so that both carry the same kind and id.
  const document = { CashHandInKindID: kind, CashHandInID };
  // The total is summed from the payments themselves and passed through `toMoney`, since adding
  // fractions drifts: 0.1 + 0.2 gives 0.30000000000000004.
  await save.insert(bfruCashHandInHeader, [
    {
      ...document,
      CashHandInStatusID: 'A',
      OwnerID: app.core.getIntSetting('ownerId', 0),
      HHUserID,
      RouteID,
      VanID,
      BankID: header.DepositBankID,
      BankBranchID: header.BankBranchID,
      CashHandInDate: header.DateValue,
      CashHandInEntryDate: save.date,
      CashHandInFiscDate: save.fiscDate,
      CashHandInNote: header.Note,
      CashHandInTotalValue: app.utils.toMoney(handed.reduce((sum, { value }) => sum + value, 0)),
    },
  ]);
  // The payment and voucher columns say which held payment was handed over. `PaymentValue` is in
  // the base currency, `PaymentCurrencyValue` is the same money in the currency of the line.
  await save.insert(
    bfruCashHandInDetail,
    handed.map(({ line, value }) => ({
      ...document,
      PaymentType: line.PaymentType,
      PaymentNumber: line.PaymentNumber,
      VoucherType: line.VoucherType,
      VoucherNumber: line.VoucherNumber,
      CurrencyID: line.CurrencyID,
      PaymentValue: value,
      PaymentCurrencyValue: ownValue({ line, value }),
    })),
  );
  await handOn(app, tx, save, { table: bfruCashHandInHeader.name, type: kind, number: CashHandInID }, handed);
}
