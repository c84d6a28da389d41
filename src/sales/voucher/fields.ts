/** Values that can be typed on a line. Each file in `fields/` has one, or several that belong together. */
import type { Text, Translations } from '../../base/translations.ts';
import type { Answer, KeypadField } from '../../ui/unit-quantity/UnitQuantityConfig.ts';
import type { Line } from '../model/lines.ts';
import type { Part, VoucherKind } from '../model/voucherKinds.ts';
import { kindNames as kindTexts } from '../model/voucherKinds.ts';
import type { InvoiceController } from './InvoiceController.ts';

export interface VoucherField {
  /** Vouchers of a kind with this part offer it. */
  part: Part;
  /** Made when the screen opens. Which voucher it has may change with a download: ask the screen for it. */
  make: (screen: InvoiceController, kind: VoucherKind) => KeypadField<Line>;
}

/** The answer to a run over all places of a list: what refuses one refuses the rest as well, and is said once. */
export const answer = (isTaken: boolean, isRun: boolean): Answer => (isTaken || !isRun ? isTaken : 'endRun');

export const field = (part: Part, make: VoucherField['make']): VoucherField => ({ part, make });

/** Where goods are sold and taken back on one voucher, the name of a value tells for which of them it is. */
export const titleOf = (title: Translations, part: Part, { parts }: VoucherKind): Text =>
  part === 'Return' && parts.length > 1 ? [beside(title, 0), beside(title, 1), beside(title, 2)] : title;
const beside = (title: Translations, language: 0 | 1 | 2): string =>
  `${title[language]} · ${kindTexts.return[language]}`;
