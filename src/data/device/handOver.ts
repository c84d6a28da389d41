/** Hands PDF files to the device's print dialog and to its other apps. */
import type { App } from '../../app.ts';
import { messages } from '../../base/translations.ts';

/** Where no print dialog comes up, the user opens the paper in another app and prints it there. False when he has thought better of it. */
export async function printPdf(app: App, pdf: Blob): Promise<boolean> {
  const { device } = app.platform;
  if (!device.print) throw new Error('NotSupported');
  if (await device.print(pdf)) return true;
  return shareFile(app, new File([pdf], 'print.pdf', { type: pdf.type }), 'printElsewhere');
}

/** Browsers open other apps right after a tap only. When that was too long ago, this message asks for another one. */
export async function shareFile(
  { core, platform }: App,
  file: File,
  message: 'printElsewhere' | 'fileIsReady',
): Promise<boolean> {
  const { share } = platform.device;
  if (!share) throw new Error('NotSupported');
  if (await share(file)) return true;
  return (await core.showConfirmMessage(message)) === true && share(file);
}

messages({
  printElsewhere: ['Your paper is ready', 'المستند جاهز', 'Votre document est prêt'],
  'printElsewhere.more': [
    'Open it, and choose “Print” there.',
    'افتحه، ثم اختر «طباعة» هناك.',
    'Ouvrez-le, puis choisissez « Imprimer ».',
  ],
  'printElsewhere.yes': ['Open', 'فتح', 'Ouvrir'],
  'printElsewhere.no': ['Not now', 'ليس الآن', 'Pas maintenant'],
  fileIsReady: ['The PDF file is ready', 'ملف PDF جاهز', 'Le fichier PDF est prêt'],
  'fileIsReady.yes': ['Share', 'مشاركة', 'Partager'],
  'fileIsReady.no': ['Not now', 'ليس الآن', 'Pas maintenant'],
});
