/**
 * The way from the item list to the summary. Each step is a check in a file of `next/`: it lets the voucher pass, refuses it, asks
 * something, or wants another page to be passed first. That page goes on with `goOn` when it is done, which begins again with
 * the first step.
 */
import { agree, type Check } from '../../ui/asking/agree.ts';
import type { InvoiceController } from './InvoiceController.ts';
import basket from './next/basket.ts';
import earlierInvoices from './next/earlierInvoices.ts';
import loyaltyDiscount from './next/loyaltyDiscount.ts';
import maxDiscount from './next/maxDiscount.ts';
import options from './next/options.ts';
import orderDiscount from './next/orderDiscount.ts';
import promotions from './next/promotions.ts';
import returnLimits from './next/returnLimits.ts';
import returnStock from './next/returnStock.ts';
import returnValue from './next/returnValue.ts';
import saleType from './next/saleType.ts';
import vanStock from './next/vanStock.ts';
import warehouseStock from './next/warehouseStock.ts';
import wholeDiscount from './next/wholeDiscount.ts';

const steps: readonly Check<InvoiceController>[] = [
  basket,
  saleType,
  options,
  warehouseStock,
  orderDiscount,
  wholeDiscount,
  maxDiscount,
  earlierInvoices,
  returnValue,
  returnStock,
  returnLimits,
  promotions,
  vanStock,
  loyaltyDiscount,
].flat();

export async function goOn(screen: InvoiceController): Promise<void> {
  if (await mayGoOn(screen)) await screen.lead('summary');
}

export async function mayGoOn(screen: InvoiceController): Promise<boolean> {
  const { voucher } = screen;
  const isAgreed = await agree(steps, screen, screen.asker);
  if (isAgreed) voucher.isRenewed = false;
  return isAgreed;
}
