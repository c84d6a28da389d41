import { HandInKind } from '../../../src/data/tables/cashTransfers.ts';
import { writeHandIn } from '../../../src/dayclose/hand-in/handIn.ts';
import { documentKind } from '../documentKind.ts';
import { someMoney } from '../heldMoney.ts';

/** Some of the money that he holds goes to the bank or to the company. */
export default documentKind(async (app, random) => {
  const handed = await someMoney(app, random);
  if (handed.length === 0) return;
  await app.tolka.saveDocument(async (tx, save) => {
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
