/** The company may work out anew what a customer needs, each time that he is invoiced. */
import { messages } from '../../../base/translations.ts';
import { asRows } from '../../../data/sync/asRows.ts';
import { decimal, int } from '../../../data/tables/table.ts';
import type { Check } from '../../../ui/asking/agree.ts';
import { quantitiesOf, suggests } from '../../model/items/suggestions.ts';
import type { InvoiceController } from '../InvoiceController.ts';

messages({
  InvoiceItemSuggestedQtyMessage: [
    'The company has not said what the customer needs',
    'لم تحدد الشركة الكميات المقترحة لهذا العميل',
    "L'entreprise n'a pas indiqué les quantités conseillées",
  ],
  'InvoiceItemSuggestedQtyMessage.yes': ['Try again', 'إعادة المحاولة', 'Réessayer'],
  'InvoiceItemSuggestedQtyMessage.no': ['Go on without', 'المتابعة بدونها', 'Continuer sans'],
});

const suggested = { columns: { ItemID: int, SuggestedQty: decimal } };

/**
 * Remembers which screens have had their question. The set is weak, so it does not keep a closed
 * screen in memory.
 */
const asked = new WeakSet<InvoiceController>();

const areKnown: Check<InvoiceController> = (screen) => {
  const { app, tolka, voucher } = screen;
  const mode = tolka.getSetting('InvoiceSuggestedQty', 0);
  // A setting of 0 turns the request off. A screen that is already in the set passes without a
  // second request.
  if (mode === 0 || !suggests(app, voucher.kind) || asked.has(screen)) return undefined;
  // Marked before the fetch runs, not after it succeeds, so a salesman who goes on without the
  // quantities is not asked again when the checks are repeated.
  asked.add(screen);
  return { message: 'Loading', fetch: () => getInvoiceItemsSuggestedQuantity(screen, mode) };
};
export default areKnown;

/** Without an answer the suggestions that the device has hold. */
async function getInvoiceItemsSuggestedQuantity(screen: InvoiceController, mode: number): Promise<true> {
  const { core, sync, tolka, voucher } = screen;
  const fields = {
    CustomerID: voucher.terms.CustomerID,
    InvoiceSuggestedQty: mode,
    InvoiceSuggestedQtyPeriod: tolka.getSetting('InvoiceSuggestedQtyPeriod', 0),
  };
  // Asks until an answer comes or the salesman gives up. Both ways out return true, so a missing
  // answer does not stop the voucher.
  for (;;) {
    const told = await core.busy('Loading', () =>
      sync.request<{ data: unknown }>('GetInvoiceItemSuggestedQty', fields, {
        standard: ['dbVersion', 'companyId'],
      }),
    );
    if (told.ok) {
      // The reply calls the field SuggestedQty, while the rows given to quantitiesOf carry
      // SuggestedQuantity.
      const rows = asRows(suggested, told.reply.data, ['ItemID', 'SuggestedQty']).map(
        ({ ItemID, SuggestedQty }) => ({ ItemID, SuggestedQuantity: SuggestedQty }),
      );
      voucher.told.InvocieItemSuggestedQty = quantitiesOf(rows);
    }
    // The question is put only after a failed request, and only a plain true starts another round.
    if (told.ok || (await core.showConfirmMessage('InvoiceItemSuggestedQtyMessage')) !== true) return true;
  }
}
