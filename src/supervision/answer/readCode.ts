/** What a request code says: which of her salesmen asks, for what, and up to where she may allow it. */
import type { App } from '../../app.ts';
import { addDays } from '../../base/dates.ts';
import type { ACParameter, ACTransaction, SupervisorOwner } from '../../data/tables/accessCards.ts';
import { codeRules } from '../../ui/access-card/codeRules.ts';
import { readRequest } from '../../ui/access-card/codes.ts';
import { getOperation, getParameters, getSalesman, mayAllow } from './queries.ts';

export interface Asked {
  code: string;
  operation: ACTransaction;
  salesman: SupervisorOwner;
  /** What the answer repeats. */
  challenge: string;
  /** What it is about, such as an item and its quantity. */
  values: readonly number[];
  parameters: readonly ACParameter[];
}

type Read = { ok: true; asked: Asked } | { ok: false; message: string };

export async function readCode(app: App, code: string): Promise<Read> {
  const today = app.core.getDate();
  const read = await readOn(app, code, today);
  if (read.ok || read.message === 'InvalidACPrivielge') return read;
  const yesterday = await readOn(app, code, addDays(today, -1));
  return yesterday.ok ? { ok: false, message: 'ACRequestOfYesterday' } : read;
}

async function readOn(app: App, code: string, day: Date): Promise<Read> {
  const rules = codeRules(app, day);
  if (!rules) return { ok: false, message: 'ACCodesNotSetUp' };
  const request = readRequest(rules, code);
  if (!request) return { ok: false, message: 'InvalidACTrans' };
  const { challenge, ownerKey, transKey, values } = request;
  return app.data.transaction(async (tx): Promise<Read> => {
    const operation = await getOperation(tx, transKey);
    if (!operation) return { ok: false, message: 'InvalidACTrans' };
    if (!(await mayAllow(tx, operation.ACTransID))) return { ok: false, message: 'InvalidACPrivielge' };
    const salesman = await getSalesman(tx, ownerKey);
    if (!salesman) return { ok: false, message: 'InvalidSupervisorOwner' };
    const parameters = await getParameters(tx, operation.ACTransID);
    return { ok: true, asked: { code, operation, salesman, challenge, values, parameters } };
  });
}
