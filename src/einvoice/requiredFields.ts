/**
 * What a customer and the company have to carry before a tax invoice can be made. The authority rejects invoices without it, so whoever makes
 * one asks here first. The checks answer what is missing as a message key, which takes the customer's name as its parameter; nothing when all
 * is there.
 */
import type { App } from '../app.ts';
import { messages } from '../base/translations.ts';
import type { Customer } from '../data/tables/customers.ts';
import { type EInvoiceStart, isB2BCustomer, type Seller } from './eInvoiceStart.ts';
import { isJordan, isSignedHere } from './invoiceChain.ts';

/** The record of a customer, as the device or the company has it. */
export interface TaxedCustomer {
  CustomerVatNumber?: string | null;
  City?: string | null;
  /** Or its code. */
  CountryID?: number | string | null;
  District?: string | null;
  Street?: string | null;
  BuildingNumber?: string | null;
  AdditionalNumber?: string | null;
  PostalCode?: string | null;
}

/** Fifteen digits between two threes. */
const TAX_NUMBER = /^3\d{13}3$/;
const ADDRESS = ['City', 'CountryID', 'District', 'Street', 'BuildingNumber'] as const;
const ADDITIONAL_NUMBER = 4;
const POSTAL_CODE = 5;

const isBlank = (value: unknown): boolean => String(value ?? '').trim() === '';
const isOdd = (additionalNumber: string | null | undefined): boolean =>
  Boolean(additionalNumber) && additionalNumber!.length !== ADDITIONAL_NUMBER;

/** Who has no tax number gets simplified invoices, which hardly say where he is. */
export function validZatcaCustomerRequiredFields(customer: TaxedCustomer): string | undefined {
  const { AdditionalNumber, CustomerVatNumber, PostalCode } = customer;
  if (CustomerVatNumber && !TAX_NUMBER.test(CustomerVatNumber)) return 'customerVatNoNotCorrect';
  if (CustomerVatNumber && ADDRESS.some((name) => isBlank(customer[name]))) return 'ZatcaValidateMandatory';
  if (isOdd(AdditionalNumber)) return 'ZatcaValidateAdditionalNumber';
  const isPostal = PostalCode && PostalCode.length >= POSTAL_CODE && /^\d+$/.test(PostalCode);
  return CustomerVatNumber && !isPostal ? 'ZatcaValidatePoBox' : undefined;
}

const SELLER_ADDRESS = [
  'CompanyCityName',
  'CompanyCountryCode',
  'CompanyCitySubdivisionName',
  'CompanyStreet',
  'CompanyBuildingNumber',
] as const satisfies (keyof Seller)[];

/** The company, or the line of business that sells, and whether this device has a certificate with which it signs for it. */
export function validZatcaCompanyRequiredFields(seller: Seller, isCertified: boolean): string | undefined {
  const { CompanyPoBox: PostalCode, CompanyTaxNumber } = seller;
  if (!seller.ZatcaToken) return 'CompanyNotCertified';
  if (!seller.CompanyIdentificationSchemaCode || !seller.CompanyIdentificationValue)
    return 'CompanyidentificationNotExist';
  if (!isCertified) return 'OwnerNotCertified';
  if (!/^3.{13}3$/.test(CompanyTaxNumber ?? '')) return 'CompanyVatNoNotCorrect';
  if (SELLER_ADDRESS.some((name) => !seller[name])) return 'ZatcaValidateCompanyMandatory';
  if (isOdd(seller.CompanyAdditionalNumber)) return 'ZatcaValidateCompanyAdditionalNumber';
  return (PostalCode?.length ?? 0) < POSTAL_CODE ? 'ZatcaValidateCompanyPoBox' : undefined;
}

/** The same for Jordan, where nobody signs, and where its system knows the company by its sequence of income. */
export function validFotaraCompanyRequiredFields(seller: Seller): string | undefined {
  if (!seller.ZatcaToken) return 'CompanyNotCertified';
  if (!seller.CompanyTaxNumber) return 'CompanyVatNoNotCorrect';
  return seller.IncomeSourceSequence ? undefined : 'CompanyidentificationNotExist';
}

/** What is missing on the side of the company, by the way in which it invoices. */
export const missingOfCompany = (
  app: App,
  seller: Seller,
  CertificateID: number | null,
): string | undefined =>
  isJordan(app)
    ? validFotaraCompanyRequiredFields(seller)
    : validZatcaCompanyRequiredFields(seller, !isSignedHere(app) || Boolean(CertificateID));

// Who can mend it ------------------------------------------------------------------------------------------------------

type Start = Pick<EInvoiceStart, 'buyer' | 'CertificateID' | 'CustomerID' | 'LOBID' | 'seller'>;

/** Whether e-invoices of these totals can be made. What is missing the user is told, and gets to where he can mend it. */
export async function isInvoiceable(app: App, start: Start, totals: readonly number[]): Promise<boolean> {
  const { buyer, CertificateID, CustomerID, LOBID, seller } = start;
  if (totals.some((total) => isB2BCustomer(app, buyer, total))) {
    const customer = await app.data.transaction((tx) => app.customer.getCustomer(tx, CustomerID));
    const missing = customer && !isJordan(app) && validZatcaCustomerRequiredFields(customer);
    if (missing) return tellMissing(app, missing, { customer });
    return tellMissing(app, missingOfCompany(app, seller, CertificateID), { LOBID });
  }
  if (isJordan(app)) return true;
  // Of the seller simplified invoices tell little. Nobody can sign them without these.
  const missing = seller.ZatcaToken ? !CertificateID && 'OwnerNotCertified' : 'CompanyNotCertified';
  return tellMissing(app, missing || undefined, { LOBID });
}

/** Who lacks it: the customer, or else the company with one of its lines of business. */
interface Lacking {
  customer?: Pick<Customer, 'CustomerID' | `CustomerDescLan${1 | 2 | 3 | 4}`>;
  LOBID?: number | null;
}

/** Answers whether nothing is missing. */
export async function tellMissing(
  { core, menu }: App,
  message: string | undefined,
  { customer, LOBID = null }: Lacking,
): Promise<boolean> {
  if (!message) return true;
  const params = customer ? [core.lan(customer, 'CustomerDesc')] : [];
  const screen = customer ? 'tolka-customeredit' : 'tolka-zatcacertificaterequest';
  const isMendedHere = (customer || message === 'OwnerNotCertified') && menu.offers(screen);
  if (!isMendedHere) await core.showMessage(message, params);
  else if ((await core.showConfirmMessage(message, params)) !== true) return false;
  else if (customer) await core.addPanel('tolka-customeredit', { CustomerID: customer.CustomerID });
  else await core.addPanel('tolka-zatcacertificaterequest', { LOBID });
  return false;
}

// What it says --------------------------------------------------------------------------------------------------------

const inRecord = [
  'His record has to say it before he can get a tax invoice.',
  'يجب استكمال بياناته قبل إصدار فاتورة ضريبية له.',
  'Sa fiche doit être complétée avant toute facture fiscale.',
] as const;

const mendsRecord = ['Open his record', 'فتح بياناته', 'Ouvrir sa fiche'] as const;
const back = ['Back', 'رجوع', 'Revenir'] as const;

const byCompany = [
  'The company has to complete its data. Synchronise afterwards.',
  'على الشركة استكمال بياناتها، ثم قم بالمزامنة.',
  "L'entreprise doit compléter ses données. Synchronisez ensuite.",
] as const;

messages({
  customerVatNoNotCorrect: [
    '{0}: the tax number is not correct',
    '{0}: الرقم الضريبي غير صحيح',
    "{0} : le numéro fiscal n'est pas correct",
  ],
  'customerVatNoNotCorrect.more': [
    'It has 15 digits, and begins and ends with 3.',
    'يتكون من 15 رقمًا ويبدأ وينتهي بالرقم 3.',
    'Il a 15 chiffres, et commence et finit par 3.',
  ],
  'customerVatNoNotCorrect.yes': mendsRecord,
  'customerVatNoNotCorrect.no': back,
  ZatcaValidateMandatory: [
    '{0}: the address is not complete',
    '{0}: العنوان غير مكتمل',
    "{0} : l'adresse n'est pas complète",
  ],
  'ZatcaValidateMandatory.more': [
    'Tax invoices need the country, city, district, street and building.',
    'تتطلب الفاتورة الضريبية الدولة والمدينة والحي والشارع ورقم المبنى.',
    'Une facture fiscale veut le pays, la ville, le quartier, la rue et le bâtiment.',
  ],
  'ZatcaValidateMandatory.yes': mendsRecord,
  'ZatcaValidateMandatory.no': back,
  ZatcaValidateAdditionalNumber: [
    '{0}: the additional number has 4 digits',
    '{0}: الرقم الإضافي يتكون من 4 أرقام',
    '{0} : le numéro additionnel a 4 chiffres',
  ],
  'ZatcaValidateAdditionalNumber.more': inRecord,
  'ZatcaValidateAdditionalNumber.yes': mendsRecord,
  'ZatcaValidateAdditionalNumber.no': back,
  ZatcaValidatePoBox: [
    '{0}: the postal code has 5 digits',
    '{0}: الرمز البريدي يتكون من 5 أرقام',
    '{0} : le code postal a 5 chiffres',
  ],
  'ZatcaValidatePoBox.more': inRecord,
  'ZatcaValidatePoBox.yes': mendsRecord,
  'ZatcaValidatePoBox.no': back,
  CompanyNotCertified: [
    'The company is not registered for e-invoices',
    'الشركة غير مسجلة للفوترة الإلكترونية',
    "L'entreprise n'est pas inscrite à la facturation électronique",
  ],
  'CompanyNotCertified.more': byCompany,
  CompanyidentificationNotExist: [
    "The company's registration number is missing",
    'رقم تسجيل الشركة غير موجود',
    "Le numéro d'enregistrement de l'entreprise manque",
  ],
  'CompanyidentificationNotExist.more': byCompany,
  OwnerNotCertified: [
    'This device is not registered for e-invoices',
    'هذا الجهاز غير مسجل للفوترة الإلكترونية',
    "Cet appareil n'est pas inscrit à la facturation électronique",
  ],
  'OwnerNotCertified.more': [
    'It takes a one-time code of the tax authority. Your office has it.',
    'يلزم رمز لمرة واحدة من هيئة الضرائب، تجده لدى مكتبك.',
    "Il faut un code unique de l'administration fiscale : demandez-le au bureau.",
  ],
  'OwnerNotCertified.yes': ['Register it', 'تسجيل الجهاز', "L'inscrire"],
  'OwnerNotCertified.no': back,
  CompanyVatNoNotCorrect: [
    "The company's tax number is not correct",
    'الرقم الضريبي للشركة غير صحيح',
    "Le numéro fiscal de l'entreprise n'est pas correct",
  ],
  'CompanyVatNoNotCorrect.more': byCompany,
  ZatcaValidateCompanyMandatory: [
    "The company's address is not complete",
    'عنوان الشركة غير مكتمل',
    "L'adresse de l'entreprise n'est pas complète",
  ],
  'ZatcaValidateCompanyMandatory.more': byCompany,
  ZatcaValidateCompanyAdditionalNumber: [
    "The additional number in the company's address has 4 digits",
    'الرقم الإضافي في عنوان الشركة يتكون من 4 أرقام',
    "Le numéro additionnel dans l'adresse de l'entreprise a 4 chiffres",
  ],
  'ZatcaValidateCompanyAdditionalNumber.more': byCompany,
  ZatcaValidateCompanyPoBox: [
    "The postal code in the company's address has 5 digits",
    'الرمز البريدي في عنوان الشركة يتكون من 5 أرقام',
    "Le code postal dans l'adresse de l'entreprise a 5 chiffres",
  ],
  'ZatcaValidateCompanyPoBox.more': byCompany,
});
