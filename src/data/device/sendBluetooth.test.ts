/*
 * Drives prints through the app's own sendBluetooth against a test printer that records its
 * pieces, and checks sizes, timing, the closing of the connection and the answer. The last two
 * tests replace that printer: one runs the browser's serial line on ports made here, the other
 * prints through the company's network printer.
 */
import { expect, test } from 'vitest';
import { createCompany } from '../../../sandbox/company.ts';
import { startTestApp } from '../../../tests/app.ts';
import { TestPrinter } from '../../platform/device/standIns.ts';
import { type Serial, type SerialPort, webSerial } from '../../platform/device/webSerial.ts';

const address = '00:1B:35:0C:4A:77';

/**
 * The print is started but not awaited to its end, so a test can move the clock or tap a message
 * while it is under way. An undefined config falls back to one piece without pauses.
 */
async function withPrinter(PrinterConfig?: string) {
  const printer = new TestPrinter();
  const t = await startTestApp({ settings: { PrinterConfig }, device: { bluetooth: printer } });
  return { printer, t, print: (data: string) => t.run(() => t.app.device.sendBluetooth({ address, data })) };
}

// The third, fourth and fifth numbers count: with 2000,512,100 the 1300 bytes go as 512, 512 and
// 276, with 100 ms before the second and third, and the line closes at 200 + 2000 = 2200.
test.each([
  ['0,0,0', [1300], [0], 0],
  ['0,0,2000,512,100', [512, 512, 276], [0, 100, 200], 2200],
  [undefined, [1300], [0], 0],
])('a printer set up as %s gets its bytes as it can take them', async (config, sizes, times, end) => {
  const { printer, t, print } = await withPrinter(config);
  const start = Date.now();
  // One character must become one byte: \xff arrives as 255, where UTF-8 would make two bytes of
  // it.
  const printed = await print(`\xff${'x'.repeat(1299)}`);
  while (!printed.isDone) await t.wait(100);
  expect(printed.answer).toEqual({ ok: true });
  expect(printer.pieces.map(({ data }) => data.length)).toEqual(sizes);
  expect(printer.pieces.map(({ time }) => time - start)).toEqual(times);
  expect(printer.pieces[0]!.data[0]).toBe(255);
  expect([printer.address, printer.isConnected, Date.now() - start]).toEqual([address, false, end]);
});

test('the user may say when the printer has finished', async () => {
  // A delay of -1 keeps the line open until the message is closed.
  const { printer, t, print } = await withPrinter('0,0,-1');
  const printed = await print('Invoice');
  expect([t.message(), printer.text, printer.isConnected]).toEqual(['BTDisconnectMessage', 'Invoice', true]);
  await t.tap('ok');
  expect([printed.answer, printer.isConnected]).toEqual([{ ok: true }, false]);
});

test.each([
  ['checkIsOn', 'Bluetooth is off', 'printerNotReached'],
  ['connect', 'silence', 'printerNotReached'],
  ['write', 'Out of reach', 'printerNotReached'],
  ['disconnect', 'No answer', 'DisconnectField'],
] as const)(
  '%s fails with "%s": the user hears it, and the next print works',
  async (step, words, message) => {
    const { printer, t, print } = await withPrinter();
    printer.faults = { [step]: words };
    const printed = await print('Invoice');
    // Longer than the 60 seconds that a silent printer is given, so that the connect case runs out
    // of patience.
    await t.wait(120_000);
    expect(printed.answer).toEqual({ ok: false, message });
    // The line was not closed here, so no next print is expected to work.
    if (step === 'disconnect') return;
    printer.faults = {};
    expect((await print('Invoice')).answer).toEqual({ ok: true });
  },
);

test('a browser asks once which printer it is, and knows the one that was chosen last', async () => {
  const written: string[] = [];
  let allowed: SerialPort[] = [];
  const newPort = (name: string): SerialPort => {
    const port: SerialPort = {
      writable: new WritableStream(),
      open: async () => {
        // Each opening gets a new stream, as a closed WritableStream takes no more writes.
        port.writable = new WritableStream({ write: (data) => void written.push(`${name} ${data}`) });
      },
      close: async () => {},
      forget: async () => {
        allowed = allowed.filter((one) => one !== port);
      },
    };
    return port;
  };
  // A second print that asked again would get the van too early; a third request finds no name and
  // throws.
  const names = ['belt', 'van'];
  const serial: Serial = {
    getPorts: async () => allowed,
    requestPort: async () => {
      const name = names.shift();
      if (!name) throw new Error('No port selected by the user.');
      allowed = [newPort(name), ...allowed];
      return allowed[0]!;
    },
  };
  const bluetooth = webSerial(serial);
  const print = async () => {
    const line = await bluetooth.connect(address);
    await line.write(Uint8Array.of(7));
    await line.disconnect();
  };
  await print();
  await print();
  await bluetooth.choose!();
  await print();
  expect(written).toEqual(['belt 7', 'belt 7', 'van 7']);
  await expect(bluetooth.choose!()).rejects.toThrow('printerNotChosen');
  await print();
  expect(written.at(-1)).toBe('van 7');
});

test('a printer in the network prints what a browser cannot send over Bluetooth', async () => {
  const company = createCompany({ hasPrinter: true });
  // The 42 bytes go out in pieces of 20, 20 and 2, yet must come out as one paper. The dropped
  // print leaves none.
  const t = await startTestApp({ company, settings: { PrinterConfig: '0,0,0,20,0' } });
  const print = () =>
    t.app.device.sendBluetooth({ address, data: '! 0 200 200 8 1\nCG 1 8 0 0 12345678\nPRINT\n' });
  expect(await print()).toEqual({ ok: true });
  company.fail('print', 'drop');
  expect(await print()).toEqual({ ok: false, message: 'printerNotReached' });
  expect((await company.records).files()).toEqual([expect.stringMatching(/^paper-\d{17}-1$/)]);
});
