/*
 * Replaces the contents of one stock request that still has status 'N' with a newly drawn draft,
 * under the type and number it already has. The candidates are listed in one transaction, but the
 * request is read again inside the one that saves, so nothing is written if it can no longer be
 * read there.
 */
import type { StockRequest } from '../../../src/data/tables/stockRequests.ts';
import { readSavedRequest } from '../../../src/stock/document/savedRequest.ts';
import { stockRequest, unloadRequest } from '../../../src/stock/document/stockKinds.ts';
import { documentKind } from '../documentKind.ts';
import { draftOf } from './stockRequests.ts';

/** He thinks again about what he has asked for, as long as the company does not have it. */
export default documentKind(
  async (app, random) => {
    const { data, tolka } = app;
    const requests = await data.transaction((tx) =>
      tx.getData<StockRequest, []>({ text: "SELECT * FROM bfruSRHeader WHERE SRStatus = 'N'" }),
    );
    const request = random.pick(requests);
    if (!request) return;
    // SRType 77 gives index 0, stockRequest, and 78 gives index 1, unloadRequest; these two types
    // are the only ones with an entry.
    const kind = [stockRequest, unloadRequest][request.SRType - 77]!;
    const name = { VouTypeID: request.SRType, VouNumber: request.SRNumber };
    const draft = { ...(await draftOf(app, kind, random)), isEdit: true };
    await tolka.saveDocument(async (tx, save) => {
      const { vou } = await save.demand(tolka.getOwnerVou(tx, kind.code));
      const saved = await readSavedRequest(tx, name, vou);
      if (saved) await kind.write(tx, save, draft, { vou: saved.vou, signed: {} });
      return true;
    });
  },
  undefined,
  { changesEarlier: 1 },
);
