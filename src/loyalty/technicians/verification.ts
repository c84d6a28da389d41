/** Whether technicians have proved to the loyalty service who they are. A salesman asks it to find out, or takes that back. */
import type { App } from '../../app.ts';
import { namesFrom } from '../../base/names.ts';
import { loyaltyUser } from '../../core/product/notedPayouts.ts';
import { loyaltyTime, UpdateType } from '../../data/sync/loyaltyService.ts';
import { askService } from '../redemption/readRequests.ts';

/**
 * The service's flags may be numbers or booleans, so they are tested for being truthy and not
 * compared with 1 or `true`.
 */
interface Told {
  SystemUserID: string;
  IsSystemUserVerified: number | boolean;
  SystemUserVerificationDate: string | null;
  PendingRequest: number | boolean;
}
/**
 * The screen uses these values as keys of its texts as well.
 */
export type Verification = 'verified' | 'isOld' | 'pending' | 'unverified';

/** `VerificationRequestStatusID`. */
const WANTED = 2;
const WITHDRAWN = 4;
/** A verification is good for so many whole months. */
const MONTHS = 6;

/** By the technicians' ids in small letters; nothing without the service. */
export async function readVerifications(app: App): Promise<Map<string, Verification> | undefined> {
  // Asks about the visited customer only, so the map says nothing of technicians elsewhere.
  const ReferenceCustomerID = app.core.getIntSetting('VisitCustomerID', 0);
  const told = await askService<Told>(app, 'Security.SystemUserVerificationStatusGet', {
    ReferenceCustomerID,
  });
  // Whoever looks up an id must put it in small letters first. An empty answer gives an empty map,
  // which is not the same as `undefined` for no answer.
  return (
    told && new Map(told.map((one) => [one.SystemUserID.toLowerCase(), standing(one, app.core.getDate())]))
  );
}

/**
 * The order decides: an open request counts as pending even for somebody who is verified already.
 */
function standing(
  { IsSystemUserVerified, PendingRequest, SystemUserVerificationDate }: Told,
  now: Date,
): Verification {
  if (PendingRequest) return 'pending';
  if (!IsSystemUserVerified) return 'unverified';
  const since = new Date(SystemUserVerificationDate ?? '');
  // Counts calendar months, and the next line takes one off while the day is not reached. Verified
  // on 10 January, he has 7 - 1 = 6 on 9 August and is still `verified`. On 10 August he has 7,
  // which is over `MONTHS`, and becomes `isOld`.
  const months = (now.getFullYear() - since.getFullYear()) * 12 + now.getMonth() - since.getMonth();
  return months - (now.getDate() < since.getDate() ? 1 : 0) > MONTHS ? 'isOld' : 'verified';
}

/**
 * `false` covers both a device without a loyalty user, where nothing is sent, and an upload that
 * did not succeed.
 */
export async function askVerification(app: App, SystemUserID: string): Promise<boolean> {
  const { core, data, sync, tolka } = app;
  const { owner, user } = await data.transaction(async (tx) => ({
    user: await loyaltyUser(tx),
    owner: await tolka.getOwner(tx),
  }));
  if (!user) return false;
  // Links the request with its log entry, which has an id of its own besides.
  const VerificationRequestID = crypto.randomUUID();
  const ModifiedOn = loyaltyTime(core.getDate());
  // Shared by both rows, so that status, owner and time cannot differ between them.
  const wanted = {
    VerificationRequestStatusID: WANTED,
    ReferenceOwnerID: core.getIntSetting('ownerId', 0),
    ModifiedOn,
  };
  const ReferenceOwnerInfo = JSON.stringify(namesFrom(owner, 'OwnerDesc'));
  return sync.uploadUpdate(user.Token, UpdateType.technicians, {
    Security_SystemUserVerificationRequest: [
      { VerificationRequestID, SystemUserID, ...wanted, ReferenceOwnerInfo, CreatedOn: ModifiedOn },
    ],
    Security_SystemUserVerificationRequestLog: [
      { VerificationRequestLogID: crypto.randomUUID(), VerificationRequestID, ...wanted },
    ],
  });
}

/**
 * Any answer counts as success, even an empty one. Only `undefined` means that it did not work.
 */
export const withdrawVerification = async (app: App, ReferenceUserID: string): Promise<boolean> =>
  (await askService(app, 'Security.SystemUserVerificationStatusUpdate', {
    ReferenceUserID,
    VerificationRequestStatusID: WITHDRAWN,
    ReferenceOwnerID: app.core.getIntSetting('ownerId', 0),
  })) !== undefined;
