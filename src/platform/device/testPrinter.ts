/** A Bluetooth printer as tests need it: it keeps the bytes that it gets, and behaves as badly as it is told. */
import type { BluetoothSerial, SerialLine } from './bluetooth.ts';

type Step = 'checkIsOn' | 'connect' | 'write' | 'disconnect';

export class TestPrinter implements BluetoothSerial {
  /** What was written, piece by piece, and when. */
  pieces: { data: Uint8Array; time: number }[] = [];
  address: string | undefined;
  isConnected = false;
  /** What fails, with the printer's words; "silence" never answers. */
  faults: Partial<Record<Step, string>> = {};

  get text(): string {
    return this.pieces.map(({ data }) => String.fromCharCode(...data)).join('');
  }

  checkIsOn = () => this.#does('checkIsOn');

  async connect(address: string): Promise<SerialLine> {
    await this.#does('connect');
    if (this.isConnected) throw new Error('Somebody else is connected');
    this.address = address;
    this.isConnected = true;
    return {
      write: async (data) => {
        await this.#does('write');
        this.pieces.push({ data, time: Date.now() });
      },
      disconnect: async () => {
        await this.#does('disconnect');
        this.isConnected = false;
      },
    };
  }

  async #does(step: Step): Promise<void> {
    const fault = this.faults[step];
    if (fault === 'silence') await new Promise(() => {});
    if (fault) throw new Error(fault);
  }
}
