import { expect, test } from 'vitest';
import type { TestApp } from '../../tests/app.ts';
import { openVoucherScreen, tapAll } from '../sales/voucher/testScreen.ts';
import type { HeldDocument } from './heldDocuments.ts';
import type { PrintData } from './printData.ts';

/** What only the device that has made a document knows of it. */
const OWN =
  /^_|^HHLog|^IsKnown$|^(BusinessTypeID|CurrentOutstandingInvoices|OutstandingInvoices|CustomerCreditLimit|CurrencyName.*|InvoiceDiscountVal)$/;

/** Where the company's paper says something else than that of the device, whose fields hold. */
const differences = (own: PrintData, held: PrintData): string[] =>
  Object.entries(own).flatMap(([list, rows]) =>
    rows.flatMap((row, index) =>
      Object.entries(row)
        .filter(([name]) => !OWN.test(name))
        .map(([name, value]) => [name, String(value ?? ''), String(held[list]?.[index]?.[name] ?? '')])
        .filter(([, said, told]) => said !== told)
        .map(([name, said, told]) => `${list} ${index} ${name}: "${said}", but "${told}"`),
    ),
  );

/** Free goods and a discount on an invoice, for which others come back. */
async function saleWithReturn(): Promise<TestApp> {
  const { screen, t } = await openVoucherScreen({ featureCode: 'IR' });
  const { voucher } = screen;
  await t.run(() => voucher.enter(voucher.line(6011)!, 'Invoice', { ItemQty: 24, BonusQty: 3 }));
  await t.run(() => voucher.enter(voucher.line(6011)!, 'Return', { ItemQty: 5 }));
  await tapAll(t, 'Next', 'Next', 'Next', '1', 'yes');
  await t.run(() => t.app.sync.fullUpload());
  return t;
}

test('what the company has says the same on paper as what the device has', async () => {
  const t = await saleWithReturn();
  const ask = async (VoucherCode: string, VoucherType: number, VoucherNumber: string) => {
    const operation = VoucherCode === 'RETURN' ? 'GetReturnForPrint' : 'GetInvoiceForPrint';
    const answer = await t.app.sync.request<HeldDocument>(operation, { VoucherNumber, VoucherType });
    const held: HeldDocument = answer.ok ? answer.reply : {};
    return { record: { VoucherCode, VoucherNumber, VoucherType }, held };
  };
  const { printing } = t.app;
  const [sold, back] = [await ask('CASHINV', 4, 'INV00007'), await ask('RETURN', 10, 'RET00004')];
  for (const { held, record } of [sold, back]) {
    const [own, told] = [await printing.read(record), await printing.read({ ...record, held })];
    expect(own!.InvoiceDetailWithBonusLine).toHaveLength(2);
    expect(differences(own!, told!)).toEqual([]);
  }

  // The invoice is printed alone, too.
  const { InvoiceDetail, InvoiceHeader } = (await printing.read(sold.record))!;
  const beside = { ...sold.record, held: printing.invoiceBeside(back.held) };
  expect(
    differences(
      { InvoiceDetail: InvoiceDetail!, InvoiceHeader: InvoiceHeader! },
      (await printing.read(beside))!,
    ),
  ).toEqual([]);

  // Who bought at a counter is named as on the paper of the device, but for the code, which is the company's.
  const buyer = { POSCustomerID: 5, POSCustomerName: 'Rana', POSCustomerCustom3: '0' };
  await t.app.data.objects.put('POSCustomers', { POSCUS: 'POSCUS', data: [buyer] });
  const data = back.held.data!.map((row) => ({ ...row, POSCustomerID: 5, CustomerName: 'Counter' }));
  expect(await printing.read({ ...back.record, held: { ...back.held, data } })).toMatchObject({
    ReturnHeader: [{ CustomerName: 'Rana', CustAddressLan4: 'Male' }],
    EReturnQRCode: [{ CustomerName: 'Counter' }],
  });
});
