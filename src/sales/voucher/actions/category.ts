/** Narrows the items by their categories. */
import type { VoucherAction } from '../actions.ts';
import texts from '../texts.ts';

const category: VoucherAction = {
  key: 'Category',
  icon: 'filter',
  text: texts.categories,
  // Before any choice `categories` is undefined, which shows the key as not pressed.
  isOn: ({ pages }) => pages.items.categories?.catFilterIsChanged === 1,
  async tap(screen) {
    const { items } = screen.pages;
    const { totals } = screen.voucher;
    // Put aside before the filter is lifted, so that the panel can mark it and closing the panel
    // without a choice can bring it back.
    const before = items.categories;
    items.chooseCategories(undefined);
    const chosen = await screen.core.addPanelModal('core-itemcategory', {
      itemStore: { rows: [...screen.itemStore.rows] },
      CheckedItems: before,
      TotalQty: totals.InvoiceItemQty - totals.ReturnItemQty,
      NumberOfItems: totals.NumberOfItems,
      TotaLValue: totals.TotaLValue,
    });
    // An undefined answer restores the former choice; without this line the list would stay
    // unfiltered.
    items.chooseCategories(chosen ?? before);
  },
};
export default category;
