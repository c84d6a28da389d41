/** Reads barcodes in pictures. Its program comes from where the app does, so it is there without a network. */
import { BarcodeDetector, type BarcodeFormat, prepareZXingModule } from 'barcode-detector/ponyfill';
import program from 'zxing-wasm/reader/zxing_reader.wasm?url';
import { SCAN_FORMATS } from './DeviceInfo.ts';

/** The barcodes to read. This reader writes their names its own way. */
const formats = SCAN_FORMATS.toLowerCase().replace('pdf_417', 'pdf417').split(',') as BarcodeFormat[];

prepareZXingModule({ overrides: { locateFile: () => program } });
const detector = new BarcodeDetector({ formats });

/** The text of the barcode in view. Of several, as on a full shelf, the one nearest to the middle is meant. */
export async function barcodeIn(video: HTMLVideoElement): Promise<string | undefined> {
  const codes = await detector.detect(video);
  const fromMiddle = ({ x, y, width, height }: DOMRectReadOnly): number =>
    Math.hypot(x + width / 2 - video.videoWidth / 2, y + height / 2 - video.videoHeight / 2);
  codes.sort((a, b) => fromMiddle(a.boundingBox) - fromMiddle(b.boundingBox));
  return codes[0]?.rawValue;
}
