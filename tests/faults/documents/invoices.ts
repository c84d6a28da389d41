import { documentKind } from '../documentKind.ts';

export default documentKind((app, random) =>
  app.tolka.saveDocument(async (_, save) => {
    const { VouNumber, VouTypeID, CurrentSerial } = await save.takeNumber('CASHINV');
    const invoice = { InvoiceType: VouTypeID, InvoiceNumber: VouNumber };
    const lines = Array.from({ length: 1 + random.below(4) }, (_, index) => ({
      ...invoice,
      ItemID: index + 1,
      ItemBatch: '',
      InvoiceItemQty: 1 + random.below(20),
    }));
    await save.insertData({
      bfruInvoiceHeader: [
        {
          ...invoice,
          InvoiceSerial: CurrentSerial,
          ...save.madeBy,
          InvoiceStatusID: 'A',
          InvoiceDate: save.date,
          InvoiceTotalVal: lines.reduce((sum, { InvoiceItemQty }) => sum + InvoiceItemQty, 0),
        },
      ],
      bfruInvoiceDetail: lines,
    });
    return true;
  }),
);
