/**
 * Payment terminals that stand in the network, such as the one of a counter: where the app runs in a browser, no terminal
 * app lies beside it on the device. Each command is a request, and its reply brings the answers that a terminal app would
 * give later.
 *
 * A browser repeats a request by itself when the connection breaks before the answer. So each carries an id, under which a
 * terminal carries it out once.
 */
import type { CardTerminals, PaymentDevices } from './DeviceInfo.ts';

interface Reply {
  success: boolean;
  /** Why the command was refused. */
  messageCode?: string;
  /** The answers of a terminal app, each with its name and its texts. */
  answers?: [name: string, ...texts: string[]][];
}

async function ask(fetch: typeof globalThis.fetch, address: string, command: string, request: unknown) {
  const response = await fetch(`${address}/${command}`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ id: crypto.randomUUID(), request: JSON.stringify(request) }),
  });
  const reply = (await response.json()) as Reply;
  if (!reply.success) throw new Refused(reply.messageCode ?? command);
  return reply.answers ?? [];
}

class Refused extends Error {}

/** The answer by which terminal apps tell that they broke off. */
const brokenOff = (command: string): string =>
  command.startsWith('nearpay') ? 'nearpayNativeError' : 'nativeError';

export function networkTerminals(fetch: typeof globalThis.fetch, address: string): CardTerminals {
  const listeners = new Map<string, (...texts: string[]) => void>();
  return {
    async send(command, request) {
      let answers: Reply['answers'];
      try {
        answers = await ask(fetch, address, command, request);
      } catch (error) {
        if (error instanceof Refused) throw error;
        // Nobody knows whether it was heard.
        answers = [[brokenOff(command), command]];
      }
      // Like those of a terminal app, they come after the command was accepted.
      queueMicrotask(() => {
        for (const [name, ...texts] of answers) listeners.get(name)?.(...texts);
      });
    },
    listen(answers) {
      for (const [name, hear] of Object.entries(answers)) listeners.set(name, hear);
    },
  };
}

type NetworkDevices = Omit<PaymentDevices, 'openCashDrawer'>;

/** Wallets and card machines answer at once. Nothing means that nobody knows. */
export function networkPaymentDevices(fetch: typeof globalThis.fetch, address: string): NetworkDevices {
  const answer =
    (command: keyof NetworkDevices) =>
    async (...request: unknown[]): Promise<string | undefined> =>
      (await ask(fetch, address, command, request))[0]?.[1];
  const askOrNothing =
    (command: keyof NetworkDevices) =>
    async (...request: unknown[]) => {
      try {
        return await answer(command)(...request);
      } catch (error) {
        if (error instanceof Refused) throw error;
        // It may have heard, and taken the money.
        return undefined;
      }
    };
  return {
    momkinInitialize: answer('momkinInitialize'),
    momkinCheckEligibility: answer('momkinCheckEligibility'),
    momkinRequestInstallPermission: answer('momkinRequestInstallPermission'),
    momkinInstallApps: answer('momkinInstallApps'),
    momkinUpdateApps: answer('momkinUpdateApps'),
    momkinForceUpdate: answer('momkinForceUpdate'),
    momkinGetTransactions: askOrNothing('momkinGetTransactions'),
    momkinPay: askOrNothing('momkinPay'),
    spanPayment: askOrNothing('spanPayment'),
  };
}
