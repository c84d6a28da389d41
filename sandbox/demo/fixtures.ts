/** What the company lends to shops, and which of them have it. */
import {
  bfrdCustomerFixture,
  bfrdFixtureItem,
  bfrdFixtureStatus,
  bfrdFixtureUsage,
} from '../../src/data/tables/fixtures.ts';
import { ItemType } from '../../src/data/tables/items.ts';
import { bfrdCustomerSetting } from '../../src/data/tables/settings.ts';
import { inLan, rows } from '../data.ts';
import { customerOnRoute, everyCustomer } from './customers.ts';
import type { Days } from './days.ts';
import { demo } from './demo.ts';
import { dueWork } from './visits.ts';

/**
 * Builds the rows for equipment lent to shops: the items themselves, the lists of usages and
 * conditions, one customer setting and the lendings. The item constants feed both the item table
 * and the lendings, so both carry the same ids and names. One customer, picked by his place on the
 * route, gets a mixed set, and some others get a single fridge.
 */
const fixture = (ItemID: number, ItemTypeID: number, names: Parameters<typeof inLan>[1]) => ({
  ItemID,
  ItemNumber: `FX-${ItemID - 9000}`,
  ...inLan('ItemName', names),
  ItemTypeID,
  ItemUnitListID: 1,
  ItemUnitBarcode1: `6281000${ItemID}10`,
});

/**
 * The number and the barcode follow from the id: 9001 gives FX-1 and 6281000900110. Ids have to
 * stay above 9000, or the number after FX- is zero or negative.
 */
const FRIDGE = fixture(9001, ItemType.serial, ['Drinks fridge', 'ثلاجة مشروبات', 'Réfrigérateur à boissons']);
const STAND = fixture(9002, ItemType.plain, ['Display stand', 'حامل عرض', 'Présentoir']);
const FREEZER = fixture(9003, ItemType.serial, [
  'Ice cream freezer',
  'فريزر آيس كريم',
  'Congélateur à glaces',
]);
/**
 * The parasol and the coffee machine are in the item table, but no lending below uses them.
 */
const PARASOL = fixture(9004, ItemType.plain, ['Parasol', 'مظلة', 'Parasol']);
const COFFEE = fixture(9005, ItemType.serial, ['Coffee machine', 'ماكينة قهوة', 'Machine à café']);

/**
 * The lookup rows and the lendings take their ids from these constants, so a lending cannot point
 * to a usage or condition that has no row.
 */
export const FixtureUsage = { ours: 1, shared: 2, unused: 3 } as const;
export const FixtureStatus = { good: 1, damaged: 2, broken: 3 } as const;

/** One that stands in a shop, since the company has looked at it the last time. */
const lent = (
  days: Days,
  CustomerID: number,
  { ItemNumber: _, ...item }: ReturnType<typeof fixture>,
  ItemBatch: string,
  FixtureQty = 1,
) => ({
  ...item,
  CustomerID,
  ItemBatch,
  FixtureQty,
  FixtureUsageID: FixtureUsage.ours,
  FixtureStatusID: FixtureStatus.good,
  LastCheckDate: days.at(-30, 11),
  ItemIsExist: 1 as const,
});

export default demo(({ days }) => {
  // The same id serves the setting, the three lendings and the filter. Without its exclusion
  // there, he would get a second fridge whenever his id leaves 3 when divided by 7. His serial
  // FR-20417 cannot clash with a generated one, since 417 leaves 4.
  const checked = customerOnRoute(days, dueWork.fixtures);
  return [
    rows(bfrdFixtureItem, [FRIDGE, STAND, FREEZER, PARASOL, COFFEE]),
    rows(bfrdFixtureUsage, [
      usage(FixtureUsage.ours, ['Only our goods', 'بضاعتنا فقط', 'Nos produits seuls']),
      usage(FixtureUsage.shared, ['Goods of others too', 'مع بضاعة غيرنا', "Avec d'autres produits"]),
      usage(FixtureUsage.unused, ['Not in use', 'غير مستخدم', 'Inutilisé']),
    ]),
    rows(bfrdFixtureStatus, [
      status(FixtureStatus.good, ['Good', 'جيد', 'Bon état']),
      status(FixtureStatus.damaged, ['Damaged', 'متضرر', 'Abîmé']),
      status(FixtureStatus.broken, ['Out of order', 'معطل', 'En panne']),
    ]),
    // Whoever wants to take something back from him asks his supervisor.
    rows(bfrdCustomerSetting, [
      { CustomerID: checked, SettingCode: 'AllowDeleteFixtureItem', Value: '0', ValueType: 'int' },
    ]),
    rows(bfrdCustomerFixture, [
      lent(days, checked, FRIDGE, 'FR-20417'),
      lent(days, checked, FREEZER, 'FZ-3308'),
      lent(days, checked, STAND, '', 3),
      // Others have a fridge as well, each with a serial of its own: FR-20101, FR-20108 …
      ...everyCustomer
        .filter((CustomerID) => CustomerID !== checked && CustomerID % 7 === 3)
        .map((CustomerID) => lent(days, CustomerID, FRIDGE, `FR-20${CustomerID}`)),
    ]),
  ];
});

/**
 * This and the next constant are set only once the module has run to its end, so the function
 * above must not be called earlier.
 */
const usage = (FixtureUsageID: number, names: Parameters<typeof inLan>[1]) => ({
  FixtureUsageID,
  ...inLan('FixtureUsageDesc', names),
});
const status = (FixtureStatusID: number, names: Parameters<typeof inLan>[1]) => ({
  FixtureStatusID,
  ...inLan('FixtureStatusDesc', names),
});
