/** The device's files, and their way from and to the company. */
import type { App } from '../../app.ts';
import { addDays, getDateMonth, toDateTolkaString, toTolkaString } from '../../base/dates.ts';
import type { Platform } from '../../platform/platform.ts';
import { attempt, messageOf } from '../outcomes.ts';
import { sql } from '../sql.ts';
import { DOWNLOAD_FAULT, ownersOfDevice } from '../sync/queries.ts';
import { tables } from '../tables/index.ts';
import { isDeviceMade } from '../tables/table.ts';
import { printPdf } from './handOver.ts';

/** Where a download waits until its data are in use. */
export const DOWNLOADED_PACKAGE = 'sync/download.zip';
/** Packages on their way to the company. */
export const UPLOAD_PACKAGE = 'sync/upload.zip';
export const BACKUP_PACKAGE = 'sync/backup.zip';

export interface FileName {
  fileName: string;
}

export interface WrittenFile extends FileName {
  fileData: string | Uint8Array;
}

interface Transfer extends FileName {
  fileUrl: string;
  params?: Record<string, string | number | null>;
  headers?: Record<string, string>;
}

export interface Download extends Transfer {
  /** `total` is 0 while the size is not known. */
  onProgress?: (progress: { loaded: number; total: number }) => void;
}

export interface Upload extends Transfer {
  onProgress?: (progress: { loaded: number; total: number }) => void;
}

/** What the server has answered. `isRefused` tells that it did answer, if only with an error. */
export type SentFile = { ok: true; text: string } | { ok: false; message: string; isRefused?: boolean };

export interface Copy extends FileName {
  fileUri: string;
  dirUri: string;
  moveFile?: boolean;
}

/** How long a transfer may stand still, in milliseconds. It may take longer in all. */
const STALLED_MS = 60_000;

/** The slowest line that counts, in bytes per millisecond. One that needs longer than a request may take would never get it out. */
const SLOWEST_LINE = 2;

/** The milliseconds that sending so many bytes may take. */
export const timeToSend = ({ core }: App, size: number): number =>
  core.getIntSetting('UrlTimeout', 30_000) + Math.round(size / SLOWEST_LINE);

/** An earlier file of the name stays until the new one is complete. */
export const downloadFile = (
  { platform }: App,
  { fileUrl, fileName, params = {}, headers = {}, onProgress }: Download,
) =>
  attempt(async () => {
    const stalled = new AbortController();
    const watch = () => setTimeout(() => stalled.abort(), STALLED_MS);
    let timer = watch();
    try {
      const query = formOf(params).toString();
      const address = query ? `${fileUrl}?${query}` : fileUrl;
      const response = await platform.fetch(address, { headers, signal: stalled.signal });
      if (!response.ok || !response.body) throw new Error(`${response.status} ${response.statusText}`.trim());
      const total = Number(response.headers.get('Content-Length'));
      const content = counted(response.body, (loaded) => {
        clearTimeout(timer);
        timer = watch();
        onProgress?.({ loaded, total });
      });
      await platform.storage.files.write(fileName, content);
    } finally {
      clearTimeout(timer);
    }
  });

export async function uploadFile(
  app: App,
  { fileUrl, fileName, params = {}, headers = {}, onProgress }: Upload,
): Promise<SentFile> {
  const { platform } = app;
  try {
    const content = await contentOf(platform, fileName);
    const body = new FormData();
    for (const [name, value] of formOf(params)) body.append(name, value);
    body.append('file', new Blob([content]), fileName.split('/').at(-1));
    const signal = AbortSignal.timeout(timeToSend(app, content.length));
    const response = platform.sendForm
      ? await platform.sendForm(fileUrl, body, { headers, signal, onProgress })
      : await platform.fetch(fileUrl, { method: 'POST', headers, body, signal });
    if (response.ok) return { ok: true, text: await response.text() };
    return { ok: false, message: `${response.status} ${response.statusText}`.trim(), isRefused: true };
  } catch (error) {
    return { ok: false, message: messageOf(error) };
  }
}

export async function readText({ platform }: App, fileName: string) {
  let text = '';
  const result = await attempt(async () => {
    text = new TextDecoder().decode(await platform.storage.files.read(fileName));
  });
  return result.ok ? { ...result, text } : result;
}

export const copyFile = ({ platform }: App, { fileUri, dirUri, fileName, moveFile }: Copy) =>
  attempt(async () => {
    const { files } = platform.storage;
    const target = `${dirUri.replace(/\/+$/, '')}/${fileName}`;
    if (target === fileUri) return;
    await files.copy(fileUri, target);
    if (moveFile) await files.delete(fileUri);
  });

export async function listFiles({ platform }: App, folder: string) {
  let names: string[] = [];
  const result = await attempt(async () => {
    names = await platform.storage.files.list(folder);
  });
  return result.ok ? { ...result, names } : result;
}

export const printFile = (app: App, fileName: string) =>
  attempt(async () => {
    const content = await contentOf(app.platform, fileName);
    await printPdf(app, new Blob([content], { type: 'application/pdf' }));
  });

/** What browsers show in a tab, by the ends of names. Nothing here may hold scripts: they would run as this app. */
const SHOWN: Readonly<Record<string, string>> = {
  pdf: 'application/pdf',
  txt: 'text/plain',
  gif: 'image/gif',
  webp: 'image/webp',
  bmp: 'image/bmp',
};

/** Shows the user a file of his, under the name that he knows. */
export const openFile = ({ platform }: App, { fileName, name }: FileName & { name: string }) =>
  attempt(async () => {
    const content = await contentOf(platform, fileName);
    if (!platform.device.open) throw new Error('NotSupported');
    const type = SHOWN[name.split('.').at(-1)!.toLowerCase()] ?? '';
    await platform.device.open(new File([content], name, { type }));
  });

const FIRST_LOGGED = sql<{ Day: number | null }, [since: string]>`
  SELECT MIN(_InsertDate) AS Day FROM bfruHHUserLog WHERE HHLogDate >= ?`;

const headers = tables.filter(({ name }) => isDeviceMade(name) && name.includes('Header'));
/** The day of the first document that the company has not taken, or has refused. */
const FIRST_OPEN = sql<{ Day: number | null }>`SELECT MIN(_InsertDate) AS Day FROM (${headers
  .map(({ name }) => `SELECT _InsertDate FROM ${name} WHERE _IsUploaded IS NOT 1`)
  .join(' UNION ALL ')})`;

/**
 * Documents stay for some days. What the company has refused can be cancelled later still: so whatever it has moved stays with it, and all that
 * has followed.
 */
async function firstKeptDay(app: App): Promise<number> {
  const day = await dayOfRows(app, app.tolka.getSetting('KeepVoucherOnMobileForDays', 1));
  const open = await app.data.transaction((tx) => tx.getRecord(FIRST_OPEN));
  return Math.min(day, open?.Day ?? day);
}

/**
 * Rows made on the device are dated by its own clock, in UTC. The company's time may be days away from that, and the clock may
 * have been put right since: the log of those days knows both.
 */
async function dayOfRows({ core, data }: App, daysAgo: number): Promise<number> {
  const day = new Date(Date.now() - daysAgo * 24 * 60 * 60_000);
  const byClock = Number(day.toISOString().slice(0, 10).replaceAll('-', ''));
  const since = toDateTolkaString(addDays(core.getDate(), -daysAgo));
  const logged = await data.transaction((tx) => tx.getRecord(FIRST_LOGGED, since));
  return Math.min(byClock, logged?.Day ?? byClock);
}

export const extractDownload = (app: App) =>
  attempt(async () => {
    const { core, data } = app;
    const keepFrom = await firstKeptDay(app);
    return data.importPackage(DOWNLOADED_PACKAGE, {
      useUploadData: core.getIntSetting('isConnected', 0) === 1,
      keepFrom,
      // The company may limit the visits of a month, and the log is where they are counted.
      keepLonger: {
        bfruhhuserlog: `HHActionID = 13 AND HHLogDate >= '${toTolkaString(getDateMonth(core.getDate()))}'`,
        // Money of which nobody knows all yet.
        bfruvoucherpaymenttransaction: '_IsSettled = 0 OR PaymentTransactionStatusID = 1',
      },
      faultOf: { sql: DOWNLOAD_FAULT.text, params: ownersOfDevice(app) },
    });
  });

async function contentOf({ storage }: Platform, fileName: string): Promise<Uint8Array<ArrayBuffer>> {
  const content = await storage.files.read(fileName);
  if (!content) throw new Error(`No file ${fileName}`);
  return content;
}

const formOf = (params: Record<string, string | number | null>): URLSearchParams =>
  new URLSearchParams(Object.entries(params).map(([name, value]) => [name, String(value ?? '')]));

function counted(
  body: ReadableStream<Uint8Array>,
  onCount: (loaded: number) => void,
): ReadableStream<Uint8Array> {
  let loaded = 0;
  return body.pipeThrough(
    new TransformStream<Uint8Array, Uint8Array>({
      transform(part, controller) {
        loaded += part.length;
        onCount(loaded);
        controller.enqueue(part);
      },
    }),
  );
}
