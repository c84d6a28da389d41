import { messages } from '../../../base/texts.ts';
import type { Check } from '../../model/asking.ts';
import type { InvoiceController } from '../InvoiceController.ts';
import { hasItemsFor } from '../list/filters.ts';

messages({
  NoLoadedItems: [
    'There are no items for this document',
    'لا توجد أصناف لهذا المستند',
    "Il n'y a pas d'articles pour ce document",
  ],
});

const hasItems: Check<InvoiceController> = (screen) =>
  hasItemsFor(screen) ? undefined : { message: 'NoLoadedItems' };
export default hasItems;
