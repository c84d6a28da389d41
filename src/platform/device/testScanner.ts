/** A scanner built into a device, as tests need it: `scan` pulls its trigger, which does nothing while it is paused. */
import type { BuiltInScanner } from './scanners.ts';

export class TestScanner implements BuiltInScanner {
  formats = '';
  #isOn = false;
  #listeners: ((text: string) => void)[] = [];

  onScan(listener: (text: string) => void): void {
    this.#listeners.push(listener);
  }
  start(): void {
    this.#isOn = true;
  }
  stop(): void {
    this.#isOn = false;
  }
  setProperties({ SCAN_FORMATS }: { SCAN_FORMATS: string }): void {
    this.formats = SCAN_FORMATS;
  }

  scan(text: string): void {
    if (this.#isOn) for (const listener of this.#listeners) listener(text);
  }
}
