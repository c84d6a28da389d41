/** Where a voucher holds goods of one line of business, it has to be known which. */
import { messages, texts } from '../../../base/translations.ts';
import type { Check } from '../../../ui/asking/agree.ts';
import type { InvoiceController } from '../InvoiceController.ts';

messages({
  NoLOBItems: [
    'There are no items of this line of business',
    'لا توجد أصناف لخط العمل هذا',
    "Il n'y a pas d'articles de cette branche",
  ],
});

const names = texts({
  which: ['Line of business', 'خط العمل', "Branche d'activité"],
});

/**
 * The value of `ItemLineOfBusinessAllowMix` with which a voucher is not bound to one line of
 * business.
 */
const MAY_MIX = 2;

const isChosen: Check<InvoiceController> = (screen) => {
  const { context, core, tolka, voucher } = screen;
  // Both settings fall back to 0, with opposite effects: an unset mode switches the question off,
  // while an unset mix setting keeps it on.
  const isParted =
    voucher.kind.isOfOneLineOfBusiness &&
    tolka.getSetting('ItemLineOfBusinessMode', 0) !== 0 &&
    tolka.getSetting('ItemLineOfBusinessAllowMix', 0) !== MAY_MIX;
  const [first, second] = context.linesOfBusiness;
  if (!isParted || !first || voucher.header.LOBID !== null) return undefined;
  return {
    message: 'NoLOBItems',
    fetch: async () => {
      // A menu is shown from two lines of business upwards; a single one is taken without asking.
      const chosen = second
        ? await core.showMenuList({
            rows: context.linesOfBusiness,
            valueField: 'LOBID',
            displayField: 'LOBDesc',
            title: screen.text(names.which),
          })
        : first;
      if (!chosen) return false;
      voucher.change({ LOBID: chosen.LOBID });
      // Filtering comes after the header has changed, so that the list follows the chosen `LOBID`.
      screen.itemList.filter();
      return true;
    },
  };
};

/**
 * A null `LOBID` passes, since an empty list then has nothing to do with a line of business.
 */
const hasItems: Check<InvoiceController> = ({ itemStore, voucher }) =>
  voucher.header.LOBID !== null && itemStore.rows.length === 0 ? { message: 'NoLOBItems' } : undefined;

/**
 * The order matters: the choice sets `LOBID` and filters the list, and the second check judges the
 * rows that are left.
 */
export default [isChosen, hasItems];
