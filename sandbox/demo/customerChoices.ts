/** What there is to choose from where a customer is described: areas, terms, categories, countries. */
import {
  bfrdCountry,
  bfrdCustomerCategory,
  bfrdIdentificationSchema,
} from '../../src/data/tables/customerChanges.ts';
import { bfrdGeoLevel, bfrdPaymentMethod, bfrdPaymentTerm } from '../../src/data/tables/customers.ts';
import { inLan, rows } from '../data.ts';
import { demo } from './demo.ts';
import { kinds } from './shops.ts';

/**
 * The type tells apart the lists that share this one table, while ids run on across them: 1 and 2
 * for type 0, from 10 for type 1, from 20 for type 2. The type of names is taken from inLan, so it
 * follows any change there.
 */
const category = (id: number, type: number, names: Parameters<typeof inLan>[1]) => ({
  CustomerCategoryID: id,
  CustomerCategoryTypeID: type,
  ...inLan('CustomerCategoryDesc', names),
});

/**
 * Customers point at these ids: customerOf gives who buys on credit method 3 and term 2, all
 * others 1 and 1, and everybody country 1. Categories from 10 on follow the order of kinds, and
 * customerOf works out Category1ID from the same order, so the two agree only while both start at
 * 10. An eleventh kind would get 20, which is the main street. The 30 and 5 days of the second
 * term are also written into openInvoices: an invoice 27 days old is due in 3 days and has been
 * near due for 2.
 */
export default demo(() => [
  rows(bfrdGeoLevel, [
    { GeoLevelNo: 1, ...inLan('GeoLevelDesc', ['Country', 'الدولة', 'Pays']) },
    { GeoLevelNo: 2, ...inLan('GeoLevelDesc', ['City', 'المدينة', 'Ville']) },
    { GeoLevelNo: 3, ...inLan('GeoLevelDesc', ['Zone', 'المنطقة', 'Zone']) },
    { GeoLevelNo: 4, ...inLan('GeoLevelDesc', ['District', 'الحي', 'Quartier']) },
  ]),
  rows(bfrdPaymentMethod, [
    { PaymentMethodID: 1, ...inLan('PaymentMethod', ['Cash', 'نقدي', 'Comptant']) },
    {
      PaymentMethodID: 2,
      ...inLan('PaymentMethod', ['Cash and credit', 'نقدي وآجل', 'Comptant et crédit']),
    },
    { PaymentMethodID: 3, ...inLan('PaymentMethod', ['Credit', 'آجل', 'À crédit']) },
  ]),
  rows(bfrdPaymentTerm, [
    {
      PaymentTermID: 1,
      ...inLan('PaymentTermDesc', ['At once', 'فوري', 'Immédiat']),
      PaymentTermDueDays: 0,
      PaymentTermNearDueDays: 0,
      StartDueID: 1,
    },
    {
      PaymentTermID: 2,
      ...inLan('PaymentTermDesc', ['30 days', '30 يومًا', '30 jours']),
      PaymentTermDueDays: 30,
      PaymentTermNearDueDays: 5,
      StartDueID: 1,
    },
  ]),
  rows(bfrdCustomerCategory, [
    category(1, 0, ['Key customer', 'عميل رئيسي', 'Client clé']),
    category(2, 0, ['Regular customer', 'عميل عادي', 'Client courant']),
    ...Object.values(kinds).map((names, index) => category(10 + index, 1, names)),
    category(20, 2, ['Main street', 'شارع رئيسي', 'Rue principale']),
    category(21, 2, ['Side street', 'شارع فرعي', 'Rue secondaire']),
    category(22, 2, ['In a mall', 'داخل مجمع تجاري', 'Centre commercial']),
  ]),
  rows(bfrdCountry, [
    {
      CountryID: 1,
      CountryIsoCode: 'SA',
      ...inLan('Country', ['Saudi Arabia', 'السعودية', 'Arabie saoudite']),
    },
    { CountryID: 2, CountryIsoCode: 'BH', ...inLan('Country', ['Bahrain', 'البحرين', 'Bahreïn']) },
    { CountryID: 3, CountryIsoCode: 'JO', ...inLan('Country', ['Jordan', 'الأردن', 'Jordanie']) },
  ]),
  rows(bfrdIdentificationSchema, [
    {
      IdentificationSchemaID: 1,
      IdentificationSchemaCode: 'CRN',
      IdentificationSchemaTypeID: 1,
      ...inLan('IdentificationSchema', ['Commercial register', 'السجل التجاري', 'Registre du commerce']),
    },
    {
      IdentificationSchemaID: 2,
      IdentificationSchemaCode: 'NAT',
      IdentificationSchemaTypeID: 1,
      ...inLan('IdentificationSchema', ['National ID', 'الهوية الوطنية', "Carte d'identité"]),
    },
  ]),
]);
