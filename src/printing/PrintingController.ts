/** Papers, for the whole app (`app.printing`). What prints them is loaded when the first one is asked for. */
import type { App } from '../app.ts';
import type { Choice } from '../core/messages/Messages.ts';
import type { NumberedVoucher } from '../core/numbering/numbering.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import type { Attempt } from '../data/outcomes.ts';
import type { OwnerPrinter } from '../data/tables/owner.ts';
import type { HeldDocument } from './heldDocuments.ts';
import type { PrintData } from './printData.ts';
import type { PrintedDocument, PrintRecord } from './printedDocument.ts';

/** The values of `ReturnPrintMode`. */
const OnePaper = { whenPaid: 2, always: 3 };
const ON_CREDIT = 3;

export class PrintingController {
  #app: App;

  constructor(app: App) {
    this.#app = app;
  }

  /** Prints a saved document: after it was seen, or at once. False where it has no paper, as the user knows by then. */
  async print(record: PrintRecord | undefined, isDirectPrint = false): Promise<boolean> {
    const { printSaved } = await import('./print.ts');
    return printSaved(this.#app, record, isDirectPrint);
  }

  /**
   * Prints a document of this device that was saved before, and may have been cancelled or rejected since: by the rules of the lists. `print` is
   * for those that were just saved, or have passed these rules.
   */
  async printAgain(record: PrintRecord, isDirectPrint = false): Promise<boolean | undefined> {
    const { printAgain } = await import('../documents/saved/savedKinds.ts');
    return printAgain(this.#app, record, isDirectPrint);
  }

  /** What the paper of a saved document says, for whoever shows it on the screen. */
  async read(record: PrintRecord): Promise<PrintData | undefined> {
    const { readSaved } = await import('./print.ts');
    return readSaved(this.#app, record);
  }

  /** What names a document of a list of the company, for `read` and `print`: with its own answer, where this device does not have it. */
  async find(record: PrintRecord): Promise<PrintRecord | undefined> {
    const { findListed } = await import('./print.ts');
    return findListed(this.#app, record);
  }

  /** Prints a document that a list of the company names. What this device does not have comes from there, or he knows why not. */
  async printListed(record: PrintRecord): Promise<void> {
    const { printListed } = await import('./print.ts');
    return printListed(this.#app, record);
  }

  /** Prints at once what has just been saved under this number. */
  printVoucher(vou: NumberedVoucher, more?: Partial<PrintRecord>): Promise<boolean> {
    const { VouNumber: VoucherNumber, VouTypeCode: VoucherCode, VouTypeID: VoucherType } = vou;
    return this.print({ VoucherCode, VoucherNumber, VoucherType, ...more }, true);
  }

  /**
   * The choice "Print it" for the last question before a save; nothing for whoever may not print such a document. It stands as he has left it
   * at the last one of its kind: some customers want paper, and some salesmen print for all of theirs.
   */
  async offer(code: string): Promise<Choice | undefined> {
    const { core, tolka } = this.#app;
    if (!(await tolka.getVouPri(code, tolka.VouPrivilegPrint))) return undefined;
    const setting = `PrintIschicked${code}`;
    return {
      text: 'boxPrint',
      get isOn() {
        return core.getIntSetting(setting, 0) === 1;
      },
      set isOn(isOn) {
        core.setSetting(setting, isOn ? 1 : 0);
      },
    };
  }

  /**
   * Shows the paper of a document before it is saved. `write` puts its rows into a transaction that is given up afterwards: so a draft
   * says what the saved paper will say.
   */
  async printDraft(record: PrintRecord, write: (tx: Transaction) => Promise<unknown>): Promise<void> {
    const { printDraft } = await import('./print.ts');
    return printDraft(this.#app, record, write);
  }

  /**
   * Goods that come back stand on the paper of the invoice that was made with them: always, or where the customer pays at once. Else each of
   * them has its own.
   */
  isReturnOnInvoice(paymentMethod: number): boolean {
    const mode = this.#app.tolka.getSetting('ReturnPrintMode', 1);
    return mode === OnePaper.always || (mode === OnePaper.whenPaid && paymentMethod !== ON_CREDIT);
  }

  /** What the company has said of goods that came back, and of the invoice that was made with them: this invoice alone. */
  invoiceBeside({ data4 = [], data5 = [], data6 = [], data7 = [], data8 = [] }: HeldDocument): HeldDocument {
    return { data: data4, data1: data5, data2: data6, data3: data7, data7: data8 };
  }

  /** Shows a paper that a screen makes of its own, such as a list. */
  async printPaper(paper: Omit<PrintedDocument, 'codes' | 'isFor'>): Promise<void> {
    const { printPaper } = await import('./print.ts');
    return printPaper(this.#app, paper);
  }

  /** Prints whom the salesman has visited today, and what came of it. */
  async printCoverage(): Promise<void> {
    const { printCoverage } = await import('./coverage.ts');
    return printCoverage(this.#app);
  }

  /** Prints what he has sold today, taken back and been paid. */
  async printDaySummary(): Promise<void> {
    const { printDaySummary } = await import('./daySummary.ts');
    return printDaySummary(this.#app);
  }

  /** Prints a page that shows whether the printer works. Nothing when the company does not allow it here. */
  async printTestPage(printer: OwnerPrinter): Promise<Attempt | undefined> {
    const { printTestPage } = await import('./testPage.ts');
    return printTestPage(this.#app, printer);
  }
}
