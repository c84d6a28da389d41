import type { ApprovalDetails } from '../../ui/access-card/Approvals.ts';
import type { Objection } from '../../ui/asking/agree.ts';
import { UserAsker } from '../../ui/asking/UserAsker.ts';

/** Supervisors say why they allow something about the van's stock where the company wants that alone: `MustSelectCancelVouReason`. */
export class StockAsker extends UserAsker {
  protected override async about(objection: Objection, facts: object): Promise<ApprovalDetails> {
    const isWanted = this.app.tolka.getSetting('MustSelectCancelVouReason', 0) === 1;
    return { ...(await super.about(objection, facts)), ReasonIsHidden: isWanted ? 0 : 1 };
  }
}
