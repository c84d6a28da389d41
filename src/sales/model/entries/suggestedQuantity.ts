/** Fills an invoice with what its customer usually needs. */
import type { App } from '../../../app.ts';
import type { Asker } from '../../../ui/asking/agree.ts';
import type { Line } from '../lines.ts';
import type { Voucher } from '../Voucher.ts';
import type { SoldEntry } from './soldChecks.ts';
import { enterSoldQuantity, enterWantedQuantity } from './soldQuantity.ts';

/** Begins the invoice anew with what is suggested, as far as there is of it. Goods that are entered may keep others out. */
export async function fillInvoiceItemsSuggestedQty(
  run: { app: App; voucher: Voucher },
  isOffered: (line: Line) => boolean,
  asker: Asker<SoldEntry>,
): Promise<void> {
  const { app, voucher } = run;
  voucher.clear();
  const enter = voucher.terms.AllowOnlineInvoice ? enterWantedQuantity : enterSoldQuantity;
  for (const line of voucher.lines) {
    const value = quantityFor(app, line);
    if (value > 0 && isOffered(line)) await enter({ ...run, line, use: 'ItemQty', value }, asker);
  }
}

/** In whole packs where the company wants that: rather one more than was suggested, but none that is not there. */
function quantityFor({ tolka, utils }: App, line: Line): number {
  const {
    InvocieItemSuggestedQty: suggested,
    InvoiceItemPriceUnit1,
    ItemIsService,
    VanQty,
    ViewInSales,
  } = line;
  if (suggested <= 0 || InvoiceItemPriceUnit1 <= 0 || !ViewInSales) return 0;
  const most = tolka.getSetting('MaxQuantity', Number.POSITIVE_INFINITY);
  const there = Math.min(ItemIsService ? Number.POSITIVE_INFINITY : VanQty, most);
  const quantity = Math.min(suggested, there);
  const up = utils.getEnforceMinUnitPolicy(line, quantity, 'Sell', suggested > there);
  return up <= there ? up : utils.getEnforceMinUnitPolicy(line, quantity, 'Sell', true);
}
