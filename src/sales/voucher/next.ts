/**
 * The way from the item list to the summary. Each step is a check in a file of `next/`: it lets the voucher pass, refuses it, asks
 * something, or wants another page to be passed first. That page goes on with `goOn` when it is done, which begins again with
 * the first step.
 */
import { agree, type Checks } from '../model/asking.ts';
import { inOrder } from '../model/inOrder.ts';
import type { InvoiceController } from './InvoiceController.ts';

const steps = inOrder<Checks<InvoiceController>>(
  [
    'basket',
    'saleType',
    'options',
    'warehouseStock',
    'orderDiscount',
    'wholeDiscount',
    'maxDiscount',
    'earlierInvoices',
    'returnValue',
    'returnStock',
    'returnLimits',
    'promotions',
    'vanStock',
    'loyaltyDiscount',
  ],
  import.meta.glob<{ default: Checks<InvoiceController> }>('./next/*.ts', { eager: true }),
).flat();

export async function goOn(screen: InvoiceController): Promise<void> {
  if (await mayGoOn(screen)) await screen.lead('summary');
}

export async function mayGoOn(screen: InvoiceController): Promise<boolean> {
  const { voucher } = screen;
  const isAgreed = await agree(steps, screen, screen.asker);
  if (isAgreed) voucher.isRenewed = false;
  return isAgreed;
}
