import { CASH, heldLines } from '../../../src/core/product/heldMoney.ts';
import { HandInKind } from '../../../src/data/tables/cashTransfers.ts';
import { writeHandIn } from '../../../src/dayclose/hand-in/handIn.ts';
import { documentKind } from '../documentKind.ts';

/** Some of the money that he holds goes to the bank or to the company: cash in part as well. */
export default documentKind(async (app, random) => {
  const { data, tolka, utils } = app;
  const held = heldLines(await data.transaction((tx) => tolka.getSettlementVouchersData(tx)));
  const handed = held
    .filter(({ TotalCurrencyValue }) => TotalCurrencyValue > 0 && random.isOnceIn(2))
    .map((line) => {
      const part = line.PaymentType === CASH ? random.pick([0.3, 1]) : 1;
      return { line, value: utils.toMoney(line.TotalCurrencyValue * part) };
    })
    .filter(({ value }) => value > 0);
  if (handed.length === 0) return;
  await tolka.saveDocument(async (tx, save) => {
    const CashHandInID = `hand-in ${random.next()}`;
    const header = { DepositBankID: 1, BankBranchID: 10, DateValue: save.date, Note: null };
    await writeHandIn(app, tx, save, {
      CashHandInID,
      kind: random.pick(Object.values(HandInKind)),
      header,
      handed,
    });
    return true;
  });
});
