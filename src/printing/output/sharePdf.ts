/** Hands a paper over to another app of the device, such as mail or a messenger. */
import type { App } from '../../app.ts';
import { shareFile } from '../../data/device/handOver.ts';

export async function sharePdf(app: App, pdf: Blob, name: string): Promise<void> {
  if (!app.platform.device.share) return app.core.showMessage('NotSupported');
  // Document numbers may have what no file name has.
  const fileName = `${name.replace(/[\\/:*?"<>|\p{C}]+/gu, '-')}.pdf`;
  await shareFile(app, new File([pdf], fileName, { type: pdf.type }), 'fileIsReady');
}
