/*
 * Pins down when a voucher needs a code from the customer, and under which type and number he
 * reads of it. Both tables build their vouchers with voucherOf and hand them to the functions
 * under test. The second adds a stamp that holds nothing but numbers, which is all that
 * describeVoucher reads of it.
 */
import { expect, test } from 'vitest';
import { LOYALTY_POINTS } from '../../../../ui/payment/paymentKinds.ts';
import type { Header } from '../../header.ts';
import { startVoucher } from '../../testVoucher.ts';
import type { PricedPart } from '../../voucherKinds.ts';
import type { Stamp } from '../stamp.ts';
import { describeVoucher, needsCode } from './customerChecks.ts';

async function voucherOf(featureCode: string, parts: PricedPart[], header: Partial<Header> = {}) {
  const { voucher, lines } = await startVoucher([{}], { featureCode });
  // The quantities must be entered, since needsCode looks at the totals and not only at the kind.
  for (const part of parts) voucher.enter(lines[0]!, part, { ItemQty: 2 });
  voucher.change(header);
  return voucher;
}
const credit = { invoiceType: 'creditInvoice' } as const;
const points = {
  payments: [{ PaymentTypeID: LOYALTY_POINTS, CurrencyID: 0, Checked: 1, Value: 1 }],
} as const;
const ALL = [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12];

// A row with several reasons expects their union: IR has 2 to 6 for the cash sale, and 8 and 10
// from the return.
test.each<[string, PricedPart[], Partial<Header>, modes: number[]]>([
  ['I', ['Invoice'], {}, [2, 3, 4, 5, 6]],
  ['I', ['Invoice'], points, [2, 3, 4, 5, 6, 12]],
  ['I', ['Invoice'], credit, [2, 3, 4, 5, 6, 7, 8, 9, 10, 11]],
  ['Y', ['Invoice'], {}, [2, 3, 4, 5, 6]],
  ['V', ['Invoice'], {}, []],
  ['R', ['Return'], {}, [3, 5, 8, 10]],
  ['IR', ['Invoice', 'Return'], {}, [2, 3, 4, 5, 6, 8, 10]],
  ['O', ['Order'], {}, [6, 11]],
  ['QUO', ['Order'], {}, []],
])('%s with %j and %o is confirmed by a code in the modes %j', async (code, parts, header, modes) => {
  const voucher = await voucherOf(code, parts, header);
  // Filtering all twelve modes also catches a mode that asks too much. The result ascends, so the
  // rows must too.
  expect(ALL.filter((mode) => needsCode(voucher, mode))).toEqual(modes);
});

const numbers = { invoice: { VouNumber: 'INV1' }, return: { VouNumber: 'RET2' } };

// The return's number comes first, and only IR puts a comma between the two.
test.each([
  ['I', 'cashInvoice', 'INV1', { invoice: numbers.invoice }],
  ['IR', 'Return & Invoice', 'RET2,INV1', numbers],
  ['IF', 'Return & Invoice Form Invoice', 'RET2INV1', numbers],
  ['O', 'Ordertaking', 'ORD3', { order: { VouNumber: 'ORD3' } }],
])('the customer reads of %s: %s %s', async (code, VoucherType, VoucherNumber, numbered) => {
  const voucher = await voucherOf(code, ['Invoice']);
  const stamp = { numbers: numbered } as object as Stamp;
  expect(describeVoucher(voucher, stamp)).toMatchObject({ VoucherType, VoucherNumber });
});
