/** Gateways that customers pay through on their own phones. The company speaks to them: it asks for the money, and confirms it. */
import type { App } from '../../app.ts';
import { readObject } from '../../base/encodings.ts';
import type { Fields } from '../../data/sync/companyService.ts';
import { TAMARA } from '../../ui/payment/paymentKinds.ts';
import { type GatewayRequest, type PaymentOutcome, readReply, services } from './services.ts';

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

const moreInfo = ({ core }: App) => {
  const { CustomerKey } = readObject(core.getSetting('init', '{}'));
  return { paymentRequestMoreInfo: JSON.stringify({ AppType: core.hhType, CustomerKey }) };
};

/** Turns to the customer on his phone. */
export const requestPayment = (app: App, info: GatewayRequest): Promise<GatewayAnswer> =>
  ask(app, 'RequestPayment', info.paymentGatewayID, {
    ...info,
    ...moreInfo(app),
    acceptLanguage: app.core.locale.LangCode,
  });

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
  confirmation: Confirmation,
  token: string,
  silent?: boolean,
): Promise<GatewayAnswer> => {
  const { mobileNumber, paymentAmount, paymentGatewayID, paymentUrl } = confirmation;
  const { paymentOtp, paymentRequestID, paymentResponse } = confirmation;
  const fields = {
    paymentUrl,
    token,
    paymentGatewayID,
    paymentAmount,
    mobileNumber,
    paymentResponse,
    paymentOtp,
    paymentRequestID,
    acceptLanguage: app.core.locale.LangCode,
  };
  return ask(app, 'ConfirmPayment', paymentGatewayID, fields, silent);
};

// Customers who say yes on their own phones, without a code ------------------------------------------------------------

/** What such a customer was asked for. Its token is kept nowhere. */
export interface OpenRequest extends Omit<GatewayRequest, 'token'>, Omit<Confirmation, 'paymentOtp'> {}

/** Whether he has said yes. */
export async function findConfirmed(app: App, open: OpenRequest, token: string): Promise<PaymentOutcome> {
  const answer = await confirmPayment(app, { ...open, paymentOtp: '' }, token, true);
  if (!answer.ok) return answer.isKnown ? { status: 'NotExist', reply: answer.message } : undefined;
  const status = readReply(services[TAMARA]!, answer.result) ? 'Approved' : 'NotExist';
  return { status, reply: answer.result };
}

/** From now on he cannot say yes any more, unless he has before. "NotExist": he has not, and the gateway lets him go on. */
export async function withdrawRequest(app: App, open: OpenRequest, token: string): Promise<PaymentOutcome> {
  const found = await findConfirmed(app, open, token);
  if (found?.status !== 'NotExist') return found;
  const answer = await takeBack(app, 'VoidPayment', open, token);
  return answer.ok ? { status: 'Failed', reply: answer.result } : found;
}

/** The customer gets back what he has paid, once: whoever asks again has the same answer. */
export const refundPayment = (app: App, paid: OpenRequest, token: string): Promise<GatewayAnswer> =>
  takeBack(app, 'RefundPayment', paid, token);

function takeBack(
  app: App,
  operation: 'RefundPayment' | 'VoidPayment',
  { paymentRequestID, paymentResponse, ...info }: OpenRequest,
  token: string,
): Promise<GatewayAnswer> {
  const fields = {
    ...info,
    token,
    ...moreInfo(app),
    acceptLanguage: app.core.locale.LangCode,
    paymentResponse,
  };
  return ask(app, operation, info.paymentGatewayID, fields, true);
}
