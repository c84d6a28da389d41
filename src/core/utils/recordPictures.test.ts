/*
 * Checks which path a record's picture gets. Kinds -1 and 0 read the id from the named field; the
 * others take it from the arguments, and a kind without a prefix or a needed id gives an empty
 * text.
 */
import { expect, test } from 'vitest';
import { startRules } from '../product/testRules.ts';

const customer = { PictureID: 'abc' };

test.each([
  ['a picture of this device, small', [customer, 'PictureID', -1], 'images/abc_'],
  ['none was taken', [{}, 'PictureID', 0], ''],
  ['the company’s, as of the last download', [customer, 'Thumbnail', 5, 17], 'media/Customer_17?_m=2026'],
  ['one that needs two ids', [customer, 'Thumbnail', 2, 17, 3], 'media/ItemInfo_17_3?_m=2026'],
  ['and has one', [customer, 'Thumbnail', 2, 17], ''],
  ['a kind without files', [customer, 'Thumbnail', 14, 17], ''],
] as const)('%s', async (_, [record, field, ...ids], name) => {
  const { core, utils } = await startRules();
  core.setSetting('ImgsURLParam', '?_m=2026');
  expect(utils.getImageURL(record, field, ...ids)).toBe(name);
});
