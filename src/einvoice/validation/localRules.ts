/** What the tax authority's own rules say of an e-invoice, where its gateway cannot be asked. The company sends them with its settings. */
import type { App } from '../../app.ts';
import { unpack } from '../packed.ts';

/** How long they may take on a slow phone, in milliseconds. */
const PATIENCE = 60_000;

/** The sentences of the rules that it breaks; none where all hold, or there are no rules. */
export async function brokenRules({ tolka }: App, document: string): Promise<string[]> {
  const { ZatcaKsaRule, ZatcaUblRule } = tolka.zatcaSetting ?? {};
  const broken: string[] = [];
  for (const rules of [ZatcaUblRule, ZatcaKsaRule])
    if (rules) broken.push(...failuresIn(await reportOf(unpack(rules), document)));
  return broken;
}

function reportOf(rules: string, document: string): Promise<string> {
  const worker = new Worker(new URL('./rulesWorker.ts', import.meta.url), { name: 'rules' });
  return new Promise<string>((resolve, reject) => {
    const giveUp = setTimeout(() => reject(new Error('The rules take too long')), PATIENCE);
    worker.onmessage = ({ data }) => {
      clearTimeout(giveUp);
      resolve(data);
    };
    worker.onerror = ({ message }) => {
      clearTimeout(giveUp);
      reject(new Error(message));
    };
    worker.postMessage({ rules, document });
  }).finally(() => worker.terminate());
}

/** Each broken rule is a `failed-assert`, whose texts say what it is about. */
function failuresIn(report: string): string[] {
  const { documentElement } = new DOMParser().parseFromString(report, 'text/xml');
  return [...documentElement.children]
    .filter(({ localName }) => localName === 'failed-assert')
    .map(({ textContent }) => (textContent ?? '').replace(/\s+/g, ' ').trim());
}
