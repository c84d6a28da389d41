/*
 * Saves a shop's request for up to three fixtures, 1 to 5 of each. Dropping 0 items keeps all
 * three and dropping 3 leaves none, so a request for nothing is saved too.
 */
import { writeFixtureRequest } from '../../../src/merch/fixture-request/savedRequest.ts';
import { documentKind } from '../documentKind.ts';
import { newShopCheck } from '../newShopCheck.ts';

export default documentKind((app, random) =>
  app.tolka.saveDocument(async (_, save) => {
    const document = await newShopCheck(save, 'FIXTUREREQ', random);
    await writeFixtureRequest(save, {
      ...document,
      note: '',
      wanted: [1, 2, 3].slice(random.below(4)).map((ItemID) => ({
        ItemID,
        ItemUnitListID: 1,
        FixtureRequestQty: 1 + random.below(5),
      })),
    });
    return document.vou;
  }),
);
