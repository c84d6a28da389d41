/** Hands a paper over to another app of the device, such as mail or a messenger. */
import type { App } from '../../app.ts';

export async function sharePdf({ core, platform }: App, pdf: Blob, name: string): Promise<void> {
  if (!platform.device.share) return core.showMessage('NotSupported');
  // Document numbers may have what no file name has.
  const fileName = `${name.replace(/[\\/:*?"<>|\p{C}]+/gu, '-')}.pdf`;
  await platform.device.share(new File([pdf], fileName, { type: pdf.type }));
}
