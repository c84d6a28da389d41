/** An invoice of 50 lines on the printer that a salesman has on his belt. */
import type { App } from '../src/app.ts';
import { ITEMS, invoice } from './work.ts';

const SERIAL = 9_000_000;
const CUSTOMER = 101;
/** The belt printer of the practice company. */
const PRINTER = 2;

/** From the tap until the printer has all bytes. It takes them at once: how fast it prints is its own affair. */
export async function printing({ core, data, platform, printing }: App): Promise<() => Promise<void>> {
  const { bfruInvoiceDetail, bfruInvoiceHeader } = invoice(SERIAL);
  const InvoiceNumber = `INV${SERIAL}`;
  await data.transaction(async (tx) => {
    const items = await tx.getData<{ ItemID: number }, []>({ text: ITEMS });
    await tx.insertData({
      bfruInvoiceHeader: [{ ...bfruInvoiceHeader[0], CustomerID: CUSTOMER }],
      bfruInvoiceDetail: bfruInvoiceDetail.map((line, index) => ({ ...line, ItemID: items[index]!.ItemID })),
    });
  });

  let size = 0;
  let isPrinted = () => {};
  const write = async (bytes: Uint8Array) => {
    size = bytes.length;
  };
  const disconnect = async () => isPrinted();
  platform.device.bluetooth = { checkIsOn: async () => {}, connect: async () => ({ write, disconnect }) };
  core.setSetting('PrinterID', PRINTER);
  return async () => {
    const printed = new Promise<void>((resolve) => {
      isPrinted = resolve;
    });
    // The company allows a few copies of each.
    core.setSetting('PrintedVouchers', '');
    const paper = { VoucherCode: 'CASHINV', VoucherType: 1, VoucherNumber: InvoiceNumber };
    core.run(() => printing.print(paper, true));
    await printed;
    if (size < 100_000) throw new Error(`An invoice of 50 lines is longer than ${size} bytes`);
  };
}
