/** Devices that take payments and keep the cash, each with requests of its own, and the reconciliation of payment terminals. */
import type { App } from '../../app.ts';
import type { PaymentDevices } from '../../platform/device/DeviceInfo.ts';
import { networkPaymentDevices } from '../../platform/device/networkTerminals.ts';
import { messageOf } from '../outcomes.ts';

export type PaymentRequest = keyof PaymentDevices;
export type PaymentAnswer = { ok: true; answer: unknown } | { ok: false; message: string };

export async function askPaymentDevice<Name extends PaymentRequest>(
  { core, platform }: App,
  name: Name,
  ...request: Parameters<PaymentDevices[Name]>
): Promise<PaymentAnswer> {
  const address = core.getSetting('PaymentTerminalUrl', '');
  const inNetwork = address ? networkPaymentDevices((...given) => platform.fetch(...given), address) : {};
  const devices: Partial<PaymentDevices> = platform.device.paymentDevices ?? inNetwork;
  if (!devices[name]) return { ok: false, message: 'NotSupported' };
  try {
    const ask = devices[name] as (...given: unknown[]) => Promise<unknown>;
    return { ok: true, answer: await ask.apply(devices, request) };
  } catch (refusal) {
    return { ok: false, message: messageOf(refusal) };
  }
}

// Reconciliation: payment terminals add up what was paid at them, as often as the company wants it. That stays due until a
// terminal has done it.

/** When terminals add up: 1 after a payment, 2 at the end of a journey, 3 at the end of the day. */
export type ReconciliationMethod = 1 | 2 | 3;

type TerminalParameters = Record<string, unknown>;

/** What a terminal has answered, and what becomes of it. */
interface Result {
  isDone: boolean;
  status: string;
  response: string;
  notice?: [message: string, params?: unknown[]];
}

export interface ReconciledTerminal {
  paymentType: number;
  /** The company's parameters for it. */
  setting: 'geideaSetting' | 'geideaNearpaySetting';
  /** Set while it has something to add up. */
  due: string;
  /** How the log of payments names the request. */
  step: string;
  command: string;
  /** The answer that comes when the terminal app breaks off. */
  error: string;
  /** What the log says of an accepted request, and of an error. */
  accepted?: string;
  broken?: string;
  notSupported: string;
  interrupted: string;
  /** What goes with the command; nothing where it cannot be given yet. */
  request(app: App, parameters: TerminalParameters): unknown[] | undefined;
  read(answer: string): Result;
}

export const GEIDEA_TERMINAL: ReconciledTerminal = {
  paymentType: 13,
  setting: 'geideaSetting',
  due: 'geideaStartReconciliation',
  step: 'geideaPaymentGatewayReconciliation',
  command: 'reconciliation',
  error: 'nativeError',
  notSupported: 'geideaNotSupported',
  interrupted: 'geideaOperationInterrupted',
  request: () => [],
  read: (status) => ({
    isDone: status !== 'Failed',
    status,
    response: 'GeideaReconciliationStatus',
    notice: ['GeideaReconciliationStatus', [status]],
  }),
};

export const NEARPAY_TERMINAL: ReconciledTerminal = {
  paymentType: 34,
  setting: 'geideaNearpaySetting',
  due: 'geideaNearpayStartReconciliation',
  step: 'NearpayPaymentGatewayReconciliation',
  command: 'nearpayReconciliation',
  error: 'nearpayNativeError',
  accepted: 'Success',
  broken: 'Error',
  notSupported: 'GeideaNearpayNotSupported',
  interrupted: 'GeideaNearpayOperationInterrupted',
  request({ core }, { AdminPin, PackageName }) {
    const session = core.getSetting('nearpaySessionID');
    // Without a name of its own, the app that the deployment names, such as the maker's one for trying.
    return session
      ? [PackageName || core.getSetting('NearpayPackageName', ''), AdminPin, session]
      : undefined;
  },
  read(response) {
    const error = errorIn(response);
    if (!error) return { isDone: true, status: 'Success', response };
    const { validation_error: words } = error;
    const notice: Result['notice'] = [
      typeof words === 'string' ? words : 'GeideaNearpayOperationInterrupted',
    ];
    return { isDone: false, status: 'Error', response, notice };
  },
};

/** An answer that cannot be read tells of no success either. */
function errorIn(answer: string): { validation_error?: unknown } | undefined {
  try {
    return JSON.parse(answer).error ?? undefined;
  } catch {
    return {};
  }
}

/** What the log of payments says of an answer, and of a request that a terminal would not take. */
const answerStep = (answer: string): string => `answer ${answer}`;
const REFUSED = 'refused';

export async function reconcile(
  app: App,
  terminal: ReconciledTerminal,
  method: ReconciliationMethod,
): Promise<void> {
  const { core, device, sales, tolka } = app;
  const { paymentType, command, due, error, step } = terminal;
  const parameters = tolka[terminal.setting];
  if (!parameters || Number(parameters.ReconciliationMethod) !== method) return;
  const request = terminal.request(app, parameters);
  if (!request || core.getIntSetting(due, 0) === 0) return;
  const { cardTerminals } = device;
  if (!cardTerminals) return core.showMessage(terminal.notSupported);

  const log = (header: string, json: string, status?: string, response?: string): void =>
    void sales.paymentTypeLogInsert({
      paymentType,
      paymentRequestHeader: header,
      paymentRequestJson: json,
      paymentResponseStatus: status,
      paymentResponseJson: response,
    });
  cardTerminals.listen({
    [command]: (answer) =>
      core.run(() => {
        const { isDone, notice, response, status } = terminal.read(answer);
        log(answerStep(command), String(method), status, response);
        if (isDone) core.setSetting(due, 0);
        return notice && core.showMessage(...notice);
      }),
    [error]: (words) =>
      core.run(() => {
        log(answerStep(error), words, terminal.broken, terminal.broken && answerStep(error));
        return core.showMessage(terminal.interrupted);
      }),
  });
  try {
    await cardTerminals.send(command, request);
    log(step, String(method), terminal.accepted);
  } catch (refusal) {
    log(step, String(method), REFUSED, messageOf(refusal));
    await core.showMessage(messageOf(refusal));
  }
}
