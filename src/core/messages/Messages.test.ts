/*
 * Checks how notices, questions, lists and the busy mask behave in a running test app, seen
 * through what the user reads and taps. Calls that wait for the user go through `t.run`, which
 * hands back a record whose `isDone` and `answer` are read after the taps; awaiting the message
 * itself would block the test. Most cases end by looking at the open dialogs or at the mask, since
 * a leftover of either would keep the user from the app.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { Random } from '../../../tests/faults/random.ts';
import { messages } from '../../base/translations.ts';
import { showStep } from '../../data/outcomes.ts';

const open = async () => {
  const t = await startTestApp({ user: 'sami' });
  return { t, core: t.app.core };
};

// Any key but "no" counts as consent. The third case removes "yes" and offers `dataSync`, whose
// answer still becomes true.
test.each([
  { options: {}, tap: 'yes', answer: true },
  { options: {}, tap: 'no', answer: false },
  { options: { dataSync: true, yes: false }, tap: 'dataSync', answer: true },
])('a question with $options: "$tap" means $answer', async ({ options, tap, answer }) => {
  const { t, core } = await open();
  const asked = await t.run(() => core.showConfirmMessage('ExitCustomer', [], options));
  await t.tap(tap);
  expect(asked.answer).toBe(answer);
});

// The text is no registered key, so it serves as its own wording: {0} is filled in, and the line
// break shows up as a space in `t.shown()`.
test('what the company service writes itself is shown as it is', async () => {
  const { t, core } = await open();
  await t.run(() => core.showMessage('Customer {0} is blocked.\nCall the office.', ['Corner Market']));
  expect(t.shown()).toBe('Customer Corner Market is blocked. Call the office. OK');
});

test('a <br> from the company breaks the line, and all else is text', async () => {
  const { t, core } = await open();
  // The text breaks after "Tea", so `.lines` holds only what follows. The <b> must come out as
  // visible characters, never as markup.
  await t.run(() => core.showMessage('{0} is not for sale', ['Tea<br>Coffee <b>strong</b>']));
  const more = () => document.querySelector('.sheet .lines')!.textContent;
  expect(more()).toBe('Coffee <b>strong</b> is not for sale');
  await t.tap('ok');

  // What is listed is not lost when the message explains itself as well.
  messages({
    NotSold: ['Not for sale: {0}', '', ''],
    'NotSold.more': ['Ask for {1}.', '', ''],
  });
  // The first parameter starts with a break, so the headline keeps only the message's own words.
  // Tea and Coffee go below it, followed by the `.more` text with its own break.
  await t.run(() => core.showMessage('NotSold', ['<br>Tea<br>Coffee', 'milk<br>or water']));
  expect(more()).toBe('Tea\nCoffee\nAsk for milk\nor water.');
});

test('no notice is lost under another one, and none is said twice', async () => {
  const { t, core } = await open();
  const notices = await Promise.all(
    ['CheckData', 'InvalidUser', 'CheckData'].map((key) => t.run(() => core.showMessage(key))),
  );
  expect(t.message()).toBe('InvalidUser');
  await t.tap('ok');
  // The first and third calls have the same key and parameters, so they share one box and one
  // promise. Two taps therefore settle three calls.
  expect(notices.map(({ isDone }) => isDone)).toEqual([false, true, false]);
  expect(t.message()).toBe('CheckData');
  await t.tap('ok');
  expect(notices.map(({ isDone }) => isDone)).toEqual([true, true, true]);
  expect(core.modalPanels).toEqual([]);
});

test('what was done is told in a line that nobody has to close', async () => {
  const { t, core } = await open();
  const line = () => document.querySelector('[role=status].told')!.textContent.trim();
  const before = t.shown();
  await t.run(() => core.tell('documentSaved', ['INV00007', 'Cash invoice', '5.00 SAR']));
  // `t.shown()` has to equal `before`: the told line opens no dialog and leaves the rest of the
  // screen alone.
  expect([line(), t.shown(), core.modalPanels]).toEqual([
    'Saved: INV00007Cash invoice · 5.00 SAR',
    before,
    [],
  ]);
  // A second `tell` replaces the first line instead of adding to it, and the next tap empties it.
  await t.run(() => core.tell('documentSaved', ['INV00008', 'Cash invoice', '7.00 SAR']));
  expect(line()).toBe('Saved: INV00008Cash invoice · 7.00 SAR');
  await t.tap('options');
  expect(line()).toBe('');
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
  // The expectation is attached before the work fails; otherwise the rejection could go unhandled
  // while the test is still tapping.
  const failed = expect(work).rejects.toThrow('cut off');
  await t.wait(0);
  // The outer work is still running here, but `mask` is undefined as long as a message is the top
  // dialog. After "yes" the inner work puts its own mask on top.
  expect([t.message(), core.messages.mask]).toEqual(['ExitCustomer', undefined]);
  await t.tap('yes');
  expect(t.shown()).toContain(core.getText('synchronization'));
  end();
  await failed;
  await t.wait(0);
  // The inner mask went when `end` was called, the outer one when the error passed through
  // `finally`.
  expect(core.messages.mask).toBeUndefined();
  expect(t.shown()).toContain('Sami Haddad');
});

test.each([1, 2, 3, 4, 5, 6, 7, 8])(
  'whatever order notices, questions and works come in, none locks the app (%i)',
  async (seed) => {
    const { t, core } = await open();
    // Each seed replays the same sequence, so a failing number can be run again alone.
    const random = new Random(seed);
    /** What works wait for besides their user. */
    const awaited: (() => void)[] = [];
    const steps = {
      tell: () => core.setMask('Connecting', [random.below(100)]),
      wait: () => new Promise<void>((resolve) => awaited.push(resolve)),
      notice: () => core.showMessage(random.pick(['CheckData', 'InvalidUser'])),
      question: () => core.showConfirmMessage('ExitCustomer'),
      input: () => core.showInput('note'),
      work: () => core.busy('synchronization', someSteps),
      step: () => showStep(t.app, 'Downloading', someSteps),
    };
    // Weights out of 17. Only `work` and `step` nest, 3 in 17 together; at 2.5 steps a run on
    // average that makes about 0.44 nested runs for each, so the recursion dies out.
    const often = { tell: 4, wait: 4, notice: 3, question: 2, input: 1, work: 1, step: 2 };
    async function someSteps(): Promise<void> {
      // `below(4)` gives 0 to 3 and the loop includes 0, so a run has one to four steps.
      for (let left = random.below(4); left >= 0; left--) await steps[random.pickBy(often)]();
    }

    const works: { isDone: boolean }[] = [];
    // `push` returns the new length, so `begun` counts the works started and the loop ends at 30.
    // The other turns close a dialog or release one wait.
    for (let begun = 0; begun < 30; ) {
      // A user can close a dialog only when no mask covers it.
      const isFree = core.modalPanels.length > 0 && !core.messages.mask;
      if (random.isOnceIn(3)) begun = works.push(await t.run(someSteps));
      else if (isFree && random.isOnceIn(2)) core.removePanelModal();
      else awaited.splice(random.below(awaited.length), 1)[0]?.();
      await t.wait(0);
    }
    while (core.modalPanels.length + awaited.length > 0) {
      // Waits are released before dialogs are closed. A mask that remains with nothing left to
      // release ends the loop, so the checks below fail instead of the test hanging.
      if (awaited.length > 0) awaited.pop()!();
      else if (core.messages.mask) break;
      else core.removePanelModal();
      await t.wait(0);
    }
    expect([core.messages.mask, core.modalPanels]).toEqual([undefined, []]);
    expect(works.every(({ isDone }) => isDone)).toBe(true);
    expect(t.shown()).toContain('Sami Haddad');
  },
);

test('Escape declines a question, and closes what a tap beside it would close', async () => {
  const { t, core } = await open();
  const pressEscape = async () => {
    const target = document.querySelector('.layer:last-child')!;
    target.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
    await t.wait(0);
  };
  const rows = [{ id: 1, name: 'One' }];
  const asked = await t.run(() => core.showConfirmMessage('ExitCustomer'));
  await pressEscape();
  expect(asked.answer).toBe(false);
  const picked = await t.run(() => core.showMenuList({ rows, valueField: 'id', displayField: 'name' }));
  await pressEscape();
  // A closed list answers undefined, unlike the question above, where Escape counts as "no" and
  // gives false.
  expect([picked, core.modalPanels]).toEqual([{ isDone: true, answer: undefined }, []]);
});

test('records are picked by their names in the language of the user', async () => {
  const { t, core } = await open();
  const rows = [
    { BankID: 1, BankLan1: 'Harbour Bank', BankLan2: 'بنك الميناء' },
    { BankID: 2, BankLan1: 'City Bank', BankLan2: null },
  ];
  core.changeLanguageTo('ar');
  // "Bank" stands for the columns `BankLan1`, `BankLan2` and so on. Arabic reads the second, and
  // where that is null the first is shown, hence "City Bank".
  const picked = await t.run(() => core.showMenuList({ rows, valueField: 'BankID', displayField: 'Bank' }));
  expect(t.shown()).toContain('بنك الميناء City Bank');
  await t.pick('City Bank');
  // Without multiple selection the answer is the record itself, the same object and not a copy or
  // its `BankID`.
  expect(picked.answer).toBe(rows[1]);
});
