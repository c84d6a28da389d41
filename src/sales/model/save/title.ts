/** How a document is called before and after it is saved. */
import type { NumberedVoucher } from '../../../core/numbering/numbering.ts';
import { amountOf } from '../totals.ts';
import type { Draft } from './saveVoucher.ts';
import type { Stamp } from './stamp.ts';

/** Of the documents that a save makes, the one that it is about. */
export const mainOf = ({ numbers }: Stamp): NumberedVoucher | undefined =>
  numbers.invoice ?? numbers.order ?? numbers.return ?? numbers.distribution;

/** The document, its number, and what it comes to. */
export function titleOf({ app, voucher, stamp }: Pick<Draft, 'app' | 'voucher' | 'stamp'>): string[] {
  const vou = mainOf(stamp);
  const amount = amountOf(voucher.kind, voucher.totals);
  const isReturn = vou !== undefined && vou === stamp.numbers.return;
  const total = stamp.numbers.distribution
    ? app.core.getText('itemCount', [voucher.filled.length])
    : `${app.utils.moneyText(isReturn ? Math.abs(amount) : amount)}\u00a0${app.core.getSetting('CurrencySymbol', '')}`;
  // Of gifts it is no matter whether their invoice is one for cash.
  const { isGiftDelivery, name } = voucher.kind;
  const title = vou && !isGiftDelivery ? app.core.lan(vou, 'VouTypeName') : app.core.getText(name);
  return [title, vou?.VouNumber ?? '', total];
}
