/*
 * Stops a voucher from opening when `hasItemsFor` finds nothing to put on it, and registers the
 * texts for that and for an inactive customer.
 */
import { messages } from '../../../base/translations.ts';
import type { Check } from '../../../ui/asking/agree.ts';
import type { InvoiceController } from '../InvoiceController.ts';
import { hasItemsFor } from '../list/filters.ts';

messages({
  NoLoadedItems: [
    'There are no items for this document',
    'لا توجد أصناف لهذا المستند',
    "Il n'y a pas d'articles pour ce document",
  ],
  CustomerIsInactive: [
    '{0} is inactive: no documents can be made for him',
    '{0} من العملاء المتوقفين، ولا يمكن إنشاء مستندات له',
    '{0} fait partie des clients inactifs : aucun document possible',
  ],
  'CustomerIsInactive.more': [
    'Ask your company to make him active again, then synchronise.',
    'اطلب من شركتك إعادة تفعيله ثم قم بالمزامنة.',
    "Demandez à l'entreprise de le réactiver, puis synchronisez.",
  ],
});

/**
 * This check raises `NoLoadedItems` alone. `CustomerIsInactive` is registered above but raised
 * elsewhere, so its texts must stay even though nothing here uses them.
 */
const hasItems: Check<InvoiceController> = (screen) =>
  hasItemsFor(screen) ? undefined : { message: 'NoLoadedItems' };
export default hasItems;
