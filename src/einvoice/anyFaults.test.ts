/**
 * A salesman's e-invoices while everything goes wrong that can: his app is killed between making, saving and sending, the gateway errs, lies, is
 * silent or rejects, his clock is wrong, the company changes its rules, and he gets another phone. The tax authority, which believes nothing, must
 * have each of them once and without a gap.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { createCompany } from '../../sandbox/company.ts';
import { eInvoicing, GATEWAY, JORDAN, linesOfBusiness } from '../../sandbox/eInvoicing.ts';
import type { Fault } from '../../sandbox/faults.ts';
import { Decision, type KeptInvoice } from '../../sandbox/taxAuthority/TaxAuthority.ts';
import type { DocumentKind } from '../../tests/faults/documentKind.ts';
import invoiceReturns from '../../tests/faults/documents/invoiceReturns.ts';
import invoices from '../../tests/faults/documents/invoices.ts';
import orders from '../../tests/faults/documents/orders.ts';
import { MortalDevice } from '../../tests/faults/MortalDevice.ts';
import { Random } from '../../tests/faults/random.ts';
import { saveAgreed } from '../../tests/faults/saveAgreed.ts';
import { smallCompany } from '../../tests/faults/smallCompany.ts';
import type { ZatcaVoucher } from '../data/tables/einvoice.ts';
import { testVoucher } from '../sales/model/testVoucher.ts';
import { registerTerminal } from './certificate-request/registerTerminal.ts';
import { reissue } from './rejected/reissue.ts';
import { getRejectedInvoices } from './rejected/rejectedInvoices.ts';
import { readVouchers } from './reversal/customerVouchers.ts';
import { reverseReturn } from './reversal/reverseReturn.ts';

// To search for longer: ROUNDS=100000 npx vitest run anyFaults. To repeat a failure: SEED=… with its number.
const { ROUNDS = '150', SEED = '1' } = process.env;
/**
 * Each seed plays this many rounds, so ROUNDS is divided among seeds: 150 rounds make five lives,
 * 30 each.
 */
const ROUNDS_OF_A_LIFE = 30;
const HOUR = 60 * 60_000;

// Only `Date` is faked: timers and promises run as usual, so that saves and transfers come to an
// end. The clock stands still until `setSystemTime` moves it.
beforeAll(() => void vi.useFakeTimers({ toFake: ['Date'] }));
afterAll(() => void vi.useRealTimers());

/** Nobody reads what he is told, or tries again. */
class Phone extends MortalDevice {
  /**
   * The answers are put in place after `super.start()`, on the core of the app that runs then. A
   * question is answered with no, so no action hangs on a box that nobody closes.
   */
  override async start(): Promise<void> {
    await super.start();
    Object.assign(this.app.core, {
      showMessage: async () => {},
      showConfirmMessage: async () => false,
      showNewMessageBox: async () => undefined,
    });
  }
}

type Returned = { CustomerID: number };

/** The device signs, a gateway does, or nobody: that is Jordan, with rates of its own. */
const MODES = [1, 2, 1, 3];
const jordanian: DocumentKind = (app, random) => {
  const { lines, voucher } = testVoucher(app, [{ ItemTax1: 0.16 }]);
  voucher.enter(lines[0]!, 'Invoice', { ItemQty: 1 + random.below(20) });
  return saveAgreed(app, voucher);
};

/** Food and drinks have tax numbers and chains of their own. */
const ofLine: DocumentKind = (app, random) => {
  // The line is changed after the item is entered; null stands for a sale that belongs to none of
  // them.
  const { lines, voucher } = testVoucher(app);
  voucher.enter(lines[0]!, 'Invoice', { ItemQty: 1 + random.below(20) });
  voucher.change({ LOBID: random.pick([null, 1, 2]) });
  return saveAgreed(app, voucher);
};

// biome-ignore format: one line
const ACTIONS = { sell: 10, send: 4, upload: 3, synchronise: 2, restart: 1, changePhone: 1, changeRules: 1, setClock: 1, certify: 1, reissue: 3, reverse: 2 };
/**
 * Faults are drawn from all of these whatever the mode, so one may be set on a call that this life
 * never makes.
 */
const OPERATIONS = [
  'RenewTerminal',
  'ZatcaCertificateAdd',
  'PostInvoiceXml',
  'token-auth',
  'generate_einvoice',
  'InsertUploadRecords',
  'GetSyncStream',
];
const FAULTS = ['drop', 'lose', 'cut', 'garbage', 'refuse:Busy', 'late'] as const;

/**
 * Plays one life and returns how many e-invoices the company holds at its end. Every choice comes
 * from the one `random`, in order: a draw that is added or moved changes what all seeds do, and an
 * old failure no longer repeats under its number.
 */
async function live(seed: number): Promise<number> {
  const random = new Random(seed);
  // The remainder picks the mode: seeds 1 to 5 give 2, 1, 3, 1 and 2.
  const mode = MODES[seed % MODES.length]!;
  /** How far the clock of the phone is ahead. */
  let clockError = 0;
  // The faked `Date` is the clock of the phone. The company takes the error off at each call, so
  // its own time stays right however wrong the phone is.
  const company = createCompany({ data: smallCompany, now: () => new Date(Date.now() - clockError) });
  const hasLines = mode === 1 && random.isOnceIn(2);
  const changeRules = (ZatcaB2CDirectClearanceModeID: number) => {
    company.change(
      eInvoicing(mode, {
        ZatcaGatewayUrl: `http://company${mode === 3 ? JORDAN : GATEWAY}`,
        ZatcaB2CDirectClearanceModeID,
        ZatcaUploadMobileVouchersBeforeSendingModeID: random.pick([1, 2]),
        ApplyZatcaValidation: random.pick([0, 0, 1]),
      }),
    );
    if (hasLines) company.change(linesOfBusiness);
  };
  changeRules(2);
  let phone = new Phone({ company });
  await phone.start();
  await phone.app.sync.firstDownload();

  // `phone` is read when this is called, not now, because `changePhone` puts another one in its
  // place. The actions below rely on the same.
  const sendAll = () => phone.app.einvoice.resendPendingZatcaInvoices({ isResendAllPendingInvoice: true });
  const act = {
    sell: async () => {
      const kinds =
        mode === 3 ? [jordanian] : [hasLines ? ofLine : invoices, invoices, invoiceReturns, orders];
      await random.pick(kinds)(phone.app, random);
      // When the sale has made no e-invoice, this is an earlier one, perhaps sent already: sending
      // it again must not bring it to the authority twice.
      const [last] = await phone.rows<ZatcaVoucher>(
        'SELECT * FROM bfruZatcaVoucher ORDER BY Id DESC LIMIT 1',
      );
      if (last && random.isOnceIn(2)) await phone.app.einvoice.send([last]);
    },
    // Two at once compete for the same waiting e-invoices, which the queue at the gateway has to
    // keep apart.
    send: () => Promise.all(random.isOnceIn(3) ? [sendAll(), sendAll()] : [sendAll()]),
    upload: () => phone.app.sync.fullUpload(),
    synchronise: () => phone.app.sync.fullSync(),
    restart: () => phone.restart(),
    /** The company wants simplified invoices at once, or reports them itself. */
    changeRules: async () => {
      // Without the synchronisation the phone goes on for a while by the old rules.
      changeRules(random.pick([1, 2]));
      if (random.isOnceIn(2)) await phone.app.sync.fullSync();
    },
    setClock: async () => {
      // The true time is worked out with the old error before the new one is drawn. From 30 hours
      // ahead to one behind, the phone falls back 31 hours and the company notices nothing; in the
      // other order its time would jump too.
      const now = Date.now() - clockError;
      clockError = random.pick([0, -1, 1, -30, 30, -80]) * HOUR;
      vi.setSystemTime(now + clockError);
    },
    certify: async () => {
      if (mode !== 1) return;
      const terminal = {
        TerminalID: 'T1',
        Otp: String(100_000 + seed * 100 + random.below(100)),
        CommonName: 'T1',
        SolutionName: 'Tolka',
        SolutionModel: '1',
        SolutionSerialNumber: '1',
      };
      const LOBID = hasLines ? random.pick([null, 1, 2]) : null;
      await registerTerminal(phone.app, { terminal, LOBID, isRenewal: true });
    },
    reissue: async () => {
      const listed = await getRejectedInvoices(phone.app, 0);
      const rejected = listed.ok ? listed.rows.filter(({ standing }) => standing === 'rejected') : [];
      const again = rejected.length > 0 && (await reissue(phone.app, random.pick(rejected)));
      if (again && random.isOnceIn(2)) await phone.app.einvoice.send([again]);
    },
    reverse: async () => {
      const buyers = await phone.rows<Returned>('SELECT DISTINCT CustomerID FROM bfruReturnHeader');
      if (buyers.length === 0) return;
      const { CustomerID } = random.pick(buyers);
      const vouchers = await phone.app.data.transaction((tx) => readVouchers(tx, CustomerID));
      const returned = vouchers.filter(({ VoucherCode }) => VoucherCode === 'RETURN');
      await reverseReturn(phone.app, random.pick(returned));
    },
    changePhone: async () => {
      // Whatever the company has not got by then is lost with the phone.
      company.start();
      // If the upload fails, the old phone stays in use, since its e-invoices would otherwise be
      // missing at the end.
      if (!(await phone.app.sync.fullUpload()).ok) return;
      const next = new Phone({ company });
      await next.start();
      // The old phone is closed only once the new one has its data; until then a failure leaves
      // `phone` as it was.
      if (!(await next.app.sync.firstDownload()).ok) return next.app.data.close();
      await phone.app.data.close();
      phone = next;
    },
  };
  for (let round = 0; round < ROUNDS_OF_A_LIFE; round++) {
    // Without this minute, sales of one customer in different rounds could bear the same moment,
    // and `salesIn` would take them for one sale.
    vi.setSystemTime(Date.now() + 60_000);
    if (random.isOnceIn(3)) company.start();
    while (random.isOnceIn(2)) {
      const kind = random.pick(FAULTS);
      // The number stays below 12, which the twelve connections at the end of the life are meant
      // to match.
      const fault: Fault = kind === 'late' ? `late:${random.below(12)}` : kind;
      company.fail(random.pick(OPERATIONS), fault, { after: random.below(3), times: 1 + random.below(2) });
    }
    if (random.isOnceIn(6)) company.taxAuthority.order({ kind: 'reject', message: 'No such street' });
    const action = random.pickBy(ACTIONS);
    // Changing the phone is not cut short: it replaces `phone` itself while the attempt still
    // belongs to the old one.
    const isMortal = action !== 'changePhone' && random.isOnceIn(3);
    // The limit is drawn first, 3, 10 or 30, and then the point below it, so early deaths are more
    // frequent than late ones.
    await phone.attempt(act[action], isMortal ? 1 + random.below(random.pick([3, 10, 30])) : undefined);
  }

  company.start();
  changeRules(2);
  await phone.restart();
  // What was late arrives now, and then all is sent that waits.
  for (let i = 0; i < 12; i++) await phone.app.sync.connect();
  expect(await phone.app.sync.fullSync()).toEqual({ ok: true });
  expect(await sendAll()).toEqual({ ok: true });
  // The upload comes last because the company must also get the states that the sending has just
  // changed.
  expect(await phone.app.sync.fullUpload()).toMatchObject({ ok: true });
  const made = (await company.uploaded('bfruZatcaVoucher')) as object[] as ZatcaVoucher[];
  const taken = (await company.uploaded('TaxInvoice')) as KeptInvoice[];
  expect(await company.taxAuthority.audit()).toEqual([]);
  // An e-invoice that the authority lacks has no entry here; its state is then undefined and it
  // counts as wrong.
  const stateOf = new Map(taken.map(({ InvoiceGuid, StatusID }) => [InvoiceGuid, StatusID]));
  const wrong = made.filter(({ VoucherGuid, ZatcaStatusID, ZatcaVoucherTypeID }) => {
    const state = stateOf.get(VoucherGuid!);
    // What a gateway that signs has only reported stays as it was.
    const isReported = mode === 2 && state === Decision.cleared && ZatcaVoucherTypeID === 2;
    // In mode 2 a simplified one that the authority has cleared must still be waiting in the
    // company's data; any other must bear the authority's own state.
    return ZatcaStatusID !== (isReported ? Decision.waiting : state);
  });
  expect(wrong.map(({ VoucherCounter, VoucherNumber }) => [VoucherCounter, VoucherNumber])).toEqual([]);
  // The check above starts from what the company has. Equal lengths also rule out one that the
  // authority holds twice or that the company does not know.
  expect(taken).toHaveLength(made.length);
  await phone.app.data.close();
  return made.length;
}

test('whatever happens, the tax authority has each e-invoice once and without a gap', async () => {
  let made = 0;
  const first = Number(SEED);
  for (let seed = first; (seed - first) * ROUNDS_OF_A_LIFE < Number(ROUNDS); seed++) {
    try {
      made += await live(seed);
    } catch (error) {
      throw new Error(`Seed ${seed}`, { cause: error });
    }
  }
  // Lives in which nothing was sold would pass every check above.
  expect(made).toBeGreaterThan(0);
}, 3_600_000);
