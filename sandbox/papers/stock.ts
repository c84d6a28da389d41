/** What goes with goods and cash between warehouse, vans and vendors, and what lies in them. */
import {
  below,
  type Cell,
  field,
  moment,
  money,
  type Part,
  type Row,
  row,
  rule,
  type Words,
} from './design.ts';
import {
  byUnits,
  company,
  compared,
  fact,
  feed,
  inUnits,
  quantities,
  report,
  signatures,
  small,
  spelled,
  sum,
  title,
  total,
} from './parts.ts';

/**
 * The three words stand in the order English, Arabic, French, as in all other Words here. An
 * exchange of two of them would still compile.
 */
const SALESMAN: Words = ['Salesman', 'البائع', 'Vendeur'];
const SUPERVISOR: Words = ['Supervisor', 'المشرف', 'Superviseur'];
const WAREHOUSE: Words = ['Warehouse', 'المستودع', 'Entrepôt'];
const VAN: Words = ['Van', 'الشاحنة', 'Véhicule'];
/**
 * Used with TO where goods or cash pass between two people: the sender stands here, the recipient
 * there.
 */
const FROM: Words = ['From', 'من', 'De'];
const TO: Words = ['To', 'إلى', 'À'];

/**
 * The rule sets the facts off from the title above. Nothing closes them below, so a caller who
 * wants that passes a rule as its last row, as cashTransfer does.
 */
const facts = (...rows: Row[]): Part => ({ rows: [rule, ...rows] });
/**
 * Takes the full name of a field, with its list. The total comes ready from the data and is not
 * added up from the lines of the paper, so the two agree only as far as the data do.
 */
const quantity = (name: string): Part => ({
  rows: [rule, sum(['Total', 'المجموع', 'Total'], field(name, { align: 'figure', bold: true }))],
});
/**
 * Notes are free text, so they get two lines instead of a single one.
 */
const note = (name: string): Part => ({ rows: [row(field(name, { ...small, lines: 2 }))] });

/** In which state and batch goods are. */
const place = (lines: string, status: string): Cell => ({
  ...field(`${lines}.Place`),
  expression: `[${status}] & Iif(IsNullOrEmpty([ItemBatch]) or [ItemBatch] = '0', '', '  ' & [ItemBatch])`,
});

// Between warehouse and van -----------------------------------------------------------------------------------------------

const goodsAtPlaces = (lines: string): Part =>
  quantities(
    lines,
    { ...field(`${lines}.Quantity`), expression: byUnits('[LoadItemQty]') },
    place(lines, 'ItemStatusLan'),
  );

/**
 * Makes one list of goods for each name, in the order given: 49 shows the plain lines and then the
 * batches. The total stays a single one, from the header. As map also passes an index, a second
 * parameter of goodsAtPlaces would receive it.
 */
const load = (...lists: string[]): Part[] => [
  company,
  title('LoadOrderHeader', 'Load'),
  facts(
    fact(SALESMAN, field('LoadOrderHeader.SalesmanNameLan', small)),
    fact(VAN, field('LoadOrderHeader.VanNumber', small)),
    fact(WAREHOUSE, field('LoadOrderHeader.WHNameLan', small)),
  ),
  ...lists.map(goodsAtPlaces),
  quantity('LoadOrderHeader.TotalQtyStr'),
  signatures(),
];

/** What the warehouse has sent, and what has arrived in the van. */
const preparedLoad: Part[] = [
  company,
  {
    rows: [
      row(field('AutoLoadHeader.AutoLoadTypeLan', { bold: true, size: 'title' })),
      row(
        field('AutoLoadHeader.AutoLoadNumber', { bold: true, size: 'strong' }),
        moment('AutoLoadHeader.StockIODate', { align: 'end', width: 0.45 }),
      ),
    ],
  },
  facts(
    fact(SALESMAN, field('AutoLoadHeader.OwnerNameLan', small)),
    fact(WAREHOUSE, field('AutoLoadHeader.LoadFromStoreDescLan1', small)),
  ),
  compared(
    'AutoLoadDetail',
    [
      ['Ordered', 'المطلوب', 'Demandé'],
      { ...field('AutoLoadDetail.Ordered'), expression: byUnits('[StockIOItemQty]') },
    ],
    [
      ['Prepared', 'المجهّز', 'Préparé'],
      { ...field('AutoLoadDetail.Prepared'), expression: byUnits('[PASItemQty]') },
    ],
    [
      ['Received', 'المستلم', 'Reçu'],
      { ...field('AutoLoadDetail.Received', { bold: true }), expression: byUnits('[OwnerItemQty]') },
    ],
  ),
  quantity('AutoLoadHeader.TotalOwnerItemQtyStr'),
  signatures(),
];

/**
 * Quantities are printed as the field ItemQty has them, while load and preparedLoad work theirs
 * out with byUnits. The value follows the total quantity in a part of its own.
 */
const request: Part[] = [
  company,
  title('StockRequestHeader', 'StockRequest'),
  facts(
    fact(SALESMAN, field('StockRequestHeader.OwnerNameLan', small)),
    fact(SUPERVISOR, field('StockRequestHeader.SupervisorNameLan', small)),
    fact(VAN, field('StockRequestHeader.VanNumber', small)),
  ),
  quantities(
    'StockRequestDetail',
    field('StockRequestDetail.ItemQty'),
    field('StockRequestDetail.ItemStatusDescLan'),
  ),
  quantity('StockRequestHeader.TotalQtyStr'),
  { rows: [sum(['Value', 'القيمة', 'Valeur'], money('StockRequestHeader.SRTotalValue'))] },
  signatures(),
];

/**
 * The data name the direction in AdjustmentTypeDescLan1, which the English paper prints as it is.
 * The other two compare it with 'Out' and take whatever else it says for goods coming in: 'Out'
 * gives 'Sortie', any other text 'Entrée'. If the data wrote 'Out' differently, both would turn to
 * the opposite. The state of the goods follows after two spaces.
 */
const adjustment: Part[] = [
  company,
  title('StockAdjustmentHeader', 'StockAdjustment'),
  facts(fact(SALESMAN, field('StockAdjustmentHeader.SalesmanNameLan', small))),
  quantities(
    'StockAdjustmentDetail',
    { ...field('StockAdjustmentDetail.Quantity', spelled), expression: inUnits('[ItemQty]') },
    {
      ...field('StockAdjustmentDetail.Direction'),
      expression: [
        "[AdjustmentTypeDescLan1] & '  ' & [ItemStatusDescLan]",
        "Iif([AdjustmentTypeDescLan1] = 'Out', 'خارج', 'داخل') & '  ' & [ItemStatusDescLan]",
        "Iif([AdjustmentTypeDescLan1] = 'Out', 'Sortie', 'Entrée') & '  ' & [ItemStatusDescLan]",
      ],
    },
  ),
  note('StockAdjustmentHeader.StockAdjustmentNote'),
  signatures(),
];

// Between salesmen, and back to vendors -----------------------------------------------------------------------------------

const exchange: Part[] = [
  company,
  title('ItemExchangeHeader', 'ItemExchange', { date: 'DateTime' }),
  facts(
    fact(FROM, field('ItemExchangeHeader.SenderNameLan')),
    fact(TO, field('ItemExchangeHeader.RecipientNameLan')),
  ),
  quantities(
    'ItemExchangeDetail',
    field('ItemExchangeDetail.ItemQty'),
    place('ItemExchangeDetail', 'ItemStatusLan'),
  ),
  note('ItemExchangeHeader.ItemExchangeNote'),
  signatures(),
];

/**
 * Appends the words, after a space, to the type of the transfer when its status is 'R'; with any
 * other status the type stands alone. The words go between single quotes, so they must not contain
 * one.
 */
const ifRejected = (words: string) =>
  `[CashTransferTypeLan] & Iif([CashTransferStatusID] = 'R', ' ${words}', '')`;
/** Nobody takes it for proof that money has changed hands. */
const transferName: Cell = {
  ...field('CashTransferHeader.Name'),
  expression: [ifRejected('(rejected)'), ifRejected('(مرفوض)'), ifRejected('(refusé)')],
};

/**
 * The name is replaced by transferName, so that a rejected transfer says so in its title. Payments
 * are listed one by one with type and number, and the currency symbol is added where PaymentType
 * is 1. For a payment of another type the text ends with its number. The last rule of the facts
 * divides the two people from the payments.
 */
const cashTransfer: Part[] = [
  company,
  title('CashTransferHeader', 'CashTransfer', { date: 'DateTime', name: transferName }),
  facts(
    fact(FROM, field('CashTransferHeader.SenderNameLan')),
    fact(TO, field('CashTransferHeader.RecipientNameLan')),
    rule,
  ),
  {
    over: 'CashTransferDetail',
    rows: [
      sum(
        {
          ...field('CashTransferDetail.Payment'),
          expression:
            "[PaymentTypeLan] & ' ' & [PaymentNumber] & Iif([PaymentType] = 1, [CurrencySymbol], '')",
        },
        money('CashTransferDetail.TransferredPaymentValue'),
      ),
    ],
  },
  { rows: total('CashTransferHeader', 'CashTransferTotalValue') },
  note('CashTransferHeader.CashTransferNote'),
  signatures(),
];

/**
 * Lists its goods itself instead of through quantities, because the value of an item has to stand
 * beside its quantity. The name therefore has a row of its own above them. The rule is in the
 * heading, apart from the rows that repeat for the items.
 */
const toVendor: Part[] = [
  company,
  title('ReturnToVendorHeader', 'ReturnToVendor'),
  {
    over: 'ReturnToVendorDetail',
    heading: [rule],
    rows: [
      below(0.2, row(field('ReturnToVendorDetail.ItemNameLan'))),
      sum(
        { ...field('ReturnToVendorDetail.Quantity'), expression: byUnits('[ItemQty]') },
        money('ReturnToVendorDetail.ItemTotalValue'),
      ),
    ],
  },
  quantity('ReturnToVendorHeader.TotalQtyStr'),
  { rows: total('ReturnToVendorHeader', 'ReturnToVendorNetValue') },
  signatures(),
];

// What lies there ---------------------------------------------------------------------------------------------------------

const vanStock: Part[] = [
  ...report(
    ['Goods in the van', 'بضاعة الشاحنة', 'Stock du véhicule'],
    fact(SALESMAN, field('VanStockHeader.OwnerNameLan', small)),
    fact(VAN, field('VanStockHeader.VanNumber', small)),
  ),
  quantities('VanStockDetail', field('VanStockDetail.ItemQty'), place('VanStockDetail', 'ItemStatusLan')),
  quantity('VanStockHeader.TotalQtyStr'),
  { rows: [sum(['Value', 'القيمة', 'Valeur'], money('VanStockHeader.VanStockValue', { bold: true }))] },
  { rows: [feed] },
];

/**
 * Shows less than vanStock: no state or batch, no total and no value. Like it, this is a report
 * and not a handover, so nobody signs and the paper ends with a feed.
 */
const warehouse: Part[] = [
  ...report(
    ['Goods in the warehouse', 'بضاعة المستودع', "Stock de l'entrepôt"],
    fact(SALESMAN, field('WarehouseQtyHeader.OwnerNameLan', small)),
    fact(WAREHOUSE, field('WarehouseQtyHeader.SourceName', small)),
  ),
  quantities('WarehouseQtyDetail', field('WarehouseQtyDetail.ItemQty')),
  { rows: [feed] },
];

/**
 * The title is the type of the count as the data name it. The date is that of printing, from
 * Company, not one from the header. What was counted is bold, as it is the figure that the two
 * people below answer for. They have names of their own here, and no field with a signature is
 * passed.
 */
const count: Part[] = [
  company,
  {
    rows: [
      row(field('StockTakingHeader.StockTakingTypeLan', { bold: true, size: 'title' })),
      row(
        // Drafts write these names in another way.
        {
          ...field('StockTakingHeader.Number', { bold: true, size: 'strong' }),
          expression: 'IsNull([StockTakingNumber], [StocktakingNumber])',
        },
        moment('Company.PrintDate', { align: 'end', width: 0.45 }),
      ),
    ],
  },
  compared(
    'StockTakingDetail',
    [['In the books', 'الدفتري', 'Théorique'], field('StockTakingDetail.VanStockAtPrintTimeStr')],
    [['Counted', 'المعدود', 'Compté'], field('StockTakingDetail.ItemQtyStr', { bold: true })],
  ),
  signatures(undefined, [
    ['Counted by', 'العادّ', 'Compté par'],
    ['Checked by', 'المراجع', 'Vérifié par'],
  ]),
];

/**
 * Keyed by the number of the layout, like sales, and no number stands in both. 4 and 49 are the
 * same paper, the second with the list of batches added. The parts are built when the module
 * loads, so helpers and words must be defined above this point.
 */
export const stock: Record<number, readonly Part[]> = {
  4: load('LoadOrderDetail'),
  5: preparedLoad,
  11: request,
  12: count,
  13: vanStock,
  14: warehouse,
  49: load('LoadOrderDetail', 'LoadOrderBatchDetail'),
  51: toVendor,
  56: exchange,
  208: cashTransfer,
  209: adjustment,
};
