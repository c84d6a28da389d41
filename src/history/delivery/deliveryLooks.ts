/** How proofs of delivery, and what goes back to the vendor, are told on the screen. */
import { html, type TemplateResult } from 'lit';
import { grouped } from '../../base/arrays.ts';
import { toDMYString } from '../../base/dates.ts';
import { texts as textsOf } from '../../base/translations.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import type { UnitItem } from '../../core/utils/units.ts';
import { sql } from '../../data/sql.ts';
import type { ReturnToVendorDate } from '../../data/tables/returnsToVendor.ts';
import type { ListedItem } from '../../documents/ItemList.ts';
import type { Fact, PaperLook, PaperPart } from '../../documents/saved/paperLook.ts';
import { CANCELLED } from '../../documents/saved/savedKind.ts';
import { icon } from '../../kit/icon.ts';
import type { PrintRow } from '../../printing/printData.ts';
import { itemOrders, itemOrdersWith } from '../itemOrders.ts';
import texts from './texts.ts';

const names = textsOf({
  invoice: ['Invoice', 'الفاتورة', 'Facture'],
  proof: ['Proof of delivery', 'إثبات التسليم', 'Preuve de livraison'],
  reference: ['Reference', 'المرجع', 'Référence'],
  reason: ['Reason', 'السبب', 'Motif'],
  note: ['Note', 'ملاحظة', 'Note'],
  quantity: ['Quantity', 'الكمية', 'Quantité'],
  value: ['Value', 'القيمة', 'Valeur'],
  cancelled: ['Cancelled', 'ملغى', 'Annulé'],
  goesBack: ['Goes back', 'يعود للمورد', 'Repart'],
});

/** Lines have their items with them. */
type Line = PrintRow & ListedItem & UnitItem;

interface DeliveredRow extends Line {
  InvoiceOriginalQty: number;
  InvoiceDeliveredQty: number;
  InvoiceDifferenceQty: number;
  BatchID?: number;
  ItemBatch?: string | null;
  ExpiryDate?: string | null;
}

interface ReturnedRow extends Line {
  ItemQty: number;
  ItemTotalValue: number;
  dates?: readonly ReturnToVendorDate[];
}

const batchOf = ({ BatchID, ExpiryDate, ItemBatch }: DeliveredRow): string =>
  BatchID === undefined ? '' : [ItemBatch, toDMYString(ExpiryDate)].filter(Boolean).join(' · ');

/** Who has brought it, and with which papers. `word` begins the names of its columns. */
const details = (screen: ScreenController, header: PrintRow, word: string, reference: string): Fact[] => [
  [screen.text(texts.deliveredBy), screen.lan(header, 'DeliveryPersonDesc')],
  [
    screen.text(names.reference),
    [header[reference], toDMYString(header[`${word}RefDate`] as string | null)].filter(Boolean).join(' · '),
  ],
  [screen.text(names.note), header[`${word}Note`] as string | null],
];

const missing = (screen: ScreenController, line: DeliveredRow): TemplateResult => {
  const quantity = screen.utils.unitText(line, line.InvoiceDifferenceQty);
  return html`<span class="state warn">${icon('warn')}${screen.text(texts.missingQty, quantity)}</span>`;
};

const sumText = (screen: ScreenController, quantity: string, lines: readonly PrintRow[] = []): string =>
  screen.utils.unitSumText(lines as readonly Line[], (line) => Number(line[quantity])) || '0';

const LINES = 'InvoiceDeliveryLines';

const delivered: PaperPart = {
  name: texts.delivered,
  list: LINES,
  orders: itemOrdersWith<DeliveredRow>(({ InvoiceOriginalQty }) => InvoiceOriginalQty),
  line: (screen, line: DeliveredRow) => ({
    name: screen.lan(line, 'ItemName'),
    end: screen.utils.unitCounts(line, line.InvoiceDeliveredQty) ?? '0',
    meta: [
      [screen.lan(line, 'ItemStatusReasonName'), batchOf(line)].filter(Boolean).join(' · ') ||
        line.ItemNumber,
      ...(line.InvoiceDifferenceQty > 0 ? [missing(screen, line)] : []),
    ],
  }),
};

const returned: PaperPart = {
  name: names.goesBack,
  list: 'ReturnToVendorDetail',
  orders: itemOrders,
  line: (screen, line: ReturnedRow) => ({
    name: screen.lan(line, 'ItemName'),
    end: screen.utils.money(line.ItemTotalValue),
    meta: [
      screen.utils.unitText(line, line.ItemQty),
      screen.lan(line, 'ItemStatusReasonName') || screen.lan(line, 'ItemStatusDesc'),
      ...(line.dates ?? []).map(
        ({ ItemStatuReasonExpireDate: day, ReturnToVendorItemQty: quantity }) =>
          `${toDMYString(day)}: ${screen.utils.unitText(line, quantity)}`,
      ),
    ],
  }),
};

export const proofLook: PaperLook = {
  header: 'InvoiceDeliveryHeader',
  parts: [delivered, returned],
  /** On paper goods in batches are a list of their own. */
  complete: async (_, __, { InvoiceDeliveryBatchDetail = [], InvoiceDeliveryDetail = [], ...paper }) => ({
    ...paper,
    [LINES]: [...InvoiceDeliveryDetail, ...InvoiceDeliveryBatchDetail],
  }),
  facts: (screen, header) => [
    [screen.text(names.invoice), header.InvoiceNumber as string],
    ...details(screen, header, 'InvoiceDelivery', 'InvoiceDeliveryReferenceNumber'),
  ],
  sums(screen, _, paper) {
    const goesBack = paper.ReturnToVendorHeader?.[0];
    const sum = (name: keyof DeliveredRow & string) => sumText(screen, name, paper[LINES]);
    return [
      [screen.text(texts.invoiced), sum('InvoiceOriginalQty')],
      [screen.text(texts.delivered), sum('InvoiceDeliveredQty')],
      [screen.text(texts.missing), sum('InvoiceDifferenceQty')],
      [screen.text(names.goesBack), goesBack && stateOfReturn(screen, goesBack)],
    ];
  },
};

const stateOfReturn = (
  screen: ScreenController,
  { ReturnToVendorNetValue, ReturnToVendorStatusID }: PrintRow,
) =>
  ReturnToVendorStatusID === CANCELLED
    ? screen.text(names.cancelled)
    : screen.utils.money(Number(ReturnToVendorNetValue));

type OfReturn = [type: number, number: string];
const OF_RETURN = 'r.ReturnToVendorType = ? AND r.ReturnToVendorNumber = ?';
const DATES = sql<ReturnToVendorDate, OfReturn>`
  SELECT * FROM bfruReturnToVendorStatusReasonDetail r WHERE ${OF_RETURN} ORDER BY ItemStatuReasonExpireDate`;
const REASONS = sql<PrintRow, OfReturn>`
  SELECT a.* FROM bfruReturnToVendorReason r JOIN bfrdReasonUseAC a ON a.ReasonUseACID = r.ReasonUseACID
  WHERE ${OF_RETURN} ORDER BY r.Id`;

const lineOf = ({ ItemID, ItemStatuReasonID, ItemStatusID }: PrintRow | ReturnToVendorDate): string =>
  [ItemID, ItemStatusID, ItemStatuReasonID].join();

export const returnLook: PaperLook = {
  header: 'ReturnToVendorHeader',
  parts: [returned],
  async complete(_, tx, paper) {
    const { ReturnToVendorNumber, ReturnToVendorTypeID } = paper.ReturnToVendorHeader![0]!;
    const name: OfReturn = [Number(ReturnToVendorTypeID), String(ReturnToVendorNumber)];
    const dates = grouped(await tx.getData(DATES, ...name), lineOf);
    return {
      ...paper,
      ReturnToVendorDetail: paper.ReturnToVendorDetail!.map((line) => ({
        ...line,
        dates: dates.get(lineOf(line)),
      })),
      ReturnToVendorReason: await tx.getData(REASONS, ...name),
    };
  },
  facts: (screen, header, { ReturnToVendorReason: why = [] }) => [
    [screen.text(names.proof), header.DocumentNumber as string | null],
    [
      screen.text(names.reason),
      screen.utils.series([
        ...why.map((reason) => screen.lan(reason, 'ReasonUseACDesc')),
        ...(header.ReturnToVendorCustomReason ? [String(header.ReturnToVendorCustomReason)] : []),
      ]),
    ],
    ...details(screen, header, 'ReturnToVendor', 'ReturnToVendorRefNumber'),
  ],
  sums: (screen, _, { ReturnToVendorDetail }) => [
    [screen.text(names.quantity), sumText(screen, 'ItemQty', ReturnToVendorDetail)],
  ],
  total: (_, header) => [names.value, Number(header.ReturnToVendorNetValue)],
};
