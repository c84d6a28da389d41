/** Whatever is changed about goods that come back from an invoice, nobody gets more for them than he has paid. */
import { messages } from '../../../base/translations.ts';
import type { Check } from '../../../ui/asking/agree.ts';
import { startPrices } from '../../model/items/startPrices.ts';
import type { Line } from '../../model/lines.ts';
import type { Voucher } from '../../model/Voucher.ts';
import type { InvoiceController } from '../InvoiceController.ts';

messages({
  ReturnOverPaid: [
    'That is more than the customer paid\n{0}',
    'هذا أكثر مما دفعه العميل\n{0}',
    "C'est plus que ce que le client a payé\n{0}",
  ],
  'ReturnOverPaid.more': [
    'Correct the price, the discount or the tax of what comes back.',
    'صحح السعر أو الخصم أو الضريبة للأصناف المرتجعة.',
    'Corrigez le prix, la remise ou la taxe de ce qui revient.',
  ],
});

/** Compared with what it would be had nobody entered a price. */
const isOverPaid = (voucher: Voucher, line: Line): boolean => {
  if (line.ReturnItemQty === 0 || !(line.rfi ?? line.rfmi?.length)) return false;
  const prices = Object.keys(startPrices(line, 'Return', voucher.terms));
  const asSold = voucher.totalsWith(
    line,
    'Return',
    Object.fromEntries(prices.map((name) => [name, undefined])),
  );
  return voucher.totals.ReturnItemTotalVal > asSold.ReturnItemTotalVal;
};

const isWorthIt: Check<InvoiceController> = ({ core, voucher }) => {
  const over = voucher.filled.filter((line) => isOverPaid(voucher, line));
  return over.length > 0
    ? { message: 'ReturnOverPaid', params: [over.map((line) => core.lan(line, 'ItemName')).join('\n')] }
    : undefined;
};
export default isWorthIt;
