/**
 * The older way for work to come in: all at once, as a package or as text, and then taken over in procedures that the device
 * asks for one after another. Companies that want it set `MobileSynchMechanism` to 1.
 */
import { unzipSync } from 'fflate';
import { isNumeric } from '../../src/data/tables/table.ts';
import { type Fields, type Owner, operations, type Reply, refusalOf } from '../operation.ts';
import type { Batch, Refusal, Uploaded } from '../records.ts';
import { openDatabase } from '../sqlite.ts';
import { tableByName } from '../tables.ts';

const isLog = (table: string): boolean => table.toLowerCase() === 'bfruhhuserlog';

/** By their names, the tables that each takes. */
const PROCEDURES: Record<string, (table: string) => boolean> = {
  spSaveUserLog: isLog,
  spSaveDocuments: (table) => !isLog(table),
};

export default operations(({ records, refusals, changed, preparationSteps }) => {
  /** In the order of their arrival. */
  const packages = new Map<string, { place: number; file: Uint8Array }>();
  /** What was read last from each device of a salesman: from there procedures take. */
  const deliveries = new Map<string, Delivery>();
  const senderOf = ({ deviceid = '' }: Fields, { id }: Owner) => `${id} ${deviceid}`;
  /** How often each job was asked for. */
  const asked = new Map<string, number>();

  /** A job needs its time. */
  function progressOf(job: string): Reply | undefined {
    const steps = asked.get(job) ?? 0;
    asked.set(job, steps + 1);
    if (steps >= preparationSteps) return undefined;
    return { success: true, Status: 'None', StatusProgress: Math.round((100 * steps) / preparationSteps) };
  }

  return {
    SetSyncStream: ({ syncguid = '' }, _, file) => {
      packages.set(syncguid, { place: packages.size, file });
      return { success: true };
    },
    SyncUpload: async (fields, owner) => {
      const { syncguid = '' } = fields;
      const sender = senderOf(fields, owner);
      const sent = packages.get(syncguid);
      // One that is asked for late must not take the place of a newer one.
      if (!sent || sent.place < (deliveries.get(sender)?.place ?? 0))
        return { success: true, Status: 'Aborted' };
      const progress = progressOf(syncguid);
      if (progress) return progress;
      const content = await contentOf(sent.file);
      deliveries.set(sender, { id: syncguid, place: sent.place, content, parcels: parcelsIn(fields) });
      return { success: true, Status: 'Finished', UploadedTables: proceduresFor(content) };
    },
    FullUploadJS: (fields, owner) => {
      const content = readStream(fields.uploaddata ?? '');
      deliveries.set(senderOf(fields, owner), {
        id: crypto.randomUUID(),
        place: packages.size,
        content,
        parcels: parcelsIn(fields),
      });
      return new Response(proceduresFor(content).join(','));
    },
    SyncUploadFinish: async (fields, owner) => {
      const { spname = '', deviceid } = fields;
      const { id, content, parcels } = deliveries.get(senderOf(fields, owner)) ?? NOTHING;
      const takes = PROCEDURES[spname];
      if (!takes) return { success: false, messageCode: 'OperationNotSupported' };
      const progress = progressOf(`${id} ${spname}`);
      if (progress) return progress;
      const taken = await records;
      /** The rows that it does not take, with what it has something against. */
      const left = new Set<unknown>();
      const own = Object.entries(content).filter(([table]) => takes(table));
      const RefusedRows: Refusal[] = [];
      for (const parcel of parcelsOf(own, parcels)) {
        const refusal = refusalOf({ refusals, records: taken }, parcel, owner, deviceid);
        if (!refusal) continue;
        RefusedRows.push(refusal);
        await taken.refuse(owner.id, parcel, refusal, deviceid);
        for (const { d } of Object.values(parcel)) for (const row of d) left.add(row);
      }
      const wanted = own.map(([table, { f, d }]) => [table, { f, d: d.filter((row) => !left.has(row)) }]);
      await taken.take(owner.id, `${id} ${spname}`, Object.fromEntries(wanted), deviceid);
      changed();
      return { success: true, Status: 'Finished', RefusedRows };
    },
    GetLastDateAfterEachSync: async (_, owner) => {
      const dates = (await records).rows('bfruHHUserLog', owner.id).map(({ HHLogDate }) => String(HHLogDate));
      return new Response(dates.sort().at(-1) ?? '');
    },
    SyncBackup: async ({ syncguid = '' }, owner) => {
      const sent = packages.get(syncguid);
      if (!sent) return { success: false, messageCode: 'damagedPackage' };
      await (await records).keep(owner.id, `backup-${owner.id}.zip`, sent.file);
      return { success: true };
    },
  };
});

/** As the device reads it: the name of the procedure, and its tables. */
const proceduresFor = (content: Batch): string[] =>
  Object.entries(PROCEDURES)
    .map(([name, takes]) => [name, ...Object.keys(content).filter(takes)])
    .filter(({ length }) => length > 1)
    .map((words) => words.join(' '));

/** What a device has sent at once. */
interface Delivery {
  id: string;
  place: number;
  content: Batch;
  /** For each table, which of the rows belong together: those with the same number. */
  parcels: Record<string, number[]>;
}
const NOTHING: Delivery = { id: '', place: 0, content: {}, parcels: {} };

const parcelsIn = ({ parcels = '{}' }: Fields): Delivery['parcels'] => JSON.parse(parcels);

/** The rows that the company takes together or not at all. */
function parcelsOf(tables: readonly [name: string, Batch[string]][], numbers: Delivery['parcels']): Batch[] {
  const parcels = new Map<number | undefined, Batch>();
  for (const [table, { f, d }] of tables) {
    for (const [index, row] of d.entries()) {
      const number = numbers[table]?.[index];
      const one = parcels.get(number) ?? {};
      one[table] = { f, d: [...(one[table]?.d ?? []), row] };
      parcels.set(number, one);
    }
  }
  return [...parcels.values()];
}

async function contentOf(archive: Uint8Array): Promise<Batch> {
  const database = await openDatabase(Object.values(unzipSync(archive))[0]);
  try {
    const tables = database.selectValues("SELECT name FROM sqlite_master WHERE type = 'table'") as string[];
    return Object.fromEntries(
      tables.map((table) => {
        const f: string[] = [];
        const d = database.exec(`SELECT * FROM "${table}"`, {
          rowMode: 'array',
          columnNames: f,
          returnValue: 'resultRows',
        });
        return [table, { f, d: d as Uploaded[string][][] }];
      }),
    );
  } finally {
    database.close();
  }
}

/** Each table as its name, its columns, how many rows and columns there are, and the values as text. */
function readStream(stream: string): Batch {
  const content: Batch = {};
  const fields = stream.split('~');
  while (fields.length > 3) {
    const [table = '', names = '', rows, columns] = fields.splice(0, 4);
    const f = names.split(',');
    const { columns: types = {}, key = [] } = tableByName(table) ?? {};
    const d = Array.from({ length: Number(rows) }, () =>
      fields.splice(0, Number(columns)).map((text, index) => {
        const name = f[index]!;
        // An empty text and none look alike. A key has no column without a value.
        if (text === '') return key.includes(name) ? '' : null;
        return name === 'Id' || (types[name] && isNumeric(types[name].ColumnType)) ? Number(text) : text;
      }),
    );
    content[table] = { f, d };
  }
  return content;
}
