/** The menu shows what is done, and that other orders still wait. Its codes are those of the company's menu, to the blank. */
import { MenuState } from '../../../../core/menu/menuEntries.ts';
import { waitingOrders } from '../../delivery/readDelivery.ts';
import type { Voucher } from '../../Voucher.ts';
import type { CommitStep } from '../saveVoucher.ts';

/**
 * The waiting orders are read through the same transaction, so this sees what earlier steps have
 * written in it.
 */
const markDone: CommitStep = async (tx, _, { app, voucher }) => {
  const { core, menu } = app;
  const visited = core.getIntSetting('VisitCustomerID', 0);
  // Other orders are looked up only for a delivery. Any other voucher has an empty list here and
  // so ends as Finished.
  const others = voucher.kind.isDelivery ? await waitingOrders(app, tx, voucher.kind, visited) : [];
  const state = others.length > 0 ? MenuState.NotCompleted : MenuState.Finished;
  menu.storeOperationState(tx, menuCodeOf(voucher), state);
};
export default markDone;

function menuCodeOf({ header, kind }: Voucher): string {
  const { featureCode } = kind;
  if (featureCode === 'I') return 'sales-invoice';
  if (kind.hasBasket) return `sales-order${header.orderType === 'freeOrder' ? '.{isFree:true}' : ''}`;
  // The blank before the comma here, and its absence in the next code, are part of the text that
  // is stored.
  if (kind.isReturnRequest) return `sales-invoice.{featureCode:'${featureCode}' , isReturnRequest:1}`;
  if (header.isPreSalesOrder) return `sales-invoice.{featureCode:'${featureCode}',isPreSalesOrder: 1}`;
  if (kind.isPriceQuotation) return 'sales-pricequotation';
  if (kind.isPriceQuotationProcessing) return 'sales-pricequotationprocessing';
  return `sales-invoice.{featureCode:'${featureCode}'}`;
}
