/**
 * What the file `deployment.json` beside the app says: where the company service is, for which company this app was set up, and which
 * of the apps it is.
 */
import type { App } from '../../app.ts';
import type { Platform } from '../../platform/platform.ts';
import { type Done, done, failed } from '../outcomes.ts';
import { parseReply } from './companyService.ts';
import { MAP_SETTINGS } from './mapService.ts';

const APP_TYPES = ['Tolka', 'KyAC', 'KyMerchandising', 'KySupervisor', 'TolkaPlus', 'KyStore'] as const;
export type AppType = (typeof APP_TYPES)[number];

const appTypeOf = (name: unknown): AppType | undefined => APP_TYPES.find((one) => one === name);

/** What becomes device settings. */
const DEPLOYMENT_SETTINGS = [
  'url1',
  'url2',
  'url3',
  'dbVersion',
  'customerId',
  'hhType',
  ...MAP_SETTINGS,
  'NearpayPackageName',
  'PaymentTerminalUrl',
  'PrinterUrl',
  'PushSenderId',
  'ZatcaGatewayUrl',
  'KyUpdateUrl',
  'KyUpdateKey',
  'KyGeneralUrl',
  'showHelpNextTime',
] as const;

type Deployment = Partial<Record<(typeof DEPLOYMENT_SETTINGS)[number], string | number>>;

const TIMEOUT = 30_000;
/** For the first screen, which waits for it. */
const SHORT_TIMEOUT = 3_000;

async function readDeployment({ fetch }: Platform, timeout = TIMEOUT): Promise<Deployment | undefined> {
  const options = { cache: 'no-store', signal: AbortSignal.timeout(timeout) } as const;
  const response = await fetch('deployment.json', options);
  const deployment = parseReply<Deployment>(await response.text());
  return response.ok && deployment?.url1 ? deployment : undefined;
}

/** Which app this is. Only a new device has to ask, before its first screen; any other knows it without a network. */
export async function appTypeHere(platform: Platform): Promise<AppType> {
  const { settings } = platform.storage;
  const known = appTypeOf(settings.get('hhType'));
  if (known || settings.has('url1')) return known ?? 'Tolka';
  const deployment = await readDeployment(platform, SHORT_TIMEOUT).catch(() => undefined);
  return appTypeOf(deployment?.hhType) ?? 'Tolka';
}

/** Takes what the deployment says, once in the life of an installation. */
export async function loadDeployment(app: App): Promise<Done> {
  const { core, platform } = app;
  if (core.getSetting('url1')) return done;
  try {
    const deployment = await readDeployment(platform);
    if (!deployment) return failed('InvalidDeployment');
    for (const name of DEPLOYMENT_SETTINGS) {
      const value = deployment[name];
      if (typeof value === 'string' || typeof value === 'number') core.setSetting(name, value);
    }
    if (isAnother(app, deployment)) {
      await beginAnew(app);
      // The page goes: nothing may follow.
      return new Promise(() => {});
    }
    return done;
  } catch {
    return failed('InvalidConnection');
  }
}

/**
 * Looks whether the company has made another app of this device since. It begins anew as that one: at once while nobody is signed in,
 * else with its next start.
 */
export async function followDeployment(app: App): Promise<void> {
  const { core, platform } = app;
  const deployment = await readDeployment(platform).catch(() => undefined);
  const hhType = appTypeOf(deployment?.hhType);
  if (hhType) core.setSetting('hhType', hhType);
  const isSignedOut = core.activePanel?.panelCode.startsWith('core-login');
  if (deployment && isAnother(app, deployment) && isSignedOut) await beginAnew(app);
}

/** A deployment that names no app leaves it as it is. */
const isAnother = ({ core }: App, { hhType }: Deployment): boolean =>
  (appTypeOf(hhType) ?? core.hhType) !== core.hhType;

async function beginAnew({ data, platform }: App): Promise<void> {
  await data.saveSettings();
  platform.device.restart();
}
