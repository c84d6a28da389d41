/** What scanned and typed texts hold. */
import type { App } from '../../app.ts';

/** An item whose labels give several codes with one scan. */
export interface GroupBarcodeItem {
  EnableGroupBarcode?: number | null;
  /** Its first character stands between the codes: "n" for a line feed, "r" for a carriage return. */
  GroupBarcodeSplitter?: string | null;
  /** The place of the first code that counts, from 1; 0 keeps all. */
  GroupBarcodeStartIndex?: number | null;
}

const LINE_ENDS: Record<string, string> = { n: '\n', r: '\r' };

export function ReadBarcodeGroup(scan: string, item: GroupBarcodeItem): string[] {
  const splitter = item.GroupBarcodeSplitter?.[0];
  if (!item.EnableGroupBarcode || !splitter) return [scan];
  const codes = scan
    .split(LINE_ENDS[splitter] ?? splitter)
    .map((code) => code.trim())
    .filter((code) => code !== '');
  return codes.slice(Math.max(0, (item.GroupBarcodeStartIndex ?? 0) - 1));
}

/** Catches typing errors; whether the address exists, only a letter can tell. */
export const validateEmail = (text: string): boolean =>
  /^[^\s@,;]+@[^\s@,;.]+(?:\.[^\s@,;.]+)+$/.test(text.trim());

/** The code of a customer. Printed ones begin with the company's own mark, which keeps them apart from those of items. */
export function customerCodeOf(
  { tolka }: App,
  scan: string,
  mark = 'CustomerBarcodePrefix',
): string | undefined {
  const prefix = tolka.getSetting(mark, '');
  return prefix && scan.startsWith(prefix) ? scan.slice(prefix.length) || undefined : undefined;
}
