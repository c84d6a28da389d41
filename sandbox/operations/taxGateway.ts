/** The gateway of the tax authority: it clears what it gets, but for documents that the company is told to refuse. */
import { unpack } from '../../src/einvoice/packed.ts';
import { operations } from '../operation.ts';

export const GATEWAY_OPERATIONS = ['PostInvoiceXml', 'ValidateInvoiceXml'] as const;

const idsIn = (packed: string): string[] =>
  [...unpack(packed).matchAll(/<cbc:ID>([^<]*)</g)].map(([, id]) => id!);
const refusalOf = (refusals: ReadonlyMap<string, string>, packed: string): string | undefined =>
  refusals.get(idsIn(packed).find((id) => refusals.has(id)) ?? '');

export default operations(({ refusals }) => ({
  PostInvoiceXml: async ({ invoicexml = '' }) => {
    const reason = refusalOf(refusals, invoicexml);
    const errorMessages = reason ? [{ code: 'BR-01', message: reason }] : [];
    return Response.json({
      invoiceStatusID: reason ? 3 : 2,
      invoiceZatca: { qrCode: reason ? null : 'cleared', invoiceXml: invoicexml },
      zatca: { validationResults: { warningMessages: [], errorMessages } },
      errors: [],
    });
  },
  ValidateInvoiceXml: async ({ invoicexml = '' }) => {
    const reason = refusalOf(refusals, invoicexml);
    return Response.json({ errors: reason ? [`BR-01:${reason}`] : [] });
  },
}));
