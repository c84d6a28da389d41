/*
 * Takes an item through a voucher screen to its draft, and checks the first two tables handed to
 * printing. The case without a buyer expects a street address in the header, the other two the
 * buyer's name and his mobile number in the address field.
 */
import { expect, test } from 'vitest';
import { nobody } from '../sales/model/header.ts';
import { openVoucherScreen, tapAll } from '../sales/voucher/testScreen.ts';
import type { PrintRequest } from './printData.ts';

const Omar = { CustomerName: 'Omar', CustAddressLan1: '0500000000' };
const address = 'Al Malaz, Central Riyadh, Riyadh, Saudi Arabia';

test.each([
  [
    'O',
    false,
    {
      SalesmanNameLan1: 'Nadia',
      CustAddressLan1: address,
      TaxBonusApplicable: 1,
      CashOnDelieveryDescLan1: 'Yes',
    },
    { UnitPrice: 11.76 },
  ],
  ['O', true, { SalesmanNameLan1: 'Nadia', ...Omar }, {}],
  ['D', true, { SalesmanNameLan1: 'Sami Haddad', ...Omar }, { ItemDistUnitLan1: 'Piece' }],
] as const)(
  'before goods come, papers say who asks whom for them: %s, at a counter: %s',
  async (featureCode, isAtCounter, header, line) => {
    const { screen, t } = await openVoucherScreen({ featureCode }, { TaxBonusApplicable: 1 });
    // The case with D expects Sami Haddad all the same, so the salesman on that paper does not
    // follow this name.
    await t.rows("UPDATE bfrdHHUser SET HHUserDescLan1 = 'Nadia'");
    // He may print drafts of orders alone. What he finds in a shop needs no such right.
    await t.rows(
      'UPDATE bfrdHHUserPrivilegeVou SET Privilege = 31, HolidayPrivilege = 31 WHERE VouType <> 1',
    );
    if (isAtCounter) {
      const buyer = {
        ...nobody,
        POSCustomerID: 4,
        POSCustomerName: 'Omar',
        POSCustomerMobileNo: '0500000000',
      };
      await t.run(() => screen.voucher.change({ selectedPOSCustomerDetail: buyer }));
    }
    await t.tap('item', 'Still water 600 ml');
    await tapAll(t, '2', 'ok', 'Next', 'PrintDraft');
    const { printData } = t.app.core.activePanel!.config as PrintRequest;
    // Lists must agree in length, while rows may have further fields: so there is just one header
    // and one line, and their tables come first in `printData`.
    expect(Object.values(printData).slice(0, 2)).toMatchObject([[header], [line]]);
    // Nothing was sold to him yet.
    expect(await t.app.data.objects.get('POSCustomers', 'POSCUS')).toBeUndefined();
  },
);
