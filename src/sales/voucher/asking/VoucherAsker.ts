/** Asks about a voucher: the supervisor sees its customer, and the number that the document will have. */
import type { Choice } from '../../../core/messages/Messages.ts';
import type { NumberedVoucher } from '../../../core/numbering/numbering.ts';
import type { ScreenController } from '../../../core/screens/ScreenController.ts';
import type { ApprovalDetails } from '../../../ui/access-card/Approvals.ts';
import type { Objection } from '../../../ui/asking/agree.ts';
import { UserAsker } from '../../../ui/asking/UserAsker.ts';
import { codeOf, type DocumentRole } from '../../model/save/voucherDocuments.ts';
import type { Voucher } from '../../model/Voucher.ts';

/** Whoever makes a voucher. */
interface AskingScreen extends ScreenController {
  voucher: Voucher;
}

export class VoucherAsker extends UserAsker {
  #screen: AskingScreen;
  /** Whether the voucher that is saved is wanted on paper: the last question asks it. */
  paper: Choice | undefined;

  constructor(screen: AskingScreen) {
    super(screen.app);
    this.#screen = screen;
  }

  protected override async about({ document }: Objection): Promise<ApprovalDetails> {
    const vou = document && (await this.#numberOf(document as DocumentRole));
    return {
      ACCustomField3: this.#screen.voucher.terms.CustomerID,
      ...(vou && { ACCustomField5: vou.VouTypeID, ACCustomField6: vou.VouNumber }),
    };
  }

  async #numberOf(document: DocumentRole): Promise<NumberedVoucher | undefined> {
    const { data, tolka, voucher } = this.#screen;
    const { edited, LOBID } = voucher.header;
    const code = codeOf(voucher, document);
    if (edited?.VouTypeCode === code) return edited;
    const next = await data.transaction((tx) => tolka.getOwnerVou(tx, code, LOBID));
    return next.ok ? next.vou : undefined;
  }
}
