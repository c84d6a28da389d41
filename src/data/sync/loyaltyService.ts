/** The loyalty service has an address, a sign-in and a form of answers of its own. */
import type { App } from '../../app.ts';
import { textOf } from './compressed.ts';

export interface Routine {
  routineName: string;
  routineParams: object;
  /** The sign-in of the user at that service. */
  token: string;
}

export type RoutineAnswer<Row> = { ok: true; data: Row[] } | { ok: false };

/** The names of the columns with their places, and the rows as bare values. */
interface ResultTable {
  f: Record<string, number>;
  d: unknown[][];
}

/** How long the service may take to answer, in milliseconds. */
const TIMEOUT = 30_000;

/** Runs one of the service's routines and answers its rows. */
export async function getRoutine<Row extends object>(
  { core, platform, tolka }: App,
  { routineName, routineParams, token }: Routine,
): Promise<RoutineAnswer<Row>> {
  const TerminalID = core.getSetting('TerminalID');
  try {
    const response = await platform.fetch(`${tolka.getSetting('FoilServiceURL', '')}Sync/ExecuteRoutine`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', Authorization: `bearer ${token}` },
      body: JSON.stringify({
        RoutineName: routineName,
        RoutineParams: routineParams,
        ...(TerminalID ? { TerminalID } : {}),
      }),
      signal: AbortSignal.timeout(TIMEOUT),
    });
    if (!response.ok) return { ok: false };
    const reply = JSON.parse(textOf(new Uint8Array(await response.arrayBuffer()))) as { data0?: ResultTable };
    return { ok: true, data: reply.data0 ? rowsOf<Row>(reply.data0) : [] };
  } catch {
    return { ok: false };
  }
}

const rowsOf = <Row>({ f, d }: ResultTable): Row[] =>
  d.map(
    (values) => Object.fromEntries(Object.entries(f).map(([name, place]) => [name, values[place]])) as Row,
  );
