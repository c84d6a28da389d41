/** A page that shows whether a printer works. It goes the way of all papers. */
import type { App } from '../app.ts';
import { toYMDHMSString } from '../base/dates.ts';
import settingTexts from '../core/settings/texts.ts';
import type { Attempt } from '../data/outcomes.ts';
import type { OwnerPrinter } from '../data/tables/owner.ts';
import type { Drawing, Mark } from './drawing/Drawing.ts';
import { printDrawing } from './output/printDrawing.ts';

/** The smallest printers have no wider paper. */
const WIDTH = 384;
const LINE = 48;

/** Nothing when the company does not allow it here; the user has been told. */
export function printTestPage(app: App, printer: OwnerPrinter): Promise<Attempt | undefined> {
  const { core } = app;
  const lines = [
    core.getText(settingTexts.testPrint),
    core.lan(printer, 'PrinterDesc'),
    toYMDHMSString(core.getDate()),
  ];
  const height = (lines.length + 1) * LINE;
  const marks = lines.map(
    (text, index): Mark => ({
      kind: 'text',
      text,
      x: WIDTH / 2,
      y: (index + 1) * LINE,
      align: 'center',
      font: { name: '', size: 28, isBold: index === 0 },
      isRightToLeft: core.LangDir === 'RTL',
    }),
  );
  const frame: Mark = { kind: 'frame', x: 0, y: 0, width: WIDTH, height, dashes: [] };
  const drawing: Drawing = { width: WIDTH, height, pageStarts: [], marks: [frame, ...marks] };
  return printDrawing(app, drawing, printer);
}
