/*
 * Drives the card machine screen through a started test app: each test taps and types by key, then
 * checks the question on screen, the device's tables or what reached the company. Saved machines
 * are looked for in two tables, since the screen lists bfrdSpanMachine while saving writes
 * bfruSpanMachine. Every test opens an app of its own, so no machine saved in one is met in
 * another.
 */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp, type TestAppOptions } from '../../../tests/app.ts';

async function open(settings: TestAppOptions['settings'] = {}) {
  const t = await startTestApp({ user: 'carla', settings });
  await t.open('sales-spanmachinemanagementDesktop');
  return t;
}
/**
 * The taps are awaited one by one, because a key such as 'yes' exists only once the tap before it
 * has brought up its question.
 */
const tapAll = async (t: TestApp, ...keys: string[]) => {
  for (const key of keys) await t.tap(key);
};
const fillIn = async (t: TestApp, values: Record<string, string>) => {
  for (const [key, value] of Object.entries(values)) await t.type(key, value);
};
/**
 * Gives every default there is, so comparing with a list of one also proves that no second default
 * is left.
 */
const defaults = (t: TestApp) =>
  t.rows('SELECT SpanMachineDescription AS name FROM bfrdSpanMachine WHERE SpanMachineIsDefault = 1');

test('a new machine becomes the default in place of the old one, here and at the company', async () => {
  const t = await open();
  await t.tap('addNew');
  await fillIn(t, { Description: 'Till 3', IPAddress: '10.0.0.7', Port: '5000' });
  await tapAll(t, 'check', 'Save', 'yes');
  expect(t.message()).toBe('changeDefaultMachine');
  await t.tap('yes');
  expect(await defaults(t)).toEqual([{ name: 'Till 3' }]);

  // It is saved once more, before the company has heard of it.
  await t.tap('machine', 'Till 3');
  await t.type('Model', 'P400');
  await tapAll(t, 'Save', 'yes');
  await t.run(() => t.app.sync.fullSync());
  expect(await defaults(t)).toEqual([{ name: 'Till 3' }]);
  // Counter 1 goes up too, because losing the default changed its record. Till 3 was saved twice
  // but appears once, with the model of the later save.
  expect(await t.company.uploaded('bfruSpanMachine')).toMatchObject([
    { SpanMachineDescription: 'Counter 1', SpanMachineIsDefault: 0 },
    { SpanMachineDescription: 'Till 3', SpanMachineDeviceModel: 'P400', SpanMachineIsDefault: 1 },
  ]);
});

test('the first machine is the default, and stays it', async () => {
  const t = await open();
  await t.app.data.transaction((tx) => tx.executeSql('DELETE FROM bfrdSpanMachine'));
  // The rows were deleted behind the screen's back. Without reading them anew, the store would
  // still count the old machines and the new one would not start as the default.
  await t.run(() => (t.app.core.activePanel as unknown as { reloadScreen(): Promise<void> }).reloadScreen());
  await t.tap('addNew');
  expect(t.keyed.some((one) => one.getAttribute('key') === 'check')).toBe(false);
  await fillIn(t, { Description: 'Till', IPAddress: '10.0.0.7', Port: '5000' });
  await tapAll(t, 'Save', 'yes');
  expect(await defaults(t)).toEqual([{ name: 'Till' }]);
});

// The first two leave a needed field empty. The others are filled in but refused: port 0 is not
// above zero, 5000000 has seven characters where six are allowed, and the address has sixteen
// where fifteen are.
test.each([
  [{ Description: '' }, 'missingFieldsError'],
  [{ Port: '' }, 'missingFieldsError'],
  [{ Port: '0' }, 'incorrectDetailsError'],
  [{ Port: '5000000' }, 'incorrectDetailsError'],
  [{ IPAddress: '192.168.100.1000' }, 'incorrectDetailsError'],
])('a machine with %o is not saved', async (wrong, message) => {
  const t = await open();
  await t.tap('machine', 'Counter 2');
  await fillIn(t, wrong as Record<string, string>);
  await t.tap('Save');
  expect(t.message()).toBe(message);
});

test('a machine that is reached in another way begins anew, unless the change is dropped', async () => {
  const t = await open();
  await t.tap('machine', 'Old machine');
  await t.tap('ipAddress');
  // Changing the way of connection emptied the parameters, so the address is missing now.
  await t.tap('Save');
  expect(t.message()).toBe('missingFieldsError');
  await tapAll(t, 'ok', 'Cancel');
  expect(t.message()).toBe('discardChangesMessage');
  await t.tap('yes');
  await t.tap('machine', 'Old machine');
  // Saving without touching the connection shows what the dropped change left behind: still mode
  // 2, with the old rate.
  await tapAll(t, 'active', 'Save', 'yes');
  const [machine] = await t.rows('SELECT * FROM bfruSpanMachine');
  expect(machine).toMatchObject({ SpanMachineIsActive: 1, SpanMachineConnectionModeID: 2 });
  expect(JSON.parse(String(machine!.SpanMachineConnectionModeParamJsonValue))).toMatchObject({
    Rate: '9600',
  });
});

test('where a supervisor has to allow it, she is asked once for a new machine, and again for a later change', async () => {
  const t = await open({ SpanMachineManagementMode: 2 });
  await t.tap('addNew');
  // Asked on adding, before anything is typed. The save that follows asks for nothing more,
  // whereas the edit below is approved after its own save key.
  await t.approve('ADDANDEDITSPAN');
  await fillIn(t, { Description: 'Till 3', IPAddress: '10.0.0.7', Port: '5000' });
  await tapAll(t, 'Save', 'yes');
  await t.tap('machine', 'Till 3');
  await t.type('Port', '5001');
  await tapAll(t, 'Save', 'yes');
  await t.approve('ADDANDEDITSPAN');
  expect(await t.rows('SELECT COUNT(DISTINCT ACReasonNumber) AS given FROM bfruACReason')).toEqual([
    { given: 2 },
  ]);
  expect(t.shown()).toContain('5001');
});
