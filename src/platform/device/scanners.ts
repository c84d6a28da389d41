/**
 * The scanners that are built into some devices. A shell around the app offers them, each in the way of its maker; a plain
 * browser has none.
 */

/** What scanners are asked to read. */
export const SCAN_FORMATS =
  'CODE_39,CODE_93,CODE_128,DATA_MATRIX,ITF,CODABAR,EAN_13,EAN_8,UPC_A,QR_CODE,PDF_417';

export interface BuiltInScanner {
  onScan(listener: (text: string) => void): void;
  start(): void;
  stop(): void;
  setProperties?(properties: { SCAN_FORMATS: string }): void;
}

export interface BuiltInScanners {
  honeywell?: BuiltInScanner;
  pm80?: BuiltInScanner;
  /** Scanning apps beside this one send it messages. */
  onIntent?(listener: (extras: Readonly<Record<string, unknown>>) => void): void;
}
