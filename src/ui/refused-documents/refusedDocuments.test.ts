import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../tests/app.ts';
import { saveReceipt } from '../../core/product/testRules.ts';

async function receipt(t: TestApp): Promise<void> {
  const [customer] = await t.rows<{ CustomerID: number }>('SELECT CustomerID FROM bfrdCustomer ORDER BY Id');
  await t.app.tolka.saveDocument(async (_, save) => {
    await saveReceipt(save, 38.5, 'RECEIPT', customer!.CustomerID);
    return true;
  });
}

test('what can be done about a number that another device has used is said with the document', async () => {
  const t = await startTestApp({ user: 'sami' });
  t.company.refuse('REC00018', 'numberTaken');
  await receipt(t);
  await t.run(() => t.app.sync.fullUpload());
  await t.open('core-refuseddocuments');
  expect(t.shown()).toContain(
    'Another of your devices has used this number Show the document to your company',
  );
});

test('home leads to what the company refused and why, and from there it is sent again', async () => {
  const t = await startTestApp({ user: 'sami' });
  t.company.refuse('REC00018', 'Customer is closed');
  await receipt(t);
  await t.run(() => t.app.sync.fullUpload());
  await t.wait(60_000);
  expect(t.shown()).toContain('Refused by the company: 1');

  await t.tap('refused');
  expect(t.shown()).toContain('Receipt REC00018 38.50 SAR Al Noor Grocery');
  expect(t.shown()).toContain('Customer is closed');
  await t.tap('retry');
  expect(t.shown()).toContain('REC00018');

  t.company.refuse('REC00018');
  await t.tap('retry');
  expect(t.shown()).toContain('The company has taken everything');
  await t.tap('backButton');
  expect(t.shown()).toContain('Everything is sent');
});

test('a picture that is too large for the company is listed with its name, and sent again from there', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.app.platform.storage.files.write('images/large', 'very large');
  t.app.core.images.addImage('large', 7);
  await t.app.data.transaction((tx) =>
    tx.insertData({
      bfruVoucherPicturesData: [
        {
          VoucherTypeID: 1,
          VoucherNumber: 'INV1',
          PictureID: 'large',
          HHUserID: 1,
          PictureTakeTime: '20260302090000000',
          PictureNotes: null,
          PictureRankID: null,
          CustomerID: 1,
          IsAttachment: 1,
          FileName: 'Contract.pdf',
          FilePath: null,
        },
      ],
    }),
  );
  t.company.fail('SyncUploadPicture', 'drop');
  await t.run(() => t.app.sync.fullSync({ uploadImage: 1 }));
  await t.open('core-refuseddocuments');
  expect(t.shown()).toContain('Contract.pdf');
  await t.tap('retry');
  expect(t.shown()).toContain('The company has taken everything');
});
