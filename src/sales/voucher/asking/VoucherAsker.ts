/** Puts what checks object to before the user, and keeps the approvals that the voucher was given. */
import type { CoreController } from '../../../core/CoreController.ts';
import type { NumberedVoucher } from '../../../core/numbering/numbering.ts';
import type { ScreenController } from '../../../core/screens/ScreenController.ts';
import { Approvals, type Held } from '../../../ui/access-card/Approvals.ts';
import { askSerialStatus } from '../../../ui/serials/askSerialStatus.ts';
import type { Objection } from '../../model/asking.ts';
import type { Line } from '../../model/lines.ts';
import { codeOf, type DocumentRole } from '../../model/save/documents.ts';
import type { Voucher } from '../../model/Voucher.ts';

/** Those that have more answers than yes and no. */
const questions: Record<string, (core: CoreController, params: readonly unknown[]) => Promise<unknown>> = {
  ChangeSerialStatusMsg: async (core, [serial]) =>
    (await askSerialStatus(core, { ItemBatch: String(serial) })) !== undefined,
};

/** Whoever makes a voucher, and keeps it with its approvals. */
interface AskingScreen extends ScreenController {
  voucher: Voucher;
  keep(): void;
}

export class VoucherAsker {
  approvals!: Approvals;
  #screen: AskingScreen;

  constructor(screen: AskingScreen) {
    this.#screen = screen;
    this.restore([]);
  }

  /** Takes up what was allowed before the app was killed. */
  restore(held: Held): void {
    this.approvals = new Approvals(this.#screen.app, held, () => this.#screen.keep());
  }

  /** An approval may be about the item of a line. */
  settle = async (objection: Objection, facts: object): Promise<boolean> => {
    const { core } = this.#screen;
    const { approval, fetch, isNotice, isQuestion, message, params = [] } = objection;
    if (fetch) return fetch();
    if (approval) {
      const isAboutLine = 'line' in facts && !objection.isAboutVoucher;
      return this.#approve(approval, objection, isAboutLine ? (facts.line as Line) : undefined);
    }
    if (isQuestion) {
      const ask = questions[message] ?? (() => core.showConfirmMessage(message, params));
      return (await ask(core, params)) === true;
    }
    await core.showMessage(message, params);
    return isNotice === true;
  };

  async #approve(operation: string, objection: Objection, line: Line | undefined): Promise<boolean> {
    const { covers, details, document, message, params = [], readDetails } = objection;
    const item = covers === 'voucher' ? undefined : line?.ItemID;
    if (objection.isRenewal && !this.approvals.get(operation, item)) return true;
    const vou = document && (await this.#numberOf(document));
    const approval = await this.approvals.ask(
      operation,
      {
        ...(covers && { covers: typeof covers === 'string' ? 'all' : covers }),
        messageCode: message,
        messageParams: params,
        ACCustomField3: this.#screen.voucher.terms.CustomerID,
        ACCustomField4: line?.ItemID ?? null,
        ...(vou && { ACCustomField5: vou.VouTypeID, ACCustomField6: vou.VouNumber }),
        ...details,
        ...(await readDetails?.()),
      },
      item,
    );
    return approval !== undefined;
  }

  /** The number that the document will have. */
  async #numberOf(document: DocumentRole): Promise<NumberedVoucher | undefined> {
    const { data, tolka, voucher } = this.#screen;
    const { edited, LOBID } = voucher.header;
    const code = codeOf(voucher, document);
    if (edited?.VouTypeCode === code) return edited;
    const next = await data.transaction((tx) => tolka.getOwnerVou(tx, code, LOBID));
    return next.ok ? next.vou : undefined;
  }
}
