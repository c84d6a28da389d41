/** Whatever a customer buys with its promotions, and in whatever parts he gives it back: he gets what he has paid, and keeps nothing. */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../../../tests/app.ts';
import { Random } from '../../../../tests/faults/random.ts';
import type { InvoiceHeader } from '../../../data/tables/invoices.ts';
import type { ReturnHeader } from '../../../data/tables/returns.ts';
import { outputsOf } from '../../promotions/engine/EarnedPromotion.ts';
import type { InvoiceController } from '../InvoiceController.ts';

// To search for longer: ROUNDS=200 SEED=7 npx vitest run returned.
const { ROUNDS = '3', SEED = '1' } = process.env;
/** With free goods, some of them to choose or in batches, and with discounts on several items together. */
const ITEMS = [1031, 2051, 3012, 4061, 6011, 6012];

const voucherOf = (t: TestApp) =>
  (t.app.core.getViewController('sales-invoice') as InvoiceController).voucher;

/** As far as an output is a choice, it is given on its first items. */
function choose(t: TestApp, part: 'Invoice' | 'Return'): void {
  const voucher = voucherOf(t);
  for (const output of outputsOf(voucher.promotions?.[part] ?? []).filter(({ isChoice }) => isChoice)) {
    let left = output.RequiredProQty;
    const given = output.output[0]!.ExistItems;
    const promotionItemList = output.promotionItemList.map((item) => {
      const most = given?.find(({ ItemID }) => ItemID === item.ItemID)?.TotalBonusQty ?? left;
      const ItemQty = Math.min(left, most);
      left -= ItemQty;
      return { ...item, ItemQty };
    });
    voucher.choose(output, { promotionItemList });
  }
}

async function save(t: TestApp, part: 'Invoice' | 'Return'): Promise<void> {
  await t.tap('Next');
  if (voucherOf(t).promotions?.[part]?.length) {
    await t.run(() => choose(t, part));
    await t.tap('Next');
  }
  await t.tap('Next');
  while (t.message() !== 'ConfirmVoucher') await t.pick('Good');
  await t.tap('yes');
}

test('goods that come back in any parts are worth what was paid for them', async () => {
  const t = await startTestApp({ user: 'sami' });
  // Neither the van nor a limit ends it.
  const all = [
    'UPDATE bfrdOwnerItemQty SET OwnerItemQty = 5000',
    'UPDATE bfrdOwnerItemBatchQty SET OwnerItemQty = 5000',
  ];
  for (const change of [...all, 'DELETE FROM bfrdOwnerItemGroupLimitation'])
    await t.app.data.transaction((tx) => tx.executeSql(change, []));
  await t.visitCustomer();
  const random = new Random(Number(SEED));
  for (let round = 0; round < Number(ROUNDS); round++) {
    await t.open('sales-invoice');
    const bought = ITEMS.map((id) => [id, random.below(30) + 1] as const);
    await t.run(() => {
      for (const [id, ItemQty] of bought) voucherOf(t).enter(voucherOf(t).line(id)!, 'Invoice', { ItemQty });
    });
    await save(t, 'Invoice');
    const sold = (await t.rows<InvoiceHeader>('SELECT * FROM bfruInvoiceHeader ORDER BY Id DESC'))[0]!;

    const steps: unknown[] = [bought];
    for (let part = 0; ; part++) {
      await t.open('sales-invoice', { featureCode: 'F' });
      await t.tap('invoice', sold.InvoiceNumber);
      if (t.message() === 'InvoiceIsReturned') break;
      const left = voucherOf(t).rfi!.InvoiceDetail.filter(({ InvoiceItemQty }) => InvoiceItemQty > 0);
      const back = left.map(
        ({ InvoiceItemQty, ItemID }, index) =>
          [
            ItemID,
            part === 2 ? InvoiceItemQty : Math.max(random.below(InvoiceItemQty + 1), index === 0 ? 1 : 0),
          ] as const,
      );
      steps.push(back);
      await t.run(() => {
        for (const [id, ItemQty] of back) voucherOf(t).enter(voucherOf(t).line(id)!, 'Return', { ItemQty });
      });
      await save(t, 'Return');
    }
    await t.tap('ok');
    await t.tap('backButton');
    const returns = await t.rows<ReturnHeader>(
      'SELECT * FROM bfruReturnHeader WHERE ReturnInvoiceNumber = ?',
      sold.InvoiceNumber,
    );
    const paidBack = returns.reduce((sum, { ReturnTotalVal }) => sum + ReturnTotalVal, 0);
    // A discount on several items may come back with others of them than it was given on: that leaves a cent of tax.
    expect(Math.abs(paidBack - sold.InvoiceTotalVal), JSON.stringify(steps)).toBeLessThan(0.03);
  }
}, 3_600_000);
