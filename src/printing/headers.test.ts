/*
 * Checks who answers for an invoice under different values of `InvoiceLiabilityOwner`, and which
 * areas around a customer reach the header. Each test starts an app with just the tables it needs.
 */
import { expect, test } from 'vitest';
import { settings, startRules } from '../core/product/testRules.ts';
import { geoLevels, inAll, liableOwner } from './headers.ts';

const names = (field: string, name: string | null) => inAll(field, (n) => name && `${name} ${n}`);
const salesman = names('SalesmanName', 'Sami');
const ofOrder = names('OrderOwnerDesc', 'Omar');
const ofCustomer = names('CustomerOwnerDesc', 'Carla');

// Only a name in the first language makes an owner known: in the second row Omar lacks it, so
// Carla answers. Value 5 has no list of owners, so `liableOwner` returns nothing and the field
// stays.
test.each([
  [1, { ...ofOrder, ...ofCustomer }, 'Omar 2'],
  [1, { ...names('OrderOwnerDesc', null), OrderOwnerDescLan2: 'Omar', ...ofCustomer }, 'Carla 2'],
  [1, {}, 'Sami 2'],
  [2, ofCustomer, 'Sami 2'],
  [3, { ...ofOrder, ...ofCustomer }, 'Carla 2'],
  [4, { ...ofOrder, ...ofCustomer }, 'Sami 2'],
  [5, { LiableOwnerDescLan2: 'as it was' }, 'as it was'],
])('with InvoiceLiabilityOwner %i and %j, %s answers for an invoice', async (value, owners, liable) => {
  const app = await startRules({ bfrdSetting: settings({ InvoiceLiabilityOwner: value }) });
  const header = { CustomerID: 1, ...salesman, ...owners };
  expect({ ...header, ...liableOwner(app, header) }).toHaveProperty('LiableOwnerDescLan2', liable);
});

test('a customer lies in up to ten areas, and nothing is said of an area that nobody knows', async () => {
  // Each area lies in the one before it, so eleven others are around area 12.
  const areas = Array.from({ length: 12 }, (_, index) => ({
    GeoID: index + 1,
    GeoParentID: index,
    GeoLevelNo: index + 1,
    GeoDescLan1: `Area ${index + 1}`,
  }));
  const levels = areas.map(({ GeoLevelNo }) => ({ GeoLevelNo, GeoLevelDescLan1: `Level ${GeoLevelNo}` }));
  const app = await startRules({ bfrdGeo: areas, bfrdGeoLevel: levels });
  const [found, unknown] = await app.data.transaction((tx) =>
    Promise.all([geoLevels(tx, 12), geoLevels(tx, 99)]),
  );
  expect(found).toMatchObject({ Geo12DescLan1: 'Area 12', GeoLevel3DescLan1: 'Level 3' });
  // Ten levels, 12 down to 3, give four fields each, which makes 40. Names that are undefined
  // count too, since their keys exist.
  expect([Object.keys(found).length, found.Geo2DescLan1, unknown]).toEqual([40, undefined, {}]);
});
