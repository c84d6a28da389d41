/** What a salesman cancels after he has been all day at work with it: in the whole app, over the practice company. */
import { expect, test } from 'vitest';
import { startTestApp, type TestApp } from '../../tests/app.ts';
import { saveAgreed } from '../../tests/faults/saveAgreed.ts';
import { MenuState } from '../core/menu/menuEntries.ts';
import type { DocumentName } from '../core/product/posting.ts';
import { keepOwner } from '../data/sync/upload/deviceRows.ts';
import { enterReturnedQuantity } from '../sales/model/entries/returnedQuantity.ts';
import { openVoucher } from '../sales/model/openVoucher.ts';
import { ListMode, listReturnable, readEarlierInvoice } from '../sales/model/returns/readSoldBefore.ts';
import { kindOf } from '../sales/model/voucherKinds.ts';
import { screenOf, tapAll } from '../sales/voucher/testScreen.ts';
import { ADVANCE_NOTE, CASH } from '../ui/payment/paymentKinds.ts';
import type { PaymentLine } from '../ui/payment/paymentOf.ts';

const COFFEE = 'Turkish coffee 100 g';
/** Al Qaria Restaurant. */
const CustomerID = 133;
const own = { CurrencyID: 1, Checked: 1 } as const;

/**
 * Gives [packs, cash, inAdvance, points] in the order of the SELECT's columns, so a test can
 * compare all four at once. TOTAL yields 0 where no row matches, while SUM would yield null.
 */
const books = async (t: TestApp) =>
  Object.values(
    (
      await t.rows<Record<string, number>>(`SELECT
        (SELECT TOTAL(OwnerItemQty) FROM bfrdOwnerItemQty JOIN bfrdItem USING (ItemID) WHERE ItemNameLan1 = '${COFFEE}') AS packs,
        (SELECT TOTAL(TotalCashValue) FROM bfrdRemainingCashSettlement) AS cash,
        (SELECT TOTAL(AdvanceNoteRemainingVal) FROM bfrdAdvanceNote WHERE CustomerID = ${CustomerID}) AS inAdvance,
        (SELECT TOTAL(PointQty) FROM bfrdLoyaltyProgramCustomerPointBalance WHERE CustomerID = ${CustomerID}) AS points`)
    )[0]!,
  );

/** Whether it can be cancelled, and is; or what the user was told. */
async function cancel(t: TestApp, voucher: DocumentName): Promise<true | string | undefined> {
  // The question comes first, as in the app: a refusal here leaves the voucher untouched, and its
  // message becomes the result.
  const { answer: may } = await t.run(() => t.app.sales.mayCancel(voucher));
  if (may) return (await t.run(() => t.app.sales.cancelVoucher(voucher))).answer || t.message();
  // Read before 'ok' is tapped, because the tap answers the message and the next cancellation
  // needs a free screen.
  const told = t.message();
  await t.tap('ok');
  return told;
}

/** Of the invoice that he has bought last. */
async function bringBack(t: TestApp, ItemQty: number): Promise<DocumentName> {
  const { app } = t;
  const { answer } = await t.run(async () => {
    // Listing and reading share one transaction, so the invoice that is read is the one that was
    // just listed. The entry taken is the first of the list.
    const rfi = await app.data.transaction(async (tx) => {
      const [invoice] = await listReturnable(app, tx, CustomerID, ListMode.device);
      return readEarlierInvoice(app, tx, CustomerID, ListMode.device, invoice!, false);
    });
    const { voucher } = (await openVoucher(app, kindOf('F'), CustomerID, rfi))!;
    const line = [...voucher.lines].find(({ ItemNameLan1 }) => ItemNameLan1 === COFFEE)!;
    // Works on the model without a screen; settle answers true at once, so the entry waits for
    // nobody.
    await enterReturnedQuantity(
      { app, voucher, line, use: 'ItemQty', place: line.Return.places[0], value: ItemQty },
      { settle: async () => true },
    );
    return (await saveAgreed(app, voucher))!.numbers.return!;
  });
  return answer!;
}

/** Two boxes; without payments in cash. */
async function sell(t: TestApp, payments: PaymentLine[] = []): Promise<DocumentName> {
  await t.open('sales-invoice', { CustomerID });
  await t.enter(COFFEE, 2, 2);
  await tapAll(t, 'Next', 'Next');
  if (payments.length > 0) {
    // Puts the payments straight into the open voucher instead of typing them. This path needs one
    // more 'Next', and its last step is called 'Confirm'.
    screenOf(t).voucher.change({ payments });
    await t.tap('Next');
  }
  await tapAll(t, payments.length > 0 ? 'Confirm' : 'Next', 'yes');
  // The highest Id comes first, so the first row is the invoice that was saved just now.
  const [invoice] = await t.rows<DocumentName>(
    'SELECT InvoiceType AS VouTypeID, InvoiceNumber AS VouNumber FROM bfruInvoiceHeader ORDER BY Id DESC',
  );
  return invoice!;
}

test('a sale that was paid from an advance and has earned points leaves no trace, once what came back of it is cancelled', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer('Al Qaria Restaurant');
  const invoice = await sell(t, [
    { ...own, PaymentTypeID: ADVANCE_NOTE, Number: 'ADV90003', Value: 180.5 },
    { ...own, PaymentTypeID: CASH, Value: 58.07 },
  ]);
  await t.run(() => t.app.sync.fullSync());
  // The payments add up to 180.5 + 58.07 = 238.57 for 24 packs. The advance is used up, and the
  // cash part is in the till.
  expect(await books(t)).toEqual([133, 58.07, 0, 275]);

  const returned = await bringBack(t, 1);
  // One pack came back: 133 + 1 = 134 packs, and 238.57 / 24 = 9.94 left the cash, 58.07 - 9.94 =
  // 48.13. The points stay as they were.
  expect(await books(t)).toEqual([134, 48.13, 0, 275]);
  // The return is built on the invoice, so the invoice is refused as long as the return stands.
  expect(await cancel(t, invoice)).toBe('NotNewVoucher');
  // The order matters: array elements are awaited from left to right, so the return is gone before
  // the invoice is tried again.
  expect([await cancel(t, returned), await cancel(t, invoice)]).toEqual([true, true]);
  // Back to the state before the sale: 133 + 24 = 157 packs, no cash, the whole advance of 180.5,
  // and 275 - 120 = 155 points.
  expect(await books(t)).toEqual([157, 0, 180.5, 155]);
  await t.run(() => t.app.sync.fullSync());
  // The same figures after another synchronisation show that the download agrees with what was
  // undone here.
  expect(await books(t)).toEqual([157, 0, 180.5, 155]);
});

test('with the only invoice of a visit that demands one, the demand is back', async () => {
  const t = await startTestApp({ user: 'sami', settings: { MustMakeInvoice: 3 } });
  await t.visitCustomer('Al Qaria Restaurant');
  // A function, because the menu state has to be looked up anew after each cancellation.
  const isDone = () =>
    t.app.menu.menuStore.find(({ MenuCode, MenuLevel }) => MenuCode === 'sales-invoice' && MenuLevel === 3)!
      .MenuOperationState === MenuState.Finished;
  const invoices = [await sell(t), await sell(t)];
  await cancel(t, invoices[1]!);
  // The first invoice still counts, so the demand stays met until that one is cancelled too.
  expect(isDone()).toBe(true);
  await cancel(t, invoices[0]!);
  expect(isDone()).toBe(false);
  await t.run(() => t.app.customer.exitCustomer());
  // Leaving the customer is what enforces the demand, so the message must appear there and not
  // just in the menu.
  expect(t.message()).toBe('MustMakeInvoice');
});

test('the sale of a colleague who had the device before is not cancelled by the next one, whose van never held its goods', async () => {
  const t = await startTestApp({ user: 'sami' });
  await t.visitCustomer('Al Qaria Restaurant');
  const sale = await sell(t);
  // Comes after the sale, so that the voucher and whoever cancels it no longer have the same
  // owner.
  await t.app.data.transaction((tx) => keepOwner(tx, 999));
  const before = await books(t);
  // The books are read after the attempt, again from left to right; equal figures prove that the
  // refusal moved neither goods nor money.
  expect([await cancel(t, sale), await books(t)]).toEqual(['VoucherOfColleague', before]);
});
