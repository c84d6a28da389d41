/** A replaced device goes on with the chain of e-invoices where the last one ended. */
import type { ZatcaVoucher } from '../../src/data/tables/einvoice.ts';
import type { Owner } from '../../src/data/tables/owner.ts';
import { tableOf } from '../data.ts';
import { effect } from '../effect.ts';

export default effect((data, { uploaded }) => {
  const [last] = uploaded<ZatcaVoucher>('bfruZatcaVoucher').sort(
    (a, b) => Number(b.VoucherCounter) - Number(a.VoucherCounter),
  );
  if (!last?.VoucherCounter) return;
  for (const owner of tableOf<Owner>(data, 'bfrdOwner')) {
    owner.ZatcaInvoiceCounter = last.VoucherCounter;
    owner.ZatcaInvoiceHash = last.VoucherHash;
  }
});
