/*
 * Drives the certificate page by taps and typing against a sandbox company, then reads the
 * device's own tables and settings to see what was kept. A certificate goes from the gateway into
 * an encrypted setting, from there to the company, and into bfrdCertificate once the company has
 * given it a number. Several tests break that path at one step and check what is left and how it
 * recovers. Each test calls openPage first, for a company and an app started for it.
 */
import { expect, test } from 'vitest';
import { createCompany } from '../../../sandbox/company.ts';
import { eInvoicing, linesOfBusiness, unregistered } from '../../../sandbox/eInvoicing.ts';
import { startTestApp } from '../../../tests/app.ts';
import { handIn, hasWaitingCertificate, registerTerminal } from './registerTerminal.ts';

/**
 * The changes of a test come after the two standard ones. linesOfBusiness is recognised by
 * identity, so the imported function itself has to be passed for ItemLineOfBusinessMode to be set.
 * certificates is a function because the rows have to be read anew after each step.
 */
async function openPage(...changes: Parameters<ReturnType<typeof createCompany>['change']>[0][]) {
  const company = createCompany();
  for (const change of [eInvoicing(1), unregistered, ...changes]) company.change(change);
  const settings = changes.includes(linesOfBusiness) ? { ItemLineOfBusinessMode: 1 } : {};
  const t = await startTestApp({ user: 'sami', company, settings });
  await t.open('tolka-zatcacertificaterequest');
  const certificates = () => t.rows('SELECT CertificateID, PrivateKeyDigest FROM bfrdCertificate');
  return { t, certificates };
}

test('a code from the tax authority makes the device sign e-invoices, and another one renews its certificate', async () => {
  const { certificates, t } = await openPage();
  await t.tap('Ok');
  // The code is the first field checked, and an empty one ends the attempt before the gateway is
  // asked.
  expect(t.message()).toBe('insertOTPCode');
  await t.tap('ok');
  await t.type('Otp', '123');
  await t.tap('Ok');
  expect(t.shown()).toContain('The one-time code is wrong');
  await t.tap('ok');
  await t.type('Otp', '123456');
  await t.tap('Ok');
  // Success is told in passing and closes the page, so it is read from messages.told and not from
  // a dialog.
  expect(t.app.core.messages.told?.text).toBe('This device can make e-invoices now');
  const [owner] = await t.rows('SELECT CertificateID, ZatcaToken FROM bfrdOwner');
  expect(await certificates()).toEqual([
    { CertificateID: owner!.CertificateID, PrivateKeyDigest: expect.stringMatching(/^sealed:/) },
  ]);

  await t.open('tolka-zatcacertificaterequest');
  await t.type('Otp', '654321');
  await t.tap('Renew');
  // A renewal inserts a second row and leaves the first.
  expect(await certificates()).toHaveLength(2);
});

test('a silent tax authority is not taken for a wrong code', async () => {
  const { t } = await openPage();
  // The network goes only after the page is open: a device without an OwnerGuid must tell the
  // company of a new one before it gets a form.
  t.isOnline = false;
  await t.type('Otp', '123456');
  await t.tap('Ok');
  expect([t.message(), t.shown()]).toEqual(['terminalUnanswered', expect.stringContaining('no network')]);
});

test('a certificate that the company could not be told of is kept, and handed in without another code', async () => {
  const { certificates, t } = await openPage();
  t.company.fail('ZatcaCertificateAdd', 'drop', { times: 1 });
  await t.type('Otp', '123456');
  await t.tap('Ok');
  expect([t.message(), await certificates()]).toEqual(['certificateWaits', []]);
  // The key is the owner, a space and the line of business, which is empty here: "101 ".
  expect(t.app.core.getSetting('newCertificate', '')).toMatch(/^{"101 ":"sealed:[^"]+"}$/);
  await t.restart();
  await t.signIn('sami');
  // Opening the page hands in what waits, and the drop was for one time only, so no code is typed.
  await t.open('tolka-zatcacertificaterequest');
  expect(await certificates()).toHaveLength(1);
  expect(t.shown()).toContain('This device is registered');
});

test('a certificate that a full device cannot keep is with the company, and comes with its data', async () => {
  const { certificates, t } = await openPage();
  await t.type('Otp', '123456');
  const { fetch } = t.company;
  t.company.fetch = async (input, init) => {
    // The disk fills up only when the gateway is asked, so the first save to fail is the one that
    // would keep the waiting certificate. It is then handed to the company directly, and saving
    // its row fails too.
    if (String(input).endsWith('/AddTerminal'))
      t.disk.save = async () => {
        throw new DOMException('No room', 'QuotaExceededError');
      };
    return fetch(input, init);
  };
  await t.tap('Ok');
  expect([t.message(), await certificates()]).toEqual(['storageFull', []]);
  Reflect.deleteProperty(t.disk, 'save');
  await t.tap('ok');
  await t.run(() => t.app.sync.fullSync());
  expect(await certificates()).toHaveLength(1);
});

test("certificates that wait are each handed in for whom they are, also where the phone was somebody else's in between", async () => {
  const { t } = await openPage(linesOfBusiness);
  const { company } = t;
  // One drop for each of the two registrations below.
  company.fail('ZatcaCertificateLOBAdd', 'drop', { times: 2 });
  const register = (LOBID: number) =>
    registerTerminal(t.app, {
      terminal: {
        TerminalID: `T${LOBID}`,
        Otp: `12345${LOBID}`,
        CommonName: 'T',
        SolutionName: 'Tolka',
        SolutionModel: '1',
        SolutionSerialNumber: '1',
      },
      LOBID,
      isRenewal: false,
    });
  const waits = { ok: false, message: 'certificateWaits' };
  expect([await register(1), await register(2)]).toEqual([waits, waits]);
  const handedIn = async () => {
    await t.app.sync.connect();
    await handIn(t.app);
    return (await company.uploaded('TaxTerminal', 'salesman')).map(({ OwnerGuid }) => OwnerGuid);
  };
  const device = t.app.device.getDeviceId();
  company.assign(device, 'merchandiser');
  // handIn takes only names that begin with the present owner's ID, so nothing is sent while the
  // device is the merchandiser's.
  expect([await handedIn(), await company.uploaded('TaxTerminal')]).toEqual([[], []]);
  company.assign(device, 'salesman');
  expect(await handedIn()).toEqual(['T1', 'T2']);
  expect(hasWaitingCertificate(t.app)).toBe(false);
});

test('where each line of business signs for itself, each is registered alone', async () => {
  const { t } = await openPage(linesOfBusiness);
  await t.tap('LOB');
  const [line] = await t.rows<{ LOBDescLan1: string; LOBID: number }>('SELECT * FROM bfrdLineOfBusiness');
  await t.pick(line!.LOBDescLan1);
  const before = await t.rows('SELECT Id FROM bfrdOwnerLOBCertificate');
  await t.type('Otp', '123456');
  // The chosen line may have a certificate already, and the key of the button depends on that.
  await t.tap(t.shown().includes('This device is registered') ? 'Renew' : 'Ok');
  const after = await t.rows('SELECT LOBID FROM bfrdOwnerLOBCertificate ORDER BY Id');
  expect([after.length - before.length, after.at(-1)]).toEqual([1, { LOBID: line!.LOBID }]);
});
