/** How each kind of payment is entered and shown. What is not named here is not taken. */
import type { IconName } from '../../../kit/icon.ts';
import {
  ADVANCE_NOTE,
  ATM,
  CASH,
  CHEQUE,
  CREDIT_CARD,
  GEIDEA,
  GEIDEA_NEARPAY,
  HALA,
  LOYALTY_POINTS,
  TAMARA,
  WALLET,
  WIRE_TRANSFER,
} from '../paymentKinds.ts';

export interface PaymentEntry {
  icon: IconName;
  /** They are entered one by one, each with its number. Others are one amount. */
  hasLines?: true;
}

export const paymentEntries: Readonly<Record<number, PaymentEntry>> = {
  [CASH]: { icon: 'cash' },
  [CHEQUE]: { icon: 'sign', hasLines: true },
  [CREDIT_CARD]: { icon: 'card', hasLines: true },
  [ATM]: { icon: 'card', hasLines: true },
  [WIRE_TRANSFER]: { icon: 'bank', hasLines: true },
  [WALLET]: { icon: 'money' },
  [HALA]: { icon: 'phone' },
  [LOYALTY_POINTS]: { icon: 'gift' },
  [TAMARA]: { icon: 'phone' },
  [GEIDEA]: { icon: 'card' },
  [GEIDEA_NEARPAY]: { icon: 'card' },
  [ADVANCE_NOTE]: { icon: 'money' },
};
