/** What invoices have taken of a customer's discount balance is gone from it with the next download. */
import { round } from '../../src/core/utils/numbers.ts';
import type { DiscountTransaction } from '../../src/data/tables/invoices.ts';
import type { CustomerSetting } from '../../src/data/tables/settings.ts';
import { tableOf } from '../data.ts';
import { cancelledDocuments, effect } from '../effect.ts';

export default effect((data, { uploaded }) => {
  const balances = tableOf<CustomerSetting>(data, 'bfrdCustomerSetting').filter(
    ({ SettingCode }) => SettingCode === 'DiscountBalance',
  );
  const cancelled = cancelledDocuments(uploaded);
  for (const taken of uploaded<DiscountTransaction>('bfruCustomerDiscountTransaction')) {
    // What a cancelled document took stays in the balance.
    if (cancelled.has(`${taken.DocumentTypeID} ${taken.DocumentNumber}`)) continue;
    const balance = balances.find(({ CustomerID }) => CustomerID === taken.CustomerID);
    // The value is kept as text, so it is turned into a number and back. '50' less 20.5 becomes
    // '29.5', and '10' less 12 stops at '0'. Several transactions of one customer add up, as each
    // starts from what the last one wrote.
    if (balance) balance.Value = String(Math.max(0, round(Number(balance.Value) - taken.DiscountVal, 6)));
  }
});
