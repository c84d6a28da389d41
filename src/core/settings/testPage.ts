/** A page that shows whether a printer works, in the way in which the printer is spoken to. */
import { html, render } from 'lit';
import type { App } from '../../app.ts';
import { toYMDHMSString } from '../../base/dates.ts';
import { formatAddress } from '../../data/device/sendBluetooth.ts';
import type { Attempt } from '../../data/outcomes.ts';
import type { OwnerPrinter } from '../../data/tables/owner.ts';
import texts from './texts.ts';

/** Prints through the device's own dialog. */
const NATIVE = 'NativePrinter';

/** Prints the page. Nothing when the company does not allow it here; the user has been told. */
export async function printTestPage(app: App, printer: OwnerPrinter): Promise<Attempt | undefined> {
  const { core, device, platform } = app;
  const now = toYMDHMSString(core.getDate());
  if (printer.PrinterClassName !== NATIVE) {
    // Small printers know no other letters.
    const lines = ['TEST PRINT', plain(printer.PrinterDescLan1), now, '', '0123456789'.repeat(3), '', ''];
    const data = (LANGUAGES[printer.PrinterClassName] ?? plainText)(lines);
    return device.sendBluetooth({ address: formatAddress(printer.PrinterBTAddress), data });
  }
  if (!platform.device.print) return { ok: false, message: 'NotSupported' };
  await platform.device.print(pageOf(app, [core.lan(printer, 'PrinterDesc'), now]));
  return { ok: true };
}

const plain = (text: string | null): string => (text ?? '').replace(/[^ -~]/g, '?');

const plainText = (lines: readonly string[]): string => `${lines.join('\r\n')}\r\n`;

/** Printers that take no plain text. */
const LANGUAGES: Readonly<Record<string, (lines: readonly string[]) => string>> = {
  ZebraRW420: (lines) =>
    [
      `! 0 200 200 ${lines.length * 30} 1`,
      ...lines.map((line, index) => `TEXT 7 0 10 ${index * 30} ${line}`),
      'PRINT',
      '',
    ].join('\r\n'),
};

/** The page in the user's language, as browsers print any other. */
function pageOf({ core }: App, lines: readonly string[]): Blob {
  const title = core.getText(texts.testPrint);
  const content = document.createElement('div');
  render(html`<h1>${title}</h1>${lines.map((line) => html`<p>${line}</p>`)}`, content);
  const head = `<!doctype html><html lang="${core.LangCode}" dir="${core.LangDir}"><title>${title}</title>`;
  return new Blob([head, content.innerHTML], { type: 'text/html' });
}
