/** The company may want to hear of a document at once. The salesman goes on meanwhile. */
import { isEInvoiced } from '../../model/taxAuthority.ts';
import type { Follow } from '../save.ts';
import { isChecked } from '../stock/orderable.ts';
import type { VoucherScreen } from '../VoucherScreen.ts';

const tellCompany: Follow = (screen) => {
  const { core, sync } = screen;
  const tell = async () => {
    for (const event of eventsOf(screen)) await sync.checkSyncEvent(event);
  };
  tell().catch((error) => core.messages.logDefect(error));
};
export default tellCompany;

function eventsOf(screen: VoucherScreen): string[] {
  const { app, voucher } = screen;
  const cleared = isEInvoiced(app, voucher) ? ['UPLDZATCAVOU'] : [];
  if (voucher.kind.isCustomerStockRequest) return [];
  // An order is cleared or processed; everything else may be both.
  if (isChecked(screen)) return ['UPLDORDERTAKING', ...(cleared.length > 0 ? cleared : ['CONFINVRETACCPRO'])];
  return [...cleared, 'CONFINVRETACCPRO'];
}
