/** Whether a fixture may be taken back from a customer: the company says so for each of them, and a supervisor may have to allow it. */
import type { App } from '../../app.ts';
import type { Check } from '../../ui/asking/agree.ts';
import type { Fixture } from './FixtureCheck.ts';

/** The values of `AllowDeleteFixtureItem` of a customer. */
const TakeBack = { approved: 0, asked: 1, never: 2 } as const;

interface TakenBack {
  app: App;
  customer: { CustomerID: number };
  line: Fixture;
}

export const mayTakeBack: Check<TakenBack> = ({ app: { core, data, tolka }, customer, line }) => {
  const params = [core.lan(line, 'ItemName')];
  const mode = tolka.getCustomerSetting('AllowDeleteFixtureItem', customer.CustomerID, TakeBack.never);
  if (mode === TakeBack.asked) return { message: 'DeleteItem', params, isQuestion: true };
  if (mode !== TakeBack.approved) return { message: 'AllowedFixtureTakingBack', params };
  if (tolka.getSetting('AllowDeleteFixtureItem', 0) !== 0) return undefined;
  return {
    message: 'DeleteFixItem',
    params,
    approval: 'DELETEFIXITEM',
    covers: { [line.ItemBatch]: 1 },
    details: {
      reasons: 'never',
      ACCustomField5: line.ItemBatch,
      ACCustomField9: String(line.AvailableFixtureQty ?? ''),
    },
    readDetails: async () => {
      const user = await data.transaction((tx) => tolka.getHHUser(tx));
      return { ACCustomField6: user?.HHUserID ?? null, ACCustomField8: user?.HHUserName ?? null };
    },
  };
};
