/*
 * Plays sales through the app against a practice company and compares what the app signed with
 * what the tax authority makes of it. A test calls `start`, which builds the company and opens the
 * visit that `sell` needs, and then looks from two sides: `documents` reads the XML from the app's
 * own tables, `taken` reads what the authority has kept. The XML can also be altered and posted to
 * the gateway, or handed to a `TaxAuthority` that the test has made itself. Every `start` makes a
 * new company, so numbers begin at 1 again.
 */
import { gunzipSync, gzipSync } from 'node:zlib';
import { expect, test } from 'vitest';
import type { Customer } from '../../src/data/tables/customers.ts';
import type { ZatcaSetting, ZatcaVoucher } from '../../src/data/tables/einvoice.ts';
import { startTestApp, type TestApp } from '../../tests/app.ts';
import { createCompany } from '../company.ts';
import type { CompanyData } from '../data.ts';
import {
  buyersAt,
  COMPANY_TOKEN,
  eInvoicing,
  jordanianRates,
  linesOfBusiness,
  unregistered,
} from '../eInvoicing.ts';
import { Records } from '../records.ts';
import { type IssuedTerminal, tokenOf } from './certificates.ts';
import { Decision, type KeptInvoice, TaxAuthority } from './TaxAuthority.ts';

interface Beginning {
  /**
   * Handed to `eInvoicing` together with the mode, to set single values for one test.
   */
  settings?: Partial<ZatcaSetting>;
  /** What the company changes besides. */
  others?: ((data: CompanyData) => void)[];
  /** The customer's place on the route. */
  place?: number;
}

/**
 * The company has to be complete before the app starts on it, and the visit has to be open before
 * anything can be sold. So a test that needs another set-up passes it in here instead of changing
 * the company afterwards.
 */
async function start(mode: number, { others = [], place = 1, settings }: Beginning = {}) {
  const company = createCompany();
  // `eInvoicing` comes first, so that the changes in `others` find e-invoicing already set up and
  // can alter it.
  for (const change of [eInvoicing(mode, settings), ...others]) company.change(change);
  const t = await startTestApp({ user: 'sami', company });
  // There has to be a customer at this place on today's route: without a row, the next step fails
  // on `customer!`.
  const [customer] = await t.rows<Customer>(
    `SELECT * FROM bfrdCustomer WHERE InTodayRoute = 1 AND CustomerSequence = ${place}`,
  );
  await t.visitCustomer(customer!.CustomerDescLan1!);
  return t;
}

/**
 * Sells one piece to the customer being visited. It stops after the last tap without looking at
 * the outcome, so a remark or a question may still be on the screen, and the test has to answer it
 * before it sells again.
 */
async function sell(t: TestApp): Promise<void> {
  await t.open('sales-invoice');
  await t.tap('item', 'Still water 600 ml');
  for (const key of ['1', 'ok', 'Next', 'Next', 'yes']) await t.tap(key);
}

/** What the app has made, as it was before anybody answered. */
const documents = async (t: TestApp): Promise<string[]> =>
  (await t.rows<ZatcaVoucher>('SELECT * FROM bfruZatcaVoucher ORDER BY Id')).map(({ PreVoucherXml }) =>
    gunzipSync(Buffer.from(PreVoucherXml!, 'base64')).toString(),
  );
const taken = ({ company }: TestApp) => company.uploaded('TaxInvoice') as Promise<KeptInvoice[]>;

// One signed invoice is altered in one spot at a time, and the list of codes shows which of the
// checks depend on that spot.
test('what the app has signed is right, however it is written; whatever is changed in it is found', async () => {
  const t = await start(1);
  await sell(t);
  const [document] = (await documents(t)) as [string];
  // The token is worked out from the name and the time of registration alone, so the test can make
  // it without asking the app for it.
  const token = tokenOf({ id: '101', registered: 1 });
  const errorsOf = async (xml: string, TerminalToken = token) => {
    const response = await t.company.fetch('http://company.example/gateway/Invoice/ValidateInvoiceXml', {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', CompanyToken: COMPANY_TOKEN, TerminalToken },
      body: JSON.stringify({ InvoiceXml: gzipSync(xml).toString('base64') }),
    });
    // A refused request gives its status as a number, a judged one a list of codes, so one
    // `expect` can tell them apart.
    if (!response.ok) return response.status;
    const { errors } = (await response.json()) as { errors: string[] };
    // Each error begins with its code and a colon. A code can come up several times, as BR-KSA-27
    // does for each wrong value in the QR code, and is listed once, where it first came.
    return [...new Set(errors.map((error) => error.split(':')[0]))];
  };
  const changed = (from: string | RegExp, to: string) => {
    // Without this, a pattern that is no longer in the document would replace nothing, and the
    // unchanged invoice would be tested instead.
    expect(document).toMatch(from);
    return errorsOf(document.replace(from, to));
  };
  // `&#48;` is the digit 0, and quotes and spaces around an attribute are only a way of writing.
  // The hash is taken of the canonical text, so it stays the same.
  expect(await changed('name="0200000"', "name = '&#48;200000' ")).toEqual([]);
  const unsigned = ['invalid-invoice-hash', 'invalid-signature', 'BR-KSA-27'];
  // A space inside an element is content. The new hash differs from the one in the signature, from
  // what was signed and from the one in the QR code, hence three codes.
  expect(await changed('Still water 600 ml<', 'Still water 600 ml <')).toEqual(unsigned);
  // The amount before tax and the tax still come to 13.52, and 0.01 is more than `isSame` lets
  // pass.
  expect(await changed('13.52</cbc:TaxInc', '13.53</cbc:TaxInc')).toEqual([...unsigned, 'BR-CO-15']);
  // The signing time is left out of the invoice's hash and covered by the second digest, so that
  // one alone fails.
  expect(await changed(/<xades:SigningTime>2/, '<xades:SigningTime>3')).toEqual([
    'invalid-signed-properties',
  ]);
  // The hash leaves out the reference with the QR code, so the signature still holds.
  expect(await changed(/(mimeCode="text\/plain">AR)J/, '$1K')).toEqual(['BR-KSA-27']);
  // Without a readable certificate `checkSignature` returns at once, and none of its other checks
  // are made.
  expect(await changed(/<ds:X509Certificate>.{40}/, '<ds:X509Certificate>')).toEqual(['invalid-certificate']);
  expect(await changed('</cbc:Name>', '')).toEqual(['invalid-xml']);
  expect(await errorsOf(document, 'practice-company')).toBe(401);
});

// The order of the steps matters: `first` remembers what it has accepted, and each expectation
// builds on those before it.
test('each invoice has its place in the chain of its terminal, in whatever order they come', async () => {
  const chains = [];
  // Two devices that were set up alike, as they should not be.
  for (const sales of [3, 2]) {
    const t = await start(1);
    for (let sale = 0; sale < sales; sale++) await sell(t);
    chains.push(await documents(t));
  }
  const [[one, two, three], [otherOne, otherTwo]] = chains as [string[], string[]];
  const terminal = { id: '101', registered: 1 };
  // Begins with empty records, so nothing is known of the chain but what the test hands in.
  const authority = () => {
    const made = new TaxAuthority(Records.open(), new Map());
    const codes = async (document = '') => {
      const { errors } = await made.judge(document, terminal, 'terminal');
      return errors.map(({ code }) => code);
    };
    return { codes, audit: () => made.audit() };
  };

  const first = authority();
  // Number 3 is accepted before its predecessor is known; the gap shows in the audit only.
  expect([await first.codes(three), await first.codes(one)]).toEqual([[], []]);
  expect(await first.audit()).toEqual(['101.1: number 2 is missing']);
  // This invoice has the free number 2, but it follows the first invoice of the other device, not
  // `one`. Being refused, it leaves the number free for `two`.
  expect(await first.codes(otherTwo)).toEqual(['invalid-previous-hash', 'invalid-hash-chain']);
  // The same document again is no second use of its number.
  expect([await first.codes(two), await first.codes(two)]).toEqual([[], []]);
  expect(await first.audit()).toEqual([]);
  // Number 1 is already held by `one`, which is another document.
  expect(await first.codes(otherOne)).toEqual(['invalid-counter', 'invalid-hash-chain']);
});

test('businesses are cleared, with or without a remark; what is ordered to be rejected stays so when it is sent again', async () => {
  const t = await start(1, { settings: { ZatcaB2CDirectClearanceModeID: 2 } });
  const { taxAuthority } = t.company;
  taxAuthority.order({ kind: 'warn', message: 'The street is new to us' });
  taxAuthority.order({ kind: 'reject', message: 'No such street', number: 'INV00008' });
  // `after: 1` lets the first sale through, so the failure meets the second.
  t.company.fail('PostInvoiceXml', 'lose', { after: 1 });
  await sell(t);
  expect(t.shown()).toContain('The street is new to us');
  await t.tap('ok');
  await sell(t);
  expect(t.message()).toBe('invalidZatcaRequestAndRetry');
  await t.tap('yes');
  expect(t.shown()).toContain('No such street');
  const { cleared, rejected } = Decision;
  // Two entries for three attempts: the repeated invoice keeps its number and its rejection.
  expect((await taken(t)).map(({ Counter, StatusID }) => [Counter, StatusID])).toEqual([
    [1, cleared],
    [2, rejected],
  ]);
  await t.tap('ok');
  await t.run(() => t.app.sync.fullUpload());
  // Only the rejected invoice is listed; the one cleared with a remark is not.
  const listed = await t.run(() => t.app.sync.request('GetZatcaVoucher', { CustomerID: 0 }));
  expect(listed.answer).toMatchObject({
    reply: {
      data: [{ VoucherCode: 'CASHINV', VoucherNumber: 'INV00008', ZatcaErrorCode: '400' }],
      data1: [],
    },
  });
});

test('a gateway numbers and signs for devices that do not, and gives the same invoice the same number again', async () => {
  const t = await start(2);
  t.company.fail('generate_einvoice', 'lose');
  await sell(t);
  expect(t.message()).toBe('invalidZatcaRequestAndRetry');
  await t.tap('yes');
  await sell(t);
  const kept = await taken(t);
  // The repeated request has used up no number, or the second sale would have number 3.
  expect(kept.map(({ Counter }) => Counter)).toEqual([1, 2]);
  expect(kept[1]!.PreviousHash).toBe(kept[0]!.Hash);
  const records = await t.rows<ZatcaVoucher>('SELECT * FROM bfruZatcaVoucher ORDER BY Id');
  expect(records.map(({ VoucherCounter }) => VoucherCounter)).toEqual([1, 2]);
});

test('a device registers by a code that works once; a renewed certificate goes on with the chain', async () => {
  const t = await start(1, { others: [unregistered] });
  const post = async (address: string, headers: object, fields: object) => {
    const response = await t.company.fetch(`http://company.example${address}`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', ...headers },
      body: JSON.stringify({ companyId: 1, ownerId: 101, ...fields }),
    });
    return response.text();
  };
  const request = {
    TerminalID: crypto.randomUUID(),
    TerminalName: '101',
    CommonName: 'Sami',
    SolutionName: 'Maker',
    SolutionModel: 'Phone',
    SolutionSerialNumber: '1',
  };
  const add = (Otp: string) =>
    post('/gateway/Invoice/AddTerminal', { CompanyToken: COMPANY_TOKEN }, { ...request, Otp });
  /** Hands a certificate in at the company, and gets it with the next download. */
  const handIn = async (reply: string) => {
    const { certificate, ...issued } = JSON.parse(reply) as IssuedTerminal;
    const fields = { ...issued, certificateFile: certificate, ownerGuid: issued.terminalID };
    // The same certificate is handed in twice, and both requests are under way while the app
    // synchronises. They have to give one id, not two.
    const ids = [0, 1].map(() => post('/TolkaService.svc/ZatcaCertificateAdd', {}, fields));
    await t.run(() => t.app.sync.fullSync());
    return { ids: await Promise.all(ids), token: issued.terminalToken };
  };

  const { ids, token } = await handIn(await add('123456'));
  expect([ids, await add('123456')]).toEqual([
    ['5001', '5001'],
    expect.stringContaining('one-time code is wrong'),
  ]);
  await sell(t);
  // The token stays valid after renewal, because `chainOf` uses the time of registration and not
  // that of renewal.
  const renewed = await post('/gateway/Invoice/RenewTerminal', { TerminalToken: token }, { Otp: '654321' });
  expect((await handIn(renewed)).ids[0]).toBe('5002');
  await sell(t);
  const records = await t.rows<ZatcaVoucher>('SELECT * FROM bfruZatcaVoucher ORDER BY Id');
  expect(records.map((one) => [one.CertificateID, one.VoucherCounter])).toEqual([
    [5001, 1],
    [5002, 2],
  ]);
  expect(records[1]!.VoucherHash).not.toBe(records[0]!.VoucherHash);
});

test('each line of business has its own chain, under its own tax number', async () => {
  const t = await start(1, { settings: { ZatcaB2CDirectClearanceModeID: 2 }, others: [linesOfBusiness] });
  // Not awaited, since a line of business has to be chosen before the invoice can go on.
  void t.open('sales-invoice');
  await t.run(() => undefined);
  await t.tap('2');
  await t.tap('item', 'Still water 600 ml');
  for (const key of ['1', 'ok', 'Next', 'Next', 'yes']) await t.tap(key);
  // The line of business is part of the terminal's name: `101-2`, registered at 1, gives the chain
  // `101-2.1`.
  expect(await taken(t)).toMatchObject([{ Chain: '101-2.1', Counter: 1, StatusID: Decision.cleared }]);
  expect((await documents(t))[0]).toContain('<cbc:CompanyID>300000000200003<');
});

// The columns are the buyer, the mode, the kind of invoice expected and the tax rate expected.
test.each([
  ['business', 1, '0100000', 15],
  ['abroad', 1, '0100000', 0],
  ['proved', 1, '0100000', 15],
  ['shop', 1, '0200000', 15],
  ['shop', 3, '022', 16],
] as const)('the authority takes what is sold to all: %s, mode %i', async (buyer, mode, kind, rate) => {
  const settings = { CrnInvoiceAmount: 10, ZatcaB2CDirectClearanceModeID: 2 };
  const others = mode === 3 ? [jordanianRates] : [];
  const t = await start(mode, { settings, others, place: buyersAt[buyer] });
  await sell(t);
  expect(await taken(t)).toMatchObject([{ StatusID: Decision.cleared }]);
  const [document] = await documents(t);
  expect(document).toContain(`InvoiceTypeCode name="${kind}"`);
  expect(document).toContain(`<cbc:Percent>${rate}<`);
});
