/** Records for customers whom the salesman adds on the road, and what he has to fill in. */
import { bfrdCustomerNew } from '../../src/data/tables/customerChanges.ts';
import { bfrdSmartKpi, SmartKpiNumber } from '../../src/data/tables/dashboard.ts';
import { rows } from '../data.ts';
import { demo } from './demo.ts';
import { PRICE_CLASS } from './prices.ts';

/**
 * Together with the two numbers below this gives customers 501 to 506 with the numbers 9001 to
 * 9006 and the barcodes 880501 to 880506.
 */
const PREPARED = 6;
const FIRST_ID = 501;
const FIRST_NUMBER = 9_001;

const LOCKED = 1;
const NEEDED = 2;
const HIDDEN = 4;

/** How a field of the form behaves; fields that are not named are free. */
const rule = (fieldName: string, editMode: number, ...captions: string[]) => ({
  fieldName,
  editMode,
  caption1: captions[0] ?? '',
  caption2: captions[1] ?? '',
  caption3: captions[2] ?? '',
  caption4: captions[0] ?? '',
});

/**
 * Captions go in the order English, Arabic, French, and `rule` repeats the first as the fourth. A
 * rule without captions, like that of the hidden field, gets four empty ones.
 */
const names = [
  rule('CustomerDescLan1', NEEDED, 'Name', 'الاسم بالإنجليزية', 'Nom'),
  rule('CustomerDescLan2', NEEDED, 'Name in Arabic', 'الاسم بالعربية', 'Nom en arabe'),
  rule('CustomerDescLan4', HIDDEN),
  rule('CustomerMobile1', NEEDED, 'Mobile', 'الجوال', 'Mobile'),
  rule('GeoID', NEEDED, 'Area', 'المنطقة', 'Secteur'),
];
/**
 * ClassID has to stay first: the form for new customers leaves it out by `slice(1)`, so the field
 * is free there, while the form for edited ones locks it.
 */
const decidedByTheCompany = [
  rule('ClassID', LOCKED, 'Price class', 'فئة السعر', 'Classe de prix'),
  rule('PaymentMethodID', LOCKED, 'Pays', 'طريقة الدفع', 'Paiement'),
  rule('CustomerCreditLimit', LOCKED, 'Credit limit', 'حد الائتمان', 'Plafond de crédit'),
];

/**
 * The rules travel as JSON text in a single column. The flags offer the form on the road and at a
 * customer's, not in the company.
 */
const form = (SmartKpiID: number, ...rules: ReturnType<typeof rule>[]) => ({
  SmartKpiID,
  ParamJson: JSON.stringify({ CustomerColumns: rules }),
  IsHidden: 0 as const,
  IsCompanyLevel: 0 as const,
  IsTravelingLevel: 1 as const,
  IsCustomerLevel: 1 as const,
});

/**
 * Indexes 0 to 3, customers 501 to 504, get the price class of shops, the last two that of
 * supermarkets. Only the form for new customers asks for the location.
 */
export default demo(() => [
  rows(
    bfrdCustomerNew,
    Array.from({ length: PREPARED }, (_, index) => ({
      CustomerID: FIRST_ID + index,
      CustomerNumber: String(FIRST_NUMBER + index),
      CustomerNumberInt: FIRST_NUMBER + index,
      CustomerBarcode: String(880_000 + FIRST_ID + index),
      ClassID: index < 4 ? PRICE_CLASS.shops : PRICE_CLASS.supermarkets,
      GeoID: 10,
      CurrencyID: 1,
      PaymentMethodID: 1,
      PaymentTermID: 1,
      CustomerCreditLimit: 0,
      Tax1Applicable: 1 as const,
      Tax2Applicable: 0 as const,
      Tax3Applicable: 0 as const,
    })),
  ),
  rows(bfrdSmartKpi, [
    form(SmartKpiNumber.NewCustomer, ...names, rule('GPSLocation', NEEDED), ...decidedByTheCompany.slice(1)),
    form(SmartKpiNumber.EditedCustomer, ...names, ...decidedByTheCompany),
  ]),
]);
