/*
 * Checks the larger message box with a template registered here, which combines a note, a print
 * switch, a typed field and a copy key for errors. `ask` starts an app with a clipboard that only
 * records, opens the box and returns the pending answer, so that each test can tap and type before
 * it reads the result.
 */
import { expect, test } from 'vitest';
import { startTestApp } from '../../../tests/app.ts';
import { messages } from '../../base/translations.ts';
import type { NewMessageBoxController, NewMessageBoxOptions } from './core-newmessagebox.ts';
import { question, templates } from './question.ts';
import { complaintsEntry, noteEntry, printEntry, typedEntry } from './questionEntries.ts';

interface Shown {
  ChooseOptions?: 0 | 1;
  disableAutoPrint?: boolean;
  errorMessages?: { code: string; message: string }[];
}

messages({ SaveOrder: ['Save the order?', 'حفظ الطلب؟', 'Enregistrer la commande ?'] });
templates({
  SaveOrder: (box: NewMessageBoxController<Shown>) =>
    question(
      box,
      ['cancel', 'button2', 'ok'],
      [],
      [
        noteEntry(box),
        printEntry(box),
        typedEntry(box, 'SpeedMeter', 'boxNote', box.LabelData.SpeedMeter),
        complaintsEntry(box, 'ErrorCopy', box.LabelData.errorMessages),
      ],
    ),
});

const ask = async (LabelData: Shown, rest: Partial<NewMessageBoxOptions<Shown>> = {}) => {
  const copied: string[] = [];
  // `push` returns the new length, so this always reports that copying succeeded.
  const copyText = async (text: string) => copied.push(text) > 0;
  const t = await startTestApp({ user: 'sami', device: { copyText } });
  const options = { tplMessage: 'SaveOrder', LabelData, ...rest };
  const answer = await t.run(() => t.app.core.showNewMessageBox<Shown>(options));
  return { t, answer, copied };
};

test('what is entered comes with the answer, and the data of the opener stay as they are', async () => {
  const LabelData = { ChooseOptions: 1 as const };
  // With `cancelAutoRemove` a tap on `button2` leaves the box open, which is why `isDone` is still
  // false after it.
  const { t, answer } = await ask(LabelData, { cancelAutoRemove: true });
  await t.tap('Notes');
  await t.type('PaymentNote', 'Call before noon');
  await t.tap('ok');
  await t.tap('CheckPrint');
  // Arabic digits are typed on purpose: the answer must hold the number 1234, not the text.
  await t.type('SpeedMeter', '١٢٣٤');
  await t.tap('button2');
  expect(answer.isDone).toBe(false);
  await t.tap('ok');
  expect(answer.answer).toMatchObject({
    key: 'ok',
    data: {
      Notes: 'Call before noon',
      PrintChecked: 1,
      SpeedMeter: 1234,
      button1Active: 0,
      button2Active: 1,
    },
  });
  // The entries were written to the answer's data, and the object passed in has gained no fields.
  expect(LabelData).toEqual({ ChooseOptions: 1 });
});

test('"ok" leaves the box open until the opener is content, and a locked print is left alone', async () => {
  // A returned key is shown as a notice and keeps the box open; undefined lets it close.
  const refusal = async ({ Notes }: { Notes: string | null }) => (Notes ? undefined : 'InvalidBarcode');
  const { t, answer } = await ask({ disableAutoPrint: true }, { refusal });
  await expect(t.tap('CheckPrint')).rejects.toThrow('disabled');
  await t.tap('ok');
  expect([t.message(), answer.isDone]).toEqual(['InvalidBarcode', false]);
  // This "ok" closes the notice, not the box, which `button2` then closes without a note.
  await t.tap('ok');
  await t.tap('button2');
  expect(answer.answer?.key).toBe('button2');
});

test('the errors of an e-invoice are copied one after the other', async () => {
  const errorMessages = [
    { code: 'BR-1', message: 'No total' },
    { code: 'BR-2', message: 'No date' },
  ];
  const { t, copied } = await ask({ errorMessages });
  await t.tap('ErrorCopy');
  // A single array element: both errors reach the clipboard in one text, so the second does not
  // overwrite the first.
  expect(copied).toEqual([' code: BR-1 \n Error: No total \n code: BR-2 \n Error: No date \n']);
});
