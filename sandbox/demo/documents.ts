/** Some customers write their own orders, with their own numbers and units. */
import { bfrdCustomerItemInfo } from '../../src/data/tables/customerItems.ts';
import { bfrdSetting } from '../../src/data/tables/settings.ts';
import { rows, setting } from '../data.ts';
import { items } from './catalogue.ts';
import { everyCustomer } from './customers.ts';
import { demo } from './demo.ts';

/** Boxed goods that nothing else is said about. */
const written = items.filter(({ packs, free }) => packs.length > 1 && !free).slice(8, 12);

export default demo(() => [
  rows(
    bfrdCustomerItemInfo,
    everyCustomer.flatMap((CustomerID) =>
      written.map(({ ItemID, packs }) => ({
        CustomerID,
        ItemID,
        CustomerItemNumber: `B-${ItemID}`,
        CustomerUnit1: 'PCS',
        CustomerUnit1ToSmallest: 1,
        CustomerUnit2: 'BOX',
        CustomerUnit2ToSmallest: packs[0]!,
      })),
    ),
  ),
  rows(bfrdSetting, [
    setting('OCRInMobileOperations', 1),
    setting('AIDocumentServiceURL', '/TolkaService.svc'),
  ]),
]);
