/** An order is filled from the document in which the customer has written it. */
import { toTolkaString } from '../../../base/dates.ts';
import { messages, texts } from '../../../base/translations.ts';
import { exact } from '../../../core/utils/numbers.ts';
import { sql } from '../../../data/sql.ts';
import type { CustomerItemInfo } from '../../../data/tables/customerItems.ts';
import { enterOrderQuantity } from '../../model/entries/orderQuantity.ts';
import { linesOfItems } from '../../model/offerItems.ts';
import { isAsQuoted } from '../../model/sources/quotedOrder.ts';
import { BulkAsker } from '../asking/BulkAsker.ts';
import { offers } from '../list/offeredLines.ts';
import type { VoucherAction } from '../VoucherPage.ts';
import type { VoucherScreen } from '../VoucherScreen.ts';

export const scanDocument: VoucherAction = {
  key: 'OCR',
  icon: 'list',
  text: ['Document', 'مستند', 'Document'],
  isOffered: ({ customerData, tolka, voucher }) =>
    voucher.kind.isOrder &&
    !isAsQuoted(voucher) &&
    tolka.getSetting('OCRInMobileOperations', 0) > 0 &&
    tolka.getSetting('AIDocumentServiceURL', '') !== '' &&
    Boolean(customerData.OcrTemplateCode),
  async tap(screen) {
    const { core } = screen;
    const file = await core.addPanelModal('sales-ocrfile', {});
    const read = file && (await core.busy('ReadingDocument', () => readDocument(screen, file.content)));
    if (read) await placeRows(screen, read);
  },
};

// The company's document service reads it, and knows how the customer's documents look ----------------------------

/** An item by the number and the unit that the customer has for it. */
interface DocumentRow {
  ItemNumber: string;
  ItemQuantity: number;
  ItemUnit: string;
}

interface OrderDocument {
  OrderDetail: DocumentRow[];
  OrderNumber: string;
  OrderDate: string;
}

/** Nothing when it could not be read: the user knows why. */
async function readDocument(screen: VoucherScreen, FileBase64: string): Promise<OrderDocument | undefined> {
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

/** The reply comes from outside: what makes no sense is left out. */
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

// Its rows name items and units as the customer does --------------------------------------------------------------

const { unknown, notOnVan, notWhole } = texts({
  notWhole: ['no whole number', 'ليست عددًا صحيحًا', 'pas un nombre entier'],
  unknown: ['not among the items', 'ليس ضمن الأصناف', 'pas parmi les articles'],
  notOnVan: [
    "the colleague's van has less",
    'المتوفر في شاحنة الزميل أقل',
    'le véhicule du collègue en a moins',
  ],
});

const NUMBERS = [1, 2, 3, 4] as const;

type Units = Pick<
  CustomerItemInfo,
  `CustomerUnit${1 | 2 | 3 | 4}` | `CustomerUnit${1 | 2 | 3 | 4}ToSmallest`
>;

type NamedItem = Units & { ItemID: number; CustomerItemNumber: string };

/** The items behind a customer's numbers, and his units. What he has not settled himself his group has. */
const NAMED = sql<NamedItem, [customerId: number, numbers: string]>`
  SELECT * FROM (SELECT i.ItemID, COALESCE(NULLIF(c.CustomerItemNumber, ''), g.CustomerGroupItemNumber) AS CustomerItemNumber,
    ${NUMBERS.flatMap((n) => [`CustomerUnit${n}`, `CustomerUnit${n}ToSmallest`])
      .map((column) => `COALESCE(c.${column}, g.${column}) AS ${column}`)
      .join(', ')}
  FROM bfrdItem i
  LEFT JOIN bfrdCustomerItemInfo c ON c.CustomerID = ?1 AND c.ItemID = i.ItemID
  LEFT JOIN bfrdCustomerGroupItemInfo g ON g.ItemID = i.ItemID AND g.CustomerGroupID =
    (SELECT CustomerGroupID FROM bfrdCustomerGroupDetail WHERE CustomerID = ?1 ORDER BY Id LIMIT 1))
  WHERE CustomerItemNumber IN (SELECT value FROM json_each(?2))`;

/** What a row orders, in smallest units. A unit that the customer has not told us of is the smallest. */
export function quantityIn(units: Units, { ItemQuantity, ItemUnit }: DocumentRow): number {
  const name = ItemUnit.trim().toUpperCase();
  const known = NUMBERS.find((n) => name !== '' && units[`CustomerUnit${n}`]?.toUpperCase() === name);
  return exact(ItemQuantity * ((known && units[`CustomerUnit${known}ToSmallest`]) || 1));
}

/** The value of `AllowExceedAccompanyingOwnerVanStock` that orders no more than the van which brings it has left. */
const ONLY_ON_VAN = 0;

/** Fills the order with the rows. What was ordered before is replaced; rows that cannot be placed are told. */
async function placeRows(
  screen: VoucherScreen,
  { OrderDate, OrderDetail, OrderNumber }: OrderDocument,
): Promise<void> {
  const { core, data, itemList, tolka, voucher } = screen;
  const numbers = JSON.stringify(OrderDetail.map(({ ItemNumber }) => ItemNumber));
  const named = await data.transaction((tx) => tx.getData(NAMED, voucher.terms.CustomerID, numbers));
  if (itemList.isSearched) {
    await linesOfItems(
      screen,
      named.map(({ ItemID }) => ItemID),
    );
  }
  for (const line of voucher.filled) voucher.enter(line, 'Order', { ItemQty: 0, ItemCWQty: 0 });

  const isLimited = tolka.getSetting('AllowExceedAccompanyingOwnerVanStock', 1) === ONLY_ON_VAN;
  const asker = new BulkAsker(screen);
  const left: string[] = [];
  for (const row of OrderDetail) {
    const item = named.find(({ CustomerItemNumber }) => CustomerItemNumber === row.ItemNumber);
    const line = item && voucher.line(item.ItemID);
    const use = line?.IsCWItem ? 'ItemCWQty' : 'ItemQty';
    // An item may stand in several rows.
    const value = line ? line.Order[use] + quantityIn(item, row) : 0;
    const obstacle =
      !line || !offers(screen, line)
        ? unknown
        : !Number.isInteger(value)
          ? notWhole
          : isLimited && value > line.OrderItemVanQty
            ? notOnVan
            : undefined;
    if (line && !obstacle && (await enterOrderQuantity({ ...screen.entry(line, value), use }, asker)))
      continue;
    const why = obstacle ? screen.text(obstacle) : line && asker.why(line);
    left.push(`${row.ItemNumber} · ${row.ItemQuantity} ${row.ItemUnit}: ${why ?? ''}`);
  }

  const date = new Date(OrderDate);
  voucher.change({
    ...(OrderNumber && { PONumber: OrderNumber }),
    ...(OrderDate && !Number.isNaN(date.getTime()) && { PODate: toTolkaString(date) }),
  });
  itemList.showEntered();
  if (left.length > 0) await core.showMessage('OCRNotRecognizedItemsMessage', [left.join('\n')]);
}

// What the user reads ---------------------------------------------------------------------------------------------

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
  OCRNotRecognizedItemsMessage: [
    'These rows are not on the order\n{0}',
    'هذه السطور ليست في الطلبية\n{0}',
    'Ces lignes ne sont pas sur la commande\n{0}',
  ],
});
