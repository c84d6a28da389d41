/** What a paper is shown, printed and sent from. Everything that prints opens this screen. */

import { REFUSED, ScreenController } from '../../core/screens/ScreenController.ts';
import type { OwnerPrinter } from '../../data/tables/owner.ts';
import type { KeyTap } from '../../kit/label.ts';
import type { Drawing } from '../drawing/Drawing.ts';
import { draw } from '../drawing/draw.ts';
import type { PrintLayout } from '../drawing/PrintLayout.ts';
import { readLayouts } from '../drawing/readLayouts.ts';
import { widthOf } from '../output/paint.ts';
import { printDrawing } from '../output/printDrawing.ts';
import type { PrintData, PrintRequest } from '../printData.ts';
import { plainLayout } from './plainLayout.ts';
import { type CopyDesc, countPrint, nextPrint } from './printCounts.ts';
import { readCompany, readLayout } from './printedCompany.ts';
import './texts.ts';

/** The value of `PrintBehaviourInMobile` with which the company prints for itself. */
const EXPORTS = 2;

/** An A4 sheet, in hundredths of an inch. */
const A4 = { portrait: 1169, landscape: 827 };

export class PrintController extends ScreenController<PrintRequest> {
  drawing!: Drawing;
  /** In the size in which it is printed; else it fits into the screen. */
  isZoomed = false;
  /** What this print calls itself, where prints are counted. */
  CopyDesc: CopyDesc | undefined;
  /** What the paper was asked for with: another one may have taken its place since this screen was opened. */
  #request!: PrintRequest;
  #layouts: PrintLayout[] = [];
  #printData: PrintData = {};
  /** In units; 0 for paper from a roll. */
  #pageHeight = 0;

  async initPanel(request: PrintRequest): Promise<unknown> {
    const { app, core, data, tolka } = this;
    if (tolka.getSetting('PrintBehaviourInMobile', 1) === EXPORTS) {
      const { exportPrintDataset } = await import('../output/exportPrintDataset.ts');
      await exportPrintDataset(app, request);
      return REFUSED;
    }
    const { isOriginal, VouNumber = '' } = request;
    const copy = isOriginal === 1 ? nextPrint(app, VouNumber) : undefined;
    if (copy === 'exceeded') return this.refuse('ExceedPrintingAllowed', VouNumber);

    const read = await core.busy('Loading', () =>
      data
        .transaction(async (tx) => ({
          company: await readCompany(app, tx, request),
          printer: await tolka.getOwnerPrinter(tx),
          design: await readLayout(app, tx, request),
        }))
        .catch((error) => void core.messages.logDefect(error)),
    );
    if (!read) return this.refuse('InvalidPrint');
    const { company, printer, design } = read;
    if (!printer) return this.refuse('NoPrinter');
    const Company = company.map((row) => ({ ...row, CopyDesc: copy }));
    this.CopyDesc = copy;
    this.#request = request;
    this.#printData = { ...request.printData, Company };
    try {
      this.#layouts = design.stream ? readLayouts(design.stream) : [plainLayout(app, request.printData)];
      this.#pageHeight = design.pageHeight * printer.PrinterDotPerInch;
      this.drawing = this.#draw(this.#pageHeight, printer);
    } catch (error) {
      core.messages.logDefect(error);
      return this.refuse('InvalidPrintLayout');
    }
    // When it is on the screen.
    if (request.isDirectPrint) setTimeout(() => this.run(() => this.printData()));
    return undefined;
  }

  /** The paper that is open makes room for the next one, also where that may not be printed. */
  async refreshPanel(request: PrintRequest): Promise<void> {
    if ((await this.initPanel(request)) === REFUSED) this.core.removePanel(this);
  }

  #draw(pageHeight: number, printer?: OwnerPrinter): Drawing {
    const { tolka } = this;
    const bluntPrinters = tolka.getSetting('ClassesForNewQR', 'Evelon, EpsonEP2');
    return draw(this.#layouts, this.#printData, {
      pageHeight,
      widthOf,
      decimals: tolka.getSetting('MoneyRound', 3),
      dashes: tolka
        .getSetting('LineDash', '')
        .split(',')
        .map(Number)
        .filter((length) => length > 0),
      ecLevel: printer && bluntPrinters.includes(printer.PrinterClassName) ? 'M' : 'H',
    });
  }

  onPrintLabelTap({ key }: KeyTap): unknown {
    if (key === 'print') return this.printData();
    if (key === 'paper') this.isZoomed = !this.isZoomed;
    return undefined;
  }

  onTitlebarButtonTap(key: string): unknown {
    return key === 'attachment' ? this.share() : undefined;
  }

  /** Prints on the printer that the salesman has now: he may have chosen another one meanwhile. */
  async printData(): Promise<void> {
    const { app, core, data, drawing, tolka } = this;
    const { callback, follow, isOriginal, VouNumber = '' } = this.#request;
    const printer = await data.transaction((tx) => tolka.getOwnerPrinter(tx));
    if (!printer) return core.showMessage('NoPrinter');
    const ended = await core.busy('Printing', () => printDrawing(app, drawing, printer, this.#pageHeight));
    if (ended?.ok === false && ended.message === 'PrinterNotSupported')
      return core.showMessage(ended.message);

    const isPrinted = ended?.ok === true;
    // What a browser's print dialog has done nobody knows: only what the salesman's own printer puts out is counted.
    const isCounted = isPrinted && isOriginal === 1 && printer.PrinterClassName !== 'NativePrinter';
    const isLast = isCounted && countPrint(app, VouNumber, this.CopyDesc);
    if (callback) await data.transaction((tx) => callback(tx, isPrinted));
    if (ended?.ok === false) return core.showMessage(ended.message);
    if (!isPrinted) return;
    core.tell('PrintCompleted');
    if (isLast) core.removePanel(this);
    await follow?.();
  }

  /** Hands the paper over as a PDF file, on pages that other printers have. */
  async share(): Promise<void> {
    const { app, core, drawing } = this;
    const pageHeight = drawing.width === A4.portrait ? A4.landscape : A4.portrait;
    await core.busy('Loading', async () => {
      const { makePdf } = await import('../output/pdf.ts');
      const { sharePdf } = await import('../output/sharePdf.ts');
      await sharePdf(app, await makePdf(this.#draw(pageHeight), pageHeight), this.#request.VouNumber ?? '');
    });
  }
}
