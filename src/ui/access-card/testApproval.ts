/** An approval as the dialog answers it, for tests: a supervisor's code, for an operation without reasons. */
import type { Approval } from './Approvals.ts';

export const testApproval = (ACTransCode: string, changes: Partial<Approval> = {}): Approval => ({
  IsUsingAC: 1,
  ACMessage: ACTransCode,
  ACTransRecord: {
    ACTransID: 9,
    ACTransCode,
    IsHaveReasons: 0,
    HHActionID: 1,
    ACTransDescLan1: ACTransCode,
    ACTransDescLan2: ACTransCode,
    ACTransDescLan3: ACTransCode,
    ACTransDescLan4: null,
  },
  ACCode: '4711',
  ACRecord: { ACID: 0, ACBarcode: '' },
  UserID: 4711,
  IsOnline: 1,
  ReasonList: [],
  CustomReason: '',
  ...changes,
});
