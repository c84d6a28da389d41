/** Where the company service is, and for which company this app was set up: the file `deployment.json` beside the app. */
import type { App } from '../../app.ts';
import { parseReply } from './companyService.ts';
import { MAP_SETTINGS } from './maps.ts';
import { type Done, done, failed } from './outcomes.ts';

const TIMEOUT = 30_000;

const SETTINGS = [
  'url1',
  'url2',
  'url3',
  'dbVersion',
  'customerId',
  ...MAP_SETTINGS,
  'NearpayPackageName',
  'PaymentTerminalUrl',
  'PushSenderId',
  'KyUpdateUrl',
  'KyUpdateKey',
  'KyGeneralUrl',
  'showHelpNextTime',
] as const;

type Deployment = Partial<Record<(typeof SETTINGS)[number], string | number>>;

export async function loadDeployment({ core, platform }: App): Promise<Done> {
  if (core.getSetting('url1')) return done;
  try {
    const response = await platform.fetch('deployment.json', {
      cache: 'no-store',
      signal: AbortSignal.timeout(TIMEOUT),
    });
    const deployment = parseReply<Deployment>(await response.text());
    if (!response.ok || !deployment?.url1) return failed('InvalidDeployment');
    for (const name of SETTINGS) {
      const value = deployment[name];
      if (typeof value === 'string' || typeof value === 'number') core.setSetting(name, value);
    }
    return done;
  } catch {
    return failed('InvalidConnection');
  }
}
