/** What the loyalty service knows of the rewards that technicians ask for. */
import type { App } from '../../app.ts';
import { loyaltyUser, notedPayouts, type RewardRequest } from '../../core/product/notedPayouts.ts';
import { asRows } from '../../data/sync/asRows.ts';
import { loyaltyTime } from '../../data/sync/loyaltyService.ts';
import { decimal, int, isNumeric, text } from '../../data/tables/table.ts';

/** With all that a list tells of them. */
export interface ToldRequest extends RewardRequest {
  /** His name as he writes it himself. */
  SystemUserNameLocael?: string | null;
}

const columns = {
  RequestID: text,
  RequestNumber: text,
  RequestDateTime: text,
  RequestValue: decimal,
  RequestStatusID: int,
  IsGiveaway: int,
  GiveawayReferenceItemID: int.null,
  SystemUserID: text,
  SystemUserName: text.null,
  SystemUserNameLocael: text.null,
  ReferenceCustomerID: int,
  ResponseBySystemUserID: text.null,
  ModifiedOn: text,
};
const NEEDED = [
  'RequestID',
  'RequestValue',
  'RequestStatusID',
  'SystemUserID',
  'ReferenceCustomerID',
] as const;

/** The service may write numbers as texts, and the other way round. */
const inOwnKinds = (row: object): object =>
  Object.fromEntries(
    Object.entries(row).map(([name, value]) => {
      const { ColumnType = 'nvarchar' } = columns[name as keyof typeof columns] ?? {};
      if (isNumeric(ColumnType)) return [name, typeof value === 'string' && value ? Number(value) : value];
      return [name, typeof value === 'number' ? String(value) : value];
    }),
  );

/** What no box can hold, such as half a gift or less than nothing, nobody pays. */
const isPayable = ({ IsGiveaway, RequestValue }: RewardRequest): boolean =>
  RequestValue > 0 && (!IsGiveaway || Number.isInteger(RequestValue));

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
  const answer = await askService(app, 'General.RequestByCustomerGet', params);
  if (!answer) return undefined;
  const told: ToldRequest[] = asRows({ columns }, answer.map(inOwnKinds), NEEDED).filter(isPayable);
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
      RequestStatusID: Number(states[0]?.RequestStatusID ?? NOWHERE),
      // The clock of the phone may be behind.
      ModifiedOn: [payout.ModifiedOn, loyaltyTime(app.core.getDate())].sort()[1]!,
    });
  }
  return told;
}
