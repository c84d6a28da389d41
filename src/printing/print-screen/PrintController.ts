/** What a paper is shown, printed and sent from. Everything that prints opens this screen. */
import { REFUSED, ScreenController } from '../../core/screens/ScreenController.ts';
import { failed } from '../../data/outcomes.ts';
import type { OwnerPrinter } from '../../data/tables/owner.ts';
import { acceptTap, type KeyTap } from '../../kit/label.ts';
import type { Drawing } from '../drawing/Drawing.ts';
import { draw } from '../drawing/draw.ts';
import type { PrintLayout } from '../drawing/PrintLayout.ts';
import { readLayouts } from '../drawing/readLayouts.ts';
import { widthOf } from '../output/paint.ts';
import { printDrawing } from '../output/printDrawing.ts';
import { headerOf, type PrintData, type PrintRequest } from '../printData.ts';
import { plainLayout } from './plainLayout.ts';
import { type CopyDesc, countPrint, nextPrint } from './printCounts.ts';
import { readCompany, readLayout } from './printedCompany.ts';
import texts from './texts.ts';

/** The value of `PrintBehaviourInMobile` with which the company prints for itself. */
const EXPORTS = 2;

/** Why nothing was sent to a printer: then there is no attempt that is logged. */
const NOT_TRIED = ['NoPrinter', 'ExceedPrintingAllowed', 'PrinterNotSupported'];

/** An A4 sheet, in hundredths of an inch. */
const A4 = { portrait: 1169, landscape: 827 };

export class PrintController extends ScreenController<PrintRequest> {
  drawing!: Drawing;
  /** For eyes that want larger letters; else it fits into the screen. */
  isZoomed = false;
  lastTapDate: Date | undefined;
  /** What the paper calls itself, where prints are counted. */
  CopyDesc: CopyDesc | undefined;
  /** What the paper was asked for with: another one may have taken its place since this screen was opened. */
  #request!: PrintRequest;
  #layouts: PrintLayout[] = [];
  #printData: PrintData = {};
  /** In inches; 0 for paper from a roll. */
  #pageHeight = 0;
  /** The printer and the copy that the drawing is for. */
  #drawnFor = '';

  async initPanel(request: PrintRequest): Promise<unknown> {
    const { app, core, data, tolka } = this;
    if (tolka.getSetting('PrintBehaviourInMobile', 1) === EXPORTS) {
      const { exportPrintDataset } = await import('../output/exportPrintDataset.ts');
      await exportPrintDataset(app, request);
      return REFUSED;
    }
    const { isOriginal, VouNumber = '' } = request;
    const copy = isOriginal === 1 ? nextPrint(app, request) : undefined;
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
    this.#request = request;
    this.#printData = { ...request.printData, Company: company };
    try {
      this.#layouts = design.stream ? readLayouts(design.stream) : [plainLayout(app, request.printData)];
      this.#pageHeight = design.pageHeight;
      this.#drawnFor = '';
      this.#drawFor(printer, copy);
    } catch (error) {
      core.messages.logDefect(error);
      return this.refuse('InvalidPrintLayout');
    }
    if (request.isFromPOSinvoice) this.readBarcode = this.#handOn;
    // When it is on the screen.
    if (request.isDirectPrint) setTimeout(() => this.run(() => this.printData()));
    return undefined;
  }

  declare readBarcode?: (scan: string) => unknown;
  #handOn = (scan: string): unknown => {
    // One that did not come out is forgotten with the next customer.
    if (!this.core.messages.work) this.core.removePanel(this);
    return this.parentPanel?.readBarcode?.(scan);
  };

  /** The paper that is open makes room for the next one, also where that may not be printed. */
  async refreshPanel(request: PrintRequest): Promise<void> {
    if ((await this.initPanel(request)) === REFUSED) this.core.removePanel(this);
  }

  /** Draws it anew, unless it is there already. */
  #drawFor(printer: OwnerPrinter, copy: CopyDesc | undefined): void {
    const drawnFor = [printer.PrinterClassName, printer.PrinterDotPerInch, copy].join();
    if (drawnFor === this.#drawnFor) return;
    this.CopyDesc = copy;
    this.drawing = this.#draw(this.#pageHeight * printer.PrinterDotPerInch, printer);
    this.#drawnFor = drawnFor;
  }

  #draw(pageHeight: number, printer?: OwnerPrinter): Drawing {
    const { CopyDesc, tolka } = this;
    const Company = this.#printData.Company!.map((row) => ({ ...row, CopyDesc }));
    const bluntPrinters = tolka.getSetting('ClassesForNewQR', 'Evelon, EpsonEP2');
    const data = { ...this.#printData, Company };
    return draw(this.#layouts, data, {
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
    // Two taps at once are one paper.
    if (key === 'print') return acceptTap(this, 0) ? this.printData() : undefined;
    if (key === 'attachment') return this.share();
    if (key === 'paper') this.isZoomed = !this.isZoomed;
    return undefined;
  }

  /**
   * Prints on the printer that the salesman has now: he may have chosen another one since he saw the paper. A print counts as soon as the
   * printer has all of it. What a browser's print dialog has done nobody knows, so that is neither counted nor told.
   */
  async printData(): Promise<void> {
    const { app, core, data, tolka } = this;
    const request = this.#request;
    const { callback, follow, isOriginal, VouNumber = '' } = request;
    let isSent = false;
    let isLast = false;
    let hasDialog = false;
    const ended = await core.busy('Printing', async () => {
      const printer = await data.transaction((tx) => tolka.getOwnerPrinter(tx));
      if (!printer) return failed('NoPrinter');
      hasDialog = printer.PrinterClassName === 'NativePrinter';
      const copy = isOriginal === 1 ? nextPrint(app, request) : undefined;
      if (copy === 'exceeded') return failed('ExceedPrintingAllowed');
      this.#drawFor(printer, copy);
      const onSent = () => {
        isSent = true;
        isLast = isOriginal === 1 && countPrint(app, request, copy);
      };
      const pageHeight = this.#pageHeight * printer.PrinterDotPerInch;
      return printDrawing(app, this.drawing, printer, { onSent, pageHeight });
    });
    if (ended?.ok === false && NOT_TRIED.includes(ended.message))
      return core.showMessage(ended.message, [VouNumber]);

    const isPrinted = isSent || ended?.ok === true;
    if (callback) await data.transaction((tx) => callback(tx, isPrinted));
    // The paper can be out all the same: then it is only the printer that does not let go.
    if (ended?.ok === false) await core.showMessage(ended.message);
    if (!isPrinted) return;
    if (ended?.ok && !hasDialog) core.tell('PrintCompleted', [VouNumber]);
    // Another paper may have taken its place.
    if ((isLast || request.isFromPOSinvoice) && this.#request === request) core.removePanel(this);
    await follow?.();
  }

  /** Hands the paper over as a PDF file, on pages that other printers have. */
  async share(): Promise<void> {
    const { app, core, drawing } = this;
    const pageHeight = drawing.width === A4.portrait ? A4.landscape : A4.portrait;
    const pdf = await core.busy('Loading', async () => {
      const { makePdf } = await import('../output/pdf.ts');
      return makePdf(this.#draw(pageHeight), pageHeight);
    });
    const { sharePdf } = await import('../output/sharePdf.ts');
    await sharePdf(app, pdf, this.#fileName());
  }

  /** The number of a document, or what a draft is called. */
  #fileName(): string {
    const { printData, VouNumber } = this.#request;
    const { row, word } = headerOf(printData);
    return VouNumber || this.core.lan(row, `${word}Type`) || this.text(texts.paper);
  }
}
