/**
 * Sales and returns that the tax authority rejects: they are cancelled, by the salesman, by the company or by themselves, reversed, or issued
 * again, while days go by, requests and answers are lost and the app is killed. Goods and money that go back have to be back once: at every
 * moment the van, the cash and the debts are what the documents tell.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { createCompany } from '../sandbox/company.ts';
import { tableOf } from '../sandbox/data.ts';
import { eInvoicing } from '../sandbox/eInvoicing.ts';
import type { Fault } from '../sandbox/faults.ts';
import { Decision, type KeptInvoice } from '../sandbox/taxAuthority/TaxAuthority.ts';
import type { Customer } from '../src/data/tables/customers.ts';
import type { ZatcaVoucher } from '../src/data/tables/einvoice.ts';
import { reissue } from '../src/einvoice/rejected/reissue.ts';
import { getRejectedInvoices } from '../src/einvoice/rejected/rejectedInvoices.ts';
import { readVouchers } from '../src/einvoice/reversal/customerVouchers.ts';
import { reverseReturn } from '../src/einvoice/reversal/reverseReturn.ts';
import type { Sent } from '../src/einvoice/sendInvoices.ts';
import { checkBooks } from './faults/books.ts';
import cancellations from './faults/documents/cancellations.ts';
import collections from './faults/documents/collections.ts';
import creditSales from './faults/documents/creditSales.ts';
import deliveries from './faults/documents/deliveries.ts';
import invoiceReturns from './faults/documents/invoiceReturns.ts';
import points from './faults/documents/points.ts';
import promotions from './faults/documents/promotions.ts';
import settledReturns from './faults/documents/settledReturns.ts';
import stocktakings from './faults/documents/stocktakings.ts';
import { MortalDevice } from './faults/MortalDevice.ts';
import { Random } from './faults/random.ts';
import { CustomerID, smallCompany } from './faults/smallCompany.ts';

// To search for longer: ROUNDS=5000 npx vitest run tests/rejections. To repeat a failure: SEED=… with its number; STORY=1 tells each step.
const { ROUNDS = '90', SEED = '1', STORY } = process.env;
const ROUNDS_OF_A_LIFE = 30;
const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;

const SALES = [
  collections,
  collections,
  collections,
  creditSales,
  creditSales,
  creditSales,
  deliveries,
  points,
  promotions,
  invoiceReturns,
  invoiceReturns,
  settledReturns,
  stocktakings,
];
/**
 * Weights that add up to 37, so that a round sells in 14 of 37 cases. The keys have to be those of
 * act in live, which looks the action up by them.
 */
const ACTIONS = {
  sell: 14,
  send: 4,
  cancel: 3,
  reverse: 4,
  reissue: 3,
  upload: 3,
  synchronise: 2,
  restart: 1,
  changeRules: 1,
  refuse: 1,
  sleep: 1,
};
/**
 * What stands here twice is drawn twice as often, as in SALES.
 */
const OPERATIONS = [
  'Connect',
  'CanclelVoucher',
  'CanclelVoucher',
  'GetVoucherStatus',
  'PostInvoiceXml',
  'PostInvoiceXml',
  'generate_einvoice',
  'GetDeliveryNoteDetails',
  'GetZatcaVoucher',
  'InsertUploadRecords',
  'GetSyncStream',
];
const FAULTS = ['drop', 'lose', 'cut', 'garbage', 'refuse:Busy'] as const satisfies Fault[];

/** He reads what he is told, and answers one way or the other. */
class Phone extends MortalDevice {
  random!: Random;

  override async start(): Promise<void> {
    await super.start();
    // Half of the questions get undefined instead of the answer. The draw is made when the
    // question comes, so random has to be set by then: live does it before start().
    const answers = <Answer>(answer: Answer) => (this.random.isOnceIn(2) ? answer : undefined);
    Object.assign(this.app.core, {
      showMessage: async (key: string, params = []) => tell(`  he reads: ${key} ${params}`),
      showConfirmMessage: async () => answers(true),
      showNewMessageBox: async () => answers({ key: 'ok' }),
    });
  }
}

const tell = (step: string): void => {
  if (STORY) console.log(step);
};

/**
 * The union takes its column names from the first SELECT, so that the numbers of returns come out
 * as number too.
 */
const CANCELLED = `SELECT InvoiceNumber AS number FROM bfruInvoiceHeader WHERE InvoiceStatusID = 'C'
  UNION ALL SELECT ReturnNumber FROM bfruReturnHeader WHERE ReturnStatusID = 'C'`;

/**
 * Plays one life and gives back how many invoices the company has at its end, whatever was decided
 * on them. The choices come from the one Random of the seed, in the order of the calls: one draw
 * more or less changes those that follow, and an old seed no longer repeats its failure.
 */
async function live(seed: number): Promise<number> {
  const random = new Random(seed);
  const company = createCompany({ data: smallCompany });
  company.setSetting('KeepVoucherOnMobileForDays', 1);
  /** Some have a gateway sign their e-invoices. */
  const mode = random.pick([1, 1, 2]);
  // Draws the rules anew on each call, while mode stays as it was picked for this life. The first
  // call comes before the first download, later ones are an action.
  const changeRules = async () =>
    company.change(
      eInvoicing(mode, {
        ZatcaGatewayUrl: 'http://company/gateway',
        ZatcaB2CDirectClearanceModeID: 2,
        ZatcaRejectedVoucherCancellationModeID: random.pick([1, 2, 2, 3]),
        ZatcaUploadMobileVouchersBeforeSendingModeID: random.pick([1, 1, 2]),
      }),
    );
  await changeRules();
  // He gets what he has earned by paying on invoices and credit notes of their own.
  company.change((data) => {
    for (const customer of tableOf<Customer>(data, 'bfrdCustomer'))
      Object.assign(customer, { ClassID: 0, Tax1Applicable: 1 });
  });
  const phone = new Phone({ company });
  phone.random = random;
  await phone.start();
  await phone.app.sync.firstDownload();
  // Numbers that the company refuses at the moment, kept so that welcomeAll can go through them.
  const unwanted = new Set<string>();
  const welcomeAll = () => {
    for (const number of unwanted) company.refuse(number);
    unwanted.clear();
  };

  const act = {
    sell: async () => {
      await random.pick(SALES)(phone.app, random);
      // Takes whatever bears the latest date, as one sale may make several vouchers. Where it made
      // none, these are vouchers of an earlier round, and they may be sent once more.
      const made = await phone.rows<ZatcaVoucher>(
        'SELECT * FROM bfruZatcaVoucher WHERE VoucherDate = (SELECT max(VoucherDate) FROM bfruZatcaVoucher)',
      );
      if (random.isOnceIn(2)) await phone.app.einvoice.send(made);
    },
    send: (): Promise<Sent> =>
      phone.app.einvoice.resendPendingZatcaInvoices({ isResendAllPendingInvoice: true }),
    cancel: () => cancellations(phone.app, random),
    reverse: async () => {
      const vouchers = await phone.app.data.transaction((tx) => readVouchers(tx, CustomerID));
      const returned = vouchers.filter(({ VoucherCode }) => VoucherCode === 'RETURN');
      if (returned.length > 0) await reverseReturn(phone.app, random.pick(returned));
    },
    reissue: async () => {
      const listed = await getRejectedInvoices(phone.app, 0);
      // A list that could not be read counts as empty, and then nothing is reissued.
      const rejected = listed.ok ? listed.rows.filter(({ standing }) => standing === 'rejected') : [];
      const again = rejected.length > 0 && (await reissue(phone.app, random.pick(rejected)));
      if (again && random.isOnceIn(2)) await phone.app.einvoice.send([again]);
    },
    upload: () => phone.app.sync.fullUpload(),
    synchronise: () => phone.app.sync.fullSync(),
    restart: () => phone.restart(),
    changeRules,
    /** The company does not want a document for a while. */
    refuse: async () => {
      if (random.isOnceIn(3)) return welcomeAll();
      const made = await phone.rows<ZatcaVoucher>('SELECT * FROM bfruZatcaVoucher WHERE _IsUploaded <> 1');
      const number = random.pick(made)?.VoucherNumber;
      if (!number) return;
      unwanted.add(number);
      company.refuse(number, 'NotWanted');
    },
    /** In the evening the tax authority has everything: of what leaves the device nothing is cancelled here any more. */
    sleep: async () => {
      company.start();
      // The day passes only if the sending went well. Otherwise the clock stays, and what is still
      // pending does not grow a day older.
      if ((await act.send()).ok) vi.setSystemTime(Date.now() + DAY);
    },
  };
  for (let round = 0; round < ROUNDS_OF_A_LIFE; round++) {
    // Only this and sleep move the clock, which stands still within a round: without sleep a life
    // lasts 30 minutes.
    vi.setSystemTime(Date.now() + MINUTE);
    if (random.isOnceIn(3)) company.start();
    // Goes on with a chance of one in four: a round gets at least one fault in 1 of 4 cases, at
    // least two in 1 of 16.
    while (random.isOnceIn(4)) {
      const [operation, fault] = [random.pick(OPERATIONS), random.pick(FAULTS)];
      company.fail(operation, fault, { after: random.below(3), times: 1 + random.below(2) });
      tell(`fault: ${operation} ${fault}`);
    }
    if (random.isOnceIn(2)) company.taxAuthority.order({ kind: 'reject', message: 'No such street' });
    const action = random.pickBy(ACTIONS);
    // One action in four gets a limit. Its range is drawn first, so that early deaths are more
    // frequent: a 2 can come from 3, 10 or 30, a 25 only from 30. With undefined no death is
    // planned.
    const dieAfter = random.isOnceIn(4) ? 1 + random.below(random.pick([3, 10, 30])) : undefined;
    phone.isFull = random.isOnceIn(15);
    tell(`${action}${dieAfter ? `, killed after ${dieAfter}` : ''}${phone.isFull ? ', full' : ''}`);
    await phone.attempt(act[action], dieAfter);
    phone.isFull = false;
    await checkBooks(phone.app, company, undefined, undefined, ['soldToday']);
  }

  tell('the end');
  company.start();
  welcomeAll();
  await phone.restart();
  // Nothing is expected of this one yet: only the two after the resending have to succeed.
  await phone.app.sync.fullSync();
  await phone.app.einvoice.resendPendingZatcaInvoices({ allowAutoCancellation: false });
  for (let i = 0; i < 2; i++) expect(await phone.app.sync.fullSync()).toEqual({ ok: true });
  await checkBooks(phone.app, company, undefined, undefined, ['soldToday']);
  expect(await company.taxAuthority.audit()).toEqual([]);
  const taken = (await company.uploaded('TaxInvoice')) as KeptInvoice[];
  const cleared = taken.filter(({ StatusID }) => StatusID === Decision.cleared);
  // The phone tells what is cancelled, the company what was cleared. A number in both would be a
  // document taken back here that still counts for the tax authority.
  const gone = new Set((await phone.rows(CANCELLED)).map(({ number }) => number));
  const numbers = cleared.map(({ InvoiceNumber }) => InvoiceNumber);
  expect(
    numbers.filter((number) => gone.has(number)),
    'cancelled, and cleared all the same',
  ).toEqual([]);
  // A Set keeps a number once: A, B and A cleared would be 3 against 2.
  expect(numbers.length, 'each is cleared once').toBe(new Set(numbers).size);
  await phone.app.data.close();
  return taken.length;
}

// Only Date is faked. Timers stay real, so that code which awaits one goes on by itself; faked
// ones would hang until somebody moved them on.
beforeAll(() => void vi.useFakeTimers({ toFake: ['Date'] }));
afterAll(() => void vi.useRealTimers());

test('whatever the tax authority rejects, goods and money are where the documents tell', async () => {
  let made = 0;
  const first = Number(SEED);
  // ROUNDS is shared out in lives of 30 and rounded up: 90 plays seeds 1, 2 and 3, 100 would add a
  // fourth. With ROUNDS=1 only the life of SEED is played.
  for (let seed = first; (seed - first) * ROUNDS_OF_A_LIFE < Number(ROUNDS); seed++) {
    try {
      made += await live(seed);
    } catch (error) {
      throw new Error(`Seed ${seed}: ${error}`, { cause: error });
    }
  }
  // Without any invoice at the company, the checks on cleared numbers would pass with nothing to
  // compare.
  expect(made).toBeGreaterThan(0);
}, 3_600_000);
