/** Small printers that stand in the network: a computer there takes what they would get over Bluetooth. */
import type { BluetoothSerial } from './DeviceInfo.ts';

export const networkPrinter = (fetch: typeof globalThis.fetch, address: string): BluetoothSerial => ({
  /** Connecting tells it. */
  checkIsOn: async () => {},
  async connect(printer) {
    const paper = crypto.randomUUID();
    const send = async (data: Uint8Array<ArrayBuffer>) => {
      const body = new FormData();
      body.append('printer', printer);
      body.append('paper', paper);
      body.append('data', new Blob([data]));
      const response = await fetch(`${address}/print`, { method: 'POST', body });
      const reply = (await response.json()) as { success: boolean; messageCode?: string };
      if (!reply.success) throw new Error(reply.messageCode);
    };
    // A long paper comes in pieces, and ends with an empty one.
    return { write: send, disconnect: () => send(new Uint8Array()) };
  },
});
