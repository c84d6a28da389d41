import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';

const open = async () => {
  const t = await startTestApp({ user: 'sami' });
  return { t, core: t.app.core };
};

/** What a promise has answered so far. */
function watch(work: Promise<unknown>): { answer: unknown } {
  const seen: { answer: unknown } = { answer: 'waiting' };
  void work.then((answer) => {
    seen.answer = answer;
  });
  return seen;
}

test.each([
  { options: {}, tap: 'yes', answer: true },
  { options: {}, tap: 'no', answer: false },
  { options: { dataSync: true, yes: false }, tap: 'dataSync', answer: true },
])('a question with $options: "$tap" means $answer', async ({ options, tap, answer }) => {
  const { t, core } = await open();
  const asked = watch(core.showConfirmMessage('ExitCustomer', [], options));
  await t.wait(0);
  await t.tap(tap);
  expect(asked.answer).toBe(answer);
});

test('what the company service writes itself is shown as it is', async () => {
  const { t, core } = await open();
  void core.showMessage('Customer {0} is blocked.\nCall the office.', ['Corner Market']);
  await t.wait(0);
  expect(t.shown()).toBe('Customer Corner Market is blocked. Call the office. OK');
});

test('no notice is lost under another one, and none is said twice', async () => {
  const { t, core } = await open();
  const notices = ['CheckData', 'InvalidUser', 'CheckData'].map((key) => watch(core.showMessage(key)));
  await t.wait(0);
  expect(t.message()).toBe('InvalidUser');
  await t.tap('ok');
  expect(notices.map(({ answer }) => answer)).toEqual(['waiting', undefined, 'waiting']);
  expect(t.message()).toBe('CheckData');
  await t.tap('ok');
  expect(notices.map(({ answer }) => answer)).toEqual([undefined, undefined, undefined]);
  expect(core.modalPanels).toEqual([]);
});

test('work that asks something lies below its question, and covers the app again afterwards', async () => {
  const { t, core } = await open();
  let end!: () => void;
  const work = core.busy('Connecting', async () => {
    await core.showConfirmMessage('ExitCustomer');
    await core.busy(
      'synchronization',
      () =>
        new Promise<void>((resolve) => {
          end = resolve;
        }),
    );
    throw new Error('cut off');
  });
  const failed = expect(work).rejects.toThrow('cut off');
  await t.wait(0);
  expect([t.message(), core.messages.mask]).toEqual(['ExitCustomer', undefined]);
  await t.tap('yes');
  expect(t.shown()).toContain(core.getText('synchronization'));
  end();
  await failed;
  await t.wait(0);
  expect(core.messages.mask).toBeUndefined();
  expect(t.shown()).toContain('Sami Haddad');
});

test('a mask that belongs to no work goes with the next notice', async () => {
  const { t, core } = await open();
  core.setMask(true, 'Connecting');
  core.setMask(true, 'Logout');
  await t.wait(0);
  expect(t.shown()).toBe(core.getText('Logout'));
  void core.showMessage('CheckData');
  await t.wait(0);
  await t.tap('ok');
  expect(t.shown()).toContain('Sami Haddad');
});

test('Escape declines a question, and closes what a tap beside it would close', async () => {
  const { t, core } = await open();
  const pressEscape = async () => {
    const target = document.querySelector('.layer:last-child')!;
    target.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
    await t.wait(0);
  };
  const rows = [{ id: 1, name: 'One' }];
  const asked = watch(core.showConfirmMessage('ExitCustomer'));
  await t.wait(0);
  await pressEscape();
  expect(asked.answer).toBe(false);
  const picked = watch(core.showMenuList({ rows, valueField: 'id', displayField: 'name' }));
  await t.wait(0);
  await pressEscape();
  expect([picked.answer, core.modalPanels]).toEqual([undefined, []]);
});
