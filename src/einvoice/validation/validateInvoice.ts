/** Has the gateway look at a document before it is saved. Where it does not answer, the authority's own rules are asked here. */
import type { App } from '../../app.ts';
import type { EInvoiceSet } from '../eInvoiceSet.ts';
import { pack } from '../packed.ts';
import { requestZatca, tokensOf } from '../taxGateways.ts';
import { brokenRules } from './localRules.ts';

/** The gateway has not answered, and nothing that is known here speaks against the document. */
export const SILENCE = 'silence';

interface Validated {
  invoiceXml: string;
  invoiceXmlCompress: string;
}

/** What is wrong with it, each as a code, a colon and a sentence. */
export async function validateInvoiceXml(
  app: App,
  set: EInvoiceSet,
  customerID: number,
  { invoiceXml, invoiceXmlCompress }: Validated,
): Promise<string[] | typeof SILENCE> {
  const asked = await requestZatca<{ errors?: string[] | null }>(app, {
    operation: '/Invoice/ValidateInvoiceXml',
    ...(await tokensOf(app, set.InvoiceHeader[0].LOBID)),
    params: { InvoiceXml: invoiceXmlCompress, InvoiceJson: JSON.stringify(set) },
  });
  if (asked.ok) {
    const errors = asked.reply.errors ?? [];
    if (errors.length > 0) void reportFailure(app, customerID, invoiceXmlCompress, asked.reply);
    return errors;
  }
  const broken = await brokenRules(app, invoiceXml).catch((error) => {
    app.core.messages.logDefect(error);
    return [];
  });
  return broken.length > 0 ? broken : SILENCE;
}

/** The company learns of what its documents lack. Nobody waits for it, and what is lost is lost. */
async function reportFailure(
  { sync }: App,
  customerID: number,
  voucherXml: string,
  reply: object,
): Promise<void> {
  const fields = { customerID, voucherXml, zatcaErrorMessage: pack(JSON.stringify(reply)) };
  const standard = ['dbVersion', 'companyId', 'ownerId'] as const;
  await sync.request('ZatcaVoucherValidationLogInsert', fields, { silent: true, standard });
}
