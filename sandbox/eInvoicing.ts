/**
 * The tax authority wants e-invoices: switched on where they are tried. Its own part is played in `taxAuthority/`.
 *
 *   company.change(eInvoicing(1));                                 devices number and sign their invoices
 *   company.change(eInvoicing(2, { ZatcaGenerateModeID: 2 }));     a gateway does; businesses get delivery notes first
 *   company.change(unregistered);                                  after it: devices have no certificate yet
 *   company.change(linesOfBusiness);                               after it: food and drinks have tax numbers of their own
 *   company.change(jordanianRates);                                mode 3 takes no others
 */
import { readFileSync } from 'node:fs';
import { bfrdCustomerLineOfBusiness } from '../src/data/tables/customerItems.ts';
import type { Customer } from '../src/data/tables/customers.ts';
import {
  bfrdCertificate,
  bfrdZatcaSetting,
  type Certificate,
  type ZatcaSetting,
} from '../src/data/tables/einvoice.ts';
import type { Item, TaxCategory } from '../src/data/tables/items.ts';
import {
  bfrdLineOfBusiness,
  bfrdOwnerLOBCertificate,
  type Company,
  type Owner,
  type OwnerLOBCertificate,
} from '../src/data/tables/owner.ts';
import { type CompanyData, inLan, rows, setting, tableOf } from './data.ts';
import { DEPARTMENTS } from './demo/catalogue.ts';
import { chainOf, type IssuedTerminal, issue } from './taxAuthority/certificates.ts';

/** Where the gateway answers, and that of Jordan. */
export const GATEWAY = '/gateway';
export const JORDAN = '/fotara';
const IN_JORDAN = 3;

/** Opens the gateway for the company; its lines of business add their numbers. */
export const COMPANY_TOKEN = 'practice-company';

/** From this number on certificates are those that devices have registered themselves. */
export const FIRST_REGISTERED = 5001;
const isRegistered = ({ CertificateID }: Pick<Owner, 'CertificateID'>): boolean =>
  Number(CertificateID) >= FIRST_REGISTERED;

/** Until then each salesman has a terminal of his own for each way of numbering: their chains have nothing to do with each other. */
const terminalOf = (name: string | number, mode: number): IssuedTerminal =>
  issue({ id: String(name), commonName: String(name), registered: mode, renewed: 0 });

/** The number of its certificate, and the chain that a number tells of. */
const certificateOf = ({ OwnerID }: Owner, mode: number): number => mode * 1000 + OwnerID;
export const chainOfFirst = (CertificateID: number): string =>
  chainOf({ id: String(CertificateID % 1000), registered: Math.floor(CertificateID / 1000) });

/** A certificate as devices keep it. */
export const certificateRow = (CertificateID: number, terminal: IssuedTerminal) => ({
  CertificateID,
  CertificateCsr: terminal.certificateCsr,
  CertificateFile: terminal.certificate,
  IssuerName: terminal.issuerName,
  SerialNumber: terminal.serialNumber,
  Signature: terminal.signature,
  PublicKey: terminal.publicKey,
  PrivateKey: terminal.privateKey,
  PrivateKeyDigest: terminal.privateKeyDigest,
});

/** How e-invoices name the company. */
const seller = {
  CompanyVatNumber: '300000000000003',
  IdentificationSchemaCode: 'CRN',
  IdentificationValue: '1010000000',
  Street: 'Industry Street',
  BuildingNumber: '4200',
  District: 'Industrial City 2',
  City: 'Riyadh',
  PostalCode: '14334',
  CountryIsoCode: 'SA',
  ZatcaToken: COMPANY_TOKEN,
};

/** By the number of `ZatcaIntegrationModeID`. */
export const eInvoicing =
  (mode: number, changes: Partial<ZatcaSetting> = {}) =>
  (data: CompanyData): void => {
    const settings = {
      ZatcaGatewayUrl: mode === IN_JORDAN ? JORDAN : GATEWAY,
      ZatcaStartDate: '20260101000000000',
      ZatcaIntegrationModeID: mode,
      ZatcaGenerateModeID: 1,
      ZatcaDNConvertingModeID: 2,
      ZatcaMaxPriceFraction: -1,
      ZatcaPriceRoundModeID: 1,
      ZatcaEODValidationModeID: 0,
      CrnInvoiceAmount: 1000,
      InvoiceXmlTemplate: readFileSync(new URL('./templates/invoice.xml', import.meta.url), 'utf8'),
      ...changes,
    };
    data.set(bfrdZatcaSetting.name, rows(bfrdZatcaSetting, [settings]).rows);
    for (const company of tableOf<Company>(data, 'bfrdCompany')) {
      Object.assign(company, seller, mode === IN_JORDAN && { IncomeSourceSequence: '9932895' });
    }
    addBuyers(data);
    for (const owner of tableOf<Owner>(data, 'bfrdOwner')) {
      if (isRegistered(owner)) continue;
      const terminal = terminalOf(owner.OwnerID, mode);
      owner.CertificateID = certificateOf(owner, mode);
      owner.ZatcaToken = terminal.terminalToken;
      const registered = tableOf<Certificate>(data, bfrdCertificate.name).filter(isRegistered);
      data.set(bfrdCertificate.name, [...registered, certificateRow(owner.CertificateID, terminal)]);
    }
  };

/** Customers of whom e-invoices tell different things, by their places on today's route. All others are shops without a tax number, or with one. */
export const buyersAt = { business: 4, abroad: 6, proved: 8, shop: 9 } as const;

const AT_HOME = 1;
const ABROAD = 2;
const ZERO_RATED = 3;
const NATIONAL_ID = 2;

function addBuyers(data: CompanyData): void {
  const buyers: Record<number, Partial<Customer>> = {
    [buyersAt.business]: { CustomerVatNumber: '310000000000003' },
    // What is exported is taxed at a rate of nothing.
    [buyersAt.abroad]: {
      CustomerVatNumber: null,
      CustomerSalesDirectionID: ABROAD,
      CountryID: 2,
      City: 'Manama',
      Tax1Applicable: 0,
      Tax2Applicable: 1,
    },
    // A business from some amount on.
    [buyersAt.proved]: {
      CustomerVatNumber: null,
      IdentificationSchemaID: NATIONAL_ID,
      IdentificationValue: '1000000008',
    },
    [buyersAt.shop]: { CustomerVatNumber: null, CustomerSalesDirectionID: AT_HOME },
  };
  for (const customer of tableOf<Customer>(data, 'bfrdCustomer')) {
    if (customer.InTodayRoute) Object.assign(customer, buyers[customer.CustomerSequence]);
  }
  const exported = { TaxCategoryID: ZERO_RATED, TaxCategoryCode: 'Z' };
  const categories = tableOf<TaxCategory>(data, 'bfrdTaxCategory');
  if (!categories.some(({ TaxCategoryID }) => TaxCategoryID === ZERO_RATED)) {
    categories.push({
      ...exported,
      ...inLan('TaxCategoryDesc', ['Zero rate', 'نسبة الصفر', 'Taux zéro']),
    } as TaxCategory);
  }
  for (const item of tableOf<Item>(data, 'bfrdItem')) {
    Object.assign(item, {
      Tax2TaxCategoryID: ZERO_RATED,
      Tax2TaxExemptReasonID: 1,
      Tax2TaxExemptReasonCode: 'VATEX-SA-32',
      Tax2TaxExemptReason: 'Export of goods',
    });
  }
}

/** The taxes of Jordan, whose system knows some rates only. */
export function jordanianRates(data: CompanyData): void {
  for (const item of tableOf<Item>(data, 'bfrdItem')) item.ItemTax1 = 0.16;
}

/** Devices have to register before they can sign. */
export function unregistered(data: CompanyData): void {
  for (const table of [bfrdCertificate.name, bfrdOwnerLOBCertificate.name]) {
    data.set(table, tableOf<Certificate>(data, table).filter(isRegistered));
  }
  for (const owner of tableOf<Owner>(data, 'bfrdOwner')) {
    if (!isRegistered(owner)) Object.assign(owner, { CertificateID: null, ZatcaToken: null });
  }
}

const lines = [
  { LOBID: 1, ...inLan('LOBDesc', ['Food', 'أغذية', 'Alimentation']), TaxNo: '300000000100003' },
  { LOBID: 2, ...inLan('LOBDesc', ['Drinks', 'مشروبات', 'Boissons']), TaxNo: '300000000200003' },
];

/** Food and drinks are sold apart, under tax numbers, tokens and certificates of their own. */
export function linesOfBusiness(data: CompanyData): void {
  const identified = { IdentificationSchemaID: 1, IdentificationSchemaCode: 'CRN' };
  data.set(
    bfrdLineOfBusiness.name,
    lines.map((line) => ({
      ...line,
      ...identified,
      IdentificationValue: `101000000${line.LOBID}`,
      ZatcaToken: `${COMPANY_TOKEN}-${line.LOBID}`,
      isActive: 1,
      LOBOrder: line.LOBID,
    })),
  );
  data.set('bfrdSetting', [...tableOf(data, 'bfrdSetting'), setting('ItemLineOfBusinessMode', 1)]);
  const drinks = DEPARTMENTS.find(({ name }) => name[0] === 'Drinks')?.categories ?? [];
  for (const item of tableOf<Item>(data, 'bfrdItem')) {
    item.LineOfBusinessID = drinks.includes(Number(item.CategoryID)) ? 2 : 1;
  }
  const customers = tableOf<Customer>(data, 'bfrdCustomer');
  data.set(
    bfrdCustomerLineOfBusiness.name,
    customers.flatMap(({ CustomerID }) => lines.map(({ LOBID }) => ({ CustomerID, LOBID }))),
  );
  const [owner] = tableOf<Owner>(data, 'bfrdOwner');
  const known = tableOf<OwnerLOBCertificate>(data, bfrdOwnerLOBCertificate.name);
  const given = lines.flatMap(({ LOBID }): object[] => {
    const ofLine = known.filter((one) => one.LOBID === LOBID);
    if (!owner?.CertificateID || ofLine.some(isRegistered)) return ofLine.filter(isRegistered);
    const terminal = terminalOf(`${owner.OwnerID}-${LOBID}`, 1);
    const CertificateID = 1000 * (3 + LOBID) - 500 + owner.OwnerID;
    tableOf(data, bfrdCertificate.name).push(certificateRow(CertificateID, terminal));
    const { terminalID: OwnerGuid, terminalToken: ZatcaToken } = terminal;
    return [{ ...ofLine[0], LOBID, CertificateID, ZatcaToken, OwnerGuid }];
  });
  data.set(bfrdOwnerLOBCertificate.name, given);
}
