/*
 * Leaves customers in a test app and checks what exitCustomer returns, which steps it takes in
 * which order, and what it leaves in settings and tables. The first two groups start from inVisit
 * or startVisits, call exitCustomer directly and read the recorded steps. The last tests go
 * through leaveWith, which leaves the exit waiting at the company's question while they tap its
 * buttons and take pictures. The clock is fixed for each test, because whether work is still due
 * depends on when it was last done and when the visit began.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { TO_DELETE, TO_UPLOAD } from '../../core/images/Images.ts';
import type { GeneralGalleryController } from '../../merch/general-gallery/merch-generalgallery.ts';
import { testApproval } from '../../ui/access-card/testApproval.ts';
import { CUSTOMER, startVisits, testCustomer } from './testVisits.ts';

/**
 * Months count from 0 here, so this is 2 March 2026, 09:30, the moment at which inVisit opens its
 * visit.
 */
const now = new Date(2026, 2, 2, 9, 30);
// Real timers go on running, so asynchronous work and expect.poll are not held up by the fixed
// date.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now }));
afterEach(() => void vi.useRealTimers());

/** A visit that has been open for an hour. */
async function inVisit(...args: Parameters<typeof startVisits>) {
  // The visit has to open at 09:30 before the clock moves to 10:30, or it would have no past in
  // which work can fall. Emptying the steps afterwards lets a test count from the exit, so that
  // steps[0] is the first thing that leaving does.
  const t = await startVisits(...args);
  expect(await t.visit()).toBe(true);
  vi.setSystemTime(new Date(2026, 2, 2, 10, 30));
  t.steps.length = 0;
  return t;
}

describe('leaving a customer', () => {
  test('closes the visit before anyone goes on', async () => {
    const t = await inVisit();
    const { core, menu, customer } = t.app;
    menu.setMenu = async (level) => {
      t.steps.push(
        `level ${level}, visit ${core.getSetting('LogVisitID')} of ${core.getSetting('VisitCustomerID')}`,
      );
    };
    expect(await customer.exitCustomer()).toBe(true);
    expect(t.steps).toEqual([
      'level 2, visit 0 of 0',
      'CUSTOMEREXIT',
      'CUSTOMEREXITIMG',
      'FSCREAGIONCUSTEXI',
    ]);
    expect(core.getSetting('menuLevel')).toBe('2');
    // Both rows name visit 50, so the log has to be written while LogVisitID still holds it;
    // closeVisit clears the setting afterwards in the same transaction.
    expect(await t.rows('bfruHHUserLog', 'HHActionID', 'HHLogVisitID')).toEqual([
      [13, 50],
      [28, 50],
    ]);
  });

  test('happens once', async () => {
    const t = await inVisit();
    const { customer } = t.app;
    // Both calls begin while the visit is open. closeVisit therefore looks at VisitCustomerID
    // again inside its transaction, and a call that comes too late finds 0 and ends with
    // undefined, without a second row in the log.
    expect(await Promise.all([customer.exitCustomer(), customer.exitCustomer()])).toEqual([true, undefined]);
    expect(await t.rows('bfruHHUserLog', 'HHActionID')).toEqual([[13], [28]]);
  });

  test('is possible when the company no longer sends him', async () => {
    // The invoice rule would keep him here, as no invoice was made. Without the customer's row
    // there are no facts to judge, and exitCustomer then passes over the checks.
    const t = await inVisit({ MustMakeInvoice: 3 });
    await t.app.data.transaction((tx) => tx.deleteData({ bfrdCustomer: {} }));
    expect(await t.app.customer.exitCustomer()).toBe(true);
  });

  test('after a collection the company gets it', async () => {
    // The receipt bears the number of the open visit, 50, so it counts as one collection, and two
    // more events follow the usual three.
    const t = await inVisit({}, { bfruReceiptHeader: [{ HHLogVisitNo: 50 }] });
    await t.app.customer.exitCustomer();
    expect(t.steps.slice(-2)).toEqual(['FSCUSTOMCOLECTION', 'UPLDCUSTOMCOLCTION']);
  });

  test('an online session ends with its visit', async () => {
    const t = await inVisit();
    t.app.tolka.setting = new Map([
      ['CustomerSessionMode', { SettingCode: 'CustomerSessionMode', Value: '2', ValueType: 'int' }],
    ]);
    await t.app.customer.exitCustomer();
    const closed = () => t.rows('bfruCustomerCloseSession', 'CustomerID', 'SessionCloseModeID');
    // exitCustomer does not wait for the session to be closed, so the row may come after it has
    // returned; hence the polling. The 1 is VISIT_ENDED.
    await expect.poll(closed).toEqual([[CUSTOMER, 1]]);
  });

  // Each row pairs the outcome of the sync with the messages shown for it. A failure without a
  // message is passed over in silence, and ServerNotAvailable is told as SyncExeption.
  test.each([
    [{ ok: true }, []],
    [{ ok: false, message: 'missingSyncData' }, ['missingSyncData']],
    [{ ok: false, message: 'ServerNotAvailable' }, ['SyncExeption']],
    [{ ok: false }, []],
  ])('rejected e-invoices are settled first, and keep nobody there: %o', async (fullSync, told) => {
    const t = await inVisit();
    Object.assign(t.answers, { fullSync, rejectedVouchers: [{}] });
    expect(await t.app.customer.exitCustomer()).toBe(true);
    // Two steps come before the messages and the menu after them, so with one message the first
    // four steps are compared. The events of the closed visit lie beyond that.
    expect(t.steps.slice(0, 3 + told.length)).toEqual(['checkVoucherStatus', 'fullSync', ...told, 'level 2']);
  });

  test('an approval stays with the visit that it was given for', async () => {
    const numbers = [
      { VouTypeID: 1, VouTypeCode: 'LOGSERIAL', CurrentSerial: 50, VouTypeBarcodeID: 1 },
      { VouTypeID: 2, VouTypeCode: 'ACREASON', CurrentSerial: 7, VouTypeBarcodeID: 2 },
    ];
    // inVisit would open the visit before the approval could be laid ready, and here the arrival
    // needs one as well as the exit.
    const t = await startVisits(
      { CustomerVisitGpsMode: 3, CustomerExitGpsMode: 3 },
      { bfrdOwnerVou: numbers },
    );
    t.answers.BRKGPS = testApproval('BRKGPS');
    await t.visit();
    await t.app.customer.exitCustomer();
    // The serial goes on from 50 to 51, while the visit number stays 50 in both rows. For the
    // second that holds because the approvals are saved before LogVisitID becomes 0.
    expect(await t.rows('bfruACReason', 'HHLogSerial', 'HHLogVisitNo', 'CustomerID')).toEqual([
      [50, 50, CUSTOMER],
      [51, 50, CUSTOMER],
    ]);
  });

  // An empty list holds nobody up. With one request the exit stops before any check, shows the
  // requests and returns undefined with the visit still open.
  test.each([
    ['[]', true, 'FSCREAGIONCUSTEXI'],
    ['[{"id":1}]', undefined, 'foil-redemption'],
  ])('with pending loyalty requests %s', async (pending, left, last) => {
    const t = await inVisit();
    t.app.core.setSetting('pendingFoilRequest', pending);
    expect(await t.app.customer.exitCustomer()).toBe(left);
    expect(t.steps.at(-1)).toBe(last);
  });

  test('a day that is not closed comes next', async () => {
    const t = await inVisit({ HHEndOfDayPolicy: 1 });
    t.app.core.setSetting('DateIsChanged', 1);
    // The day is looked at after the visit has been closed and the events have been told, so the
    // answer is still true and the message comes last.
    expect(await t.app.customer.exitCustomer()).toBe(true);
    expect(t.steps.at(-1)).toBe('MustDoEODSynch');
    expect(t.app.tolka.MustEndJourney).toBe(1);
  });
});

describe('work that is due', () => {
  // Times are written as year to milliseconds without separators. This one is 09:00, half an hour
  // before the visit began, and the next is 10:00, within it.
  const earlier = '20260302090000000';
  const inThisVisit = '20260302100000000';
  const lastMonth = '20260210100000000';
  const customer = (changes: object) => ({ bfrdCustomer: [testCustomer(changes)] });
  const location = (changes: object) => ({ CustomerID: CUSTOMER, LocationTrackModeID: 2, ...changes });
  const noLocationSurvey = { LocationComprehensiveMarketSurveyFillingFrequency: 1 };
  const group = (MSGroupFillFrequency: number) => ({
    MSGroupID: 1,
    MSGroupDescLan1: 'Prices',
    MSGroupFillFrequency,
  });

  // Each row gives a name, the settings, the table rows and the expected refusal, where undefined
  // means that he may go. An invoice of 09:00 fails rule 3, which wants one in this visit, but
  // meets rule 4, which wants one on the day. A measured share of 0 counts as measured, unlike a
  // missing one. A fixture check of 10 February is due again in March, while a survey of frequency
  // 5 answered on that day is not.
  test.each([
    [
      'an invoice in each visit',
      { MustMakeInvoice: 3 },
      customer({ _LastInvoiceDate: earlier }),
      'MustMakeInvoice',
    ],
    ['done in this visit', { MustMakeInvoice: 3 }, customer({ _LastInvoiceDate: inThisVisit }), undefined],
    ['an invoice on the day', { MustMakeInvoice: 4 }, customer({ _LastInvoiceDate: earlier }), undefined],
    ['returns from invoices', { ReturnFromInvoiceRestriction: 5 }, {}, 'ReturnFromInvoiceRestriction'],
    ['any work at the shelves', { MustMakeMerchandisingActivity: 3 }, {}, 'MustMakeMerchandisingActivity'],
    [
      'one of it is enough',
      { MustMakeMerchandisingActivity: 3 },
      customer({ _LastPricingDate: inThisVisit }),
      undefined,
    ],
    ['fixtures, where there are none', { FixtureCheckFrequencyRestriction: 5 }, {}, undefined],
    [
      'fixtures each month',
      { FixtureCheckFrequencyRestriction: 5 },
      {
        ...customer({ LastFixtureCheck: lastMonth }),
        bfrdCustomerFixture: [{ CustomerID: CUSTOMER, ItemID: 1 }],
      },
      'MustMakeFixtureCheck',
    ],
    [
      'a share at each shared location',
      { ShareOfShelfFrequencyRestriction: 8, ...noLocationSurvey },
      { bfrdLocation: [location({ LocationSharingModeID: 2 })] },
      'ShareOfShelfFrequencyRestriction',
    ],
    [
      'all of them measured',
      { ShareOfShelfFrequencyRestriction: 8, ...noLocationSurvey },
      { bfrdLocation: [location({ LocationSharingModeID: 2, LocationSharingPercent: 0 })] },
      undefined,
    ],
    [
      'locations to be checked',
      { LocationTrackingScreenMode: 2, ...noLocationSurvey },
      { bfrdLocation: [location({ LocationTrackModeID: 1 })] },
      'MustTrackLocations',
    ],
    [
      'goods of competitors at each location',
      {},
      { bfrdLocation: [location({ LocationID: 1 })], bfrdLocationItem: [{ LocationID: 1, ItemID: 1 }] },
      'LocationComprehensiveMarketSurveyFillingFrequency',
    ],
    ['a location where no item belongs', {}, { bfrdLocation: [location({ LocationID: 1 })] }, undefined],
    ['a survey', {}, { bfrdMSGroup: [group(2)] }, 'MustFillSurveys'],
    [
      'a survey without a frequency that nobody has answered',
      {},
      { bfrdMSGroup: [group(1)] },
      'MustFillSurveys',
    ],
    [
      'a survey answered once',
      {},
      {
        bfrdMSGroup: [group(5)],
        bfrdMSCustomerLastFrequency: [{ MSGroupID: 1, CustomerID: CUSTOMER, LastFrequencyDate: lastMonth }],
      },
      undefined,
    ],
    ['being there to the end', { CustomerExitGpsMode: 2 }, {}, 'positionUnknown'],
  ])('%s', async (_, rules, rows, refusal) => {
    const t = await inVisit(rules, rows);
    expect(await t.app.customer.exitCustomer()).toBe(refusal ? undefined : true);
    // A refusal is the first step and leaves the visit open; otherwise the menu changes first,
    // with nothing told before it.
    expect(t.steps[0]).toBe(refusal ?? 'level 2');
    expect(t.app.core.getIntSetting('VisitCustomerID')).toBe(refusal ? CUSTOMER : 0);
  });

  test('an invoice of this visit counts although the clock has been set back since he came', async () => {
    const t = await inVisit({ MustMakeInvoice: 3 });
    // The invoice below bears 09:00, before the arrival at 09:30. In the table above the same time
    // is refused at 10:30; here it has to count, because the clock itself now stands before the
    // arrival.
    vi.setSystemTime(new Date(2026, 2, 2, 9, 0));
    expect(await t.app.customer.exitCustomer()).toBeUndefined();
    await t.app.data.transaction((tx) =>
      tx.updateData({
        bfrdCustomer: [{ pk: { CustomerID: CUSTOMER }, dt: { _LastInvoiceDate: '20260302090000000' } }],
      }),
    );
    expect(await t.app.customer.exitCustomer()).toBe(true);
  });
});

// The company's question ----------------------------------------------------------------------------------------------

/** At a customer who may be left once the company's question is answered. */
async function leaveWith(DisplayQuestionAtCustomerExit: number) {
  const t = await startTestApp({ user: 'sami', settings: { DisplayQuestionAtCustomerExit } });
  await t.visitCustomer();
  // Read before leaving, since closing the visit sets it to 0.
  const CustomerID = t.app.core.getIntSetting('VisitCustomerID');
  await t.run(() => t.app.customer.exitCustomer());

  // Expects the gallery to be open, so a test taps TakePicture once itself before the first call.
  // The newest picture is the last in the gallery.
  const takePicture = async (content: string) => {
    await t.tap('TakePicture');
    await t.takePicture(content);
    const gallery = t.app.core.getActiveModal() as GeneralGalleryController;
    return gallery.pictures.at(-1)!.PictureID;
  };
  const saved = () =>
    t.rows('SELECT PictureID, PictureActionID, LocationID, CustomerID FROM bfruPicturesData');
  return { t, CustomerID, takePicture, saved };
}

test('an answer that needs a picture is taken with one, which goes to the company', async () => {
  const { t, CustomerID, takePicture, saved } = await leaveWith(1);
  // In mode 1 the first answer needs a picture, and it is the one chosen at the start, so this tap
  // is refused. The next ok puts the message away.
  await t.tap('ok');
  expect(t.message()).toBe('ExitCustomerWithCamera');
  await t.tap('ok');

  await t.tap('TakePicture');
  const dropped = await takePicture('a thumb');
  const PictureID = await takePicture('the shelf');
  // Marks by position: 0 is the picture taken first, the thumb.
  for (const key of ['0_mark', 'delete', 'yes']) await t.tap(key);
  await t.tap('Back');
  await t.tap('ok');
  expect(t.app.menu.menuLevel).toBe(2);
  expect(await saved()).toEqual([{ PictureID, PictureActionID: 7, LocationID: 0, CustomerID }]);
  expect(await t.app.platform.storage.files.read(`images/${PictureID}`)).toEqual(
    new TextEncoder().encode('the shelf at 50'),
  );
  const { images } = t.app.core;
  expect([PictureID, dropped].map((id) => images.getImageStatus(id))).toEqual([TO_UPLOAD, TO_DELETE]);
});

test.each([
  [1, undefined],
  [2, undefined],
  [3, 'ExitCustomerWithCamera'],
])('the second answer, where the company asks in its way %i', async (mode, refusal) => {
  const { t, saved } = await leaveWith(mode);
  await t.tap('button2');
  await t.tap('ok');
  // Level 2 is the road and 3 the open visit. Mode 1 asks for a picture with the first answer
  // alone, so the second fails in mode 3 only.
  expect([t.message(), t.app.menu.menuLevel]).toEqual([refusal, refusal ? 3 : 2]);
  expect(await saved()).toEqual([]);
});

test('who stays after all has taken his pictures for nothing', async () => {
  const { t, takePicture, saved } = await leaveWith(3);
  await t.tap('TakePicture');
  const picture = await takePicture('the shelf');
  await t.tap('backButton');
  // Cancelling gives no list of pictures, so closeVisit is not reached; the picture is marked for
  // deletion instead of being saved.
  await t.tap('cancel');
  expect([t.app.menu.menuLevel, await saved()]).toEqual([3, []]);
  expect(t.app.core.images.getImageStatus(picture)).toBe(TO_DELETE);
});
