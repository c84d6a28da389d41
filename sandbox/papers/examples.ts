/** A day of the practice company, in all data sets that papers are made of: with these the pictures of `npm run papers` are drawn. */
import type { PrintData, PrintRow } from '../../src/printing/printData.ts';
import { inLan } from '../data.ts';
import { items } from '../demo/catalogue.ts';

/**
 * Without a time zone the text is read as local time, so papers show 14:05 wherever they are
 * drawn.
 */
const date = new Date('2026-03-02T14:05:00');
/**
 * Serves as the due date of the cheque, the delivery date of the order and the end of the
 * quotation.
 */
const dueDate = new Date('2026-04-01T00:00:00');

/**
 * The order matters: the catalogue names units by numbers that start at 1, and `lineOf` takes
 * `UNITS[id - 1]`. Unit 3 is therefore the carton. New units belong at the end, or the existing
 * numbers would point at other names.
 */
const UNITS = [
  ['Piece', 'حبة', 'Pièce'],
  ['Box', 'علبة', 'Boîte'],
  ['Carton', 'كرتون', 'Carton'],
  ['Pallet', 'طبلية', 'Palette'],
  ['Gram', 'غرام', 'Gramme'],
  ['Kilo', 'كيلو', 'Kilo'],
] as const;
/**
 * A share of one, which `lineOf` both calculates with and hands to the papers as `ItemTaxPercent`.
 */
const VAT = 0.15;
/**
 * To two decimals, as all amounts of a line are, so that the figures on a paper add up as printed.
 */
const round = (value: number) => Math.round(value * 100) / 100;

/** Names, quantities in the smallest unit, and what was given for nothing. */
const sold: [item: string, quantity: number, bonus: number][] = [
  ['Still water 600 ml', 144, 12],
  ['Orange juice 1 L', 30, 0],
  ['Fresh milk 1 L', 24, 0],
  ['Pomegranate juice 330 ml', 48, 0],
  ['Still water 1.5 L', 5, 0],
];

/**
 * Writes a quantity in its units, the largest first, with a slash between them. `packs` says how
 * many pieces make a box and how many boxes make a carton; either may be missing.
 */
function unitText(quantity: number, packs: readonly number[]): string {
  // A missing pack size becomes 0, which is what chooses between three, two or one figure below.
  const [box = 0, carton = 0] = packs;
  // With packs of 12 and 4, a quantity of 103 is 2 cartons of 48, then 8 boxes modulo 4, which is
  // 0, and 7 pieces: 2/0/7.
  const counts = carton
    ? [Math.floor(quantity / box / carton), Math.floor(quantity / box) % carton, quantity % box]
    : box
      ? [Math.floor(quantity / box), quantity % box]
      : [quantity];
  // Drops zeros in front but keeps those in the middle and the last figure. With packs of 12 and
  // 4, 30 pieces are 0/2/6 and become 2/6, while nothing at all becomes a plain 0.
  return counts.join('/').replace(/^(0\/)+(?=\d)/, '');
}

/**
 * Builds one line with the field names of all the papers that list goods, so that the same line
 * can serve sales, stock and returns. Prices, packs and units come from the catalogue; only the
 * name and the quantities come from `sold`.
 */
function lineOf([name, ItemSoldQty, ItemBonus]: (typeof sold)[number]) {
  // The English name is the key, so it must be spelled exactly as in the catalogue.
  const item = items.find(({ names }) => names[0] === name);
  // Stops at once, as the module loads, when an item was renamed in the catalogue; otherwise a
  // paper would be drawn with gaps.
  if (!item) throw new Error(`The catalogue has no ${name}`);
  // Only what is sold has a value. The bonus adds to `ItemTotalQty` but not to any amount.
  const value = round(item.price * ItemSoldQty);
  // One item has a discount of 5 %, so that papers show a line with a discount beside lines
  // without one.
  const discount = name.startsWith('Orange') ? round(value * 0.05) : 0;
  // The tax is on what remains after the discount. A value of 180 has a discount of 9, so 171 is
  // taxed with 25.65 and the net value is 196.65.
  const tax = round((value - discount) * VAT);
  // An item without larger packs gets null here, not 0 or 1, for the papers.
  const [ItemPackSize12 = null, ItemPackSize23 = null] = item.packs;
  // A missing pack counts as 1, so the price stays that of the smaller unit. At 2.00 a piece with
  // packs of 12 and 4, the three prices are 2, 24 and 96.
  const ofBox = item.price * (ItemPackSize12 ?? 1);
  // The units are numbered by their place in the item, smallest first, not by their number in
  // `UNITS`. Each one is written under two names, with and without `Desc`, since papers use both.
  return {
    ItemID: item.ItemID,
    ItemNumber: String(item.ItemID),
    ...inLan('ItemName', item.names),
    NumberOfUnits: item.units.length,
    ItemPackSize12,
    ItemPackSize23,
    ...Object.assign({}, ...item.units.map((id, index) => inLan(`ItemUnit${index + 1}`, UNITS[id - 1]!))),
    ...Object.assign({}, ...item.units.map((id, index) => inLan(`ItemUnit${index + 1}Desc`, UNITS[id - 1]!))),
    ...inLan('ItemStatusDesc', ['Good', 'سليم', 'Bon']),
    ...inLan('ItemStatus', ['Good', 'سليم', 'Bon']),
    ItemBatch: 'B-2602',
    ItemSoldQty,
    ItemBonus,
    ItemTotalQty: ItemSoldQty + ItemBonus,
    ItemPrice: item.price,
    PListSellPrice1: item.price,
    PListSellPrice2: ofBox,
    PListSellPrice3: ofBox * (ItemPackSize23 ?? 1),
    ItemTotalValueWithoutBonus: value,
    ItemNetDiscount: discount,
    ItemTaxPercent: VAT,
    ItemNetTax: tax,
    ItemNetValue: round(value - discount + tax),
    ItemTotalQtyDesc: unitText(ItemSoldQty + ItemBonus, item.packs),
    BaseCurrencySymbol: 'SAR',
  };
}

/**
 * Other data sets take lines by their place: the first is the one with a bonus, the second the one
 * with a discount. Reordering `sold` changes what they show.
 */
const lines = sold.map(lineOf);
/** What is sold and given apart, as papers have it. */
const split: PrintRow[] = lines.flatMap((line) =>
  line.ItemBonus
    ? [
        { ...line, ItemSoldQty: 0, ItemTotalValueWithoutBonus: 0, ItemNetTax: 0, ItemNetValue: 0 },
        { ...line, ItemBonus: 0 },
      ]
    : [line],
);
/**
 * Adds amounts that are already rounded, so the total matches the printed lines. Rounding once
 * more removes the tiny remainders that adding decimals leaves.
 */
const total = (
  of: readonly (typeof lines)[number][],
  field: 'ItemTotalValueWithoutBonus' | 'ItemNetDiscount' | 'ItemNetTax' | 'ItemNetValue',
) => round(of.reduce((sum, line) => sum + line[field], 0));

/**
 * Spread into the headers of many papers. The name is given in three languages, and `customerDesc`
 * takes it from here again.
 */
const customer = {
  ...inLan('CustomerName', ['Al Hilal Grocery', 'بقالة الهلال', 'Épicerie Al Hilal']),
  ...inLan('CustAddress', ['Olaya', 'العليا', 'Olaya']),
  CustomerNumber: 'C-1001',
  CustomerVatNumber: '310123456700003',
};
const salesman = inLan('SalesmanName', ['Sami Haddad', 'سامي حداد', 'Sami Haddad']);

/**
 * Fixed text, not worked out from the lines. It goes with 691.15, which the receipt and the cash
 * transfer state as a figure, and `headerOf` sets it beside the total of all lines. Whoever
 * changes `sold`, the tax or a price in the catalogue has to rewrite it.
 */
const TOTAL_IN_WORDS = [
  'Six Hundred Ninety One S.R and Fifteen S.H',
  'ستمائة و واحد و تسعون ريال سعودي و خمسة عشر هللة',
  'Six Hundred Ninety One S.R and Fifteen S.H',
] as const;
/**
 * Belongs to the returned line alone, 196.65, and is fixed text in the same way.
 */
const RETURNED_IN_WORDS = [
  'One Hundred Ninety Six S.R and Sixty Five S.H',
  'مائة و ستة و تسعون ريال سعودي و خمسة و ستون هللة',
  'One Hundred Ninety Six S.R and Sixty Five S.H',
] as const;

/**
 * Makes the header of a paper from the lines it lists. `word` begins the names of its fields: with
 * Invoice they are `InvoiceNumber`, `InvoiceDate`, `InvoiceNetValue` and so on. Callers spread the
 * result and add or override what is special to their paper.
 */
function headerOf(
  word: string,
  number: string,
  name: readonly [string, string, string],
  of = lines,
): PrintRow {
  // The net value is there twice, as a figure under the plain name and in words under the names
  // with a language. Which words are taken depends on `of` being the very array `lines`; a copy of
  // it would get those of the return. `SIGNATURE` is declared further down, so this may not be
  // called before that line has run.
  return {
    ...customer,
    ...salesman,
    ...inLan('LiableOwnerDesc', ['Sami Haddad', 'سامي حداد', 'Sami Haddad']),
    [`${word}Number`]: number,
    [`${word}Date`]: date,
    ...inLan(`${word}Type`, name),
    [`${word}TotalValueWithoutBonus`]: total(of, 'ItemTotalValueWithoutBonus'),
    [`${word}TotalDiscount`]: total(of, 'ItemNetDiscount'),
    [`${word}TotalTax`]: total(of, 'ItemNetTax'),
    [`${word}NetValue`]: total(of, 'ItemNetValue'),
    ...inLan(`${word}NetValue`, of === lines ? TOTAL_IN_WORDS : RETURNED_IN_WORDS),
    DigitalSignature: SIGNATURE,
  };
}

/**
 * Everything ordered has arrived, hence the same text twice and a difference of 0. The texts are
 * set by hand, so a partial delivery would need all three changed together.
 */
const delivered = (line: (typeof lines)[number]) => ({
  ...line,
  InvoiceOriginalQtyDesc: line.ItemTotalQtyDesc,
  InvoiceDeliveredQtyDesc: line.ItemTotalQtyDesc,
  InvoiceDifferenceQtyDesc: '0',
});

/** A line that somebody has drawn with his finger. */
const SIGNATURE =
  'iVBORw0KGgoAAAANSUhEUgAAAGAAAABgAQAAAADK40qVAAAA7UlEQVR42u2TvUoDURBGz70JmkLYLS2EXV/EzYOJWWwsfaUthPgUEq1SJmCxwuUei7sx+wSC4FRzmL+PGSbI2SL/8LfBegZ5nMFnmsHhbQahmsHHqj/DS+lZrEqdRoBjb0lRHZrc5GaKDPvchlNksThsrBTVatjpc0mzbm9hLHNyex1hPQ1dX1xBgsieRDhAC7j1oOq7RtKkri41xyISIu2kfNUTyewAeB2I1CwBjmuIyAB81UvAcVNpJuTKWJo+8hBGMN017uj0Scw33UilbsXMPYuylSAB/LlCT3e6iYlm2p2YLk++4f/nfg2+AW7uj4jczjljAAAAAElFTkSuQmCC';
/**
 * One fixed text for the codes of invoices, returns and both kinds of credit notes. It does not
 * follow the amounts in their headers.
 */
const CODE =
  'ARJHcmVlbiBWYWxsZXkgRm9vZHMCDzMwMDAwMDAwMDAwMDAwMwMUMjAyNi0wMy0wMlQxNDowNTowMFoEBjY3My4yNwUFODcuODI=';

const sami = ['Sami Haddad', 'سامي حداد', 'Sami Haddad'] as const;
const huda = ['Huda Nasser', 'هدى ناصر', 'Houda Nasser'] as const;
/**
 * Stock papers need it in two ways: in all languages through `inLan`, or only its English name as
 * `warehouse[0]`.
 */
const warehouse = ['Main warehouse', 'المستودع الرئيسي', 'Entrepôt principal'] as const;
const { CustomerNameLan1, CustomerNameLan2, CustomerNameLan3 } = customer;
/**
 * Reports call the customer's name `CustomerDesc`, where vouchers say `CustomerName`; the names
 * themselves are the same.
 */
const customerDesc = inLan('CustomerDesc', [CustomerNameLan1, CustomerNameLan2, CustomerNameLan3]);

/**
 * The second line has no bonus, so it can stand unchanged in the return's list with bonus lines
 * too. As an array of its own it also makes `headerOf` choose the words for the returned amount.
 */
const back = [lines[1]!];
/**
 * The papers about stock each have their own name for a quantity, so the same figure is repeated
 * under all of them, as a number or as text. `OwnerItemQty` is one less, which lets a difference
 * show between what is held and the other quantities. `ItemQty` is text here.
 */
const stockLines = lines.map((line) => ({
  ...line,
  LoadItemQty: line.ItemTotalQty,
  StockIOItemQty: line.ItemTotalQty,
  PASItemQty: line.ItemTotalQty,
  OwnerItemQty: line.ItemTotalQty - 1,
  ItemQtyInt: line.ItemTotalQty,
  ItemQty: line.ItemTotalQtyDesc,
  ItemQtyStr: line.ItemTotalQtyDesc,
  VanStockAtPrintTimeStr: line.ItemTotalQtyDesc,
}));
/**
 * Taken out for the stock adjustment, which replaces their `ItemQty` with a number. It needs at
 * least two lines in `sold`.
 */
const [first, second] = [stockLines[0]!, stockLines[1]!];
/**
 * Made from `split`, so the item with a bonus takes two rows: 0 sold with a bonus of 12, then 144
 * sold with a bonus of 0.
 */
const orderLines = split.map((line) => ({
  ...line,
  ItemSoldQtyInt: line.ItemSoldQty,
  ItemBonusInt: line.ItemBonus,
}));
/**
 * The figures are set by hand and are not the sum of the discounted items below.
 */
const discountHeader = {
  ...customer,
  PrintDate: date,
  SpecialDiscountBarcode: 'SD-2603021405-101',
  ...inLan('SpecialDiscountTypeDesc', ['Special discount', 'خصم خاص', 'Remise spéciale']),
  SpecialDiscountInvoiceDiscountPer: 0.075,
  SpecialDiscountInvoiceDiscountVal: 120,
};
/**
 * Two items are enough for a list. Both the items of the discount and those of its promotion use
 * these rows, with the same figures for each item.
 */
const discounted = stockLines.slice(0, 2).map((line) => ({
  ...line,
  ItemDiscounPer: 0.05,
  ItemDiscountVal: 7.2,
  PromotionCostCoveredPer: 0.5,
  PromotionCostCoveredVal: 24,
}));

/**
 * The keys are the data set names that papers bind to, as in `InvoiceHeader.InvoiceNumber`;
 * renaming one empties its fields. An empty list, like that of `FoilRedeemItem`, leaves out the
 * part that repeats over it. Figures written by hand agree with each other and must be changed
 * together. The receipt has 489.65 in cash, 200 by cheque and an allowance of 1.50, which is
 * 691.15. The day has 1893.27 and 2317.23 of invoices less 207 of returns, which is 4003.50. The
 * account goes from 1000 to 1500 and, after 691.15, to 808.85.
 */
export const examples: PrintData = {
  Company: [
    {
      ...inLan('CompanyDesc', ['Green Valley Foods', 'أغذية الوادي الأخضر', 'Aliments Vallée Verte']),
      BranchAddress1: 'Industrial City 2, Riyadh',
      CompanyTel: '+966 11 000 0000',
      TaxNo: '300000000000003',
      CompanyVatNumber: null,
      PrintDate: date,
      CopyDesc: 'Original',
    },
  ],

  // Sales
  InvoiceHeader: [headerOf('Invoice', 'INV00017', ['Cash invoice', 'فاتورة نقدية', 'Facture au comptant'])],
  InvoiceDetail: lines,
  InvoiceDetailWithBonusLine: split,
  EInvoiceQRCode: [{ QRCodeData: CODE }],
  tblHeader: [headerOf('Invoice', 'FRE00003', ['Free invoice', 'فاتورة مجانية', 'Facture gratuite'])],
  tblDetail: lines,
  ReturnHeader: [
    {
      ...headerOf('Return', 'RET00004', ['Return', 'مرتجع', 'Retour'], back),
      InvoiceRefNumber: 'INV00009',
      InvRetNetValue: 494.5,
      ...inLan('InvRetNetValue', ['Four Hundred Ninety Four S.R', 'أربعمائة و أربعة و تسعون ريال سعودي', '']),
    },
  ],
  ReturnDetail: back,
  ReturnDetailWithBonusLine: back,
  EReturnQRCode: [{ QRCodeData: CODE }],
  InvoiceDeliveryHeader: [
    {
      ...headerOf('InvoiceDelivery', 'POD00001', ['Proof of delivery', 'إثبات تسليم', 'Preuve de livraison']),
      InvoiceNumber: 'OFF07101',
      ...inLan('DeliveryPersonDesc', ['Bilal Hassan', 'بلال حسن', 'Bilal Hassan']),
    },
  ],
  InvoiceDeliveryDetail: lines.slice(1).map(delivered),
  InvoiceDeliveryBatchDetail: lines.slice(0, 1).map(delivered),
  OrderTakingHeader: [
    {
      ...headerOf('OrderTaking', 'ORD00031', ['Order', 'طلبية', 'Commande']),
      OrderDeliveryDate: dueDate,
      QuotationFromDate: date,
      QuotationToDate: dueDate,
      ...inLan('CashOnDelieveryDesc', ['Yes', 'نعم', 'Oui']),
      OrderNote: 'Please deliver before ten in the morning',
    },
  ],
  OrderTakingDetailsWithBonusLine: orderLines,
  DistributionHeader: [
    headerOf('Distribution', 'DST00001', ['Shop check', 'فحص المتجر', 'Relevé en magasin']),
  ],
  DistributionDetail: lines.map((line) => ({
    ...line,
    ItemDistributionShelfQtyDesc: '1/0',
    ItemDistributionStoreQtyDesc: '2/6',
    ItemDistributionTotalQtyDesc: '3/6',
  })),

  // Money
  ReceiptHeader: [
    {
      ...headerOf('Receipt', 'REC00018', ['Receipt', 'سند قبض', 'Reçu']),
      ReceiptTotalValue: 691.15,
      ...inLan('ReceiptTotalValue', TOTAL_IN_WORDS),
      CurrentOutstandingInvoices: 1240.5,
      TotalAllowance: 1.5,
      ...inLan('InDirectPaymentDesc', ['', '', '']),
    },
  ],
  ReceiptDetail: [
    {
      ...inLan('PaymentType', ['Cash', 'نقدًا', 'Espèces']),
      PaymentType: 1,
      CheckNumber: 'REC00018',
      CheckValue: 489.65,
    },
    {
      ...inLan('PaymentType', ['Cheque', 'شيك', 'Chèque']),
      CheckNumber: '004512',
      CheckValue: 200,
      CheckDate: dueDate,
    },
  ],
  ReceiptInvoice: [
    { InvoiceNumber: 'CRD00012', InvoicePaidVal: 500, InvoiceRemainingVal: 0 },
    { InvoiceNumber: 'CRD00009', InvoicePaidVal: 189.65, InvoiceRemainingVal: 1240.5 },
  ],
  ePaymentData: [
    {
      VoucherNumber: 'REC00018',
      PaymentUniqueID: '7f3c09e1a2b4',
      card_scheme_name_english: 'Visa',
      pan: '4111 11** **** 1111',
      PaymentVal: 200,
      PaymentRequestDate: date,
    },
  ],
  CreditNoteHeader: [
    {
      ...customer,
      CreditNoteNumber: 'CRN00001',
      CreditNoteDate: date,
      InvoiceReferenceNumber: 'INV00009',
      CustomReason: 'Two cartons of juice were damaged',
      CreditNoteValueBeforeVAT: 288,
      CreditNoteVATValue: 43.2,
      CreditNoteValueWithVAT: 331.2,
    },
  ],
  ECNQRCode: [{ QRCodeData: CODE }],
  DiscountCreditNoteHeader: [
    {
      ...customer,
      VoucherNumber: 'DCN00001',
      VoucherDate: date,
      InvoiceNumber: 'INV00009',
      CNTotalVal: 25,
      VoucherQrCode: CODE,
    },
  ],
  DiscountCreditNotDetail: [{ ...lines[1]!, InvoiceNumber: 'INV00009', CNTotalVal: 25 }],
  bfruSpecialDiscount: [discountHeader],
  bfruSpecialDiscountItem: discounted,
  bfruSpecialDiscountPromotion: [
    {
      ...inLan('ProDesc', [
        'Buy 10 boxes, get 2 free',
        'اشترِ 10 علب واحصل على 2 مجانًا',
        '10 boîtes achetées, 2 offertes',
      ]),
      ...inLan('StandardProDesc', ['Buy 10, get 1', 'اشترِ 10 واحصل على 1', '10 achetées, 1 offerte']),
    },
  ],
  bfruSpecialDiscountPromotionItem: discounted,

  // Stock
  LoadOrderHeader: [
    {
      ...headerOf('Load', 'LOD00001', ['Load', 'تحميل', 'Chargement']),
      VanNumber: 'RYD 4821',
      ...inLan('WHName', warehouse),
      TotalQtyStr: '12/3/5',
    },
  ],
  LoadOrderDetail: stockLines,
  LoadOrderBatchDetail: stockLines,
  AutoLoadHeader: [
    {
      AutoLoadNumber: 'SIL00001',
      StockIODate: date,
      ...inLan('AutoLoadType', ['Prepared load', 'تحميل مجهّز', 'Chargement préparé']),
      ...inLan('OwnerName', sami),
      LoadFromStoreDescLan1: warehouse[0],
      TotalOwnerItemQtyStr: '12/3/5',
    },
  ],
  AutoLoadDetail: stockLines,
  StockRequestHeader: [
    {
      ...headerOf('StockRequest', 'SRQ00001', ['Stock request', 'طلب بضاعة', 'Demande de stock']),
      ...inLan('OwnerName', sami),
      ...inLan('SupervisorName', huda),
      VanNumber: 'RYD 4821',
      TotalQtyStr: '12/3/5',
      SRTotalValue: 610,
    },
  ],
  StockRequestDetail: stockLines,
  StockTakingHeader: [headerOf('StockTaking', 'STK00001', ['Stocktaking', 'جرد', 'Inventaire'])],
  StockTakingDetail: stockLines,
  VanStockHeader: [
    { ...inLan('OwnerName', sami), VanNumber: 'RYD 4821', TotalQtyStr: '12/3/5', VanStockValue: 12610 },
  ],
  VanStockDetail: stockLines,
  WarehouseQtyHeader: [{ ...inLan('OwnerName', sami), SourceName: warehouse[0] }],
  WarehouseQtyDetail: stockLines,
  StockAdjustmentHeader: [
    {
      ...headerOf('StockAdjustment', 'ADJ00001', ['Stock adjustment', 'تسوية مخزون', 'Ajustement de stock']),
      StockAdjustmentNote: 'Two bottles were broken',
    },
  ],
  StockAdjustmentDetail: [
    { ...first, ItemQty: 2, ...inLan('AdjustmentTypeDesc', ['Out', 'Out', 'Out']) },
    { ...second, ItemQty: 30, ...inLan('AdjustmentTypeDesc', ['In', 'In', 'In']) },
  ],
  ItemExchangeHeader: [
    {
      ItemExchangeNumber: 'EXC00001',
      ItemExchangeDateTime: date,
      ...inLan('ItemExchangeType', ['Goods exchange', 'تبادل بضاعة', 'Échange de marchandises']),
      ...inLan('SenderName', sami),
      ...inLan('RecipientName', ['Karim Saleh', 'كريم صالح', 'Karim Saleh']),
      ItemExchangeNote: null,
    },
  ],
  ItemExchangeDetail: stockLines,
  CashTransferHeader: [
    {
      CashTransferNumber: 'CTR00001',
      CashTransferDateTime: date,
      ...inLan('CashTransferType', ['Cash transfer', 'تحويل نقد', 'Transfert de caisse']),
      ...inLan('SenderName', sami),
      ...inLan('RecipientName', huda),
      CashTransferTotalValue: 691.15,
      ...inLan('CashTransferTotalValue', TOTAL_IN_WORDS),
      CashTransferStatusID: 'A',
      CashTransferNote: null,
    },
  ],
  CashTransferDetail: [
    {
      ...inLan('PaymentType', ['Cash', 'نقدًا', 'Espèces']),
      PaymentType: 1,
      PaymentNumber: '',
      CurrencySymbol: null,
      TransferredPaymentValue: 491.15,
    },
    {
      ...inLan('PaymentType', ['Cheque', 'شيك', 'Chèque']),
      PaymentType: 2,
      PaymentNumber: '004512',
      CurrencySymbol: null,
      TransferredPaymentValue: 200,
    },
  ],
  ReturnToVendorHeader: [
    {
      ...headerOf('ReturnToVendor', 'RTV00001', [
        'Return to vendor',
        'إرجاع للمورد',
        'Retour au fournisseur',
      ]),
      TotalQtyStr: '3/1/0',
    },
  ],
  ReturnToVendorDetail: lines.map((line) => ({
    ...line,
    ItemQty: line.ItemTotalQty,
    ItemTotalValue: line.ItemTotalValueWithoutBonus,
  })),

  // Reports
  TodayRouteHeader: [{ ...inLan('OwnerDesc', sami), TotalTodayCustomer: 14 }],
  TodayRouteDetail: Array.from({ length: 14 }, (_, index) => ({
    CustomerSequence: index + 1,
    ...customerDesc,
    ...inLan('GeoDesc', ['Olaya', 'العليا', 'Olaya']),
    CustomerMobile1: '+966 55 000 0001',
  })),
  CustomerInactive: [{ CustomerNumber: 'C-1001', ...customerDesc }],
  OutstandingInvoiceTable: [
    {
      ...customerDesc,
      InvoiceNumber: 'CRD00009',
      InvoiceDueDate: date,
      RemainingVal: 1240.5,
      TotalRemainingVal: 1338.5,
    },
    {
      ...customerDesc,
      InvoiceNumber: 'CRD00011',
      InvoiceDueDate: date,
      RemainingVal: 98,
      TotalRemainingVal: 1338.5,
    },
  ],
  CustomerCreditTransaction: [
    {
      ...customer,
      FromDate: '2026/03/01',
      ToDate: '2026/03/02',
      OpeningBalance: 1000,
      DocumentNumber: 'CRD00012',
      DocumentDate: '2026/03/02 14:05:00',
      TotalAmount: 500,
      RunningTotal: 1500,
    },
    {
      DocumentNumber: 'REC00018',
      DocumentDate: '2026/03/02 15:10:00',
      TotalAmount: -691.15,
      RunningTotal: 808.85,
    },
  ],
  CoverageSummaryHeader: [
    {
      ...inLan('OwnerName', sami),
      ...inLan('SupervisorName', huda),
      TargetVisit: 14,
      InRoute: 12,
      Achieved: 13,
      OutRoute: 1,
      Productive: 9,
      InRoutePro: 8,
      OutRoutePro: 1,
      Remaining: 2,
      Coverage: 0.92,
      ProductivityPer: 0.69,
      InRouteProPer: 0.66,
      OutRouteProPer: 1,
    },
  ],
  CoverageSummaryDetail: [
    { ...customer, VoucherType: 'Cash invoice', VoucherValue: 691.15 },
    { ...customer, VoucherType: 'Receipt', VoucherValue: 200 },
  ],
  TodaySummaryHeader: [
    {
      ...inLan('OwnerName', sami),
      TotalCashInvoiceValue: 1893.27,
      TotalNumberOfCashInvoices: 6,
      TotalCreditInvoiceValue: 2317.23,
      TotalNumberOfCreditInvoices: 3,
      TotalReturnValue: 207,
      TotalNumberOfReturns: 2,
      NetSales: 4003.5,
      TodayReceiptsTotalVal: 1893.27,
      TotalNumberOfCollectionReceiptsTodayInvoice: 6,
      PrevReceiptsTotalVal: 510,
      TotalNumberOfCollectionReceiptsPrevInvoice: 1,
      TotalEarnedCash: 1893.27,
      TotalEarnedChecks: 200,
      TotalEarnedOtherTypes: 310,
      TotalEarnedValue: 2403.27,
      CreditIncrement: 1807.23,
    },
  ],
  netSoldQty: [
    {
      ...inLan('ItemName', ['Still water 600 ml', 'مياه معدنية 600 مل', 'Eau plate 600 ml']),
      TotalSoldQtyStr: '5/3',
      totalReturnedQtyStr: '0/3',
      NetSoldQtyStr: '5/0',
    },
    {
      ...inLan('ItemName', ['Orange juice 1 l', 'عصير برتقال 1 لتر', "Jus d'orange 1 l"]),
      TotalSoldQtyStr: '0',
      totalReturnedQtyStr: '0/2',
      NetSoldQtyStr: '-0/2',
    },
  ],
  CloseWorkingDayHeader: [
    {
      ...headerOf('WorkingDay', 'DAY00001', ['Working day', 'يوم عمل', 'Journée de travail']),
      WorkingDayCloseAmount: 2398.27,
      WorkingDayCloseDifferenceAmount: 5,
      WorkingDayCloseDate: date,
      WorkingDayNote: 'A note of five was torn',
    },
  ],
  SalesData: [{ TodaySales: 4210.5, TodayReturn: 207, TodayTotalNetSales: 4003.5 }],
  CashOnHandData: [
    {
      CashCount: 6,
      TotalCashValue: 1893.27,
      CheckCount: 1,
      TotalCheckValue: 200,
      CreditCardCount: 0,
      TotalCreditCardValue: 0,
      SpanMachineCount: 2,
      TotalSpanMachineValue: 310,
      TotalOthersCount: 0,
      TotalOthersValue: 0,
      TotalCashOnHand: 2403.27,
    },
  ],
  FoilRedeem: [{ ...customer, FoilRedeemNumber: 'FRD00001', FoilRedeemDate: date, FoilRedeemValue: 50 }],
  FoilRedeemItem: [],
};
