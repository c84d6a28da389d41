/** What the loyalty service knows of the rewards that technicians ask for. */
import type { App } from '../../app.ts';
import { loyaltyUser, notedPayouts, type RewardRequest } from '../../core/product/notedPayouts.ts';
import { loyaltyTime } from '../../data/sync/loyaltyService.ts';

/** With all that a list tells of them. */
export interface ToldRequest extends RewardRequest {
  /** The names of a gift as JSON, since it may be no item of this salesman. */
  GiveawayReferenceItemInfo?: string | null;
  /** His name as he writes it himself. */
  SystemUserNameLocael?: string | null;
}

/** How many requests wait at a customer. */
export interface WaitingCustomer {
  ReferenceCustomerID: number | null;
  RequestCount: number;
}

/** Runs a routine under his name. Nothing when the service does not answer, or does not know him. */
export async function askService<Row extends object>(
  { data, sync }: App,
  routineName: string,
  routineParams: object,
): Promise<Row[] | undefined> {
  const user = await data.transaction(loyaltyUser);
  const answer = user && (await sync.getRoutine<Row>({ token: user.Token, routineName, routineParams }));
  return answer?.ok ? answer.data : undefined;
}

/** The state of a request that the service does not know any more. */
export const NOWHERE = 0;

/** The requests at a customer: those that wait, and what has become of others today. With `isToday` only those that were made today. */
export async function readRequests(
  app: App,
  ReferenceCustomerID: number,
  isToday = false,
): Promise<ToldRequest[] | undefined> {
  // A technician may have confirmed on an earlier day what is still noted here.
  const noted = notedPayouts(app.core).filter((payout) => payout.ReferenceCustomerID === ReferenceCustomerID);
  const since = [loyaltyTime(app.utils.getToday()), ...noted.map((payout) => payout.RequestDateTime)];
  const [FromDate] = since.sort();
  const params = { ReferenceCustomerID, isToday, FromDate };
  const told = await askService<ToldRequest>(app, 'General.RequestByCustomerGet', params);
  if (!told) return undefined;
  // A technician who has moved is listed elsewhere.
  for (const { isBack: _, isHeard: __, ...payout } of noted) {
    const { RequestID } = payout;
    if (told.some((request) => request.RequestID === RequestID)) continue;
    const states = await askService<{ RequestStatusID: number }>(app, 'General.RequestStatusGet', {
      RequestID,
    });
    if (!states) return undefined;
    told.push({
      ...payout,
      RequestStatusID: states[0]?.RequestStatusID ?? NOWHERE,
      ModifiedOn: loyaltyTime(app.core.getDate()),
    });
  }
  return told;
}
