/** Why money is counted. Each reason is a row: which payments are listed, what they begin with, and what becomes of too much. */
import type { HeldLine } from '../../core/product/heldMoney.ts';
import { CASH } from '../../core/product/heldMoney.ts';

const CHEQUE = 2;

export interface CountKind {
  isListed: (line: HeldLine) => boolean;
  /** Everything counts as entered at first, else nothing. */
  isFullAtFirst: boolean;
  /**
   * What is no cash is there or not: it can be ticked. Without this it is always counted in full. Cash is typed in either case.
   */
  canLeaveOut: boolean;
  /** More than there should be is counted, forgotten, or refused with this message. */
  tooMuch: 'counted' | 'forgotten' | 'EnteredInvalidValue';
  /** The keys of a payment: to type its amount, and to take it whole. */
  keys: readonly [type: string, whole: string];
}

const hasValue = ({ TotalCurrencyValue }: HeldLine): boolean => TotalCurrencyValue > 0;

export const countKinds = {
  /** What a colleague is to get. */
  transfer: {
    isListed: hasValue,
    isFullAtFirst: true,
    canLeaveOut: true,
    tooMuch: 'forgotten',
    keys: ['TransferPaymentValue', 'ExpectedPaymentValue'],
  },
  /** What is there at the end of the day. */
  closing: {
    isListed: () => true,
    isFullAtFirst: true,
    canLeaveOut: false,
    tooMuch: 'counted',
    keys: ['TotalPaymentCountedValue', 'TotalCurrencyValue'],
  },
  /** What is paid into a bank. */
  deposit: {
    isListed: (line) => hasValue(line) && (line.PaymentType === CASH || line.PaymentType === CHEQUE),
    isFullAtFirst: false,
    canLeaveOut: true,
    tooMuch: 'EnteredInvalidValue',
    keys: ['Deposited', 'TotalCurrencyValue'],
  },
  /** What is handed in at the company. */
  collection: {
    isListed: hasValue,
    isFullAtFirst: false,
    canLeaveOut: true,
    tooMuch: 'EnteredInvalidValue',
    keys: ['Deposited', 'TotalCurrencyValue'],
  },
} as const satisfies Record<string, CountKind>;
export type CountReason = keyof typeof countKinds;
