/*
 * Checks which message key the two checks of required fields answer, or that they answer nothing.
 * Each table row lays a few changes over a complete customer or seller and names the key that has
 * to come out. Where a row breaks two things at once, it also fixes which check goes first.
 */
import { expect, test } from 'vitest';
import type { Seller } from './eInvoiceStart.ts';
import {
  type TaxedCustomer,
  validZatcaCompanyRequiredFields,
  validZatcaCustomerRequiredFields,
} from './requiredFields.ts';

/**
 * Complete, so that what a row changes is what decides the answer. AdditionalNumber may be null,
 * since its length is checked only when there is one.
 */
const customer: TaxedCustomer = {
  CustomerVatNumber: '300000010100003',
  City: 'Riyadh',
  CountryID: 1,
  District: 'Olaya',
  Street: 'Tahlia St',
  BuildingNumber: '10',
  AdditionalNumber: null,
  PostalCode: '12001',
};
/**
 * Just enough to pass. The blanks in district and street count as filled in, because the company's
 * address is only tested for being there, while a customer's is trimmed first. '1433A' passes as a
 * postal code by its five characters alone.
 */
const seller = {
  ZatcaToken: 'secret',
  CompanyIdentificationSchemaCode: 'CRN',
  CompanyIdentificationValue: '1010',
  CompanyTaxNumber: '300000000000003',
  CompanyCityName: 'Riyadh',
  CompanyCountryCode: 'SA',
  CompanyCitySubdivisionName: ' ',
  CompanyStreet: ' ',
  CompanyBuildingNumber: '1',
  CompanyPoBox: '1433A',
} as Seller;

// biome-ignore format: to be read as a table
test.each<[string, TaxedCustomer, string | undefined]>([
  ['nothing',                                         {},                                              undefined],
  ['a letter in the tax number',                      { CustomerVatNumber: '30000001010000A3' },       'customerVatNoNotCorrect'],
  ['fourteen digits',                                 { CustomerVatNumber: '30000001010003' },         'customerVatNoNotCorrect'],
  ['another digit at its end',                        { CustomerVatNumber: '300000010100004' },        'customerVatNoNotCorrect'],
  ['a street of blanks',                              { Street: '  ' },                                'ZatcaValidateMandatory'],
  ['three digits beside the building',                { AdditionalNumber: '123' },                     'ZatcaValidateAdditionalNumber'],
  ['the same, of who has no tax number',              { AdditionalNumber: '123', CustomerVatNumber: null }, 'ZatcaValidateAdditionalNumber'],
  ['a letter in the postal code',                     { PostalCode: '1200A' },                         'ZatcaValidatePoBox'],
  ['no address, of who gets no tax invoices',         { City: null, PostalCode: null, CustomerVatNumber: '' }, undefined],
])('a customer with %s', (_, changes, missing) => {
  // The address and the postal code are asked for only with a tax number, so the last row passes
  // without either. The additional number is checked for everyone: '123' fails with a tax number
  // and without.
  expect(validZatcaCustomerRequiredFields({ ...customer, ...changes })).toBe(missing);
});

// biome-ignore format: to be read as a table
test.each<[string, Partial<Seller>, number | null, string | undefined]>([
  ['all, though hardly an address',                  {},                                              1,    undefined],
  ['neither a token nor a certificate',              { ZatcaToken: null },                            null, 'CompanyNotCertified'],
  ['no registration number',                         { CompanyIdentificationValue: '' },              1,    'CompanyidentificationNotExist'],
  ['a device without a certificate',                 { CompanyTaxNumber: null },                      null, 'OwnerNotCertified'],
  ['another tax number',                             { CompanyTaxNumber: '30000000000003' },          1,    'CompanyVatNoNotCorrect'],
  ['no street',                                      { CompanyStreet: null },                         1,    'ZatcaValidateCompanyMandatory'],
  ['a short postal code',                            { CompanyPoBox: '1433' },                        1,    'ZatcaValidateCompanyPoBox'],
])('a company with %s', (_, changes, certificate, missing) => {
  // The certificate becomes a yes or no here. The token is checked before it and the tax number
  // after it, so the row lacking token and certificate gets CompanyNotCertified, and the one
  // lacking certificate and tax number gets OwnerNotCertified.
  expect(validZatcaCompanyRequiredFields({ ...seller, ...changes }, certificate !== null)).toBe(missing);
});
