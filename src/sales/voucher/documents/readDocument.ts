/** Has an order that a customer has written read by the company's document service, which knows how his documents look. */
import { messages } from '../../../base/translations.ts';
import type { InvoiceController } from '../InvoiceController.ts';

messages({
  ReadingDocument: ['Reading the document', 'جارٍ قراءة المستند', 'Lecture du document'],
  OCRError: [
    'The document could not be read\n{0}',
    'تعذّرت قراءة المستند\n{0}',
    "Le document n'a pas pu être lu\n{0}",
  ],
  OCRWrong: [
    'No items were found in the document',
    'لم يُعثر على أصناف في المستند',
    "Aucun article n'a été trouvé dans le document",
  ],
});

/** An item by the number and the unit that the customer has for it. */
export interface DocumentRow {
  ItemNumber: string;
  ItemQuantity: number;
  ItemUnit: string;
}

export interface OrderDocument {
  OrderDetail: DocumentRow[];
  OrderNumber: string;
  OrderDate: string;
}

/** Nothing when it could not be read: the user knows why. */
export async function readDocument(
  screen: InvoiceController,
  FileBase64: string,
): Promise<OrderDocument | undefined> {
  const { app, core, customerData, sync, tolka } = screen;
  const connected = await sync.connect({ silent: true });
  if (!connected.ok) return void (await core.showMessage('ServerNotAvailable'));
  const address = `${tolka.getSetting('AIDocumentServiceURL', '')}/ScanDocumentBase64`;
  const body = new URLSearchParams({ CompanyName: customerData.OcrTemplateCode ?? '', FileBase64 });
  const signal = AbortSignal.timeout(core.getIntSetting('UrlTimeout', 30_000));
  const response = await app.platform.fetch(address, { method: 'POST', body, signal }).catch(() => undefined);
  const reply: unknown = await response?.json().catch(() => undefined);
  if (!response?.ok || typeof reply !== 'object' || reply === null) {
    const { detail } = (reply ?? {}) as { detail?: unknown };
    return void (await core.showMessage('OCRError', [typeof detail === 'string' ? detail : '']));
  }
  const document = documentOf(reply);
  if (document.OrderDetail.length === 0) return void (await core.showMessage('OCRWrong'));
  return document;
}

/** It comes from outside: what makes no sense is left out. */
function documentOf(reply: { [Name in keyof OrderDocument]?: unknown }): OrderDocument {
  const rows = (Array.isArray(reply.OrderDetail) ? reply.OrderDetail : []) as Partial<DocumentRow>[];
  return {
    OrderDetail: rows
      .map((row) => ({
        ItemNumber: String(row?.ItemNumber ?? ''),
        ItemQuantity: Number(row?.ItemQuantity),
        ItemUnit: String(row?.ItemUnit ?? ''),
      }))
      .filter(({ ItemQuantity }) => Number.isFinite(ItemQuantity) && ItemQuantity >= 0),
    OrderNumber: String(reply.OrderNumber ?? ''),
    OrderDate: String(reply.OrderDate ?? ''),
  };
}
