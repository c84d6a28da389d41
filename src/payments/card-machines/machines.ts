/** The card machines of this device, as its screen and the counter know them. One of them is the default. */
import { readObject } from '../../base/encodings.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import { isOwn } from '../../data/sync/upload/queries.ts';
import {
  bfruSpanMachine,
  type SpanMachine,
  type SpanMachineConnectionMode,
} from '../../data/tables/cardMachines.ts';

const MACHINES = sql<SpanMachine>`
  SELECT * FROM bfrdSpanMachine ORDER BY SpanMachineIsDefault DESC, SpanMachineDescription, Id`;
const CONNECTIONS = sql<SpanMachineConnectionMode>`SELECT * FROM bfrdSpanMachineConnectionMode`;

/** The default comes first. */
export const getSpanMachines = (tx: Transaction): Promise<SpanMachine[]> => tx.getData(MACHINES);

// How a machine is reached ---------------------------------------------------------------------------------------------

/** What every machine has to be told, by the way that leads to it. */
export const connections = {
  ipAddress: { mode: 1, parameters: ['IPAddress', 'Port'] },
  com: { mode: 2, parameters: ['Port', 'Rate', 'Parity', 'DataBits', 'StopBits'] },
} as const;
export type Connection = keyof typeof connections;

export const connectionOf = ({
  SpanMachineConnectionModeID: mode,
}: Pick<SpanMachine, 'SpanMachineConnectionModeID'>): Connection =>
  mode === connections.com.mode ? 'com' : 'ipAddress';

/** The parameters of each way: those that are always needed, and what the company wants to know besides. */
export async function getConnectionParameters(
  tx: Transaction,
): Promise<Record<Connection, readonly string[]>> {
  const defined = await tx.getData(CONNECTIONS);
  const namesOf = (connection: Connection): string[] => {
    const { mode, parameters } = connections[connection];
    const row = defined.find(({ SpanMachineConnectionModeID }) => SpanMachineConnectionModeID === mode);
    const { params } = readObject(row?.SpanMachineConnectionModeParamJson);
    const more = Array.isArray(params) ? params.map(({ name }: { name: string }) => name) : [];
    return [...new Set([...parameters, ...more])];
  };
  return { ipAddress: namesOf('ipAddress'), com: namesOf('com') };
}

// Saving ---------------------------------------------------------------------------------------------------------------

/** Takes the place of what was saved of the machine before. A new default ends that of the others; without any, this machine is it. */
export async function writeMachine(tx: Transaction, save: DocumentSave, machine: SpanMachine): Promise<void> {
  const others = (await getSpanMachines(tx)).filter(
    ({ SpanMachineID }) => SpanMachineID !== machine.SpanMachineID,
  );
  const defaults = others.filter(({ SpanMachineIsDefault }) => SpanMachineIsDefault === 1);
  const isDefault = machine.SpanMachineIsDefault === 1 || defaults.length === 0;
  const changed: SpanMachine[] = [
    { ...machine, SpanMachineIsDefault: isDefault ? 1 : 0 },
    ...(isDefault ? defaults.map((other) => ({ ...other, SpanMachineIsDefault: 0 as const })) : []),
  ];
  await save.replace(
    bfruSpanMachine,
    changed.map((one) => ({ ...one, SpanMachineCreationDate: save.date })),
  );
}

const CHOSEN = `SELECT SpanMachineID FROM bfruSpanMachine
  WHERE SpanMachineIsDefault = 1 AND _IsUploaded IS NOT 1 AND ${isOwn()}`;

/** After a download: the default that was chosen here is the only one, whatever the company has chosen meanwhile. */
export const keepDefaultMachine = (tx: Transaction): Promise<number> =>
  tx.executeSql(
    `UPDATE bfrdSpanMachine SET SpanMachineIsDefault = SpanMachineID IN (${CHOSEN}) WHERE EXISTS (${CHOSEN})`,
  );
