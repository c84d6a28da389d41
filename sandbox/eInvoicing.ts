/**
 * The tax authority wants e-invoices: switched on where they are tried. Its own part is played in `taxAuthority/`.
 *
 *   company.change(eInvoicing(1));                                 devices number and sign their invoices
 *   company.change(eInvoicing(2, { ZatcaGenerateModeID: 2 }));     a gateway does; businesses get delivery notes first
 */
import { readFileSync } from 'node:fs';
import {
  bfrdCertificate,
  bfrdZatcaSetting,
  type Certificate,
  type ZatcaSetting,
} from '../src/data/tables/einvoice.ts';
import type { Company, Owner } from '../src/data/tables/owner.ts';
import { type CompanyData, rows, tableOf } from './data.ts';
import { type IssuedTerminal, issue } from './taxAuthority/certificates.ts';

/** Where the gateway answers, and that of Jordan. */
export const GATEWAY = '/gateway';
export const JORDAN = '/fotara';
const IN_JORDAN = 3;

/** Opens the gateway for the company. */
export const COMPANY_TOKEN = 'practice-company';

/** From this number on certificates are those that devices have registered themselves. */
export const FIRST_REGISTERED = 5001;

/** Until then each salesman has a terminal of his own for each way of numbering: their chains have nothing to do with each other. */
const terminalOf = ({ OwnerID }: Owner, mode: number): IssuedTerminal =>
  issue({ id: String(OwnerID), commonName: String(OwnerID), registered: mode, renewed: 0 });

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
      ZatcaMaxPriceFraction: -1,
      ZatcaPriceRoundModeID: 1,
      ZatcaEODValidationModeID: 0,
      CrnInvoiceAmount: 1000,
      InvoiceXmlTemplate: readFileSync(new URL('./templates/invoice.xml', import.meta.url), 'utf8'),
      ...changes,
    };
    data.set(bfrdZatcaSetting.name, rows(bfrdZatcaSetting, [settings]).rows);
    for (const company of tableOf<Company>(data, 'bfrdCompany')) Object.assign(company, seller);
    for (const owner of tableOf<Owner>(data, 'bfrdOwner')) {
      if (Number(owner.CertificateID) >= FIRST_REGISTERED) continue;
      const terminal = terminalOf(owner, mode);
      owner.CertificateID = mode * 1000 + owner.OwnerID;
      owner.ZatcaToken = terminal.terminalToken;
      const registered = tableOf<Certificate>(data, bfrdCertificate.name).filter(
        ({ CertificateID }) => CertificateID >= FIRST_REGISTERED,
      );
      data.set(bfrdCertificate.name, [...registered, certificateRow(owner.CertificateID, terminal)]);
    }
  };
