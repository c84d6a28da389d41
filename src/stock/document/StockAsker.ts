import type { ApprovalDetails } from '../../ui/access-card/Approvals.ts';
import type { Objection } from '../../ui/asking/agree.ts';
import { UserAsker } from '../../ui/asking/UserAsker.ts';

/** Supervisors say why they allow something about the van's stock only where the company wants that. */
export class StockAsker extends UserAsker {
  protected override async about(objection: Objection, facts: object): Promise<ApprovalDetails> {
    return { ...(await super.about(objection, facts)), reasons: 'ifWanted' };
  }
}
