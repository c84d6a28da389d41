/** New orders and requests come with a synchronisation. The company has none for customers whom it does not know yet. */
import type { Customer } from '../../../data/tables/customers.ts';
import type { InvoiceController } from '../InvoiceController.ts';

/** Whether it has ended well. Else the user knows why. */
export async function fetchDocuments(
  { core, sync }: InvoiceController,
  customer: Pick<Customer, 'IsConfirmed'> | undefined,
): Promise<boolean> {
  if (customer?.IsConfirmed === 0) {
    await core.showMessage('OperationNotAllowedForNewCustomers');
    return false;
  }
  const ended = await sync.fullSync({ IncludeMedia: 0, uploadImage: 0 });
  if (!ended.ok) await sync.explain(ended, { name: 'fetchDocuments' });
  return ended.ok;
}
