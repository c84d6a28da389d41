/** The gateway of the tax authority. It is a service apart from the company's, with tokens of its own. */
import type { App } from '../app.ts';
import { objectIn } from '../base/encodings.ts';
import { chainOf } from './chain.ts';
import { readSeller } from './parties.ts';

export interface GatewayRequest {
  /**
   * Appended to the gateway's address as it is, so one of the two has to bring the slash between
   * them.
   */
  operation: string;
  /** Of the company, and of this device. Secrets. */
  ZatcaToken: string | null;
  TerminalZatcaToken: string | null;
  params: object;
}

export type GatewayAnswer<Reply> =
  { ok: true; reply: Reply } | { ok: false; status?: number; message?: string };

/** Read right before they are used, and kept nowhere. */
export function tokensOf(app: App, lineOfBusiness: number | null) {
  // Both tokens are read in one transaction. Either is null when its record or its token is
  // missing, and the other is still returned.
  return app.data.transaction(async (tx) => ({
    ZatcaToken: (await readSeller(tx, lineOfBusiness))?.ZatcaToken ?? null,
    TerminalZatcaToken: (await chainOf(app, tx, lineOfBusiness))?.ZatcaToken ?? null,
  }));
}

/**
 * In seconds. It also replaces a setting of 0, which would otherwise end each request at once.
 */
const USUAL_TIMEOUT = 30;

export async function requestZatca<Reply extends object>(
  { platform, tolka }: App,
  { operation, params, TerminalZatcaToken, ZatcaToken }: GatewayRequest,
): Promise<GatewayAnswer<Reply>> {
  const { ZatcaGatewayUrl: address, ZatcaVerificationTimeout } = tolka.zatcaSetting ?? {};
  // Without an address nothing is sent, and the failure has neither status nor message.
  if (!address) return { ok: false };
  // A missing token goes out as an empty header instead of being left out.
  return fetchJson<Reply>(platform.fetch, address + operation, ZatcaVerificationTimeout, {
    headers: { CompanyToken: ZatcaToken ?? '', TerminalToken: TerminalZatcaToken ?? '' },
    body: params,
  });
}

interface Post {
  headers: Record<string, string>;
  body: object;
}

/**
 * Turns failures into an answer instead of throwing: a lost connection, a timeout or an unreadable
 * body ends as a bare `ok: false`. Only an error answered over HTTP carries a status and a
 * message, and `postToGateway` needs these to tell a rejection (400) from other failures.
 */
export async function fetchJson<Reply extends object>(
  fetch: App['platform']['fetch'],
  address: string,
  seconds: number | null | undefined,
  { body, headers }: Post,
): Promise<GatewayAnswer<Reply>> {
  try {
    const response = await fetch(address, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', ...headers },
      body: JSON.stringify(body),
      signal: AbortSignal.timeout((seconds || USUAL_TIMEOUT) * 1000),
    });
    // Read as text before the status is looked at, since the body of an error is handed on
    // unparsed.
    const text = await response.text();
    if (!response.ok) return { ok: false, status: response.status, message: text };
    const reply = objectIn<Reply>(text);
    return reply ? { ok: true, reply } : { ok: false };
  } catch {
    return { ok: false };
  }
}
