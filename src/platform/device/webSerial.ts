/**
 * Bluetooth printers in a browser. It tells no addresses: the user points at his printer once, and the browser remembers
 * which one that was. So it knows one printer, the one that was chosen last.
 */
import type { BluetoothSerial, SerialLine } from './DeviceInfo.ts';

/** The browser's serial ports, which are not among the standard types. */
export interface Serial {
  /** Those that the user has allowed. */
  getPorts(): Promise<SerialPort[]>;
  /** Only right after a tap. */
  requestPort(): Promise<SerialPort>;
}

export interface SerialPort {
  writable: WritableStream<Uint8Array>;
  open(options: { baudRate: number }): Promise<void>;
  close(): Promise<void>;
  forget?(): Promise<void>;
}

/** Bluetooth has its own speed, but the browser wants to be told one. */
const BAUD_RATE = 9600;

export function webSerial(serial: Serial): BluetoothSerial {
  async function choose(): Promise<SerialPort> {
    const others = await serial.getPorts();
    const port = await serial.requestPort().catch(() => {
      throw new Error('printerNotChosen');
    });
    for (const other of others) if (other !== port) await other.forget?.();
    return port;
  }
  return {
    /** Connecting tells it. */
    checkIsOn: async () => {},
    choose: async () => void (await choose()),
    async connect() {
      const port = (await serial.getPorts()).at(-1) ?? (await choose());
      await port.open({ baudRate: BAUD_RATE });
      return lineTo(port);
    },
  };
}

function lineTo(port: SerialPort): SerialLine {
  const writer = port.writable.getWriter();
  let isWriting = false;
  return {
    async write(data) {
      isWriting = true;
      await writer.write(data);
      isWriting = false;
    },
    async disconnect() {
      // What a printer has not taken by now it never will.
      await (isWriting ? writer.abort() : writer.close());
      await port.close();
    },
  };
}
