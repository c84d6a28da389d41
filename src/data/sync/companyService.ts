/**
 * How the company service is spoken to: a POST of form fields to `<address>/TolkaService.svc/<operation>`, answered by
 * a JSON object. Screens use `sync.request`, which connects first.
 */
import type { App } from '../../app.ts';
import { objectIn } from '../../base/encodings.ts';
import type { Failure, Outcome, Reply } from '../outcomes.ts';

type FieldValue = string | number | boolean | null | undefined;
/** A field with several values is sent once for each of them. */
export type Fields = Record<string, FieldValue | readonly FieldValue[]>;

export interface RequestOptions {
  /** How long it may take, in milliseconds; the device setting `UrlTimeout` unless said otherwise. */
  timeout?: number | undefined;
  /** Shows no mask. */
  silent?: boolean | undefined;
  /** Goes on where an earlier request has just connected. */
  followsUp?: boolean | undefined;
  /** The standard fields that the operation takes, in its own spelling. They go before its own. */
  standard?: readonly StandardField[] | undefined;
  /** Nobody has fixed the form of the answer: the company has the request unless a page comes or a refusal. */
  takesAnyAnswer?: boolean | undefined;
  /** The member of the answer in which the operation's reply stands, as a JSON text of its own. */
  replyIn?: string | undefined;
}

const STANDARD = {
  hhVersion: ({ core }: App) => core.hhVersion,
  hhDbVersion: ({ core }: App) => core.hhDbVersion,
  dbVersion: ({ core }: App) => core.getSetting('dbVersion', 'Tolka'),
  companyId: ({ core }: App) => core.getIntSetting('companyId', 0),
  CompanyID: ({ core }: App) => core.getIntSetting('companyId', 0),
  ownerId: ({ core }: App) => core.getIntSetting('ownerId', 0),
  OwnerID: ({ core }: App) => core.getIntSetting('ownerId', 0),
};
type StandardField = keyof typeof STANDARD;

const USUAL = ['hhVersion', 'dbVersion', 'companyId', 'ownerId'] as const satisfies StandardField[];
/** Synchronisation also names the version of the table definitions. */
export const SYNC_FIELDS = ['hhVersion', 'hhDbVersion', 'dbVersion', 'companyId', 'ownerId'] as const;

/** Full downloads take their time. */
export const STREAM_TIMEOUT = 600_000;

/** The fields of a request in their order. Whoever names a standard field himself decides its value. */
export function serviceFields(
  app: App,
  own: Fields,
  standard: readonly StandardField[] = USUAL,
): URLSearchParams {
  const fields: Fields = Object.fromEntries(standard.map((name) => [name, STANDARD[name](app)]));
  const form = new URLSearchParams();
  for (const [name, value] of Object.entries({ ...fields, ...own })) {
    for (const one of [value].flat()) if (one !== undefined) form.append(name, String(one ?? ''));
  }
  return form;
}

export const serviceAddress = (url: string, operation: string): string =>
  `${url.replace(/\/+$/, '')}/TolkaService.svc/${operation}`;

/** What came of a request, if it came whole. `isRefused` tells that a server answered, if only with an error. */
type Received<Content> = ({ ok: true } & Content) | { ok: false; isRefused?: boolean };
export type ServiceAnswer = Received<{ text: string }>;

/** Sends one request to the address in use. Never throws for what can happen to a request. */
export const postRequest = (
  app: App,
  operation: string,
  own: Fields,
  options?: RequestOptions,
): Promise<ServiceAnswer> =>
  send(app, operation, own, options, async (response) => ({ text: await response.text() }));

/** Sends a request whose answer is no text. */
export const fetchBytes = (app: App, operation: string, own: Fields, options?: RequestOptions) =>
  send(app, operation, own, options, async (response) => ({
    bytes: new Uint8Array(await response.arrayBuffer()),
  }));

async function send<Content>(
  app: App,
  operation: string,
  own: Fields,
  options: RequestOptions = {},
  read: (response: Response) => Promise<Content>,
): Promise<Received<Content>> {
  const timeout = options.timeout ?? app.core.getIntSetting('UrlTimeout', 30_000);
  const body = serviceFields(app, own, options.standard);
  const address = serviceAddress(app.sync.url, operation);
  try {
    const response = await app.platform.fetch(address, {
      method: 'POST',
      body,
      signal: AbortSignal.timeout(timeout),
    });
    return response.ok ? { ok: true, ...(await read(response)) } : { ok: false, isRefused: true };
  } catch {
    return { ok: false };
  }
}

/** The reply in a text; none when the text is not one, as the sign-in page of a public network. */
export const parseReply = <Result extends object>(text: string): (Reply & Result) | undefined =>
  objectIn(text);

/** Whether an answer is a page for people. Where nobody has fixed its form, all others come from the company. */
export const isPage = (text: string): boolean => /^\s*<(!doctype html|html)\b/i.test(text);

/** Turns an answer into what the caller goes on with. */
export function outcomeOf<Result extends object>(
  answer: ServiceAnswer,
  { replyIn, takesAnyAnswer }: Pick<RequestOptions, 'replyIn' | 'takesAnyAnswer'> = {},
): Outcome<Result> {
  if (!answer.ok) return noConnection('ServerNotAvailable');
  const whole = parseReply<Result & { data?: unknown }>(answer.text);
  const within = replyIn && (whole as Record<string, unknown> | undefined)?.[replyIn];
  const reply = whole && { ...whole, ...(typeof within === 'string' ? objectIn(within) : undefined) };
  if (takesAnyAnswer && !isPage(answer.text) && reply?.success !== false)
    return { ok: true, reply: { success: true } as Reply & Result };
  if (!reply) return noConnection('InvalidServerReply');
  if (!reply.success) return refused(reply);
  // Results are a list in each operation. Where there are none, some services send null.
  const data = reply.data ?? [];
  if (!Array.isArray(data)) return noConnection('InvalidServerReply');
  return { ok: true, reply: withoutHoles({ ...reply, data }) };
}

/** The reply without entries of its lists where nothing stands: they are no records. */
const withoutHoles = <Result extends object>(reply: Result): Result =>
  Object.fromEntries(
    Object.entries(reply).map(([name, value]) => [
      name,
      Array.isArray(value) ? value.filter((one) => one !== null) : value,
    ]),
  ) as Result;

export const noConnection = (message: string): Failure => ({ ok: false, reason: 'noConnection', message });

export const refused = (reply: Reply): Failure => ({
  ok: false,
  reason: 'refused',
  message: reply.messageCode || 'ServerNotAvailable',
  reply,
});
