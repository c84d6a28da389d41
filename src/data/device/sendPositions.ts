/** Brings positions to the company one by one, for companies that want to see at once where their salesmen are. */
import type { App } from '../../app.ts';
import { toSqlDateFormat } from '../../base/dates.ts';
import { sql } from '../sql.ts';
import { ownerOfData } from '../sync/upload/deviceRows.ts';
import type { GpsLog } from '../tables/activityLog.ts';

/** What was made for another salesman goes out under his name, with other work. */
const NEXT = sql<GpsLog & { Id: number }, [ownerId: number, after: number]>`
  SELECT Id, GpsLogDate, HHUserID, Latitude, Longitude, Accuracy, GpsFullInfo FROM bfruGpsLog
  WHERE _IsUploaded = 0 AND coalesce(_OwnerID, ?1) = ?1 AND Id > ?2 ORDER BY Id LIMIT 1`;

/** Unless an upload has packed the row meanwhile, which then settles it. */
const MARK_SENT = 'UPDATE bfruGpsLog SET _IsUploaded = 1, _OwnerID = ? WHERE Id = ? AND _IsUploaded = 0';

const REQUEST = { silent: true, followsUp: true, standard: ['dbVersion', 'companyId', 'ownerId'] } as const;

/**
 * One that the company refuses waits on, and holds up no other. Without a connection all wait for the next position, or for
 * the next upload.
 */
export async function sendPositions({ core, data, sync }: App): Promise<void> {
  if (!(await sync.connect({ silent: true })).ok) return;
  const ownerId = core.getIntSetting('ownerId', 0);
  // They go out under his name, with his other work.
  if ((await data.transaction(ownerOfData)) !== ownerId) return;
  const nextAfter = (id: number) => data.transaction((tx) => tx.getRecord(NEXT, ownerId, id));
  for (let next = await nextAfter(0); next; next = await nextAfter(next.Id)) {
    const { Id, GpsLogDate: insertDate, ...row } = next;
    const JsonData = JSON.stringify({ GpsLogDate: toSqlDateFormat(insertDate), ...row, insertDate });
    const sent = await sync.request('UploadGpsRecord', { JsonData }, REQUEST);
    if (sent.ok) await data.transaction((tx) => tx.executeSql(MARK_SENT, [ownerId, Id]));
    else if (sent.reason !== 'refused') return;
  }
}
