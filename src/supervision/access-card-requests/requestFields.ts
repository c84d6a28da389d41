/**
 * What requests tell of, by the names that other devices give it: how it is called and how it is written. What stands first
 * decides most. A name that is not here is not shown.
 */
import { html, nothing } from 'lit';
import { sumOf } from '../../base/arrays.ts';
import { toDMYString } from '../../base/dates.ts';
import type { Text } from '../../base/translations.ts';
import type { ScreenController } from '../../core/screens/ScreenController.ts';
import { addItemUnitQty, type UnitItem, type UnitTotals } from '../../core/utils/units.ts';
import { num } from '../../kit/number.ts';
import type { Values } from './readRequests.ts';
import texts from './texts.ts';

type Show = (screen: ScreenController, value: never, values: Values, name: string) => unknown;

const isNumber = (value: unknown): boolean => value !== '' && Number.isFinite(Number(value));
/** Numbers may have been written out already, with their units or separators. */
const written =
  (show: (screen: ScreenController, value: number, values: Values) => unknown): Show =>
  (screen: ScreenController, value: string | number, values: Values) =>
    isNumber(value) ? show(screen, Number(value), values) : num(value);

const money = written(({ utils }, value) => utils.money(value));
const count = written(({ utils }, value) => utils.number(value, 0));
const rate = written(({ utils }, value) => num(utils.percentText(value)));
const plain = written(({ utils }, value) => utils.number(value, 4));
/**
 * A quantity in units. Some devices send 3/0/0 for 3 cartons. Of an item that the supervisor's device does not know, nobody
 * told how its units are called.
 */
const quantity: Show = ({ utils }, sent: string | number, values) => {
  const item = values as unknown as UnitItem;
  const value = isNumber(sent) ? Number(sent) : utils.readUnitQty(item, String(sent));
  if (value === undefined) return num(sent);
  if (!item.NumberOfUnits || value === 0) return utils.number(value, 0);
  return item.ItemUnitID1 ? utils.unitCounts(item, value) : utils.quantity(item, value);
};

/** What is counted on a line, by the names that the operations give it. */
const COUNTED = ['Qty', 'ItemQty', 'Bonus', 'BonusQty', 'ProQty'];
/**
 * The quantity of several goods together, for which 3/0/0 tells no unit. Their lines do, as long as they are all that was
 * counted.
 */
const total: Show = ({ utils }, sent: string | number, values) => {
  const lines = ((values.lines ?? []) as readonly Values[]).map((line) => ({
    ...(line as unknown as UnitItem),
    quantity: sumOf(COUNTED, (name) => Number(line[name] ?? 0)),
  }));
  const totals: UnitTotals = [0, 0, 0, 0];
  for (const line of lines) addItemUnitQty(line, totals, 'quantity');
  const isKnown = lines.length > 0 && lines.every(({ ItemUnitID1 }) => ItemUnitID1);
  if (!isKnown || utils.toItemUnitQtyString(totals) !== String(sent))
    return isNumber(sent) ? utils.number(Number(sent), 0) : num(sent);
  return utils
    .unitSums(lines, (line) => line.quantity)
    .map(({ count, short }, index) => html`${index > 0 ? ' ' : nothing}${num(count, short)}`);
};
/** Two quantities, sent with a hyphen between them: the lowest and the highest. */
const range: Show = (screen, value: string, values, field) => {
  const [lowest, highest] = value.split('-').map((limit) => quantity(screen, limit as never, values, field));
  return html`${lowest} – ${highest}`;
};
/** A quantity that most lines do not have. */
const extra: Show = (screen, value, values, field) =>
  Number(value) === 0 ? nothing : quantity(screen, value, values, field);
const time = written((screen, value) =>
  value < 2 * 24 * 60
    ? screen.utils.number(value / 60, 0, screen.text(texts.hours))
    : screen.utils.number(value / 60 / 24, 0, screen.text('dayUnit', Math.round(value / 60 / 24))),
);
const day: Show = (_screen, value) => num(toDMYString(value));
const text: Show = (_screen, value) => value;
/** A name in four language columns. */
const name: Show = (screen, _value, values, field) => screen.lan(values, field);

type Fields = Record<string, readonly [Show, Text]>;

/** Fields that say what the salesman wants, or by how much that is too much: the first of these is the number that counts. */
// biome-ignore format: a line for each field
const wanted = {
  ExtraValue: [money, ['Over the limit', 'فوق الحد', 'Au-delà du plafond']],
  difference: [money, ['Over the limit', 'فوق الحد', 'Au-delà du plafond']],
  ExceededTime: [time, ['Too late by', 'متأخر بمقدار', 'Retard']],
  NeededValue: [money, ['Credit wanted', 'الائتمان المطلوب', 'Crédit demandé']],
  NewPriceUnit1: [money, ['New price', 'السعر الجديد', 'Nouveau prix']],
  NewDiscPerc: [rate, ['New discount', 'الخصم الجديد', 'Nouvelle remise']],
  NewDiscVal: [money, ['Its value', 'قيمته', 'Sa valeur']],
  HeaderRequestedDiscountValue: [money, ['Discount', 'الخصم', 'Remise']],
  RequiredPercentage: [rate, ['Wanted', 'المطلوب', 'Demandé']],
  NewRate: [plain, ['New exchange rate', 'سعر الصرف الجديد', 'Nouveau taux de change']],
  customAllowanceValue: [money, ['Allowance', 'السماح', 'Geste commercial']],
  TotalValue: [money, ['Value', 'القيمة', 'Valeur']],
  HeaderNetValue: [money, ['Invoice', 'الفاتورة', 'Facture']],
  totalOverDueRecord: [count, ['Overdue', 'فواتير متأخرة', 'En retard']],
  NewStockRequestDate: [day, ['New date', 'التاريخ الجديد', 'Nouvelle date']],
  ItemQty: [quantity, ['Quantity', 'الكمية', 'Quantité']],
  Qty: [quantity, ['Quantity', 'الكمية', 'Quantité']],
} satisfies Fields;

/** Everything else that may help to decide. */
// biome-ignore format: a line for each field
const around = {
  // The limits
  CustomerCreditLimit: [money, ["The customer's limit", 'حد ائتمان العميل', 'Plafond du client']],
  LimitValue: [money, ['His limit', 'حدّه', 'Son plafond']],
  SalesmanMaxFieldCashVal: [money, ['His limit', 'حدّه', 'Son plafond']],
  SalesmanMaxCreditcardvaluelimit: [money, ['His limit', 'حدّه', 'Son plafond']],
  maxAllowedValue: [money, ['At most', 'الحد الأقصى', 'Au maximum']],
  MinPrice: [money, ['Lowest price', 'أدنى سعر', 'Prix minimum']],
  MaxPrice: [money, ['Highest price', 'أعلى سعر', 'Prix maximum']],
  AllowedRange: [range, ['Expected weight', 'الوزن المتوقع', 'Poids attendu']],
  ItemCWTolerance: [rate, ['Tolerance', 'نسبة التفاوت', 'Tolérance']],
  MaxQty: [quantity, ['At most', 'الحد الأقصى', 'Au maximum']],
  MinQty: [quantity, ['Minimum', 'الحد الأدنى', 'Minimum']],
  MinOrderQty: [quantity, ['Orders from', 'الطلب ابتداءً من', 'Commande dès']],
  MinLoadQty: [quantity, ['Minimum load', 'أدنى حمولة', 'Charge minimale']],
  maxAllowancePercentagePerReceipt: [rate, ['Highest share', 'أعلى نسبة', 'Part maximale']],

  // How it stands, and how it would
  CustomerBalance: [money, ['He owes now', 'رصيده الحالي', 'Il doit']],
  OldPriceUnit1: [money, ['Price now', 'السعر الحالي', 'Prix actuel']],
  OldDiscPerc: [rate, ['Discount now', 'الخصم الحالي', 'Remise actuelle']],
  HeaderOriginalDiscountValue: [money, ['Discount now', 'الخصم الحالي', 'Remise actuelle']],
  HeaderTotalNewVal: [money, ['Invoice then', 'الفاتورة بعده', 'Facture ensuite']],
  originalRate: [plain, ['Exchange rate now', 'سعر الصرف الحالي', 'Taux de change actuel']],
  paymentValueInBaseCurrency: [money, ['Payment', 'الدفعة', 'Paiement']],
  SalesmanCashOnHand: [money, ['Cash on hand', 'النقد لديه', 'Espèces en main']],
  OutstandingValue: [money, ['So far', 'حتى الآن', "Jusqu'ici"]],
  VoucherValue: [money, ['This document', 'هذا المستند', 'Ce document']],
  NewBalance: [money, ['Then', 'يصبح بعده', 'Ensuite']],
  receiptTotalValue: [money, ['Receipt', 'سند القبض', 'Reçu']],
  allowancePercent: [rate, ['Share of the receipt', 'نسبته من السند', 'Part du reçu']],
  InvoiceTotalVal: [money, ['Invoice', 'الفاتورة', 'Facture']],
  InvoicePaidVal: [money, ['Paid', 'المدفوع', 'Payé']],
  TotalQty: [total, ['Quantity', 'الكمية', 'Quantité']],
  HeaderTotalQty: [total, ['Quantity', 'الكمية', 'Quantité']],
  NoOfItem: [count, ['Items', 'الأصناف', 'Articles']],
  NumberOfStaff: [count, ['Technicians now', 'عدد الفنيين الآن', 'Techniciens actuels']],
  invoiceDNCount: [count, ['Delivery notes', 'سندات تسليم', 'Bons de livraison']],
  returnDNCount: [count, ['Return notes', 'سندات إرجاع', 'Bons de retour']],
  PendingRejectedInvoicesCount: [count, ['Rejected invoices', 'فواتير مرفوضة', 'Factures rejetées']],
  PendingRejectedReturnsCount: [count, ['Rejected returns', 'مرتجعات مرفوضة', 'Retours rejetés']],
  DefaultStockRequestDate: [day, ['Planned date', 'التاريخ المقرر', 'Date prévue']],

  // Lines
  Value: [money, ['Value', 'القيمة', 'Valeur']],
  NetValue: [money, ['Value', 'القيمة', 'Valeur']],
  ItemVal: [money, ['Value', 'القيمة', 'Valeur']],
  Bonus: [extra, ['Bonus', 'مجاني', 'Gratuit']],
  BonusQty: [extra, ['Bonus', 'مجاني', 'Gratuit']],
  ProQty: [extra, ['Promotion', 'عرض', 'Promotion']],
  VanQty: [quantity, ['On the van', 'في الشاحنة', 'Dans le véhicule']],
  OriginalPrice: [money, ['Price', 'السعر', 'Prix']],
  OriginalDiscount: [money, ['Before', 'قبله', 'Avant']],
  RequestedDiscount: [money, ['Wanted', 'المطلوب', 'Demandée']],
  NewValue: [money, ['Value then', 'القيمة بعده', 'Valeur ensuite']],
  OrderItemQty: [quantity, ['Ordered', 'المطلوب', 'Commandé']],
  InvoiceItemQty: [quantity, ['Delivered', 'المسلَّم', 'Livré']],
  InvoiceDueDate: [day, ['Due', 'الاستحقاق', 'Échéance']],
  adjustmentType: [text, ['Kind', 'النوع', 'Type']],

  // Names
  ItemName: [name, ['Item', 'الصنف', 'Article']],
  ItemNumber: [text, ['Number', 'الرقم', 'Numéro']],
  Status: [name, ['Status', 'الحالة', 'État']],
  ItemStatusDesc: [name, ['Status', 'الحالة', 'État']],
  VoucherNumber: [text, ['Document number', 'رقم المستند', 'Numéro du document']],
  VoucherDate: [text, ['Date', 'التاريخ', 'Date']],
  VouStatus: [name, ['It is', 'حالة المستند', 'Il est']],
  InvoiceNumber: [text, ['Invoice number', 'رقم الفاتورة', 'Numéro de facture']],
  CustomerNumber: [text, ['Customer number', 'رقم العميل', 'Numéro du client']],
  CustomerDesc: [name, ['Customer', 'العميل', 'Client']],
  serialID: [text, ['Serial number', 'الرقم التسلسلي', 'Numéro de série']],
  receiverDesc: [name, ['For', 'إلى', 'Pour']],
  VouTypeName: [name, ['Document', 'المستند', 'Document']],
  OperationDesc: [name, ['Operation', 'العملية', 'Opération']],
  ProgramsDesc: [name, ['Programmes', 'البرامج', 'Programmes']],
  spanMachineActionDesc: [name, ['Terminal', 'جهاز الدفع', 'Terminal']],
} satisfies Fields;

const fields = { ...wanted, ...around };
export type FieldName = keyof typeof fields;
export const fieldNames = Object.keys(fields) as FieldName[];

export const caption = (screen: ScreenController, field: FieldName): string => screen.text(fields[field][1]);

export const isMissing = (value: unknown): boolean => value === undefined || value === null || value === '';

/** How a value is written; nothing where the other device has sent none. */
export function shown(screen: ScreenController, values: Values, field: FieldName): unknown {
  const [show] = fields[field] as readonly [Show, Text];
  const value = show === name ? screen.lan(values, field) : values[field];
  return isMissing(value) ? nothing : show(screen, value as never, values, field);
}

export const isName = (field: FieldName): boolean => fields[field][0] === name;
export const isWanted = (field: FieldName): boolean => field in wanted;
/** The field is a number, by which she decides, and no name that explains. */
export const isFigure = (field: FieldName): boolean => !isName(field) && fields[field][0] !== text;
