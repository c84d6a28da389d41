/** An order is filled from the document in which the customer has written it. */
import { texts } from '../../../base/translations.ts';
import { isAsQuoted } from '../../model/quotations/quotation.ts';
import type { VoucherAction } from '../actions.ts';
import { placeRows } from '../documents/placeRows.ts';
import { readDocument } from '../documents/readDocument.ts';

const { document } = texts({ document: ['Document', 'مستند', 'Document'] });

const scanDocument: VoucherAction = {
  key: 'OCR',
  icon: 'list',
  text: document,
  // All of this is needed: an order that is not still as quoted, the feature switched on, a
  // service to read with, and a template for this customer. A missing `OCRInMobileOperations`
  // counts as 0 and hides the key.
  isOffered: ({ customerData, tolka, voucher }) =>
    voucher.kind.isOrder &&
    !isAsQuoted(voucher) &&
    tolka.getSetting('OCRInMobileOperations', 0) > 0 &&
    tolka.getSetting('AIDocumentServiceURL', '') !== '' &&
    Boolean(customerData.OcrTemplateCode),
  async tap(screen) {
    const { core } = screen;
    // Closing the panel without a file skips the reading, so no busy message appears.
    const file = await core.addPanelModal('sales-ocrfile', {});
    const read = file && (await core.busy('ReadingDocument', () => readDocument(screen, file.content)));
    // Reading and placing are separate steps: if nothing was read, the order is not touched.
    if (read) await placeRows(screen, read);
  },
};
export default scanDocument;
