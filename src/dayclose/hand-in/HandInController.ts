/** The salesman hands over money that he holds: he chooses what goes, where to, and confirms. `handIn.ts` says how bank and company differ. */
import { toTolkaString } from '../../base/dates.ts';
import { ScreenController } from '../../core/screens/ScreenController.ts';
import { sql } from '../../data/sql.ts';
import { ROW_REFUSED, ROW_UPLOADED } from '../../data/sync/upload/deviceRows.ts';
import type { Bank, BankBranch } from '../../data/tables/payments.ts';
import { UnsavedWork } from '../../documents/UnsavedWork.ts';
import type { KeyTap } from '../../kit/label.ts';
import { agree } from '../../ui/asking/agree.ts';
import { UserAsker } from '../../ui/asking/UserAsker.ts';
import { Form } from '../../ui/form/Form.ts';
import { getBank, getBankBranch } from '../../ui/payment/paymentFacts.ts';
import { MoneyCount } from '../money/MoneyCount.ts';
import { confirmHandIn, type HandInHeader, handInKinds } from './handIn.ts';
import texts from './texts.ts';

const WAITING_RECEIPTS = sql<{ isUplodedCount: number }, [sent: number, refused: number]>`
  SELECT COUNT(*) AS isUplodedCount FROM bfruReceiptHeader WHERE _IsUploaded NOT IN (?, ?)`;

abstract class HandInController extends ScreenController {
  abstract readonly kind: (typeof handInKinds)[keyof typeof handInKinds];
  readonly asker = new UserAsker(this.app);
  count!: MoneyCount;
  form!: Form<HandInHeader>;
  bankStore: readonly Bank[] = [];
  bankBranchStore: readonly (BankBranch & Bank)[] = [];
  readonly unsaved = new UnsavedWork(this, {
    entered: () => ({ count: this.count.kept, header: this.#typed }),
    isMissed: () => this.count.entered.length > 0,
    question: () => 'cancelInvoice',
  });

  #atFirst!: HandInHeader;
  get #typed(): Partial<HandInHeader> {
    const values = Object.entries(this.form.values) as [keyof HandInHeader, unknown][];
    return Object.fromEntries(values.filter(([name, value]) => value !== this.#atFirst[name]));
  }

  async initPanel(): Promise<unknown> {
    const { app, asker, data, kind } = this;
    const kept = this.unsaved.takeUp();
    if (!(await agree(kind.checks, { app }, asker))) return this.refuse();
    if (!(await this.#sendReceipts())) return this.refuse();
    this.count = new MoneyCount(this, kind.count);
    this.count.onChange = this.unsaved.keep;
    if (kept) this.count.restore(kept.count);
    await this.count.read();
    [this.bankStore, this.bankBranchStore] = await data.transaction(async (tx) => [
      await getBank(tx),
      await getBankBranch(tx, null),
    ]);
    this.form = this.#header();
    this.#atFirst = { ...this.form.values };
    Object.assign(this.form.values, kept?.header);
    return true;
  }

  /** The company knows what he has collected before it hears that he has handed it over. False where new data have come in part. */
  async #sendReceipts(): Promise<boolean> {
    const { data, sync } = this;
    const waiting = await data.transaction((tx) => tx.getRecord(WAITING_RECEIPTS, ROW_UPLOADED, ROW_REFUSED));
    if (!waiting?.isUplodedCount) return true;
    const ended = await sync.fullSync({ IncludeMedia: 0, uploadImage: 0 });
    if (!ended.ok) await sync.explain(ended, { name: this.type });
    return sync.checkIfSyncComplete(this.panelCode);
  }

  #header(): Form<HandInHeader> {
    const screen = this;
    const isNeeded = this.kind.needsBank;
    return new Form<HandInHeader>(
      this,
      [
        {
          name: 'DepositBankID',
          key: 'BankName',
          label: texts.bank,
          isShort: isNeeded,
          isNeeded,
          isNullable: !isNeeded,
          type: 'list',
          valueField: 'BankID',
          displayField: 'Bank',
          rows: this.bankStore,
        },
        {
          name: 'BankBranchID',
          key: 'BankBranch',
          label: texts.branch,
          isShort: isNeeded,
          isNeeded,
          isNullable: !isNeeded,
          type: 'list',
          valueField: 'BankBranchID',
          displayField: 'BankBranch',
          more: (branch: object) => (screen.form.values.DepositBankID ? null : screen.lan(branch, 'Bank')),
          /** Those of the chosen bank; all of them before. */
          get rows() {
            const { DepositBankID } = screen.form.values;
            return screen.bankBranchStore.filter(({ BankID }) => !DepositBankID || BankID === DepositBankID);
          },
        },
        { name: 'DateValue', key: 'Date', type: 'date', label: texts.date, isShort: true },
        {
          name: 'Note',
          key: 'Notes',
          type: 'page',
          label: texts.note,
          isShort: true,
          text: ({ Note }) => Note ?? '',
        },
      ],
      { DepositBankID: null, BankBranchID: null, DateValue: toTolkaString(this.now()), Note: null },
    );
  }

  /** Where the money goes. */
  get place(): string {
    const { BankBranchID, DepositBankID } = this.form.values;
    const bank = this.bankStore.find(({ BankID }) => BankID === DepositBankID);
    const branch = this.bankBranchStore.find((one) => one.BankBranchID === BankBranchID);
    return [bank && this.lan(bank, 'Bank'), branch && this.lan(branch, 'BankBranch')]
      .filter(Boolean)
      .join(' · ');
  }

  get total(): string {
    return this.utils.moneyText(this.count.totals.TotalPaymentCountedValue);
  }

  titlebarTotal = () => this.utils.money(this.count.totals.TotalPaymentCountedValue);

  /** Receipts were cancelled, or new data have come. */
  onPanelChange = (): Promise<void> => this.count.read();

  onHeaderTap = async (tap: KeyTap): Promise<void> => {
    await this.#changeHeader(tap);
    this.unsaved.keep();
  };
  async #changeHeader(tap: KeyTap): Promise<void> {
    const { bankBranchStore, form, tolka } = this;
    const { values } = form;
    if (tap.key === 'Notes') {
      const answer = await tolka.showMoreInfo({ labelTitle: 'noteMessage', PaymentNote: values.Note });
      if (answer) values.Note = answer.PaymentNote || null;
      return;
    }
    await form.onTap(tap);
    const branch = bankBranchStore.find(({ BankBranchID }) => BankBranchID === values.BankBranchID);
    if (!branch || branch.BankID === values.DepositBankID) return;
    // A branch tells its bank, and does not belong to another one.
    if (tap.key === 'BankBranch') values.DepositBankID = branch.BankID;
    else values.BankBranchID = null;
  }

  onLabelTap = async ({ key }: KeyTap): Promise<void> => {
    if (key === 'Reset') this.count.reset();
    if (key === this.kind.key) await confirmHandIn(this);
  };

  onBackButtonTap = (): Promise<boolean> => this.unsaved.stays();
}

export type { HandInController };

export class BankDepositController extends HandInController {
  readonly kind = handInKinds.bank;
}

export class CashCollectionController extends HandInController {
  readonly kind = handInKinds.company;
}
