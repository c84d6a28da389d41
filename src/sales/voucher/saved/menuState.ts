/** The menu shows what is done. Its codes are those of the company's menu, to the blank. */
import { MenuState } from '../../../core/menu/menuState.ts';
import type { Follow } from '../save.ts';

const markDone: Follow = ({ menu, voucher: { header, kind } }) => {
  const code =
    kind.featureCode === 'I'
      ? 'sales-invoice'
      : kind.isPriceQuotation
        ? 'sales-pricequotation'
        : kind.isPriceQuotationProcessing
          ? 'sales-pricequotationprocessing'
          : `sales-invoice.{featureCode:'${kind.featureCode}'${header.isPreSalesOrder ? ',isPreSalesOrder: 1' : ''}}`;
  menu.setMenuOperationState(code, MenuState.Finished);
};
export default markDone;
