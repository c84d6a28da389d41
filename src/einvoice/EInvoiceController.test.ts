/*
 * Runs e-invoicing on a test device against a sandbox company and checks how invoices are
 * numbered, linked by hash, sent and uploaded. A test starts a company and a phone, issues
 * invoices through `app.einvoice`, disturbs something such as the owner row, the network or the
 * registration, then reads the voucher rows back. State lives in the device's database and in the
 * company object, which several phones may share. Sending and uploading are separate steps, so a
 * test that asks what the company or its tax authority holds first runs the step that delivers it.
 */
import { expect, test } from 'vitest';
import { createCompany } from '../../sandbox/company.ts';
import { setting } from '../../sandbox/data.ts';
import { eInvoicing, GATEWAY, JORDAN, linesOfBusiness } from '../../sandbox/eInvoicing.ts';
import { CustomerID, smallCompany } from '../../tests/faults/smallCompany.ts';
import type { App } from '../app.ts';
import { toTolkaString } from '../base/dates.ts';
import type { Transaction } from '../data/database/Transaction.ts';
import { TestDevice } from '../data/sync/testDevice.ts';
import { isNewestEInvoice, type ZatcaSetting, type ZatcaVoucher } from '../data/tables/einvoice.ts';
import type { Owner } from '../data/tables/owner.ts';
import type { Setting } from '../data/tables/settings.ts';
import { registerTerminal } from './certificate-request/registerTerminal.ts';
import { completeInvoice } from './completeInvoice.ts';
import type { EInvoiceSet } from './eInvoiceSet.ts';
import type { IssuePlan } from './makeInvoices.ts';
import { unpack } from './packed.ts';

/** A device whose company wants e-invoices. */
async function start(mode = 1, changes: Partial<ZatcaSetting> = {}) {
  const company = createCompany({ data: smallCompany });
  // `changes` is spread last, so a caller's value wins over the two defaults. The address ends in
  // `JORDAN` for mode 3 and in `GATEWAY` for the other modes.
  company.change(
    eInvoicing(mode, {
      ZatcaGatewayUrl: `http://company${mode === 3 ? JORDAN : GATEWAY}`,
      ZatcaB2CDirectClearanceModeID: 2,
      ...changes,
    }),
  );
  return startPhone({ company });
}

/** Whoever holds it reads what he is told, and gives up where nobody answers. */
async function startPhone(options: Parameters<typeof TestDevice.start>[0]) {
  const device = await TestDevice.start(options);
  // The first download fills the phone before the message functions are replaced, so `told` holds
  // only what is shown after setup.
  await device.app.sync.firstDownload();
  const told: string[] = [];
  Object.assign(device.app.core, {
    showMessage: async (message: string) => void told.push(message),
    showNewMessageBox: async ({ tplMessage }: { tplMessage: string }) => void told.push(tplMessage),
    showConfirmMessage: async (message: string) => {
      told.push(message);
      return false;
    },
  });
  // `told` is the same array the replaced functions push to, so a test that reads `device.told`
  // later sees messages that arrived since.
  return Object.assign(device, { told });
}

/** An invoice of one thing, with this number. */
const invoice = (app: App, InvoiceNumber: string) => ({
  document: {
    InvoiceGuid: crypto.randomUUID(),
    InvoiceNumber,
    InvoiceType: 4,
    InvoiceDate: toTolkaString(app.core.getDate()),
    InvoiceTypeCode: '388' as const,
    InvoiceDocumentReference: null,
    PaymentInstructionNote: null,
  },
  lines: [
    {
      item: { ItemID: 1, ItemNameLan1: 'Water', ItemUnit1Short: 'PC', NumberOfUnits: 1 },
      ItemSequence: 1,
      ItemQty: 2,
      ItemTaxPercent: 0.15,
      taxes: [1, 0, 0] as const,
      price: 5,
      value: 10,
      tax: 1.5,
    },
  ],
});

/**
 * `plan` is spread last, so a test can replace `read` or `write`, or add a `LOBID`, and keep the
 * rest. Several numbers in one call are issued together: `['A', 'B']` takes two places in the
 * chain.
 */
const issue = ({ app }: TestDevice, numbers: string[], plan: Partial<IssuePlan> = {}) =>
  app.einvoice.issue({
    CustomerID,
    // The documents are built when `read` is called, each with a fresh `InvoiceGuid`, so issuing
    // the same number twice gives two different documents.
    read: async () => numbers.map((number) => invoice(app, number)),
    write: async () => {},
    ...plan,
  });

/**
 * The tests compare rows by position, so the order must be fixed. `Id` settles ties, which arise
 * when two chains each have a counter 1.
 */
const records = ({ app }: TestDevice): Promise<ZatcaVoucher[]> =>
  app.data.transaction((tx) =>
    tx.getData({ text: 'SELECT * FROM bfruZatcaVoucher ORDER BY VoucherCounter, Id' }),
  );

/**
 * Counts posts of invoices only, leaving out other requests. Tests that want the count of one step
 * empty `device.requests` before it.
 */
const sentTimes = ({ requests }: TestDevice) =>
  requests.filter((one) => one.endsWith('PostInvoiceXml')).length;

test('those that are made at once have their places one after the other', async () => {
  const device = await start();
  await Promise.all([issue(device, ['A', 'B']), issue(device, ['C']), issue(device, ['D'])]);
  const made = await records(device);
  // Four documents from three overlapping calls must fill 1 to 4. Since the rows are sorted by
  // counter, this proves there is no gap or double, not which call came first.
  expect(made.map(({ VoucherCounter }) => VoucherCounter)).toEqual([1, 2, 3, 4]);
  expect(await device.app.einvoice.resendPendingZatcaInvoices()).toEqual({ ok: true });
  expect(await device.company.uploaded('TaxInvoice')).toMatchObject(made.map(() => ({ StatusID: 2 })));
});

/** What the company's data say of the salesman. */
const owner = (tx: Transaction, dt: Partial<Owner>) => tx.updateData({ bfrdOwner: [{ pk: {}, dt }] });
/**
 * The counter 1 is lower than the 2 the device has reached, and 'first' is not the hash of its
 * last document. A chain that took its place from this row would show it at once.
 */
const BY_ANOTHER = { CertificateID: 9, ZatcaInvoiceCounter: 1, ZatcaInvoiceHash: 'first' };

// biome-ignore format: to be read as a table
test.each<[string, change: (app: App, tx: Transaction) => Promise<unknown>, counter: number, hash?: string, LOBID?: number]>([
  ['the company knows less',             (_, tx) => owner(tx, { ZatcaInvoiceCounter: 1, ZatcaInvoiceHash: 'first' }), 3],
  ['the company knows more',             (_, tx) => owner(tx, { ZatcaInvoiceCounter: 120, ZatcaInvoiceHash: 'H' }), 121, 'H'],
  ['the records are gone',               (_, tx) => tx.deleteData({ bfruZatcaVoucher: {} }), 3],
  ['they are of an earlier version',     async (_, tx) => tx.setSetting('EInvoiceChains', null), 3],
  ['the certificate is renewed',         async (app, tx) => {
    // With this setting cleared, `carryChain` cannot take the last place from it. The two voucher
    // rows are still there, and the expected next counter stays 3.
    tx.setSetting('EInvoiceChains', null);
    // The chain is carried over to certificate 9 before the owner row names that certificate and
    // its lower counter.
    await app.einvoice.carryChain(tx, null, BY_ANOTHER.CertificateID);
    await owner(tx, BY_ANOTHER);
  }, 3],
  ['the device is registered anew',      async (app, tx) => {
    await app.einvoice.restartChain(tx, null);
    // The row still says 'first' as its hash, yet with counter 0 the expected link is counter 1
    // with the starting hash, the same one a line of business without documents gets.
    await owner(tx, { ...BY_ANOTHER, ZatcaInvoiceCounter: 0 });
  }, 1, 'NWZlY2ViNjZmZmM4NmYzOGQ5NTI3ODZjNmQ2OTZjNzljMmRiYzIzOWRkNGU5MWI0NjcyOWQ3M2EyN2ZiNTdlOQ=='],
  ['another line of business sells',     async () => {}, 1, 'NWZlY2ViNjZmZmM4NmYzOGQ5NTI3ODZjNmQ2OTZjNzljMmRiYzIzOWRkNGU5MWI0NjcyOWQ3M2EyN2ZiNTdlOQ==', 5],
])('the chain has no gap and no double when %s', async (_, change, InvoiceCounter, hash, LOBID) => {
  const device = await start();
  const { app } = device;
  const made = await issue(device, ['A', 'B']);
  // Cases that name no hash must link to the last document made here. A and B took 1 and 2, so the
  // next is 3 and carries the hash of B. Where the company knows 120, the next is 121 with its
  // hash 'H'.
  const InvoiceHash = hash ?? made!.at(-1)!.VoucherHash;
  await app.data.transaction((tx) => change(app, tx));
  // `begin` runs in a transaction of its own after the change is committed, so it works from
  // stored data.
  const { link } = await app.data.transaction((tx) => app.einvoice.begin(tx, { CustomerID, LOBID }));
  expect(link).toEqual({ InvoiceCounter, InvoiceHash });
});

test('a salesman who registers anew on another phone begins a new chain on all that he has', async () => {
  const first = await start();
  await issue(first, ['A', 'B', 'C']);
  // The first phone uploads before the second starts, so that the company already has A, B and C
  // when the second phone downloads.
  await first.app.sync.fullUpload();
  const { company } = first;
  const second = await startPhone({ company, identifier: 'device-2' });
  const terminal = {
    TerminalID: 'T1',
    Otp: '123456',
    CommonName: 'T1',
    SolutionName: 'Tolka',
    SolutionModel: '1',
    SolutionSerialNumber: '1',
  };
  await registerTerminal(second.app, { terminal, LOBID: null, isRenewal: false });
  await issue(second, ['D']);
  await second.app.sync.fullUpload();

  // The sync is what tells the first phone of the new registration. E then gets 2, following D in
  // the new chain, and not 4, which would continue A, B and C.
  await first.app.sync.fullSync();
  expect(await issue(first, ['E'])).toMatchObject([{ VoucherCounter: 2 }]);
  await first.app.sync.fullUpload();
  expect(await company.taxAuthority.audit()).toEqual([]);
});

test('a phone that goes to somebody else signs for the one before him until it has the data of the other, and sends nothing of his then', async () => {
  const device = await start();
  const { app, company } = device;
  company.change(linesOfBusiness);
  await app.sync.fullSync();
  const sellAll = async (number: string) => {
    await issue(device, [number]);
    await issue(device, [`${number}1`], { LOBID: 1 });
  };
  await sellAll('A');
  company.assign('device-1', 'merchandiser');
  // After `connect` alone the phone has not yet downloaded the other salesman's data, so B and B1
  // are still made for the one before. Only the full sync that follows changes that.
  await app.sync.connect();
  await sellAll('B');
  await app.sync.fullSync();
  await sellAll('C');
  const all = { isResendAllPendingInvoice: true };
  expect(await app.einvoice.resendPendingZatcaInvoices(all)).toEqual({ ok: true });
  // A, A1, B and B1 stay at status 1 although the run was asked for all pending invoices and
  // reported success; only C and C1 have moved.
  const sent = (await records(device)).filter(({ ZatcaStatusID }) => ZatcaStatusID !== 1);
  expect(sent.map(({ VoucherNumber, ZatcaStatusID }) => [VoucherNumber, ZatcaStatusID])).toEqual([
    ['C', 2],
    ['C1', 2],
  ]);
  await app.sync.fullUpload();
  expect(await company.taxAuthority.audit()).toEqual([]);
});

test('a second phone does not tell the company how an e-invoice stood before', async () => {
  const first = await start();
  await issue(first, ['A']);
  await first.app.sync.fullUpload();
  const second = await startPhone({ company: first.company, identifier: 'second' });
  expect(await records(second)).toMatchObject([{ VoucherNumber: 'A', ZatcaStatusID: 1 }]);
  await first.app.einvoice.resendPendingZatcaInvoices();
  await first.app.sync.fullUpload();
  // The order matters: the second phone uploads last while its own copy of A still has status 1.
  // Had it sent that copy, the company's 2 would be overwritten.
  await second.app.sync.fullUpload();
  expect(await first.company.uploaded('bfruZatcaVoucher')).toMatchObject([{ ZatcaStatusID: 2 }]);
});

test('an answer to another document changes nothing', async () => {
  const device = await start();
  const { platform } = device.app;
  await issue(device, ['A', 'B']);
  const { fetch } = platform;
  let first: Response | undefined;
  platform.fetch = async (...request) => {
    // Only the first request reaches the company, and its answer is kept for those after it. A
    // body can be read once, so each request gets a clone.
    first ??= await fetch(...request);
    return first.clone();
  };
  await device.app.einvoice.resendPendingZatcaInvoices();
  // The real `fetch` must be back before the second run, which then gets B its own answer.
  platform.fetch = fetch;
  expect(await records(device)).toMatchObject([{ ZatcaStatusID: 2 }, { ZatcaStatusID: 1 }]);
  expect(await device.app.einvoice.resendPendingZatcaInvoices()).toEqual({ ok: true });
});

test('what is reported keeps its own QR code where the answer brings none', async () => {
  const device = await start();
  const { platform } = device.app;
  const [made] = (await issue(device, ['A']))!;
  // The answer accepts the invoice and gives its counter but no QR code or XML, so what was made
  // on the device has to survive in the row and in the print data.
  platform.fetch = async () => Response.json({ invoiceStatusID: 2, invoiceZatca: { counter: 1 } });
  await device.app.einvoice.resendPendingZatcaInvoices();
  const { VoucherQrCode, VoucherXml } = made!;
  const [reported] = await records(device);
  expect(reported).toMatchObject({ ZatcaStatusID: 2, VoucherQrCode, VoucherXml });
  const { EInvoiceQRCode } = JSON.parse(unpack(reported!.VoucherPrintData!)) as EInvoiceSet;
  expect(EInvoiceQRCode[0].QRCodeData).toBe(VoucherQrCode);
});

test('an invoice of the company that two complete at once has one place in the chain', async () => {
  const device = await start();
  const { app, company } = device;
  // A takes place 1, and its print data serve as the pattern for the company's reply about B.
  const [made] = (await issue(device, ['A']))!;
  const set = JSON.parse(unpack(made!.VoucherPrintData!)) as EInvoiceSet;
  const VoucherGuid = crypto.randomUUID();
  const named = { InvoiceGuid: VoucherGuid, InvoiceNumber: 'B' };
  const reply = {
    data: [{ ...set.InvoiceHeader[0], ...named }],
    data1: set.InvoiceDetail.map((line) => ({ ...line, ItemTaxes: JSON.stringify(line.ItemTaxes) })),
  };
  // The row has no `VoucherCounter` yet; B gets its place when it is completed.
  const waiting = { VoucherGuid, VoucherNumber: 'B', VoucherType: 4, CustomerID, ZatcaStatusID: 5 };
  await app.data.transaction((tx) => tx.insertData({ bfruZatcaVoucher: [{ ...waiting, IsCompleted: 0 }] }));
  const record = (await records(device)).find(({ VoucherNumber }) => VoucherNumber === 'B')!;
  // Both calls get the same record, read before either began, so neither can tell from it that the
  // other is at work.
  await Promise.all([completeInvoice(app, record, reply), completeInvoice(app, record, reply)]);
  // A has 1 and B has 2, so C must get 3. If each completion had taken a place, C would get 4.
  expect(await issue(device, ['C'])).toMatchObject([{ VoucherCounter: 3 }]);
  await app.sync.fullUpload();
  expect(await company.taxAuthority.audit()).toEqual([]);
});

test('a document that always errs holds up none that follows, and silence ends the run; whoever sends, each goes out once', async () => {
  const device = await start();
  const { app, company, told } = device;
  await issue(device, ['A', 'B', 'C']);
  company.fail('PostInvoiceXml', 'garbage');
  const sent = await app.einvoice.resendPendingZatcaInvoices();
  const states = async () => (await records(device)).map(({ ZatcaStatusID }) => ZatcaStatusID);
  // The garbage met A alone, which stays at 1 for a later try, while B and C went out in the same
  // run. The run as a whole still reports failure.
  expect([sent.ok, await states()]).toEqual([false, [1, 2, 2]]);
  if (!sent.ok) await sent.tell();
  expect(told).toEqual(['invalidZatcaRequest']);

  await issue(device, ['D']);
  company.fail('PostInvoiceXml', 'drop');
  device.requests = [];
  expect((await app.einvoice.resendPendingZatcaInvoices()).ok).toBe(false);
  // A and D are both waiting, but after the dropped request the second is not tried.
  expect(sentTimes(device)).toBe(1);

  device.requests = [];
  const again = () => app.einvoice.resendPendingZatcaInvoices({ isResendAllPendingInvoice: true });
  // Three overlapping calls share two waiting documents, A and D, so exactly two posts are
  // expected.
  await Promise.all([again(), app.einvoice.send([{ VoucherType: 4, VoucherNumber: 'D' }]), again()]);
  expect([sentTimes(device), await states()]).toEqual([2, [2, 2, 2, 2]]);
});

test('a gateway that signs gets each simplified invoice once', async () => {
  const device = await start(2);
  const { app } = device;
  for (const number of ['A', 'B', 'C']) {
    await issue(device, [number]);
    // Emptied in each round, so the count covers this invoice alone. After the loop it still holds
    // the two requests for C, which shows that the last resend sent nothing.
    device.requests = [];
    await app.einvoice.send([{ VoucherType: 4, VoucherNumber: number }]);
    // It signs in, and sends one.
    expect(device.requests).toHaveLength(2);
  }
  expect(await app.einvoice.resendPendingZatcaInvoices()).toEqual({ ok: true });
  expect(device.requests).toHaveLength(2);
  expect((await records(device)).map(({ VoucherCounter }) => VoucherCounter)).toEqual([1, 2, 3]);
});

test('an e-invoice that is issued again leaves the answer of the first as it was, and holds from then on', async () => {
  const device = await start();
  const { app, company } = device;
  // The rejection is ordered before the first send, so it falls on the first A and not on its
  // successor.
  company.taxAuthority.order({ kind: 'reject', message: 'No such street' });
  const [first] = (await issue(device, ['A']))!;
  await app.einvoice.send([first!]);
  // `write` touches the first row while the second is being issued. Its status 3 and error code
  // must remain, and the new document takes counter 2.
  await issue(device, ['A'], {
    write: (tx) =>
      tx.updateData({
        bfruZatcaVoucher: [{ pk: { VoucherGuid: first!.VoucherGuid }, dt: { IsCompleted: 1 } }],
      }),
  });
  // Named by type and number, which both rows share; the newer one is sent and the rejected one is
  // left alone.
  await app.einvoice.send([{ VoucherType: 4, VoucherNumber: 'A' }]);
  expect(await records(device)).toMatchObject([
    { VoucherCounter: 1, ZatcaStatusID: 3, ZatcaErrorCode: '400' },
    { VoucherCounter: 2, ZatcaStatusID: 2 },
  ]);
  const newest = await device.rows(
    `SELECT VoucherCounter FROM bfruZatcaVoucher z WHERE ${isNewestEInvoice('z')}`,
  );
  expect(newest).toEqual([{ VoucherCounter: 2 }]);
  await app.sync.fullUpload();
  expect(await company.uploaded('bfruZatcaVoucher')).toHaveLength(2);
});

test('a download that brings no rules of e-invoicing ends nothing, also after a restart; the deployment may name the gateway', async () => {
  const device = await start();
  device.app.core.setSetting('ZatcaGatewayUrl', 'http://deployed');
  device.company.change((data) => data.set('bfrdZatcaSetting', []));
  await device.app.sync.fullSync();
  // A function, so that `device.app` and its values are looked up again after the sync and after
  // the restart.
  const known = () => [device.app.tolka.isEInvoicing(), device.app.sync.ZatcaGatewayUrl];
  expect(known()).toEqual([true, 'http://deployed']);
  await device.restart();
  await device.app.sync.readMasterData();
  expect(known()).toEqual([true, 'http://deployed']);
  expect(await issue(device, ['A'])).toHaveLength(1);
});

test('a line of business with a tax number of its own sells under its own name', async () => {
  const device = await start();
  const { app } = device;
  const seller = async (TaxNo: string | null) => {
    await app.data.transaction(async (tx) => {
      await tx.deleteData({ bfrdLineOfBusiness: {} });
      await tx.insertData({ bfrdLineOfBusiness: [{ LOBID: 5, LOBDescLan1: 'Dairy', TaxNo }] });
    });
    const begun = await app.data.transaction((tx) => app.einvoice.begin(tx, { CustomerID, LOBID: 5 }));
    return [begun.seller.CompanyDescLan1, begun.seller.CompanyTaxNumber];
  };
  expect(await seller('310000000000003')).toEqual(['Dairy', '310000000000003']);
  // Without a tax number of its own the line sells as the company: the company's number, and a
  // name without 'Dairy'.
  const byCompany = [expect.not.stringContaining('Dairy'), '300000000000003'];
  expect([await seller(null), await seller('')]).toEqual([byCompany, byCompany]);
});

test('amounts have the decimals of the money in Jordan, and cents elsewhere', async () => {
  const worth = async (mode: number) => {
    const device = await start(mode);
    const { app } = device;
    // The entry added last wins in the new `Map`, so `MoneyRound` is 3 in both modes and the mode
    // alone makes the difference.
    app.tolka.setting = new Map([...app.tolka.setting, ['MoneyRound', setting('MoneyRound', 3) as Setting]]);
    const { document, lines } = invoice(app, 'A');
    const line = {
      ...lines[0]!,
      ItemTaxPercent: 0.16,
      price: 0.617,
      value: 1.234,
      tax: 0.19744,
    };
    await issue(device, ['A'], { read: async () => [{ document, lines: [line] }] });
    const [made] = await records(device);
    // Takes the text of the first such element, whatever attributes it has.
    return /TaxInclusiveAmount[^>]*>([^<]*)/.exec(unpack(made!.PreVoucherXml!))?.[1];
  };
  // 1.234 plus 0.19744 tax is 1.43144, which gives 1.43 with two decimals and 1.431 with three.
  expect([await worth(1), await worth(3)]).toEqual(['1.43', '1.431']);
});
