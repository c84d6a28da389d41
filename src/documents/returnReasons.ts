/** Why goods go back to the vendor: asked for the whole return as the company wants it, and saved with it. */
import type { App } from '../app.ts';
import { messages } from '../base/translations.ts';
import type { DocumentName } from '../core/product/posting.ts';
import type { Approval, ApprovalDetails, Approvals } from '../ui/access-card/Approvals.ts';

messages({
  RTVMsg: [
    'Why do these goods go back?',
    'ما سبب إرجاع هذه البضاعة؟',
    'Pourquoi ces articles repartent-ils ?',
  ],
});

const OPERATION = 'RTVREASON';
const ONE_OF_THE_LIST = 4;

type Ask = (approvals: Approvals, details: ApprovalDetails) => Promise<Approval | undefined>;

const askReasons =
  (HHEntryReasonsMode?: number): Ask =>
  (approvals) =>
    approvals.askReasons(OPERATION, {
      messageCode: 'RTVMsg',
      ...(HHEntryReasonsMode && { HHEntryReasonsMode }),
    });

const askSupervisor =
  (more: ApprovalDetails = {}): Ask =>
  (approvals, details) =>
    approvals.ask(OPERATION, { messageCode: 'RTVMsg', CheckOnlineACReasonFirst: 1, ...details, ...more });

/** By the values of `ReturnToVendorReasonMode`. With others nobody is asked. */
const WAYS: Readonly<Record<number, Ask>> = {
  2: askReasons(),
  3: askSupervisor(),
  4: askReasons(ONE_OF_THE_LIST),
  5: askSupervisor({ HHEntryReasonsMode: ONE_OF_THE_LIST, ReasonIsHidden: 0 }),
};

/** Nothing where the company does not ask. Who has answered is not asked again for the same goods, or fewer. */
export const wayToAskReturnReasons = ({ tolka }: App): Ask | undefined =>
  WAYS[tolka.getSetting('ReturnToVendorReasonMode', 0)];

/** As rows of `bfruReturnToVendorReason`. */
export const returnReasonRows = ({ VouNumber, VouTypeID }: DocumentName, given: Approval | undefined) =>
  (given?.ReasonList ?? []).map(({ ReasonUseACID }) => ({
    ReasonUseACID,
    ReturnToVendorType: VouTypeID,
    ReturnToVendorNumber: VouNumber,
  }));
