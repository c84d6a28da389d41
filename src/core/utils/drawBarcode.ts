/** Draws barcodes as pictures, for printers that cannot do it themselves. It is large, and loaded when something is printed. */
import {
  code39,
  code128,
  datamatrix,
  ean2,
  ean5,
  ean8,
  ean13,
  interleaved2of5,
  itf14,
  msi,
  pdf417,
  pharmacode,
  qrcode,
  rationalizedCodabar,
  upca,
  upce,
} from '@bwip-js/browser';

export interface BarcodeRequest {
  /** The kind, as layouts name it, in small letters. */
  bcid: string;
  text: string;
  /** How much of a QR code may be damaged. */
  eclevel?: 'L' | 'M' | 'Q' | 'H';
  /** The width of the narrowest bar, in pixels. */
  scale?: number;
}

export interface BarcodeImage {
  /** The address of a PNG picture. */
  Image: string;
  ImageWidth: number;
  ImageHeight: number;
}

const KINDS = {
  qrcode,
  pdf417,
  datamatrix,
  code39,
  ean13,
  ean8,
  ean5,
  ean2,
  upc: upca,
  upce,
  itf14,
  itf: interleaved2of5,
  msi,
  pharmacode,
  codabar: rationalizedCodabar,
};
const MATRIX = ['qrcode', 'pdf417', 'datamatrix'];

/** Draws a barcode. Nothing when this kind cannot hold the text, such as letters in an EAN. */
export function drawBarcode({ bcid, text, eclevel, scale = 2 }: BarcodeRequest): BarcodeImage | undefined {
  const canvas = document.createElement('canvas');
  const draw = KINDS[bcid as keyof typeof KINDS] ?? code128;
  try {
    draw(canvas, {
      bcid,
      text,
      scale,
      includetext: !MATRIX.includes(bcid),
      backgroundcolor: 'ffffff',
      ...(bcid === 'qrcode' && eclevel ? { eclevel } : {}),
    });
  } catch {
    return undefined;
  }
  return { Image: canvas.toDataURL('image/png'), ImageWidth: canvas.width, ImageHeight: canvas.height };
}
