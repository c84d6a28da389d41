/**
 * Card machines on the counter of a shop. The machine is told what to charge and answers once the customer has paid. It cannot be asked
 * later: where its answer is lost, the cashier looks at it, and says whether it has taken the money.
 */
import type { App } from '../../app.ts';
import { readObject } from '../../base/encodings.ts';
import { messages, texts } from '../../base/translations.ts';
import type { PaymentAnswer } from '../../data/device/paymentDevices.ts';
import type { SpanMachine } from '../../data/tables/cardMachines.ts';
import type { PaymentAttempt } from '../../data/tables/onlinePayments.ts';
import type { SpanRequest } from '../../platform/device/DeviceInfo.ts';
import { connections, getSpanMachines } from '../card-machines/machines.ts';
import { answerText, askWhetherTaken } from './askWallet.ts';
import { AttemptStatus, noteAnswer } from './attempts.ts';
import type { Charge, PaymentOutcome, ServiceEnd } from './services.ts';

/**
 * In the question {0} is the sum and {1} the receipt number. The hint for "no" matters: a machine
 * that still waits for a card could take the money after the cashier has denied it.
 */
const own = texts({
  isTaken: [
    'The card machine has not answered. Has it taken {0} for receipt {1}?',
    'لم يصل رد من جهاز البطاقات. هل حصّل {0} لسند القبض {1}؟',
    "Le terminal n'a pas répondu. A-t-il encaissé {0} pour le reçu {1} ?",
  ],
  takenHint: [
    'Its display or its paper says so.',
    'يظهر ذلك على شاشته أو إيصاله.',
    'Son écran ou son ticket le dit.',
  ],
  notTakenHint: [
    'And it does not wait for a card any more.',
    'ولم يعد ينتظر البطاقة.',
    "Et il n'attend plus de carte.",
  ],
  reference: [
    'Payment number on its receipt',
    'رقم العملية على إيصال الجهاز',
    'Numéro du paiement sur son ticket',
  ],
});

// In `OtherAmountTaken` {0} is what the card has paid and {1} what was asked for. The keys are
// used as plain strings, so renaming one means changing its callers too.
messages({
  NoDefinedSpanMachines: [
    'No card machine is in use here',
    'لا يوجد جهاز بطاقات قيد الاستخدام',
    "Aucun terminal de cartes n'est en service",
  ],
  'NoDefinedSpanMachines.more': [
    'Add one under “Card machines”, or take another way to pay.',
    'أضف جهازًا من شاشة «أجهزة البطاقات» أو اختر طريقة دفع أخرى.',
    'Ajoutez-en un sous « Terminaux de cartes », ou prenez un autre moyen de paiement.',
  ],
  SpanPaymentConfirmMessage: [
    'Take {0} with the card machine?',
    'هل تريد تحصيل {0} بجهاز البطاقات؟',
    'Encaisser {0} avec le terminal ?',
  ],
  'SpanPaymentConfirmMessage.yes': ['Take it', 'تحصيل', 'Encaisser'],
  'SpanPaymentConfirmMessage.no': ['Not yet', 'ليس بعد', 'Pas encore'],
  transactionStarted: [
    'The customer pays at the card machine',
    'العميل يدفع الآن على جهاز البطاقات',
    'Le client paie sur le terminal',
  ],
  OtherAmountTaken: [
    'The card has paid {0}, not {1}',
    'دفعت البطاقة {0} وليس {1}',
    'La carte a payé {0}, et non {1}',
  ],
  'OtherAmountTaken.more': [
    'Enter {0} for the card machine. It is not charged again, and the rest can be paid otherwise.',
    'أدخل {0} لجهاز البطاقات. لن يُخصم المبلغ مرة أخرى، ويمكن دفع الباقي بطريقة أخرى.',
    'Saisissez {0} pour le terminal : la carte ne sera pas débitée de nouveau, et le reste se paie autrement.',
  ],
  PaymentFailed: ['The payment has failed', 'فشلت عملية الدفع', 'Le paiement a échoué'],
  'PaymentFailed.more': ['Nothing was charged.', 'لم يُخصم أي مبلغ.', "Rien n'a été débité."],
});

// Which machine --------------------------------------------------------------------------------------------------------

/** The machines in use, the default first. Without any, the cashier is told so. */
export async function findCardMachines({ core, data }: App): Promise<readonly SpanMachine[]> {
  const machines = await data.transaction((tx) => getSpanMachines(tx));
  // Filtering keeps the order of the list, so the first machine in use is the one offered as
  // default.
  const inUse = machines.filter(({ SpanMachineIsActive }) => SpanMachineIsActive === 1);
  // The empty list is still returned after the message, and callers have to cope with it.
  if (inUse.length === 0) await core.showMessage('NoDefinedSpanMachines');
  return inUse;
}

/** The machine that is to take the money, as soon as the cashier has said yes to it. Of several he chooses one. */
export async function chooseMachine(
  app: App,
  { paymentAmount }: Pick<Charge, 'paymentAmount'>,
): Promise<SpanMachine | undefined> {
  const { core, sync, utils } = app;
  // Without a connection nobody gets as far as the machine. The reason is explained, and undefined
  // tells the caller that no money may be asked for.
  const connected = await sync.connect();
  if (!connected.ok) return void (await sync.explain(connected, { otherwise: 'ServerNotAvailable' }));
  const machines = await findCardMachines(app);
  const [first, ...others] = machines;
  const asked = [utils.moneyText(paymentAmount)];
  // A single machine needs an explicit yes. With several, the same question is the title of the
  // list, and choosing a machine is the yes.
  if (first && others.length === 0)
    return (await core.showConfirmMessage('SpanPaymentConfirmMessage', asked)) ? first : undefined;
  // The cashier has already been told that there is no machine, so this ends silently.
  if (!first) return undefined;
  return core.showMenuList({
    rows: machines,
    value: first.SpanMachineID,
    valueField: 'SpanMachineID',
    displayField: 'SpanMachineDescription',
    title: core.getText('SpanPaymentConfirmMessage', asked),
  });
}

/**
 * Builds the request from the stored attempt, so the machine is asked for exactly the sum and the
 * receipt number that were written down.
 */
function requestFor(machine: SpanMachine, attempt: PaymentAttempt): SpanRequest {
  const { SpanMachineConnectionModeID: mode, SpanMachineID } = machine;
  // The parameters are stored as JSON, and which of them are filled depends on the kind of
  // connection. Missing ones become 0, or null for the address, so the request has the same fields
  // for both kinds.
  const given = readObject(machine.SpanMachineConnectionModeParamJsonValue) as Record<string, string>;
  return {
    SpanMachineID,
    SpanMachineConnectionModeID: mode,
    port: given.Port ?? 0,
    rate: given.Rate ?? 0,
    parity: given.Parity ?? 0,
    dataBits: given.DataBits ?? 0,
    stopBits: given.StopBits ?? 0,
    ipAddress: given.IPAddress ?? null,
    byCOM: mode === connections.com.mode,
    byIP: mode === connections.ipAddress.mode,
    PaymentVal: attempt.PaymentVal,
    refTrxNumber: attempt.VoucherNumber,
    paymentUniqueID: attempt.PaymentUniqueID,
  };
}

// The payment ----------------------------------------------------------------------------------------------------------

/** Has the customer pay there. */
export async function payAtMachine(
  app: App,
  machine: SpanMachine,
  attempt: PaymentAttempt,
): Promise<ServiceEnd | undefined> {
  // Undefined as the result means that nobody knows whether money was taken. It must not be
  // treated as a refusal, or the customer could be charged twice.
  const { core, device } = app;
  const request = requestFor(machine, attempt);
  // This promise is kept apart from the race below, because the machine goes on working after the
  // cashier has stopped waiting and its answer is still needed.
  const answered = device.askPaymentDevice('spanPayment', request).then((answer) => read(request, answer));
  let abort = (): void => {};
  // Giving up resolves to undefined, the same value that `read` gives for an answer without a
  // response code. Both cases go on to the cashier's question.
  const stopped = new Promise<undefined>((resolve) => {
    abort = () => resolve(undefined);
  });
  const outcome = await core.busy('transactionStarted', () => Promise.race([answered, stopped]), { abort });
  // Started before the cashier is asked and not awaited, so an approval is written down even while
  // his question is still open. If the answer came but said nothing, this ends without effect.
  if (!outcome) core.run(async () => hearLate(app, attempt, await answered));
  // The machine's own word comes first; the cashier is asked only where there is none.
  const known = outcome ?? (await askCashier(app, attempt));
  if (!known) return undefined;
  // The sum really taken goes along: with 60 asked and 45 paid, the end is approved with a value
  // of 45.
  if (known.status === 'Approved')
    return { status: 'approved', reply: known.reply, value: takenBy(app, known.reply) };
  // Only a refusal by the machine is shown. If the cashier himself has said that nothing was
  // taken, he needs no message about it.
  if (outcome) await core.showMessage('PaymentFailed', [], known.reply ? { because: known.reply } : {});
  return { status: 'refused', reply: known.reply };
}

/** Whoever gives up waiting hears all the same that the customer has paid, whatever he has said himself meanwhile. */
async function hearLate(app: App, attempt: PaymentAttempt, late: PaymentOutcome): Promise<void> {
  // A late refusal or an unclear answer changes nothing, so what the cashier has said stands.
  if (late?.status !== 'Approved') return;
  // If he had said no, the attempt is refused and settled; the approval makes it approved and
  // unsettled, so the money can still be used. If he had said yes, it is approved already and
  // `noteAnswer` leaves it alone.
  await noteAnswer(app, attempt, {
    status: AttemptStatus.approved,
    reply: late.reply,
    value: takenBy(app, late.reply),
  });
}

/** Some cards pay less than they are asked for, when there is no more on them. */
function takenBy({ utils }: App, reply: string): number | undefined {
  // `Amount` comes from outside and may be text. Anything not above 0 counts as not told, and the
  // attempt then keeps the sum that was asked for.
  const value = utils.toMoney(Number(readObject(reply).Amount));
  return value > 0 ? value : undefined;
}

/** What the machine has said. Without a code of its own it has said nothing. */
function read(request: SpanRequest, answer: PaymentAnswer): PaymentOutcome {
  // It was not reached.
  if (!answer.ok) return { status: 'Failed', reply: answer.message };
  const spanPaymentData = readObject(answerText(answer.answer));
  const { Amount, ResponseCodeData, RRN, TerminalID } = spanPaymentData;
  // An answer without this part is neither yes nor no. Calling it declined could hide money that
  // was taken.
  if (!ResponseCodeData) return undefined;
  const { Description, IsApproved } = ResponseCodeData as { Description?: unknown; IsApproved?: unknown };
  // The flag may be a boolean, a number or text in any case, so true, "True", 1 and "1" all count.
  // A missing flag becomes the text "undefined" and counts as declined.
  if (!/^(true|1)$/i.test(String(IsApproved)))
    return { status: 'Declined', reply: String(Description ?? '') };
  // The machine's `Amount` stands beside the request's `PaymentVal`, so a partial payment keeps
  // both numbers, such as 45 and 60. `takenBy` later reads `Amount` from this text.
  const taken = { ...request, spanPaymentData, RRN, TerminalID, Amount, spanPaymentIsfullyTaken: 1 };
  return { status: 'Approved', reply: JSON.stringify(taken) };
}

/** Nobody knows what came of it but the cashier before the machine. */
export async function askCashier(
  app: App,
  { PaymentVal, VoucherNumber }: PaymentAttempt,
): Promise<PaymentOutcome> {
  // There are three ends: approved with a payment number, aborted where nothing was taken, and
  // undefined where the cashier leaves it undecided.
  const { core, utils } = app;
  const title = core.getText(own.isTaken, [utils.moneyText(PaymentVal), VoucherNumber]);
  const isTaken = await askWhetherTaken(app, title, own);
  if (isTaken === undefined) return undefined;
  // `payAtMachine` turns this into a refusal, which closes the attempt.
  if (!isTaken) return { status: 'Aborted', reply: '' };
  const inputLabelText = core.getText(own.reference);
  const RRN = await core.showInput('RRN', { inputLabelText, inputMinLength: 1, inputMaxLength: 50 });
  // A yes without the payment number is not enough; the outcome stays unknown and can be asked for
  // again.
  if (!RRN) return undefined;
  // The question named this very sum, so a yes confirms it in full. The field names match those of
  // a real answer, so the reply is read in the same way.
  return {
    status: 'Approved',
    reply: JSON.stringify({ RRN, Amount: PaymentVal, spanPaymentIsfullyTaken: 1 }),
  };
}
