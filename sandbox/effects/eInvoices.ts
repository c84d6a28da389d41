/** A replaced device has the terminals that the last one has registered, and goes on with their chains of e-invoices where they ended. */
import type { Certificate, ZatcaVoucher } from '../../src/data/tables/einvoice.ts';
import type { Owner } from '../../src/data/tables/owner.ts';
import { tableOf } from '../data.ts';
import { effect } from '../effect.ts';
import { chainOfFirst } from '../eInvoicing.ts';
import { CONVERTED, type ConvertedNote } from '../operations/deliveryNotes.ts';
import { IDENTIFIED, REGISTERED, type RegisteredTerminal } from '../operations/taxTerminals.ts';
import { chainOf, readCertificate } from '../taxAuthority/certificates.ts';

/** The value of `ZatcaStatusID` of what has no document yet. */
const TO_BE_COMPLETED = 5;

export default effect((data, { uploaded }) => {
  const terminals = uploaded<RegisteredTerminal & Certificate>(REGISTERED);
  const vouchers = uploaded<ZatcaVoucher>('bfruZatcaVoucher');

  /** Renewed certificates go on with the chain of the first. Until one is registered, the chain is that of the last e-invoice. */
  const lastOf = (line: number | null, terminal?: RegisteredTerminal) => {
    const own = vouchers.filter(({ VoucherLineOfBusinessID }) => VoucherLineOfBusinessID === line);
    const chain = (id: number | null) => {
      const file = terminals.find(({ CertificateID }) => CertificateID === id)?.CertificateFile;
      const certificate = file && readCertificate(file);
      return certificate ? chainOf(certificate) : id && chainOfFirst(id);
    };
    const current = chain(terminal?.CertificateID ?? own.at(-1)?.CertificateID ?? null);
    const [last] = own
      .filter(({ CertificateID, VoucherCounter }) => VoucherCounter && chain(CertificateID) === current)
      .sort((a, b) => b.VoucherCounter! - a.VoucherCounter!);
    return { ZatcaInvoiceCounter: last?.VoucherCounter ?? 0, ZatcaInvoiceHash: last?.VoucherHash ?? null };
  };

  // A device makes what an invoice lacks that was a delivery note: nobody else can sign it.
  const converted = uploaded<ConvertedNote>(CONVERTED).filter(
    (note) => !vouchers.some(({ VoucherGuid }) => VoucherGuid === note.VoucherGuid),
  );
  data.set('bfrdZatcaVoucher', [
    ...vouchers,
    ...converted.map(({ LineOfBusinessID, ...note }) => ({
      ...note,
      VoucherLineOfBusinessID: LineOfBusinessID,
      ZatcaStatusID: TO_BE_COMPLETED,
      ZatcaVoucherTypeID: 1,
      IsCompleted: 0,
    })),
  ]);

  const certificates = tableOf<Certificate>(data, 'bfrdCertificate');
  data.set('bfrdCertificate', [...certificates, ...terminals]);
  const ofLines = terminals.filter(({ LOBID }) => LOBID !== null);
  // Who has registered none for a line has one of the company, of which only the chain is known here.
  const used = vouchers.map(({ VoucherLineOfBusinessID }) => VoucherLineOfBusinessID);
  const others = new Set(used.filter((id) => id !== null && !ofLines.some(({ LOBID }) => LOBID === id)));
  data.set('bfrdOwnerLOBCertificate', [
    ...ofLines.map((terminal) => ({ ...terminal, ...lastOf(terminal.LOBID, terminal) })),
    ...Array.from(others, (LOBID) => ({ LOBID, ...lastOf(LOBID) })),
  ]);
  const own = terminals.filter(({ LOBID }) => LOBID === null).at(-1);
  for (const owner of tableOf<Owner>(data, 'bfrdOwner')) {
    Object.assign(owner, lastOf(null, own), uploaded(IDENTIFIED).at(-1));
    if (own) Object.assign(owner, { CertificateID: own.CertificateID, ZatcaToken: own.ZatcaToken });
  }
});
