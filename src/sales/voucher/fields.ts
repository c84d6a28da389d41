/** Values that can be typed on a line. Each file in `fields/` has one, or several that belong together. */
import type { Field } from '../../ui/unit-quantity/fields.ts';
import type { Part } from '../model/kinds.ts';
import type { Line } from '../model/lines.ts';
import type { InvoiceController } from './InvoiceController.ts';

export interface VoucherField {
  /** Vouchers of a kind with this part offer it. */
  part: Part;
  /** Made when the screen opens. Which voucher it has may change with a download: ask the screen for it. */
  make: (screen: InvoiceController) => Field<Line>;
}

export const field = (part: Part, make: VoucherField['make']): VoucherField => ({ part, make });
