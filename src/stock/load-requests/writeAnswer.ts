/**
 * Writes what the salesman answers to a load that a warehouse has asked for: every line, accepted or not. What he accepts moves the van's stock,
 * into the van or out of it, as its stores say.
 */
import type { App } from '../../app.ts';
import type { DocumentSave } from '../../core/product/saveDocument.ts';
import { refuseDoubled, shortItem } from '../../core/product/vanStock.ts';
import type { Transaction } from '../../data/database/Transaction.ts';
import type { LoadRequest } from '../../data/tables/loadRequests.ts';
import { piecesOf } from '../../documents/Goods.ts';
import { broughtIn, takenFromVan } from '../../documents/vanMoves.ts';
import { readVanPlaces } from '../../documents/vanPlaces.ts';
import { keepBatch } from '../document/keepBatch.ts';
import { areAllOf, Decision, type RequestLine, readWaitingRequests } from './queries.ts';
import { batchOf, saveRequest } from './saveRequest.ts';

/** Goods that leave the van count below 0. */
export const signOf = ({ TransferorStoreID }: RequestLine, vanStore: number | null | undefined): 1 | -1 =>
  vanStore && TransferorStoreID === vanStore ? -1 : 1;

interface LoadAnswer {
  request: LoadRequest;
  lines: readonly RequestLine[];
  /**
   * Where this is null, undefined or 0, `signOf` answers 1 for each line, so whatever is accepted
   * counts as brought into the van.
   */
  vanStore: number | null | undefined;
}

export async function writeAnswer(
  app: App,
  tx: Transaction,
  save: DocumentSave,
  { lines, request, vanStore }: LoadAnswer,
): Promise<void> {
  // The barcode is saved with the answer but is not part of the key; year, type and number name
  // the header row that is updated below.
  const { LoadRequestBarcode, LoadRequestNumber, LoadRequestType, YearID } = request;
  const name = { YearID, LoadRequestType, LoadRequestNumber };
  const isWaiting = (await readWaitingRequests(tx)).some(
    (one) => one.YearID === YearID && one.LoadRequestNumber === LoadRequestNumber,
  );
  if (!isWaiting) save.refuse('NoLoadRequests');
  if (!(await areAllOf(tx, request, lines))) save.refuse('LoadRequestHasChanged');

  // Refused lines are written too, with IsConfirmed 0. The filter on accepted lines comes after
  // this, and only for the stock.
  await saveRequest(
    save,
    { ...name, LoadRequestBarcode, LoadRequestStatusID: 'A', serial: 0 },
    lines.map((line) => ({
      ...line,
      ItemUnitListID: 0,
      IsConfirmed: line.IsSelected === Decision.accepted ? 1 : 0,
    })),
  );
  // It waits for him no more, also after a download (`waitingOrders.ts`).
  await tx.updateData({ bfrdLoadRequestHeader: [{ pk: name, dt: { LoadRequestStatusID: 'A' } }] });

  // From here on refused lines play no part. If he accepts nothing, the batches are skipped and
  // `moves` is empty.
  const accepted = lines.filter(({ IsSelected }) => IsSelected === Decision.accepted);
  for (const line of accepted)
    await keepBatch(tx, {
      ...batchOf(line),
      ItemID: line.ItemID,
      BatchNumber: line.BatchNumber ?? line.ItemBatch,
    });
  // Each place is a copy of its line with the pieces worked out from ItemQty, so the line that was
  // saved above stays as it is.
  const moving = accepted.map((line) => ({
    line,
    place: { ...line, ItemCWQty: piecesOf(line, line.ItemQty) },
  }));
  const comesIn = ({ line }: { line: RequestLine }) => signOf(line, vanStore) === 1;
  // The places are read before `moveVanStock` runs, so what leaves is taken from the stock as it
  // stood before this answer.
  const leaving = takenFromVan(
    await readVanPlaces(tx),
    moving.filter((one) => !comesIn(one)),
  );
  const moves = [...moving.filter(comesIn).map(broughtIn), ...leaving];
  // Both directions go in one call, under the request's own type and number.
  await app.tolka.moveVanStock(tx, { VouTypeID: LoadRequestType, VouNumber: LoadRequestNumber }, moves);
  // Goods that come in cannot leave the van short, so a plain load skips this question.
  const short = leaving.length > 0 ? await shortItem(tx, leaving) : undefined;
  if (short) save.refuse('VanHoldsLess', app.core.lan(short, 'ItemName'));
  await refuseDoubled(tx, save, moves);
  await save.demand(app.action.ConfirmLoadRequest(tx, LoadRequestType, LoadRequestNumber, save.date));
}
