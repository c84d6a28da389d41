/** Nearpay makes the phone itself a terminal. It wants to be signed in to with a token of the company. */
import { readObject } from '../../base/encodings.ts';
import { round } from '../../core/utils/numbers.ts';
import { postRequest } from '../../data/sync/companyService.ts';
import { flatReceipt, type NearpayReceipt } from './nearpayReceipt.ts';
import { type TerminalLink, TerminalRefusal } from './TerminalLink.ts';
import { type Outcome, parametersOf, type Terminal } from './terminals.ts';

const SETTING = 'geideaNearpaySetting';
const SESSION = 'nearpaySessionID';

interface Answer {
  error?: { not_authorized?: unknown; validation_error?: unknown; health_check_error?: readonly number[] };
  result?: {
    session_uuid?: string;
    failure_message?: string;
    rejection_message?: string;
    approved_receipts?: NearpayReceipt[];
    declined_receipt?: NearpayReceipt[];
    transactions?: { uuid: string; customer_reference_number: string }[];
    receipts?: NearpayReceipt[];
  };
}

/** What keeps the phone from taking cards. */
const healthChecks: Readonly<Record<number, string>> = {
  2: 'BaseLineFailed',
  3: 'AppUpdateRequired',
  4: 'TerminalUpdating',
  5: 'TerminalReconciling',
  6: 'NfcDisable',
  7: 'NfcNotFound',
  8: 'LocationMissing',
  9: 'NoConnectivity',
  10: 'NotSecure',
  11: 'DeveloperModeOn',
  12: 'LocationPermissionMissing',
};

/** Texts of the terminal app come in Base64, but for the sign-in. */
function decoded(text: string): string {
  try {
    return new TextDecoder().decode(Uint8Array.from(atob(text), (letter) => letter.charCodeAt(0)));
  } catch {
    return text;
  }
}

function readAnswer({ app }: TerminalLink, text: string): Answer {
  const answer = readObject(text) as Answer;
  const { health_check_error: codes, validation_error: words } = answer.error ?? {};
  if (words) throw new TerminalRefusal('GeideaNearpayOperationInterrupted');
  if (!codes) return answer;
  const reasons = codes.map((code) =>
    app.core.getText(healthChecks[code] ?? 'GeideaNearpayOperationInterrupted'),
  );
  throw new TerminalRefusal('NearpayNotReady', [app.utils.series(reasons)]);
}

const packageOf = (link: TerminalLink): unknown =>
  parametersOf(nearpay, link).PackageName || link.app.core.getSetting('NearpayPackageName', '');

const ask = async (link: TerminalLink, step: string, command: string, given: readonly unknown[]) => {
  const session = link.app.core.getSetting(SESSION, '');
  const [text = ''] = await link.ask(step, command, [packageOf(link), session, ...given]);
  const whole = decoded(text);
  return { whole, answer: readAnswer(link, whole) };
};

const isSignedOut = ({ error, result }: Answer): boolean =>
  Boolean(error?.not_authorized) || /session not found/i.test(result?.rejection_message ?? '');

async function signIn(link: TerminalLink): Promise<void> {
  const { app } = link;
  const { ClientKey, JWTKey, TID } = parametersOf(nearpay, link);
  const connected = await app.sync.connect();
  if (!connected.ok) throw new TerminalRefusal(connected.message, connected.params);
  const fields = {
    paymentType: nearpay.PaymentType,
    PrivateKey: String(JWTKey ?? ''),
    ClientID: String(ClientKey ?? ''),
    TerminalID: String(TID ?? ''),
  };
  const token = await postRequest(app, 'GetNearpayToken', fields, {
    standard: ['dbVersion', 'companyId', 'ownerId'],
  });
  if (!token.ok) throw new TerminalRefusal('GetNearpayTokenFalied');
  const [text = ''] = await link.ask('NearpayLogin', 'nearpayLogin', [packageOf(link), token.text]);
  const { result } = readAnswer(link, text);
  if (/logged in/i.test(result?.failure_message ?? '')) throw new TerminalRefusal('deviceAlreadyLoggedIn');
  if (!result?.session_uuid) throw new TerminalRefusal('GeideaNearpayLoginStatus', ['Failed']);
  app.core.setSetting(SESSION, result.session_uuid);
}

function outcomeOf({ result }: Answer, whole: string): Outcome {
  if (!result) return undefined;
  const [approved] = result.approved_receipts ?? [];
  if (approved) return { status: 'Approved', reply: JSON.stringify(flatReceipt(approved)) };
  if (result.declined_receipt?.length) return { status: 'Declined', reply: whole };
  return { status: /cancelled/i.test(result.rejection_message ?? '') ? 'Aborted' : 'Failed', reply: whole };
}

export const nearpay: Terminal = {
  PaymentType: 34,
  setting: SETTING,
  notSupported: 'GeideaNearpayNotSupported',
  interrupted: 'GeideaNearpayOperationInterrupted',
  error: 'nearpayNativeError',

  async prepare(link) {
    await link.tell('NearpayAppInstalledOrNot', 'nearpayAppInstalledOrNot', [packageOf(link)]);
    if (!link.app.core.getSetting(SESSION, '')) await signIn(link);
  },

  async purchase(link) {
    const { paymentAmount, paymentUniqueID } = link.request;
    const { IsDismissible, Timeout } = parametersOf(nearpay, link);
    const buy = () =>
      ask(link, 'NearpayPurchase', 'nearpayPurchase', [
        // The job of the terminal app. What it is about is told by the number of the payment, which stays.
        crypto.randomUUID(),
        paymentUniqueID,
        Timeout || 0,
        round(paymentAmount * 100, 0),
        IsDismissible,
      ]);
    let { answer, whole } = await buy();
    if (isSignedOut(answer)) {
      link.app.core.setSetting(SESSION, '');
      await signIn(link);
      ({ answer, whole } = await buy());
    }
    return outcomeOf(answer, whole);
  },

  async find(link) {
    const { paymentUniqueID } = link.request;
    if (!link.app.core.getSetting(SESSION, '')) await signIn(link);
    const listed = await ask(link, 'NearpayGetTransactionsList', 'nearpayGetTransactionsList', [
      paymentUniqueID,
    ]);
    if (isSignedOut(listed.answer)) {
      link.app.core.setSetting(SESSION, '');
      return undefined;
    }
    const { failure_message = '', transactions = [] } = listed.answer.result ?? {};
    if (/not found/i.test(failure_message)) return { status: 'NotExist', reply: listed.whole };
    const found = transactions.find((one) => one.customer_reference_number === paymentUniqueID);
    if (!found) return undefined;
    const { answer, whole } = await ask(link, 'NearpayGetTransaction', 'nearpayGetTransaction', [found.uuid]);
    const { receipts } = answer.result ?? {};
    if (!receipts) return undefined;
    const approved = receipts.find(({ is_approved }) => is_approved);
    if (!approved) return { status: receipts.length > 0 ? 'Declined' : 'NotExist', reply: whole };
    const receipt = { ...flatReceipt(approved), customer_reference_number: paymentUniqueID };
    return { status: 'Approved', reply: JSON.stringify(receipt) };
  },
};
