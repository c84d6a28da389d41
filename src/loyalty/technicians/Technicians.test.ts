/*
 * Drives the technician screen through a test app with a company and a loyalty service behind it,
 * and checks the screen, the local tables and what the service has received. The screen tests
 * visit a customer first and then open the screen, mostly through one shared helper, while another
 * fills in and saves a new technician. Calls to `t.company.fail` lose an answer on purpose, to
 * show that the same step can be repeated without registering anybody twice. The last test needs
 * no app: it runs a table of typed numbers through `internationalNumber`.
 */
import { expect, test } from 'vitest';
import { stranger, TECHNICIANS_PLACE } from '../../../sandbox/demo/technicians.ts';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import { internationalNumber } from './mobileNumbers.ts';

/**
 * The visit comes before the screen, because registering and verifying take their customer from
 * the setting `VisitCustomerID`.
 */
async function atTechnicians() {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer(TECHNICIANS_PLACE);
  await t.open('foil-technicianregistration');
  return t;
}

/**
 * Ends with the tap on save and expects nothing itself, so that callers can go on to a message,
 * the list or the dialog with the code.
 */
async function fillIn(t: TestApp, name: string, mobile: string): Promise<void> {
  await t.tap('New');
  await t.type('name', name);
  await t.type('mobile', mobile);
  await t.tap('FoilStaffTypeID');
  await t.pick('Repairer');
  await t.tap('save');
}

/**
 * What this device holds, with numbers in their international form. Its length also shows whether
 * a change has replaced a row or added one.
 */
const known = (t: TestApp) =>
  t.rows('SELECT UserNameLan1 AS name, UserMobileNumber AS mobile FROM bfrdCustomerUser ORDER BY Id');

test('a technician is registered once though the answer is lost, stays after a download, and asks for rewards', async () => {
  const t = await atTechnicians();
  // The answer to the first save is lost. The second save sends the same `ReferenceUserID`, so the
  // service must end up with one user for this number.
  t.company.fail('Sync/GetSyncRequest', 'drop');
  await fillIn(t, 'Nabil Aoun', '0551110009');
  expect(t.message()).toBe('rewardUntold');
  await t.tap('ok');
  await t.tap('save');
  // The typed 0551110009 is kept as 966551110009, and the list cuts off the 966 again.
  expect(t.shown()).toMatch(/Jamil Tannous .* Nabil Aoun 551110009 Not verified/);
  expect((await t.company.loyalty.users()).filter((one) => one.MobileNumber === '966551110009')).toHaveLength(
    1,
  );
  await t.run(() => t.app.sync.fullSync());
  expect(await known(t)).toContainEqual({ name: 'Nabil Aoun', mobile: '966551110009' });
  // One uploaded row shows that the failed attempt left no second one for the company.
  expect(await t.company.uploaded('bfruCustomerUser')).toHaveLength(1);
  await t.company.loyalty.ask('Nabil Aoun', 10);
  await t.open('foil-redemption');
  expect(t.shown()).toContain('Nabil Aoun 10.00');
});

test('who works elsewhere comes when he reads his code; five wrong ones end it', async () => {
  const t = await atTechnicians();
  await fillIn(t, 'Rami', '551110003');
  // Only Rami was typed: the full name comes from what the service knows of this number.
  expect(t.shown()).toMatch(/Rami Saleh was sent a code/);
  const code = t.company.loyalty.codeOf(stranger.mobile)!;
  // Differs from the real code in either case. The loop types 0000 three times and this one twice,
  // in turns, so no entry equals the one before it.
  const wrong = code === '1111' ? '2222' : '1111';
  for (let tries = 0; tries < 5; tries++) await t.type('verificationField', tries % 2 ? wrong : '0000');
  // Even the right code no longer helps after five wrong ones, so the dialog goes on asking.
  await t.type('verificationField', code);
  expect(t.shown()).toContain('was sent a code');
  await t.tap('tryAgain');
  // What nobody has looked at is no wrong code.
  t.company.fail('Security/OtpRequestVerification', 'drop');
  // Read again, since `tryAgain` had another code sent and the one from before has ended.
  const latest = t.company.loyalty.codeOf(stranger.mobile)!;
  await t.type('verificationField', latest);
  expect(t.message()).toBe('rewardUntold');
  await t.tap('ok');
  // The same code is accepted now: the lost answer has neither used it up nor counted against him.
  await t.type('verificationField', latest);
  expect(t.shown()).toContain('Rami Saleh agrees');
  t.company.fail('Sync/GetSyncRequest', 'drop');
  await t.tap('ok');
  expect(t.message()).toBe('rewardUntold');
  await t.tap('ok');
  // Saving again after the lost answer leads straight to the list. He is not asked for another
  // code.
  await t.tap('save');
  expect(t.shown()).toMatch(/Jamil Tannous .* Rami 551110003/);
  // Looked up by the id he had before, which shows that the existing user was moved here and no
  // new one was made.
  expect(
    (await t.company.loyalty.users()).find((one) => one.SystemUserID === stranger.guid)?.ReferenceCustomerID,
  ).toBeGreaterThan(0);
});

test('a technician has a picture, which the service keeps for other phones', async () => {
  const t = await atTechnicians();
  await t.tap('technician', 'Samir Fares');
  await t.tap('TakePicture');
  await t.pick('Take a picture');
  await t.takePicture('Samir');
  await t.tap('save');
  // Decodes the part after the comma of each data address, so that the name given to `takePicture`
  // can be found in it. Technicians without a picture have no `.photo` and are not counted.
  const faces = () =>
    [...document.querySelectorAll<HTMLImageElement>('.photo')].map(({ src }) => atob(src.split(',')[1]!));
  expect(faces()).toEqual([expect.stringContaining('Samir')]);
  await t.restart();
  await t.signIn('sami');
  await t.open('foil-technicianregistration');
  expect(faces()).toEqual([expect.stringContaining('Samir')]);
  await t.tap('technician', 'Samir Fares');
  await t.tap('TakePicture');
  await t.pick('Remove the picture');
  await t.tap('save');
  expect(faces()).toEqual([]);
});

test('a changed technician stays the same one, also where the company writes ids in capitals', async () => {
  const t = await atTechnicians();
  // Puts the ids in capitals and takes away the kind of work, which the later steps need to be
  // missing.
  await t.app.data.transaction((tx) =>
    tx.executeSql(
      'UPDATE bfrdCustomerUser SET ReferenceUserID = upper(ReferenceUserID), FoilStaffTypeID = NULL',
    ),
  );
  // The screen is left and opened again so that it reads the changed rows. A standing in the list
  // then shows that the id in capitals was still matched with the service's.
  await t.tap('backButton');
  await t.open('foil-technicianregistration');
  expect(t.shown()).toMatch(/Samir Fares .* Not verified/);
  await t.tap('technician', 'Samir Fares');
  // Going back from a changed or incomplete form is no way round its checks: the missing kind of
  // work is asked for here too.
  await t.tap('backButton');
  expect(t.message()).toBe('PleaseFillTheTechType');
  await t.tap('ok');
  await t.tap('FoilStaffTypeID');
  await t.pick('Repairer');
  await t.type('mobile', '551110001');
  await t.tap('save');
  expect(t.message()).toBe('TechnicianIsActive');
  await t.tap('ok');
  await t.type('mobile', '551110022');
  await t.tap('save');
  expect(t.shown()).toMatch(/Jamil Tannous .* Samir Fares 551110022/);
  // Still two rows: the id in capitals was taken for the same technician, and his row was
  // replaced.
  expect(await known(t)).toHaveLength(2);
});

test('whom the company has and the loyalty service does not know is registered when he is saved', async () => {
  const t = await atTechnicians();
  // Without a `ReferenceUserID` he stands for somebody the company knows and the loyalty service
  // does not.
  await t.rows("UPDATE bfrdCustomerUser SET ReferenceUserID = NULL WHERE UserNameLan1 = 'Samir Fares'");
  await t.tap('backButton');
  await t.open('foil-technicianregistration');
  expect(t.shown()).toMatch(/Jamil Tannous .* Samir Fares/);

  // His number is his all the same.
  await t.tap('technician', 'Jamil Tannous');
  // This number belongs to Samir Fares, who has no id at the service now. It must be refused for
  // Jamil Tannous nevertheless.
  await t.type('mobile', '551110002');
  await t.tap('save');
  expect(t.message()).toBe('TechnicianIsActive');
  await t.tap('ok');
  await t.tap('cancel');
  await t.tap('yes');

  await t.tap('technician', 'Samir Fares');
  await t.type('mobile', '551110022');
  await t.tap('save');
  // A standing is drawn only where there is one, so "Not verified" shows that the service knows
  // him now.
  expect(t.shown()).toMatch(/Samir Fares 551110022 Not verified/);
  expect(await known(t)).toHaveLength(2);
});

test('where a supervisor allows each new technician, she reads for whom he will work', async () => {
  const t = await startTestApp({ user: 'sami', settings: { efoilStaffControlMode: 2 } });
  await t.visitCustomer(TECHNICIANS_PLACE);
  await t.open('foil-technicianregistration');
  await t.tap('New');
  // The card that asks for approval carries the customer as JSON in this field. `toMatchObject`
  // lets it hold more than is compared here.
  const { ACCustomField9 } = t.app.core.getActiveModal()!.config as { ACCustomField9: string };
  const names = await t.rows(
    'SELECT CustomerNumber, CustomerDescLan1 FROM bfrdCustomer JOIN bfrdCustomerUser USING (CustomerID) LIMIT 1',
  );
  expect(JSON.parse(ACCustomField9)).toMatchObject({ ...names[0], NumberOfStaff: 2 });
  await t.approve('ALLWADDFOILTEC');
  await t.type('name', 'Nabil');
  await t.type('mobile', '551110009');
  await t.tap('FoilStaffTypeID');
  await t.pick('Repairer');
  await t.tap('save');
  expect(t.shown()).toContain('Nabil 551110009');
});

test('he is verified when he says so himself, and can lose that', async () => {
  const t = await atTechnicians();
  await t.tap('Verify', 'Samir Fares');
  expect(t.shown()).toMatch(/Samir Fares .* To be confirmed/);
  // He confirms at the service while the screen still shows him as pending. The first withdrawal
  // therefore meets another status than the one on screen and is refused, and the second one goes
  // through.
  await t.company.loyalty.verify('Samir Fares');
  await t.tap('Withdraw', 'Samir Fares');
  await t.tap('yes');
  expect(t.message()).toBe('DifferentStatus');
  await t.tap('ok');
  await t.tap('Withdraw', 'Samir Fares');
  await t.tap('yes');
  expect(t.shown()).toMatch(/Samir Fares .* Not verified/);
});

// Each row has the typed text, the format and the expected number. The refused ones begin with 4
// instead of 5, have eight digits, have ten digits, or begin with 5 where format 3 wants 7.
test.each([
  ['551110009', 1, '966551110009'],
  ['0551110009', 1, '966551110009'],
  ['+966 55 111 0009', 1, '966551110009'],
  ['00971551110009', 2, '971551110009'],
  ['٠٧٩١١١٠٠٠٩', 3, '962791110009'],
  ['451110009', 1, undefined],
  ['55111000', 1, undefined],
  ['5511100099', 1, undefined],
  ['551110009', 3, undefined],
])('%s in format %i', (typed, format, number) => {
  expect(internationalNumber(typed, format)).toBe(number);
});
