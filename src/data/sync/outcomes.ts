/**
 * How online work ends. The outside world's faults are values, so that a screen can choose its words:
 *
 *   const outcome = await this.sync.request<{ data: Stock[] }>('GetOrderWHQty', { StoreID });
 *   if (outcome.ok) this.stock = outcome.reply.data;
 *   else if (outcome.reason !== 'diverted') await this.core.showMessage(outcome.message, outcome.params);
 */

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

export type Outcome<Result extends object = object> = { ok: true; reply: Reply & Result } | Failure;

/** The end of work that answers nothing but its success. Without a message the user knows already: he stopped it. */
export type Done = { ok: true } | { ok: false; message?: string; params?: readonly unknown[] };

export const done: Done = { ok: true };

export const failed = (message: string): { ok: false; message: string } => ({ ok: false, message });

/** Why a step of longer work ends it. */
export const endedBy = ({ reason, message, params }: Failure): Done & { ok: false } =>
  reason === 'diverted' ? { ok: false } : { ok: false, message, ...(params ? { params } : {}) };

/** A mode of failed sync events: the company demands this synchronisation, and the work may not go on without it. */
export const MUST_STOP = 3;
