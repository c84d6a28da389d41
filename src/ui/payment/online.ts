/** Payments that a terminal or a gateway takes while the document is saved. */
import type { PaidLine, Payment } from './payment.ts';
import { GEIDEA, GEIDEA_NEARPAY, HALA, TAMARA } from './paymentKinds.ts';

const CHARGED_AT_SAVE: readonly number[] = [HALA, TAMARA, GEIDEA, GEIDEA_NEARPAY];

export const onlinePayments = ({ lines }: Pick<Payment, 'lines'>): PaidLine[] =>
  lines.filter(
    ({ Checked, PaymentTypeID, Value }) =>
      Checked === 1 && Value > 0 && CHARGED_AT_SAVE.includes(PaymentTypeID),
  );
