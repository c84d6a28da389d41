/** What was requested is brought or fetched as it is. In which state, or of which batch, can be told all the same. */

import { isChosen } from '../../../documents/places.ts';
import type { Line } from '../../model/lines.ts';
import type { Voucher } from '../../model/Voucher.ts';
import type { InvoiceController } from '../InvoiceController.ts';
import { choosePlaces } from '../stock/allocate.ts';

export const isRequested = ({ header: { fetchedRequest, SelectedInvoiceCSRArray } }: Voucher): boolean =>
  fetchedRequest !== null || SelectedInvoiceCSRArray.length > 0;

export function openRequestedLine(screen: InvoiceController, line: Line): unknown {
  const part = screen.voucher.kind.isInvoice ? 'Invoice' : 'Return';
  return isChosen(part === 'Return', line[part].places, line) && line[part].TotalQty > 0
    ? choosePlaces(screen, line, part)
    : screen.core.showMessage('RequestedQtyFixed');
}
