/** Runs in a browser: draws a paper as the app does. */
import { draw } from '../../src/printing/drawing/draw.ts';
import { readLayouts } from '../../src/printing/drawing/readLayouts.ts';
import { paint, widthOf } from '../../src/printing/output/paint.ts';
import type { PrintData } from '../../src/printing/printData.ts';

export interface Paper {
  stream: string;
  data: PrintData;
  /** In units. */
  pageHeight: number;
}

/** Answers a PNG picture in Base64. */
export async function drawPicture({ data, pageHeight, stream }: Paper): Promise<string> {
  const options = { pageHeight, widthOf, decimals: 2, dashes: [], ecLevel: 'M' } as const;
  const drawing = draw(readLayouts(stream), data, options);
  const canvas = document.createElement('canvas');
  canvas.width = drawing.width;
  canvas.height = drawing.height;
  await paint(drawing, canvas.getContext('2d')!);
  return canvas.toDataURL('image/png').split(',')[1]!;
}
