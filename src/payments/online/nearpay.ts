/** Nearpay makes the phone itself a terminal. It wants to be signed in to with a token of the company. */
import { readObject } from '../../base/encodings.ts';
import { round } from '../../core/utils/numbers.ts';
import { isPage, parseReply, postRequest } from '../../data/sync/companyService.ts';
import { GEIDEA_NEARPAY } from '../../ui/payment/paymentKinds.ts';
import type { PaymentOutcome } from './services.ts';
import { parametersOf, type Terminal, type TerminalLink, TerminalRefusal } from './TerminalLink.ts';

const SETTING = 'geideaNearpaySetting';
/**
 * Holds the session of the terminal app between calls. signIn writes it, ask empties it when the
 * app no longer knows it, and an empty text counts as signed out.
 */
const SESSION = 'nearpaySessionID';

/**
 * Parsed text is cast to this without a check, so each field may be missing and is read with a
 * fallback.
 */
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

/** What keeps the phone from taking cards, by the codes of the terminal app. */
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

/** A text of the terminal app, which comes in Base64 but for that of the sign-in. */
function decoded(text: string): string {
  // atob gives one character per byte, so the bytes are collected first and then read as UTF-8;
  // otherwise Arabic letters would fall apart. Plain JSON makes atob throw at its first brace and
  // is returned as it came.
  try {
    return new TextDecoder().decode(Uint8Array.from(atob(text), (letter) => letter.charCodeAt(0)));
  } catch {
    return text;
  }
}

/**
 * Turns errors that signing in cannot cure into refusals. `not_authorized` passes through on
 * purpose, because ask has to see it to sign in again.
 */
function readAnswer({ app }: TerminalLink, text: string): Answer {
  const answer = readObject(text) as Answer;
  const { health_check_error: codes, validation_error: words } = answer.error ?? {};
  if (words) throw new TerminalRefusal('GeideaNearpayOperationInterrupted');
  if (!codes) return answer;
  // Codes outside the table get the general text: [6, 99] becomes the text of NfcDisable followed
  // by that of GeideaNearpayOperationInterrupted.
  const reasons = codes.map((code) =>
    app.core.getText(healthChecks[code] ?? 'GeideaNearpayOperationInterrupted'),
  );
  throw new TerminalRefusal('NearpayNotReady', [app.utils.series(reasons)]);
}

/**
 * An empty PackageName also falls back to the setting, hence `||`. The result can still be empty,
 * which prepare refuses. `nearpay` is declared further down, which works because this runs only
 * when called.
 */
const packageOf = (link: TerminalLink): unknown =>
  parametersOf(nearpay, link).PackageName || link.app.core.getSetting('NearpayPackageName', '');

// The sign-in ----------------------------------------------------------------------------------------------------------

const isSignedOut = ({ error, result }: Answer): boolean =>
  Boolean(error?.not_authorized) || /session not found/i.test(result?.rejection_message ?? '');

/**
 * Fetches the token before it turns to the terminal app, and stores the session only after the
 * last check. A refusal on the way leaves the setting as it was.
 */
async function signIn(link: TerminalLink): Promise<void> {
  const { app } = link;
  const token = await getToken(link);
  const { text } = await link.ask('NearpayLogin', 'nearpayLogin', [packageOf(link), token], {
    // This answer is read as plain JSON, without decoded. Only a session id makes it a success.
    read: ([text = '']) => {
      const { result } = readObject(text) as Answer;
      return { status: result?.session_uuid ? 'Success' : 'Failed', text };
    },
  });
  const { result } = readAnswer(link, text);
  // Has to come before the check for a missing session, which would report this case as a general
  // failure.
  if (/logged in/i.test(result?.failure_message ?? '')) throw new TerminalRefusal('deviceAlreadyLoggedIn');
  if (!result?.session_uuid) throw new TerminalRefusal('GeideaNearpayLoginStatus', ['Failed']);
  app.core.setSetting(SESSION, result.session_uuid);
}

/** The company lets this phone take cards. */
async function getToken(link: TerminalLink): Promise<string> {
  const { app } = link;
  const { ClientKey, JWTKey, TID } = parametersOf(nearpay, link);
  // Without a connection the user gets the reason that the connection itself gives, not the one
  // for a missing token.
  const connected = await app.sync.connect();
  if (!connected.ok) throw new TerminalRefusal(connected.message, connected.params);
  const fields = {
    paymentType: nearpay.PaymentType,
    PrivateKey: String(JWTKey ?? ''),
    ClientID: String(ClientKey ?? ''),
    TerminalID: String(TID ?? ''),
  };
  const standard = ['dbVersion', 'companyId', 'ownerId'] as const;
  const answer = await postRequest(app, 'GetNearpayToken', fields, { standard });
  // The whole answer is the token, unless it says that there is none.
  const refusal = answer.ok && (isPage(answer.text) || parseReply(answer.text)?.success === false);
  // Only an explicit `success: false` counts as a refusal in JSON, so a token that is no such
  // reply passes. An empty answer does not.
  if (answer.ok && answer.text && !refusal) return answer.text;
  // The text is logged only on this path; a token has already been returned above.
  link.log('GetNearpayToken', 'Failed', answer.ok ? answer.text : undefined);
  throw new TerminalRefusal('GetNearpayTokenFalied');
}

// Commands, and what their answers come to ------------------------------------------------------------------------------

interface Told {
  answer: Answer;
  /**
   * The decoded text. It becomes the reply of the outcome, from which receiptIn can later take the
   * receipt.
   */
  whole: string;
}

/** An answer that names no payment is taken for one about that which was asked for. */
function isAbout(id: string, { result }: Answer): boolean {
  // A missing list stays in the array as a single undefined, which the next line lets pass. Two
  // approved receipts alone give [r1, r2, undefined, undefined].
  const receipts = [result?.approved_receipts, result?.declined_receipt, result?.receipts].flat();
  return receipts.every((receipt) => (receipt?.customer_reference_number ?? id) === id);
}

/** Signs in once more where the terminal app has forgotten this phone: then it has done nothing yet. */
async function ask(
  link: TerminalLink,
  step: string,
  command: string,
  given: readonly unknown[],
  statusOf: (answer: Answer) => string | undefined,
): Promise<Told> {
  const { core } = link.app;
  // Reads the session setting at each call, so the second round sends the id that signIn has just
  // stored.
  const askOnce = async (): Promise<Told> => {
    const { text: whole } = await link.ask(
      step,
      command,
      [packageOf(link), core.getSetting(SESSION, ''), ...given],
      {
        read: ([text = '']) => {
          const whole = decoded(text);
          const answer = readObject(whole) as Answer;
          // An answer about another payment yields nothing here, so its status is not taken for
          // that of this one.
          return isAbout(link.request.paymentUniqueID, answer)
            ? { status: statusOf(answer), text: whole }
            : undefined;
        },
      },
    );
    return { whole, answer: readAnswer(link, whole) };
  };
  const told = await askOnce();
  if (!isSignedOut(told.answer)) return told;
  // Emptied before signing in: if that fails, no stale id remains, and the next prepare or find
  // starts with a new sign-in.
  core.setSetting(SESSION, '');
  await signIn(link);
  const again = await askOnce();
  // One repetition is the limit. A phone that is still signed out after a fresh sign-in would
  // otherwise go round in circles.
  if (isSignedOut(again.answer)) throw new TerminalRefusal('InvalidNearpaySession');
  return again;
}

type Status = 'Approved' | 'Declined' | 'Aborted' | 'Failed' | 'NotExist';

/** Nothing where it does not say. */
function purchaseStatus({ result }: Answer): Status | undefined {
  // The order decides: an approved receipt outweighs a declined one, and the message counts only
  // when there is neither. "Payment Cancelled" gives Aborted, any other text or none gives Failed.
  // A lost session also comes out as Failed, but ask signs in again before purchase judges the
  // answer.
  if (!result) return undefined;
  if (result.approved_receipts?.length) return 'Approved';
  if (result.declined_receipt?.length) return 'Declined';
  return /cancelled/i.test(result.rejection_message ?? '') ? 'Aborted' : 'Failed';
}

/**
 * The list can only rule a payment out. How a listed one ended is told by transactionStatus.
 */
const listStatus = ({ result }: Answer): Status | undefined =>
  /not found/i.test(result?.failure_message ?? '') ? 'NotExist' : undefined;

function transactionStatus(answer: Answer): Status | undefined {
  const { receipts } = answer.result ?? {};
  // Without a result this is undefined, so the payment stays open; with "not found" it is
  // NotExist.
  if (!answer.result || listStatus(answer)) return listStatus(answer);
  if (!receipts?.length) return 'NotExist';
  // One approved receipt is enough, even beside declined ones.
  return receipts.some(({ is_approved }) => is_approved) ? 'Approved' : 'Declined';
}

/**
 * Calls that reach the terminal app for a payment go through ask, which renews a lost session.
 * `endings` has no entry for Approved, as it names messages for the other outcomes.
 */
export const nearpay: Terminal = {
  PaymentType: GEIDEA_NEARPAY,
  setting: SETTING,
  notSupported: 'GeideaNearpayNotSupported',
  interrupted: 'GeideaNearpayOperationInterrupted',
  endings: {
    Aborted: 'geideaNearpayPaymentAbortedMsg',
    Declined: 'geideaNearpayPaymentDeclinedMsg',
    Failed: 'geideaNearpayPaymentFailedMsg',
    NotExist: 'geideaNearpayPaymentNotExistMsg',
  },
  silent: 'attemptsCheckGeideaNearpayPayment',
  error: 'nearpayNativeError',

  accepted: 'Success',

  async prepare(link) {
    // Comes first because the commands below and the sign-in all send the package name.
    if (!packageOf(link)) throw new TerminalRefusal('IncorrectGeideaNearpayRegistration');
    await link.tell(
      'NearpayAppInstalledOrNot',
      'nearpayAppInstalledOrNot',
      [packageOf(link)],
      'appInstalled',
    );
    // A stored session is not tested here; ask finds out when the app has forgotten it.
    if (!link.app.core.getSetting(SESSION, '')) await signIn(link);
  },

  async purchase(link) {
    const { paymentAmount, paymentUniqueID } = link.request;
    const { IsDismissible, Timeout } = parametersOf(nearpay, link);
    // These follow the package name and the session by position, so their order must stay. The
    // amount goes out in hundredths: 40.5 becomes 4050. Rounding is needed because 19.99 * 100 is
    // 1998.9999999999998 in floating point, and 1999 is meant.
    const given = [
      // The job of the terminal app. What it is about is told by the number of the payment, which stays.
      crypto.randomUUID(),
      paymentUniqueID,
      Timeout || 0,
      round(paymentAmount * 100, 0),
      IsDismissible,
    ];
    const { answer, whole } = await ask(link, 'NearpayPurchase', 'nearpayPurchase', given, purchaseStatus);
    return outcome(purchaseStatus(answer), whole);
  },

  async find(link) {
    const { paymentUniqueID } = link.request;
    // Does not rely on prepare having run before.
    if (!link.app.core.getSetting(SESSION, '')) await signIn(link);
    const listed = await ask(
      link,
      'NearpayGetTransactionsList',
      'nearpayGetTransactionsList',
      [paymentUniqueID],
      listStatus,
    );
    // "Not found" is a definite answer, unlike a list that merely lacks the payment, which leaves
    // the outcome open below.
    if (listStatus(listed.answer)) return outcome('NotExist', listed.whole);
    const { transactions = [] } = listed.answer.result ?? {};
    const found = transactions.find((one) => one.customer_reference_number === paymentUniqueID);
    if (!found) return undefined;
    // The transaction is fetched by the app's own uuid, which only the list gives for our payment
    // number.
    const { answer, whole } = await ask(
      link,
      'NearpayGetTransaction',
      'nearpayGetTransaction',
      [found.uuid],
      transactionStatus,
    );
    return outcome(transactionStatus(answer), whole);
  },

  receiptIn(answer, customer_reference_number) {
    // Answers of purchase hold `approved_receipts`, those of find hold `receipts`. A text with
    // neither, such as a receipt that is already flat, is returned unchanged.
    const { approved_receipts, receipts } = (readObject(answer) as Answer).result ?? {};
    const [bought] = approved_receipts ?? [];
    if (bought) return JSON.stringify(flatReceipt(bought));
    const found = receipts?.find(({ is_approved }) => is_approved);
    // The number stands after the spread, so it replaces whatever the receipt itself says.
    return found ? JSON.stringify({ ...flatReceipt(found), customer_reference_number }) : answer;
  },
};

/**
 * An undefined status makes the whole outcome undefined, which callers read as not known yet.
 */
const outcome = (status: Status | undefined, reply: string): PaymentOutcome => status && { status, reply };

// Receipts -------------------------------------------------------------------------------------------------------------

type Value = string | number | boolean | null | undefined;
type Words = { arabic?: Value; english?: Value };
type Labelled = { label?: Words; value?: Value };

/**
 * Fields are unknown because some hold plain values and others objects; flatReceipt casts each to
 * the shape it expects.
 */
interface NearpayReceipt {
  [name: string]: unknown;
  is_approved?: boolean;
}

/** Fields of a receipt that are taken as they are, in its order. */
const PLAIN =
  'start_date start_time card_scheme_sponsor tid system_trace_audit_number pos_software_version_number retrieval_reference_number';
const CARD = 'pan card_expiration';
const STATE = 'is_approved is_refunded is_reversed';
const END = 'end_date end_time';
/** One of them is misspelt by the terminals. */
const DETAILS = `entry_mode action_code application_identifier terminal_verification_result
  transaction_state_information cardholader_verfication_result cryptogram_information_data application_cryptogram kernel_id
  payment_account_reference pan_suffix qr_code transaction_uuid customer_reference_number`;

/**
 * A receipt as it stands with the payment, without objects in it: `amount_authorized: { value }` is `amount_authorized_value` there. What lies
 * in an object that the receipt lacks is null.
 */
function flatReceipt(receipt: NearpayReceipt): Record<string, Value> {
  // Splits at any run of white space, since DETAILS spans several lines. A field that the receipt
  // lacks becomes undefined, and JSON.stringify then leaves it out.
  const plain = (names: string) =>
    Object.fromEntries(names.split(/\s+/).map((name) => [name, receipt[name] as Value]));
  // A missing object gives null, which stays in the JSON, while a missing language within an
  // existing object gives undefined, which does not.
  const words = (name: string, of: unknown): Record<string, Value> => ({
    [`${name}_arabic`]: of ? (of as Words).arabic : null,
    [`${name}_english`]: of ? (of as Words).english : null,
  });
  // `approval_code: { label: { english: 'Code' }, value: '12' }` gives approval_code_label_english
  // 'Code' and approval_code_value '12'.
  const labelled = (name: string) => {
    const of = receipt[name] as Labelled | undefined;
    return { ...words(`${name}_label`, of?.label), [`${name}_value`]: of ? of.value : null };
  };
  const merchant = receipt.merchant as
    | { id?: Value; name?: Words; address?: Words; category_code?: Value }
    | undefined;
  const scheme = receipt.card_scheme as { name?: Words } | undefined;
  const kind = receipt.transaction_type as { id?: Value; name?: Words } | undefined;
  // The keys are written in this order, and JSON.stringify keeps it; that is why the plain fields
  // are split into several groups.
  return {
    id: receipt.id as Value,
    merchant_id: merchant ? merchant.id : null,
    ...words('merchant_name', merchant?.name),
    ...words('merchant_address', merchant?.address),
    merchant_category_code: merchant ? merchant.category_code : null,
    ...plain(PLAIN),
    ...words('card_scheme_name', scheme?.name),
    ...words('transaction_type_name', kind?.name),
    transaction_type_id: kind ? kind.id : null,
    ...plain(CARD),
    ...labelled('amount_authorized'),
    ...labelled('amount_other'),
    ...words('currency', receipt.currency),
    ...words('status_message', receipt.status_message),
    ...plain(STATE),
    ...labelled('approval_code'),
    ...words('verification_method', receipt.verification_method),
    ...plain(END),
    ...words('thanks_message', receipt.thanks_message),
    ...words('save_receipt_message', receipt.save_receipt_message),
    ...plain(DETAILS),
  };
}
