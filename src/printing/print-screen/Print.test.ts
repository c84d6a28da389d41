import { expect, test, vi } from 'vitest';
import { startTestApp, type TestAppOptions } from '../../../tests/app.ts';
import { TestPrinter } from '../../platform/device/standIns.ts';
import { linesOf } from '../drawing/Drawing.ts';
import type { PrintRequest } from '../printData.ts';
import type { PrintController } from './PrintController.ts';

const PrintData = {
  InvoiceHeader: [
    {
      InvoiceTypeID: 5,
      InvoiceTypeLan1: 'Cash invoice',
      InvoiceNumber: 'C7',
      InvoiceNetValue: 12,
      BusinessType: 'B2C',
    },
  ],
  InvoiceDetail: [{ ItemNameLan1: 'Water', ItemTotalQtyDesc: '2', ItemNetValue: 12 }],
};

async function openPaper(request: Partial<PrintRequest> = {}, options: TestAppOptions = {}) {
  const printer = new TestPrinter();
  // `options` comes last and is spread flat, so a test that passes its own `device` loses the
  // Bluetooth printer altogether.
  const t = await startTestApp({ user: 'sami', device: { bluetooth: printer }, ...options });
  // In these tests 2 leads to the Bluetooth printer, and 1 to the print dialog.
  t.app.core.setSetting('PrinterID', 2);
  const callback = vi.fn();
  // Reads `t.app` anew at each call, so it still works after a restart. It gives undefined when
  // another panel is in front, which is how a refused paper shows.
  const open = async () => {
    await t.open('core-print', { LayoutDocID: 1, printData: PrintData, callback, ...request });
    const { activePanel } = t.app.core;
    return activePanel?.panelCode === 'core-print' ? (activePanel as unknown as PrintController) : undefined;
  };
  return { t, callback, open, printer, paper: (await open())! };
}

/**
 * The number under which prints are counted, and the wish for an original. Tests that share it
 * differ in their limits.
 */
const counted = { isOriginal: 1, VouNumber: 'C7' };

test('one original and two copies may be printed, and each says what it is', async () => {
  const { callback, open, paper, printer, t } = await openPaper(counted, {
    settings: { OriginalPrintCount: 1, CopyPrintCount: 2 },
  });
  // Read before the tap, because the panel closes once the only original is out.
  const printed = [paper.CopyDesc];
  await t.tap('print');
  expect([t.app.core.messages.told, printer.pieces.length]).toEqual([{ text: 'Printed', more: 'C7' }, 1]);
  expect(t.app.core.activePanel?.panelCode).toBe('tolka-home');
  // The original is used up, so the same request now opens as a draft. Two copies are allowed, so
  // the panel stays after the first and closes after the second.
  const copy = await open();
  printed.push(copy?.CopyDesc);
  await t.tap('print');
  await t.tap('print');
  expect(t.app.core.activePanel?.panelCode).toBe('tolka-home');
  expect([printed, callback.mock.calls.map(([, isPrinted]) => isPrinted)]).toEqual([
    ['Original', 'Draft'],
    [true, true, true],
  ]);
  // The entries of the array are evaluated in order, so the message is read after the attempt to
  // open. Several tests here rely on that.
  expect([await open(), t.message()]).toEqual([undefined, 'ExceedPrintingAllowed']);
});

test('a print that fails is told and logged as one, counts for nothing, and can be tried again', async () => {
  const { callback, paper, printer, t } = await openPaper(counted);
  printer.faults = { write: 'paper is out' };
  await t.tap('print');
  // The callback's second argument tells whether the paper was printed. It is called for a failure
  // too, with false.
  expect([t.message(), callback.mock.lastCall?.[1]]).toEqual(['printerNotReached', false]);
  await t.tap('ok');
  printer.faults = {};
  await t.tap('print');
  // Still the original: the failed attempt has not used it up.
  expect([callback.mock.lastCall?.[1], paper.CopyDesc]).toEqual([true, 'Original']);
});

test('a paper that is out counts, whatever becomes of the printer and the app', async () => {
  const { open, paper, printer, t } = await openPaper(counted, {
    settings: { OriginalPrintCount: 2, CopyPrintCount: 1, PrinterConfig: '0,0,-1' },
  });
  // Only the disconnecting fails, after the piece has arrived, so the paper must count although
  // the user sees an error.
  printer.faults = { disconnect: 'No answer' };
  await t.tap('print');
  expect([t.message(), printer.pieces.length]).toEqual(['BTDisconnectMessage', 1]);
  await t.tap('ok');
  expect(t.message()).toBe('DisconnectField');
  await t.tap('ok');
  printer.isConnected = false;
  await t.tap('print');
  expect([paper.CopyDesc, t.message()]).toEqual(['Original', 'BTDisconnectMessage']);
  await t.restart();
  await t.signIn('sami');
  // Two originals were allowed. A draft now shows that both prints were counted in spite of their
  // errors, and that the counts outlive a restart.
  expect((await open())?.CopyDesc).toBe('Draft');
});

test('a paper that takes the place of one that is being printed is neither counted nor closed with it', async () => {
  const { open, printer, t } = await openPaper(counted, {
    settings: { OriginalPrintCount: 1, CopyPrintCount: 0, PrinterConfig: '0,0,5000' },
  });
  await t.tap('print');
  // The paper is out, but its print has not ended yet. The next panel is added in that gap.
  expect(printer.pieces).toHaveLength(1);
  const other = { LayoutDocID: 1, printData: PrintData, isOriginal: 1, VouNumber: 'C8' };
  await t.run(() => t.app.core.addPanel('core-print', other));
  await t.wait(10_000);
  // The end of the first print must close its own panel only, and C8 is in front by now.
  expect(t.app.core.activePanel?.panelCode).toBe('core-print');
  await t.tap('print');
  await t.wait(10_000);
  expect([printer.pieces.length, t.app.core.activePanel?.panelCode]).toEqual([2, 'tolka-home']);
  // This asks for C7 again. Its one original was counted although its panel had been replaced, and
  // no copies are allowed.
  expect([await open(), t.message()]).toEqual([undefined, 'ExceedPrintingAllowed']);
});

test('documents of two kinds with the same number are counted apart', async () => {
  const { open, t } = await openPaper(
    { ...counted, VouType: 4 },
    { settings: { OriginalPrintCount: 1, CopyPrintCount: 0 } },
  );
  await t.tap('print');
  expect([await open(), t.message()]).toEqual([undefined, 'ExceedPrintingAllowed']);
  await t.tap('ok');
  // Same number, other `VouType`: the original spent on type 4 must not be missing here.
  await t.run(() =>
    t.app.core.addPanel('core-print', { LayoutDocID: 3, printData: PrintData, ...counted, VouType: 6 }),
  );
  expect((t.app.core.activePanel as unknown as PrintController).CopyDesc).toBe('Original');
});

test('limits hold for a paper that is open, and damaged counts keep nobody from printing', async () => {
  const { paper, printer, t } = await openPaper(counted, {
    settings: { OriginalPrintCount: 0, CopyPrintCount: 5 },
  });
  // Valid JSON with useless entries: null, an object without counts, and a number. It is set while
  // the paper is open, and the print must still go through.
  t.app.core.setSetting('PrintedVouchers', '[null, {"VouNo":"C7"}, 3]');
  await t.tap('print');
  expect([printer.pieces.length, paper.CopyDesc]).toEqual([1, 'Draft']);
  // Five copies are as many as the settings allow. The panel was opened before this was written,
  // so the refusal shows that the limit is checked at the tap as well as at opening.
  const count = [{ VouNo: 'C7', OriginalCN: 0, CopyCN: 5 }];
  t.app.core.setSetting('PrintedVouchers', JSON.stringify(count));
  await t.tap('print');
  expect([printer.pieces.length, t.message()]).toEqual([1, 'ExceedPrintingAllowed']);
});

test.each([
  ['I', 'Cash invoice (draft)', 'Still water 600 ml 2/0 27.048 Total 27.048'],
  ['R', 'Return (draft)', 'Still water 600 ml 2 2.300 Total 2.300'],
  ['D', 'Shop check (draft)', 'Still water 600 ml 0/0/2'],
] as const)(
  'a paper without a layout of the company is a plain one, and its file is named after it: %s',
  async (featureCode, title, lines) => {
    const files: string[] = [];
    const share = async ({ name }: File) => files.push(name) > 0;
    const t = await startTestApp({ user: 'sami', device: { share }, settings: { MoneyRound: 3 } });
    // Without any layout in the table the panel has to fall back on its plain paper.
    await t.rows('DELETE FROM bfrdPrintLayout');
    await t.visitCustomer();
    await t.open('sales-invoice', { featureCode });
    await t.tap('item', 'Still water 600 ml');
    for (const key of ['2', 'ok', 'Next', 'PrintDraft']) await t.tap(key);
    const { drawing } = t.app.core.activePanel as unknown as PrintController;
    const told = linesOf(drawing);
    // The lines from the fifth on are joined into one text. The amounts have three decimals, as
    // `MoneyRound` asks, and the shop check has neither amounts nor a total.
    expect([told[1], told.slice(4).join(' ')]).toEqual([title, lines]);
    await t.tap('attachment');
    // The titles have no character that `sharePdf` would replace, so the file name is the title as
    // it stands.
    expect(files).toEqual([`${title}.pdf`]);
  },
);

test('a layout that cannot be read is told, and leaves no mask behind', async () => {
  const { open, t } = await openPaper();
  await t.rows("UPDATE bfrdPrintLayout SET LayoutDesignLan1 = 'AAAA'");
  // The open paper was made from the good layout. It has to go first, so that `open` reads the
  // damaged one.
  t.app.core.removePanel();
  expect([await open(), t.message(), t.app.core.messages.mask]).toEqual([
    undefined,
    'InvalidPrintLayout',
    undefined,
  ]);
});

test.each([
  [{ PrinterClassName: 'Unknown' }, 'PrinterNotSupported'],
  [undefined, 'NoPrinter'],
])('with the printer %j the user hears why nothing comes out', async (printer, message) => {
  const { callback, t } = await openPaper();
  // The table changes after the panel has opened, so the message depends on the printer being
  // looked up at the tap.
  if (printer) await t.rows(`UPDATE bfrdOwnerPrinter SET PrinterClassName = '${printer.PrinterClassName}'`);
  else await t.rows('DELETE FROM bfrdOwnerPrinter');
  await t.tap('print');
  // The callback is not called at all here, unlike after a failed transfer, where it gets false.
  expect([t.message(), callback.mock.calls]).toEqual([message, []]);
});

test('two taps at once are one paper, however fast the printer is', async () => {
  const { paper, printer, t } = await openPaper(counted);
  // The handler is called directly, the second time as soon as the first call has settled, so
  // nothing else from the test comes between them.
  await t.run(async () => {
    await paper.onPrintLabelTap({ key: 'print' });
    await paper.onPrintLabelTap({ key: 'print' });
  });
  expect(printer.pieces).toHaveLength(1);
});

test('nobody is told that a paper is printed while the print dialog of his browser asks him', async () => {
  const { callback, t } = await openPaper(counted);
  t.app.core.setSetting('PrinterID', 1);
  await t.tap('print');
  // The callback hears true, but there is no "Printed" message as there is with the Bluetooth
  // printer.
  expect([callback.mock.lastCall?.[1], t.app.core.messages.told]).toEqual([true, undefined]);
});

test('a paper without a print dialog goes to another app after a tap, or nowhere', async () => {
  let isTapped = false;
  const files: string[] = [];
  // Stands for a browser that shares only after a tap: until `isTapped` is set, it answers false
  // and notes no file.
  const share = async ({ name }: File) => isTapped && files.push(name) > 0;
  const { callback, t } = await openPaper({}, { device: { print: async () => false, share } });
  t.app.core.setSetting('PrinterID', 1);
  await t.tap('print');
  await t.tap('no');
  // Saying no is no error, so no message follows, but the callback learns that nothing was
  // printed.
  expect([t.message(), callback.mock.lastCall?.[1]]).toEqual([undefined, false]);
  await t.tap('print');
  // Set between the question and the answer, so only a file handed over after "yes" can get
  // through.
  isTapped = true;
  await t.tap('yes');
  expect([files, callback.mock.lastCall?.[1]]).toEqual([['print.pdf'], true]);
});

test('what is wanted at once is printed without a tap, and what comes after it follows', async () => {
  const follow = vi.fn();
  const { callback, printer } = await openPaper({ isDirectPrint: true, follow });
  // Nothing is tapped, so the test has to wait until `follow` is called. By then there must be
  // exactly one print and one callback.
  await vi.waitFor(() => expect(follow).toHaveBeenCalled(), 60_000);
  expect([callback.mock.calls.length, printer.pieces.length]).toEqual([1, 1]);
});

test('whoever prints his invoices says so once', async () => {
  const printer = new TestPrinter();
  const t = await startTestApp({ user: 'sami', device: { bluetooth: printer } });
  t.app.core.setSetting('PrinterID', 2);
  await t.visitCustomer();
  // Three invoices make two papers. The choice tapped in the first round still holds in the
  // second, where only "yes" is tapped, and a tap in the third takes it back.
  for (const answers of [['choice', 'yes'], ['yes'], ['choice', 'yes']]) {
    await t.open('sales-invoice');
    await t.enter('Still water 600 ml', 2);
    for (const key of ['Next', 'Next', ...answers]) await t.tap(key);
    await t.wait(1000);
  }
  expect(printer.pieces).toHaveLength(2);
});
