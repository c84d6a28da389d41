/** The menu shows what is done. Its codes are those of the company's menu, to the blank. */
import { MenuState } from '../../../core/menu/menuState.ts';
import type { Voucher } from '../../model/Voucher.ts';
import type { Follow } from '../save.ts';

const markDone: Follow = ({ menu, voucher }) =>
  menu.setMenuOperationState(menuCodeOf(voucher), MenuState.Finished);
export default markDone;

function menuCodeOf({ header, kind }: Voucher): string {
  const { featureCode } = kind;
  if (featureCode === 'I') return 'sales-invoice';
  if (kind.hasBasket) return `sales-order${header.orderType === 'freeOrder' ? '.{isFree:true}' : ''}`;
  if (kind.isReturnRequest) return `sales-invoice.{featureCode:'${featureCode}' , isReturnRequest:1}`;
  if (header.isPreSalesOrder) return `sales-invoice.{featureCode:'${featureCode}',isPreSalesOrder: 1}`;
  if (kind.isPriceQuotation) return 'sales-pricequotation';
  if (kind.isPriceQuotationProcessing) return 'sales-pricequotationprocessing';
  return `sales-invoice.{featureCode:'${featureCode}'}`;
}
