/**
 * What a customer and the company have to carry before a tax invoice can be made. The authority rejects invoices without it, so whoever makes
 * one asks here first. The checks answer what is missing as a message key, which takes the customer's name as its parameter; nothing when all
 * is there.
 */
import type { App } from '../app.ts';
import { messages } from '../base/translations.ts';
import { type EInvoiceStart, isB2BCustomer, type Seller } from './eInvoiceStart.ts';
import { isJordan } from './invoiceChain.ts';
import type { NotMade } from './taxDocument.ts';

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

/** The company, or the line of business that sells, and the certificate with which this device signs for it. */
export function validZatcaCompanyRequiredFields(
  seller: Seller,
  CertificateID: number | null,
): string | undefined {
  const { CompanyPoBox: PostalCode, CompanyTaxNumber } = seller;
  if (!seller.ZatcaToken) return 'CompanyNotCertified';
  if (!seller.CompanyIdentificationSchemaCode || !seller.CompanyIdentificationValue)
    return 'CompanyidentificationNotExist';
  if (!CertificateID) return 'OwnerNotCertified';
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
    : validZatcaCompanyRequiredFields(seller, CertificateID);

/** What is missing on either side for documents that are cleared before they count. */
export function missingFor(app: App, start: EInvoiceStart, total: number): NotMade | undefined {
  const { buyer, CertificateID, seller } = start;
  if (!isB2BCustomer(app, buyer, total)) return undefined;
  const ofBuyer = validZatcaCustomerRequiredFields({
    CustomerVatNumber: buyer.CustomerTaxNumber,
    City: buyer.CustomerCityName,
    CountryID: buyer.CustomerCountryCode,
    District: buyer.CustomerCitySubdivisionName,
    Street: buyer.CustomerStreet,
    BuildingNumber: buyer.CustomerBuildingNumber,
    AdditionalNumber: buyer.CustomerAdditionalNumber,
    PostalCode: buyer.PostalCode,
  });
  if (ofBuyer && !isJordan(app)) return { ok: false, message: ofBuyer, params: [buyer.CustomerDescLan1] };
  const ofCompany = missingOfCompany(app, seller, CertificateID);
  return ofCompany ? { ok: false, message: ofCompany } : undefined;
}

const inRecord = [
  'His record has to say it before he can get a tax invoice.',
  'يجب استكمال بياناته قبل إصدار فاتورة ضريبية له.',
  'Sa fiche doit être complétée avant toute facture fiscale.',
] as const;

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
  ZatcaValidateAdditionalNumber: [
    '{0}: the additional number has 4 digits',
    '{0}: الرقم الإضافي يتكون من 4 أرقام',
    '{0} : le numéro additionnel a 4 chiffres',
  ],
  'ZatcaValidateAdditionalNumber.more': inRecord,
  ZatcaValidatePoBox: [
    '{0}: the postal code has 5 digits',
    '{0}: الرمز البريدي يتكون من 5 أرقام',
    '{0} : le code postal a 5 chiffres',
  ],
  'ZatcaValidatePoBox.more': inRecord,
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
