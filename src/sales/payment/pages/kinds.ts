/** How each kind of payment is entered and shown. What is not named here is not taken on a voucher. */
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
  /** Payments one by one, each with its number; one amount; or taken by a device as soon as it is entered. */
  entry: 'lines' | 'amount' | 'wallet';
}

export const paymentEntries: Readonly<Record<number, PaymentEntry>> = {
  [CASH]: { icon: 'cash', entry: 'amount' },
  [CHEQUE]: { icon: 'sign', entry: 'lines' },
  [CREDIT_CARD]: { icon: 'card', entry: 'lines' },
  [ATM]: { icon: 'card', entry: 'lines' },
  [WIRE_TRANSFER]: { icon: 'bank', entry: 'lines' },
  [WALLET]: { icon: 'money', entry: 'wallet' },
  [HALA]: { icon: 'phone', entry: 'amount' },
  [LOYALTY_POINTS]: { icon: 'gift', entry: 'amount' },
  [TAMARA]: { icon: 'phone', entry: 'amount' },
  [GEIDEA]: { icon: 'card', entry: 'amount' },
  [GEIDEA_NEARPAY]: { icon: 'card', entry: 'amount' },
  [ADVANCE_NOTE]: { icon: 'money', entry: 'amount' },
};
