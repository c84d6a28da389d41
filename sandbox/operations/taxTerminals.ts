/**
 * Devices register with the tax authority, by a code that works once: any six digits here. The company keeps what they get, and sends it with
 * later downloads.
 */
import { COMPANY_TOKEN, FIRST_REGISTERED } from '../eInvoicing.ts';
import { type Fields, type Owner, operations, received } from '../operation.ts';
import { issue, readCertificate, type Terminal, terminalWith } from '../taxAuthority/certificates.ts';

export const TERMINAL_REGISTRATION = ['AddTerminal', 'RenewTerminal'] as const;

/** Among the company's records. */
export const REGISTERED = 'TaxTerminal';
export const IDENTIFIED = 'TaxTerminalID';

/** A registered terminal, by the names of the tables that devices get. */
export interface RegisteredTerminal {
  CertificateID: number;
  /** For a line of business alone. */
  LOBID: number | null;
  ZatcaToken: string;
  OwnerGuid: string;
  CertificateFile: string;
}

/** What an entry may not lack, by the names of the request. */
const REQUIRED = ['TerminalID', 'CommonName', 'SolutionName', 'SolutionModel', 'SolutionSerialNumber'];

const refused = (errorMessage: string) => Response.json({ errorMessage }, { status: 400 });

export default operations(({ changed, now, records }) => {
  const used = new Set<string>();
  const isGood = (code = ''): boolean => /^\d{6}$/.test(code) && !used.has(code);

  /** Keeps a certificate under a number of its own. One that is handed in again has its number already. */
  async function add(fields: Fields, { id }: Owner): Promise<Response> {
    const certificate = readCertificate(fields.certificatefile ?? '');
    if (!certificate) return Response.json({ success: false, messageCode: 'InvalidCertificate' });
    const taken = await records;
    const known = taken.rows(REGISTERED);
    const same = known.find(({ CertificateFile }) => CertificateFile === fields.certificatefile);
    const CertificateID = Number(same?.CertificateID ?? FIRST_REGISTERED + known.length);
    const row = {
      CertificateID,
      LOBID: fields.lobid ? Number(fields.lobid) : null,
      ZatcaToken: fields.terminaltoken ?? null,
      OwnerGuid: fields.ownerguid ?? null,
      CertificateLan1: fields.certificatedefaultname ?? null,
      CertificateCsrJson: fields.certificatecsrjson ?? null,
      CertificateCsr: fields.certificatecsr ?? null,
      CertificateFile: fields.certificatefile ?? null,
      IssuerName: fields.issuername ?? null,
      SerialNumber: fields.serialnumber ?? null,
      Signature: fields.signature ?? null,
      PrivateKey: fields.privatekey ?? null,
      PrivateKeyDigest: fields.privatekeydigest ?? null,
      PublicKey: fields.publickey ?? null,
    };
    await taken.note(REGISTERED, [CertificateID], row, id);
    changed();
    return new Response(String(CertificateID));
  }

  return {
    AddTerminal: async (fields, _owner, _file, { headers }) => {
      if (!headers.get('CompanyToken')?.startsWith(COMPANY_TOKEN)) return refused('The company is not known');
      const missing = REQUIRED.find((name) => !fields[name.toLowerCase()]);
      if (missing) return refused(`${missing} is missing`);
      if (!isGood(fields.otp)) return refused('The one-time code is wrong');
      used.add(fields.otp!);
      const registered = now().getTime();
      return Response.json(
        issue({ id: fields.terminalid!, commonName: fields.commonname!, registered, renewed: 0 }),
      );
    },
    RenewTerminal: async ({ otp }, _owner, _file, { headers }) => {
      const terminal = terminalWith(headers.get('TerminalToken') ?? '');
      if (!terminal) return refused('The terminal is not known');
      if (!isGood(otp)) return refused('The one-time code is wrong');
      used.add(otp!);
      const renewed: Terminal = { ...terminal, commonName: terminal.id, renewed: now().getTime() };
      return Response.json(issue(renewed));
    },

    OwnerGuidUpdate: async ({ ownerguid = '' }, { id }) => {
      await (await records).note(IDENTIFIED, [id], { OwnerGuid: ownerguid }, id);
      changed();
      return received();
    },
    ZatcaCertificateAdd: (fields, owner) => add({ ...fields, lobid: undefined }, owner),
    ZatcaCertificateLOBAdd: add,
  };
});
