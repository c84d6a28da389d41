/**
 * How work ends that may fail. The outside world's faults are values, so that a screen can choose its words:
 *
 *   const outcome = await this.sync.request<{ data: Stock[] }>('GetOrderWHQty', { StoreID });
 *   if (outcome.ok) this.stock = outcome.reply.data;
 *   else if (outcome.reason !== 'diverted') await this.core.showMessage(outcome.message, outcome.params);
 */
import type { App } from '../app.ts';

/** What every reply carries. The operation's results are its other members. */
export interface Reply {
  success: boolean;
  messageCode?: string | null;
}

type Reason =
  /** No salesman has this device yet. */
  | 'notAssigned'
  /** The service said no; `message` is its message key. */
  | 'refused'
  /** Nobody answered, or not in the form of the company service. */
  | 'noConnection'
  /** The user was led elsewhere. The caller ends quietly. */
  | 'diverted';

export interface Failure {
  ok: false;
  reason: Reason;
  message: string;
  /** What the message names, such as the device id that the company needs. */
  params?: readonly unknown[];
  reply?: Reply;
}

/** How a request ends. */
export type Outcome<Result extends object = object> = { ok: true; reply: Reply & Result } | Failure;

/** The end of work that answers nothing but its success. Without a message the user knows already: he stopped it. */
export type Done = { ok: true } | { ok: false; message?: string; params?: readonly unknown[] };

export const done: Done = { ok: true };

export const failed = (message: string): { ok: false; message: string } => ({ ok: false, message });

/** Why a step of longer work ends it. */
export const endedBy = ({ reason, message, params }: Failure): Done & { ok: false } =>
  reason === 'diverted' ? { ok: false } : { ok: false, message, ...(params ? { params } : {}) };

/** Says why the company has not answered a question that can be asked again later. */
export async function tellWhy(core: App['core'], { message, params, reason }: Failure): Promise<undefined> {
  if (reason === 'notAssigned') await core.showMessage(message, params);
  else if (reason !== 'diverted') await core.showMessage('ServerNotAvailable');
}

/** How work on the device ends. A failure has the platform's own words. */
export type Attempt = { ok: true } | { ok: false; message: string };

/** Turns an exception of the platform into such a value. */
export async function attempt(work: () => Promise<unknown>): Promise<Attempt> {
  try {
    await work();
    return { ok: true };
  } catch (error) {
    return { ok: false, message: messageOf(error) };
  }
}

export const messageOf = (error: unknown): string => (error instanceof Error ? error.message : String(error));

/**
 * Covers the app while a step runs. Inside a longer run the step only changes the text of the mask that is there, so
 * that the way to stop the run stays in reach.
 */
export async function showStep<Result>(
  { core }: App,
  key: string,
  work: () => Promise<Result>,
  params: readonly unknown[] = [],
): Promise<Result> {
  const mask = core.messages.work;
  if (!mask) return core.busy(key, work, { params });
  const before = { key: mask.key, params: mask.params };
  core.setMask(key, params);
  try {
    return await work();
  } finally {
    Object.assign(mask, before);
    core.redraw();
  }
}

/** The share as a whole number: 100 only when all is done. */
export const percentOf = (part: number, whole: number): number => Math.floor((100 * part) / whole);
