/** Who may not order at present, or owes too much, needs a word from the supervisor before a new order begins. */
import type { Check } from '../../ui/asking/agree.ts';
import { HELD_BACK } from '../model/customer/restrictions.ts';
import type { OrderController } from './OrderController.ts';

const mayOrder: Check<OrderController> = ({ voucher }) =>
  voucher.terms.restrictions.some((one) => one.RestrictionOrderTaking === HELD_BACK)
    ? { message: 'CustomerRestrictionOrder', approval: 'ALLOWORDER', covers: 'all' }
    : undefined;

/** From this value of `AllowExceedOutStandingCountLimit` on, open invoices hold nobody up. */
const ALLOWED = 2;

const owesFewInvoices: Check<OrderController> = ({ context, tolka }) => {
  const { mostOpen, open } = context;
  const isChecked = tolka.getSetting('AllowExceedOutStandingCountLimit', ALLOWED) < ALLOWED;
  return isChecked && mostOpen !== null && open.length >= mostOpen
    ? {
        message: 'EXDOUTSTANDINVOrder',
        params: [open.length],
        approval: 'EXDOUTSTANDINV',
        covers: 'all',
      }
    : undefined;
};

export const opening = [mayOrder, owesFewInvoices] as const;
