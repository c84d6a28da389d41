/**
 * A salesman delivers to a business, takes goods back, cancels some of it and has the rest invoiced, while requests and answers are lost and his
 * app is killed at any moment. In the end each delivery has one invoice, with a number and a place in the chain of its own, and the phone and the
 * company tell the same.
 */
import { expect, test } from 'vitest';
import { type Company, createCompany } from '../sandbox/company.ts';
import { tableOf } from '../sandbox/data.ts';
import { eInvoicing } from '../sandbox/eInvoicing.ts';
import type { Fault } from '../sandbox/faults.ts';
import { Decision, type KeptInvoice } from '../sandbox/taxAuthority/TaxAuthority.ts';
import type { Customer } from '../src/data/tables/customers.ts';
import type { InvoiceHeader } from '../src/data/tables/invoices.ts';
import type { DeliveryNoteConversionController } from '../src/einvoice/delivery-notes/DeliveryNoteConversionController.ts';
import { checkBooks } from './faults/books.ts';
import type { DocumentKind } from './faults/documentKind.ts';
import cancellations from './faults/documents/cancellations.ts';
import collections from './faults/documents/collections.ts';
import creditSales from './faults/documents/creditSales.ts';
import invoiceReturns from './faults/documents/invoiceReturns.ts';
import invoices from './faults/documents/invoices.ts';
import { MortalDevice } from './faults/MortalDevice.ts';
import { Random } from './faults/random.ts';
import { smallCompany } from './faults/smallCompany.ts';

// To search for longer: ROUNDS=5000 npx vitest run tests/deliveryNotes. To repeat a failure: SEED=… with its number; STORY=1 tells each step.
const { ROUNDS = '60', SEED = '1', STORY } = process.env;
/**
 * A life is run on one seed, so the default of 60 rounds makes three lives, with the seeds 1, 2
 * and 3.
 */
const ROUNDS_OF_A_LIFE = 20;

/**
 * Weights for pickBy: they add up to 27, so a conversion is to come up in about 6 rounds of 27,
 * and a restart in one.
 */
const ACTIONS = {
  deliver: 5,
  sellToShop: 2,
  takeBack: 4,
  collect: 2,
  cancel: 3,
  convert: 6,
  synchronise: 2,
  upload: 1,
  refuse: 1,
  restart: 1,
};
/**
 * One is picked for a fault. The names that stand here twice take two of the twelve places each,
 * so they fail more often than the others.
 */
const OPERATIONS = [
  'CanclelVoucher',
  'CanclelVoucher',
  'GetVoucherStatus',
  'Connect',
  'GetDeliveryNotes',
  'GetConvertedDeliveryNotes',
  'GetDeliveryNoteDetails',
  'PostInvoiceXml',
  'ConvertSelectedDeliveryNote',
  'ConvertSelectedDeliveryNote',
  'InsertUploadRecords',
  'GetSyncStream',
];
/**
 * The literal types are kept and still checked against Fault, so a misspelt fault does not
 * compile.
 */
const FAULTS = ['drop', 'lose', 'cut', 'garbage', 'refuse:Busy', 'late:2'] as const satisfies Fault[];

/**
 * Given to each customer of the company before the first download. The tax number in it is also
 * what #trade writes to make the buyers businesses.
 */
const ADDRESS = {
  CustomerDescLan1: 'Olaya Market',
  CountryID: 1,
  City: 'Riyadh',
  District: 'Olaya',
  Street: 'Tahlia St',
  BuildingNumber: '10',
  PostalCode: '12001',
  CustomerVatNumber: '300000010100003',
};

/** He reads what he is told, and goes on. */
class Phone extends MortalDevice {
  /**
   * Set by Life before the first start. It is the same object that Life draws from, so one seed
   * decides both what happens and what he answers.
   */
  random!: Random;

  /**
   * Runs again after each kill, since attempt starts a new app: what is replaced on its core has
   * to be replaced anew.
   */
  override async start(): Promise<void> {
    await super.start();
    const { core } = this.app;
    // MortalDevice makes showMessage throw. This has to come after its start, or a mere notice
    // would end the work with an error.
    core.showMessage = async (key, params = []) => {
      if (STORY) console.log(`  he reads: ${key} ${params}`);
    };
    // He agrees to convert whenever asked, and to half of the other questions. Once settle has
    // replaced isOnceIn, he declines those others.
    core.showConfirmMessage = async (key) => key === 'convertNotes' || this.random.isOnceIn(2);
  }
}

class Life {
  kills = 0;
  readonly company: Company = createCompany({ data: smallCompany });
  readonly #phone = new Phone({ company: this.company });
  readonly #random: Random;
  /**
   * Numbers that the company was told to refuse, kept so that #welcomeAll can lift each refusal
   * again.
   */
  readonly #unwanted = new Set<string>();

  constructor(seed: number) {
    this.#random = new Random(seed);
    this.#phone.random = this.#random;
    // Drawn once for a life, so that lives with different seeds can cover both modes.
    const ZatcaRejectedVoucherCancellationModeID = this.#random.pick([1, 2]);
    const address = { ZatcaGatewayUrl: 'http://company/gateway' };
    this.company.change(
      eInvoicing(1, { ...address, ZatcaGenerateModeID: 2, ZatcaRejectedVoucherCancellationModeID }),
    );
    this.company.change((data) => {
      for (const customer of tableOf<Customer>(data, 'bfrdCustomer')) Object.assign(customer, ADDRESS);
    });
  }

  async run(): Promise<void> {
    await this.#phone.start();
    // Done outside attempt and before the first fault is ordered, so each life begins with
    // complete data.
    await this.#phone.app.sync.firstDownload();
    for (let round = 0; round < ROUNDS_OF_A_LIFE; round++) {
      const random = this.#random;
      if (random.isOnceIn(2)) this.company.start();
      if (random.isOnceIn(5)) this.#welcomeAll();
      // Two rounds in three order no new fault, and the others one or more: a further one follows
      // with a chance of one in three.
      while (random.isOnceIn(3)) {
        const [operation, fault] = [random.pick(OPERATIONS), random.pick(FAULTS)];
        this.company.fail(operation, fault, { after: random.below(3) });
        this.#tell(`fault: ${operation} ${fault}`);
      }
      if (random.isOnceIn(5)) this.company.taxAuthority.order({ kind: 'reject', message: 'No such street' });
      const action = random.pickBy(ACTIONS);
      if (action === 'convert' && random.isOnceIn(3)) {
        // An invoice is made of which he hears nothing, and he goes on selling.
        this.company.start();
        // One call of GetDeliveryNotes is let through, so that there can be notes to tap. The next
        // is dropped, and he cannot learn from it what became of the lost answer.
        this.company.fail('ConvertSelectedDeliveryNote', 'lose');
        this.company.fail('GetDeliveryNotes', 'drop', { after: 1 });
      }
      // One round in four is deadly. The limit is 5, 20 or 60, so death comes at step 1 to 60, and
      // more often early. The 1 matters: MortalDevice ends a life when its counter reaches exactly
      // 0, and one that began at 0 would go to -1 and leave attempt waiting for ever.
      const dieAfter = random.isOnceIn(4) ? 1 + random.below(random.pick([5, 20, 60])) : undefined;
      this.#tell(`${action}${dieAfter ? `, killed after ${dieAfter}` : ''}`);
      // Answers true if the app was killed; by then it has been started again from what its disk
      // held. Errors of a living app pass through and fail the test.
      if (await this.#phone.attempt(() => this.#act(action), dieAfter)) this.kills++;
    }
  }

  /**
   * The app is read from the phone at each action, because a kill replaces it. The promise is
   * returned so that attempt waits for the work and can kill it midway.
   */
  async #act(action: keyof typeof ACTIONS): Promise<unknown> {
    const { app } = this.#phone;
    switch (action) {
      case 'deliver':
        return this.#trade(this.#random.pick([invoices, creditSales]), ADDRESS.CustomerVatNumber);
      case 'collect':
        return this.#trade(collections, ADDRESS.CustomerVatNumber);
      case 'takeBack':
        return this.#trade(invoiceReturns, ADDRESS.CustomerVatNumber);
      case 'cancel':
        return cancellations(app, this.#random);
      case 'sellToShop':
        return this.#trade(invoices, null);
      case 'convert':
        return this.#convert();
      case 'synchronise':
        return app.sync.fullSync();
      case 'upload':
        return app.sync.fullUpload();
      case 'refuse':
        return this.#refuse();
      case 'restart':
        return this.#phone.restart();
    }
  }

  async #trade(kind: DocumentKind, taxNumber: string | null): Promise<void> {
    const { app } = this.#phone;
    // Without a WHERE it makes all customers on the phone businesses, or with null none of them,
    // whichever the document then picks. Each trade sets it again, so nothing depends on the trade
    // before or on a download in between.
    await app.data.transaction((tx) =>
      tx.executeSql('UPDATE bfrdCustomer SET CustomerVatNumber = ?', [taxNumber]),
    );
    await kind(app, this.#random);
  }

  /** The company does not want a document for a while. */
  async #refuse(): Promise<void> {
    // Documents already uploaded are left out, as a refusal is to meet one that is still on its
    // way. With none waiting, pick has nothing to give and the round passes without effect.
    const all = await this.#phone.rows<InvoiceHeader>(
      'SELECT * FROM bfruInvoiceHeader WHERE _IsUploaded <> 1',
    );
    const number = this.#random.pick(all)?.InvoiceNumber;
    if (!number) return;
    this.#unwanted.add(number);
    this.company.refuse(number, 'NotWanted');
  }

  #welcomeAll(): void {
    // Without a reason, refuse takes the refusal back.
    for (const number of this.#unwanted) this.company.refuse(number);
    this.#unwanted.clear();
  }

  async #convert(): Promise<void> {
    const { core } = this.#phone.app;
    await core.addPanel('sales-deliverynoteconversion');
    const screen = core.activePanel as DeliveryNoteConversionController | undefined;
    // The cast above proves nothing. Without this check another panel could be mistaken for the
    // screen.
    if (screen?.type !== 'deliverynoteconversion') throw new Error('The screen does not open');
    // Taps about three notes in four, so that some stay behind for a later conversion. In settle
    // isOnceIn answers false, and all of them are tapped.
    for (const record of screen.deliveryNotesStore.allRows)
      if (!this.#random.isOnceIn(4)) screen.onDeliveryNotesListItemTap({ record, key: 'note' });
    if (STORY)
      console.log(
        '  sees',
        screen.failure,
        screen.deliveryNotesStore.allRows.map((one) => one.VoucherNumber).join(),
      );
    await screen.convertSelected();
    await core.removePanel();
  }

  /** All is well again, and what is left is invoiced. */
  async settle(): Promise<void> {
    this.company.start();
    this.#welcomeAll();
    await this.#phone.restart();
    const { app } = this.#phone;
    for (let i = 0; i < 4; i++) await app.sync.connect();
    await app.sync.fullSync();
    // Changes the one object that the phone shares: from here #convert skips no note. It has to
    // stand before the last conversion, or notes could be left over and the checks below would
    // fail.
    this.#random.isOnceIn = () => false;
    await this.#convert();
    // Invoices still pending go to the tax authority first, then fullSync brings the company up to
    // date, since the comparisons below read both sides.
    await app.einvoice.resendPendingZatcaInvoices({ isResendAllPendingInvoice: true });
    await app.sync.fullSync();
    await checkBooks(app, this.company);

    const numbers: string[] = [];
    for (const kind of ['Invoice', 'Return']) {
      const [number, state] = [`${kind}Number`, `${kind}StatusID`];
      const columns = [number, state, `${kind}TotalVal`, 'IsDeliveryNote', 'ReturnInvoiceNumber'];
      // Makes one line of each row and sorts them, so the order of rows does not count. Null and
      // an absent column both become nothing, and 100 equals '100'.
      const told = (all: readonly object[]) =>
        (all as Record<string, unknown>[])
          .map((row) => columns.map((column) => row[column]).join(' '))
          .sort();
      const here = await this.#phone.rows(`SELECT * FROM bfru${kind}Header`);
      expect(told(here)).toEqual(told(await this.company.uploaded(`bfru${kind}Header`)));
      const valid = here.filter((row) => row[state] === 'A');
      // A valid document that is still marked as a delivery note was never invoiced.
      expect(valid.filter(({ IsDeliveryNote }) => IsDeliveryNote)).toEqual([]);
      numbers.push(...valid.map((row) => String(row[number])));
    }
    numbers.sort();
    // Invoices and returns share this list, so a number may not occur twice across both kinds: A1,
    // A2, A2 would give 2 against 3.
    expect(new Set(numbers).size).toBe(numbers.length);
    expect(await this.company.taxAuthority.audit()).toEqual([]);
    const taken = (await this.company.uploaded('TaxInvoice')) as KeptInvoice[];
    const known = new Set(taken.map(({ InvoiceNumber }) => InvoiceNumber));
    expect(known.size).toBe(taken.length);
    // Each valid document must be known to the tax authority. The reverse is asked below of
    // cleared ones alone, since a cancelled document may have left other records there.
    expect(numbers.filter((number) => !known.has(number))).toEqual([]);
    const cleared = taken.filter(({ StatusID }) => StatusID === Decision.cleared);
    const inVain = cleared.filter(({ InvoiceNumber }) => !numbers.includes(InvoiceNumber));
    expect(inVain, 'cancelled, and cleared all the same').toEqual([]);
    await app.data.close();
  }

  #tell(step: string): void {
    if (STORY) console.log(step);
  }
}

test('whatever happens, each delivery has one invoice in the end', async () => {
  let kills = 0;
  // Counts whole lives: ROUNDS=50 still runs three, as 0, 20 and 40 lie below it.
  for (let seed = Number(SEED), rounds = 0; rounds < Number(ROUNDS); seed++, rounds += ROUNDS_OF_A_LIFE) {
    const life = new Life(seed);
    try {
      await life.run();
      await life.settle();
    } catch (error) {
      throw new Error(`Seed ${seed}: ${error}`, { cause: error });
    }
    kills += life.kills;
  }
  // Without a single kill the test would have shown nothing about apps that die.
  expect(kills).toBeGreaterThan(0);
}, 3_600_000);
