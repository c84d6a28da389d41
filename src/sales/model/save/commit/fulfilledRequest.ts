/** Goods that were asked to be fetched have been, once: the customer has one request less. */
import type { ReturnHeader } from '../../../../data/tables/returns.ts';
import { endPickup, fetchedRequests } from '../../requests/pickups.ts';
import type { CommitStep } from '../draft.ts';

const endRequest: CommitStep = async (tx, save, { rows, voucher }) => {
  const [header] = (rows.bfruReturnHeader ?? []) as ReturnHeader[];
  const { DocumentNumber, DocumentType } = header ?? {};
  if (!DocumentType || !DocumentNumber) return;
  const { CustomerID } = voucher.terms;
  const fetched = await fetchedRequests(tx, CustomerID, DocumentType);
  if (fetched.filter((number) => number === DocumentNumber).length > 1) {
    save.refuse('RequestIsClosed', DocumentNumber);
  }
  await endPickup(tx, CustomerID);
};
export default endRequest;
