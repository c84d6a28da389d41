/**
 * A salesman's life with everything that can go wrong, in random rounds: he saves, changes and deletes documents while
 * the service drops connections, answers late, loses answers after it has stored the work, refuses and restarts, and while
 * his app is killed at any moment.
 *
 * At no moment may the company hold of a document what it never was as a whole. In the end it holds every document exactly
 * once, in its last state.
 */
import { type Company, createCompany } from '../../sandbox/company.ts';
import { eInvoicing } from '../../sandbox/eInvoicing.ts';
import type { Fault } from '../../sandbox/faults.ts';
import { defaultsIn } from '../../sandbox/folder.ts';
import { cancelled } from '../../sandbox/records.ts';
import type { App } from '../../src/app.ts';
import { CHANGED_BY_WORK } from '../../src/core/product/waitingWork.ts';
import { type DeviceRow, ownerOfData, type TableRow } from '../../src/data/sync/upload/deviceRows.ts';
import { tableByName } from '../../src/data/tables/index.ts';
import type { InvoiceHeader } from '../../src/data/tables/invoices.ts';
import { askedToCancel } from '../../src/payments/openCancellations.ts';
import type { DocumentKind } from './documentKind.ts';
import { CANCELLED_TOGETHER } from './documents/cancellations.ts';
import {
  changeDocument,
  type Documents,
  deleteDocument,
  documentsAtCompany,
  documentsOnDevice,
  hasEffect,
  PEOPLE,
  stateOf,
} from './documents.ts';
import { MortalDevice } from './MortalDevice.ts';
import { Random } from './random.ts';
import { smallCompany } from './smallCompany.ts';
import { checkLedger, TERMINAL_COMMANDS, told } from './terminal.ts';

const kinds = await defaultsIn<DocumentKind>(new URL('./documents/', import.meta.url));

export interface Tally {
  rounds: number;
  faults: number;
  kills: number;
  documents: number;
}

/** How often each is done. */
const ACTIONS = {
  save: 12,
  change: 12,
  delete: 2,
  picture: 3,
  prepare: 4,
  upload: 12,
  synchronise: 3,
  download: 1,
  fetchPart: 1,
  restart: 2,
  refuse: 2,
  giveAway: 1,
};
type Action = keyof typeof ACTIONS;
/** A download alone, before the company has answered what it has received, would count that twice: nothing but tests do it. */
const LASTING_ACTIONS = { ...ACTIONS, change: 0, delete: 0, giveAway: 0, download: 0 };
type DeviceCheck = (app: App, company: Company) => Promise<void>;

const OPERATIONS = [
  'Connect',
  'InsertUploadRecords',
  'CheckUploadRecords',
  'SyncDownload',
  'GetSyncStream',
  'UploadGpsRecord',
  'SetSyncStream',
  'SyncUpload',
  'SyncUploadFinish',
  'SyncUploadPicture',
  'GetPartialDownloadData',
  'CanclelVoucher',
  'Sync/ExecuteRoutine',
  'Sync/RequestUploadUpdate',
];
const FAULTS = ['drop', 'lose', 'cut', 'garbage', 'stop', 'refuse:Busy', 'late'] as const;

/** One device and its company, for so many rounds. Fails with what went wrong, and with the seed to repeat it. */
export async function simulate(
  seed: number,
  rounds: number,
  /** The kinds of documents that are made. */
  made: readonly DocumentKind[] = kinds,
  /** Looks at the device after each round. Then documents stay as they were saved, and the device stays with its salesman. */
  check?: DeviceCheck,
): Promise<Tally> {
  const life = new Simulation(seed, made, check);
  try {
    await life.run(rounds);
    return life.tally;
  } catch (error) {
    throw new Error(`Seed ${seed}, after:\n  ${life.story.slice(-30).join('\n  ')}`, { cause: error });
  } finally {
    await life.end();
  }
}

class Simulation {
  readonly tally: Tally = { rounds: 0, faults: 0, kills: 0, documents: 0 };
  readonly story: string[] = [];

  #random: Random;
  /** What a device fetches in the middle of the day. */
  #part: string[] = [];
  #company = createCompany({ data: smallCompany, groups: { 4: this.#part } });
  #device: MortalDevice;
  /** Every state in which each document has been, and whose device it was made on. */
  #history = new Map<string, { states: Set<string>; ownerId: number }>();
  #refused = new Set<string>();
  /** How many earlier documents may change in this round. */
  #edits = 0;
  #pictures = new Set<string>();

  #kinds: readonly DocumentKind[];
  #check: DeviceCheck | undefined;

  constructor(seed: number, made: readonly DocumentKind[], check: DeviceCheck | undefined) {
    this.#kinds = made;
    this.#check = check;
    this.#random = new Random(seed);
    // Some companies take the work as a whole.
    if (this.#random.isOnceIn(3)) this.#company.setSetting('MobileSynchMechanism', 1);
    // Each salesman's e-invoices are a chain without a gap, whatever happens.
    if (this.#random.isOnceIn(2)) this.#company.change(eInvoicing(1));
    // Some browsers have no private file storage, and download another way.
    this.#device = new MortalDevice({ company: this.#company, hasFiles: !this.#random.isOnceIn(4) });
  }

  async run(rounds: number): Promise<void> {
    await this.#device.start();
    expectDone(await this.#device.app.sync.firstDownload());
    for (let round = 0; round < rounds; round++) {
      this.tally.rounds++;
      this.#planFaults();
      await this.#act(this.#random.pickBy(this.#check ? LASTING_ACTIONS : ACTIONS));
      await this.#checkCompany();
      await this.#checkDeliveries();
      await this.#check?.(this.#device.app, this.#company);
    }
    await this.#settle();
    await this.#check?.(this.#device.app, this.#company);
  }

  /** Thousands of lives share the memory of one process. */
  async end(): Promise<void> {
    await this.#device.app.data.close();
    (await this.#company.records).close();
  }

  // What happens --------------------------------------------------------------------------------------------------------

  #planFaults(): void {
    const random = this.#random;
    if (random.isOnceIn(3)) this.#company.start();
    while (random.isOnceIn(2)) {
      const operation = random.pick([...OPERATIONS, ...TERMINAL_COMMANDS]);
      const isAtTerminal = TERMINAL_COMMANDS.includes(operation);
      // What somebody holds in his hand hears a command at once, or never. But the customer may take his time to pay.
      // What is only cancelled after the company has refused it nobody hears of before the next data.
      const isAtOnce = (isAtTerminal && operation !== 'purchase') || operation === 'CanclelVoucher';
      const kind = random.pick(isAtOnce ? FAULTS.filter((one) => one !== 'late') : FAULTS);
      const fault: Fault = kind === 'late' ? `late:${random.below(12)}` : kind;
      this.#company.fail(operation, fault, { after: random.below(4), times: 1 + random.below(2) });
      this.tally.faults++;
      this.story.push(`fault: ${operation} ${fault}`);
    }
  }

  async #act(action: Action): Promise<void> {
    const random = this.#random;
    const dieAfter = random.isOnceIn(4) ? 1 + random.below(random.pick([3, 10, 30])) : undefined;
    // People go on working while the app synchronises.
    const meanwhile = ['upload', 'synchronise'].includes(action) && random.isOnceIn(2);
    this.story.push(
      `${action}${meanwhile ? ' while he works' : ''}${dieAfter ? `, killed after ${dieAfter}` : ''}`,
    );
    const actions = meanwhile
      ? [
          action,
          random.pick(this.#check ? (['save', 'upload'] as const) : (['save', 'change', 'upload'] as const)),
        ]
      : [action];
    const before = await documentsOnDevice(this.#device.app);
    this.#edits =
      actions.filter((one) => one === 'change' || one === 'delete').length +
      // What the company has not answered is cancelled as soon as it does.
      CANCELLED_TOGETHER * askedToCancel(this.#device.app.core).length;
    this.#device.isFull = random.isOnceIn(12);
    if (this.#device.isFull) this.story.push('  the device is full');
    const isKilled = await this.#device.attempt(
      () => allEnded(actions.map((one) => this.#work(one))),
      dieAfter,
    );
    this.#device.isFull = false;
    if (isKilled) this.tally.kills++;
    const after = await this.#remember();
    const changed = [...before].filter(
      ([name, rows]) => !isAttempt(rows) && stateOf(rows) !== stateOf(after.get(name)),
    );
    if (changed.length > this.#edits)
      throw new Error(`The device has lost or changed by itself: ${changed.map(([name]) => name)}`);
  }

  async #work(action: Action): Promise<unknown> {
    const { app } = this.#device;
    const random = this.#random;
    switch (action) {
      case 'save': {
        const kind = random.pick(this.#kinds);
        this.#edits += kind.changesEarlier ?? 0;
        await kind(app, random);
        return this.#remember();
      }
      case 'change':
      case 'delete': {
        const documents = [...(await documentsOnDevice(app)).values()];
        const present = await app.data.transaction(ownerOfData);
        // What another salesman has left on the device nobody changes but he.
        const isOwn = ({ row }: TableRow) => (row._OwnerID ?? present) === present;
        const rows = random.pick(
          documents.filter((one) => one.every(isOwn) && !isAttempt(one) && !isPaidOnline(one)),
        );
        if (!rows) return undefined;
        await (action === 'change' ? changeDocument(app, rows, random) : deleteDocument(app, rows));
        return this.#remember();
      }
      case 'prepare':
        return app.sync.getUploadData();
      case 'picture':
        return this.#takePicture();
      case 'upload':
        return app.sync.fullUpload({ uploadImage: random.below(2) });
      case 'synchronise':
        return app.sync.fullSync({ uploadImage: random.below(2) });
      case 'download':
        await app.sync.connect();
        return app.sync.download();
      case 'fetchPart':
        this.#part.splice(0, this.#part.length, ...CHANGED_BY_WORK.filter(() => random.isOnceIn(3)));
        return app.sync.startPartialDownload({ SynchBatchID: 4 });
      case 'restart':
        return this.#device.restart();
      case 'refuse':
        return this.#refuse();
      case 'giveAway':
        return this.#company.assign('device-1', random.pick(PEOPLE));
    }
  }

  async #takePicture(): Promise<void> {
    const { core, platform } = this.#device.app;
    const id = crypto.randomUUID();
    await platform.storage.files.write(`images/${id}`, id);
    core.images.addImage(id, 1);
    await this.#device.app.data.saveSettings();
    this.#pictures.add(id);
  }

  /** The company does not want a document any more, or wants it again. */
  async #refuse(): Promise<void> {
    const [unwanted] = this.#refused;
    if (unwanted && this.#random.isOnceIn(2)) {
      this.#refused.delete(unwanted);
      return this.#company.refuse(unwanted);
    }
    const name = this.#random.pick([...(await documentsOnDevice(this.#device.app)).keys()]);
    const number = name && String(JSON.parse(name)[1]);
    if (!number) return;
    this.#refused.add(number);
    this.#company.refuse(number, 'NotWanted');
  }

  // What must hold ------------------------------------------------------------------------------------------------------

  async #remember(): Promise<Documents> {
    const { app } = this.#device;
    const documents = await documentsOnDevice(app);
    const present = await app.data.transaction(ownerOfData);
    for (const [name, rows] of documents) {
      if (this.#history.has(name)) continue;
      // The device may have been given away while the document was saved.
      const owner = rows.find(({ row }) => row._OwnerID)?.row._OwnerID;
      const ownerId = Number(owner ?? present);
      this.#history.set(name, { states: new Set(['']), ownerId });
    }
    for (const [name, { states }] of this.#history) {
      const rows = documents.get(name) ?? [];
      states.add(stateOf(rows));
      // The company may cancel it before the device has heard its answer.
      states.add(stateOf(rows.map(({ table, row }) => ({ table, row: cancelledRow(table, row) }))));
    }
    return documents;
  }

  async #checkCompany(): Promise<void> {
    for (const [name, rows] of await documentsAtCompany(this.#company)) {
      if (isAttempt(rows)) continue;
      const state = stateOf(rows);
      const { states, ownerId } = this.#history.get(name)!;
      if (!states.has(state))
        throw new Error(`The company has a document as it never was: ${name}\n${state}`);
      if (rows.some(({ row }) => row._OwnerID !== ownerId))
        throw new Error(`The company has ${name} from somebody else than ${ownerId}`);
    }
  }

  /** However often he hears of it, nobody gets an order twice. */
  async #checkDeliveries(): Promise<void> {
    const invoices = (await this.#company.uploaded('bfruInvoiceHeader')) as InvoiceHeader[];
    const delivered = invoices
      .filter(({ InvoiceStatusID, OrderNumber }) => InvoiceStatusID === 'A' && OrderNumber)
      .map(({ OrderNumber }) => OrderNumber);
    const twice = delivered.filter((number, index) => delivered.indexOf(number) !== index);
    if (twice.length > 0) throw new Error(`Delivered twice: ${twice}`);
  }

  /** All is well again, and everything arrives. */
  async #settle(): Promise<void> {
    this.#company.start();
    for (const number of this.#refused) this.#company.refuse(number);
    await this.#device.restart();
    const { app } = this.#device;
    // What was late arrives now.
    for (let i = 0; i < 12; i++) await app.sync.connect();
    // Each notice ends the work here: what was told is not told again.
    for (let i = 0; i < 20; i++) await told(() => app.sales.settlePayments(0));
    await app.sync.fullSync();
    expectDone(await app.sync.fullSync({ uploadImage: 1 }));
    // What was late arrives now.
    for (let i = 0; i < 12; i++) await app.sync.connect();

    const documents = await this.#remember();
    this.tally.documents = documents.size;
    const taken = await documentsAtCompany(this.#company);
    for (const name of new Set([...documents.keys(), ...taken.keys()])) {
      const [here, there] = [stateOf(documents.get(name)), stateOf(taken.get(name))];
      if (here !== there) throw new Error(`${name} is\n${here}\nbut the company has\n${there}`);
    }
    const rows = [...taken.values()].flat().filter(hasEffect);
    for (const { check } of kinds)
      check?.((name) => rows.filter(({ table }) => table === name).map(({ row }) => row));
    await checkLedger(this.#company, app);
    const complaints = await this.#company.taxAuthority.audit();
    if (complaints.length > 0) throw new Error(`The tax authority complains:\n${complaints.join('\n')}`);
    const files = (await this.#company.records).files();
    const lost = [...this.#pictures].filter((id) => !files.includes(`picture-${id}-1`));
    if (lost.length > 0) throw new Error(`The company lacks ${lost.length} pictures`);
  }
}

const cancelledRow = (table: string, row: DeviceRow): DeviceRow =>
  cancelled(tableByName(table)!, row) as DeviceRow;

/** What fails does not end what goes on beside it. */
async function allEnded(works: readonly Promise<unknown>[]): Promise<void> {
  await Promise.allSettled(works);
  await Promise.all(works);
}

/** An attempt to take money goes its way while it is looked at. */
const isAttempt = (rows: readonly TableRow[]): boolean =>
  rows.some(({ table }) => table === 'bfruVoucherPaymentTransaction');
/** Nobody cancels or changes what was paid on a terminal. */
const isPaidOnline = (rows: readonly TableRow[]): boolean => rows.some(({ row }) => row.MomknPaymentInfo);

function expectDone(result: { ok: boolean; message?: string }): void {
  if (!result.ok) throw new Error(`It ended with "${result.message}"`);
}
