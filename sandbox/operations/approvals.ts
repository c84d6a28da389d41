/** What salesmen ask their supervisor to allow: their devices send requests here, and hers decides about them. */
import { toTolkaString } from '../../src/base/dates.ts';
import type { ACTransaction } from '../../src/data/tables/accessCards.ts';
import { tableOf } from '../data.ts';
import { owners } from '../demo/owners.ts';
import { type Fields, type Owner, operations, type Reply } from '../operation.ts';

interface Request {
  ACRequestID: number;
  OwnerID: number;
  /** "N" while it waits, "A" approved, "R" refused, "C" taken back. */
  ACRequestStatusID: string;
  ACRequestDate: string;
  ApproveTime: string | null;
  /** The answer code of who approved it. */
  SupervisorACCode: string | null;
  [detail: string]: unknown;
}

const detailsOf = (fields: Fields) =>
  Object.fromEntries(
    [3, 4, 5, 6, 7, 8, 9].map((n) => [`ACCustomField${n}`, fields[`accustomfield${n}`] ?? '']),
  );

const UNKNOWN: Reply = { success: false, messageCode: 'InvalidData' };

export default operations(({ masterData, now }) => {
  const requests: Request[] = [];
  const find = ({ acrequestid }: Fields) =>
    requests.find(({ ACRequestID }) => ACRequestID === Number(acrequestid));
  const mayDecide = (request: Request, status: string, owner: Owner): boolean =>
    status === 'C' ? request.OwnerID === owner.id : 'AR'.includes(status) && owner.role === 'supervisor';

  return {
    CreateACCodeRequest: async (fields, owner) => {
      const ACKeyCode = fields.accustomfield1;
      const known = tableOf<ACTransaction>(await masterData(owner), 'bfrdACTransaction');
      const operation = known.find(({ ACTransID }) => ACTransID === Number(fields.actransid));
      if (!operation || !ACKeyCode) return UNKNOWN;
      // A device that has not heard that its request arrived sends it again.
      const sent = requests.find(
        (one) => one.OwnerID === owner.id && one.ACKeyCode === ACKeyCode && one.ACRequestStatusID === 'N',
      );
      if (sent) return { success: true, data: [{ ACRequestID: sent.ACRequestID }] };

      const { TransACKey, ...named } = operation;
      const { OwnerDescLan1, OwnerDescLan2, OwnerDescLan3 } = owners[owner.role];
      const ACRequestID = requests.length + 1;
      requests.push({
        ACRequestID,
        ACKeyCode,
        OwnerID: owner.id,
        ...{ OwnerDescLan1, OwnerDescLan2, OwnerDescLan3 },
        ...named,
        ...detailsOf(fields),
        ACRequestStatusID: 'N',
        ACRequestDate: toTolkaString(now()),
        ApproveTime: null,
        SupervisorACCode: null,
      });
      return { success: true, data: [{ ACRequestID }] };
    },

    GetACRequestStatus: (fields, owner) => {
      const request = find(fields);
      if (!request || request.OwnerID !== owner.id) return UNKNOWN;
      const { ACRequestID, ACRequestStatusID, SupervisorACCode } = request;
      return { success: true, data: [{ ACRequestID, ACRequestStatusID, SupervisorACCode }] };
    },

    /** The first decision holds. The reply tells how the request stood until now. */
    UpdateSupervisorACRequest: (fields, owner) => {
      const { ackey = '', acrequeststatusid = '' } = fields;
      const request = find(fields);
      if (!request || !mayDecide(request, acrequeststatusid, owner)) return UNKNOWN;
      const { ACRequestID, ACRequestStatusID } = request;
      if (ACRequestStatusID === 'N') {
        request.ACRequestStatusID = acrequeststatusid;
        request.ApproveTime = toTolkaString(now());
        if (acrequeststatusid === 'A') request.SupervisorACCode = ackey;
      }
      return { success: true, data: [{ ACRequestID, ACRequestStatusID }] };
    },

    /** Those of today, the newest first: no code outlives its day. */
    GetAvailableRequestedACs: (_, { role }) => {
      const today = toTolkaString(now()).slice(0, 8);
      const ofToday = requests.filter(({ ACRequestDate }) => ACRequestDate.startsWith(today));
      return { success: true, data: role === 'supervisor' ? ofToday.toReversed() : [] };
    },

    /** Limits that only the company can work out. */
    GetACParameters: ({ acparametercode }) => ({
      success: true,
      data: acparametercode === 'ItemDiscount' ? [{ MinValue: 0, MaxValue: 1.5 }] : [],
    }),
  };
});
