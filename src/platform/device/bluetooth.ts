/** Bluetooth devices that take bytes over a serial line, as the printers on a salesman's belt do. */
export interface BluetoothSerial {
  /** Fails in the platform's own words while Bluetooth is switched off. */
  checkIsOn(): Promise<void>;
  /** The address has the form "AA:BB:CC:DD:EE:FF". */
  connect(address: string): Promise<SerialLine>;
  /** Lets the user point at his printer. Only where the platform cannot find one by its address. */
  choose?(): Promise<void>;
}

export interface SerialLine {
  write(data: Uint8Array<ArrayBuffer>): Promise<void>;
  disconnect(): Promise<void>;
}
