/**
 * The tax authority wants e-invoices: switched on where they are tried.
 *
 *   company.change(eInvoicing(Integration.own));
 */
import { readFileSync } from 'node:fs';
import { bfrdCertificate, bfrdZatcaSetting, type ZatcaSetting } from '../src/data/tables/einvoice.ts';
import type { Company, Owner } from '../src/data/tables/owner.ts';
import { type CompanyData, rows, tableOf } from './data.ts';

export const GATEWAY = '/gateway';

/** Each salesman has his own, which only signs what the practice company sells. */
const certificateOf = ({ OwnerID: CertificateID }: Owner) => ({
  CertificateID,
  CertificateFile: 'UHJhY3RpY2UgY2VydGlmaWNhdGU=',
  IssuerName: 'CN=Practice authority',
  SerialNumber: '1001',
  Signature: 'UHJhY3RpY2Ugc2lnbmF0dXJl',
  PublicKey: 'UHJhY3RpY2UgcHVibGljIGtleQ==',
  PrivateKeyDigest: btoa(String.fromCharCode(...new Uint8Array(31), 7)),
});

/** By the number of `ZatcaIntegrationModeID`. */
export const eInvoicing =
  (mode: number, changes: Partial<ZatcaSetting> = {}) =>
  (data: CompanyData): void => {
    const settings = {
      ZatcaGatewayUrl: GATEWAY,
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
    const owners = tableOf<Owner>(data, 'bfrdOwner');
    data.set(bfrdCertificate.name, rows(bfrdCertificate, owners.map(certificateOf)).rows);
    for (const company of tableOf<Company>(data, 'bfrdCompany')) {
      Object.assign(company, { City: 'Riyadh', Street: 'Industry Street', CountryIsoCode: 'SA' });
    }
    for (const owner of owners) owner.CertificateID = owner.OwnerID;
  };
