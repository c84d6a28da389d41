/** Gateways that customers pay through on their own phones. The company speaks to them: it asks for the money, and confirms it. */
import type { App } from '../../app.ts';
import { readObject } from '../../base/encodings.ts';
import type { Fields } from '../../data/sync/companyService.ts';
import type { GatewayRequest } from './services.ts';

export type GatewayAnswer =
  | { ok: true; result: string; paymentRequestID: string }
  /** `isKnown`: the gateway itself has refused, so no money was taken. */
  | { ok: false; message: string; isKnown: boolean };

/** The field in which each gateway says why it refuses, by its number. */
const reasons: Readonly<Record<number, string>> = { 1: 'title', 2: 'title', 3: 'message' };

const standard = ['dbVersion', 'companyId', 'ownerId'] as const;

async function ask(
  app: App,
  operation: string,
  gateway: number,
  fields: Fields,
  silent = false,
): Promise<GatewayAnswer> {
  const asked = await app.sync.request<{ result?: string; paymentRequestID?: string | number }>(
    operation,
    fields,
    { standard, silent },
  );
  if (asked.ok) {
    const { paymentRequestID, result } = asked.reply;
    return { ok: true, result: result ?? '', paymentRequestID: String(paymentRequestID ?? '') };
  }
  if (asked.reason !== 'refused') return { ok: false, message: 'InvalidConnection', isKnown: false };
  const { result } = asked.reply as { result?: string | null };
  const reason = readObject(result)[reasons[gateway] ?? ''];
  // Without a word of the gateway it was the company's service that refused, and it may have asked the gateway before.
  return { ok: false, message: reason ? String(reason) : asked.message, isKnown: Boolean(result) };
}

/** Sends a code to the customer's phone. */
export function requestPayment(app: App, info: GatewayRequest): Promise<GatewayAnswer> {
  const { CustomerKey } = readObject(app.core.getSetting('init', '{}'));
  return ask(app, 'RequestPayment', info.paymentGatewayID, {
    ...info,
    paymentRequestMoreInfo: JSON.stringify({ AppType: app.core.hhType, CustomerKey }),
    acceptLanguage: app.core.locale.LangCode,
  });
}

export interface Confirmation
  extends Pick<GatewayRequest, 'paymentUrl' | 'paymentGatewayID' | 'paymentAmount' | 'mobileNumber'> {
  /** What the gateway has answered to the request. */
  paymentResponse: string;
  paymentOtp: string;
  paymentRequestID: string;
}

/** Takes the money, once: the same code is answered as before. */
export const confirmPayment = (
  app: App,
  confirmation: Confirmation & { token: string },
  silent?: boolean,
): Promise<GatewayAnswer> =>
  ask(
    app,
    'ConfirmPayment',
    confirmation.paymentGatewayID,
    { ...confirmation, acceptLanguage: app.core.locale.LangCode },
    silent,
  );
