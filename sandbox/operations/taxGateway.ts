/**
 * The gateway to the tax authority. Terminals send it what they have signed, in Jordan what nobody signs; or they sign in, and have it number and
 * sign for them. How the authority decides is told in `taxAuthority/`.
 */
import { COMPANY_TOKEN, JORDAN } from '../eInvoicing.ts';
import { type Fields, operations } from '../operation.ts';
import { terminalWith } from '../taxAuthority/certificates.ts';
import { packed, unpacked } from '../taxAuthority/packed.ts';
import { Decision, type Judgement, type KnownTerminal } from '../taxAuthority/TaxAuthority.ts';
import { isTaxInvoice, type Remark } from '../taxAuthority/taxInvoice.ts';

export const GATEWAY_OPERATIONS = [
  'PostInvoiceXml',
  'ValidateInvoiceXml',
  'token-auth',
  'generate_einvoice',
] as const;

const refused = (status: number, message: string) => Response.json({ message }, { status });
const NOT_SIGNED_IN = 'The gateway does not know this terminal';

/** Whose invoice it is; nothing when a token is wrong. */
function terminalOf({ headers }: Request): KnownTerminal | undefined {
  const isKnown = headers.get('CompanyToken')?.startsWith(COMPANY_TOKEN);
  return isKnown ? terminalWith(headers.get('TerminalToken') ?? '') : undefined;
}
const signerAt = ({ url }: Request) => (new URL(url).pathname.startsWith(JORDAN) ? 'nobody' : 'terminal');

const validationResults = ({ errors, warnings }: Pick<Judgement, 'errors' | 'warnings'>) => ({
  errorMessages: errors,
  warningMessages: warnings,
});
const lineOf = ({ code, message }: Remark): string => `${code}:${message}`;

export default operations(({ taxAuthority }) => {
  /** A document with the terminal that has sent it, or why there is none. */
  const read = ({ invoicexml = '' }: Fields, request: Request) => {
    const terminal = terminalOf(request);
    const document = unpacked(invoicexml);
    if (!terminal) return refused(401, NOT_SIGNED_IN);
    return document === undefined ? refused(400, 'There is no invoice') : { document, terminal };
  };
  return {
    PostInvoiceXml: async (fields, _owner, _file, request) => {
      const sent = read(fields, request);
      if (sent instanceof Response) return sent;
      const judgement = await taxAuthority.judge(sent.document, sent.terminal, signerAt(request));
      const { cleared, hash, invoice, status } = judgement;
      return Response.json({
        invoiceStatusID: status,
        invoiceZatca: {
          qrCode: cleared?.qrCode ?? null,
          invoiceXml: cleared ? packed(cleared.xml) : null,
          invoiceHash: hash ?? null,
          counter: invoice?.counter ?? 0,
          invoiceDate: invoice?.issued ?? null,
          invoiceNumber: invoice?.number ?? null,
        },
        zatca: { validationResults: validationResults(judgement) },
        errors: judgement.errors.map(lineOf),
      });
    },
    ValidateInvoiceXml: async (fields, _owner, _file, request) => {
      const sent = read(fields, request);
      if (sent instanceof Response) return sent;
      const errors = await taxAuthority.validate(sent.document, sent.terminal, signerAt(request));
      return Response.json({ errors: errors.map(lineOf) });
    },

    // The gateway that numbers and signs. It knows a terminal by the name and the password that its token is made of.
    'token-auth': ({ password = '', username = '' }) => {
      const token = `${username}|${password}`;
      return terminalWith(token)
        ? Response.json({ token: Buffer.from(token).toString('base64url') })
        : refused(401, NOT_SIGNED_IN);
    },
    generate_einvoice: async ({ invoice = '' }, _owner, _file, { headers }) => {
      const [, token = ''] = /^JWT (.+)$/.exec(headers.get('Authorization') ?? '') ?? [];
      const terminal = terminalWith(Buffer.from(token, 'base64url').toString());
      if (!terminal) return refused(401, NOT_SIGNED_IN);
      const document = Buffer.from(invoice, 'base64').toString();
      const judgement = await taxAuthority.judge(document, terminal, 'gateway');
      const { cleared, status } = judgement;
      const xml = cleared && Buffer.from(cleared.xml).toString('base64');
      const isCleared = judgement.invoice && isTaxInvoice(judgement.invoice);
      return Response.json(
        {
          clearedInvoice: isCleared ? xml : null,
          reportedInvoice: isCleared ? null : xml,
          validationResults: validationResults(judgement),
        },
        { status: status === Decision.rejected ? 400 : judgement.warnings.length > 0 ? 202 : 200 },
      );
    },
  };
});
