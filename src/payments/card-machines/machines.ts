/** The card machines of this device, as its screen and the counter know them. One of them is the default. */
import { readObject } from '../../base/encodings.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import { sql } from '../../data/sql.ts';
import {
  bfrdSpanMachine,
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
  for (const { SpanMachineID } of changed) await tx.deleteData({ bfruSpanMachine: { SpanMachineID } });
  await save.insert(
    bfruSpanMachine,
    changed.map((one) => ({ ...inOrder(one), SpanMachineCreationDate: save.date })),
  );
  await putOwnMachines(tx);
}

const COLUMNS = Object.keys(bfrdSpanMachine.columns);

/** The columns alone: a row that was read has marks of the device as well. */
const inOrder = (machine: SpanMachine) =>
  Object.fromEntries(COLUMNS.map((name) => [name, machine[name as keyof SpanMachine]])) as SpanMachine;

const WAITING = 'bfruSpanMachine WHERE _IsUploaded IS NOT 1';

/** Puts machines that were set up or changed here among those of the company, which may not know them yet. */
export async function putOwnMachines(tx: Transaction): Promise<void> {
  await tx.executeSql(
    `DELETE FROM bfrdSpanMachine WHERE SpanMachineID IN (SELECT SpanMachineID FROM ${WAITING})`,
  );
  await tx.executeSql(`UPDATE bfrdSpanMachine SET SpanMachineIsDefault = 0
    WHERE EXISTS (SELECT 1 FROM ${WAITING} AND SpanMachineIsDefault = 1)`);
  await tx.executeSql(
    `INSERT INTO bfrdSpanMachine (${COLUMNS.join(', ')}) SELECT ${COLUMNS.join(', ')} FROM ${WAITING}`,
  );
}
