/** Some customers may only buy in a certain way when a supervisor has seen what. */
import type { App } from '../../../../app.ts';
import { messages } from '../../../../base/translations.ts';
import type { Figures } from '../../../../ui/access-card/approval.ts';
import type { Check } from '../../../../ui/asking/agree.ts';
import { isSaleRestricted } from '../../customer/restrictions.ts';
import { unitTotalOf } from '../../items/unitTotals.ts';
import type { Voucher } from '../../Voucher.ts';
import type { Draft } from '../saveVoucher.ts';

// Objects to an invoice with goods on it when the customer's restrictions apply to its invoice
// type, and names the approval that would allow it. The objection carries the sale twice: as plain
// figures in `covers`, and as a JSON text with names, values and quantities. Both are worked out
// from the voucher anew whenever the check runs.
messages({
  CustomerRestrictionSales: [
    'Sales to this customer need an approval',
    'البيع لهذا العميل يحتاج إلى موافقة',
    'Vendre à ce client demande une autorisation',
  ],
});

/**
 * `ReasonIsHidden` turns the setting round: 1 becomes 0, and everything else becomes 1.
 * `figuresOf` is a constant declared further down, which works because it is only read when the
 * check is called, after the module has loaded.
 */
const isAllowed: Check<Draft> = ({ app, voucher }) =>
  voucher.kind.isInvoice &&
  voucher.totals.InvoiceTotalQty > 0 &&
  isSaleRestricted(voucher.terms.restrictions, voucher.header.invoiceType)
    ? {
        message: 'CustomerRestrictionSales',
        approval: 'ALLOWSALES',
        covers: figuresOf(voucher),
        document: 'invoice',
        details: {
          ReasonIsHidden: app.tolka.getSetting('MustSelectCancelVouReason', 0) === 1 ? 0 : 1,
          ACCustomField9: JSON.stringify(describe(app, voucher)),
        },
      }
    : undefined;
export default isAllowed;

/** What is sold, and for how much. Whoever may buy for cash may not owe it. */
const figuresOf = ({ filled, header, totals }: Voucher): Figures => ({
  [header.invoiceType]: totals.InvoiceItemTotalVal,
  ...Object.fromEntries(filled.map(({ Invoice, ItemNumber }) => [ItemNumber, Invoice.TotalQty])),
});

/**
 * Lists only lines with a `TotalQty` above 0, whereas `figuresOf` takes in all filled lines. Where
 * `IsCWItem` is set, the CW quantities are sent. Otherwise the bonus is `BonusQty` plus `ProQty`,
 * so 2 and 3 are shown as 5.
 */
function describe(app: App, voucher: Voucher) {
  const { filled, totals } = voucher;
  const { InvoiceItemTotalVal: value } = totals;
  const HeaderTotalQty = unitTotalOf(app, voucher, 'Invoice');
  return {
    isConfirmInvoiceAC: true,
    ItemInfo: filled
      .filter(({ Invoice }) => Invoice.TotalQty > 0)
      .map(({ IsCWItem, ItemNameLan1, ItemNumber, Invoice }) => ({
        ItemNameLan1,
        ItemNumber,
        NetValue: Invoice.ItemTotalVal,
        Qty: IsCWItem ? Invoice.ItemCWQty : Invoice.ItemQty,
        Bonus: IsCWItem ? Invoice.ItemBonusTotalCWQty : Invoice.BonusQty + Invoice.ProQty,
      })),
    HeaderInfo: { HeaderNetValue: value, HeaderTotalVal: value, HeaderTotalQty },
  };
}
