import { madeInVisit } from '../../../src/core/product/saveDocument.ts';
import { writeFixtureRequest } from '../../../src/merch/fixture-request/savedRequest.ts';
import { documentKind } from '../documentKind.ts';

export default documentKind((app, random) =>
  app.tolka.saveDocument(async (_, save) => {
    const vou = await save.takeNumber('FIXTUREREQ');
    await writeFixtureRequest(save, {
      vou,
      CustomerID: 1 + random.below(5),
      date: save.date,
      fiscDate: save.fiscDate,
      madeBy: madeInVisit(save),
      note: '',
      wanted: [1, 2, 3].slice(random.below(4)).map((ItemID) => ({
        ItemID,
        ItemUnitListID: 1,
        FixtureRequestQty: 1 + random.below(5),
      })),
    });
    return vou;
  }),
);
