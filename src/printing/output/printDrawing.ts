/** Puts a paper out on the salesman's printer, whatever kind it is. */
import type { App } from '../../app.ts';
import { messages } from '../../base/translations.ts';
import { printPdf } from '../../data/device/handOver.ts';
import { formatAddress } from '../../data/device/sendBluetooth.ts';
import { type Attempt, attempt, failed } from '../../data/outcomes.ts';
import { failedBy } from '../../data/sync/failures.ts';
import type { OwnerPrinter } from '../../data/tables/owner.ts';
import type { Drawing } from '../drawing/Drawing.ts';
import { rasterOf, stripsOf } from './paint.ts';
import { printers } from './printers.ts';

interface PrintOptions {
  /** 0 for paper from a roll. */
  pageHeight?: number;
  /** Called when a printer on the belt has the whole paper. */
  onSent?: () => void;
}

/** How it ended. Nothing when the user has thought better of it, or the company does not allow it here; he has been told. */
export async function printDrawing(
  app: App,
  drawing: Drawing,
  printer: OwnerPrinter,
  options: PrintOptions = {},
): Promise<Attempt | undefined> {
  const ended = await printOn(app, drawing, printer, options);
  // He can do something about it: there are other printers, and other ways to hand over a paper.
  return ended?.ok === false && ended.message === 'NotSupported' ? failed('printerNeedsOtherDevice') : ended;
}

function printOn(
  app: App,
  drawing: Drawing,
  printer: OwnerPrinter,
  { onSent, pageHeight = 0 }: PrintOptions,
): Promise<Attempt | undefined> {
  if (printer.PrinterClassName === 'NativePrinter') return printWithDialog(app, drawing, pageHeight);
  if (printer.PrinterClassName === 'SunmiInnerPrinter') return printInside(app, drawing);
  return printOverBluetooth(app, drawing, printer, onSent);
}

/** The device's own dialog prints on whatever printer it knows. */
async function printWithDialog(app: App, drawing: Drawing, pageHeight: number): Promise<Attempt | undefined> {
  let isWanted = true;
  const ended = await attempt(async () => {
    const { makePdf } = await import('./pdf.ts');
    isWanted = await printPdf(app, await makePdf(drawing, pageHeight));
  });
  return isWanted ? ended : undefined;
}

const printInside = ({ platform }: App, drawing: Drawing): Promise<Attempt> =>
  attempt(async () => {
    if (!platform.device.innerPrinter) throw new Error('NotSupported');
    await platform.device.innerPrinter.print(picturesOf(drawing));
  });

async function* picturesOf(drawing: Drawing): AsyncGenerator<Blob> {
  for await (const { canvas } of stripsOf(drawing)) {
    const picture = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve));
    if (picture) yield picture;
  }
}

async function printOverBluetooth(app: App, drawing: Drawing, printer: OwnerPrinter, onSent?: () => void) {
  const write = printers[printer.PrinterClassName];
  if (!write) return { ok: false, message: 'PrinterNotSupported' } as const;
  const { pageStarts } = drawing;
  let data: Uint8Array;
  try {
    data = write(await rasterOf(drawing), { pageStarts, dotsPerInch: printer.PrinterDotPerInch });
  } catch (error) {
    // A small phone has no memory for a very long paper.
    return failedBy(app, 'print', error, 'InvalidPrint');
  }
  return app.device.sendBluetooth({ address: formatAddress(printer.PrinterBTAddress), data, onSent });
}

const OTHERWISE = [
  'Choose another one in the settings, or share the paper as a PDF file.',
  'اختر طابعة أخرى من الإعدادات، أو شارك المستند كملف PDF.',
  'Choisissez-en une autre dans les réglages, ou partagez le document en PDF.',
] as const;

messages({
  PrinterNotSupported: [
    'This app does not know your printer',
    'هذا التطبيق لا يعرف طابعتك',
    "L'application ne connaît pas votre imprimante",
  ],
  'PrinterNotSupported.more': OTHERWISE,
  printerNeedsOtherDevice: [
    'This device cannot use your printer',
    'لا يستطيع هذا الجهاز استخدام طابعتك',
    'Cet appareil ne peut pas utiliser votre imprimante',
  ],
  'printerNeedsOtherDevice.more': OTHERWISE,
});
