/*
 * Plays the salesman at a started test app: taps, types and scans in the form for new and known
 * customers, then compares messages, open panels and database rows. A test starts an app of its
 * own through startOnRoad, which puts settings, position and company rules in place before the
 * journey begins, because the form reads them when it opens. New customers go through openForm; a
 * correction needs a visit first, or a CustomerID, since the form otherwise takes the visited
 * customer. Downloads and restarts in between show what outlasts new data or a killed app.
 */
import { describe, expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import type { Customer } from '../../data/tables/customers.ts';
import type { CustomerNewController } from './CustomerNewController.ts';
import { FORM_PAGES } from './customerFields.ts';

const SHOP = { latitude: 24.7454, longitude: 46.6417 };
/**
 * The editMode that takes a field off the form. A page that has lost all its fields is passed over
 * when the form opens.
 */
const HIDDEN = 4;

interface Options {
  settings?: Record<string, number>;
  /** In place of the company's rules for new customers. */
  rules?: object;
  /** Nothing where the device does not know where it is. */
  readPosition?: () => Promise<typeof SHOP | undefined>;
}

async function startOnRoad({ settings = {}, rules, readPosition = async () => SHOP }: Options = {}) {
  const t = await startTestApp({
    user: 'sami',
    settings,
    device: { isLocationOn: async () => true, readPosition },
  });
  // An empty object counts as rules too and is written, which is how a test gets a form whose
  // company demands nothing. Only when left out do the rules of the test data stay.
  if (rules) {
    await t.app.data.transaction((tx) =>
      tx.updateData({ bfrdSmartKpi: [{ pk: { SmartKpiID: 35 }, dt: { ParamJson: JSON.stringify(rules) } }] }),
    );
    // The row was changed directly in the database, so master data is read again before a form
    // asks for its rules.
    await t.app.sync.readMasterData();
  }
  await t.startJourney();
  return t;
}

/**
 * Looks up the active panel at each call. After a restart the controller is a new one, so a form
 * held from before must not be used any more. The cast checks nothing: on the home screen this
 * gives the home panel.
 */
const formOf = (t: TestApp) => t.app.core.activePanel as CustomerNewController;

async function openForm(options?: Options) {
  const t = await startOnRoad(options);
  await t.open('tolka-customernew');
  return { t, form: formOf(t) };
}

/**
 * Fills exactly the three fields that the test data's rules demand. The mobile is typed in Arabic
 * digits on purpose: onLabelChange turns them into plain ones, so '٠٥٥٥ 123' is saved as '0555
 * 123'.
 */
async function fillIn(t: TestApp) {
  await t.type('CustomerDescLan1', 'Lucky Corner');
  await t.type('CustomerDescLan2', 'ركن الحظ');
  await t.type('CustomerMobile1', '٠٥٥٥ 123');
}

const customers = (t: TestApp) =>
  t.rows<Customer>("SELECT * FROM bfrdCustomer WHERE CustomerDescLan1 = 'Lucky Corner'");

test('a customer is added in his shop, visited at once, and there after every download', async () => {
  const { t, form } = await openForm();
  expect(t.shown()).toContain('Missing: Name, Name in Arabic, Mobile');
  // With a text field missing, the key only puts the cursor there: no message appears and the form
  // stays.
  await t.tap('ok');
  expect([form.isNewCustomer, t.message()]).toEqual([true, undefined]);
  await fillIn(t);
  await t.tap('more');
  // The scan loses its configured prefix in readBarcode, so 'C123' is saved as '123'.
  await t.scan('C123');
  await t.tap('RouteID');
  await t.pick('Route');
  await t.tap('ok');

  const [customer] = await customers(t);
  const { CustomerID } = customer!;
  expect(customer).toMatchObject({
    CustomerMobile1: '0555 123',
    CustomerBarcode: '123',
    Latitude: SHOP.latitude,
    IsConfirmed: 0,
  });
  expect(await t.app.sync.waitingWork()).toMatchObject({ documents: 1 });
  expect(t.app.core.getIntSetting('VisitCustomerID')).toBe(CustomerID);
  // The form has removed itself once the visit began, so only the home panel is left.
  expect(t.app.core.panels.map(({ panelCode }) => panelCode)).toEqual(['tolka-home']);
  expect(
    await t.rows('SELECT HHLogCustomIntField1 AS kind FROM bfruHHUserLog WHERE HHActionID = 13'),
  ).toEqual([{ kind: 2 }]);
  const planned = () => t.rows('SELECT * FROM bfrdRoute WHERE CustomerID = ?', CustomerID);
  const [plan] = await planned();
  expect([customer!.InTodayRoute, plan]).toMatchObject([1, { CustomerSequence: 0, RouteDate: 20260302 }]);
  // The prepared record is used up; if it stayed, a second customer could be filled into the same
  // one.
  expect(await t.rows('SELECT Id FROM bfrdCustomerNew WHERE CustomerID = ?', CustomerID)).toEqual([]);

  // The company has not heard of him yet, and offers his record once more. He stays on the route that he was put on.
  await t.run(() => t.app.sync.download());
  const { CustomerNumber } = customer!;
  expect(await customers(t)).toMatchObject([{ CustomerID, CustomerNumber, InTodayRoute: 1 }]);
  // The route row may be written anew by the download, so its Id is free to differ while all else
  // must match the earlier plan.
  expect(await planned()).toEqual([{ ...plan, Id: expect.anything() }]);
  expect(await t.rows('SELECT Id FROM bfrdCustomerNew WHERE CustomerID = ?', CustomerID)).toEqual([]);

  await t.run(() => t.app.sync.fullSync({}));
  expect(await customers(t)).toMatchObject([{ CustomerID, IsConfirmed: 1, IsVisited: 1 }]);
});

test('whom an earlier owner of the device has added is no customer of the next one', async () => {
  const { t } = await openForm();
  await fillIn(t);
  await t.tap('ok');
  // Hands the added record to another owner. The download then no longer counts it among the
  // user's customers, and the row in bfrdCustomer goes as well.
  await t.rows('UPDATE bfruCustomerNew SET _OwnerID = 999');
  await t.run(() => t.app.sync.download());
  expect(await customers(t)).toEqual([]);
});

test('what was typed outlasts a download that has given the prepared record to somebody else', async () => {
  const { t, form } = await openForm();
  await fillIn(t);
  // Read before the sync, because the form is then built anew and its values belong to another
  // prepared record.
  const { ClassID, CustomerID } = form.customerData;
  t.company.change((data) => {
    const prepared = data.get('bfrdCustomerNew') as Customer[];
    data.set(
      'bfrdCustomerNew',
      prepared.filter((one) => one.CustomerID !== CustomerID),
    );
  });
  await t.run(() => t.app.sync.fullSync());
  await t.tap('ok');
  const [customer] = await customers(t);
  expect(customer).toMatchObject({ ClassID, CustomerMobile1: '0555 123' });
  // The old record is gone, so the form went on with another one of the same class and laid the
  // typed values over it.
  expect(customer!.CustomerID).not.toBe(CustomerID);
});

test('he is saved even when no visit can begin', async () => {
  const { t } = await openForm({ settings: { HHEndOfDayPolicy: 1 } });
  await fillIn(t);
  t.app.core.setSetting('DateIsChanged', 1);
  await t.tap('ok');
  // The row is there while the message is still open: saving comes first, and the check whether he
  // may work only decides about the visit.
  expect([t.message(), await customers(t)]).toEqual(['MustDoEODSynch', [expect.anything()]]);
  await t.tap('ok');
  expect(t.app.core.panels).toHaveLength(1);
});

test('without a fix the position is chosen on the map, where it is needed', async () => {
  const { t, form } = await openForm({ readPosition: async () => undefined });
  // The map may begin at this position, but as it is not live it is not taken as the customer's
  // place.
  t.app.device.lastPosition = { latitude: 24.6, longitude: 46.7, LivePosition: false }; // of this morning
  await fillIn(t);
  // The first round opens the map and so creates a choice that nobody has made. The second shows
  // that this still counts as missing, and that a repeated tap does not save the map's starting
  // point.
  for (let round = 0; round < 2; round++) {
    await t.tap('ok');
    expect([t.message(), form.FilterID]).toEqual(['MustChangeGPSCoordinates', 'Map']);
    await t.tap('ok');
  }
  await t.run(() => form.choice!.moved(SHOP));
  await t.tap('ok');
  expect(await customers(t)).toMatchObject([{ Latitude: SHOP.latitude }]);
});

test('each class has records of its own, and what was typed goes over', async () => {
  const { t, form } = await openForm();
  // A copy is needed: taking another class's record writes into the same values object, and the
  // comparison below would otherwise hold it against itself.
  const before = { ...form.customerData };
  await fillIn(t);
  await t.tap('more');
  await t.tap('ClassID');
  await t.pick('Supermarkets');
  const { ClassID, CustomerDescLan1, CustomerID } = form.customerData;
  expect([ClassID !== before.ClassID, CustomerID !== before.CustomerID, CustomerDescLan1]).toEqual([
    true,
    true,
    'Lucky Corner',
  ]);
});

test('a prepared record does not say in which country the customer is', async () => {
  const t = await startOnRoad();
  // Gives the prepared records a country before the form reads them, so that null below can only
  // come from the form clearing it.
  await t.run(() =>
    t.app.data.transaction((tx) => tx.executeSql('UPDATE bfrdCustomerNew SET CountryID = 1')),
  );
  await t.open('tolka-customernew');
  expect(formOf(t).customerData.CountryID).toBeNull();
});

test('the area is chosen from a tree; leaving the form asks', async () => {
  const { t, form } = await openForm();
  await t.tap('GeoID');
  expect(t.shown()).toContain('Saudi Arabia > Riyadh > Central Riyadh > Al Olaya');
  await t.tap('titlebarSearch');
  await t.type('searchField', 'nakheel');
  await t.tap('area', 'An Nakheel');
  await t.tap('Confirm');
  // Confirm writes the chosen area into the record and closes the page, which leads back to the
  // form.
  expect([form.customerData.GeoID, form.page?.name]).toEqual([14, 'form']);
  await t.tap('backButton');
  expect(t.message()).toBe('cancelInvoice');
  await t.tap('yes');
  expect(t.app.core.panels).toHaveLength(1);
});

describe('the company decides', () => {
  // Builds rules that hide every column of the given pages. NAMES stands further down but is read
  // only when this is called, so calls must stay below it.
  const hidden = (...pages: (typeof FORM_PAGES)[number][]) => ({
    CustomerColumns: pages.flatMap((page) =>
      NAMES[page].map((fieldName) => ({ fieldName, editMode: HIDDEN })),
    ),
  });
  // biome-ignore format: as the rules name them
  const NAMES = {
    General: [
      'ClassID', 'CustomerBarcode', 'GeoID', 'CustomerAddress', 'RouteID', 'CustomerDescLan1', 'CustomerDescLan2',
      'CustomerDescLan3', 'CustomerDescLan4', 'CustomerVatNumber', 'CommercialRegistrationNumber',
      'OtherRegistrationNumber', 'CustomerContactPerson1', 'CustomerTel1', 'CustomerMobile1', 'CountryID', 'City',
      'State', 'District', 'Street', 'Street2', 'BuildingNumber', 'PostalCode', 'AdditionalNumber',
      'IdentificationSchemaID', 'IdentificationValue',
    ],
    Financial: [
      'PaymentMethodID', 'PaymentTermID', 'CustomerCreditLimit', 'CustomerCheckLimit', 'CustomerCheckPeriod',
      'CustomerMinCheck', 'CustomerMaxCheck', 'Tax1Applicable', 'Tax2Applicable', 'Tax3Applicable',
    ],
    Extra: [
      'HCategoryID', 'Category1ID', 'Category2ID', 'Category3ID', 'Category4ID', 'Category5ID',
      'CustomerContactPerson2', 'CustomerTel2', 'CustomerMobile2', 'CustomerFax', 'CustomerPOBox', 'CustomerWebSite',
      'CustomerEmail', 'CustomerCustomField1', 'CustomerNote', 'CustomerImportanDate',
    ],
    Restraction: [
      'RestrictionsSales', 'RestrictionsReturns', 'RestrictionCollection', 'RestrictionOrderTaking',
      'RestrictionOrderDelivery', 'RestrictionDistribution', 'RestrictionShelving', 'RestrictionPricing',
      'RestrictionFixtureCheck', 'RestrictionReport',
    ],
  };

  // The form begins with the first page in FORM_PAGES that still has a field. With General hidden
  // that is Financial; with all pages hidden none is found, and the map is taken.
  test.each([
    ['General', hidden('Restraction')],
    ['Financial', hidden('General')],
    ['Restraction', hidden('General', 'Financial', 'Extra')],
    ['Map', hidden(...FORM_PAGES)],
  ])('that the form begins with %s', async (page, rules) => {
    const { form } = await openForm({ rules });
    expect(form.FilterID).toBe(page);
  });

  test('what must be there', async () => {
    // Each value is one that demands something: 1 the VAT number, 5 the other registration number,
    // 7 the position.
    const settings = {
      CustomerVatNumberMode: 1,
      OtherRegistrationNumberMode: 5,
      ChangeCustomerGpsLocation: 7,
    };
    // The mode comes as text here and must work like a number: '2' makes the city a field that
    // must be filled in.
    const rules = { CustomerColumns: [{ fieldName: 'City', editMode: '2', caption1: 'Town' }] };
    const { t, form } = await openForm({ settings, rules });
    expect(form.missingOn('General').map(({ name }) => name)).toEqual([
      'City',
      'CustomerVatNumber',
      'OtherRegistrationNumber',
    ]);
    expect([form.gPSLocationMandatory, t.shown()]).toEqual([true, expect.stringContaining('Town')]);

    // The same settings demand nothing without company rules, neither fields nor position.
    const free = await openForm({ settings, rules: {} });
    expect([free.form.missingOn('General'), free.form.gPSLocationMandatory]).toEqual([[], false]);
  });

  test('whether the position may be moved', async () => {
    const rules = { CustomerColumns: [{ fieldName: 'GPSLocation', editMode: 1 }] };
    const { t, form } = await openForm({
      rules,
      settings: { ChangeCustomerGpsLocation: 7 },
      // Without a position the place really is empty, so isPlaceMissing is false only because a
      // locked position is not demanded, even with setting 7.
      readPosition: async () => undefined,
    });
    await t.tap('Map');
    expect([form.choice, form.isPlaceMissing]).toEqual([undefined, false]);
    expect(document.querySelector('[key="current"], [key="edit"]')).toBeNull();
  });

  test('how many customers can be added', async () => {
    const t = await startOnRoad();
    await t.app.data.transaction((tx) => tx.deleteData({ bfrdCustomerNew: {} }));
    await t.open('tolka-customernew');
    expect([t.message(), t.app.core.panels.length]).toEqual(['noNewCustomer', 1]);
  });
});

describe('the record of a known customer', () => {
  // Saving a record logs 330, and 331 comes on top when the position was changed. Two saves, the
  // second with a move, thus give 330, 330, 331.
  const logged = async (t: TestApp) =>
    (await t.rows('SELECT HHActionID FROM bfruHHUserLog WHERE HHActionID IN (330, 331)')).map(
      ({ HHActionID }) => HHActionID,
    );

  test('is corrected, and his position with it', async () => {
    const t = await startOnRoad();
    await t.visitCustomer();
    await t.open('tolka-customeredit');
    const form = formOf(t);
    await t.type('CustomerMobile1', '0500');
    await t.tap('ok');
    expect(await logged(t)).toEqual([330]);

    await t.tap('Map');
    await t.tap('edit');
    await t.wait(1000);
    await t.run(() => form.choice!.moved(SHOP));
    await t.tap('ok');
    expect(await logged(t)).toEqual([330, 330, 331]);
    const { CustomerID } = form.customerData;
    // One row in each table, although the record was saved twice.
    for (const table of ['bfrdCustomer', 'bfruCustomerNew', 'bfruCustomerlocation']) {
      const rows = await t.rows(`SELECT Latitude FROM ${table} WHERE CustomerID = ?`, CustomerID);
      expect([table, rows]).toEqual([table, [{ Latitude: SHOP.latitude }]]);
    }
    await t.tap('backButton');
    expect(t.app.core.panels).toHaveLength(1);
  });

  test('keeps what the company has changed of it while it was open', async () => {
    const t = await startOnRoad();
    await t.visitCustomer();
    await t.open('tolka-customeredit');
    await t.type('CustomerMobile1', '0500');
    const { CustomerID } = formOf(t).customerData;
    t.company.change((data) => {
      // Changes another column than the typed one. Only what differs from the opened record is
      // laid over the new one, so both changes must reach the upload.
      for (const one of data.get('bfrdCustomer') as Customer[])
        if (one.CustomerID === CustomerID) one.CustomerTel1 = '011 222';
    });
    await t.run(() => t.app.sync.fullSync());
    await t.tap('ok');
    const told = { CustomerMobile1: '0500', CustomerTel1: '011 222' };
    expect(await t.rows('SELECT * FROM bfruCustomerNew')).toMatchObject([told]);
  });

  test('takes what a supervisor allows for one correction, not for the next', async () => {
    const t = await startOnRoad({ settings: { ChangeCustomerGpsLocation: 4 } });
    await t.visitCustomer();
    await t.open('tolka-customeredit');
    // Moves by a different distance each time, so that the second correction is a real change.
    const move = async (by: number) => {
      await t.tap('Map');
      await t.tap('edit');
      await t.approve('CHNGCUSCOORD');
      await t.run(() => formOf(t).choice!.moved({ ...SHOP, latitude: SHOP.latitude + by }));
      await t.tap('ok');
    };
    const allowed = async () => (await t.rows('SELECT Id FROM bfruACReason')).length;
    await move(0);
    const once = await allowed();
    expect(once).toBeGreaterThan(0);
    // A save without a move in between: the approval was dropped after the first save and must not
    // be noted again.
    await t.tap('General');
    await t.type('CustomerMobile1', '0500');
    await t.tap('ok');
    expect(await allowed()).toBe(once);
    await move(0.01);
    expect(await allowed()).toBe(2 * once);
  });

  test('must be there', async () => {
    const t = await startOnRoad();
    await t.open('tolka-customeredit', { CustomerID: 99_999 });
    expect(t.message()).toBe('ErrorInCustomerDefinition');
  });

  test('refuses what does not fit its column', async () => {
    const t = await startOnRoad();
    await t.visitCustomer();
    await t.open('tolka-customeredit');
    await t.tap('Financial');
    // Goes past onLabelChange, which would have marked the form as changed, so the flag is set by
    // hand.
    await t.run(() => formOf(t).form.onChange({ key: 'CustomerMinCheck', value: 'much' }));
    formOf(t).isChanged = true;
    await t.run(() => formOf(t).confirmCustomerNew());
    expect([t.message(), await t.rows('SELECT Id FROM bfruCustomerNew')]).toEqual(['CheckData', []]);
  });
});

test('who visits a customer without a position may note it there', async () => {
  const t = await startOnRoad();
  const [customer] = await t.rows<Customer>('SELECT * FROM bfrdCustomer WHERE Latitude IS NULL');
  await t.run(() => t.app.customer.visitCustomer(customer!));
  expect(t.message()).toBe('noteCustomerPosition');
  await t.tap('yes');
  const { CustomerID } = customer!;
  expect(await t.rows('SELECT Latitude FROM bfrdCustomer WHERE CustomerID = ?', CustomerID)).toEqual([
    { Latitude: SHOP.latitude },
  ]);
  expect(await t.rows('SELECT CustomerID, CustomerTel2 FROM bfruCustomerNew')).toEqual([
    { CustomerID, CustomerTel2: '' },
  ]);
});

test('a customer who is being added outlives a killed app, with the place of his shop, and is added once', async () => {
  const { t } = await openForm();
  await fillIn(t);
  await t.restart();
  await t.signIn('sami');
  expect(formOf(t).customerData).toMatchObject({
    CustomerDescLan1: 'Lucky Corner',
    CustomerMobile1: '0555 123',
  });
  expect(formOf(t).place).toEqual(SHOP);
  // Keeps the form open after saving, as if the app were killed between the two. The restart must
  // not bring it back, or the customer could be added twice.
  t.app.core.removePanel = async () => {};
  await t.tap('ok');
  await t.restart();
  await t.signIn('sami');
  expect(t.app.core.panels.map(({ type }) => type)).not.toContain('customernew');
  expect(await customers(t)).toHaveLength(1);
});

test('an empty form that came back after a killed app is left without a question', async () => {
  const { t } = await openForm();
  await t.restart();
  await t.signIn('sami');
  expect(formOf(t).isNewCustomer).toBe(true);
  // The position found on opening is not something the user entered, so leaving asks nothing.
  await t.tap('backButton');
  expect([t.message(), formOf(t).type]).toEqual([undefined, 'home']);
});

test('a place that is found after all was typed outlives a killed app, also where it is not found again', async () => {
  let read: Options['readPosition'] = async () => SHOP;
  const t = await startOnRoad({ readPosition: () => read!() });
  await t.wait(60_000);
  // The position now takes 20 seconds, so everything is typed before it arrives. It must be kept
  // at that moment, since no further typing would do it.
  read = () => new Promise((resolve) => setTimeout(() => resolve(SHOP), 20_000));
  await t.open('tolka-customernew');
  await fillIn(t);
  expect(formOf(t).place).toBeUndefined();
  await t.wait(20_000);
  expect(formOf(t).place).toEqual(SHOP);
  // The device finds nothing from here on, so the place after the restart can only be the kept
  // one.
  read = async () => undefined;
  await t.wait(60_000);
  await t.restart();
  await t.signIn('sami');
  expect(formOf(t).place).toEqual(SHOP);
});

test('what was corrected of a known customer is there again after a killed app, until it is saved', async () => {
  const t = await startOnRoad();
  await t.visitCustomer();
  await t.open('tolka-customeredit');
  await t.type('CustomerMobile1', '0555 777');
  const typed = () => formOf(t).customerData.CustomerMobile1;
  await t.restart();
  await t.signIn('sami');
  expect(typed()).toBe('0555 777');
  await t.tap('ok');
  await t.restart();
  await t.signIn('sami');
  // A known customer's form stays open after saving and so returns, but without unsaved input.
  expect(t.app.core.panels.map(({ type }) => type)).toContain('customeredit');
  // Nothing is left to be lost.
  await t.tap('backButton');
  expect(t.message()).toBeUndefined();
});
