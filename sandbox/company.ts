/**
 * A practice company: the company service with its demo data, for trying the app and for tests.
 *
 *   const company = createCompany();
 *   const response = await company.fetch('http://company.example/TolkaService.svc/Connect', { method: 'POST', body });
 *   company.fail('Connect', 'drop');
 *   expect(await company.uploaded('bfruInvoiceHeader')).toHaveLength(1);
 *
 * What it can be asked is in the folder `operations`, its data in `demo`, and what becomes of uploaded work in `effects`:
 * a file for each subject, found by its being there.
 */
import { Hono } from 'hono';
import { bodyLimit } from 'hono/body-limit';
import { cors } from 'hono/cors';
import { toTolkaString } from '../src/base/dates.ts';
import type { Setting } from '../src/data/tables/settings.ts';
import { Colleague } from './Colleague.ts';
import { type CompanyData, setting, tableOf } from './data.ts';
import { demoData } from './demo/index.ts';
import { owners, type Role, roleOfOwner } from './demo/owners.ts';
import { LOYALTY } from './demo/technicians.ts';
import { appTypes, userAt } from './demo/users.ts';
import type { Effect, Work } from './effect.ts';
import { GATEWAY, JORDAN } from './eInvoicing.ts';
import { type Fault, type FaultOptions, Faults } from './faults.ts';
import { defaultsIn } from './folder.ts';
import { LoyaltyService } from './loyalty/LoyaltyService.ts';
import { mapAddresses, maps } from './maps.ts';
import type { Fields, Company as Inside, Operations, Owner, Reply } from './operation.ts';
import { CONVERSATIONS } from './operations/conversations.ts';
import { PRINTS } from './operations/eInvoices.ts';
import { MAILBOX } from './operations/mailbox.ts';
import { ABOUT_SALESMEN } from './operations/supervisorLoads.ts';
import { GATEWAY_OPERATIONS } from './operations/taxGateway.ts';
import { TERMINAL_REGISTRATION } from './operations/taxTerminals.ts';
import { TERMINAL_COMMANDS } from './operations/terminals.ts';
import { OF_WAREHOUSES } from './operations/warehouseLoads.ts';
import { databasePackage } from './packages.ts';
import { Records, type Uploaded } from './records.ts';
import { TaxAuthority } from './taxAuthority/TaxAuthority.ts';
import { updateAddresses } from './updates.ts';

const subjects = await defaultsIn<(company: Inside) => Operations>(new URL('./operations/', import.meta.url));
const effects = await defaultsIn<Effect>(new URL('./effects/', import.meta.url));

export interface CompanyOptions {
  /** The database key of the deployment, with which passwords are stored. */
  dbVersion?: string;
  /** The master data of a device. The demo data unless said otherwise. */
  data?: (role: Role, dbVersion: string, today: Date) => Promise<CompanyData>;
  /** How often a device has to ask before its package is ready. */
  preparationSteps?: number;
  /** Tables that devices may fetch anew in the middle of the day, by the numbers of their groups, besides the usual ones. */
  groups?: Record<string, readonly string[]>;
  /** Keeps what was uploaded in this file. */
  file?: string;
  /** The clock of the company. */
  now?: () => Date;
  /** New devices explain their screens. */
  explains?: boolean;
  /** Small printers stand in the network, so that a browser has some. */
  hasPrinter?: boolean;
}

export type Company = ReturnType<typeof createCompany>;

export function createCompany(options: CompanyOptions = {}) {
  const {
    dbVersion = 'Tolka',
    data = demoData,
    preparationSteps = 0,
    groups = {},
    file,
    now = () => new Date(),
    explains = false,
    hasPrinter = false,
  } = options;
  const records = Records.open(file);
  const faults = new Faults();
  const devices = new Map<string, Role | null>();
  const settings = new Map<string, string | number | undefined>();
  const changes: ((data: CompanyData) => void)[] = [];
  const refusals = new Map<string, string>();
  const taxAuthority = new TaxAuthority(records, refusals);
  const colleague = new Colleague(records, now);
  const loyalty = new LoyaltyService(records, now);
  /** The package made last, and what it was made from. */
  let latest: { of: string; package: Promise<Uint8Array<ArrayBuffer>> } | undefined;
  let revision = 0;

  /** Master data as it stands now, after what the owner's devices have uploaded. */
  async function masterData(owner: Owner): Promise<CompanyData> {
    const current = await data(owner.role, dbVersion, now());
    const taken = await records;
    changeSettings(current, settings);
    const work: Work = {
      uploaded: <Row extends object>(table: string) => taken.rows(table, owner.id) as Row[],
      uploadedBy: <Row extends object>(id: number, table: string) => taken.rows(table, id) as Row[],
      refused: () => taken.refused(owner.id),
      changedTasks: () => taken.changedTasks() as never,
      owner,
      nextSerials: taken.nextSerials(owner.id),
      now: now(),
    };
    for (const effect of effects) effect(current, work);
    for (const change of changes) change(current);
    return current;
  }

  function packageFor(owner: Owner): Promise<Uint8Array<ArrayBuffer>> {
    const of = [owner.id, revision, toTolkaString(now()).slice(0, 8)].join();
    if (latest?.of !== of) latest = { of, package: masterData(owner).then(databasePackage) };
    return latest.package;
  }

  const inside: Inside = {
    records,
    masterData,
    packageFor,
    refusals,
    taxAuthority,
    colleague,
    roleOf: (deviceId) => devices.get(deviceId) ?? null,
    changed: () => void revision++,
    now,
    groups,
    preparationSteps,
  };
  const operations = new Map(subjects.flatMap((subject) => Object.entries(subject(inside))));

  async function answer(operation: string, request: Request): Promise<Response> {
    const carryOut = operations.get(operation);
    if (!carryOut) return refuse('OperationNotSupported');
    try {
      const { fields, file } = await contentOf(request);
      const { deviceid } = fields;
      if (deviceid && !devices.has(deviceid))
        devices.set(deviceid, userAt(new URL(request.url).hostname)?.role ?? 'salesman');
      const owner =
        ownerOf(fields.ownerid ?? fields.hhownerid) ?? (OF_SALESMEN.has(operation) ? SALESMAN : undefined);
      if (!owner && !OPEN_TO_ALL.has(operation)) return refuse('OwnerNotAssigned');
      const reply = await carryOut(fields, owner!, file, request);
      return isResponse(reply) ? reply : Response.json(reply);
    } catch (error) {
      console.error(`${operation} failed:`, error);
      return refuse('InvalidData');
    }
  }

  // Some addresses are asked with a line at their end.
  const app = new Hono<{ Bindings: { outgoing?: { destroy(): void } } }>({ strict: false });
  app.use(cors(), bodyLimit({ maxSize: LARGEST_REQUEST }));
  // An app that is served from the same address asks this first.
  app.get('/deployment.json', (c) => {
    const { hostname, origin } = new URL(c.req.url);
    const user = userAt(hostname);
    const addresses = {
      url1: origin,
      url2: '',
      url3: '',
      ...mapAddresses(origin),
      ...updateAddresses(origin),
      PaymentTerminalUrl: `${origin}${TERMINAL}`,
      ...(hasPrinter ? { PrinterUrl: `${origin}${PRINTER}` } : {}),
      ...(user ? { hhType: appTypes[user.role] } : {}),
    };
    return c.json({ ...addresses, dbVersion, customerId: 0, showHelpNextTime: explains ? 1 : 0 });
  });
  app.route('/maps', maps);
  const serve = (address: string, answerTo: typeof answer) =>
    app.all(address, async (c) => {
      const operation = c.req.param('operation') ?? '';
      const response = await faults.befall(operation, () => answerTo(operation, c.req.raw));
      if (response) return response;
      // A connection is broken by a server; without one, `fetch` fails by the mark.
      c.env?.outgoing?.destroy();
      return new Response(null, { headers: { [BROKEN]: '1' } });
    });
  for (const address of SERVICES) serve(`${address}/:operation`, answer);
  serve(`${LOYALTY}/:operation{.+}`, (operation, request) => loyalty.answer(operation, request));

  return {
    /** The service over HTTP, to be served or extended. */
    app,

    /** Answers like the network: a broken connection is a TypeError. */
    fetch: (async (input, init) => {
      const response = await app.fetch(new Request(input, init));
      if (response.headers.has(BROKEN)) throw new TypeError('fetch failed');
      return response;
    }) as typeof fetch,

    /** Lets the next requests for an operation go wrong. */
    fail: (operation: string, fault: Fault, options?: FaultOptions) => faults.plan(operation, fault, options),
    /** Does not want the document with this number; no batch with it is taken. Without a reason it is welcome again. */
    refuse(number: string, messageCode?: string): void {
      if (messageCode) refusals.set(number, messageCode);
      else refusals.delete(number);
    },
    /**
     * The tax authority, which gets its e-invoices: `company.taxAuthority.order({ kind: 'reject', message: 'No such street' })` is for the next
     * one. What it has taken are the rows of `company.uploaded('TaxInvoice')`.
     */
    taxAuthority,
    /** Youssef, who has no phone: `company.colleague.mood = 'rejects'` is for whoever hands him money next. */
    colleague,
    /** The service where technicians ask for rewards: `company.loyalty.ask('Jamil Tannous', 75)`, and `confirm` once he has it. */
    loyalty,
    /** Ends every fault. */
    start: () => faults.clear(),

    /** Gives a device to one of the company's people, or to nobody. An unknown device is his whose address it calls, else the van salesman's. */
    assign: (deviceId: string, role: Role | null) => void devices.set(deviceId, role),

    /** Changes the master data of all later downloads: table name → rows. */
    change(edit: (data: CompanyData) => void): void {
      changes.push(edit);
      revision++;
    },
    /** Changes a server setting from the next download on; `undefined` takes it away. */
    setSetting(code: string, value: string | number | undefined): void {
      settings.set(code, value);
      revision++;
    },

    /** The rows of a table that the company has taken so far, from everybody or from one of its people. */
    uploaded: async (tableName: string, from?: Role): Promise<Uploaded[]> =>
      (await records).rows(tableName, from && owners[from].OwnerID),
    /** Everything else that it was sent: pictures and backup copies. */
    records,
  };
}

function changeSettings(data: CompanyData, changed: ReadonlyMap<string, string | number | undefined>): void {
  const others = tableOf<Setting>(data, 'bfrdSetting').filter(({ SettingCode }) => !changed.has(SettingCode));
  const given = [...changed].flatMap(([code, value]) => (value === undefined ? [] : setting(code, value)));
  data.set('bfrdSetting', [...others, ...given]);
}

/** A payment terminal in the network of the shop. */
const TERMINAL = '/terminal';
const PRINTER = '/printer';

/** The company service, and those beside it that keep the app itself up to date. */
const SERVICES = [
  '/TolkaService.svc',
  '/KyUpdate/api/Update',
  '/KyGeneral.svc',
  `${GATEWAY}/Invoice`,
  `${JORDAN}/Invoice`,
  GATEWAY,
  `${GATEWAY}/ksa_einvoice`,
  TERMINAL,
  PRINTER,
] as const;

/** In bytes: many times what a device sends at once. */
const LARGEST_REQUEST = 32 << 20;

/** The server's own mark for a request that needs no answer any more. */
const BROKEN = 'x-hono-already-sent';
/** A device asks these before it knows whose it is, or by an address that does not tell. */
const OPEN_TO_ALL = new Set([
  'Connect',
  'GetMedia',
  'GetApplicationVersion',
  'GetApplicationDeployment',
  'GetPackage',
  'GetPackageInfo',
  'GetOrderPromotionsMaxQty',
  'GetRecordingDetails',
  'GetInvoice',
  'GetInvoiceForReturnRequest',
  ...TERMINAL_COMMANDS,
  'print',
  ...GATEWAY_OPERATIONS,
  ...TERMINAL_REGISTRATION,
  ...PRINTS,
  ...MAILBOX,
  ...CONVERSATIONS,
  ...OF_WAREHOUSES,
  ...ABOUT_SALESMEN,
  'GetOwnerItem',
  'GetPOSCustomer',
  'AddPOSCustomer',
  'UpdatePOSCustomer',
  'ScanDocumentBase64',
]);

/** Who asks these does not say who he is. The company answers them by what it knows of its salesman's customers. */
const OF_SALESMEN = new Set([
  'GetInvoice',
  'GetInvoiceForReturnRequest',
  'GetReturnRequestForReturnDetails',
  'GetOrderDeliveryVoucherNumber',
  'RejectReturnRequest',
  'GetInvoiceItemSuggestedQty',
  'GetOnlineFixtures',
  'OtpRequest',
]);
const SALESMAN: Owner = { id: owners.salesman.OwnerID, role: 'salesman' };

/** The server puts a Response of its own in the place of the usual one, which `Response.json` still makes. */
const isResponse = (reply: object): reply is Response => 'arrayBuffer' in reply;

const refuse = (messageCode: string) => Response.json({ success: false, messageCode } satisfies Reply);

function ownerOf(ownerId: string | undefined): Owner | undefined {
  const role = roleOfOwner(Number(ownerId));
  return role && { id: owners[role].OwnerID, role };
}

/** A field that is sent several times has a line for each of its values. */
const linesOf = (form: URLSearchParams): [string, string][] =>
  [...new Set(form.keys())].map((name) => [name, form.getAll(name).join('\n')]);

/** Form or JSON fields and those of the address, whose names are read without regard to case. */
async function contentOf(request: Request): Promise<{ fields: Fields; file: Uint8Array }> {
  const type = request.headers.get('Content-Type') ?? '';
  const entries: [string, unknown][] = [...new URL(request.url).searchParams];
  if (type.includes('json')) entries.push(...Object.entries(await request.json()));
  else if (type.includes('multipart')) entries.push(...(await request.formData()));
  else entries.push(...linesOf(new URLSearchParams(await request.text())));
  const file = entries.map(([, value]) => value).find((value) => value instanceof Blob);
  return {
    fields: Object.fromEntries(entries.map(([name, value]) => [name.toLowerCase(), String(value)])),
    file: new Uint8Array((await file?.arrayBuffer()) ?? []),
  };
}
